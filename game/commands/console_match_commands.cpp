// Commands for the local player, the bots and the rooms.
#include "engine/base/text.h"
#include "game/commands/console_commands.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/utility_helper.h"
#include "game/menu/hub/main_scene_connection.h"
#include "services/rooms/client.h"

namespace {

constexpr const char* kNoManager = "Game Manager is null";
// The limit that CMDAIAdd checks. Its usage text spells out the 8 separately, so change both
// together.
constexpr int kMostBots = 8;

// Searches the scene on each call, so the list can't hold avatars from an earlier life or scene.
// It is empty when the player has no avatar at the moment.
std::vector<kv_PlayerDamageManager*> OwnAvatars() {
  auto avatars = FindAll<kv_PlayerDamageManager>();
  std::erase_if(avatars, [](const auto* avatar) { return !avatar->isMine(); });
  return avatars;
}

// Accepts a region's code or its number.
std::optional<Region> RegionFrom(const std::string& word) {
  const auto number = ToInt(word);
  if (!number) return EnumFrom<Region>(word);
  // `rue` must remain the last region, here and in ListOfRegions. The check comes before the cast,
  // which would otherwise produce a Region that has no name.
  if (*number < 0 || *number > static_cast<int>(Region::rue)) return {};
  return static_cast<Region>(*number);
}

std::string ListOfRegions() {
  std::string list = " Use argument: \n";
  // Counts through the numbers from 0, so the regions must be numbered without gaps.
  for (int i = 0; i <= static_cast<int>(Region::rue); ++i)
    list += Format("{0} - Set {0} region;", static_cast<Region>(i));
  return list;
}

}

// --- the local player ---

std::string CMDPlayerKillSelf(const CommandWords&) {
  // The list is kept in a variable because the reply needs to know, after the killing, whether
  // there was anyone to kill.
  const auto own = OwnAvatars();
  for (kv_PlayerDamageManager* avatar : own) avatar->CheatKillSelf();
  return own.empty() ? "Cant kill" : "Killing Self";
}

std::string CMDPlayerImmortal(const CommandWords&) {
  // Reaches only the avatars that exist now. One that is spawned later isn't changed by this
  // command, so it has to be entered again.
  for (kv_PlayerDamageManager* avatar : OwnAvatars()) avatar->SetDamageEnabled(false);
  return "Player Immortal now";
}

std::string CMDPlayerMortal(const CommandWords&) {
  for (kv_PlayerDamageManager* avatar : OwnAvatars()) avatar->SetDamageEnabled(true);
  return "Player Mortal now";
}

// --- bots ---

std::string CMDAIEnable(const CommandWords& words) {
  kv_GameManager* manager = kv_UtilityHelper::GetGameManager();
  if (!manager) return kNoManager;
  const auto on = NumberIn(words);
  // 1 lets bots spawn; 0 and negative numbers forbid it. With 2 or more, or without a number,
  // nothing changes and the current state is reported below.
  if (on && *on < 2) {
    manager->SetBotCanSpawn(*on == 1);
    return std::string(*on == 1 ? "AI is Active" : "AI is Disable") +
           "\nBots count now: " + ToText(manager->MaxBotCount());
  }
  const bool can = manager->BotCanSpawn();
  // The state is the same in both halves, only the wording differs: "AIEnable 5" answers "AI is
  // Active now!" and a bare "AIEnable" answers "AI enable now!".
  const char* state = on ? (can ? "is Active" : "is Disable") : (can ? "enable" : "disable");
  return Format("AI : Use argument (0 - disable, 1 - enable)\nAI {0} now!", state);
}

// Sets the maximum instead of adding to it: after "AIAdd 2" and "AIAdd 3" the maximum is 3, not 5.
std::string CMDAIAdd(const CommandWords& words) {
  kv_GameManager* manager = kv_UtilityHelper::GetGameManager();
  if (!manager) return kNoManager;
  if (!manager->BotCanSpawn()) return "Cant spawn bots \nUse command - AIEnable to enable AI";
  // Used twice with a different verb: "add" if there is no number, "set" if the number is too
  // high.
  const auto usage = [](const char* verb) {
    return Format(" : Use argument - bot count (example: AIAdd 2 - {0} 2 bot in game ). \nMaximum 8 bots.",
                  verb);
  };
  return WithNumber(words, "AI Count", usage("add"), [&](int count) {
    // Too high a number is refused, not cut down: 9 returns the usage text and the old maximum
    // stays.
    if (count > kMostBots) return usage("set");
    manager->SetMaxBotCount(count);
    return ": " + ToText(count);
  });
}

std::string CMDAISpawn(const CommandWords&) {
  kv_GameManager* manager = kv_UtilityHelper::GetGameManager();
  if (!manager) return kNoManager;
  // Goes straight to the manager, without the BotCanSpawn check that CMDAIAdd makes first.
  manager->SpawnBots();
  return "AI spawned";
}

std::string CMDAISpawnMorkin(const CommandWords&) {
  kv_GameManager* manager = kv_UtilityHelper::GetGameManager();
  if (!manager) return kNoManager;
  manager->SpawnMorkin();
  return "AI spawned";
}

// --- rooms ---

std::string CMDShowRoomName(const CommandWords& words) {
  const auto* hub = Find<MainSceneConnection>();
  if (!hub) return "Cant find room name object";
  const int on = NumberIn(words).value_or(2);
  if (on >= 2) return "RoomName : Use argument (0 - disable, 1 - enable)";
  // The hub may have no text object for the name; then only the reply is given.
  if (hub->RoomNameTmp) hub->RoomNameTmp->SetActive(on == 1);
  return on == 1 ? "RoomName is Active" : "RoomName is Disable";
}

std::string CMDRoundTime(const CommandWords& words) {
  auto* hub = Find<MainSceneConnection>();
  if (!hub) return "Can't find MainSceneConnection";
  const auto seconds = NumberIn(words);
  // SetRoundTime is only called if there is a number. The usage text is also the answer when the
  // hub refuses the number.
  return seconds && hub->SetRoundTime(*seconds) ? "RoundTime ok!" : "RoundTime : Use argument: seconds";
}

std::string CMDShowRoomsCount(const CommandWords&) {
  return Format("<b><color=#00fff6>Total rooms now: {0}</color></b>", Rooms::List().size());
}

std::string CMDChangeRegion(const CommandWords& words) {
  auto* hub = Find<MainSceneConnection>();
  if (!hub) return "Cant find main scene object";
  if (words.size() < 2) return ListOfRegions();
  const auto region = RegionFrom(words[1]);
  // Ends the command before the preferred region or the connection has been touched.
  if (!region) throw std::invalid_argument("There is no region " + words[1]);
  // Set before disconnecting, so that whatever connects next already finds the new region. The hub
  // checks the connection last, when the old one has been given up.
  Rooms::SetPreferredRegion(*region);
  if (Rooms::IsConnected()) Rooms::Disconnect();
  hub->CheckConnection(false);
  return Format(" Region now is {0}", *region);
}

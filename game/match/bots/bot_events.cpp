/*
 * Fills in bots from data that arrives over the network, and sends their results. Listen
 * subscribes two handlers: SetBotData sets up a bot when its object is instantiated, and
 * GetStatsEvent later overwrites its counters. Both read the data completely before they change
 * the bot, so a message that can't be read leaves it as it was. SendStats only has an effect if
 * the master calls it, because receivers drop the message otherwise.
 */
#include "game/match/bots/bot_events.h"

#include "engine/base/log.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/utility_helper.h"
#include "services/rooms/client.h"
#include "services/rooms/network_view.h"

namespace {

constexpr std::uint8_t kStatsEvent = 212;
// The keys of the message, numbered 10 to 16 in this order. Sender and receiver must agree on
// them, so a new key belongs at the end.
enum StatsKey : std::uint8_t { kViewId = 10, kScore, kKills, kDeaths, kAssists, kKillSign, kKillSignColor };

// Returns `otherwise` if the number isn't a value of the enum.
template <class E>
E EnumOr(int number, E otherwise) {
  const E value = static_cast<E>(number);
  return EnumName(value).empty() ? otherwise : value;
}

void SetBotData(SceneObject& object, const Values& values) {
  // Bots always belong to the room, never to a player.
  const bool isOfRoom = object.Get<NetworkView>()->OwnerId() == 0;
  // The marker arrives first because BotData lists it first in FIELDS. It tells bots from other
  // objects of the room.
  if (!isOfRoom || values.empty() || values.front() != Value(std::string("Bot"))) return;
  kv_GameManager* match = kv_UtilityHelper::GetGameManager();
  auto* bot = object.Get<kv_AISync>();
  if (!match || !bot) return;
  BotData data;
  if (!StreamReader(values).Read(data)) return Log::Warning("A bot's data can't be read: " + object.name);

  object.name = bot->aiName = data.name;
  bot->SetTeam(EnumOr(data.team, Team::None));
  bot->deaths = Counted(data.deaths);
  bot->kills = Counted(data.kills);
  bot->assists = Counted(data.assists);
  bot->score = Counted(data.score);
  bot->killSignKey = data.killSignKey;
  bot->killSignColorKey = data.killSignColorKey;
  bot->MorkinLevel = data.morkinLevel;
  bot->MorkinType = EnumOr(data.morkinType, MorkinType::None);
  if (data.look.empty() || data.look == "Random") {
    bot->SetRandomCustomization();
  } else {
    bot->SetCustomizationSet(data.look);
  }
  auto& bots = match->Bots();
  if (std::find(bots.begin(), bots.end(), Ref(&object)) == bots.end()) bots.push_back(&object);
}

// False if the value is missing or has another type.
template <class T>
bool Take(const EventData& data, StatsKey key, T& target) {
  // The type must match exactly: a number sent as text is refused, and the target keeps its value.
  const Value* value = data.Find(key);
  const T* held = value ? std::get_if<T>(value) : nullptr;
  if (held) target = *held;
  return held != nullptr;
}
// Text may be missing, which leaves the target unchanged, but a value of another type makes the
// whole message fail.
bool TakeText(const EventData& data, StatsKey key, std::string& target) {
  return !data.Contains(key) || Take(data, key, target);
}

// Only the master counts the results of bots, so others' messages are ignored.
void GetStatsEvent(std::uint8_t code, const EventData& data, bool byMaster) {
  if (code != kStatsEvent || !byMaster) return;
  int view = 0, score = 0, kills = 0, deaths = 0, assists = 0;
  std::string sign, color;
  const bool sound = Take(data, kViewId, view) && Take(data, kScore, score) && Take(data, kKills, kills) &&
                     Take(data, kDeaths, deaths) && Take(data, kAssists, assists) &&
                     TakeText(data, kKillSign, sign) && TakeText(data, kKillSignColor, color);
  const Ref<NetworkView> found = sound ? Rooms::FindView(view) : nullptr;
  auto* bot = found ? found->Get<kv_AISync>() : nullptr;
  if (!bot) return;
  bot->score = Counted(score);
  bot->kills = Counted(kills);
  bot->deaths = Counted(deaths);
  bot->assists = Counted(assists);
  bot->killSignKey = sign;
  bot->killSignColorKey = color;
}

}

void BotEvents::Listen() {
  // The initialiser of a static local runs only once. Otherwise, each new bot would add both
  // handlers again.
  static const bool once = [] {
    Rooms::OnInstantiated.Add(&SetBotData);
    Rooms::OnEvent.Add(&GetStatsEvent);
    return true;
  }();
  (void)once;
}

void BotEvents::SendStats(const kv_AISync& bot) {
  // These are totals, not changes, so handling the same message twice doesn't count anything
  // twice.
  const EventData data{{kViewId, bot.View()->Id()},
                       {kScore, bot.score},
                       {kKills, bot.kills},
                       {kDeaths, bot.deaths},
                       {kAssists, bot.assists},
                       {kKillSign, bot.killSignKey},
                       {kKillSignColor, bot.killSignColorKey}};
  Rooms::RaiseEvent(kStatsEvent, data, Cache::Room);
}

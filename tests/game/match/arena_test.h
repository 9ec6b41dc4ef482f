// A match without a level or pages: only its manager and the lists of players. The local player is the master
// of a room that others join and leave.
#pragma once

#include "engine/scene/template.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/event_handler.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/match/rules/spawn_point.h"
#include "services/rooms/network_view.h"
#include "tests/game/match/room_test.h"

// Updates the lists, but opens no pages and doesn't change scenes.
class ListsAlone : public kv_RoomMenu {
  void WhenStarted() override {}
  void EachFrame() override {}
  void WhenRoomLeft() override {}
};

// A test calls Enter first, which goes online, creates the room and starts the match. Until then
// match and menu are empty. Afterwards the test changes the players or the room and reads the bots
// and the feed.
class ArenaTest : public RoomTest {
 protected:
  ArenaTest() {
    // The roster is stored as the JSON text of a resource, with three names for ordinary bots and
    // one for monsters. It must be there before a match looks for it.
    BotSettingsData roster;
    for (const char* name : {"Ashen", "Bracken", "Cinder"}) roster.Bots.push_back({"default_set", name});
    roster.Morkins = {{"", "Morkin"}};
    Resources::Add("Configs/Bots", std::make_shared<TextResource>(JsonText(roster)));
    // Bots are built by code under the names of the real templates, and have only the components
    // that the rules of a match use.
    for (const char* look : {"Bot_Easy_Team_1", "Bot_Easy_Team_2", "Bot_Beginner", "Bot_Morkin"})
      Template::Register("Prefabs/AI/" + std::string(look), BuildBot);
    for (const char* look : {"Player_Team_1", "Player_Team_2"})
      Template::Register(look, [](SceneObject& avatar) { avatar.Add<NetworkView>(); });

    // An entry is the first name, the third text and the team, joined by spaces. The other
    // arguments are dropped.
    kv_EventHandler::OnKillFeed.Add([this](const std::string& who, const std::string&,
                                           const std::string& what, const std::string& team, int, float,
                                           bool) { feed.push_back(who + " " + what + " " + team); });
  }

  void Enter(GameMode mode, int seats = 8) {
    Start();
    Rooms::Connect("1.0");
    Play(0.1f);
    Rooms::Create("room", {seats, {{Keys::GameModeKey, std::string(EnumName(mode))}}, {}});
    Play(0.1f);
    // A failed assertion leaves only this method, not the test that called it, and match and menu
    // then stay empty.
    ASSERT_TRUE(Rooms::IsMaster());
    // The root is hidden until it has both the manager and the menu, so neither starts without the
    // other.
    SceneObject& root = CreateHidden("GameManager");
    match = &root.Add<kv_GameManager>();
    menu = &root.Add<ListsAlone>();
    root.SetActive(true);
    // Every team used here gets a place to appear, including the one for all and the one for
    // monsters.
    for (const Team team : {Team::All, Team::Delta, Team::Recon, Team::Players, Team::Morkins}) {
      SceneObject& point = CreateHidden("point");
      point.Add<kv_SpawnPoint>().m_Team = team;
      point.SetActive(true);
    }
    PlayFrame();
  }
  static void SetTeam(const PlayerPtr& player, Team team) {
    // Teams are stored in the properties by name, not by number, just like the mode of the room.
    player->SetProperties({{Keys::TeamKey, std::string(EnumName(team))}});
  }
  std::multiset<std::string> BotNames() {
    // A multiset ignores the order of the bots but keeps duplicates, so two bots of the same name
    // aren't taken for one.
    std::multiset<std::string> names;
    for (const auto& bot : match->Bots()) names.insert(bot->name);
    return names;
  }
  int BotsOf(Team team) {
    // The lambda has an auto parameter, which is why the call of Get needs the word template.
    return static_cast<int>(std::ranges::count_if(
        match->Bots(), [team](const auto& bot) { return bot->template Get<kv_AISync>()->Team() == team; }));
  }

  std::vector<std::string> feed;
  Ref<kv_GameManager> match;
  Ref<kv_RoomMenu> menu;

 private:
  static void BuildBot(SceneObject& bot) {
    bot.Add<NetworkView>();
    bot.Add<kv_AISync>().IsAI = true;
    bot.Add<kv_PlayerDamageManager>().IsAI = true;
  }
};

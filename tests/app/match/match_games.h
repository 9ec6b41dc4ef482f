// A match between two real games in one of the game's own arenas, with bots.
#pragma once

#include "app/services.h"
#include "content/content.h"
#include "engine/scene/find.h"
#include "engine/storage/files.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/hud/pause_screen.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "tests/support/hands.h"
#include "tests/support/two_games.h"

// Brings two games into the same level and offers shortcuts to its menu and manager. Enter logs
// in, meets in a room and lets Ann load the level for both. Deploy then presses the button in the
// menu, so it needs a level that has been entered.
class MatchGames : public TwoGames {
 protected:
  MatchGames() {
    StartServices({{}, Files::PlayerFolder() / "services", false});
    RegisterContent();
  }

  // Returns when both players see the panel for entering the match.
  void Enter(GameMode mode, int seconds = 600) {
    LogIn();
    MeetInRoom(RoomFor(mode, seconds));
    if (isAnn) Rooms::LoadLevel("Kestrun");
    Play(6.5f);
    ASSERT_TRUE(Menu());
    ASSERT_TRUE(Menu()->showMenu);
  }
  void LogIn() {
    Own::Login();  // creates the login object
    PlayFabManager::Instance()->LogIn();
    Play(0.5f);
  }
  static RoomOptions RoomFor(GameMode mode, int seconds) {
    const std::string modeName(EnumName(mode));
    // The room has eight places. Two go to the players, which is why tests expect six bots.
    return {8,
            {{PropiertiesKeys::GameModeKey, modeName},
             {PropiertiesKeys::TimeRoomKey, seconds},
             {PropiertiesKeys::Waiting, true}},
            {}};
  }
  void Deploy() {
    Tap(Menu()->PausePanel->View().deployButton);
    Play(0.1f);
  }
  // The menu is looked up again in each call, because it goes away with the level. After a player
  // has returned to the main scene, the result can be null.
  static kv_RoomMenu* Menu() { return Find<kv_RoomMenu>(); }
  static kv_GameManager& Manager() { return *Find<kv_GameManager>(); }
  static std::vector<std::string> Names(const kv_RoomMenu::PlayerList& list) {
    std::vector<std::string> names;
    for (const PlayerPtr& player : list) names.push_back(player->nickname);
    return names;
  }
};

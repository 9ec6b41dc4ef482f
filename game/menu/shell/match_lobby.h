// The page where up to four players gather before they enter a match together.
#pragma once

#include "game/match/game_modes.h"
#include "game/menu/shell/menu_page.h"

class MatchLobbyView : public MenuPageView {};

class MatchLobbyController : public UIController<MatchLobbyView> {
 public:
  struct RoomSettings {
    std::string roomName;
    int matchId = 0;  // the number of the map
    GameMode gameMode = GameMode::FFA;
    bool ownGame = false;
  };
  RoomSettings CurrentRoomSettings;  // the hub writes what it asks a room for

  const std::string& Inviter() const { return inviter; }  // the host's id at the service
  bool Started() const { return started; }                // the match has begun from this page

  void CheckRoom();          // goes back when the room of the invitation is gone
  void OnJoinedLobby();      // who waited for it goes on
  void OnJoinLobbyFailed();  // the room is full or gone

 private:
  std::string inviter;
  bool started = false;
};

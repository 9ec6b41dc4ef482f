// Two games in which players see each other's avatars. Nothing else of a match exists.
#pragma once

#include "app/services.h"
#include "content/content.h"
#include "engine/input/input.h"
#include "engine/storage/files.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "tests/support/two_games.h"

class AvatarGames : public TwoGames {
 protected:
  AvatarGames() {
    StartServices({{}, Files::PlayerFolder() / "services", false});
    RegisterContent();
    Input::HoldPointer(true);
  }

  // Puts the player into play, with the profile that comes with the game. The two players stand side by side,
  // 4 m apart.
  void Enter(const RoomOptions& room = {}) {
    Own::Login();  // creates the login object
    PlayFabManager::Instance()->LogIn();
    Play(0.5f);
    MeetInRoom(room);
    Rooms::LocalPlayer()->SetProperties({{"Team", std::string(isAnn ? "Delta" : "Recon")}});
    ComeToLife();
    Play(0.5f);
  }
  void ComeToLife() {
    own = Rooms::Instantiate("Player_Team_1", {isAnn ? 2.0f : -2.0f, 0.9f, 0}, kNoTurn);
    own->name = Rooms::LocalPlayer()->nickname;
    ASSERT_TRUE(Own::Profile());
    Own::Profile()->updateNeeded = true;
  }

  Ref<SceneObject> own;
};

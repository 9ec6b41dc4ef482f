// Two players who see each other's avatars.
#pragma once

#include "app/services.h"
#include "content/content.h"
#include "engine/input/input.h"
#include "engine/storage/files.h"
#include "game/backend/account/own.h"
#include "game/backend/account/playfab_manager.h"
#include "tests/support/two_games.h"

class AvatarGames : public TwoGames {
 protected:
  AvatarGames() {
    StartServices({{}, Files::PlayerFolder() / "services", false});
    RegisterContent();
    Input::HoldPointer(true);
  }

  // In play, as the game's own profile has it. They stand side by side, four metres apart.
  void Enter(const RoomOptions& room = {}) {
    Own::Login();  // makes it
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

// A player in the real menu who has finished the training. Tests press its buttons.
#pragma once

#include "content/content.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/storage/settings.h"
#include "engine/ui/text.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/core/popup_manager.h"
#include "game/menu/hub/main_scene_connection.h"
#include "tests/support/hands.h"
#include "tests/support/world_test.h"

template <class Base>
class InMenu : public Base {
 protected:
  InMenu() {
    RegisterContent();
    Settings::SetInt("TutorialComplete", 1);
    Settings::SetInt("RookfallGDPRIsRead", 1);
  }

  // Returns when the first page is open.
  void EnterMenu(const std::string& name) {
    Scenes::Load("MainScene");
    this->Play(3);
    Press("btnSignIn");
    this->Play(9);
    Own::Login().UpdateDisplayName(name, true);
    this->Play(0.5f);
    PopupManager::Instance()->CloseAllPopups();
    this->Play(1);  // until then, the menu may stay dark for the next popup
    ASSERT_TRUE(FindByName("btnBattle"));
    EndTraining(true);
  }
  static void EndTraining(bool ended) {  // false: the player is in training again
    Progress().TrainingCompleted = ended;
    PlayFabManager::Instance()->SetUserData("Progress", JsonText(Progress()), true);
  }
  static PlayerSettingsData::PlayerProgress& Progress() { return Own::Profile()->Progress; }
  static const std::string& OwnId() { return Own::Login().LoggedInUserInfo->playFabId; }

  static void Press(const std::string& name) {
    ASSERT_TRUE(CanPress(name)) << name << " isn't there, or is covered";
    Tap(*FindByName(name));
  }
};

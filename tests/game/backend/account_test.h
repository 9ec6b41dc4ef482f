// A player who signs in as the game does: by the device's game services.
#pragma once

#include "engine/scene/find.h"
#include "services/device/game_services.h"
#include "tests/game/backend/store_test.h"

class AccountTest : public StoreTest {
 protected:
  PlayFabManager& manager = *PlayFabManager::Instance();
  PlayFabLogin& login = manager.PlayFabLogin();

  void Start() {
    manager.LogIn();
    Play(0.3f);
    ASSERT_TRUE(manager.IsClientAuthenticated());
    ASSERT_TRUE(Profile());
  }
  static SceneObject& CreateHidden(std::string name) {
    SceneObject& object = Create(std::move(name));
    object.SetActive(false);
    return object;
  }
};

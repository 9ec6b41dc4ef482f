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
  // The same player on another device, or past the game's own client on this one.
  Game SignInOn(const std::string& installation) {
    Game game = NewGame("a process on the " + installation);
    const Identity identity{IdentityKind::GameServices, GameServices::ServerCode(), {}};
    const auto answer =
        game.Ask("Login", {{"identity", identity}, {"create", false}, {"installation", installation}});
    EXPECT_FALSE(answer.error);
    game.ticket = answer.result.value("sessionTicket", "");
    return game;
  }
  static SceneObject& CreateHidden(std::string name) {
    SceneObject& object = Create(std::move(name));
    object.SetActive(false);
    return object;
  }
};

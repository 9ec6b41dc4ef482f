// A player who signs in through the game services of the device, as the game does.
#pragma once

#include "engine/scene/find.h"
#include "services/device/game_services.h"
#include "tests/game/account/store_test.h"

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
  // Signs the same player in on another device, or without the game on this one.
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

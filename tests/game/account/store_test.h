// A player's game with a small backend in the same process: only a few items and a short initial profile.
#pragma once

#include "game/account/own.h"
#include "tests/support/shop.h"

class StoreTest : public BackendTest {
 protected:
  static constexpr const char *kOwnBody = "Kestrun::BodyArmor::Armor1",
                              *kOwnLegs = "Kestrun::LegsArmor::Armor1";
  static constexpr int kOwnGun = 1, kOwnKnife = 4, kRifle = 16;  // the rifle needs blueprints

  StoreTest();
  static PlayFabStore& Store() { return Own::Store(); }
  static std::shared_ptr<PlayerSettingsData> Profile() { return Store().PlayerSettings(); }
  static PlayerSettingsData PackagedProfile();
  void SignIn();
  void Load();  // catalogue and profile, like after signing in
  void Push();

  // The same player on another device. It sees what is stored, and can change it.
  Game& OtherDevice();
  void StoreText(const std::string& key, const std::string& text);  // without any checks

 private:
  std::optional<Game> other_;
};

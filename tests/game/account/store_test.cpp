/*
 * Prepares a player's game against a small backend for the tests of the store. The constructor
 * registers the initial profile and the characters as resources and connects a new client, which
 * has to happen before the store loads anything. SignIn(), Load() and Push() start requests and
 * then play the game for a moment, so that the answers have arrived when they return.
 * OtherDevice() looks at the same account from a second game.
 */
#include "tests/game/account/store_test.h"

#include "engine/storage/resources.h"

namespace {

constexpr const char* kPlayer = "ann";

PlayerSettingsData::LoadoutData OwnLoadout() {
  PlayerSettingsData::LoadoutData loadout;
  loadout.PrimaryWeaponID = 1;
  loadout.ArmorSet = {{"BodyArmor", "Kestrun::BodyArmor::Armor1"},
                      {"LegsArmor", "Kestrun::LegsArmor::Armor1"}};
  loadout.CustomizationSet =
      R"({"ActiveItems": ["Character_01", "Kestrun::BodyArmor::Armor1", "Kestrun::LegsArmor::Armor1"]})";
  return loadout;
}

constexpr const char* kCharacters = R"({"Characters": [{
  "Uid": "Character_01",
  "ActiveItems": ["Kestrun::BodyArmor::Armor1", "Kestrun::LegsArmor::Armor1"],
  "BodyArmor": {"Items": [{"Uid": "Kestrun::BodyArmor::Armor1"}]},
  "PrimaryWeapon": {"Items": [{"GunID": 1}, {"GunID": 16}]},
  "Melee": {"Items": [{"GunID": 4}]}}]})";

}

PlayerSettingsData StoreTest::PackagedProfile() {
  PlayerSettingsData profile;
  profile.Progress.CurrentLevel = 1;
  for (int i = 0; i < 3; ++i)
    profile.Loadouts.push_back(std::make_shared<PlayerSettingsData::LoadoutData>(OwnLoadout()));
  profile.CurrentLoadout = 1;
  profile.Slots = {{"MedKit", 1}, {"Grenade", 1}};
  profile.Items.Set(kOwnBody, std::make_shared<ItemState>("BodyArmor"));
  profile.Weapons.push_back(std::make_shared<WeaponState>());
  profile.Weapons.front()->GunID = kOwnGun;
  return profile;
}

StoreTest::StoreTest() {
  Resources::Add("Configs/PlayerState", std::make_shared<TextResource>(JsonText(PackagedProfile())));
  Resources::Add("Configs/Customize/Character", std::make_shared<TextResource>(kCharacters));
  BackendClient::SetShared(std::make_unique<BackendClient>(server));
}

void StoreTest::SignIn() {
  BackendClient::Shared().Login({IdentityKind::Custom, kPlayer, ""}, true, {}, {});
  PlayFrame();
  ASSERT_TRUE(BackendClient::Shared().SignedIn());
}

void StoreTest::Load() {
  Store().GetCatalogData();
  Play(0.1f);
  ASSERT_TRUE(Profile());
}

void StoreTest::Push() {
  Store().PushUserData(nullptr, {}, {});
  PlayFrame();
}

BackendTest::Game& StoreTest::OtherDevice() {
  // Signed in at the first use and then kept, so later calls share one session.
  if (!other_) other_.emplace(NewGame("another process")).SignIn(kPlayer);
  return *other_;
}

void StoreTest::StoreText(const std::string& key, const std::string& text) {
  // Writes straight into the database, so even texts that aren't valid JSON get stored. The
  // player's own game notices the change when it loads again.
  data.Run("INSERT OR REPLACE INTO user_data (account, key, text) VALUES (?, ?, ?)", OtherDevice().id, key,
           text);
}

/*
 * Checks how gun numbers are turned into templates and into inactive guns that serve as a source
 * of settings. Each test registers small templates under the paths that the factory looks up, and
 * then asks for them by number or type. Numbers without a template give null.
 */
#include "game/match/weapons/weapon_factory.h"

#include "engine/storage/picture.h"
#include "tests/support/world_test.h"

namespace {

class WeaponFactoryTest : public WorldTest {
 protected:
  static std::shared_ptr<Template> Register(const std::string& name, kv_Gun::weaponType type) {
    return Template::Register("Prefabs/Weapons/" + name,
                              [type](SceneObject& root) { root.Add<kv_Gun>().typeOfGun = type; });
  }
};

TEST_F(WeaponFactoryTest, WeaponVariantsAreLoadedFromTheirFolders) {
  const auto own = Register("VK_Rifle_003", kv_Gun::weaponType::Sniper);
  const auto network = Register("Network/VK_Rifle_003", kv_Gun::weaponType::Sniper);
  const auto grenade = Register("AI/Grenade", kv_Gun::weaponType::Launcher);
  // The number selects the name and the method selects the folder, so gun 53 leads to a different
  // template for each variant.
  EXPECT_EQ(WeaponFactory::GetGun(53), own);
  EXPECT_EQ(WeaponFactory::GetNetworkGun(53), network);
  EXPECT_EQ(WeaponFactory::GetAIGun(3), grenade);
  EXPECT_EQ(WeaponFactory::GetGun(55), nullptr);
  EXPECT_EQ(WeaponFactory::GetGun(-1), nullptr);

  EXPECT_EQ(WeaponFactory::GetPreviewGun(53), nullptr);  // missing templates aren't remembered
  const auto preview = Register("Preview/VK_Rifle_003", kv_Gun::weaponType::Sniper);
  EXPECT_EQ(WeaponFactory::GetPreviewGun(53), preview);
}

TEST_F(WeaponFactoryTest, TheFirstGunOfATypeIsTheFirstInTheTable) {
  Register("KS_Pistols_001", kv_Gun::weaponType::Pistol);  // gun 0, which comes after the knife in the table
  // Both knives are registered, but the result is decided by the order of the table and not by
  // that of registration.
  Register("KS_Knife_001", kv_Gun::weaponType::Knife);
  Register("VK_Knife_001", kv_Gun::weaponType::Knife);
  kv_Gun* const knife = WeaponFactory::GetGunByType(kv_Gun::weaponType::Knife);
  ASSERT_TRUE(knife);
  EXPECT_EQ(knife->Owner().name, "gun_4");
  EXPECT_FALSE(knife->Owner().Active());
  EXPECT_EQ(WeaponFactory::GetGunByType(kv_Gun::weaponType::Burst), nullptr);
}

TEST_F(WeaponFactoryTest, SettingsAreReadWithoutCreatingAWeapon) {
  Register("KS_Rifle_001", kv_Gun::weaponType::Machinegun);
  Register("AI/KS_Rifle_001", kv_Gun::weaponType::Sniper);
  kv_Gun* const rifle = WeaponFactory::GunOf(1);
  ASSERT_TRUE(rifle);
  // The bot's variant has another type on purpose: the settings must come from the player's own
  // template.
  EXPECT_EQ(rifle->typeOfGun, kv_Gun::weaponType::Machinegun);
  EXPECT_FALSE(rifle->Owner().Active());
  // A second call returns the same object, so asking for settings repeatedly doesn't fill the
  // scene with guns.
  EXPECT_EQ(WeaponFactory::GunOf(1), rifle);
  EXPECT_EQ(WeaponFactory::GunOf(2), nullptr);
  EXPECT_EQ(WeaponFactory::GunOf(-1), nullptr);
}

}

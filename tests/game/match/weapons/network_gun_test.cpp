/*
 * Checks the copy of a player's guns that others see, which shows flashes, sounds and bullets for
 * shots reported to it. The fixture builds a pair with one part for each hand and moves the left
 * part out to Bob's hand. A separate gun only lends its type, number and sound. The tests then
 * fire, hide and destroy the pair and look at what remains in the scene.
 */
#include "game/match/weapons/network_gun.h"

#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "engine/sound/audio_source.h"
#include "game/match/weapons/bullet.h"
#include "tests/support/world_test.h"

namespace {

using Hand = DoubleGunHelper::Hand;

// Bob's pair of guns, as other players see them. One of the two is already in his hand.
class NetworkGunTest : public WorldTest {
 protected:
  NetworkGunTest() {
    Template::Register("test/tracer", [](SceneObject& root) { root.Add<kv_Bullet>(); });
    Template::Register("test/pair", [](SceneObject& root) {
      root.Add<AudioSource>();
      auto& replica = root.Add<kv_NetworkGun>();
      replica.m_bullet = Resources::Load<Template>("test/tracer");
      for (const auto& [name, hand] : {std::pair("Right", Hand::Right), {"Left", Hand::Left}})
        root.AddChild(name).Add<NetworkGunPart>().hand = hand;
      replica.m_muzzleFlash = &root.AddChild("First flash");
      replica.m_secondMuzzleFlash = &root.AddChild("Second flash");
    });
    object = &Instantiate(*Resources::Load<Template>("test/pair"), &bob);
    replica = object->Get<kv_NetworkGun>();
    right = object->FindChild("Right");
    left = object->FindChild("Left");
    // From here on the left part is no longer below the pair, so switching off or destroying the
    // pair doesn't reach it by itself. The reference was taken before, while the part could still
    // be found as a child.
    left->SetParent(&hand);
    gun.typeOfGun = kv_Gun::weaponType::Pistol;
    gun.GunID = 15;
    gun.FireSound = {std::make_shared<AudioClip>(0.3f, 1000)};
  }
  // The gun stays inactive, so it only supplies data and never fires by itself.
  static kv_Gun& SleepingGun() {
    SceneObject& object = Create("Gun");
    object.SetActive(false);
    return object.Add<kv_Gun>();
  }
  // Names the first flash that is visible, so "Second flash" also means that the first one is off.
  std::string Flashing() const {
    for (const char* name : {"First flash", "Second flash"}) {
      if (object->FindChild(name)->Active()) return name;
    }
    return "none";
  }

  // The order matters: the hand is created as a child of bob, and the constructor's body uses all
  // three.
  SceneObject &bob = Create("Bob"), &hand = bob.AddChild("Hand");
  kv_Gun& gun = SleepingGun();
  Ref<SceneObject> object, right, left;
  Ref<kv_NetworkGun> replica;
};

TEST_F(NetworkGunTest, ItsTwoHandsFireInTurn) {
  replica->Fire(0, {0, 2, 0}, kNoTurn);
  EXPECT_EQ(Flashing(), "First flash");
  EXPECT_FALSE(Find<kv_Bullet>() || object->Get<AudioSource>()->IsPlaying())
      << "without a gun, it must be silent and fire no bullets";
  Play(0.1f);
  EXPECT_EQ(Flashing(), "none");

  replica->SetGun(&gun);
  EXPECT_TRUE(replica->Is(15) && replica->Is("Pistol"));
  replica->Fire(0, {0, 2, 0}, kNoTurn);
  // The shot without a gun has counted as a turn too, so the other hand follows.
  EXPECT_EQ(Flashing(), "Second flash");
  EXPECT_TRUE(Find<kv_Bullet>() && object->Get<AudioSource>()->IsPlaying());
  ExpectError("NetworkGun Error with Grenade. Current Gun Pistol");
  replica->GrenadeFire(0, {0, 2, 0}, kNoTurn);

  object->SetActive(false);  // the guns are put away before the last shots arrive
  replica->Fire(0, {0, 2, 0}, kNoTurn);
  // One bullet is from the shot above and one from the shot of the inactive pair. The refused
  // grenade adds none.
  EXPECT_EQ(FindAll<kv_Bullet>().size(), 2u);
}

TEST_F(NetworkGunTest, ItsPartsInTheHandsAreDestroyedWithIt) {
  replica->ShowParts(false, Hand::Left);
  EXPECT_TRUE(right->ActiveSelf() && !left->ActiveSelf());
  object->SetActive(false);
  // ActiveSelf is the part's own flag, so the pair has to switch off its parts one by one.
  // Switching it on again also shows the left part, which ShowParts had hidden.
  EXPECT_FALSE(right->ActiveSelf());
  object->SetActive(true);
  EXPECT_TRUE(right->ActiveSelf() && left->ActiveSelf());
  Destroy(object.Get());
  // Two frames leave time for the part in the hand to be removed after the pair itself.
  PlayFrame();
  PlayFrame();
  EXPECT_TRUE(!left && hand.Children().empty());
}

}

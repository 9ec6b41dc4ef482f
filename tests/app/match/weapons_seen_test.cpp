// Two players in one room: what they see, hear and feel of each kind of weapon.
#include "engine/animation/animator.h"
#include "engine/scene/find.h"
#include "engine/sound/audio_source.h"
#include "game/account/character/customization.h"
#include "game/account/own.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/player/player_animator.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/player/player_sync.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/kill_feed.h"
#include "game/match/weapons/blast.h"
#include "game/match/weapons/bullet.h"
#include "game/match/weapons/grenade.h"
#include "game/match/weapons/gun_manager.h"
#include "game/match/weapons/network_gun.h"
#include "services/backend/records/player_settings_data.h"
#include "services/rooms/network_view.h"
#include "tests/app/match/avatar_games.h"
#include "tests/support/blocks.h"

namespace {

// Plays each test in two games at once, where isAnn and isBob tell which side is running. Ann
// acts, and Bob mostly watches how her weapons reach his game. Prepare places both avatars and
// arms Ann, then Attack feeds her key while Bob's game collects what it notices in heard, seen and
// moved. Where results of both games are compared, each publishes its own as player properties and
// reads the other's. Both sides go through the same Play calls, so a branch for one side skips its
// checks after the frame has been played, not before.
struct Case {
  int gun;
  Key key;         // the trigger or another key
  float distance;  // metres from Ann to Bob
};
constexpr Key kTrigger = Key::MouseLeft;
// At 0.02 seconds a frame, the trigger is down for 0.2 seconds and another key for 0.1. A blade
// has to be visible in more than kGlance frames before it counts as seen.
constexpr int kHeld = 10, kTapped = 5, kGlance = 5;  // frames

class WeaponsSeenTest : public AvatarGames {
 protected:
  WeaponsSeenTest() {
    AddBlock({0, -0.5f, 0}, {200, 1, 200});
    AppController::Instance()->Model()->InputSettings().SetIsTournament(
        true);  // disables automatic aiming and firing
    // The tests feed keys and mouse buttons, not touches, so input has to come from the hardware
    // source.
    CrossPlatformInputManager::SwitchTo(CrossPlatformInputManager::Source::Hardware);
    SceneObject& root = Create("GameManager");
    // Both games run this constructor, so the manager has the same view id on both sides.
    root.Add<NetworkView>().SetId(1);
    root.Add<kv_GameManager>();
    feed = &root.Add<kv_KillFeed>();
  }

  // Ann holds the weapon and looks at Bob, who dies from the first hit.
  void Prepare(const Case& one) {
    // Ann stands at x = 0 and Bob at x = distance, for example 8. Both get yaw 90, which points
    // along x, so Bob turns his back to her.
    own->SetPosition({isAnn ? 0 : one.distance, 0.9f, 0});
    own->SetRotation(Euler(0, 90, 0));
    auto& damage = *own->Get<kv_PlayerDamageManager>();
    damage.armor = nullptr;
    // Ann is restored to full health for each case, so that nothing carries over from the one
    // before.
    damage.health = isAnn ? damage.maxHealth : 1;
    // Grenades and blades have keys of their own and leave the gun in the hand alone. After the
    // case with gun 21, the case {3, Key::G, 8} is thrown with gun 21 still selected.
    if (isAnn && one.key == kTrigger) {
      auto& guns = *own->GetBelow<kv_GunManager>();
      // The loadout has to name the gun before LoadGuns reads it. Then the current gun is put away
      // and drawn again.
      guns.CurrentLoadout()->PrimaryWeaponID = one.gun;
      guns.LoadGuns();
      guns.SetGunActivated(false);
      EXPECT_TRUE(guns.TakeCurrentWeapon());
    }
    Play(0.6f);
  }

  // Plays 100 frames, which is 2 seconds. Bob looks after each frame, because a bullet or a sound
  // may last for just a few of them. The three flags are only ever switched on here, so the caller
  // has to clear them first.
  void Attack(const Case& one) {
    int bladeShown = 0;  // number of frames
    for (int frame = 0; frame < 100; ++frame) {
      if (isAnn && frame == 0) Input::FeedKey(one.key, true);
      if (isAnn && frame == (one.key == kTrigger ? kHeld : kTapped)) Input::FeedKey(one.key, false);
      Play(0.02f);
      if (isAnn) continue;
      // In Bob's game, Ann's avatar is the one with the tag "Enemy". It must exist for the whole
      // attack, as the result isn't checked.
      const SceneObject& ann = *FindByTag("Enemy");
      heard = heard || std::ranges::any_of(ann.GetAllBelow<AudioSource>(), &AudioSource::IsPlaying);
      if (ShowsBlade(*ann.Get<kv_PlayerSync>())) ++bladeShown;
      // One sighting of a bullet or grenade is enough. A blade sets the flag in the sixth frame
      // that shows it, and these frames needn't follow each other.
      seen = seen || Find<kv_Bullet>() || Find<kv_Grenade>() || bladeShown > kGlance;
      moved = moved || ArmsMove(*ann.Get<kv_PlayerSync>()->m_PlayerAnimation->Anim());
    }
  }
  // Having a knife selected isn't enough: its object must exist and be active, or Bob would see an
  // empty hand.
  static bool ShowsBlade(const kv_PlayerSync& other) {
    return other.CheckKnife() && other.CurrenGun && other.CurrenGun->Owner().Active();
  }
  // Shots are recognised by the name of the state, stabs and throws by the tag, which several
  // states can share.
  static bool ArmsMove(const Animator& figure) {
    const AnimatorState arms = figure.State(figure.Layer("UpBodyLayer"));
    return arms.name == "Fire" || arms.tag == "melee" || arms.tag == "grenade";
  }

  Ref<kv_KillFeed> feed;
  bool heard = false, seen = false, moved = false;
};

TEST_F(WeaponsSeenTest, EachKindOfWeaponIsSeenHeardAndKills) {
  Enter();
  // The blade needs Bob within reach, hence 1.4 metres. The ids differ from case to case, which
  // the check of the kill feed relies on.
  for (const Case& one : {Case{1, kTrigger, 8}, Case{2, kTrigger, 5}, Case{0, kTrigger, 8},
                          Case{21, kTrigger, 8}, Case{3, Key::G, 8}, Case{4, Key::V, 1.4f}}) {
    SCOPED_TRACE(one.gun);
    Prepare(one);
    heard = seen = moved = false;
    Attack(one);
    if (isBob) {
      EXPECT_TRUE(heard);
      EXPECT_TRUE(seen);
      EXPECT_TRUE(moved);
    }
    // Both games must list the kill. Lines of earlier cases may still be there, so the gun's id
    // tells them apart.
    EXPECT_TRUE(std::ranges::any_of(feed->Lines(), [&](const KillFeedDesc& line) {
      return line.m_Killer == "Ann" && line.m_Killed == "Bob" && line.m_GunID == one.gun;
    }));
    // Bob's avatar is gone after his death, and the next Prepare uses it.
    if (isBob) ComeToLife();
    Play(0.5f);
  }
}

// Others must not see an empty hand reach out.
TEST_F(WeaponsSeenTest, BladesAreShownDuringAStab) {
  constexpr int kKnife = 4, kMachete = 12, kSaw = 25, kKnuckles = 34;  // each has its own animation
  constexpr int kHandIsFree = 10, kHandIsBack = 40;  // frames between which the hand doesn't hold the gun
  Enter();
  for (const int blade : {kKnife, kMachete, kSaw, kKnuckles}) {
    SCOPED_TRACE(blade);
    if (isAnn) {
      auto& guns = *own->GetBelow<kv_GunManager>();
      // Prepare loads guns just for the trigger, so a blade has to be put into the loadout and
      // loaded here.
      guns.CurrentLoadout()->Melee = blade;
      guns.LoadGuns();
    }
    // At 8 metres the stab misses Bob, who has one health point, so he is still there for the next
    // blade.
    Prepare({blade, Key::V, 8});
    // Both start beyond their goal: the first reach below 10 replaces nearest, and the first above
    // 0 replaces farthest. If the blade isn't found at all, the last comparison becomes 0 > 10.08
    // and fails.
    float nearest = 10, farthest = 0;  // how far the hand reaches, in metres
    bool isShown = false;
    for (int frame = 0; frame < kHandIsBack; ++frame) {
      if (isAnn && (frame == 0 || frame == kTapped)) Input::FeedKey(Key::V, frame == 0);
      Play(0.02f);
      if (isAnn || frame < kHandIsFree) continue;
      const SceneObject& ann = *FindByTag("Enemy");
      for (const auto& gun : ann.Get<kv_PlayerSync>()->NetworkGuns) {
        if (!gun->Is(blade)) continue;
        // In Ann's own space z points forward, so the result doesn't depend on where she stands or
        // looks.
        const float reach = ann.DirectionToLocal(gun->Owner().Position() - ann.Position()).z;
        nearest = std::min(nearest, reach);
        // Remembers whether the blade was visible at the farthest point, not at just any time. For
        // reaches of 0.4, 0.6 and 0.5, the frame with 0.6 decides.
        if (reach > farthest) farthest = reach, isShown = gun->Owner().Active();
      }
    }
    Play(0.5f);
    if (isAnn) continue;
    EXPECT_TRUE(isShown);
    EXPECT_GT(farthest, nearest + 0.08f);
  }
}

TEST_F(WeaponsSeenTest, BothSeeEachExplosionAtTheSamePlaceAndTime) {
  constexpr float kFarAway = 40;  // metres
  // 250 frames of 0.02 seconds give each projectile 5 seconds to explode.
  constexpr int kLongest = 250;   // frames
  Enter();
  AddBlock({8, 2, 0}, {1, 4, 10});  // a wall
  Own::Profile()->Slots.Set("Grenade", 9);
  Own::Profile()->updateNeeded = true;
  struct Throw {
    Case weapon;
    float yaw;
    bool kills;
  };
  // Bob is 40 metres away from the first two explosions and must survive. The last grenade is
  // thrown straight at him from 4 metres. It comes last because he isn't brought back to life.
  for (const Throw& one : {Throw{{3, Key::G, kFarAway}, 70, false},
                           Throw{{21, kTrigger, kFarAway}, 110, false}, Throw{{3, Key::G, 4}, 90, true}}) {
    SCOPED_TRACE(one.weapon.gun);
    Prepare(one.weapon);
    // This has to follow Prepare, which turns Ann to yaw 90.
    if (isAnn) own->SetRotation(Euler(0, one.yaw, 0));
    Play(0.2f);
    std::optional<Vec3> place;
    int seenAt = 0;
    for (int frame = 0; frame < kLongest; ++frame) {
      if (isAnn && frame < 2) Input::FeedKey(one.weapon.key, frame == 0);
      Play(0.02f);
      // Only the first sighting counts. The loop still runs to its end afterwards, so that both
      // games play equally many frames.
      const auto* blast = place ? nullptr : Find<kv_Blast>();
      if (blast) place = blast->Owner().Position(), seenAt = frame;
    }
    ASSERT_TRUE(place);
    // Each game publishes what it saw itself, then gives the properties 0.1 seconds to arrive
    // before it reads the other's.
    Rooms::LocalPlayer()->SetProperties(
        {{"x", place->x}, {"y", place->y}, {"z", place->z}, {"frame", seenAt}});
    Play(0.1f);
    const Properties& other = Rooms::FindPlayer(isAnn ? 2 : 1)->Table();
    const Vec3 seenByOther{Property<float>(other, "x"), Property<float>(other, "y"),
                           Property<float>(other, "z")};
    EXPECT_LT(Distance(*place, seenByOther), 0.1f);
    // Three frames are 0.06 seconds.
    EXPECT_NEAR(seenAt, Property<int>(other, "frame"), 3);
    if (isBob) {
      EXPECT_EQ(!own, one.kills);
    }
  }
}

// The launcher fires again while its first projectile still lies on the ground.
TEST_F(WeaponsSeenTest, AnExplosionWithVictimsDoesntTriggerTheNextProjectile) {
  Enter();
  AddBlock({8, 2, 0}, {1, 4, 10});  // a wall
  Prepare({21, kTrigger, 6});
  if (isAnn) own->SetRotation(Euler(0, 70, 0));
  auto& health = *own->Get<kv_PlayerDamageManager>();
  // Replaces the single health point from Prepare, so that Bob survives and his loss of health can
  // be measured.
  if (isBob) health.health = health.maxHealth = 1000;
  Play(0.2f);
  if (isAnn) Input::FeedKey(kTrigger, true);
  Play(1.2f);
  if (isAnn) Input::FeedKey(kTrigger, false);
  Play(1.5f);
  const auto blasts = FindAll<kv_Blast>();
  ASSERT_EQ(blasts.size(), 2u);
  if (isBob) {
    EXPECT_LT(health.health, 1000);
  }
  // Both games have played for the same time, so equal ages mean that the projectile exploded at
  // the same moment in both.
  Rooms::LocalPlayer()->SetProperties({{"age", static_cast<float>(blasts.back()->Age())}});
  Play(0.1f);
  const Properties& other = Rooms::FindPlayer(isAnn ? 2 : 1)->Table();
  EXPECT_NEAR(Property<float>(Rooms::LocalPlayer()->Table(), "age"), Property<float>(other, "age"), 0.1f);
}

TEST_F(WeaponsSeenTest, InvalidShotsAreIgnored) {
  Enter();
  Prepare({1, kTrigger, 8});
  struct Shot {
    const char* type;
    float spread, height;
    bool arrives;
  };
  // Each of the first three has one bad value: an unknown type, a spread that isn't a number, or
  // an infinite height. The valid shot proves that the setup works, and comes last so that its
  // bullet can't disturb the other checks.
  for (const Shot& one : {Shot{"Cannon", 1, 5, false}, Shot{"Machinegun", NAN, 5, false},
                          Shot{"Machinegun", 1, kInfinity, false}, Shot{"Machinegun", 1, 5, true}}) {
    // Calls the sync component directly, past the gun, so Ann's own game has no bullet even for
    // the valid shot.
    if (isAnn) own->Get<kv_PlayerSync>()->IsFire(one.type, one.spread, {0, one.height, 0}, kNoTurn);
    Play(0.1f);
    EXPECT_EQ(Find<kv_Bullet>() != nullptr, isBob && one.arrives) << one.type;
  }
}

TEST_F(WeaponsSeenTest, AShotgunIsLoadedShellByShell) {
  Enter();
  Prepare({2, kTrigger, 8});
  if (isAnn) {
    kv_Gun& gun = *own->GetBelow<kv_GunManager>()->CurrentGun();
    // With one shell left there are several to load, so after a second the figure should still be
    // in the repeated part.
    gun.bulletsLeft = 1;
    gun.reload(false, 0);
  }
  Play(1);
  if (isAnn) return;
  const Animator& figure = *FindByTag("Enemy")->Get<kv_PlayerSync>()->m_PlayerAnimation->Anim();
  EXPECT_EQ(figure.State(figure.Layer("UpBodyLayer")).name, "Reload_Repeat_Idle");
}

TEST_F(WeaponsSeenTest, TheRecoilOfEachShotIsSeenOnce) {
  constexpr int kRounds = 20;
  Enter();
  int recoils = 0;  // as Bob sees them
  float before = kInfinity;
  const auto watch = [&] {
    for (int frame = 0; frame < 120; ++frame) {
      Play(0.02f);
      if (isAnn) continue;
      const Animator& figure = *FindByTag("Enemy")->Get<kv_PlayerSync>()->m_PlayerAnimation->Anim();
      const AnimatorState arms = figure.State(figure.Layer("UpBodyLayer"));
      // The fraction is the position within the current pass of the animation. Any other state
      // counts as infinity, so that the next "Fire" is lower than it.
      const float now = arms.name == "Fire" ? std::fmod(arms.time, 1.0f) : kInfinity;
      // A recoil begins where the time falls. For infinity, 0.1, 0.5, 0.05 it falls twice, which
      // makes two recoils. The exchange returns the old value and stores the new one for the next
      // frame.
      recoils += now < std::exchange(before, now);
    }
  };
  const auto expectShots = [&](int shots) {
    // Ann's game doesn't watch, so its count stays 0. She checks her magazine instead: 20 rounds
    // less 3 shots leave 17.
    EXPECT_EQ(recoils, isBob ? shots : 0);
    if (isAnn) {
      EXPECT_EQ(own->GetBelow<kv_GunManager>()->CurrentGun()->bulletsLeft, kRounds - shots);
    }
  };
  for (const int gun : {2, 21}) {  // a shotgun, and a staff, which fires in the middle of its movement
    SCOPED_TRACE(gun);
    Prepare({gun, kTrigger, 40});
    if (isAnn) own->GetBelow<kv_GunManager>()->CurrentGun()->bulletsLeft = kRounds;
    recoils = 0;
    Input::FeedKey(kTrigger, isAnn);
    watch();
    Input::FeedKey(kTrigger, false);
    watch();
    expectShots(3);
    if (isAnn) {  // fires and lowers the gun before Bob's next frame
      Input::FeedKey(kTrigger, true);
      // PlayFrame advances Ann's game alone, so the press and the release both fall between two
      // frames of Bob's.
      PlayFrame();
      Input::FeedKey(kTrigger, false);
      for (int frame = 0; frame < 5; ++frame) PlayFrame();
    }
    watch();
    expectShots(4);
  }
}

TEST_F(WeaponsSeenTest, TheStaffStaysInHandDuringAMeleeAttack) {
  Enter();
  Prepare({21, kTrigger, 8});
  Input::FeedKey(Key::V, isAnn);
  Play(0.4f);
  if (isAnn) return;
  const auto& ann = *FindByTag("Enemy")->Get<kv_PlayerSync>();
  EXPECT_TRUE(ShowsBlade(ann));
  const auto staff = std::ranges::find_if(ann.NetworkGuns, [](const auto& gun) { return gun->Is(21); });
  // The blade is in use at this moment, and still no part of the staff may be hidden.
  for (const auto& part : (*staff)->Parts()) EXPECT_TRUE(part->Owner().Active());
}

TEST_F(WeaponsSeenTest, LeftHandedCharactersPointTheirStaffForward) {
  Enter();
  if (isAnn) {
    const auto profile = Own::Profile();
    const auto catalogue = Customization::CharacterData()->Characters;
    const auto corran = std::ranges::find(catalogue, "Character_13", &CustomizationCharacter::Uid);
    auto& loadout = *profile->Loadouts[profile->CurrentLoadout];
    // The cast makes JsonText write a plain customization set instead of the whole catalogue
    // entry.
    loadout.CustomizationSet = JsonText(static_cast<const BaseCustomizationSet&>(**corran));
    loadout.PrimaryWeaponID = 21;
    loadout.Melee = 25;
    // The new avatar is created after the loadout has changed, so that it appears with the new
    // character and weapons.
    Rooms::Destroy(own);
    ComeToLife();
  }
  Play(1);
  const auto isHeldWell = [](const SceneObject& staff, const SceneObject& holder) {
    // For unit vectors, 0.7 allows about 45 degrees: 30 degrees give 0.87 and pass, 60 give 0.5
    // and fail.
    return staff.Parent()->name.ends_with("_L") && glm::dot(staff.Forward(), holder.Forward()) > 0.7f;
  };
  const auto hasSaw = [](const auto& gun) { return gun->Is(25) && gun->Owner().Active(); };
  if (isAnn) {
    const auto& guns = *own->GetBelow<kv_GunManager>();
    EXPECT_TRUE(isHeldWell(guns.CurrentGun()->Owner(), *own));
    EXPECT_TRUE(guns.Gun(25)->Owner().Active())
        << "the character's saw must always be visible in the other hand";
  } else {
    const SceneObject& ann = *FindByTag("Enemy");
    const auto& twin = *ann.Get<kv_PlayerSync>();
    EXPECT_TRUE(isHeldWell(twin.CurrenGun->Owner(), ann));
    EXPECT_TRUE(std::ranges::any_of(twin.NetworkGuns, hasSaw));
  }
}

}

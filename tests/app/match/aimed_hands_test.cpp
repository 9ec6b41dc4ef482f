// What players see of their own gun while aiming.
#include "game/match/weapons/aimed_hands.h"

#include "engine/picture/camera.h"
#include "engine/picture/renderers.h"
#include "engine/ui/canvas.h"
#include "engine/ui/place.h"
#include "game/account/character/customization.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/weapons/weapon_factory.h"
#include "services/backend/records/player_settings_data.h"
#include "tests/app/match/player_in_field.h"
#include "tests/support/hands.h"

namespace {

// Aims guns and measures on the screen what the player would see of them. The right mouse button
// is held from the constructor on, Take() puts a gun into the hands, and Look() projects its
// meshes to find how high they reach and whether they hide the middle. Other tests check the black
// areas around the scope, a left-handed character, the frames after aiming is interrupted, and the
// pistol that fires after a stab.
constexpr int kRifle = 1, kPistols = 0, kSniper = 19, kStaff = 21;
// These are aimed through a frame on their top: Breacher, Solstice, Longhall and Thane.
constexpr std::array kLookedThrough{17, 10, 50, 54};

class AimedHandsTest : public PlayerInField {
 protected:
  AimedHandsTest() {
    Input::HoldPointer(true);
    Input::FeedKey(Key::MouseRight, true);
  }

  // Puts the gun into the primary slot of the current loadout and loads the guns anew, so any id
  // of the catalogue can be tried. A failed assertion only leaves this method, and the calling
  // test goes on.
  void Take(int gun) {
    guns->CurrentLoadout()->PrimaryWeaponID = gun;
    guns->LoadGuns();
    guns->SetGunActivated(false);
    ASSERT_TRUE(guns->TakeCurrentWeapon());
  }

  // The part of the gun that is visible. The middle of the view is (0, 0), and its top edge is at 1.
  struct Sight {
    // Starts at the bottom edge of the view, the value for a gun of which nothing reaches higher.
    float highest = -1;
    bool hidesMiddle = false;
  };
  Sight Look() const {
    Sight sight;
    for (const MeshRenderer* part : guns->animatorContainer->GetAllBelow<MeshRenderer>()) {
      std::vector<Vec3> corners;  // z is the distance from the eye
      for (const Vec3 corner : part->mesh->Vertices()) {
        const Vec3 at = Camera::Main()->ToScreen(part->Owner().ToWorld(corner));
        // Both axes are divided by the height, so lengths stay comparable. In a window of 1280 x
        // 720 the pixel (640, 720) becomes (0, 1), and (1280, 360) becomes (1.78, 0).
        const Vec2 place = (Vec2(at.x, at.y) * 2.0f - Screen::Size()) / Screen::Size().y;
        // Corners behind the eye are kept too, because the triangles refer to corners by index.
        corners.emplace_back(place, at.z);
        if (at.z > 0) sight.highest = std::max(sight.highest, place.y);
      }
      const auto& triangles = part->mesh->Triangles();
      for (std::size_t i = 0; i + 2 < triangles.size(); i += 3)
        sight.hidesMiddle |=
            HoldsMiddle(corners[triangles[i]], corners[triangles[i + 1]], corners[triangles[i + 2]]);
    }
    return sight;
  }

 private:
  // The middle is the origin, so it lies in the triangle if it is on the same side of all three
  // edges, whichever way round the corners run. For (-1, -1), (1, -1), (0, 1) the products are 2,
  // 1 and 1: all positive, so the middle is covered.
  static bool HoldsMiddle(Vec3 a, Vec3 b, Vec3 c) {
    const auto side = [](Vec3 from, Vec3 to) { return from.x * to.y - from.y * to.x > 0; };
    // A corner behind the eye has no usable place on the screen, so such a triangle is left out as
    // a whole.
    const bool isBeforeEye = a.z > 0 && b.z > 0 && c.z > 0;
    return isBeforeEye && side(a, b) == side(b, c) && side(b, c) == side(c, a);
  }
};

TEST_F(AimedHandsTest, NoGunCoversItsTarget) {
  const auto catalogue = WeaponFactory::GetGunSettings();
  int aimed = 0;
  for (const auto& weapon : *catalogue) {
    Take(weapon->GunID);
    const kv_Gun& gun = *guns->CurrentGun();
    if (gun.AimPosition == Vec3(0)) continue;  // blades, grenades and weapons with a scope
    Play(1);
    SCOPED_TRACE(weapon->GunName);
    ASSERT_TRUE(gun.isAmed);
    const Sight sight = Look();
    EXPECT_FALSE(sight.hidesMiddle);
    // The gun ends just below the middle of the view, or has a frame around it.
    const bool isFrame = std::ranges::find(kLookedThrough, weapon->GunID) != kLookedThrough.end();
    // Allows 0 to 0.2 for a frame and -0.2 to 0 for the others, in halves of the view's height.
    EXPECT_NEAR(sight.highest, isFrame ? 0.1f : -0.1f, 0.1f);
    ++aimed;
  }
  // Guns without an AimPosition are skipped, so without this the test could pass with nothing
  // measured.
  EXPECT_GT(aimed, 20);
}

TEST_F(AimedHandsTest, EverythingAroundTheScopeIsBlack) {
  Take(kSniper);
  Input::FeedKey(Key::MouseRight, true);  // aims
  const SceneObject& scope = *guns->CurrentGun()->Owner().FindChild("Scope/Picture");
  const auto area = [&scope](const char* name) { return ScreenRectOf(*scope.FindChild(name)); };
  // Wide, very wide and upright windows, two of them with odd sizes, where the middle falls
  // between pixels.
  for (const Vec2 window : {Vec2(1280, 720), Vec2(641, 479), Vec2(3840, 1080), Vec2(500, 1001)}) {
    SCOPED_TRACE(window.x);
    Screen::SetSize(window);
    Play(1);
    const Rect left = area("Left"), right = area("Right"), above = area("Above"), below = area("Below");
    // The sides must cover the full height, corners included. That is why the areas above and
    // below only need to reach their own edge.
    for (const Rect& side : {left, right}) {
      EXPECT_LE(side.y, 0);
      EXPECT_GE(side.y + side.height, window.y);
    }
    EXPECT_LE(left.x, 0);
    EXPECT_GE(right.x + right.width, window.x);
    EXPECT_LE(below.y, 0);
    EXPECT_GE(above.y + above.height, window.y);
    // The areas overlap the picture once it is opaque, because its edges may be in the middle of a pixel.
    for (const Rect& side : {left, right, above, below}) {
      const Rect shared = ScreenRectOf(scope).Intersection(side);
      EXPECT_GE(std::min(shared.width, shared.height), 2);
    }
  }
}

TEST_F(AimedHandsTest, LeftHandedCharactersCanAim) {
  const auto profile = PlayFabManager::Instance()->PlayerSettings();
  const auto corran = std::ranges::find(Customization::CharacterData()->Characters, "Character_13",
                                        &CustomizationCharacter::Uid);
  // The hand depends on the character worn, so the set is replaced and applied before the staff is
  // taken.
  profile->Loadouts[profile->CurrentLoadout]->CustomizationSet =
      JsonText(static_cast<const BaseCustomizationSet&>(**corran));
  const auto look = guns->Customization();
  look->Setup(look->CurrentLoadoutSet(), true, false, false);
  Play(0.5f);
  Take(kStaff);
  Play(1);
  ASSERT_TRUE(guns->IsLeftHanded());
  const Vec3 muzzle = Camera::Main()->ToScreen(guns->CurrentGun()->muzzlePoint->Position());
  // The muzzle may be off the middle by a twentieth of the width: between 576 and 704 in a window
  // 1280 wide.
  EXPECT_NEAR(muzzle.x / Screen::Size().x, 0.5f, 0.05f);
}

TEST_F(AimedHandsTest, AimingAlwaysEndsSmoothly) {
  struct Way {
    const char* what;
    std::function<void()> begin;
  };
  // Returns the action instead of doing it, so that it begins only when its turn in the loop
  // comes. The key is down for a single frame.
  const auto press = [](Key key) {
    return [key] {
      Input::FeedKey(key, true);
      PlayFrame();
      Input::FeedKey(key, false);
    };
  };
  const SceneObject& raised = avatar->GetBelow<AimedHands>()->Owner();
  for (const Way& one : {Way{"a stab", press(Key::V)}, Way{"a throw", press(Key::G)},
                         Way{"a reload", press(Key::R)}, Way{"another gun", [this] { Take(kPistols); }},
                         Way{"death", [this] { avatar->Get<kv_PlayerDamageManager>()->Suicide(); }}}) {
    SCOPED_TRACE(one.what);
    Take(kRifle);
    // Leaves room in the magazine, so that there is something to reload.
    guns->CurrentGun()->bulletsLeft = 1;
    Play(1);
    // The view must be narrowed by aiming first, or there would be no end of aiming to observe.
    ASSERT_LT(Camera::Main()->fieldOfView, 46);
    float width = Camera::Main()->fieldOfView, widest = width;
    Vec3 place = raised.LocalPosition();
    one.begin();
    for (int frame = 0; frame < 60; ++frame) {
      const float now = Camera::Main()->fieldOfView;
      EXPECT_LT(std::abs(now - width), 5) << "the field of view jumps by too many degrees in frame " << frame;
      widest = std::max(widest, now);
      width = now;
      // The hands belong to the avatar, so they can't be looked at once death has removed it.
      if (avatar) {
        EXPECT_LT(Distance(raised.LocalPosition(), place), 0.08f)
            << "the hands jump too far in frame " << frame;
        place = raised.LocalPosition();
      }
      PlayFrame();
    }
    // Only changing guns keeps the view narrow, as the new gun is aimed as well. The string_view
    // makes this compare characters and not addresses.
    EXPECT_EQ(widest > 55, one.what != std::string_view("another gun"));
  }
}

// The left hand holds the blade, and needs a moment to come back.
TEST_F(AimedHandsTest, AfterAStrokeThePistolInViewFiresFirst) {
  // Undoes what the constructor did: this shot is fired without aiming.
  Input::FeedKey(Key::MouseRight, false);
  Take(kPistols);
  kv_Gun& gun = *guns->CurrentGun();
  Play(0.5f);
  gun.currentDoubleGunHelperId = 1;  // the left one
  Press(Key::V);
  Input::FeedKey(Key::MouseLeft, true);
  const int rounds = gun.bulletsLeft;
  // Waits for the first round to leave, for at most 100 frames. Its muzzle must then be above the
  // bottom edge of the screen.
  for (int frame = 0; frame < 100 && gun.bulletsLeft == rounds; ++frame) PlayFrame();
  ASSERT_LT(gun.bulletsLeft, rounds);
  EXPECT_GT(Camera::Main()->ToScreen(gun.muzzlePoint->Position()).y, 0);
}

}

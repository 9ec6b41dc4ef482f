// What players see when they are hit.
#include "game/match/player/damage_indicator.h"

#include "content/content.h"
#include "content/match/screen/screen.h"
#include "engine/scene/find.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/place.h"
#include "engine/ui/widget.h"
#include "game/match/arena/scene_props.h"
#include "game/match/damage_info.h"
#include "game/match/player/fullscreen_fx.h"
#include "game/match/player/player_controls_controller.h"
#include "game/match/player/player_damage_manager.h"
#include "tests/app/match/player_in_field.h"

namespace {

// Hits a single player and reads from the scene what the screen shows: marks around the crosshair,
// the red effect and the ability to turn to the attacker. The first test needs only the fullscreen
// effects, while those of HitMarksTest use the avatar of PlayerInField. Their hits go through Hit,
// which also lets a moment pass so that the effects can react.
class DamageIndicatorTest : public WorldTest {
 protected:
  DamageIndicatorTest() { RegisterContent(); }
};

TEST_F(DamageIndicatorTest, FullscreenEffectsDontCatchPointers) {
  AddFullscreenFX(Create("UI"));
  const auto& effects = *Find<FullscreenFX>();
  for (const auto& effect :
       {effects.WhiteFlash, effects.Damage, effects.Toxic, effects.Healing, effects.Kill}) {
    ASSERT_TRUE(effect);
    EXPECT_FALSE(effect->ActiveSelf()) << effect->name;
    for (const Widget* widget : effect->GetAllBelow<Widget>(true))
      EXPECT_FALSE(widget->catchesPointer) << effect->name;
  }
  // The second round shows that the effect can be used again after it has switched itself off,
  // between 0.2 and 0.7 seconds after its start.
  for (int kill = 0; kill < 2; ++kill) {
    effects.Kill->SetActive(true);
    Play(0.2f);
    EXPECT_TRUE(effects.Kill->ActiveSelf());
    Play(0.5f);
    EXPECT_FALSE(effects.Kill->ActiveSelf());
  }
}

class HitMarksTest : public PlayerInField {
 protected:
  void Hit(float damage, Vec3 attacker) {
    kv_OnDamageInfo hit;
    hit.mFrom = "Bob";
    hit.mDamage = damage;
    // Despite its name, this field takes the attacker's position.
    hit.mDirection = attacker;
    avatar->Get<kv_PlayerDamageManager>()->GetDamage(hit);
    Play(0.1f);
  }
  static std::vector<Vec2> Marks() {
    std::vector<Vec2> places;
    // The marks are siblings of the crosshair's root. They are told from other siblings by their
    // HideAfter, and those not in use are inactive.
    for (SceneObject* child : Find<kv_Crosshair>()->CrossRoot()->Owner().Parent()->Children()) {
      if (child->Get<HideAfter>() && child->ActiveSelf()) places.push_back(PlaceOf(*child).position);
    }
    return places;
  }
};

// Hits the player twelve times. There are only ten marks, which are reused.
TEST_F(HitMarksTest, PointToTheAttackerAndDisappear) {
  struct Case {
    Vec3 attacker;
    Vec2 mark;  // relative to the middle of the screen
  };
  // An attacker ahead gives a mark at the top, one to the right a mark at the right, and so on.
  // The first attacker stands higher, which must not move the mark.
  const Case cases[] = {
      {{0, 5, 9}, {0, 80}}, {{9, 1, 0}, {80, 0}}, {{0, 1, -9}, {0, -80}}, {{-9, 1, 0}, {-80, 0}}};
  for (int hit = 0; hit < 12; ++hit) {
    // The last round of four directions repeats the same expectations with a lowered view, which
    // must not change them.
    if (hit == 8) Controls::updateTouchPad.Raise(0, -12.5f);  // the player looks down, as from a tower
    const Case& one = cases[hit % 4];
    Hit(1, one.attacker);
    ASSERT_EQ(Marks().size(), 1u) << hit;
    EXPECT_LT(glm::distance(Marks()[0], one.mark), 15) << hit;
    Play(1.5f);
    EXPECT_TRUE(Marks().empty()) << hit;
  }
}

TEST_F(HitMarksTest, TheAttackerOfTheLastLifeIsForgotten) {
  const auto& controls = *Find<PlayerControlsController>();
  Hit(1, {0, 1, 9});
  EXPECT_TRUE(controls.CanRotateToAttacker());
  const SceneObject& red = *Find<FullscreenFX>()->Damage;
  EXPECT_TRUE(red.Active());
  Hit(1000, {0, 1, 9});
  Play(5.5f);
  EXPECT_FALSE(red.Active())
      << "the red effect must end with the player's death, so that the killer can be seen";
  ComeToLife();
  EXPECT_FALSE(controls.CanRotateToAttacker());
  // From here the old attacker at (0, 1, 9) lies to the front left. Turning there would bring the
  // forward z down to about 0.62, so 0.99 proves that the key has done nothing.
  avatar->SetPosition({5, 0.9f, 5});
  Input::FeedKey(Key::F, true);
  Play(0.6f);
  EXPECT_GT(avatar->Forward().z, 0.99f);
}

// The avatar, which shows the effect, disappears soon after the death.
TEST_F(HitMarksTest, TheRedEffectFadesInsteadOfVanishing) {
  const SceneObject& red = *Find<FullscreenFX>()->Damage;
  Hit(1000, {0, 1, 9});
  // Starts at 1, so the test also fails if the effect never shows.
  float opacity = 1;
  for (int frame = 0; frame < 50 && red.Active(); ++frame) {
    // Read before time passes, so the value of the last visible frame is kept.
    opacity = red.Get<CanvasGroup>()->opacity;
    Play(0.02f);
  }
  EXPECT_FALSE(red.Active());
  EXPECT_LT(opacity, 0.1f);
}

}

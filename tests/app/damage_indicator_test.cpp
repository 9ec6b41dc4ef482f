// What a player sees of a hit.
#include "game/player/damage_indicator.h"

#include "content/content.h"
#include "content/match_ui/screen.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "engine/ui/widget.h"
#include "game/match/game_manager.h"
#include "game/match/room_menu.h"
#include "game/match_ui/hud.h"
#include "game/player/fullscreen_fx.h"
#include "game/player/player_controls_controller.h"
#include "tests/support/world_test.h"

namespace {

class DamageIndicatorTest : public WorldTest {
 protected:
  DamageIndicatorTest() { RegisterContent(); }
};

// The effects are laid over the whole screen, so a widget in them that caught the pointer would
// keep it from the controls below. They start switched off, so the search for widgets has to take
// in inactive objects.
TEST_F(DamageIndicatorTest, FullscreenEffectsLeaveThePointerAlone) {
  AddFullscreenFX(Create("UI"));
  const auto& effects = *Find<FullscreenFX>();
  for (const auto& effect :
       {effects.WhiteFlash, effects.Damage, effects.Toxic, effects.Healing, effects.Kill}) {
    ASSERT_TRUE(effect);
    EXPECT_FALSE(effect->ActiveSelf()) << effect->name;
    for (const Widget* widget : effect->GetAllBelow<Widget>(true))
      EXPECT_FALSE(widget->catchesPointer) << effect->name;
  }
  // Goes round twice to show that the effect can start again after it has switched itself off:
  // still on after 0.2 seconds, off by 0.7.
  for (int kill = 0; kill < 2; ++kill) {
    effects.Kill->SetActive(true);
    Play(0.2f);
    EXPECT_TRUE(effects.Kill->ActiveSelf());
    Play(0.5f);
    EXPECT_FALSE(effects.Kill->ActiveSelf());
  }
}

}

/*
 * Builds a small scene for looking at the death screen without a match: a level, a fighter, the
 * HUD and the screen itself. InventedDeath shows a killer's card as soon as it starts, and seven
 * seconds later it switches the same screen to the view for watching.
 */
#include "content/match/screen/death.h"
#include "content/match/screen/hud.h"
#include "content/pieces.h"
#include "content/scenes/parts.h"
#include "engine/level/build_level.h"
#include "engine/level/map_picture.h"
#include "engine/picture/camera.h"
#include "engine/picture/material.h"
#include "engine/scene/find.h"
#include "engine/ui/text.h"
#include "game/framework/texts/localization_text.h"
#include "game/match/hud/color_keys.h"
#include "game/match/hud/hud.h"
#include "game/match/hud/kill_feed_lines.h"
#include "game/match/hud/mini_map.h"
#include "game/match/player/spectator.h"
#include "game/widgets/gameplay_timer.h"

namespace {

constexpr float kCardFor = 7;  // seconds

// Shows the killer's card, then the view after a death in the monster mode, with made-up values.
class InventedDeath : public Component {
 public:
  // Must be set before the component starts; BuildDeathScene does so right after adding it.
  Ref<SpectatorController> screen;

 protected:
  void WhenStarted() override {
    screen->Show("Nightjar", "image_weapon_ks_riffle_01", 2, 4, 5, 1200, 17, "image_killsign_03", "FF8A2B",
                 "");
    screen->View().Score->text = "118";
    screen->View().LeagueName->SetLocalizationKey("title_league_platinum");
    Find<GamePlayHUDController>()->View().KillFeedController->UpdateKillFeed(
        {{"Nightjar", "Redkestrel", "image_weapon_ks_riffle_01", 1, ColorKeys::OtherTeamColor,
          ColorKeys::MyTeamColor, -1, false}});
    StartTimer("Watch", kCardFor, 0, &InventedDeath::Watch);
  }

 private:
  void Watch() {
    screen->Show(5, false);
    const SpectatorView& view = screen->View();
    for (const auto& part : {view.bottomMenuButtons, view.watchingGO}) part->SetActive(true);
    for (const auto& part : {view.eliminatedGO, view.leftPanelMenuButtonGO}) part->SetActive(false);
    // Hides the frame made by AddCountdown, and with it the ring and the seconds.
    screen->timer->Owner().Parent()->SetActive(false);
    view.greyscaleFX->material->SetFloat("_Saturate", 0.3f);
  }
};

}

void BuildDeathScene() {
  const PlacedLevel yard = BuildLevel(Create("Level"), "yard");
  AddFighter("Character_01", "KS_Rifle_001", {-9, 0, -9}, 20);
  // The position of the camera after a death.
  const Quat heading = Euler(0, 20, 0);
  // The same spot as the fighter's. The camera is 3.1 behind it and 2.15 above, and looks at a
  // point 6 ahead and only 0.55 high, so it tilts down.
  const Vec3 feet{-9, 0, -9};
  AddMainCamera(feet + heading * Vec3(0.45f, 2.15f, -3.1f), feet + heading * Vec3(0, 0.55f, 6));
  SceneObject& screen = Pieces::NewScreen("UI");
  // Comes before the HUD, which thereby lies in front of the veil and keeps its colours.
  Image& veil = AddGreyVeil(screen);
  BuildHud(screen);
  screen.GetBelow<kv_MiniMap>(true)->ShowLevel(PaintMap(yard.plan));
  screen.Add<InventedDeath>().screen = &AddDeath(screen, veil);
}

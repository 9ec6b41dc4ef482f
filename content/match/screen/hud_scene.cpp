/*
 * Sets up a small scene in which the heads-up display can be looked at without playing a match.
 * BuildHudScene creates a level, a fighter, a camera and the real display, then adds two
 * components that stand in for the game: one supplies marks for the map, the other values for the
 * gauges, kill feed and praise. Both look up the widgets by type, so the display has to be built
 * before they start.
 */
#include "content/match/screen/hud_scene.h"

#include "content/match/screen/hud.h"
#include "content/pieces.h"
#include "content/scenes/parts.h"
#include "engine/level/build_level.h"
#include "engine/level/map_picture.h"
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "game/framework/texts/localization.h"
#include "game/match/event_handler.h"
#include "game/match/hud/color_keys.h"
#include "game/match/hud/combos.h"
#include "game/match/hud/gauges.h"
#include "game/match/hud/hud.h"
#include "game/match/hud/mini_map.h"
#include "game/match/rules/kill_feed.h"
#include "game/widgets/gameplay_timer.h"

namespace {

std::string Words(const std::string& key) {
  return Localization::Instance()->GetValueByKey(key);
}

void ShowLines(KillFeedController& feed) {
  const Color mine = ColorKeys::MyTeamColor, other = ColorKeys::OtherTeamColor;
  // Five entries, as many as the feed has lines. They mix ordinary kills with messages that have
  // no victim and carry their text in place of a picture's name. One name contains markup and one
  // is very long, to show how the layout copes with them.
  const std::vector<KillFeedDesc> lines{
      {"Redkestrel", "Bramble", "image_weapon_ks_riffle_01", 1, mine, other, -1, false},
      {"Oak_77", "Nightjar", "image_melee_ks_knife_01", 4, other, mine, -1, false},
      {"Vesper", "", Words("gp_title_joined"), kv_EventHandler::Joined, Color::White, Color::White, -1,
       false},
      {"<size=200>X", "", Words("gp_has_accident"), kv_EventHandler::OwnFault, other, other, -1, false},
      {"Nightjar", "WWWWLongNameHere1420", "image_grenade", 2, mine, other, -1, false},
  };
  feed.UpdateKillFeed(lines);
}

// Shows two teammates and an opponent on the map. The camera takes the place of the player.
class InventedMarks : public Component {
 protected:
  void WhenStarted() override {
    Find<kv_MiniMap>()->SetTarget(&Camera::Main()->Owner());
    for (const Vec3 place : {Vec3(-9, 0, -9), Vec3(-14, 0, -2), Vec3(2, 0, -12)}) {
      SceneObject& bearer = Create("Bearer");
      bearer.SetPosition(place);
      marks_.emplace_back(&bearer.Add<kv_MiniMapItem>());
    }
  }
  void EachFrame() override {
    for (const auto& mark : marks_) {
      // Skips a mark until it has been created. The first one gets icon 0, the other two get icon
      // 1.
      if (mark->WasCreated()) mark->ShowIcon(mark == marks_.front() ? 0 : 1, false);
    }
  }

 private:
  std::vector<Ref<kv_MiniMapItem>> marks_;
};

// Sets made-up values once all widgets have started.
class InventedFigures : public Component {
 protected:
  void WhenStarted() override {
    // These three go through the game's events, while the values below are set directly on the
    // widgets.
    kv_EventHandler::PlayerLocalSpawnEvent("Delta");
    kv_EventHandler::UpdateSlotEvent("MedKit", 5);
    kv_EventHandler::UpdateSlotEvent("Grenade", 2);
    Find<HPController>()->SetHp(73, 100, 0);
    Find<ArmorController>()->SetArmor(50, 100);
    auto& rounds = *Find<AmmoController>();
    rounds.SetWeaponIcon("image_weapon_ks_riffle_01");
    // Few rounds left of 30, together with the warning colour set next.
    rounds.SetBulletsLeft(7, 30, false);
    rounds.SetRoundsColor(Look::kBad);
    rounds.SetNote("Pick Up Ammo <color=orange>2</color>");
    auto& crosshair = *Find<CrossHairView>();
    // The same width that AddCross starts with.
    crosshair.Spread = 64;
    crosshair.Alpha = crosshair.LooAlpha = 1;
    const auto& hud = *Find<GamePlayHUDController>();
    ShowLines(*hud.View().KillFeedController);
    hud.GrenadeTimer->Init(-1, nullptr, 0.5f);
    // The cooldown's timer is left alone, because its bar lies in the same place as this one.
    hud.EnergyTimer->Init(-1, nullptr, 0.5f);
  }
  void EachFrame() override {  // repeats the praise, which disappears after a moment
    // Waits until both words have removed themselves, then adds the pair again, so they don't pile
    // up.
    if (FindAll<ComboItem>().empty()) {
      Find<CombosController>()->AddComboItem(Words("gp_double_kill"));
      Find<CombosController>()->AddComboItem(Words("gp_headshot"));
    }
  }
};

}

void BuildHudScene() {
  // Kept in a variable because the map is painted from its plan further down.
  const PlacedLevel yard = BuildLevel(Create("Level"), "yard");
  AddFighter("Character_01", "KS_Rifle_001", {-9, 0, -9}, 200);
  AddMainCamera({-16, 1.9f, -17.6f}, {-9, 1.2f, -7});
  SceneObject& screen = Pieces::NewScreen("UI");
  BuildHud(screen);
  screen.GetBelow<kv_MiniMap>(true)->ShowLevel(PaintMap(yard.plan));
  screen.Add<InventedMarks>();
  screen.Add<InventedFigures>();
}

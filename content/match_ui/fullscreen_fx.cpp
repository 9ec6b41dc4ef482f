// What covers the whole view for a moment, and the marks of hits. The match is played through it: nothing
// here catches pointers.
#include "game/player/fullscreen_fx.h"

#include "content/match_ui/match_look.h"
#include "content/match_ui/screen.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/widget_animator.h"
#include "game/player/scene_props.h"

using namespace MatchLook;

namespace {

constexpr int kRimSteps = 12;  // they add up towards the edge
constexpr float kRimOpacity = 0.09f;
constexpr float kMarkSeconds = 1.5f, kKillSeconds = 0.5f;

// A coloured rim, as deep as told, that leaves the middle free.
void AddRim(SceneObject& effect, Color color, float depth) {
  color.a = kRimOpacity;
  for (int i = 1; i <= kRimSteps; ++i) {
    const float width = depth * static_cast<float>(i) / kRimSteps;
    const std::string step = std::to_string(i);
    Plate(effect, "Left" + step, {{0, 0}, {0, 1}, {0, 0.5f}, {0, 0}, {width, 0}}, color);
    Plate(effect, "Right" + step, {{1, 0}, {1, 1}, {1, 0.5f}, {0, 0}, {width, 0}}, color);
    Plate(effect, "Top" + step, {{0, 1}, {1, 1}, {0.5f, 1}, {0, 0}, {0, width}}, color);
    Plate(effect, "Bottom" + step, {{0, 0}, {1, 0}, {0.5f, 0}, {0, 0}, {0, width}}, color);
  }
}

SceneObject& AddEffect(SceneObject& effects, const std::string& name, Color color, float depth) {
  SceneObject& effect = effects.AddChild(name);
  effect.SetActive(false);
  effect.Add<CanvasGroup>();
  AddRim(effect, color, depth);
  return effect;
}

// Each time that it is shown it fades and hides itself.
void FadeAway(SceneObject& object, float seconds) {
  auto& group = With<CanvasGroup>(object);
  auto& animator = object.Add<WidgetAnimator>();
  animator.Add("Fade", {.seconds = seconds * 1.1f,  // hidden before it would begin again
                        .show = [&group](float progress) { group.opacity = 1 - progress * progress; }});
  animator.SetBool("Fade", true);
  object.Add<HideAfter>().seconds = seconds;
}

}

void AddFullscreenFX(SceneObject& screen) {
  SceneObject& page = screen.AddChild("FullscreenFX");
  auto& effects = page.Add<FullscreenFX>();
  effects.Damage = &AddEffect(page, "Damage", Look::kBad, 260);
  effects.Toxic = &AddEffect(page, "Toxic", {0.55f, 0.8f, 0.15f, 1}, 260);
  effects.Healing = &AddEffect(page, "Healing", Look::kGood, 160);
  effects.Kill = &AddEffect(page, "Kill", Look::kGold, 120);
  FadeAway(*effects.Kill, kKillSeconds);
  effects.WhiteFlash = &Plate(page, "WhiteFlash", Place(), Color::White).Owner();
  effects.WhiteFlash->SetActive(false);
}

void BuildDamageMark(SceneObject& root) {
  root.SetActive(false);
  PlaceOf(root) = {Anchor::Center, {0, 0}, {72, 56}};
  Picture(root, "Arrow", Place(), "Sprites/arrow_up", Look::kBad);
  FadeAway(root, kMarkSeconds);
}

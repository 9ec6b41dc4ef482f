// Effects that cover the whole view for a moment, and markers for hits. Nothing here catches pointers,
// because the match continues behind it.
#include "game/match/player/fullscreen_fx.h"

#include "content/match/screen/match_look.h"
#include "content/match/screen/screen.h"
#include "engine/storage/picture.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/widget_animator.h"
#include "game/match/arena/scene_props.h"
#include "game/match/event_handler.h"

using namespace MatchLook;

namespace {

constexpr float kMarkSeconds = 1.5f, kKillSeconds = 0.5f, kHealingSeconds = 1;

// Adds a coloured rim that leaves the middle of the view free.
SceneObject& AddEffect(SceneObject& effects, const std::string& name, Color color) {
  Image& rim = Plate(effects, name, Place(), color);
  rim.sprite = Resources::Load<Sprite>("Textures/rim");
  rim.Owner().SetActive(false);
  rim.With<CanvasGroup>();
  return rim.Owner();
}

// Makes the object fade out and hide itself each time it is shown.
void FadeAway(SceneObject& object, float seconds) {
  auto& group = With<CanvasGroup>(object);
  auto& animator = object.Add<WidgetAnimator>();
  // Slightly longer than the object is shown, so that the animation doesn't start again.
  animator.Add("Fade", {.seconds = seconds * 1.1f,
                        .show = [&group](float progress) { group.opacity = 1 - progress * progress; }});
  animator.SetBool("Fade", true);
  object.Add<HideAfter>().seconds = seconds;
}

}

void AddFullscreenFX(SceneObject& screen) {
  SceneObject& page = screen.AddChild("FullscreenFX");
  auto& effects = page.Add<FullscreenFX>();
  effects.Damage = &AddEffect(page, "Damage", Look::kBad.WithAlpha(0.85f));
  effects.Toxic = &AddEffect(page, "Toxic", {0.55f, 0.8f, 0.15f, 0.6f});
  effects.Healing = &AddEffect(page, "Healing", Look::kGood.WithAlpha(0.6f));
  FadeAway(*effects.Healing, kHealingSeconds);
  effects.Kill = &AddEffect(page, "Kill", Look::kGold.WithAlpha(0.6f));
  FadeAway(*effects.Kill, kKillSeconds);
  effects.WhiteFlash = &Plate(page, "WhiteFlash", Place(), Color::White).Owner();
  effects.WhiteFlash->SetActive(false);
  // Plays for every kill, even if they follow quickly. Kills by teammates only flash.
  kv_EventHandler::OnKillEnemy.Add(&Sounding(page, "kill"), &AudioSource::Play);
}

void BuildDamageMark(SceneObject& root) {
  root.SetActive(false);
  PlaceOf(root) = {Anchor::Center, {0, 0}, {72, 56}};
  Picture(root, "Arrow", Place(), "Sprites/arrow_up", Look::kBad);
  FadeAway(root, kMarkSeconds);
}

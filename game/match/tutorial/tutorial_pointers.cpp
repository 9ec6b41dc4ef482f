/*
 * Draws the tutorial's marks for targets in and out of view, times the film and shows the menu's
 * pointers at buttons. Once a mark has a target, its AfterFrame projects the target's position to
 * the screen each frame and moves or hides the image. The film is only a clock here: after
 * OnStart, EachFrame counts up to the length and then tells the director. The menu part creates
 * its pointers hidden and shows them once no popup is open.
 */
#include "game/match/tutorial/tutorial_pointers.h"

#include "engine/picture/camera.h"
#include "engine/scene/template.h"
#include "engine/time/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "game/framework/core/app_controller.h"
#include "game/match/tutorial/cut_scene_tutor.h"

namespace {

// Minimum angle in degrees between the view's direction and the direction from the target to the camera. So a
// target is marked if it is at most 60 degrees off the centre of the view.
constexpr float kBehind = 120;
constexpr float kNear = 5;  // metres; closer targets need no mark

const Camera* PlayerView() {
  return AppController::Instance()->PlayerCamera();
}

// `pixels` is measured from the middle of the screen. Without a canvas above the image, they are
// used unscaled.
void PlaceFromMiddle(const Image& pointer, Vec2 pixels) {
  const Canvas* canvas = pointer.Owner().GetAbove<Canvas>();
  pointer.place.position = canvas ? canvas->ToUnits(pixels) : pixels;
}

}

// --- targets in view ---

void OnScreenTargetCanvas::WhenCreated() {
  _renderer = Get<Image>();
  _renderer->SetEnabled(false);
}

void OnScreenTargetCanvas::SwitchTarget(SceneObject* place) {
  target = place;
  if (!place) _renderer->SetEnabled(false);
}

bool OnScreenTargetCanvas::IsWorthMarking() const {
  const Camera* view = PlayerView();
  if (!target || !view) return false;
  // Points from the target to the camera, so a target straight ahead gives 180 degrees and one
  // directly to the side 90.
  const Vec3 back = view->Owner().Position() - target->Position();
  return Angle(view->Owner().Forward(), back) >= kBehind && glm::length(back) >= kNear;
}

void OnScreenTargetCanvas::AfterFrame() {
  _renderer->SetEnabled(IsWorthMarking());
  // An enabled image means that IsWorthMarking found both a target and a camera, so neither is
  // checked again below.
  if (!_renderer->Enabled()) return;
  const Vec2 seen(PlayerView()->ToScreen(target->Position() + _targetOffset));
  // On a 1920 by 1080 screen, (2000, 540) is clamped to (1920, 540) and becomes (960, 0) from the
  // middle.
  PlaceFromMiddle(*_renderer, glm::clamp(seen, Vec2(0), Screen::Size()) - Screen::Size() / 2.0f);
}

// --- targets out of view ---

void OffScreenTargetCanvas::WhenStarted() {
  _renderer = Get<Image>();
  updatetimer = Updatetimer;
}

bool OffScreenTargetCanvas::IsShown() const {
  return _renderer && _renderer->ActiveAndEnabled();
}

void OffScreenTargetCanvas::Hide() {
  _renderer->SetEnabled(false);
  // The next appearance starts with the first sprite.
  i = 0;
}

void OffScreenTargetCanvas::Animate() {
  // A negative time stops the animation, so a negative WeitAfterLoop plays the sprites just once.
  if (AnimSprite.empty() || updatetimer < 0) return;
  updatetimer -= Time::FrameTime();
  if (updatetimer > 0) return;
  _renderer->sprite = AnimSprite[i++];
  updatetimer = Updatetimer;
  if (i < AnimSprite.size()) return;
  i = 0;
  // The last sprite stays for this pause instead of the usual step.
  updatetimer = WeitAfterLoop;
}

// Returns the angle from v2 to v1 in radians, counterclockwise positive: (0, 1) against (1, 0)
// gives +pi/2.
float OffScreenTargetCanvas::Vector2dSignedAngle(Vec2 v1, Vec2 v2) {
  return -std::atan2(v1.x * v2.y - v1.y * v2.x, v1.x * v2.x + v1.y * v2.y);
}

// Distance from the middle to the edge of the screen's rectangle, scaled by OffsetScreen, in the
// direction `angle`. With 1920 by 1080 and a scale of 0.5, `reach` is (480, 270): 480 at 0
// degrees, about 382 at 45. At 0 degrees `toTop` is infinite, and the minimum drops it.
float OffScreenTargetCanvas::RectangleRadius(Vec2 size, float angle) const {
  const Vec2 reach = size / 2.0f * OffsetScreen;
  const float toSide = reach.x * std::abs(1 / std::cos(angle)),
              toTop = reach.y * std::abs(1 / std::sin(angle));
  return std::min({glm::length(size), toSide, toTop});
}

void OffScreenTargetCanvas::AfterFrame() {
  Animate();
  const Camera* view = PlayerView();
  if (!_target || !view) return Hide();
  const Vec2 size = Screen::Size();
  const Vec3 seen = view->ToScreen(_target->Position() + _targetOffset);
  if (seen.z > 0 && seen.x > 0 && seen.x < size.x && seen.y > 0 && seen.y < size.y) return Hide();

  Vec2 way = Vec2(seen) - size / 2.0f;
  if (seen.z < 0) way = -way;  // positions behind the camera are mirrored
  const float angle = Vector2dSignedAngle(Normalize(way), {1, 0});
  _renderer->SetEnabled(true);
  PlaceFromMiddle(*_renderer, RectangleRadius(size, angle) * Vec2(std::cos(angle), std::sin(angle)));
  // Clamped after the conversion, so both limits are in canvas units.
  _renderer->place.position.y = std::clamp(_renderer->place.position.y, lowest, highest);
  // A target straight above has an angle of 90 degrees and leaves the image unrotated; one to the
  // right turns it by -90.
  Owner().SetLocalEulerAngles({0, 0, glm::degrees(angle) - 90});
}

// --- the film ---

void PlayVideoClip::SetTutor(CutScene_Tutor* director) {
  tutor = director;
}

void PlayVideoClip::OnStart() {
  isPlaying_ = true;
  position_ = -1;  // until its first frame
}

void PlayVideoClip::EachFrame() {
  if (!isPlaying_) return;
  // The first frame counts as 0, so a long wait before it doesn't shorten the film.
  position_ = position_ < 0 ? 0 : position_ + Time::FrameTime();
  if (position_ < length) return;
  // Cleared before the call, so each OnStart reports one end.
  isPlaying_ = false;
  EndReached();
}

void PlayVideoClip::EndReached() {
  if (tutor) tutor->OnFinishIntro();
}

// --- in the menu ---

void CutScene_TutorUI::AfterStart() {
  for (const auto& button : GoInBattleGroundButton) {
    const auto& pointer = CheckSpecButtom(*button) ? LookAtMeButtonSpecial : LookAtMeButton;
    GoInBattleGroundElelents.emplace_back(&Instantiate(*pointer, button.Get()));
  }
  HelpersActive(GoInBattleGroundElelents, false);
  HelpersActive(DisableGameObject, false);
}

void CutScene_TutorUI::HelpersActive(const std::vector<Ref<SceneObject>>& helpers, bool active) {
  for (const auto& helper : helpers) {
    if (helper) helper->SetActive(active);
  }
}

// Compares addresses, so only the very same object counts.
bool CutScene_TutorUI::CheckSpecButtom(const SceneObject& button) const {
  return std::ranges::count(SpecGoInBattleGroundButton, &button, &Ref<SceneObject>::Get) > 0;
}

// Null entries are skipped, and an empty list means that nothing blocks.
bool CutScene_TutorUI::ActivePopup() const {
  return std::ranges::any_of(BlockPopup, [](const auto& popup) { return popup && popup->Active(); });
}

void CutScene_TutorUI::AfterFrame() {
  if (_cutScenePart == CutScenePart::Part_WeitCloseNamePopup && !ActivePopup()) {
    Log::Write("NamePopup IS Close");
    _cutScenePart = CutScenePart::Part_GoInBattleGround;
  }
  if (_cutScenePart != CutScenePart::Part_GoInBattleGround) return;
  // The exchange stores the current part and returns the previous one, so the pointers are
  // switched on once on entering this part, not in each frame.
  if (std::exchange(_cutScenePartBlock, _cutScenePart) != _cutScenePart)
    HelpersActive(GoInBattleGroundElelents, true);
}

/*
 * Turns a test's wishes into touches, keys and text fed to Input, and plays frames in between so
 * that one step is handled before the next is fed. Touches aim at the centre of the target's
 * rectangle on the screen. Choose waits until CanPress finds the control itself at that point,
 * then taps it.
 */
#include "tests/support/hands.h"

#include "engine/scene/find.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/pointer.h"
#include "tests/support/world_test.h"

namespace {

// All gestures share this finger, so each must end with a release before the next starts.
constexpr int kFinger = 0;
constexpr int kDragFrames = 5;

Vec2 MiddleOf(const Target& target) {
  EXPECT_TRUE(target.object.Active()) << target.object.Description() << " is hidden.";
  return ScreenRectOf(target.object).Centre();
}

}

// Waits until the press counts, like a player who has seen what is there.
void Tap(const Target& target) {
  while (DoubleClicks::Ignores(MiddleOf(target))) WorldTest::PlayFrame();
  Drag(target, {0, 0});
}

void DoubleClick(const Target& target) {
  const Vec2 place = MiddleOf(target);
  for (const bool isDown : {true, false, true, false}) {
    Input::FeedTouch(kFinger, isDown, place);
    WorldTest::Play(0.1f);
  }
}

void Drag(const Target& target, Vec2 by) {
  const Vec2 start = MiddleOf(target);
  Input::FeedTouch(kFinger, true, start);
  WorldTest::PlayFrame();
  // A drag by 100 pixels moves 20 further in each of the five frames. Tap passes {0, 0}, which
  // skips the loop and leaves one frame down and one up.
  for (int frame = 1; frame <= kDragFrames && by != Vec2(0); ++frame) {
    Input::FeedTouch(kFinger, true, start + by * (static_cast<float>(frame) / kDragFrames));
    WorldTest::PlayFrame();
  }
  Input::FeedTouch(kFinger, false, start + by);
  WorldTest::PlayFrame();
}

void Press(Key key) {
  Input::FeedKey(key, true);
  WorldTest::PlayFrame();
  Input::FeedKey(key, false);
  WorldTest::PlayFrame();
}

bool CanPress(const std::string& name) {
  const SceneObject* control = FindByName(name);
  if (!control) return false;
  const Vec2 middle = ScreenRectOf(*control).Centre();
  // Compares objects, not names, so a covering control of the same name doesn't count.
  return Pointer::ControlAt(middle) == control && !DoubleClicks::Ignores(middle);
}

// Describes what is in front of a control that can't be pressed.
static std::string WhatIsAt(const std::string& name) {
  const SceneObject* control = FindByName(name);
  if (!control) return " isn't there";
  std::string found = " can't be pressed:";
  for (const SceneObject* at = Pointer::ObjectAt(ScreenRectOf(*control).Centre()); at; at = at->Parent())
    found += " " + at->name;
  return found;
}

void Choose(const std::string& name) {
  constexpr int kPatience = 2000;  // frames
  for (int frames = 0; frames < kPatience && !CanPress(name); ++frames) WorldTest::PlayFrame();
  // A failed ASSERT returns from this function only: the test is marked as failed but continues
  // without the tap.
  ASSERT_TRUE(CanPress(name)) << name << WhatIsAt(name);
  Tap(*FindByName(name));
}

void Type(const Ref<InputField>& field, std::string_view text, Key end) {
  Tap(field);
  Input::FeedText(text);
  WorldTest::PlayFrame();
  Press(end);
}

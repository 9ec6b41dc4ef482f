// Protects controls against presses that were meant for something else. All controls ignore the second click
// of a double click if its first click has changed what is there (see Pointer::Ignores). Add this only to
// prices, which also ignore a double click on themselves, and to controls that appear by themselves.
//
//   PlainButton(card, "btnUpgrade", place, "upgrade_begin").With<Deliberate>();
#pragma once

#include "engine/scene/component.h"

class Deliberate : public Component {
 public:
  static constexpr float kDoubleClick = 0.5f;  // seconds
  static constexpr float kImpatience = 1.5f;   // seconds, until even impatient players see a change

  // Returns whether a press can count. The player needs a quarter of a second to react to a button that has
  // just appeared: until then, the press was meant for something else. If the last press was at the same
  // place, half a second must pass.
  bool CanFeel(bool isElsewhere) const;
  // Called for each ignored press. If the half second isn't over yet, it starts again, because impatient
  // players press more than twice. After a second and a half, every press counts.
  void StartAgain();
  static void WhenUncovered();  // call this when something that covered the page has disappeared

  // The real length of this frame, but at most a tenth of a second: if the screen was frozen for longer, the
  // player saw the change late.
  static float FrameSeen();

 private:
  void WhenEnabled() override;
  void EachFrame() override;

  int seenSince_ = 0;  // value of `uncoverings` when it became visible; 0: not visible yet
  float seenSeconds_ = 0;
  float restSeconds_ = 0;  // since it became visible, or since the last press that was ignored
};

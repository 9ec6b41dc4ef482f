// Ignores presses that weren't meant for what they hit.
//
// Many players click twice where once is enough. The second click of a double click only counts if the
// control that the first one hit is still there. Otherwise, it would press whatever the first one has brought
// to that place. A neighbour that was there before can always be pressed. All controls follow this rule; the
// components below are for the exceptions.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

// For controls that appear by themselves, such as an invitation. They ignore presses for a quarter of a
// second, because players need this long to react. Popups that have it ignore the back key for as long.
class Deliberate : public Component {
 public:
  bool IsNew() const;
  static void WhenUncovered();  // call this when something that covered the page has disappeared

 private:
  void WhenEnabled() override;
  double enabledAt_ = 0;
};

// For prices. They also ignore double and impatient clicks on themselves, which would pay twice.
//   PlainButton(card, "btnUpgrade", place, "upgrade_begin").With<Priced>();
class Priced : public Deliberate {};

// For buttons that lead to the previous page. Each page has its own, but for players, they are one button:
// quick clicks lead back through several pages.
class BackButton : public Component {};

namespace DoubleClicks {

inline constexpr float kSeconds = 0.5f;  // from the first press to the second

bool Ignores(Vec2 screenPoint);  // whether a press there would be ignored now

// Called by the pointers.
void EachFrame();
bool Press(Vec2 screenPoint);   // returns whether the press counts
void Forget(Vec2 screenPoint);  // the last press there was no click, but the start of a drag
void ForgetAll();               // the player has moved the page, and expects something else at the same place

}

// A press that counted, and the ones that follow so quickly that the player can't have seen its effect yet.
class PressSeries {
 public:
  static constexpr float kImpatience = 0.3f;  // seconds; players who press more than twice are faster

  void Begin(float pause = DoubleClicks::kSeconds);  // a press counted, and more may follow within this time
  void Prolong(float pause = kImpatience);  // a press was ignored, and more may follow within this time
  bool HasEnded() const;

 private:
  double start_ = 0, end_ = 0;
};

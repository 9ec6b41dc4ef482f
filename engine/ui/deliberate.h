// Ignores presses that were probably meant for something else. Add this to a control that must not be pressed
// by accident: because it costs money, items or time, because it changes a setting or closes news unread, or
// because another page has its "back" button at the same place.
//
//   PlainButton(card, "btnVideo", place, "buy_video").With<Deliberate>();
#pragma once

#include "engine/scene/component.h"

class Deliberate : public Component {
 public:
  // Returns whether a press should count. The player needs a quarter of a second to react to a button that
  // has just appeared: until then, the press was meant for something else. If the last press was at the same
  // place, half a second must pass, because this may be a double click.
  bool CanFeel(bool isElsewhere = false) const;
  // The same, called by the pointers for each press. After a second and a half, every press counts.
  bool Feel(bool isElsewhere);
  static void WhenUncovered();  // call this when something that covered the page has disappeared

  // An ignored press starts the half second again, because impatient players press more than twice. Clear
  // this for buttons that players are waiting for: then only a double click is ignored.
  bool startsAgain = true;

 private:
  void WhenEnabled() override;
  void EachFrame() override;

  int seenSince_ = 0;  // value of `uncoverings` when it became visible; 0: not visible yet
  float seenSeconds_ = 0;
  float restSeconds_ = 0;  // since it became visible, or since the last press that was ignored
};

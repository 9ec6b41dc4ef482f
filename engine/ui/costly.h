// Put on a button whose press costs something: money, goods, or a video that counts.
//
//   PlainButton(card, "btnVideo", place, "buy_video").With<Costly>();
#pragma once

#include "engine/scene/component.h"

class Costly : public Component {
 public:
  // Not in the first half second in which it can be seen: a press there may be the second half of a double
  // click, meant for what lay there before. Pointers ask.
  bool CanFeel() const;
  static void WhenUncovered();  // something that lay over the page has gone

 private:
  void WhenEnabled() override;
  void EachFrame() override;

  int seenSince_ = 0;  // the number of the last uncovering; 0: not seen yet
  float seenSeconds_ = 0;
};

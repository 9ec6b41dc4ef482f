// Put on a button whose press costs something: money, goods, or a video that counts.
//
//   PlainButton(card, "btnVideo", place, "buy_video").With<Costly>();
#pragma once

#include "engine/scene/component.h"

class Costly : public Component {
 public:
  // Not as soon as it can be seen: the press may be meant for what lay there before. Where he has pressed
  // last it may be the second half of a double click, for half a second. Who has moved since needs half of
  // that to see what has come. Pointers ask.
  bool CanFeel(bool hasMoved = false) const;
  static void WhenUncovered();  // something that lay over the page has gone

 private:
  void WhenEnabled() override;
  void EachFrame() override;

  int seenSince_ = 0;  // the number of the last uncovering; 0: not seen yet
  float seenSeconds_ = 0;
};

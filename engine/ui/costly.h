// Put on a button whose press costs something: money, goods, or a video that counts.
//
//   PlainButton(card, "btnVideo", place, "buy_video").With<Costly>();
#pragma once

#include "engine/scene/component.h"

class Costly : public Component {
 public:
  // Not in the first quarter of a second in which it can be seen, since the hand may be on its way already;
  // and where the player has pressed last not in the first half, since that may be a double click. Pointers
  // ask.
  bool CanFeel(bool isElsewhere = false) const;
  static void WhenUncovered();  // something that lay over the page has gone

 private:
  void WhenEnabled() override;
  void EachFrame() override;

  int seenSince_ = 0;  // the number of the last uncovering; 0: not seen yet
  float seenSeconds_ = 0;
};

// A scene that is opened alone, to be looked at, and needs a while: it signs in, enters a room, presses
// buttons.
#pragma once

#include "engine/scene/component.h"

class Visit : public Component {
 public:
  virtual bool HasArrived() const = 0;  // all that was asked for is there
};

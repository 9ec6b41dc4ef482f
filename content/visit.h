// A scene opened with --show that needs some time before there is anything to see: it signs in, enters a room
// or presses buttons.
#pragma once

#include "engine/scene/component.h"

class Visit : public Component {
 public:
  virtual bool HasArrived() const = 0;  // true when everything that was requested is on the screen
  std::string missing;                  // a requested page or button that doesn't exist
};

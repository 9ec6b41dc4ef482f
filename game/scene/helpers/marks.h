// Small things that a scene's objects carry.
#pragma once

#include "engine/scene/component.h"

class FindMe : public Component {};  // the developer console shows and hides its object

class QuitOnEscapeOrBack : public Component {
 protected:
  void EachFrame() override;
};

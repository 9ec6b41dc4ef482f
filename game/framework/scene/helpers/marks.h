// Small components for objects of a scene.
#pragma once

#include "engine/scene/component.h"

class FindMe : public Component {};  // the console command "findMe" shows and hides its object

class QuitOnEscapeOrBack : public Component {
 protected:
  void EachFrame() override;
};

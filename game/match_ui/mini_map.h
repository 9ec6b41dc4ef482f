// The match's mini map.
#pragma once

#include "engine/scene/component.h"

class kv_MiniMap : public Component {
 protected:
  void WhenCreated() override;
};

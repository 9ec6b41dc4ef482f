// A bot without a tree that hits at once whom it sees.
#pragma once

#include "game/ai/simple_ai.h"

class kv_AIHumanoid : public kv_SimpleAI {
 protected:
  void Attack() override;
};

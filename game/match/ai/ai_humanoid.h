// A bot without a behaviour tree, whose shots hit immediately.
#pragma once

#include "game/match/ai/simple_ai.h"

class kv_AIHumanoid : public kv_SimpleAI {
 protected:
  void Attack() override;
};

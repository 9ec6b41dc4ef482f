// The values that an avatar sends 20 times per second: 18 of them, mostly its look.
#pragma once

#include "services/rooms/value.h"

inline Values AvatarValues() {
  return {Vec3(12.5f, 0, -3),
          kNoTurn,
          std::string("Somebody"),
          Vec3(1),
          kNoTurn,
          true,
          3,
          3,
          0,
          -1,
          0.0f,
          std::string("Delta"),
          std::string("Running"),
          Vec3(2),
          std::string(400, 'x'),
          std::string("gold"),
          std::string(),
          7};
}

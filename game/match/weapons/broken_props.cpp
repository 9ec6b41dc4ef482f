#include "game/match/weapons/broken_props.h"

#include "engine/scene/find.h"
#include "engine/time/time.h"
#include "game/match/weapons/destructible_object.h"

namespace {

constexpr float kSamePlace = 0.1f;  // metres; props don't move
// Seconds after loading the level. Props that break then have mostly broken before this player joined.
constexpr float kJustJoined = 3;

}

void BrokenProps::ListCalls(CallList& calls) {
  calls.Add("BreakProp", &BrokenProps::BreakProp);
}

void BrokenProps::Report(Vec3 place) {
  Call(&BrokenProps::BreakProp, To::Others, Kept::Yes, place);
}

void BrokenProps::BreakProp(Vec3 place) {
  for (DestructibleProps* const prop : FindAll<DestructibleProps>()) {
    if (!prop->IsDead() && Distance(prop->Owner().Position(), place) < kSamePlace)
      return prop->BreakAsElsewhere(Time::SinceLoad() > kJustJoined);
  }
}

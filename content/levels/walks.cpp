#include "content/levels/walks.h"

#include "engine/navigation/nav_agent.h"
#include "engine/physics/casts.h"
#include "engine/physics/character_mover.h"
#include "engine/physics/layers.h"
#include "engine/scene/find.h"
#include "engine/scene/frame.h"

namespace {

constexpr float kAhead = 1.5f;     // how far each walk leads, in metres like all of the following
constexpr float kDetour = 15;      // longer ways around are reported
constexpr float kStraight = 1.6f;  // a way of up to this length leads straight there
constexpr float kStride = 0.15f, kFall = 0.2f;  // how far each move leads forwards, and down to the ground
constexpr float kThere = 0.35f;                 // the edges of the mesh are only as exact as this
constexpr int kMostStrides = 20;                // players may slide along a corner
constexpr int kInTheAir = 3;                    // strides. Stepping off a low edge still counts as walking
constexpr float kPivot = 0.9f;                  // height of a figure's pivot above the ground
constexpr float kOnMesh = 0.19f;                // more would find the floor below

float FlatDistance(Vec3 from, Vec3 to) {
  return std::hypot(to.x - from.x, to.z - from.z);
}

// A player's body, and an agent that plans the ways of bots and monsters.
class Walkers {
 public:
  Walkers() : root_(Create("Walkers")) {
    SceneObject& player = root_.AddChild("Player");
    player.layer = Physics::Layer("Movers");
    player_ = &player.Add<CharacterMover>();
    bot_ = &root_.AddChild("Bot").Add<NavAgent>();
    bot_->stopped = true;
    Frame::Run(Frame::kPhysicsStep);  // bodies only move after time has passed
  }
  ~Walkers() { DestroyNow(&root_); }
  Walkers(const Walkers&) = delete;
  Walkers& operator=(const Walkers&) = delete;

  // Returns where the player arrives without jumping or falling, if they do.
  std::optional<Vec3> Walk(Vec3 from, Vec3 to) {
    SceneObject& body = player_->Owner();
    body.SetPosition(from + kUp * (kPivot + kFall));
    player_->Move(-kUp * 2.0f * kFall);
    int inTheAir = 0;
    for (int i = 0; i < kMostStrides && inTheAir <= kInTheAir; ++i) {
      const Vec3 feet = body.Position() - kUp * kPivot;
      if (inTheAir == 0 && FlatDistance(feet, to) < kThere) return feet;
      const Vec3 way = Normalize(Vec3(to.x - feet.x, 0, to.z - feet.z));
      inTheAir = player_->Move(way * kStride - kUp * kFall) ? 0 : inTheAir + 1;
    }
    return {};
  }

  float WayOf(Vec3 from, Vec3 to) {
    bot_->SetEnabled(false);  // forgets its last path
    bot_->Owner().SetPosition(from);
    bot_->SetEnabled(true);
    bot_->SetDestination(to);
    return bot_->RemainingDistance();
  }

 private:
  SceneObject& root_;
  CharacterMover* player_;
  NavAgent* bot_;
};

// Returns the ground at the end of a walk, if bots can stand there.
std::optional<Vec3> GroundAt(Vec3 end) {
  const auto ground = Physics::Ray(end + kUp * kAhead, -kUp, 2 * kAhead, {.surfaces = false});
  if (!ground) return {};
  const auto place = NearestOnMesh(ground->point, kOnMesh);
  if (!place || FlatDistance(place->position, end) > 0.05f) return {};
  return place->position;
}

}

Walks TryWalks(const std::vector<Vec3>& places) {
  Walkers walkers;
  // Players who are stopped by the side of a ramp can step onto it nearby.
  const auto isStopped = [&](Vec3 from, Vec3 way) {
    const Vec3 aside = glm::cross(kUp, way) * 0.5f;
    return !walkers.Walk(from + aside, from + aside + way) && !walkers.Walk(from - aside, from - aside + way);
  };
  Walks found;
  for (const Vec3 from : places) {
    for (const Vec3 side : {kForward, -kForward, kRight, -kRight}) {
      const Vec3 way = side * kAhead;
      if (const auto end = walkers.Walk(from, from + way)) {
        if (NearestOnMesh(*end, 0.5f) &&
            std::max(walkers.WayOf(from, *end), walkers.WayOf(*end, from)) > kDetour)
          found.detours.push_back({from, *end});
      } else if (const auto ground = GroundAt(from + way)) {
        if (walkers.WayOf(from, *ground) < kStraight && isStopped(from, way))
          found.stops.push_back({from, *ground});
      }
    }
  }
  return found;
}

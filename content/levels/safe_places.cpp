#include "content/levels/safe_places.h"

#include "engine/navigation/nav_mesh.h"
#include "engine/physics/character_mover.h"
#include "engine/physics/layers.h"
#include "engine/scene/find.h"
#include "engine/scene/frame.h"
#include "game/match/arena/ladders.h"
#include "game/match/bots/reach.h"
#include "game/match/player/player_movement.h"

namespace {

constexpr float kStep = 0.8f;    // distance between examined places, in metres like all of the following
constexpr float kRadius = 0.4f;  // of a player
constexpr float kOffEdge[] = {0.36f, 0.39f};  // from the edge to the middle of the player
constexpr float kFalls = 0.02f;               // how far the player falls, to find support
constexpr float kStays = 0.1f;                // a player who is pushed farther away has no room there
constexpr float kHitWithin = 2;               // between the roots of monster and player
constexpr float kBesideLadder = 0.6f;

// A player who is put to many places.
class Climber {
 public:
  Climber() : body_(Create("Climber")) {
    body_.layer = Physics::Layer("Movers");
    mover_ = &body_.Add<CharacterMover>();
    Frame::Run(Frame::kPhysicsStep);  // bodies only move after time has passed
  }
  ~Climber() { DestroyNow(&body_); }
  Climber(const Climber&) = delete;
  Climber& operator=(const Climber&) = delete;

  void Try(Vec3 place, bool needsSupport) {
    body_.SetPosition(place);
    const bool stands = mover_->Move(needsSupport ? -kUp * kFalls : Vec3(0));
    if ((needsSupport && !stands) || Distance(body_.Position(), place) > kStays || IsOutOfReach(body_))
      return;
    const Vec3 feet = body_.Position() - kUp * kv_PlayerMovement::kRootHeight;
    const auto monster = NearestOnMesh(GoalAt(body_), kInfinity);
    if (!monster || Distance(monster->position, feet) > kHitWithin) safe.push_back(feet);
  }

  std::vector<Vec3> safe;

 private:
  SceneObject& body_;
  CharacterMover* mover_;
};

// Hangs the player from the upper edges of a box. The lower end of their body is round, so it rests on an
// edge.
void HangFrom(const BoxCollider& box, Climber& player) {
  const SceneObject& object = box.Owner();
  const Vec3 half = *box.size * 0.5f;
  for (const Vec3 side : {kRight, -kRight, kForward, -kForward}) {
    const Vec3 along = glm::cross(kUp, side), away = object.DirectionToWorld(side);
    const float length = std::abs(glm::dot(along, half));
    const Vec3 middle = *box.centre + kUp * half.y + side * std::abs(glm::dot(side, half));
    for (float at = -length; at <= length; at += kStep) {
      const Vec3 edge = object.ToWorld(middle + along * at);
      for (const float off : kOffEdge) {
        const float above =
            kv_PlayerMovement::kRootHeight - kRadius + std::sqrt(kRadius * kRadius - off * off);
        player.Try(edge + away * off + kUp * (above + kFalls / 2), true);
      }
    }
  }
}

void Climb(const BoxCollider& ladder, Climber& player) {
  const Vec3 middle = ladder.Owner().ToWorld(*ladder.centre);
  const float half = ladder.size->y / 2 + kv_PlayerMovement::kRootHeight;
  for (float height = -half; height <= half; height += kStep / 8) {
    for (const Vec3 side : {kRight, -kRight, kForward, -kForward})
      player.Try(middle + side * kBesideLadder + kUp * height, false);
  }
}

}

std::vector<Vec3> SafePlaces() {
  Climber player;
  for (const BoxCollider* box : FindAll<BoxCollider>()) {
    if (box->Get<kv_Ladder>()) {
      Climb(*box, player);
    } else if (!box->trigger && !box->castsOnly && (LayerBit(box->Owner().layer) & kCastLayers)) {
      HangFrom(*box, player);
    }
  }
  return std::move(player.safe);
}

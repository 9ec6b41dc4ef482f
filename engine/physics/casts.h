// Questions to the world as it stands at this moment: what lies on a ray, in the way of a sphere, around a
// point.
//
// A direction may have any length; the cast's own length is in metres and may be infinite. A cast without
// direction or length meets nothing. Hits come by distance, equal ones by age of the collider, and each
// collider gives one hit, on its near side.
#pragma once

#include "engine/physics/colliders.h"
#include "engine/physics/layers.h"

struct CastFilter {
  LayerMask layers = kCastLayers;
  bool triggers = false;
  Ref<SceneObject> skip;  // this object and all below it: whoever casts must not meet his own hit boxes
};

struct CastHit {
  Vec3 point{0}, normal{0};
  float distance = 0;
  Ref<Collider> collider;
  Ref<SceneObject> object;  // the one with the collider's rigid body, else the collider's own
  Ref<RigidBody> body;
};

namespace Physics {

// The nearest hit. What a cast touches at its start is not reported: a bullet goes on from the very point
// that it struck.
std::optional<CastHit> Ray(Vec3 from, Vec3 direction, float length, const CastFilter& filter = {});
std::optional<CastHit> Sphere(Vec3 from, float radius, Vec3 direction, float length,
                              const CastFilter& filter = {});

// For thousands of looks at one moment: notices what has moved only when it is made. What was in the way last
// is mostly in the next one's, too.
class Sight {
 public:
  Sight();
  bool IsFree(Vec3 from, Vec3 to);

 private:
  const WorldShape* inTheWay_ = nullptr;
};

// All hits; the list is replaced. The sphere also reports what it touches at its start, at distance 0.
void AllOnRay(Vec3 from, Vec3 direction, float length, std::vector<CastHit>& hits,
              const CastFilter& filter = {});
void AllOnSphere(Vec3 from, float radius, Vec3 direction, float length, std::vector<CastHit>& hits,
                 const CastFilter& filter = {});

// The colliders that a sphere touches, by their distance from its centre; the list is replaced.
void Overlap(Vec3 centre, float radius, std::vector<Ref<Collider>>& found, const CastFilter& filter = {});

}

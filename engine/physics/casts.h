// Ray casts, sphere casts and overlap tests against the current state of the world.
//
// Directions needn't be normalised. Lengths are in metres and may be infinite; a cast without direction or
// length hits nothing. Hits are sorted by distance, then by age of the collider. Each collider is hit once,
// on its near side.
#pragma once

#include "engine/physics/colliders.h"
#include "engine/physics/layers.h"

struct CastFilter {
  LayerMask layers = kCastLayers;
  bool triggers = false;
  Ref<SceneObject> skip{};  // ignores this object and its children, such as the shooter's own hit boxes
  // If false, rays hit the box of a SurfaceCollider, as spheres always do. Use it to look for what carries or
  // stops players, instead of what stops shots.
  bool surfaces = true;
};

struct CastHit {
  Vec3 point{0}, normal{0};
  float distance = 0;
  Ref<Collider> collider;
  Ref<SceneObject> object;  // the rigid body's object if there is one, else the collider's
  Ref<RigidBody> body;
};

namespace Physics {

// The nearest hit. Colliders touched at the start are ignored, so a bullet can continue from the point where
// it hit.
std::optional<CastHit> Ray(Vec3 from, Vec3 direction, float length, const CastFilter& filter = {});
std::optional<CastHit> Sphere(Vec3 from, float radius, Vec3 direction, float length,
                              const CastFilter& filter = {});

// Fast line-of-sight tests for thousands of queries at the same moment. Doesn't notice movements after its
// construction. Uses the boxes of SurfaceColliders. Tries the last obstacle first, since it often blocks the
// next line, too.
class Sight {
 public:
  Sight();
  bool IsFree(Vec3 from, Vec3 to);

 private:
  const WorldShape* inTheWay_ = nullptr;
};

// Replace the list with all hits. The sphere also reports colliders touched at the start, at distance 0.
void AllOnRay(Vec3 from, Vec3 direction, float length, std::vector<CastHit>& hits,
              const CastFilter& filter = {});
void AllOnSphere(Vec3 from, float radius, Vec3 direction, float length, std::vector<CastHit>& hits,
                 const CastFilter& filter = {});

// Replaces the list with the colliders that touch the sphere, sorted by distance from its centre.
void Overlap(Vec3 centre, float radius, std::vector<Ref<Collider>>& found, const CastFilter& filter = {});

}

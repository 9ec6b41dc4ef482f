/*
 * Answers ray, sphere and overlap queries by asking the shared ColliderSpace for entries whose
 * bounds are on the way, then testing their exact shapes. The casts run through EachHit, which
 * refreshes the space, applies the filter and leaves two decisions to functors: `meet` says where
 * a shape is hit, `visit` how much of the length still matters. Nearest shortens that length as it
 * finds better hits, while All keeps it and sorts at the end. Sight searches the space directly
 * and refreshes it only when constructed.
 */
#include "engine/physics/casts.h"

#include "engine/base/log.h"
#include "engine/physics/collider_space.h"

namespace {

using Entry = ColliderSpace::Entry;

constexpr float kReach = 1e-3f;  // metres; a sphere touches everything that is at least this close

bool IsSound(Vec3 from, Vec3 direction = Vec3{0}) {
  if (IsFinite(from) && IsFinite(direction)) return true;
  Log::Warning("A cast whose start or direction isn't finite hits nothing");
  return false;
}

// The searches get `skip` as well, but use it only to leave waiting groups alone. They still
// deliver other colliders below it, so the test here is needed.
bool Wanted(const Entry& entry, const CastFilter& filter) {
  return (filter.layers & LayerBit(entry.object->layer)) && (filter.triggers || !entry.collider->trigger) &&
         !(filter.skip && entry.object->IsBelow(*filter.skip));
}

// If a SurfaceCollider stops only shots, nothing hits its box, which may include an arch's opening.
bool IsSurfaceOnly(const Entry& entry) {
  return entry.shape.surface && entry.collider->castsOnly;
}

CastHit HitOf(const Entry& entry, const SweepHit& hit) {
  RigidBody* body = entry.body.Get();
  return {hit.point, hit.normal, hit.distance, entry.collider, body ? &body->Owner() : entry.object, body};
}

// The visiting order depends on the trees, so at equal distances the age decides, which keeps the
// result independent of that order.
bool Before(const CastHit& one, const CastHit& other) {
  if (one.distance != other.distance) return one.distance < other.distance;
  return one.collider->Age() < other.collider->Age();
}

// Calls visit(hit) for each collider that is hit, in any order. visit returns the length that is still of
// interest. `meet` returns where a shape is hit, if at all.
template <class Meet, class Visit>
void EachHit(Vec3 from, float radius, Vec3 direction, float length, const CastFilter& filter, Meet&& meet,
             Visit&& visit) {
  if (!IsSound(from, direction)) return;
  direction = Normalize(direction);
  if (direction == Vec3{0} || !(length > 0)) return;
  ColliderSpace& space = ColliderSpace::Shared();
  space.Refresh();
  // Spheres, and rays without `surfaces`, are tested against the box, so they must leave out
  // colliders of which only the surface counts.
  const bool hitsBoxes = radius > 0 || !filter.surfaces;
  space.OnWay(from, radius, direction, length, filter.skip.Get(), [&](const Entry& entry) {
    if (!Wanted(entry, filter) || (hitsBoxes && IsSurfaceOnly(entry))) return length;
    // `meet` keeps its own copy of the full length, so it may still report a hit at 5 m after
    // `visit` has shortened the search to 3 m. Visitors must compare the hits themselves.
    if (const std::optional<SweepHit> hit = meet(entry.shape, direction)) length = visit(HitOf(entry, *hit));
    return length;
  });
}

auto MeetRay(Vec3 from, float length, bool surfaces) {
  return [=](const WorldShape& shape, Vec3 direction) {
    return surfaces && shape.surface ? SurfaceHit(shape, from, direction, length)
                                     : RayHit(shape, from, direction, length);
  };
}

enum class AtStart { Passed, Reported };

auto MeetSphere(Vec3 from, float radius, float length, AtStart atStart) {
  return [=](const WorldShape& shape, Vec3 direction) -> std::optional<SweepHit> {
    // A sphere of radius 0.5 touches a shape up to 0.501 from its centre, and then isn't swept. If
    // the gap isn't positive, the hit takes the reversed direction and the start instead of the
    // gap's normal and point.
    const Gap gap = GapBetween(shape, {from, from});
    if (gap.distance > radius + kReach) return Sweep(shape, {from, from}, radius, direction, length);
    if (atStart == AtStart::Passed) return {};
    return gap.distance > 0 ? SweepHit{0, gap.normal, gap.point} : SweepHit{0, -direction, from};
  };
}

std::optional<CastHit> Nearest(Vec3 from, float radius, Vec3 direction, float length,
                               const CastFilter& filter, auto&& meet) {
  std::optional<CastHit> nearest;
  EachHit(from, radius, direction, length, filter, meet, [&](const CastHit& hit) {
    if (!nearest || Before(hit, *nearest)) nearest = hit;
    return nearest->distance;
  });
  return nearest;
}

void All(Vec3 from, float radius, Vec3 direction, float length, std::vector<CastHit>& hits,
         const CastFilter& filter, auto&& meet) {
  // Cleared before the checks in EachHit, so that a rejected cast leaves an empty list and not the
  // previous hits.
  hits.clear();
  EachHit(from, radius, direction, length, filter, meet, [&](const CastHit& hit) {
    hits.push_back(hit);
    return length;
  });
  std::sort(hits.begin(), hits.end(), Before);
}

}

std::optional<CastHit> Physics::Ray(Vec3 from, Vec3 direction, float length, const CastFilter& filter) {
  return Nearest(from, 0, direction, length, filter, MeetRay(from, length, filter.surfaces));
}

std::optional<CastHit> Physics::Sphere(Vec3 from, float radius, Vec3 direction, float length,
                                       const CastFilter& filter) {
  return Nearest(from, radius, direction, length, filter, MeetSphere(from, radius, length, AtStart::Passed));
}

Physics::Sight::Sight() {
  ColliderSpace::Shared().Refresh();
}

// `inTheWay_` points into the space's entries, so a Sight must not be used any more once a
// collider has entered or left.
bool Physics::Sight::IsFree(Vec3 from, Vec3 to) {
  const float length = Distance(from, to);
  const Vec3 direction = Normalize(to - from);
  if (inTheWay_ && RayHit(*inTheWay_, from, direction, length)) return false;
  bool free = true;
  ColliderSpace::Shared().OnWay(from, 0, direction, length, nullptr, [&](const Entry& entry) {
    // Once something blocks the line, 0 is returned, so the search skips nodes that begin farther
    // away. What it still visits near the start is dismissed by !free without a ray test.
    if (!free || !Wanted(entry, {}) || IsSurfaceOnly(entry) || !RayHit(entry.shape, from, direction, length))
      return free ? length : 0;
    free = false;
    inTheWay_ = &entry.shape;
    return 0.0f;
  });
  return free;
}

void Physics::AllOnRay(Vec3 from, Vec3 direction, float length, std::vector<CastHit>& hits,
                       const CastFilter& filter) {
  All(from, 0, direction, length, hits, filter, MeetRay(from, length, filter.surfaces));
}

void Physics::AllOnSphere(Vec3 from, float radius, Vec3 direction, float length, std::vector<CastHit>& hits,
                          const CastFilter& filter) {
  All(from, radius, direction, length, hits, filter, MeetSphere(from, radius, length, AtStart::Reported));
}

void Physics::Overlap(Vec3 centre, float radius, std::vector<Ref<Collider>>& found,
                      const CastFilter& filter) {
  static std::vector<std::tuple<float, std::uint64_t, Collider*>> near;
  near.clear();
  found.clear();
  if (!IsSound(centre) || !(radius >= 0)) return;
  ColliderSpace& space = ColliderSpace::Shared();
  space.Refresh();
  space.In(centre, Vec3{radius}, filter.skip.Get(), [&](const Entry& entry) {
    if (!Wanted(entry, filter) || IsSurfaceOnly(entry)) return;
    const float distance = GapBetween(entry.shape, {centre, centre}).distance;
    // The distance can be negative inside a shape. Clamping makes depths of 0.1 and 0.3 equal, so
    // that among colliders around the centre the oldest comes first.
    if (distance <= radius)
      near.emplace_back(std::max(distance, 0.0f), entry.collider->Age(), entry.collider);
  });
  std::sort(near.begin(), near.end());
  for (const auto& [distance, age, collider] : near) found.emplace_back(collider);
}

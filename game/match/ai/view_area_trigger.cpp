/*
 * Narrows the objects inside a sphere down to those within a sector and in plain view. On each
 * update, OnUpdate compares _items with VisibleItems and raises an enter or exit event for each
 * difference. IsTriggerItem makes the test and records its result in _itemsInSector, which
 * Contains reads. The update ends by refreshing the visible points of the current target.
 * SetBaseLayer has to come first, because the initial mask of 0 accepts no layer.
 */
#include "game/match/ai/view_area_trigger.h"

#include "engine/base/random.h"
#include "engine/physics/casts.h"
#include "game/framework/platform/math_util.h"

namespace {

constexpr float kEyes = 1, kAimingEyes = 1.3f;  // metres above the unit's position
constexpr const char* kSeenThrough[] = {"TouchLayer", "AllyConstraint", "UnitsConstraints"};
constexpr int kUnseen = 2;  // the layer that a unit without a side can't see

bool IsIn(const AreaTrigger::Items& items, const Ref<SceneObject>& item) {
  return std::ranges::find(items, item) != items.end();
}

}

void HitMarker::WhenStarted() {
  // The object itself then stands in as the only marker, so others aim at its own position, not 1
  // m above it as they do for objects without a HitMarker.
  if (_markers.empty()) _markers.emplace_back(&Owner());
}
SceneObject* HitMarker::GetRandomMarker() const {
  if (_markers.empty()) return nullptr;
  return Random::Shared().Pick(_markers).Get();
}

void ViewAreaTrigger::WhenCreated() {
  AreaTrigger::WhenCreated();
  _radiusCollider = Get<SphereCollider>();
  if (!_radiusCollider) Log::Error("A ViewAreaTrigger needs a SphereCollider");
}

// --- what it sees ---

bool ViewAreaTrigger::IsInsideSector(const SceneObject& item) const {
  const SceneObject& base = baseTransform();
  // With a heading of 90 degrees and an offset of 30, the middle of the sector is at 120. The
  // radius is read from the collider each time, so SetRadius affects this test too.
  return MathUtil::IsInsideSector(base.Position(), item.Position(), base.EulerAngles().y + _baseAngleOffset,
                                  _sectorAngle, _radiusCollider->radius);
}

bool ViewAreaTrigger::IsVisible(const SceneObject& item) const {
  const Vec3 eyes = baseTransform().Position() + kUp * kEyes;
  const auto* body = item.Get<HitMarker>();
  // Both ends are raised by 1 m, so on level ground this ray is horizontal.
  if (!body) return IsIntersectCollider(eyes, item.Position() + kUp * kEyes - eyes);
  // One visible marker is enough. Null markers are skipped, and if all are null, the body counts
  // as hidden.
  return std::ranges::any_of(body->Markers(), [&](const Ref<SceneObject>& marker) {
    return marker && IsIntersectCollider(eyes, marker->Position() - eyes);
  });
}

bool ViewAreaTrigger::IsIntersectCollider(Vec3 from, Vec3 direction) const {
  // The ray starts within the unit's own body, so its whole hierarchy is skipped. A ray that hits
  // nothing counts as no view.
  const CastFilter filter{.layers = _layerMask, .skip = &baseTransform().Root()};
  const auto hit = Physics::Ray(from, direction, kInfinity, filter);
  return hit && IsCorrectLayer(hit->collider->Owner().layer);
}

void ViewAreaTrigger::SetBaseLayer(int layer) {
  // Starts from all layers and takes out the unit's own. Layer 0 takes out layer 2 instead and
  // returns early, so the layers in kSeenThrough still stop the rays of such a unit.
  _layerMask = ~LayerBit(layer == 0 ? kUnseen : layer);
  if (layer == 0) return;
  for (const char* name : kSeenThrough) _layerMask &= ~LayerBit(Physics::Layer(name));
}

SceneObject* ViewAreaTrigger::GetEnemy() {
  // Tests the objects afresh, in the order of _items, rather than trusting the last update. Each
  // one inside the sector can cost several rays.
  const auto seen = std::ranges::find_if(_items, [this](const Ref<SceneObject>& item) {
    return item && IsInsideSector(*item) && IsVisible(*item);
  });
  return seen == _items.end() ? nullptr : seen->Get();
}
bool ViewAreaTrigger::Contains(const SceneObject& item) const {
  return std::ranges::any_of(_itemsInSector, [&](const auto& each) { return each.Get() == &item; });
}

// --- events ---

bool ViewAreaTrigger::IsTriggerItem(SceneObject& item) {
  // The sector is tested first, which saves the rays for objects outside it.
  const bool isSeen = IsInsideSector(item) && IsVisible(item);
  if (!isSeen) {
    std::erase(_itemsInSector, &item);
  } else if (!IsIn(_itemsInSector, &item)) {
    _itemsInSector.push_back(&item);
  }
  return isSeen;
}

void ViewAreaTrigger::OnUpdate() {
  // Works on copies, because the loops change VisibleItems and event handlers may change _items,
  // for example through ForgetItems.
  const Items seenBefore = VisibleItems, inside = _items;
  for (const Ref<SceneObject>& item : seenBefore) {
    // Objects still in the sphere are left to the second loop. The others get their exit event
    // without another test.
    if (IsIn(_items, item)) continue;
    std::erase(VisibleItems, item);
    OnViewTriggerExitEvent.Raise(item);
  }
  for (const Ref<SceneObject>& item : inside) {
    if (!item) continue;
    const bool isSeen = IsTriggerItem(*item), wasSeen = IsIn(VisibleItems, item);
    if (isSeen && !wasSeen) {
      VisibleItems.push_back(item);
      OnViewTriggerEnterEvent.Raise(item);
    } else if (!isSeen && std::erase(VisibleItems, item) > 0) {
      OnViewTriggerExitEvent.Raise(item);
    }
  }
  // The loop above skips null references, so IsTriggerItem can't remove objects that no longer
  // exist.
  std::erase(_itemsInSector, nullptr);
  CheckHitMarkers();
}

void ViewAreaTrigger::WhenTriggerLeft(Collider& other) {
  AreaTrigger::WhenTriggerLeft(other);
  // VisibleItems keeps the object for now: OnUpdate needs it there to raise the exit event.
  std::erase(_itemsInSector, &other.Owner());
}

void ViewAreaTrigger::SetCurrentItem(SceneObject* item) {
  // Points of the previous target must not be taken for those of the new one. The list stays empty
  // until the next update.
  visibleMarkers_.clear();
  _currentItem = item;
}
void ViewAreaTrigger::CheckHitMarkers() {
  visibleMarkers_.clear();
  const auto* body = _currentItem ? _currentItem->Get<HitMarker>() : nullptr;
  if (!body) return;
  // These eyes are 0.3 m higher than those in IsVisible, so the two can disagree about the same
  // marker.
  const Vec3 eyes = baseTransform().Position() + kUp * kAimingEyes;
  std::ranges::copy_if(body->Markers(), std::back_inserter(visibleMarkers_),
                       [&](const Ref<SceneObject>& marker) {
                         return marker && IsIntersectCollider(eyes, marker->Position() - eyes);
                       });
}

void ViewAreaTrigger::SetRadius(float radius) {
  _radiusCollider->radius = radius;
}
void ViewAreaTrigger::UpdateTargets() {
  _radiusCollider->SetEnabled(false);
  _radiusCollider->SetEnabled(true);
}

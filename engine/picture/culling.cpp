/*
 * Works out what the cameras see and reports changes. Look stores the view of each listed camera,
 * then checks the watched renderers and the culling spheres against these views. Renderer::Seen
 * reads the same stored views, so it answers for the last Look. DetailGroup is independent of this
 * and picks a level from the object's size on the screen.
 */
#include "engine/picture/culling.h"

#include "engine/base/live_list.h"
#include "engine/picture/quality.h"

namespace {

LiveList<Renderer> renderers, watched;
LiveList<CullingSphere> spheres;

struct Looking {
  Ref<Camera> camera;
  View view;
};
std::vector<Looking> lookings;  // of this frame; static, to avoid allocating memory in each frame

}

void Sight::Add(Renderer& renderer) {
  renderers.Add(renderer);
}
void Sight::Remove(Renderer& renderer) {
  renderers.Remove(renderer);
}

void Sight::Watch(Renderer& renderer) {
  watched.Add(renderer);
}
void Sight::Unwatch(Renderer& renderer) {
  watched.Remove(renderer);
}

void Sight::Each(const std::function<void(Renderer&)>& use) {
  renderers.Each(use);
}

void Sight::Look() {
  lookings.clear();
  // Held as a Ref, since a handler raised further down may destroy a camera while others are still
  // being checked.
  for (Camera* camera : Camera::All()) lookings.push_back({camera, camera->CurrentView()});
  LookAtRenderers();
  LookAtSpheres();
}

void Sight::LookAtRenderers() {
  watched.Each([](Renderer& renderer) {
    if (!renderer.ActiveAndEnabled()) return;
    const bool seen = renderer.Seen();
    // seen_ is assigned before the event is raised, so handlers already find the new value.
    if (seen != renderer.seen_) renderer.onSeen_.Raise(renderer.seen_ = seen);
  });
}

bool Renderer::Seen() const {
  const Bounds bounds = WorldBounds();
  return std::any_of(lookings.begin(), lookings.end(), [&](const Looking& looking) {
    const Camera* camera = looking.camera.Get();
    return camera && camera->Sees(looking.view, bounds, Owner().layer);
  });
}

void Sight::LookAtSpheres() {
  spheres.Each([](CullingSphere& sphere) {
    if (!sphere.enabled) {
      // unsure_ makes the first check after enabling raise the event even if the result is still
      // false.
      sphere.seen_ = false, sphere.unsure_ = true;
      return;
    }
    const bool seen = std::any_of(lookings.begin(), lookings.end(), [&](const Looking& looking) {
      return looking.camera == sphere.camera && looking.view.Touches(sphere.centre, sphere.radius);
    });
    if (seen == sphere.seen_ && !sphere.unsure_) return;
    sphere.seen_ = seen, sphere.unsure_ = false;
    sphere.OnChanged.Raise(seen);
  });
}

CullingSphere::CullingSphere() {
  spheres.Add(*this);
}
CullingSphere::~CullingSphere() {
  spheres.Remove(*this);
}

int DetailGroup::LevelFor(const Camera& camera) const {
  // The lower limit keeps the division below from reaching zero when the camera is at the object's
  // centre.
  const float depth = std::max(Distance(camera.Owner().Position(), Owner().Position()), camera.nearDistance);
  const float screenHeight = 2 * depth * std::tan(camera.fieldOfView * kPi / 360);
  // At 60 degrees and 10 m, the screen spans about 11.5 m, so a size of 1 gives a share of 0.087
  // with a bias of 1. That is too little for a level that needs 0.1, but enough for 0.05.
  const float share = size / screenHeight * Quality::Shared().detailBias;
  // The first match wins, so the levels must be sorted from the largest screenShare to the
  // smallest.
  const auto level =
      std::find_if(levels.begin(), levels.end(), [&](const Level& one) { return share >= one.screenShare; });
  return level == levels.end() ? -1 : static_cast<int>(level - levels.begin());
}

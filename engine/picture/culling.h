// Finds out what the cameras see, even if nothing is drawn: everything whose bounds touch a camera's view.
#pragma once

#include "engine/picture/camera.h"
#include "engine/picture/renderers.h"

// A sphere that reports whether a camera sees it.
class CullingSphere {
 public:
  CullingSphere();
  ~CullingSphere();
  CullingSphere(const CullingSphere&) = delete;
  CullingSphere& operator=(const CullingSphere&) = delete;

  Vec3 centre{0};
  float radius = 1;
  Ref<Camera> camera;  // null: it isn't seen
  bool enabled = true;

  bool IsSeen() const { return enabled && seen_; }  // in the last frame
  Event<bool> OnChanged;  // raised once for each change, and always after it has been enabled again

 private:
  friend class Sight;
  bool seen_ = false, unsure_ = false;
};

// Checks in each frame what the cameras see.
class Sight {
 public:
  static void Add(Renderer& renderer);
  static void Remove(Renderer& renderer);
  static void Watch(Renderer& renderer);  // from now on, its OnSeen() event is raised
  static void Unwatch(Renderer& renderer);
  static void Look();                                           // in Phase::Culling
  static void Each(const std::function<void(Renderer&)>& use);  // calls `use` for all enabled renderers

 private:
  friend class CullingSphere;
  static void LookAtRenderers();
  static void LookAtSpheres();
};

// Shows one of several sets of renderers, depending on the size of the object on the screen.
class DetailGroup : public Listed<DetailGroup> {
 public:
  struct Level {
    float screenShare = 0;  // the smallest share of the screen's height at which it is shown
    std::vector<Ref<Renderer>> renderers;
  };
  std::vector<Level> levels;  // the most detailed first
  float size = 1;             // of the object, in metres

  int LevelFor(const Camera& camera) const;  // -1: too small for all of them
};

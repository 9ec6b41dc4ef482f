// Tells what the cameras see. No drawing is needed: seen means that bounds or sphere touch a camera's view.
#pragma once

#include "engine/picture/camera.h"
#include "engine/picture/renderers.h"

// A place whose owner wants to know whether a camera sees it.
class CullingSphere {
 public:
  CullingSphere();
  ~CullingSphere();
  CullingSphere(const CullingSphere&) = delete;
  CullingSphere& operator=(const CullingSphere&) = delete;

  Vec3 centre{0};
  float radius = 1;
  Ref<Camera> camera;  // none: it isn't seen
  bool enabled = true;

  bool IsSeen() const { return enabled && seen_; }  // in the last frame
  Event<bool> OnChanged;  // once for each change, and in any case after it was switched on again

 private:
  friend class Sight;
  bool seen_ = false, unsure_ = false;
};

// What is looked at in each frame.
class Sight {
 public:
  static void Add(Renderer& renderer);
  static void Remove(Renderer& renderer);
  static void Watch(Renderer& renderer);  // it is told whether it is seen
  static void Unwatch(Renderer& renderer);
  static void Look();                                           // in Phase::Culling
  static void Each(const std::function<void(Renderer&)>& use);  // all enabled renderers

 private:
  friend class CullingSphere;
  static void LookAtRenderers();
  static void LookAtSpheres();
};

// Shows one of several sets of renderers, by the object's size on the screen.
class DetailGroup : public Listed<DetailGroup> {
 public:
  struct Level {
    float screenShare = 0;  // shown from this share of the screen's height on
    std::vector<Ref<Renderer>> renderers;
  };
  std::vector<Level> levels;  // the finest first
  float size = 1;             // of the object, in metres

  int LevelFor(const Camera& camera) const;  // -1: too small for any
};

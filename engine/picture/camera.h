// From where the world is seen. Pixels count from the bottom left.
#pragma once

#include "engine/base/event.h"
#include "engine/physics/layers.h"
#include "engine/picture/listed.h"
#include "engine/picture/mesh.h"
#include "engine/scene/scene_object.h"

struct ViewRay {
  Vec3 from{0}, direction = kForward;
};

// The six planes between which a camera sees.
struct View {
  std::array<Vec4, 6> planes{};  // inward normal and distance
  bool Touches(Vec3 centre, float radius) const;
  bool Touches(const Bounds& bounds) const;
};

class Camera : public Listed<Camera> {
 public:
  float fieldOfView = 60;  // degrees, from bottom to top
  float nearDistance = 0.3f, farDistance = 1000;
  float aspect = 0;                       // width by height; 0: the screen's
  std::array<float, 32> cullDistances{};  // for each layer; 0: as far as the camera sees
  LayerMask layers = ~0u;                 // what it shows
  bool occlusionCulling = true;
  int order = 0;  // higher ones draw over lower ones

  // The first enabled one on an active object tagged "MainCamera", or none.
  static Camera* Main();

  // x and y in pixels, z the depth. Behind the camera the depth is negative, and x and y come out mirrored.
  Vec3 ToScreen(Vec3 point) const;
  ViewRay RayAt(Vec2 pixel) const;

  float Aspect() const;
  View CurrentView() const;
  bool Sees(const View& view, const Bounds& bounds, int layer) const;
};

// A point of view from which the world is drawn. Pixels count from the bottom left.
#pragma once

#include "engine/base/event.h"
#include "engine/physics/layers.h"
#include "engine/picture/listed.h"
#include "engine/picture/mesh.h"
#include "engine/scene/scene_object.h"

struct ViewRay {
  Vec3 from{0}, direction = kForward;
};

// The space that a camera sees, as the six planes around it.
struct View {
  std::array<Vec4, 6> planes{};  // normals that point inwards, and distances
  bool Touches(Vec3 centre, float radius) const;
  bool Touches(const Bounds& bounds) const;
};

class Camera : public Listed<Camera> {
 public:
  float fieldOfView = 60;  // degrees, from bottom to top
  float nearDistance = 0.3f, farDistance = 1000;
  float aspect = 0;                       // width divided by height; 0: like the screen
  std::array<float, 32> cullDistances{};  // maximum distance for each layer; 0: farDistance
  LayerMask layers = ~0u;                 // what it shows
  bool occlusionCulling = true;
  int order = 0;  // cameras with higher numbers draw over the others

  // The first enabled camera on an active object tagged "MainCamera", or null.
  static Camera* Main();

  // x and y are pixels, z is the depth. For points behind the camera, the depth is negative, and x and y are
  // mirrored.
  Vec3 ToScreen(Vec3 point) const;
  ViewRay RayAt(Vec2 pixel) const;

  float Aspect() const;
  View CurrentView() const;
  bool Sees(const View& view, const Bounds& bounds, int layer) const;
};

/*
 * Converts between the world and the screen, and tests what a camera can see. CurrentView builds
 * six planes from the camera's position, angle and aspect; a shape counts as outside once it is
 * entirely behind one of them. Sees adds the layer mask and the distance limits of the layers to
 * that test. ToScreen and RayAt use the same tangent and aspect, so one undoes the other.
 */
#include "engine/picture/camera.h"

#include "engine/ui/canvas.h"

namespace {

constexpr float kSmallestDepth = 1e-5f;

float TanOfHalf(float degrees) {
  // Dividing by 360 instead of 180 halves the angle: 60 degrees give tan(30°), about 0.577. The
  // clamp avoids a view without height at 0 and an endless one at 180.
  return std::tan(std::clamp(degrees, 0.1f, 179.0f) * kPi / 360);
}

}

// Errs towards true: near an edge of the view, a sphere can be outside without being entirely
// behind a single plane.
bool View::Touches(Vec3 centre, float radius) const {
  return std::all_of(planes.begin(), planes.end(),
                     [&](Vec4 plane) { return glm::dot(Vec3(plane), centre) + plane.w >= -radius; });
}
bool View::Touches(const Bounds& bounds) const {
  return std::all_of(planes.begin(), planes.end(), [&](Vec4 plane) {
    const Vec3 normal(plane);
    // The right side is how far the box extends along the normal, so this tests the corner that
    // lies furthest inwards.
    return glm::dot(normal, bounds.centre) + plane.w >= -glm::dot(glm::abs(normal), bounds.reach);
  });
}

Camera* Camera::Main() {
  const auto main = std::find_if(All().begin(), All().end(),
                                 [](const Camera* camera) { return camera->Owner().tag == "MainCamera"; });
  return main == All().end() ? nullptr : *main;
}

float Camera::Aspect() const {
  const Vec2 screen = Screen::Size();
  return aspect > 0 ? aspect : screen.x / std::max(screen.y, 1.0f);
}

Vec3 Camera::ToScreen(Vec3 point) const {
  const Vec3 seen = Owner().DirectionToLocal(point - Owner().Position());
  // Avoids dividing by zero, but keeps the sign, on which the mirroring of points behind the
  // camera depends.
  const float depth = std::abs(seen.z) < kSmallestDepth ? std::copysign(kSmallestDepth, seen.z) : seen.z;
  const float height = TanOfHalf(fieldOfView) * depth;
  const Vec2 share = Vec2(seen.x / Aspect(), seen.y) / height;  // -1 to 1 on the screen
  return {(share + 1.0f) / 2.0f * Screen::Size(), seen.z};
}

ViewRay Camera::RayAt(Vec2 pixel) const {
  const Vec2 share = pixel / Screen::Size() * 2.0f - 1.0f;
  const float height = TanOfHalf(fieldOfView);
  const Vec3 direction = Owner().DirectionToWorld({share.x * height * Aspect(), share.y * height, 1});
  // The unnormalized direction has a depth of 1, so this start lies exactly on the near plane,
  // also for pixels at the edge.
  return {Owner().Position() + direction * nearDistance, Normalize(direction)};
}

View Camera::CurrentView() const {
  const float height = TanOfHalf(fieldOfView), width = height * Aspect();
  const Vec3 at = Owner().Position(), forward = Owner().Forward();
  const auto side = [&](Vec3 normal) {
    const Vec3 inWorld = Owner().DirectionToWorld(Normalize(normal));
    return Vec4(inWorld, -glm::dot(inWorld, at));
  };
  View view;
  // At depth z, the view reaches from -width * z to width * z. Inside the left plane, x + width *
  // z is therefore at least 0.
  view.planes = {side({1, 0, width}),
                 side({-1, 0, width}),
                 side({0, 1, height}),
                 side({0, -1, height}),
                 Vec4(forward, -glm::dot(forward, at) - nearDistance),
                 Vec4(-forward, glm::dot(forward, at) + farDistance)};
  return view;
}

bool Camera::Sees(const View& view, const Bounds& bounds, int layer) const {
  if (!(layers & LayerBit(layer)) || !view.Touches(bounds)) return false;
  const float furthest = cullDistances[static_cast<unsigned>(layer) % cullDistances.size()];
  // The gap between the camera and the nearest point of the box, which is 0 on each axis where the
  // camera is within it.
  const Vec3 gap = glm::max(glm::abs(bounds.centre - Owner().Position()) - bounds.reach, Vec3(0));
  return furthest <= 0 || Length(gap) <= furthest;
}

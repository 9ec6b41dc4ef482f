/*
 * Turns a JSON list of simple shapes into a square picture with smooth edges. The list is first
 * read into shapes, where repeated and mirrored ones become separate entries. To find a pixel's
 * colour, the shapes are asked from the last to the first how far away their edges are. That
 * distance decides whether the point is covered, whether the pixel must be divided into finer
 * samples, and how many pixels to the right can reuse its colour.
 */
#include "engine/window/widgets/outline.h"

namespace {

constexpr float kSpace = 100;
constexpr int kDivisions = 2;  // of a pixel at an edge: into quarters, then again, which gives 16 samples

struct Shape {
  enum class Kind { Polygon, Circle, Line, Box } kind = Kind::Polygon;
  std::vector<Vec2> points;
  float radius = 0, width = 0;
  Vec2 size{0};
  Color color;
  bool cut = false, mirrored = false;
  Vec2 turn{1, 0};  // rotation around the middle: cosine and sine

  float Outside(Vec2 at) const;  // the distance to the nearest edge, negative inside
  Vec2 Placed(Vec2 at) const;    // converts a point of the picture to the shape's own space
};

float DistanceToLine(Vec2 at, Vec2 from, Vec2 to) {
  const Vec2 way = to - from;
  // This is the squared length. The lower limit avoids a division by zero if both ends are the
  // same point.
  const float length = std::max(glm::dot(way, way), 1e-6f);
  return glm::length(at - from - way * Clamp01(glm::dot(at - from, way) / length));
}

float DistanceToPath(Vec2 at, const std::vector<Vec2>& points) {
  // Stays infinite for fewer than two points, so a line with a single point is never drawn.
  float nearest = kInfinity;
  for (std::size_t i = 1; i < points.size(); ++i)
    nearest = std::min(nearest, DistanceToLine(at, points[i - 1], points[i]));
  return nearest;
}

// Counts the edges that a ray to the right crosses; an odd number means inside. In the triangle
// (10, 90), (50, 10), (90, 90), the height of the point (50, 50) meets edges at x = 30 and x = 70,
// so the ray crosses only the second.
bool IsInside(Vec2 at, const std::vector<Vec2>& corners) {
  bool inside = false;
  for (std::size_t i = 0, j = corners.size() - 1; i < corners.size(); j = i++) {
    const Vec2 a = corners[i], b = corners[j];
    if ((a.y > at.y) != (b.y > at.y) && at.x < (b.x - a.x) * (at.y - a.y) / (b.y - a.y) + a.x)
      inside = !inside;
  }
  return inside;
}

Vec2 Shape::Placed(Vec2 at) const {
  const Vec2 from = at - kSpace / 2;
  // Turns the point backwards instead of turning the shape forwards. With 90 degrees, a point 10
  // to the right of the middle reads the shape 10 above it, so the shape appears turned clockwise.
  // Mirroring comes afterwards, so the mirror axis turns with the shape.
  const Vec2 turned{from.x * turn.x + from.y * turn.y, from.y * turn.x - from.x * turn.y};
  return Vec2(mirrored ? -turned.x : turned.x, turned.y) + kSpace / 2;
}

float Shape::Outside(Vec2 at) const {
  if (points.empty()) return kInfinity;
  switch (kind) {
    case Kind::Polygon: {
      const float nearest =
          std::min(DistanceToPath(at, points), DistanceToLine(at, points.back(), points.front()));
      return IsInside(at, points) ? -nearest : nearest;
    }
    case Kind::Circle: {
      const float away = glm::length(at - points.front());
      // A ring lies within its radius: with radius 40 and width 10, it covers distances from 30 to
      // 40, and 35 gives -5.
      return width > 0 ? std::max(away - radius, radius - width - away) : away - radius;
    }
    case Kind::Line:
      return DistanceToPath(at, points) - width / 2;
    case Kind::Box: {
      const Vec2 corner = glm::abs(at - points.front() - size / 2.0f) - size / 2.0f + radius;
      return glm::length(glm::max(corner, Vec2(0))) + std::min(std::max(corner.x, corner.y), 0.0f) - radius;
    }
  }
  return kInfinity;
}

Color OutlineColor(const std::string& text) {
  unsigned value = 0xffffff;
  // If no digits can be read, the value stays white.
  if (text.starts_with('#')) std::from_chars(text.data() + 1, text.data() + text.size(), value, 16);
  const auto part = [&](int shift) { return static_cast<float>(value >> shift & 255) / 255; };
  return {part(16), part(8), part(0)};
}

Shape ReadShape(const Json& in) {
  Shape shape;
  shape.color = OutlineColor(in.value("colour", std::string("#ffffff")));
  shape.cut = in.value("cut", false);
  const auto number = [](const Json& list, std::size_t index) {
    return index < list.size() ? list[index].get<float>() : 0;
  };
  if (in.contains("polygon")) {
    in["polygon"].get_to(shape.points);
  } else if (in.contains("line")) {
    shape.kind = Shape::Kind::Line;
    in["line"].get_to(shape.points);
    shape.width = in.value("width", 6.0f);
  } else if (in.contains("box")) {
    const Json& box = in["box"];
    shape.kind = Shape::Kind::Box;
    shape.points = {{number(box, 0), number(box, 1)}};
    shape.size = {number(box, 2), number(box, 3)};
    shape.radius = number(box, 4);
  } else {
    const Json& circle = in.at(in.contains("ring") ? "ring" : "circle");
    shape.kind = Shape::Kind::Circle;
    shape.points = {{number(circle, 0), number(circle, 1)}};
    shape.radius = number(circle, 2), shape.width = number(circle, 3);
  }
  return shape;
}

std::vector<Shape> ReadShapes(const Json& list) {
  std::vector<Shape> shapes;
  for (const Json& in : list) {
    const int times = std::clamp(in.value("repeat", 1), 1, 64);
    for (int i = 0; i < times; ++i) {
      Shape shape = ReadShape(in);
      // Copies are spread evenly: "repeat": 8 adds 45 degrees each time.
      const float degrees = in.value("turn", 0.0f) + 360 * static_cast<float>(i) / static_cast<float>(times);
      shape.turn = {std::cos(degrees * kPi / 180), std::sin(degrees * kPi / 180)};
      shapes.push_back(shape);
      if (!in.value("mirror", false)) continue;
      shape.mirrored = true;
      shapes.push_back(std::move(shape));
    }
  }
  return shapes;
}

struct Sample {
  Vec4 color{0};            // multiplied by its opacity
  float reach = kInfinity;  // the distance to the nearest edge: up to there, the colour stays the same
};

// Returns the average colour of a square. Only squares at an edge are divided, so most need a single sample.
Sample SampleAt(const std::vector<Shape>& shapes, Vec2 middle, float side, int divisions) {
  Sample sample;
  // The last shape lies on top, so the search starts there and ends at the first shape that
  // contains the point. A cut shape ends it too, but leaves the point transparent.
  for (const Shape& shape : std::views::reverse(shapes)) {
    const float outside = shape.Outside(shape.Placed(middle));
    sample.reach = std::min(sample.reach, std::abs(outside));
    if (outside > 0) continue;
    if (!shape.cut) sample.color = {shape.color.r, shape.color.g, shape.color.b, 1};
    break;
  }
  // A square's corner is about 0.71 sides from its middle, so no edge crosses it if the nearest is
  // a full side away.
  if (divisions == 0 || sample.reach >= side) return sample;
  sample.color = Vec4(0);
  for (const Vec2 corner : {Vec2(-1, -1), Vec2(1, -1), Vec2(-1, 1), Vec2(1, 1)})
    sample.color += SampleAt(shapes, middle + corner * side / 4.0f, side / 2, divisions - 1).color / 4.0f;
  return sample;
}

}

Texture DrawOutline(const Json& list, int side) {
  const std::vector<Shape> shapes = ReadShapes(list);
  Texture picture(side, side);
  const float pixel = kSpace / static_cast<float>(side);
  auto part = picture.Pixels().begin();
  for (int y = 0; y < side; ++y) {
    Sample sample;
    float end = 0;  // the next pixels have the same colour up to here
    for (int x = 0; x < side; ++x) {
      const Vec2 middle = (Vec2(x, y) + 0.5f) * pixel;
      if (middle.x > end) {
        sample = SampleAt(shapes, middle, pixel, kDivisions);
        // Keeps one pixel of distance, so that a skipped pixel can't touch an edge. With pixels of
        // 1 unit and an edge 10 away, the next 9 pixels reuse the colour. Near an edge, this lies
        // before the middle, and the next pixel is sampled again.
        end = middle.x + sample.reach - pixel;
      }
      for (int i = 0; i < 4; ++i) *part++ = static_cast<std::uint8_t>(std::lround(sample.color[i] * 255));
    }
  }
  return picture;
}

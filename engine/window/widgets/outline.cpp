#include "engine/window/widgets/outline.h"

namespace {

constexpr float kSpace = 100;
constexpr int kSamples = 4;  // per pixel in each direction, for smooth edges

struct Shape {
  enum class Kind { Polygon, Circle, Line, Box } kind = Kind::Polygon;
  std::vector<Vec2> points;
  float radius = 0, width = 0;
  Vec2 size{0};
  Color color;
  bool cut = false, mirrored = false;
  Vec2 turn{1, 0};  // rotation around the middle: cosine and sine

  bool Covers(Vec2 at) const;
  Vec2 Placed(Vec2 at) const;  // converts a point of the picture to the shape's own space
};

float DistanceToLine(Vec2 at, Vec2 from, Vec2 to) {
  const Vec2 way = to - from;
  const float length = std::max(glm::dot(way, way), 1e-6f);
  return glm::length(at - from - way * Clamp01(glm::dot(at - from, way) / length));
}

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
  const Vec2 turned{from.x * turn.x + from.y * turn.y, from.y * turn.x - from.x * turn.y};
  return Vec2(mirrored ? -turned.x : turned.x, turned.y) + kSpace / 2;
}

bool Shape::Covers(Vec2 at) const {
  if (points.empty()) return false;
  switch (kind) {
    case Kind::Polygon:
      return IsInside(at, points);
    case Kind::Circle: {
      const float away = glm::length(at - points.front());
      return away <= radius && (width <= 0 || away >= radius - width);
    }
    case Kind::Line:
      for (std::size_t i = 1; i < points.size(); ++i) {
        if (DistanceToLine(at, points[i - 1], points[i]) <= width / 2) return true;
      }
      return false;
    case Kind::Box: {
      const Vec2 outside =
          glm::max(glm::abs(at - points.front() - size / 2.0f) - size / 2.0f + radius, Vec2(0));
      return glm::length(outside) <= radius + 1e-4f;
    }
  }
  return false;
}

Color OutlineColor(const std::string& text) {
  unsigned value = 0xffffff;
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

// Returns the colour at a point. The opacity is 0 or 1.
Color Sample(const std::vector<Shape>& shapes, Vec2 at) {
  for (auto shape = shapes.rbegin(); shape != shapes.rend(); ++shape) {
    if (shape->Covers(shape->Placed(at))) return shape->cut ? Color::Clear : shape->color;
  }
  return Color::Clear;
}

}

Texture DrawOutline(const Json& list, int side) {
  const std::vector<Shape> shapes = ReadShapes(list);
  Texture picture(side, side);
  const float step = kSpace / static_cast<float>(side * kSamples);
  for (int y = 0; y < side; ++y) {
    for (int x = 0; x < side; ++x) {
      Vec4 sum(0);
      for (int i = 0; i < kSamples * kSamples; ++i) {
        const Vec2 at = (Vec2(x * kSamples + i % kSamples, y * kSamples + i / kSamples) + 0.5f) * step;
        const Color color = Sample(shapes, at);
        sum += Vec4(color.r, color.g, color.b, 1) * color.a;
      }
      const auto first = static_cast<std::size_t>(y * side + x) * 4;
      for (int i = 0; i < 4; ++i) {
        picture.Pixels()[first + static_cast<std::size_t>(i)] =
            static_cast<std::uint8_t>(std::lround(sum[i] * 255 / (kSamples * kSamples)));
      }
    }
  }
  return picture;
}

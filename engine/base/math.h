// Vectors, rotations, colours and common calculations. x points right, y up, z forward; angles are in
// degrees.
#pragma once

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;  // a * b rotates by a, then by b in a's frame

inline constexpr Vec3 kForward{0, 0, 1}, kUp{0, 1, 0}, kRight{1, 0, 0};
inline constexpr Quat kNoTurn{1, 0, 0, 0};
inline constexpr float kPi = 3.14159265358979f;
inline constexpr float kInfinity = std::numeric_limits<float>::infinity();

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;  // x and y: the lower left corner

  Vec2 Min() const { return {x, y}; }
  Vec2 Max() const { return {x + width, y + height}; }
  Vec2 Size() const { return {width, height}; }
  Vec2 Centre() const { return {x + width / 2, y + height / 2}; }
  bool Contains(Vec2 point) const;  // includes the lower and left edges, not the upper and right ones
  bool Overlaps(const Rect& other) const;
  Rect Intersection(const Rect& other) const;  // size 0 if they don't overlap
  bool operator==(const Rect&) const = default;
};

struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  bool operator==(const Color&) const = default;
  Color operator*(const Color& other) const { return {r * other.r, g * other.g, b * other.b, a * other.a}; }
  Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }

  static const Color White, Black, Clear, Red, Green, Blue, Yellow, Gray;
};

float Clamp01(float value);
float Lerp(float from, float to, float share);  // the share is clamped to 0..1, here and below
Vec2 Lerp(Vec2 from, Vec2 to, float share);
Vec3 Lerp(Vec3 from, Vec3 to, float share);
Color Lerp(const Color& from, const Color& to, float share);
Quat Lerp(Quat from, Quat to, float share);
Quat Slerp(Quat from, Quat to, float share);
Vec3 Slerp(Vec3 from, Vec3 to, float share);
float InverseLerp(float from, float to, float value);  // 0 if `from` equals `to`
float SmoothStep(float from, float to, float share);
float MoveTowards(float from, float to, float step);
Vec3 MoveTowards(Vec3 from, Vec3 to, float step);
Quat RotateTowards(Quat from, Quat to, float degrees);
int RoundToInt(double value);             // halves to even; clamps out-of-range values
float Repeat(float value, float length);  // wraps the value into 0..length
float DeltaAngle(float from, float to);   // -180 to 180

float Length(Vec3 v);
float Distance(Vec3 a, Vec3 b);
Vec3 Normalize(Vec3 v);  // zero stays zero
Vec2 Normalize(Vec2 v);
float Angle(Vec3 from, Vec3 to);  // 0 to 180; 0 if either is zero
float Angle(Quat from, Quat to);
float SignedAngle(Vec3 from, Vec3 to, Vec3 axis);
Vec3 Project(Vec3 v, Vec3 onto);
Vec3 ProjectOnPlane(Vec3 v, Vec3 normal);
Vec3 ClampLength(Vec3 v, float longest);
bool Near(float a, float b);  // ignores tiny differences, unlike ==
bool Near(Vec3 a, Vec3 b);
bool Near(Quat a, Quat b);  // the same rotation
bool IsFinite(float v);
bool IsFinite(Vec2 v);
bool IsFinite(Vec3 v);
bool IsRotation(Quat q);  // finite and not zero, so it can be normalised

Quat Euler(float x, float y, float z);  // rolls by z first, then pitches by x, then turns by y
Quat Euler(Vec3 angles);
Vec3 EulerAngles(Quat rotation);  // each from 0 to 360
Quat AngleAxis(float degrees, Vec3 axis);
Quat LookRotation(Vec3 forward, Vec3 up = kUp);  // no rotation if `forward` is zero
Quat FromTo(Vec3 from, Vec3 to);

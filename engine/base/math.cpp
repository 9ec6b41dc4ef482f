/*
 * Interpolation, angles and rotations for floats, vectors and quaternions, built on GLM. The
 * public functions take and return angles in degrees. Zero vectors give neutral results instead of
 * NaN: Normalize returns zero for them, and AngleAxis, LookRotation and FromTo test for that and
 * return kNoTurn. The Lerp functions share Mix, which limits the share to 0 to 1.
 */
#include "engine/base/math.h"

constinit const Color Color::White{1, 1, 1, 1};
constinit const Color Color::Black{0, 0, 0, 1};
constinit const Color Color::Clear{0, 0, 0, 0};
constinit const Color Color::Red{1, 0, 0, 1};
constinit const Color Color::Green{0, 1, 0, 1};
constinit const Color Color::Blue{0, 0, 1, 1};
constinit const Color Color::Yellow{1, 0.92156863f, 0.015686275f, 1};
constinit const Color Color::Gray{0.5f, 0.5f, 0.5f, 1};

// The lower edges belong to the rectangle, the upper ones don't: with x = 0 and width = 10, 0 is
// inside and 10 is outside. Adjacent rectangles therefore share no point.
bool Rect::Contains(Vec2 point) const {
  return point.x >= x && point.x < x + width && point.y >= y && point.y < y + height;
}
bool Rect::Overlaps(const Rect& other) const {
  return x < other.x + other.width && other.x < x + width && y < other.y + other.height &&
         other.y < y + height;
}
Rect Rect::Intersection(const Rect& other) const {
  const Vec2 min = glm::max(Min(), other.Min());
  // Without an overlap the difference is negative, so it is raised to 0: for 0 to 10 and 20 to 25,
  // 10 - 20 becomes a width of 0.
  const Vec2 size = glm::max(glm::min(Max(), other.Max()) - min, Vec2(0));
  return {min.x, min.y, size.x, size.y};
}

namespace {

// Returns exactly `from` at 0 and exactly `to` at 1.
template <class T>
T Mix(const T& from, const T& to, float share) {
  // The formula below could miss `to` slightly because of rounding.
  if (share >= 1) return to;
  return share > 0 ? from + (to - from) * share : from;
}

float InDegrees(double radians) {
  return static_cast<float>(radians * (180.0 / glm::pi<double>()));
}

}

float Clamp01(float value) {
  return std::clamp(value, 0.0f, 1.0f);
}
float Lerp(float from, float to, float share) {
  return Mix(from, to, share);
}
Vec2 Lerp(Vec2 from, Vec2 to, float share) {
  return Mix(from, to, share);
}
Vec3 Lerp(Vec3 from, Vec3 to, float share) {
  return Mix(from, to, share);
}
Color Lerp(const Color& from, const Color& to, float share) {
  return {Mix(from.r, to.r, share), Mix(from.g, to.g, share), Mix(from.b, to.b, share),
          Mix(from.a, to.a, share)};
}
Quat Lerp(Quat from, Quat to, float share) {
  // A quaternion and its negative are the same rotation, but mixing towards the farther one would
  // turn the long way round.
  if (glm::dot(from, to) < 0) to = -to;  // take the shorter way
  return glm::normalize(Mix(from, to, share));
}
Quat Slerp(Quat from, Quat to, float share) {
  return glm::slerp(from, to, Clamp01(share));
}
Vec3 Slerp(Vec3 from, Vec3 to, float share) {
  const float angle = Angle(from, to);
  // Also the case if either vector is zero, which has no direction to turn.
  if (angle == 0) return Lerp(from, to, share);
  // Direction and length are blended separately: the turn acts on a unit vector, which is then
  // scaled.
  const Quat turn = Slerp(kNoTurn, FromTo(from, to), share);
  return turn * Normalize(from) * Lerp(Length(from), Length(to), share);
}
float InverseLerp(float from, float to, float value) {
  // Works for falling ranges, too: from 10 to 0, the value 2.5 gives -7.5 / -10 = 0.75.
  return from == to ? 0 : Clamp01((value - from) / (to - from));
}
float SmoothStep(float from, float to, float share) {
  share = Clamp01(share);
  // The curve is flat at both ends: a share of 0.25 becomes 0.0625 * 2.5 = 0.15625.
  return Mix(from, to, share * share * (3 - 2 * share));
}
float MoveTowards(float from, float to, float step) {
  return std::abs(to - from) <= step ? to : from + std::copysign(step, to - from);
}
Vec3 MoveTowards(Vec3 from, Vec3 to, float step) {
  const float distance = Distance(from, to);
  // With a step of 0 or more, the first case also covers a distance of 0, which can't be divided
  // by.
  return distance <= step ? to : from + (to - from) * (step / distance);
}
Quat RotateTowards(Quat from, Quat to, float degrees) {
  const float angle = Angle(from, to);
  return angle <= degrees ? to : Slerp(from, to, degrees / angle);
}
int RoundToInt(double value) {
  if (std::isnan(value)) return 0;
  constexpr double kLowest = std::numeric_limits<int>::min(), kHighest = std::numeric_limits<int>::max();
  // Limits the value before the cast, which is undefined for numbers outside the range of int.
  // Halves go to the even neighbor in the default rounding mode: 2.5 gives 2, 3.5 gives 4.
  return static_cast<int>(std::clamp(std::nearbyint(value), kLowest, kHighest));
}
float Repeat(float value, float length) {
  // Rounding down makes negative values wrap upwards: -90 with length 360 gives -90 + 360 = 270.
  // The clamp catches rounding errors at the ends.
  return std::clamp(value - std::floor(value / length) * length, 0.0f, length);
}
// The shorter way round, above -180 and up to 180: from 350 to 10, -340 repeats to 20; from 10 to
// 350, 340 becomes -20.
float DeltaAngle(float from, float to) {
  const float turn = Repeat(to - from, 360);
  return turn > 180 ? turn - 360 : turn;
}

float Length(Vec3 v) {
  return glm::length(v);
}
float Distance(Vec3 a, Vec3 b) {
  return glm::distance(a, b);
}
Vec3 Normalize(Vec3 v) {
  const float length = glm::length(v);
  return length > 0 ? v / length : Vec3(0);
}
Vec2 Normalize(Vec2 v) {
  const float length = glm::length(v);
  return length > 0 ? v / length : Vec2(0);
}
float Angle(Vec3 from, Vec3 to) {
  // Unlike the arc cosine, this is accurate for small angles, too.
  const Vec3 a = Normalize(from), b = Normalize(to);
  return InDegrees(std::atan2(glm::length(glm::cross(a, b)), glm::dot(a, b)));
}
float Angle(Quat from, Quat to) {
  const Quat turn = glm::conjugate(from) * to;
  // The vector part and w are proportional to the sine and cosine of half the angle. Ignoring the
  // sign of w picks the shorter of the two ways, so the result is at most 180.
  return InDegrees(2 * std::atan2(glm::length(Vec3(turn.x, turn.y, turn.z)), std::abs(turn.w)));
}
float SignedAngle(Vec3 from, Vec3 to, Vec3 axis) {
  const float angle = Angle(from, to);
  return glm::dot(axis, glm::cross(from, to)) < 0 ? -angle : angle;
}
Vec3 Project(Vec3 v, Vec3 onto) {
  const float square = glm::dot(onto, onto);
  // Dividing by the squared length means `onto` needn't be normalized: (3, 4, 0) onto (2, 0, 0) is
  // 6 / 4 times (2, 0, 0), or (3, 0, 0).
  return square > 0 ? onto * (glm::dot(v, onto) / square) : Vec3(0);
}
Vec3 ProjectOnPlane(Vec3 v, Vec3 normal) {
  return v - Project(v, normal);
}
Vec3 ClampLength(Vec3 v, float longest) {
  const float length = glm::length(v);
  return length > longest ? v * (longest / length) : v;
}

bool Near(float a, float b) {
  // The tolerance is absolute for numbers up to 1 and grows with larger ones: near 1000 it is
  // about 0.001.
  return a == b || std::abs(a - b) <= 1e-6f * std::max({1.0f, std::abs(a), std::abs(b)});
}
bool Near(Vec3 a, Vec3 b) {
  return a == b || Distance(a, b) < 1e-5f;
}
bool Near(Quat a, Quat b) {
  return std::abs(glm::dot(a, b)) > 1 - 1e-6f;
}

bool IsFinite(float v) {
  return std::isfinite(v);
}
bool IsFinite(Vec2 v) {
  return IsFinite(v.x) && IsFinite(v.y);
}
bool IsFinite(Vec3 v) {
  return IsFinite(v.x) && IsFinite(v.y) && IsFinite(v.z);
}
bool IsRotation(Quat q) {
  return std::isnormal(glm::dot(q, q));  // neither zero nor too large for a float
}

Quat Euler(float x, float y, float z) {
  // The rightmost factor acts first: roll around z, then pitch around x, then yaw around y.
  // EulerAngles relies on this order.
  return AngleAxis(y, kUp) * AngleAxis(x, kRight) * AngleAxis(z, kForward);
}
Quat Euler(Vec3 angles) {
  return Euler(angles.x, angles.y, angles.z);
}

Vec3 EulerAngles(Quat rotation) {
  const glm::dmat3 axes = glm::mat3_cast(glm::normalize(glm::dquat(rotation)));
  const glm::dvec3 right = axes[0], up = axes[1], forward = axes[2];
  // With the order of Euler, right.y and up.y are the cosine of the pitch times the sine and
  // cosine of the roll, so their hypotenuse is the size of that cosine.
  const double level = std::hypot(right.y, up.y);  // 0 when looking straight up or down
  const double pitch = std::atan2(-forward.y, level);
  double yaw, roll = 0;
  if (level > 1e-5) {
    yaw = std::atan2(forward.x, forward.z);
    roll = std::atan2(right.y, up.y);
  } else {
    yaw = std::atan2(-right.z, right.x);  // yaw and roll have the same axis here: count both as yaw
  }
  const auto fullCircle = [](double radians) {
    const float degrees = InDegrees(radians);
    const float positive = degrees < 0 ? degrees + 360 : degrees;
    // A tiny negative angle plus 360 rounds to 360 as a float; it becomes 0, so results stay below
    // 360.
    return positive < 360 ? positive : 0;
  };
  return {fullCircle(pitch), fullCircle(yaw), fullCircle(roll)};
}

Quat AngleAxis(float degrees, Vec3 axis) {
  axis = Normalize(axis);
  return axis == Vec3(0) ? kNoTurn : glm::angleAxis(glm::radians(degrees), axis);
}

Quat LookRotation(Vec3 forward, Vec3 up) {
  forward = Normalize(forward);
  if (forward == Vec3(0)) return kNoTurn;
  const Vec3 right = Normalize(glm::cross(up, forward));
  // `up` is parallel to it, so it can't define the roll.
  if (right == Vec3(0)) return FromTo(kForward, forward);
  // The second axis is computed anew from the other two, so `up` needn't be perpendicular to
  // `forward`.
  return glm::normalize(glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward)));
}

Quat FromTo(Vec3 from, Vec3 to) {
  from = Normalize(from), to = Normalize(to);
  if (from == Vec3(0) || to == Vec3(0)) return kNoTurn;
  const float cosine = glm::dot(from, to);
  if (cosine < -1 + 1e-6f) {  // opposite: half a turn around any perpendicular axis
    // The cross product of opposite vectors has no usable direction, so another axis must help.
    // kUp would fail if `from` were nearly parallel to it.
    const Vec3 across = glm::cross(from, std::abs(from.y) < 0.9f ? kUp : kRight);
    return AngleAxis(180, across);
  }
  const Vec3 axis = glm::cross(from, to);
  // 1 + cosine and the cross product are proportional to the cosine and sine of half the angle, so
  // normalizing gives the rotation without trigonometry. For 90 degrees, both 1 and 1 become about
  // 0.707.
  return glm::normalize(Quat(1 + cosine, axis.x, axis.y, axis.z));
}

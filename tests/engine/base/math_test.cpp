// Rotations, blending, curves and random numbers.
#include "engine/base/math.h"

#include <gmock/gmock.h>

#include "engine/base/curve.h"
#include "engine/base/random.h"
#include "engine/base/text.h"

namespace {

// Makes failed comparisons readable, as both the expected and the actual vector are printed with
// it.
std::string Shown(Vec3 v) {
  return Format("({0}, {1}, {2})", v.x, v.y, v.z);
}

MATCHER_P(IsNear, expected, "is near " + Shown(expected)) {
  *result_listener << Shown(arg);
  // The tolerance is an absolute distance, which suits the small vectors and the angles in degrees
  // compared here.
  return Distance(arg, expected) < 1e-4f;
}

TEST(Turns, RollThenPitchThenYaw) {
  // In the fourth case, pitching by 30 degrees turns forward into (0, -0.5, 0.866), and the yaw of
  // 90 then moves the z part to x. The last case depends on the order: roll takes up to (-1, 0, 0)
  // and yaw takes that to (0, 0, 1), while yaw first would leave it at (-1, 0, 0).
  const struct {
    Vec3 angles, forward, up;
  } cases[] = {
      {{0, 90, 0}, {1, 0, 0}, {0, 1, 0}},   // turned right
      {{90, 0, 0}, {0, -1, 0}, {0, 0, 1}},  // looking down
      {{0, 0, 90}, {0, 0, 1}, {-1, 0, 0}}, {{30, 90, 0}, {0.8660254f, -0.5f, 0}, {0.5f, 0.8660254f, 0}},
      {{0, 90, 90}, {1, 0, 0}, {0, 0, 1}},
  };
  for (const auto& [angles, forward, up] : cases) {
    EXPECT_THAT(Euler(angles) * kForward, IsNear(forward));
    EXPECT_THAT(Euler(angles) * kUp, IsNear(up));
  }
  EXPECT_TRUE(Near(Euler(0, 90, 0) * Euler(30, 0, 0), Euler(30, 90, 0)))
      << "the second rotation must be applied within the first one's coordinates";
}

TEST(Turns, ConvertToAnglesUpTo360) {
  // Angles come back from 0 up to 360, so a pitch of -10 would return as 350. With a pitch of 90
  // or 270, yaw and roll turn about the same axis; these cases have no roll and come back
  // unchanged.
  for (const Vec3 angles :
       {Vec3(0), Vec3(30, 90, 0), Vec3(350, 200, 45), Vec3(90, 70, 0), Vec3(270, 10, 0)}) {
    EXPECT_THAT(EulerAngles(Euler(angles)), IsNear(angles));
  }
  // Looking straight down with a roll, many pairs of yaw and roll describe the same rotation, so
  // the rotations are compared and not the angles.
  EXPECT_TRUE(Near(Euler(EulerAngles(Euler(90, 30, 50))), Euler(90, 30, 50)));
}

TEST(Turns, LookAlongADirection) {
  // Straight up and down leave the sideways direction open, and straight back leaves the axis of
  // FromTo open. Both functions still have to give a valid rotation.
  for (const Vec3 to : {Vec3(1, 2, 3), Vec3(0, 5, 0), Vec3(0, -1, 0), Vec3(0, 0, -1)}) {
    EXPECT_THAT(LookRotation(to) * kForward, IsNear(Normalize(to)));
    EXPECT_THAT(FromTo(kForward, to) * kForward, IsNear(Normalize(to)));
  }
  EXPECT_THAT(LookRotation({1, 0, 1}) * kRight, IsNear(Normalize(Vec3(1, 0, -1))))
      << "the rotation must not be tilted sideways";
  EXPECT_EQ(LookRotation(Vec3(0)), kNoTurn);
  EXPECT_EQ(FromTo(Vec3(0), kUp), kNoTurn);
}

TEST(Turns, InterpolateTheShorterWayAndStopAtTheEnds) {
  // The short way leads through 0 and is 40 degrees long, so its middle is at 10, not at 190.
  const Quat from = Euler(0, 350, 0), to = Euler(0, 30, 0);
  EXPECT_TRUE(Near(Slerp(from, to, 0.5f), Euler(0, 10, 0)));
  EXPECT_TRUE(Near(Slerp(from, to, 7), to));
  EXPECT_TRUE(Near(Lerp(from, to, -1), from));
  EXPECT_TRUE(Near(RotateTowards(from, to, 10), Euler(0, 0, 0)));
  // The step is longer than the way, so the result is exactly the target, without a rounding
  // error.
  EXPECT_EQ(RotateTowards(from, to, 90), to);
  EXPECT_NEAR(Angle(from, to), 40, 1e-3f);
  EXPECT_FLOAT_EQ(DeltaAngle(10, 350), -20);
}

TEST(Vectors, HandleZeroAndOutOfRangeValues) {
  EXPECT_EQ(Normalize(Vec3(0)), Vec3(0));
  EXPECT_EQ(Angle(Vec3(0), kUp), 0);
  EXPECT_NEAR(Angle(kForward, -kForward), 180, 1e-3f);
  EXPECT_NEAR(SignedAngle(kForward, kRight, kUp), 90, 1e-3f);
  EXPECT_NEAR(SignedAngle(kRight, kForward, kUp), -90, 1e-3f);
  EXPECT_EQ(Lerp(1.0f, 3.0f, 2.0f), 3);
  // A range without width would lead to a division by zero.
  EXPECT_EQ(InverseLerp(2, 2, 5), 0);
  // A quarter of the way gives 0.25 * 0.25 * (3 - 2 * 0.25) = 0.15625, times 10.
  EXPECT_EQ(SmoothStep(0, 10, 0.25f), 1.5625f);
  EXPECT_EQ(MoveTowards(5.0f, 1.0f, 10.0f), 1);
  EXPECT_EQ(Repeat(-1, 360), 359);
  // Halves go to the even neighbour, for negative numbers too.
  EXPECT_EQ(RoundToInt(2.5f), 2);
  EXPECT_EQ(RoundToInt(-3.5f), -4);
  EXPECT_EQ(RoundToInt(1e300), std::numeric_limits<int>::max());
  EXPECT_FALSE(Vec3(1, 2, 3) == Vec3(1, 2, 3.000001f));
  EXPECT_TRUE(Near(Vec3(1, 2, 3), Vec3(1, 2, 3.000001f)));
  EXPECT_EQ((Rect{0, 0, 2, 2}.Intersection({1, 1, 5, 5})), (Rect{1, 1, 1, 1}));
  // Subtracting the edges would give a width of 2 - 4 = -2; it must be 0 instead.
  EXPECT_EQ((Rect{0, 0, 2, 2}.Intersection({4, 0, 1, 1})).Size().x, 0);
}

TEST(Curves, PassThroughTheirKeysSmoothly) {
  // The later key comes first on purpose: the curve has to sort its keys. Outside of them it keeps
  // the value of the nearest key.
  const Curve curve({{2, 10, 0, 0}, {0, 0, 0, 0}});
  EXPECT_EQ(curve.At(-1), 0);
  EXPECT_EQ(curve.At(0.5f), 1.5625f);
  EXPECT_EQ(curve.At(1), 5);
  EXPECT_EQ(curve.At(9), 10);
  EXPECT_EQ(Curve().At(1), 0);
  EXPECT_FLOAT_EQ(Curve::Line(0, 1, 4, 9).At(1), 3);
}

TEST(Dice, RepeatTheirNumbersForASeedAndReachBothEnds) {
  Random dice(5), same(5);
  std::set<int> below, between;
  for (int i = 0; i < 200; ++i) {
    const int number = dice.Below(1, 4);
    EXPECT_EQ(number, same.Below(1, 4));
    below.insert(number);
    // The second generator must draw just as often as the first, or the two sequences would drift
    // apart.
    between.insert(dice.Between(1, 4)), same.Between(1, 4);
  }
  EXPECT_THAT(below, testing::ElementsAre(1, 2, 3));
  EXPECT_THAT(between, testing::ElementsAre(1, 2, 3, 4));
  // An empty range gives its lower end.
  EXPECT_EQ(dice.Below(3, 3), 3);
  // This range has 2^32 values, a count that doesn't fit into an int. The call only has to get
  // through; its result isn't checked.
  dice.Between(std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
  EXPECT_NEAR(Length(dice.OnUnitSphere()), 1, 1e-5f);
  EXPECT_THAT(dice.Guid(),
              testing::MatchesRegex("[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}"));
  EXPECT_NE(dice.Guid(), dice.Guid());
}

}

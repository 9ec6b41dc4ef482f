/*
 * Builds a jointed skeleton of scene objects from the table kBones. BuildTestFigure walks the
 * table once and finds each parent by name among the bones already built, so a row must come after
 * its parent's row. Bone is the lookup for both this and the figure's users.
 */
#include "tests/support/test_figure.h"

#include "engine/physics/ball_joint.h"
#include "engine/physics/colliders.h"
#include "engine/physics/layers.h"

namespace {

struct BoneRecord {
  const char *name, *above;
  Vec3 joint;               // relative to the parent bone
  Vec3 boxCentre, boxSize;  // the hit box, relative to the joint
};

// An upright figure of 1.8 metres; the hips are 5 cm below the pivot.
constexpr Vec3 kHips{0, -0.05f, 0};
// Joints add up from the hips, so moving one moves everything below it. The top of the head lies
// at -0.05 + 0.14 + 0.18 + 0.34 + 0.12 + 0.12 = 0.85 above the skeleton, which makes 1.8 metres
// with the pivot 0.95 above the ground.
const BoneRecord kBones[] = {
    {"Hips", "", kHips, {0, 0.02f, 0}, {0.34f, 0.2f, 0.22f}},
    {"Spine", "Hips", {0, 0.14f, 0}, {0, 0.08f, 0}, {0.3f, 0.16f, 0.2f}},
    {"Chest", "Spine", {0, 0.18f, 0}, {0, 0.13f, 0}, {0.36f, 0.26f, 0.24f}},
    {"Head", "Chest", {0, 0.34f, 0}, {0, 0.12f, 0}, {0.18f, 0.24f, 0.2f}},
    {"LeftUpperArm", "Chest", {-0.24f, 0.22f, 0}, {0, -0.14f, 0}, {0.1f, 0.26f, 0.1f}},
    {"LeftLowerArm", "LeftUpperArm", {0, -0.29f, 0}, {0, -0.13f, 0}, {0.09f, 0.24f, 0.09f}},
    {"LeftHand", "LeftLowerArm", {0, -0.27f, 0}, {0, -0.07f, 0}, {0.06f, 0.14f, 0.09f}},
    {"RightUpperArm", "Chest", {0.24f, 0.22f, 0}, {0, -0.14f, 0}, {0.1f, 0.26f, 0.1f}},
    {"RightLowerArm", "RightUpperArm", {0, -0.29f, 0}, {0, -0.13f, 0}, {0.09f, 0.24f, 0.09f}},
    {"RightHand", "RightLowerArm", {0, -0.27f, 0}, {0, -0.07f, 0}, {0.06f, 0.14f, 0.09f}},
    {"LeftLeg", "Hips", {-0.1f, -0.06f, 0}, {0, -0.4f, 0}, {0.14f, 0.76f, 0.16f}},
    {"RightLeg", "Hips", {0.1f, -0.06f, 0}, {0, -0.4f, 0}, {0.14f, 0.76f, 0.16f}},
};

void AddHitBox(SceneObject& bone, const BoneRecord& record) {
  bone.tag = "BodyPart";
  bone.layer = Physics::Layer("HitBox");
  auto& box = bone.Add<BoxCollider>();
  box.centre = record.boxCentre;
  box.size = record.boxSize;
  auto& body = bone.Add<RigidBody>();
  body.kinematic = true;
  body.mass = 5;
}

}

// Throws on an unknown name, so callers get a reference and needn't check for null.
SceneObject& TestFigure::Bone(std::string_view name) const {
  const auto found =
      std::find_if(bones.begin(), bones.end(), [&](SceneObject* bone) { return bone->name == name; });
  if (found == bones.end()) throw std::out_of_range("The test figure has no bone " + std::string(name));
  return **found;
}

TestFigure BuildTestFigure(SceneObject& root) {
  TestFigure figure{&root, &root.AddChild("Skeleton"), {}, nullptr, nullptr};
  for (const BoneRecord& record : kBones) {
    // The hips have an empty parent name: they hang from the skeleton, and get no joint.
    SceneObject* above = *record.above ? &figure.Bone(record.above) : nullptr;
    SceneObject& bone = (above ? *above : *figure.skeleton).AddChild(record.name);
    bone.SetLocalPosition(record.joint);
    AddHitBox(bone, record);
    // The parent's body exists already, since AddHitBox ran for it in an earlier pass.
    if (above) bone.Add<BallJoint>().other = above->Get<RigidBody>();
    figure.bones.push_back(&bone);
  }
  figure.leftHand = &figure.Bone("LeftHand");
  figure.rightHand = &figure.Bone("RightHand");
  return figure;
}

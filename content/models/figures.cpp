#include "content/models/figures.h"

#include "content/models/model_book.h"
#include "engine/animation/animator.h"
#include "engine/animation/hand_ik.h"
#include "engine/physics/ball_joint.h"
#include "engine/physics/collider_group.h"
#include "engine/physics/colliders.h"
#include "engine/physics/layers.h"
#include "engine/picture/renderers.h"
#include "engine/scene/template.h"
#include "engine/storage/picture.h"
#include "game/framework/scene/skinned_mesh_manager.h"

namespace {

constexpr float kPivotHeight = 0.95f;  // metres above the ground
// Metres from the hips; not for monsters, which leap and rise out of the ground.
constexpr float kFighterReach = 1.5f;
constexpr float kBoneMass = 5;  // kilograms
// The physics stops a limb that has been slower than this for a while. Low enough that the dead don't stop in
// the air: around the highest point of its path, a limb is slower than 2.45 m/s for exactly as long. High
// enough that they come to rest on stairs.
constexpr float kBoneFriction = 1.5f, kRestingSpeed = 2.2f;  // metres per second
// Shoulders and hands of the player's own arms, relative to the eyes.
constexpr Vec3 kShoulder{0.17f, -0.47f, 0.29f}, kLeftHand{0.09f, -0.26f, 0.68f},
    kRightHand{0.17f, -0.26f, 0.46f};
// Where a hand holds a gun: the palm's distance from the wrist, and the height of the gun's origin above it.
constexpr Vec3 kPalm{0, -0.08f, 0};
constexpr float kGripHeight = 0.045f;

using Bones = std::vector<Ref<SceneObject>>;

SceneObject* Find(const Bones& bones, std::string_view name) {
  const auto found = std::find_if(bones.begin(), bones.end(),
                                  [&](const Ref<SceneObject>& bone) { return bone->name == name; });
  return found == bones.end() ? nullptr : found->Get();
}

void AddHitBox(SceneObject& bone, const Json& record, SceneObject* above) {
  bone.tag = "BodyPart";
  bone.layer = Physics::Layer("HitBox");
  auto& box = bone.Add<BoxCollider>();
  box.centre = record.value("boxAt", Vec3(0));
  box.size = record.at("box").get<Vec3>();
  auto& body = bone.Add<RigidBody>();
  body.kinematic = true;
  body.mass = kBoneMass;
  body.friction = kBoneFriction;
  body.sleepThreshold = kRestingSpeed;
  if (above && above->Get<RigidBody>()) bone.Add<BallJoint>().other = above->Get<RigidBody>();
}

Bones AddSkeleton(SceneObject& skeleton, bool withHitBoxes) {
  Bones bones;
  for (const auto& [name, record] : ModelBook::Shared().All("skeleton").items()) {
    SceneObject* above = Find(bones, record.value("above", std::string()));
    SceneObject& bone = (above ? *above : skeleton).AddChild(name);
    bone.SetLocalPose(record.at("at").get<Vec3>(), Euler(record.value("turn", Vec3(0))));
    if (withHitBoxes && record.contains("box")) AddHitBox(bone, record, above);
    bones.emplace_back(&bone);
  }
  return bones;
}

// Adds the objects to which the parts of a gun are attached. In the rest pose, a gun points forward,
// regardless of the arm's direction.
void AddGunPlaces(const SceneObject& root, const Bones& bones) {
  for (const auto& [hand, side] : {std::pair("RightHand", "_R"), std::pair("LeftHand", "_L")}) {
    SceneObject& body = Find(bones, hand)->AddChild(std::string("additional_facilities_test") + side);
    body.SetPose(body.Parent()->ToWorld(kPalm) + root.Up() * kGripHeight, root.Rotation());
    body.AddChild(std::string("breechblock_test") + side);
    body.AddChild(std::string("magazine_test") + side);
  }
}

Bones AddOwnBones(SceneObject& root, SceneObject& skeleton) {
  Bones bones = AddSkeleton(skeleton, false);
  for (const auto& [name, side, hand] : {std::tuple("Left", -1.0f, kLeftHand), {"Right", 1.0f, kRightHand}}) {
    const Vec3 shoulder{kShoulder.x * side, kShoulder.y, kShoulder.z};
    Find(bones, name + std::string("UpperArm"))->SetPosition(root.ToWorld(shoulder));
    ReachFor(*Find(bones, name + std::string("Hand")), {root.ToWorld(hand), kNoTurn, 1, 0});
  }
  AddGunPlaces(root, bones);
  return bones;
}

// Adds the figure's animations. Guns replace some of them with their own; those of monsters don't.
void AddAnimator(SceneObject& root, SceneObject& skeleton, const std::string& controller = "Figure") {
  auto& animator = root.Add<Animator>();
  animator.skeleton = &skeleton;
  animator.SetController(Resources::Load<AnimatorController>("Animators/" + controller));
}

SkinnedRenderer& AddPiece(SceneObject& root, const char* name, const Bones& bones) {
  auto& piece = root.AddChild(name).Add<SkinnedRenderer>();
  piece.SetBones(bones);
  return piece;
}

std::shared_ptr<Material> SkinMaterial() {
  static const auto material = [] {
    auto made = std::make_shared<Material>();
    made->SetPath("Materials/Character/m_Body");
    made->SetFloat("_Smoothness", 0.3f);
    return made;
  }();
  return material;
}

// `part`: the end of the mesh's name, if it is only a part of the cloth.
void Dress(SkinnedRenderer& piece, const std::string& cloth, const char* part = "") {
  const auto slash = cloth.find('/'), last = cloth.rfind('/');
  const std::string material = cloth.substr(0, slash) + "/m_Customization_Set_" +
                               cloth.substr(slash + 1, last - slash - 1) + "_" + cloth.substr(last + 1);
  piece.SetMesh(Resources::Load<Mesh>("Models/Character/Customization/" + cloth + part));
  piece.SetMaterial(Resources::Load<Material>("Materials/Character/Customization/" + material));
}

std::shared_ptr<Mesh> BodyOf(const Json& figure, ModelBook::Only only = ModelBook::Only::Everything) {
  const ModelBook& book = ModelBook::Shared();
  return book.Build(book.At("bodies", figure.at("body")), figure.at("colours"), only);
}

// Returns the body's mesh. All figures of a character share it.
std::shared_ptr<Mesh> SharedBodyOf(const std::string& character, const Json& figure) {
  static std::map<std::string, std::shared_ptr<Mesh>> bodies;
  auto& body = bodies[character];
  if (!body) body = BodyOf(figure);
  return body;
}

// Adds a piece of the figure. Bullet holes and burn effects work on it, no matter what the figure wears
// there.
SkinnedRenderer& AddPiece(SceneObject& root, CharacterParts& parts, const char* name, const Bones& bones) {
  auto& piece = AddPiece(root, name, bones);
  piece.Owner().Add<PerRendererData>().SetMeshRender(&piece);
  parts.BonePartSource.push_back({&piece, bones});
  return piece;
}

Color HairTone(float place) {
  static const std::vector<Color> tones = [] {
    std::vector<Color> read;
    for (const Json& tone : ModelBook::Shared().All("hairTones")) read.push_back(ColorOf(tone));
    return read;
  }();
  const float at = place * static_cast<float>(tones.size() - 1);
  const auto from = std::min(static_cast<std::size_t>(at), tones.size() - 2);
  return Lerp(tones[from], tones[from + 1], at - static_cast<float>(from));
}

// Registers the pieces that a figure has from the start for bullet holes. Clothes are registered when its
// look is set.
class OwnSkin : public Component {
 private:
  void WhenCreated() override {
    const auto& parts = *Get<CharacterParts>();
    if (!parts.DecalScript) return;  // figures in menus can't be hit
    for (const auto& part : parts.BonePartSource) {
      SkinnedRenderer& piece = *part.RootSkin;
      if (!piece.SharedMesh()) continue;
      piece.SetMesh(piece.SharedMesh()->Copy());
      parts.DecalScript->AddSkinnedMeshes(piece, piece.Get<PerRendererData>(),
                                          piece.SharedMesh()->VertexCount());
    }
  }
};

}

std::shared_ptr<Texture> HairTones() {
  constexpr int kLast = 128;  // gives each of the nine tones a pixel of its own
  static std::shared_ptr<Texture> strip;
  if (strip) return strip;
  strip = std::make_shared<Texture>(kLast + 1, 1);
  for (int i = 0; i <= kLast; ++i) {
    const Texture pixel(1, 1, HairTone(static_cast<float>(i) / kLast));
    std::copy_n(pixel.Pixels().begin(), 4, strip->Pixels().begin() + i * 4);
  }
  return strip;
}

void BuildFigure(SceneObject& root, const std::string& character) {
  const Json& figure = ModelBook::Shared().At("characters", character);
  SceneObject& skeleton = root.AddChild("Skeleton");
  auto& hitBoxes = skeleton.Add<ColliderGroup>();
  if (!figure.contains("animator")) hitBoxes.reach = kFighterReach;
  const Bones bones = AddSkeleton(skeleton, true);
  AddGunPlaces(root, bones);
  // The scale is relative to the pivot, so larger figures are raised to keep their feet on the ground.
  const float size = figure.value("size", 1.0f);
  skeleton.SetLocalPose(kUp * kPivotHeight * (size - 1), kNoTurn);
  skeleton.SetLocalScale(Vec3(size));
  AddAnimator(root, skeleton, figure.value("animator", std::string("Figure")));

  auto& parts = root.Add<CharacterParts>();
  auto& body = AddPiece(root, parts, "body", bones);
  body.SetMesh(SharedBodyOf(character, figure));
  body.SetMaterial(SkinMaterial());
  const Json wears = figure.value("wears", Json::object());
  const Color hair = HairTone(figure.value("hairTone", 0.5f));
  for (const char* name : {"chest", "legs", "hair", "haircrown", "beard", "accessory"}) {
    auto& piece = AddPiece(root, parts, name, bones);
    if (std::string_view(name).starts_with("hair") || std::string_view(name) == "beard")
      piece.values.SetColor("_Color", hair);
    if (wears.contains(name)) Dress(piece, wears[name]);
  }
  root.Add<OwnSkin>();
}

void BuildBareBones(SceneObject& root, bool ownArms) {
  if (ownArms) {
    AddOwnBones(root, root);
  } else {
    AddGunPlaces(root, AddSkeleton(root, false));
  }
}

// Uses the same skeleton, but raises the arms to where the eyes see them.
void BuildOwnArms(SceneObject& root, const std::string& character) {
  const Json& figure = ModelBook::Shared().At("characters", character);
  SceneObject& skeleton = root.AddChild("Skeleton");
  const Bones bones = AddOwnBones(root, skeleton);
  AddAnimator(root, skeleton);

  auto& arms = AddPiece(root, "arms", bones);
  arms.SetMesh(BodyOf(figure, ModelBook::Only::Arms));
  arms.SetMaterial(SkinMaterial());
  arms.updatesOffScreen = true;
  auto& sleeves = AddPiece(root, "sleeves", bones);
  const Json wears = figure.value("wears", Json::object());
  if (wears.contains("chest")) Dress(sleeves, wears["chest"], "Sleeves");
}

void RegisterFigures() {
  for (const auto& [name, figure] : ModelBook::Shared().All("characters").items()) {
    const std::string path = "Prefabs/Character/" + name + "/p_" + name;
    Template::Register(path + "_Network", [name](SceneObject& root) { BuildFigure(root, name); });
    Template::Register(path + "_Local", [name](SceneObject& root) { BuildOwnArms(root, name); });
  }
}

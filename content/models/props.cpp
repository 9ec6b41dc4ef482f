#include "content/models/props.h"

#include "content/match/avatars.h"
#include "content/models/model_book.h"
#include "engine/physics/colliders.h"
#include "engine/physics/layers.h"
#include "engine/physics/rigid_body.h"
#include "engine/physics/surface_collider.h"
#include "engine/picture/renderers.h"
#include "engine/scene/template.h"
#include "engine/sound/audio_source.h"
#include "engine/time/time.h"
#include "game/framework/scene/helpers/destroy_after.h"
#include "game/match/arena/ladders.h"
#include "game/match/arena/movers.h"
#include "game/match/weapons/destructible_object.h"
#include "services/rooms/client.h"

namespace {

// Players are released slightly above the ladder's top, and hold on slightly before they touch the rungs.
constexpr float kAboveEdge = 0.3f, kBeforeRungs = 0.4f;

constexpr float kRideHeight = 2;  // a platform carries players up to this height above it, in metres
constexpr float kPieceMass = 1.5f;

template <class Box = BoxCollider>
Box& AddBox(SceneObject& object, const Mesh& mesh) {
  auto& box = object.Add<Box>();
  box.centre = mesh.Extent().centre;
  box.size = mesh.Extent().reach * 2.0f;
  return box;
}

// Adds the collider: the shape's whole extent, none, or a box on the ground of the given size. Shots hit what
// is drawn; "shots" stops nothing else.
void AddSolid(SceneObject& object, const Mesh& mesh, const std::shared_ptr<const Surface>& surface,
              const Json& solid) {
  if (solid == false) return;
  auto& box = AddBox<SurfaceCollider>(object, mesh);
  box.surface = surface;
  box.castsOnly = solid == "shots";
  if (solid.is_array()) box.size = solid.get<Vec3>(), box.centre = kUp * (box.size->y / 2);
}

void AddClimb(SceneObject& ladder, const Mesh& mesh) {
  SceneObject& object = ladder.AddChild("Climb");
  object.tag = "Ladder";
  auto& box = AddBox(object, mesh);
  box.trigger = true;
  box.centre = *box.centre + kUp * (kAboveEdge / 2);
  box.size = *box.size + Vec3{0, kAboveEdge, kBeforeRungs};
  object.Add<kv_Ladder>();
}

// Moves a platform back and forth and turns it. It is at the same place in all games of a room.
class Shuttle : public Component {
 public:
  Vec3 way{0, 0, 6};
  float seconds = 12;  // for both directions together
  float turn = 20;     // degrees per second
  FIELDS(Shuttle, way, seconds, turn)

 protected:
  void WhenStarted() override {
    start_ = Owner().LocalPosition();
    heading_ = Owner().LocalRotation();
  }

  void EachFrame() override {
    FollowRoomTime();
    const auto phase = static_cast<float>(std::fmod(time_ / seconds, 1));
    const auto angle = static_cast<float>(std::fmod(time_ * turn, 360));
    const float share = 0.5f - 0.5f * std::cos(2 * kPi * phase);
    Owner().SetLocalPose(start_ + heading_ * way * share, heading_ * AngleAxis(angle, kUp));
  }

 private:
  // Follows the time of the room smoothly. Jumps would make players on the platform shake.
  void FollowRoomTime() {
    time_ += Time::FrameTime();
    const double behind = Rooms::Time() - time_;
    time_ += std::abs(behind) > 1 ? behind : behind * 0.2 * Time::FrameTime();
  }
  double time_ = 0;
  Vec3 start_{0};
  Quat heading_ = kNoTurn;
};

void AddRide(SceneObject& platform, const Mesh& mesh, const Json& moves) {
  platform.Add<RigidBody>().kinematic = true;
  moves.get_to(platform.Add<Shuttle>());
  SceneObject& ride = platform.AddChild("Ride");
  auto& box = AddBox(ride, mesh);
  box.trigger = true;
  box.centre = *box.centre + kUp * ((box.size->y + kRideHeight) / 2);
  box.size = {box.size->x, kRideHeight, box.size->z};
  ride.Add<PlatformMovements>();
}

std::shared_ptr<Material> MaterialOf(const std::string& name, const Json& record) {
  if (record.contains("surface")) return Resources::Load<Material>(record["surface"]);
  auto material = std::make_shared<Material>();
  material->SetPath("Props/m_" + name);
  const Json values = record.value("material", Json::object());
  for (const auto& [value, amount] : values.items()) material->SetFloat(value, amount.get<float>());
  return material;
}

// Adds effects such as flames on a torch, or smoke above a chimney.
void AddEffects(SceneObject& root, const Json& effects) {
  for (const Json& each : effects) {
    const auto effect = Resources::Load<Template>("Effects/" + each.at("effect").get<std::string>());
    Instantiate(*effect, &root).SetLocalPosition(each.at("at"));
  }
}

void BuildProp(SceneObject& root, const std::string& name) {
  static std::map<std::string, std::pair<std::shared_ptr<Mesh>, std::shared_ptr<const Surface>>> shapes;
  const Json& record = ModelBook::Shared().At("props", name);
  auto& [mesh, surface] = shapes[name];
  if (!mesh) {
    mesh = ModelBook::Shared().Build(record.at("parts"), record.value("colours", Json::object()));
    surface = std::make_shared<Surface>(mesh->Vertices(), mesh->Triangles());
  }

  auto& renderer = root.Add<MeshRenderer>();
  renderer.mesh = mesh;
  renderer.SetMaterial(MaterialOf(name, record));

  root.tag = record.value("tag", std::string());
  AddSolid(root, *mesh, surface, record.value("solid", Json(true)));
  if (record.value("climbed", false)) AddClimb(root, *mesh);
  if (record.contains("moves")) AddRide(root, *mesh, record["moves"]);
  if (record.contains("breaks")) record["breaks"].get_to(root.Add<DestructibleProps>());
  if (record.contains("effects")) AddEffects(root, record["effects"]);
  for (const Json& other : record.value("with", Json::array()))
    Instantiate(TemplateAt("Props/" + other.get<std::string>()), &root);
}

// Builds what remains of a destroyed prop. Each part falls separately, and all disappear after a few seconds.
void BuildDebris(SceneObject& root, const Json& record) {
  for (const Json& part : record.at("parts")) {
    SceneObject& piece = root.AddChild("Piece");
    piece.layer = Physics::Layer("Fallen");
    auto& renderer = piece.Add<MeshRenderer>();
    renderer.mesh = ModelBook::Shared().Build(Json::array({part}), record.value("colours", Json::object()));
    renderer.SetMaterial(MaterialOf("Debris", record));
    AddBox(piece, *renderer.mesh);
    piece.Add<RigidBody>().mass = kPieceMass;
  }
  Instantiate(TemplateAt(record.at("effect")), &root);
  auto& sound = AddSource(root);
  sound.clip = Resources::Load<AudioClip>(record.at("sound"));
  sound.playsAtStart = true;
  root.Add<DestroyAfter>().destroyAfter = record.at("seconds");
}

}

void RegisterProps() {
  const ModelBook& book = ModelBook::Shared();
  for (const auto& [name, record] : book.All("debris").items()) {
    const Json* debris = &record;  // safe to keep: the book is never destroyed
    Template::Register("Debris/" + name, [debris](SceneObject& root) { BuildDebris(root, *debris); });
  }
  for (const auto& [name, record] : book.All("props").items())
    Template::Register("Props/" + name, [name](SceneObject& root) { BuildProp(root, name); });
}

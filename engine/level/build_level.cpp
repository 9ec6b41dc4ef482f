/*
 * Turns a Level into objects below one scene object. The scene stays inactive while SetAir, the
 * Builder and the helpers fill it. They share one PlacedLevel, which holds the plan and collects
 * pointers to what was made. The order counts: the border and the roofs are measured from blocks
 * already placed, and the navigation mesh is baked from boxes gathered while blocks and props were
 * placed. Entries that can't be placed are logged and counted in the plan's faults, and the rest
 * is still built.
 */
#include "engine/level/build_level.h"

#include "engine/level/level_shadows.h"
#include "engine/navigation/nav_mesh.h"
#include "engine/physics/colliders.h"
#include "engine/physics/layers.h"
#include "engine/picture/air.h"
#include "engine/picture/renderers.h"
#include "engine/scene/template.h"
#include "engine/storage/resources.h"

namespace {

Quat Heading(float yaw) {
  return Euler(0, yaw, 0);
}

void SetAir(SceneObject& scene, const LevelAir& level) {
  Air& air = Air::Current();
  // Assigned in both cases, because Air::Current() isn't part of this level: without fog in the
  // file, fog that was on before is turned off.
  air.fog = level.fog.has_value();
  if (level.fog) air.fogColor = level.fog->colour, air.fogDensity = level.fog->density;
  air.threeColors = false;
  air.ambientSky = level.ambient;
  if (!level.sun) return;
  SceneObject& object = scene.AddChild("Sun");
  object.SetLocalEulerAngles(level.sun->turn);
  Light& sun = object.Add<Light>();
  sun.kind = Light::Kind::Sun;
  sun.color = level.sun->colour;
  sun.intensity = level.sun->intensity;
  air.sun = &sun;
}

// The object's scale gives the block its size, so the mesh can be the same unit box for all
// blocks. An invisible block gets a collider but no MeshRenderer, and callers have to check for
// that.
SceneObject& Place(SceneObject& parent, const LevelBlock& block, int layer) {
  SceneObject& object = parent.AddChild(block.name);
  object.tag = block.tag;
  object.layer = layer;
  object.SetLocalPose(block.at, Euler(block.turn));
  object.SetLocalScale(block.size);
  object.Add<BoxCollider>().castsOnly = block.castsOnly;
  if (!block.visible) return object;
  auto& renderer = object.Add<MeshRenderer>();
  renderer.mesh = Mesh::UnitBox();
  renderer.SetMaterial(Resources::Load<Material>(block.material));
  return object;
}

// Places everything in the scene, and collects the blocks from which the navigation mesh is baked.
class Builder {
 public:
  Builder(SceneObject& scene, const std::string& origin, PlacedLevel& placed)
      : scene_(scene), origin_(origin), placed_(placed) {}

  void PlaceBlocks() {
    SceneObject& parent = scene_.AddChild("Blocks");
    for (const LevelBlock& block : placed_.plan.blocks) {
      const int layer = Physics::Layer(block.layer);
      if (layer < 0) {
        LogLeftOut(placed_.plan, origin_, block, "there is no layer " + block.layer);
        continue;
      }
      SceneObject& object = Place(parent, block, layer);
      // Invisible blocks aren't in this list, so neither the border nor the roofs take them into
      // account. They can still become ground below.
      if (auto* renderer = object.Get<MeshRenderer>()) placed_.blocks.push_back(renderer);
      NoteDetail(block.detail, object);
      if (!block.castsOnly)
        ground_.push_back(
            {parent.ToWorld(block.at), block.size, parent.Rotation() * Euler(block.turn), block.area});
    }
  }

  // A double jump can clear any wall, so invisible walls around all solid blocks stop players. They don't
  // stop shots.
  void PlaceBorder() {
    // Starts inside out, so that the first block sets both corners. If there is no visible solid
    // block, `low` stays above `high` and no border is built.
    Vec3 low{kInfinity}, high{-kInfinity};
    for (const MeshRenderer* block : placed_.blocks) {
      if (block->Get<BoxCollider>()->castsOnly) continue;
      low = glm::min(low, block->WorldBounds().Min());
      high = glm::max(high, block->WorldBounds().Max());
    }
    if (low.x > high.x) return;
    constexpr float kAbove = 20;  // metres; higher than any player can jump
    const Vec3 reach = (high - low) * 0.5f;
    // The walls are four equal cubes whose inner faces touch the edges of the level. If the blocks
    // span 40 by 6 by 30 m, `reach` is (20, 3, 15) and `size` is 2 * (20 + 20) = 80. The cube on
    // the right is centred 20 + 40 = 60 m from the middle, so it begins at 20 m. It rises 37 m
    // above the highest block, and overlaps its neighbours at the corners.
    const float size = 2 * (std::max({reach.x, reach.y, reach.z}) + kAbove);
    for (const Vec3 side : {kForward, -kForward, kRight, -kRight}) {
      SceneObject& object = scene_.AddChild("Border");
      object.layer = Physics::Layer("NoChasePoints");
      object.SetPosition(low + reach + side * (glm::dot(glm::abs(side), reach) + size / 2));
      object.Add<BoxCollider>().size = Vec3(size);
    }
  }

  void PlaceObjects() {
    for (const LevelObject& entry : placed_.plan.objects) {
      const auto found = Resources::Load<Template>(entry.templatePath);
      if (!found) {
        LogLeftOut(placed_.plan, origin_, entry, "there is no template " + entry.templatePath);
        continue;
      }
      SceneObject& object =
          Instantiate(*found, scene_.ToWorld(entry.at), scene_.Rotation() * Heading(entry.yaw), &scene_);
      if (!entry.name.empty()) object.name = entry.name;
      NoteDetail(entry.detail, object);
      // Has to happen before BakeMesh(), or paths would lead through the props.
      for (const BoxCollider* box : object.GetAllBelow<BoxCollider>(true)) AddObstacle(*box);
      for (MeshRenderer* renderer : object.GetAllBelow<MeshRenderer>(true)) placed_.props.push_back(renderer);
    }
  }

  void PlaceLamps() {
    SceneObject& parent = scene_.AddChild("Lamps");
    // ReadLevel() has already turned each row into single entries, so `repeat` is ignored here.
    for (const LevelLamp& entry : placed_.plan.lamps) {
      SceneObject& object = parent.AddChild("Lamp");
      object.SetLocalPosition(entry.at);
      auto& lamp = object.Add<Light>();
      lamp.color = entry.colour;
      lamp.intensity = entry.intensity;
      lamp.range = entry.range;
    }
  }

  void BakeMesh() {
    std::vector<NavJump> jumps;
    for (const LevelLink& link : placed_.plan.links)
      jumps.push_back({scene_.ToWorld(link.from), scene_.ToWorld(link.to), link.bothWays});
    // Bake() returns the indices of the jumps it couldn't use. They are also valid for `links`,
    // because the loop above adds exactly one jump per link, in the same order.
    for (const std::size_t jump : scene_.Add<NavMesh>().Bake(ground_, jumps))
      LogLeftOut(placed_.plan, origin_, placed_.plan.links[jump], "an end lies off the navigation mesh");
  }

 private:
  void NoteDetail(LevelDetail detail, SceneObject& object) {
    // Always is 0 and has no list. Low, Normal and Medium, 1 to 3, go to the lists 0 to 2. Without
    // this return, the index below would wrap around.
    if (detail == LevelDetail::Always) return;
    placed_.details[static_cast<std::size_t>(detail) - 1].push_back(&object);
  }

  // Navigation leads around this collider, unless it can move or blocks nobody.
  void AddObstacle(const BoxCollider& box) {
    if (box.trigger || box.castsOnly || box.Body()) return;
    const SceneObject& object = box.Owner();
    // Area -1: the box is an obstacle, and nobody walks on top of it either.
    ground_.push_back({object.ToWorld(box.centre), box.size, object.Rotation(), -1});
  }

  SceneObject& scene_;
  const std::string& origin_;
  PlacedLevel& placed_;
  // Boxes in world space, from PlaceBlocks() and AddObstacle(), for BakeMesh().
  std::vector<NavBlock> ground_;
};

// Blocks count as roofs, which keep out the rain. So do props that are at least as wide as an awning.
void NoteRoofs(const PlacedLevel& placed) {
  constexpr float kAwning = 0.7f;  // metres from its middle to its edge
  Roofs& roofs = Air::Current().roofs;
  const auto add = [&](const Bounds& bounds) { roofs.Add(bounds.Min(), bounds.Max()); };
  for (const MeshRenderer* block : placed.blocks) add(block->WorldBounds());
  for (const MeshRenderer* prop : placed.props) {
    const Bounds bounds = prop->WorldBounds();
    // `reach` is half the size, and the narrower side decides. A prop of 3 by 1.5 m has 0.75 and
    // counts as a roof; one of 3 by 1 m has 0.5 and doesn't.
    if (std::min(bounds.reach.x, bounds.reach.z) > kAwning) add(bounds);
  }
}

// Spawns of the same team have objects of the same name, so use the returned pointer to tell them
// apart.
PlacedSpawn PlaceSpawn(SceneObject& parent, const LevelSpawn& spawn) {
  SceneObject& object = parent.AddChild("Spawn" + spawn.team);
  object.SetLocalPose(spawn.at, Heading(spawn.yaw));
  return {spawn.team, &object};
}

PlacedPath PlacePath(SceneObject& parent, const std::string& name, const std::vector<Vec3>& points) {
  SceneObject& object = parent.AddChild(name);
  for (std::size_t i = 0; i < points.size(); ++i)
    object.AddChild("Point" + std::to_string(i)).SetLocalPosition(points[i]);
  return {name, &object};
}

}

SceneObject* PlacedLevel::Path(std::string_view name) const {
  const auto found = std::ranges::find(paths, name, &PlacedPath::name);
  return found == paths.end() ? nullptr : found->object;
}

PlacedLevel BuildLevel(SceneObject& scene, const std::string& name) {
  const std::string origin = "levels/" + name;
  // If the file can't be loaded, the empty text isn't valid JSON either. ReadLevel() then logs an
  // error, and an empty level with one fault is built.
  const auto file = Resources::Load<TextResource>(origin);
  return BuildLevel(scene, ReadLevel(file ? file->text : "", origin), origin);
}

// Whether or not `scene` belongs to a scene that is being built, its objects stay inactive until all of them
// are there.
PlacedLevel BuildLevel(SceneObject& scene, Level level, const std::string& origin) {
  const bool wasActive = scene.ActiveSelf();
  scene.SetActive(false);
  PlacedLevel placed;
  // Must come before the steps below: they read the plan from `placed`, and count their errors
  // there.
  placed.plan = std::move(level);
  SetAir(scene, placed.plan.air);
  Builder builder(scene, origin, placed);
  builder.PlaceBlocks();
  builder.PlaceBorder();
  builder.PlaceObjects();
  builder.PlaceLamps();
  AddShadowCasters(scene, placed);
  NoteRoofs(placed);
  builder.BakeMesh();

  SceneObject& spawns = scene.AddChild("Spawns");
  for (const LevelSpawn& spawn : placed.plan.spawns) placed.spawns.push_back(PlaceSpawn(spawns, spawn));
  SceneObject& paths = scene.AddChild("Paths");
  for (const auto& [pathName, points] : placed.plan.paths)
    placed.paths.push_back(PlacePath(paths, pathName, points));
  scene.SetActive(wasActive);
  return placed;
}

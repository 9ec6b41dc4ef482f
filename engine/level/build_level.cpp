#include "engine/level/build_level.h"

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

void Place(SceneObject& parent, const LevelBlock& block, int layer) {
  SceneObject& object = parent.AddChild(block.name);
  object.tag = block.tag;
  object.layer = layer;
  object.SetLocalPose(block.at, Euler(block.turn));
  object.SetLocalScale(block.size);
  object.Add<BoxCollider>().castsOnly = block.castsOnly;
  if (!block.visible) return;
  auto& renderer = object.Add<MeshRenderer>();
  renderer.mesh = Mesh::UnitBox();
  renderer.SetMaterial(Resources::Load<Material>(block.material));
}

std::vector<NavBlock> PlaceBlocks(SceneObject& scene, const Level& level, const std::string& origin) {
  SceneObject& parent = scene.AddChild("Blocks");
  std::vector<NavBlock> ground;
  for (const LevelBlock& block : level.blocks) {
    const int layer = Physics::Layer(block.layer);
    if (layer < 0) {
      LogLeftOut(origin, "blocks", block.number, "there is no layer " + block.layer);
      continue;
    }
    Place(parent, block, layer);
    if (!block.castsOnly)
      ground.push_back(
          {parent.ToWorld(block.at), block.size, parent.Rotation() * Euler(block.turn), block.area});
  }
  return ground;
}

void BakeMesh(SceneObject& scene, const std::vector<NavBlock>& ground, const Level& level,
              const std::string& origin) {
  std::vector<NavJump> jumps;
  for (const LevelLink& link : level.links)
    jumps.push_back({scene.ToWorld(link.from), scene.ToWorld(link.to), link.bothWays});
  for (const std::size_t jump : scene.Add<NavMesh>().Bake(ground, jumps))
    LogLeftOut(origin, "links", level.links[jump].number, "an end lies off the navigation mesh");
}

void PlaceObjects(SceneObject& scene, const Level& level, const std::string& origin) {
  for (const LevelObject& entry : level.objects) {
    const auto found = Resources::Load<Template>(entry.templatePath);
    if (!found) {
      LogLeftOut(origin, "objects", entry.number, "there is no template " + entry.templatePath);
      continue;
    }
    SceneObject& object =
        Instantiate(*found, scene.ToWorld(entry.at), scene.Rotation() * Heading(entry.yaw), &scene);
    if (!entry.name.empty()) object.name = entry.name;
  }
}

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
  const auto found =
      std::find_if(paths.begin(), paths.end(), [&](const PlacedPath& path) { return path.name == name; });
  return found == paths.end() ? nullptr : found->object;
}

PlacedLevel BuildLevel(SceneObject& scene, const std::string& name) {
  const std::string origin = "levels/" + name;
  const auto file = Resources::Load<TextResource>(origin);
  return BuildLevel(scene, ReadLevel(file ? file->text : "", origin), origin);
}

PlacedLevel BuildLevel(SceneObject& scene, const Level& level, const std::string& origin) {
  SetAir(scene, level.air);
  BakeMesh(scene, PlaceBlocks(scene, level, origin), level, origin);
  PlaceObjects(scene, level, origin);

  PlacedLevel placed;
  placed.plan = level;
  SceneObject& spawns = scene.AddChild("Spawns");
  for (const LevelSpawn& spawn : level.spawns) placed.spawns.push_back(PlaceSpawn(spawns, spawn));
  SceneObject& paths = scene.AddChild("Paths");
  for (const auto& [pathName, points] : level.paths)
    placed.paths.push_back(PlacePath(paths, pathName, points));
  return placed;
}

// Fills a scene from a level file: picture, colliders and navigation mesh from the same blocks.
#pragma once

#include "engine/level/level.h"
#include "engine/scene/scene_object.h"

// The places on which the scene's own function puts its components.
struct PlacedSpawn {
  std::string team;
  SceneObject* object = nullptr;
};
struct PlacedPath {
  std::string name;
  SceneObject* object = nullptr;  // its children are the points, in order
};
class MeshRenderer;
struct PlacedLevel {
  Level plan;  // what the file says
  std::vector<PlacedSpawn> spawns;
  std::vector<PlacedPath> paths;
  std::vector<MeshRenderer*> blocks, props;          // what is seen of them
  std::array<std::vector<SceneObject*>, 3> details;  // there from low, normal and medium quality on

  SceneObject* Path(std::string_view name) const;  // or none
};

PlacedLevel BuildLevel(SceneObject& scene, const std::string& name);  // content/levels/<name>.json
PlacedLevel BuildLevel(SceneObject& scene, Level level, const std::string& origin);

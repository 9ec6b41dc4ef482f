// Builds a scene from a level file. What players see, the colliders and the navigation mesh all come from the
// same blocks.
#pragma once

#include "engine/level/level.h"
#include "engine/scene/scene_object.h"

// Spawns and paths are only empty objects. The scene's code adds the components that use them.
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
  Level plan;  // the contents of the file
  std::vector<PlacedSpawn> spawns;
  std::vector<PlacedPath> paths;
  std::vector<MeshRenderer*> blocks, props;          // the visible parts of blocks and props
  std::array<std::vector<SceneObject*>, 3> details;  // shown at low, normal and medium quality or above

  SceneObject* Path(std::string_view name) const;  // or null
};

PlacedLevel BuildLevel(SceneObject& scene, const std::string& name);  // content/levels/<name>.json
PlacedLevel BuildLevel(SceneObject& scene, Level level, const std::string& origin);

// Builds the level "yard" without its props, which are part of the game's content.
#pragma once

#include "engine/level/build_level.h"
#include "engine/scene/template.h"

inline PlacedLevel BuildYard(SceneObject& scene) {
  const auto file = Resources::Load<TextResource>("levels/yard");
  for (const LevelObject& prop : ReadLevel(file->text, "levels/yard").objects)
    Template::Register(prop.templatePath, [](SceneObject&) {});
  return BuildLevel(scene, "yard");
}

// Texts in the world.
#pragma once

#include "engine/picture/listed.h"
#include "engine/picture/material.h"
#include "engine/scene/scene_object.h"

// Loaded as a resource from .ttf and .otf files. The window reads their contents.
class Font : public Resource {
 public:
  std::shared_ptr<Material> material;  // belongs to this font and has the same name
};

// Uses the material of the MeshRenderer on the same object.
class TextMesh : public Listed<TextMesh> {
 public:
  enum class Alignment { Left, Center, Right };

  std::string text;
  std::shared_ptr<Font> font;  // null: the standard font
  Alignment alignment = Alignment::Left;
  float size = 0.1f;  // metres from one line to the next
  Color color;
};

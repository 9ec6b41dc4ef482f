// Texts that stand in the world.
#pragma once

#include "engine/picture/listed.h"
#include "engine/picture/material.h"
#include "engine/scene/scene_object.h"

// Resources of this kind are .ttf and .otf files, which the window reads.
class Font : public Resource {
 public:
  std::shared_ptr<Material> material;  // its own; named like the font
};

// A MeshRenderer on the same object holds its material.
class TextMesh : public Listed<TextMesh> {
 public:
  enum class Alignment { Left, Center, Right };

  std::string text;
  std::shared_ptr<Font> font;  // none: the standard font
  Alignment alignment = Alignment::Left;
  float size = 0.1f;  // metres from line to line
  Color color;
};

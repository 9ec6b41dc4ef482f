// A picture, or an area with a plain colour.
#pragma once

#include "engine/ui/widget.h"

class Material;
class Sprite;

class Image : public Widget {
 public:
  enum class Fill { FromLeft, FromBottom, Around };

  std::shared_ptr<Sprite> sprite;  // null: a plain colour, or only a faint frame if the tint is white
  Color tint;
  float fill = 1;  // the share that is visible; clamped to 0..1
  Fill fillFrom = Fill::FromLeft;
  std::shared_ptr<Material> material;
};

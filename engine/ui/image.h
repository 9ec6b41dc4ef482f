// A picture or a plain area of colour.
#pragma once

#include "engine/ui/widget.h"

class Material;
class Sprite;

class Image : public Widget {
 public:
  enum class Fill { FromLeft, FromBottom, Around };

  std::shared_ptr<Sprite> sprite;  // none: plain colour, or a faint frame while the tint is white, too
  Color tint;
  float fill = 1;  // the share that is shown; beyond 0 to 1 it shows as empty or full
  Fill fillFrom = Fill::FromLeft;
  std::shared_ptr<Material> material;
};

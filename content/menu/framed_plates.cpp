/*
 * Layers an accent plate under the chosen one, which is inset by `frame` on each side so that a
 * border stays visible.
 */
#include "content/menu/framed_plates.h"

#include "content/pieces.h"
#include "game/widgets/toggle_button.h"

void AddFramedPlates(ToggleButton& toggle, Color usual, Color chosen, float frame) {
  Pieces::Ground(*toggle.isOffState, "Plate", Place(), usual);
  Pieces::Ground(*toggle.isOnState, "Frame", Place(), Look::kAccent);
  Pieces::Ground(*toggle.isOnState, "Plate", Place::Fill({frame, frame, frame, frame}), chosen);
}

/*
 * Builds one tile on a given plate and hands its texts and warning sign to the tile component,
 * leaving both texts empty.
 */
#include "content/supply_tile.h"

using namespace Pieces;

EquipmentLoadoutConsumableTile& FillSupplyTile(SceneObject& plate, ConsumableItemType type, float picture) {
  const bool isMedkit = type == ConsumableItemType::MedKit;
  Picture(plate, "Picture", {Anchor::TopLeft, {12, -4}, {picture, picture}},
          isMedkit ? "Images_Items/image_medikit" : "Images_Items/image_grenade");
  auto& tile = plate.Add<EquipmentLoadoutConsumableTile>();
  tile.type = type;
  // Centers the 60-unit amount on the picture. With a picture of 100, middle is 20, so the text
  // starts at -24 and both have their middle at -54.
  const float middle = (picture - 60) / 2, left = 12 + picture + 12, right = 16;
  const Place beside{{0, 1}, {1, 1}, {1, 1}, {-right, -4 - middle}, {-left - right, 60}};
  tile.amountText = &Caption(plate, "Amount", beside, "", 44, Anchor::Right);
  tile.slotsTextFormat = "supplies_per_life";
  tile.slotsText =
      &Caption(plate, "Places", {{0, 0}, {1, 0}, {0.5f, 0}, {0, 4}, {-32, 38}}, "", kSmallest, Anchor::Right);
  tile.slotsText->color = Look::kFaintText;
  // The pivot is the circle's middle, so it sticks out 14 units beyond the plate's corner.
  const Place corner{{0, 1}, {0, 1}, {0.5f, 0.5f}, {8, -8}, {44, 44}};
  tile.warning = &Picture(plate, "Warning", corner, "Sprites/circle", Look::kBad).Owner();
  Caption(*tile.warning, "Sign", Place(), "!", 34).shadow = Color::Clear;
  return tile;
}

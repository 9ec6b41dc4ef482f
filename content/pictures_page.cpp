/*
 * Lays out the drawn pictures in a grid, row by row from the top left.
 */
#include "content/pictures_page.h"

#include "content/pieces.h"
#include "engine/storage/picture.h"

using namespace Pieces;

namespace {

// The last column ends at 10 + 18 * 100 + 92 = 1902, within the screen's 1920 units.
constexpr int kColumns = 19;
// units; as small as the pictures are in the game's lists.
constexpr float kCell = 100, kSide = 92, kCellMargin = 10;

}

void BuildPicturesPage() {
  SceneObject& page = NewScreen("Pictures");
  Panel(page, "Ground", Place(), Look::kCard);
  const Json pictures = DrawnPictures();
  int number = 0;
  for (const auto& [path, look] : pictures.items()) {
    // Number 20 lands in column 1 of row 1, at (110, -110).
    const Vec2 at = Vec2(number % kColumns, -(number / kColumns)) * kCell + Vec2(kCellMargin, -kCellMargin);
    Panel(page, path, {Anchor::TopLeft, at, {kSide, kSide}}, Color::White).sprite =
        Resources::Load<Sprite>(path);
    ++number;
  }
}

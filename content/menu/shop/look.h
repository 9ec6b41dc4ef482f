// The parts that the store's pages and popups share.
#pragma once

#include "content/menu/menu_look.h"

class BuyController;
class ContentRows;
class LocalizationTextUI;

inline constexpr float kBroadTile = 386;      // of what needs more room than a column
void MakeTile(SceneObject& tile, Vec2 size);  // the plate on the root of a tile's template

// For a tile of one column: a picture, and a name of up to two lines.
std::pair<Ref<Image>, Ref<LocalizationTextUI>> AddPictureAndName(SceneObject& tile);

// Along the lower edge of a tile of any width.
inline Place PricePlace() {
  return {{0, 0}, {1, 0}, {0.5f, 0}, {0, 20}, {-40, MenuLook::kFinger}};
}
// The one buy button of the game, with all its looks; BuyController::Offer says what it sells.
BuyController& AddBuyButton(SceneObject& tile, const Place& place = PricePlace());

// Rows of tiles below the tabs. They begin this far from the left, scroll sideways together and run out to
// the screen's edge, so that one sees that they go on. A single one is as high as two.
ContentRows& AddContentRows(SceneObject& page, int count, float left = MenuLook::kEdge);

// Below everything that shows prices in real money: none is taken.
void SayNoMoney(SceneObject& page, float height = MenuLook::kEdge);

void BuildCurrencyItem(SceneObject& tile);  // the template of a CurrencyItem

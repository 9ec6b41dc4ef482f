// Parts that the store's pages and popups share.
#pragma once

#include "content/menu/menu_look.h"

class BuyController;
class ContentRows;
class LocalizationTextUI;

inline constexpr float kBroadTile = 386;      // width of tiles that need more room than a column
void MakeTile(SceneObject& tile, Vec2 size);  // adds the background to the root of a tile's template

// Adds a picture, and a name of up to two lines, to a tile as wide as a column.
std::pair<Ref<Image>, Ref<LocalizationTextUI>> AddPictureAndName(SceneObject& tile);

// The place of the price or buy button: the bottom edge of a tile of any width.
inline Place PricePlace() {
  return {{0, 0}, {1, 0}, {0.5f, 0}, {0, 20}, {-40, MenuLook::kFinger}};
}
// Adds the buy button that the whole game uses, in all its states. BuyController::Offer sets what it sells.
BuyController& AddBuyButton(SceneObject& tile, const Place& place = PricePlace());

// Adds rows of tiles below the tabs. They begin at `left` and scroll sideways together. They continue to the
// screen's edge, so that players see that there is more. A single row is as high as two.
ContentRows& AddContentRows(SceneObject& page, int count, float left = MenuLook::kEdge);

// A note for pages that show prices in real money: no money is actually charged.
void SayNoMoney(SceneObject& page, float height = MenuLook::kEdge);

void BuildCurrencyItem(SceneObject& tile);  // builds the template of a CurrencyItem

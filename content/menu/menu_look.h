// Sizes and colours of all menu pages, and parts that only menus have. Parts shared with matches are in
// content/pieces.h.
//
// A page fills the screen below the bar. Its left part is anchored to the left edge and its right part to the
// right edge, so that the middle grows on wide screens.
#pragma once

#include "content/pieces.h"
#include "game/framework/core/popup_manager.h"
#include "game/widgets/navigation.h"
#include "game/widgets/value_views.h"

class Slider;
class Texture;

namespace MenuLook {

using namespace Pieces;

// In units of a screen of 1920 x 1080:
inline constexpr float kEdge = 48;                // margin at the left, right and bottom
inline constexpr float kBar = 120;                // height of the bar at the top
inline constexpr float kTop = kBar + Look::kGap;  // top of the pages
inline constexpr float kBelowTabs = kTop + kFinger + Look::kGap;
inline constexpr float kColumn = 284;  // width of a tile: six fit side by side
inline constexpr float kTile = 365;    // height of a tile: two rows fit below tabs
constexpr float Columns(int count) {
  return static_cast<float>(count) * (kColumn + Look::kGap) - Look::kGap;
}
// The left or right part of a page, with this width.
Place LeftArea(float width, float top = kTop);
Place RightArea(float width, float top = kTop);
// The place of one of `count` equal cells, which share the parent's width.
Place Cell(int number, int count, float gap, float height);

// The colour of plates. It lets the scene behind them shine through.
inline constexpr Color kPlate{Look::kPanel.r, Look::kPanel.g, Look::kPanel.b, 0.92f};
inline constexpr Color kSilver{0.72f, 0.81f, 0.9f, 1};  // colour of Credits
inline constexpr Color kDark = Look::kInset;            // for texts on gold, silver and green

// A slightly transparent panel, for use in front of the scene or of pictures.
Image& Plate(SceneObject& parent, const std::string& name, const Place& place, Color color = kPlate);
// The symbol of a currency: gold for Golds, else silver.
Image& Coin(SceneObject& parent, const std::string& name, const Place& place, CurrencyType type);
RarityView& RarityLine(SceneObject& tile, int rarity = 0);  // at the tile's bottom edge

// Buttons. A bare one has no background: it is placed over what it belongs to.
Button& BareButton(SceneObject& parent, const std::string& name, const Place& place);
Button& IconButton(SceneObject& parent, const std::string& name, const Place& place, const std::string& icon);
Button& RowButton(SceneObject& parent, const std::string& name, const Place& place, const std::string& icon,
                  const std::string& key);  // an icon, followed by text
Button& PriceButton(SceneObject& parent, const std::string& name, const Place& place, CurrencyType type,
                    const std::string& price);
Text& PriceOf(const Button& button);
// Adds centred text. Unless `icon` is empty, the icon is in front of it.
Text& Words(SceneObject& parent, const std::string& icon, const std::string& text, Color color = kDark);

// Adds a row of tabs, one for each text key. The first one is selected.
std::vector<Ref<Toggle>> Tabs(SceneObject& page, const Place& place, std::initializer_list<const char*> keys);
// The same as a column at the page's left side.
std::vector<Ref<Toggle>> SideTabs(SceneObject& page, std::initializer_list<const char*> keys);
// Adds the panels that the tabs open, in the same order, one for each name. They are hidden until the page
// calls ToggleFirst().
TabsController& Panels(SceneObject& page, const Place& place, const std::vector<Ref<Toggle>>& tabs,
                       std::initializer_list<const char*> names);
// A slider from 0 to 100 along a strip of colours.
Slider& ToneSlider(SceneObject& parent, const std::string& name, const Place& place,
                   std::shared_ptr<Texture> colors);
// Adds a name on the left and its value on the right. Returns the text of the value.
Text& Fact(SceneObject& panel, const std::string& key, float top, const std::string& value = {});

SceneObject& News(SceneObject& parent);  // a red dot in the top right corner, which marks something new

// Adds an arrow at each end of a row that scrolls sideways. Each is shown while there is more in its
// direction.
ScrollArrows& Arrows(ScrollView& row, SceneObject& parent, const Place& left, const Place& right,
                     Color color = Look::kFaintText);

// Shown in place of a list: Empty if there is nothing in it, Busy until the answer arrives.
SceneObject& Empty(SceneObject& parent, const std::string& icon, const std::string& key);
SceneObject& Busy(SceneObject& parent);

// Popups. They are hidden at first. A veil covers everything behind them. `sound` plays when they appear.
SceneObject& AddHidden(SceneObject& popups, const std::string& name, Color veil, const std::string& sound);

// Marks a popup that fills the screen, because nothing else matters at that moment. Its button is at the
// middle of the bottom edge.
class Moment : public Component {};
template <std::derived_from<PopupView> View>
View& AddMoment(SceneObject& popups, const std::string& sound = "reward") {
  SceneObject& popup = AddHidden(popups, TypeName<View>(), Look::kGround.WithAlpha(0.94f), sound);
  popup.Add<Moment>();
  return popup.Add<View>();
}

template <class View>
struct Popup {
  View& view;
  SceneObject& card;
};
SceneObject& AddCard(SceneObject& popup, Vec2 size, const std::string& titleKey);
void AddCross(SceneObject& card, PopupView& popup);
// Adds a popup with a card in the middle, which closes only when the player answers.
template <class View>
Popup<View> AddDemand(SceneObject& popups, Vec2 size, const std::string& titleKey,
                      const std::string& sound = "open") {
  SceneObject& popup = AddHidden(popups, TypeName<View>(), Look::kVeil, sound);
  return {popup.Add<View>(), AddCard(popup, size, titleKey)};
}
// The same, but it can also be closed with a cross.
template <std::derived_from<PopupView> View>
Popup<View> AddPopup(SceneObject& popups, Vec2 size, const std::string& titleKey) {
  const auto popup = AddDemand<View>(popups, size, titleKey);
  AddCross(popup.card, popup.view);
  return popup;
}
// The contents of cards: text below the title, and buttons at the bottom. The button for continuing is
// orange, and is on the right unless it is the only one.
Text& Sentence(SceneObject& card, const std::string& key, float height = 120);
Button& Answer(SceneObject& card, Anchor side, const std::string& name, const std::string& key,
               const std::string& control = {});

}

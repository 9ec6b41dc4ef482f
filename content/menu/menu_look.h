// The measures of all menu pages, and the parts that only menus have. What menus and matches share stands in
// content/pieces.h.
//
// A page fills the screen below the bar: what belongs to its left side is anchored left, what belongs to its
// right side right, and on wide screens the middle grows.
#pragma once

#include "content/pieces.h"
#include "game/framework/core/popup_manager.h"
#include "game/framework/screens/navigation.h"
#include "game/framework/screens/value_views.h"

class Slider;
class Texture;

namespace MenuLook {

using namespace Pieces;

// Units of a screen of 1920 x 1080.
inline constexpr float kEdge = 48;                // free at the left, at the right and below
inline constexpr float kBar = 120;                // the bar at the top
inline constexpr float kTop = kBar + Look::kGap;  // where pages begin
inline constexpr float kBelowTabs = kTop + kFinger + Look::kGap;
inline constexpr float kColumn = 284;  // of a tile: six stand side by side
inline constexpr float kTile = 365;    // its height: two rows stand below tabs
constexpr float Columns(int count) {
  return static_cast<float>(count) * (kColumn + Look::kGap) - Look::kGap;
}
// The left or right part of a page, of this width.
Place LeftArea(float width, float top = kTop);
Place RightArea(float width, float top = kTop);
// One of several beside each other, as wide as the parent allows.
Place Cell(int number, int count, float gap, float height);

inline constexpr Color kPlate{Look::kPanel.r, Look::kPanel.g, Look::kPanel.b, 0.92f};  // over the world
inline constexpr Color kSilver{0.72f, 0.81f, 0.9f, 1};                                 // Credits
inline constexpr Color kDark = Look::kInset;  // texts on gold, silver and green

// Over the world and over pictures.
Image& Plate(SceneObject& parent, const std::string& name, const Place& place, Color color = kPlate);
// Gold for Golds, else silver.
Image& Coin(SceneObject& parent, const std::string& name, const Place& place, CurrencyType type);
RarityView& RarityLine(SceneObject& tile, int rarity = 0);  // along its lower edge

// Buttons. A bare one has no plate of its own: it lies over what it belongs to.
Button& BareButton(SceneObject& parent, const std::string& name, const Place& place);
Button& IconButton(SceneObject& parent, const std::string& name, const Place& place, const std::string& icon);
Button& RowButton(SceneObject& parent, const std::string& name, const Place& place, const std::string& icon,
                  const std::string& key);  // an icon, then words
Button& PriceButton(SceneObject& parent, const std::string& name, const Place& place, CurrencyType type,
                    const std::string& price);
Text& PriceOf(const Button& button);
// Words in the middle, with an icon before them unless it is empty.
Text& Words(SceneObject& parent, const std::string& icon, const std::string& text, Color color = kDark);

// One switch for each key, side by side from the left; the first one is on.
std::vector<Ref<Toggle>> Tabs(SceneObject& page, const Place& place, std::initializer_list<const char*> keys);
// The same below each other, at the left side of a page.
std::vector<Ref<Toggle>> SideTabs(SceneObject& page, std::initializer_list<const char*> keys);
// What the tabs lead to, in their order: one panel of each name, hidden until its page calls ToggleFirst().
TabsController& Panels(SceneObject& page, const Place& place, const std::vector<Ref<Toggle>>& tabs,
                       std::initializer_list<const char*> names);
// From 0 to 100, along a strip of colours.
Slider& ToneSlider(SceneObject& parent, const std::string& name, const Place& place,
                   std::shared_ptr<Texture> colors);
// A name at the left, its value at the right; the value is returned.
Text& Fact(SceneObject& panel, const std::string& key, float top, const std::string& value = {});

SceneObject& News(SceneObject& parent);  // a red dot in the upper right corner

// One at each end of a row that scrolls sideways, shown while it goes on there.
ScrollArrows& Arrows(ScrollView& row, SceneObject& parent, const Place& left, const Place& right,
                     Color color = Look::kFaintText);

// What stands in a list's place while it has nothing to show, and while it waits for an answer.
SceneObject& Empty(SceneObject& parent, const std::string& icon, const std::string& key);
SceneObject& Busy(SceneObject& parent);

// Popups. They are hidden at first, and a veil covers what lies behind them. `sound` tells that they come.
SceneObject& AddHidden(SceneObject& popups, const std::string& name, Color veil, const std::string& sound);

// It fills the screen: nothing else matters at this moment. Its answer stands in the middle of the lower
// edge.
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
// A card in the middle that only an answer closes.
template <class View>
Popup<View> AddDemand(SceneObject& popups, Vec2 size, const std::string& titleKey,
                      const std::string& sound = "open") {
  SceneObject& popup = AddHidden(popups, TypeName<View>(), Look::kVeil, sound);
  return {popup.Add<View>(), AddCard(popup, size, titleKey)};
}
// The same with a cross.
template <std::derived_from<PopupView> View>
Popup<View> AddPopup(SceneObject& popups, Vec2 size, const std::string& titleKey) {
  const auto popup = AddDemand<View>(popups, size, titleKey);
  AddCross(popup.card, popup.view);
  return popup;
}
// What stands on cards: words below the title, and answers at the foot. The one that goes on is orange and
// stands at the right, or alone.
Text& Sentence(SceneObject& card, const std::string& key, float height = 120);
Button& Answer(SceneObject& card, Anchor side, const std::string& name, const std::string& key,
               const std::string& control = {});

}

/*
 * Builds the parts that menu pages and popups are made of, as scene objects placed by anchors, a
 * pivot, an offset and a size. Where the anchors span the parent, the size is added to that span,
 * so negative sizes act as margins. The functions keep no state: they hand back what they add, and
 * the caller connects it. Some parts are found again by object name, such as `Label`, `Title` or
 * `Words/Text`, so these names must stay in step. A popup is built by AddHidden, then AddCard,
 * then AddCross, which shortens the title that AddCard made.
 */
#include "content/menu/menu_look.h"

#include "engine/storage/picture.h"
#include "engine/time/time.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/slider.h"
#include "game/framework/texts/localization_text.h"
#include "game/widgets/item_widgets.h"

namespace {

constexpr float kMargin = 48;       // inside a card
constexpr float kTurnSeconds = 1;   // for one turn of the ring that is shown while waiting
constexpr float kRingWaits = 0.2f;  // seconds before that ring appears, so that it doesn't just flash up

// Hides the image and not its object while waiting, because EachFrame has to go on running to
// count the time. Each time the object is enabled, the wait starts again.
class TurningRing : public Component {
 private:
  void WhenEnabled() override {
    waited_ = 0;
    Get<Image>()->SetEnabled(false);
  }
  void EachFrame() override {
    waited_ += Time::FrameTime();
    if (waited_ >= kRingWaits) Get<Image>()->SetEnabled(true);
    // Scaled by the frame's time, so the speed doesn't depend on the frame rate: a frame of 1/60 s
    // turns the ring by 6 degrees.
    Owner().Turn({0, 0, -360 * Time::FrameTime() / kTurnSeconds});
  }
  float waited_ = 0;
};

}

Place MenuLook::LeftArea(float width, float top) {
  return {{0, 0}, {0, 1}, {0, 1}, {kEdge, -top}, {width, -top - kEdge}};
}
Place MenuLook::RightArea(float width, float top) {
  return {{1, 0}, {1, 1}, {1, 1}, {-kEdge, -top}, {width, -top - kEdge}};
}

// Gaps lie just between cells, so the last one ends at the parent's edge. For 4 cells with a gap
// of 20 in a parent 1000 wide, `part` is 5 and each cell is 250 + 5 - 20 = 235 wide; they start at
// 0, 255, 510 and 765. `count` must not be 0.
Place MenuLook::Cell(int number, int count, float gap, float height) {
  const float share = 1.0f / static_cast<float>(count), part = gap * share;
  const float from = share * static_cast<float>(number);
  return {{from, 1}, {from + share, 1}, {0, 1}, {part * static_cast<float>(number), 0}, {part - gap, height}};
}

Image& MenuLook::Plate(SceneObject& parent, const std::string& name, const Place& place, Color color) {
  return Ground(parent, name, place, color);
}

Image& MenuLook::Coin(SceneObject& parent, const std::string& name, const Place& place, CurrencyType type) {
  return Picture(parent, name, place, "Sprites/coin", type == CurrencyType::Gold ? Look::kGold : kSilver);
}

RarityView& MenuLook::RarityLine(SceneObject& tile, int rarity) {
  RarityView& line = Rarity(tile, "Rarity", {{0, 0}, {1, 0}, {0.5f, 0}, {0, 0}, {0, 8}});
  line.UpdateView(rarity);
  return line;
}

// --- buttons ---

Button& MenuLook::BareButton(SceneObject& parent, const std::string& name, const Place& place) {
  Button& button = Child<Button>(parent, name);
  button.place = place;
  // Without a picture of its own, the button would be drawn in the default style.
  Ground(button.Owner(), "Look", Place(), Color::Clear);
  GiveSound(button);
  return button;
}

Button& MenuLook::IconButton(SceneObject& parent, const std::string& name, const Place& place,
                             const std::string& icon) {
  Button& button = TextButton(parent, name, place, {});
  Picture(button.Owner(), "Icon", {Anchor::Center, {0, 0}, {60, 60}}, "Sprites/" + icon, Look::kText);
  return button;
}

// The text starts at 112: the icon's offset of 28, its width of 60 and a space of 24. Relies on
// PlainButton giving the button a `Label` with a LocalizationTextUI.
Button& MenuLook::RowButton(SceneObject& parent, const std::string& name, const Place& place,
                            const std::string& icon, const std::string& key) {
  Button& button = PlainButton(parent, name, place, key, kPlate);
  Picture(button.Owner(), "Icon", {Anchor::Left, {28, 0}, {60, 60}}, "Sprites/" + icon, Look::kText);
  Text& label = button.Child<Text>("Label");
  label.place = Place::Fill({.left = 112, .right = 68});
  label.alignment = Anchor::Left;
  label.Get<LocalizationTextUI>()->StayLeft();
  return button;
}

Button& MenuLook::PriceButton(SceneObject& parent, const std::string& name, const Place& place,
                              CurrencyType type, const std::string& price) {
  const bool hasCoin = type == CurrencyType::Gold || type == CurrencyType::Credits;
  const Color color = type == CurrencyType::Gold ? Look::kGold : hasCoin ? kSilver : Look::kGood;
  Button& button = TextButton(parent, name, place, {}, color);
  Words(button.Owner(), hasCoin ? "coin" : "", price);
  button.With<Priced>();
  return button;
}

// Follows the object names that Words uses, so it works just for buttons filled by Words, and has
// to change together with that function.
Text& MenuLook::PriceOf(const Button& button) {
  return *button.Owner().FindChild("Words/Text")->Get<Text>();
}

// The row and its text start without a width and take it from their content, while the height
// stays 60. So icon and text are centred as one group.
Text& MenuLook::Words(SceneObject& parent, const std::string& icon, const std::string& text, Color color) {
  SceneObject& inside = parent.AddChild("Words");
  PlaceOf(inside) = {Anchor::Center, {0, 0}, {0, 60}};
  inside.Add<Row>().spacing = 12;
  inside.Add<FitToContent>().height = false;
  if (!icon.empty()) Picture(inside, "Icon", {Anchor::TopLeft, {0, 0}, {56, 60}}, "Sprites/" + icon, color);
  Text& words = Label(inside, "Text", {Anchor::TopLeft, {0, 0}, {0, 60}}, text, 46, Anchor::Center);
  words.With<FitToContent>().height = false;
  words.color = color;
  return words;
}

// --- tabs and facts ---

static std::vector<Ref<Toggle>> AddTabs(ToggleGroup& group, std::initializer_list<const char*> keys) {
  using namespace MenuLook;
  std::vector<Ref<Toggle>> tabs;
  for (const char* key : keys) {
    auto& tab = Child<Toggle>(group.Owner(), key);
    tab.place = {Anchor::TopLeft, {0, 0}, {kColumn, kFinger}};
    tab.SetGroup(&group);
    Localized(tab.Owner(), "Label", Place::Fill({.left = 12, .right = 12}), key, kButtonText).wraps = true;
    GiveSound(tab);
    tabs.emplace_back(&tab);
  }
  // Needs at least one key, as front() of an empty vector is undefined. No panel opens here yet,
  // because Panels adds its listeners later.
  tabs.front()->SetOn(true);
  return tabs;
}

std::vector<Ref<Toggle>> MenuLook::Tabs(SceneObject& page, const Place& place,
                                        std::initializer_list<const char*> keys) {
  auto& group = Child<ToggleGroup>(page, "Tabs");
  group.place = place;
  group.With<Row>().spacing = Look::kGap;
  return AddTabs(group, keys);
}

std::vector<Ref<Toggle>> MenuLook::SideTabs(SceneObject& page, std::initializer_list<const char*> keys) {
  auto& group = Child<ToggleGroup>(page, "Tabs");
  group.place = LeftArea(kColumn);
  group.With<Column>().spacing = 16;
  return AddTabs(group, keys);
}

// Tabs and panels drive each other: a tab that is switched on opens its panel, and a panel that
// has opened switches on its tab, in case the change didn't come from a tab. `tabs` needs at least
// as many entries as `names`.
TabsController& MenuLook::Panels(SceneObject& page, const Place& place, const std::vector<Ref<Toggle>>& tabs,
                                 std::initializer_list<const char*> names) {
  SceneObject& object = page.AddChild("Panels");
  PlaceOf(object) = place;
  auto& panels = object.Add<TabsController>();
  auto tab = tabs.begin();
  for (const char* name : names) {
    SceneObject& panel = object.AddChild(name);
    PlaceOf(panel) = Place();
    panel.SetActive(false);
    (*tab++)->OnChanged.Add([&panels, &panel](bool on) {
      // Without the check of ActiveSelf, the tab switched on by OnTabToggleEnded would ask again
      // for the panel that is already shown.
      if (on && !panel.ActiveSelf()) panels.ToggleTab(panel);
    });
  }
  // The sibling index is also the tab's index, because the panels are added to a new object in the
  // order of `names`; a child put in front of them would shift it. The lambda holds its own copy
  // of `tabs`, as the caller's vector may be gone when it runs.
  panels.OnTabToggleEnded.Add(
      [tabs](const Ref<SceneObject>& shown) { tabs[shown->SiblingIndex()]->SetOn(true); });
  return panels;
}

Slider& MenuLook::ToneSlider(SceneObject& parent, const std::string& name, const Place& place,
                             std::shared_ptr<Texture> colors) {
  auto& slider = ::Child<Slider>(parent, name);
  slider.place = place;
  slider.SetRange(0, 100);
  if (slider.fill) slider.fill->tint = Color::Clear;
  Image& strip =
      Ground(slider.Owner(), "Strip", {{0, 0.5f}, {1, 0.5f}, {0.5f, 0.5f}, {0, 0}, {0, 20}}, Color::White);
  strip.sprite = std::make_shared<Sprite>(std::move(colors));
  strip.Owner().SetSiblingIndex(0);  // behind the slider's handle
  return slider;
}

// `top` counts downwards from the panel's upper edge. The boxes take 32 + 320 on the left and 220
// + 32 on the right, so they stay apart in panels at least 604 wide.
Text& MenuLook::Fact(SceneObject& panel, const std::string& key, float top, const std::string& value) {
  Beside(panel, key, {Anchor::TopLeft, {32, -top}, {320, 44}}, key).color = Look::kFaintText;
  return Caption(panel, key + "Value", {Anchor::TopRight, {-32, -top}, {220, 44}}, value, 38, Anchor::Right);
}

SceneObject& MenuLook::News(SceneObject& parent) {
  Image& dot =
      Picture(parent, "News", {Anchor::TopRight, {-10, -10}, {44, 44}}, "Sprites/circle", Look::kBad);
  Label(dot.Owner(), "Mark", Place(), "!", 34, Anchor::Center);
  return dot.Owner();
}

ScrollArrows& MenuLook::Arrows(ScrollView& row, SceneObject& parent, const Place& left, const Place& right,
                               Color color) {
  auto& arrows = row.With<ScrollArrows>();
  arrows.scrollRect = &row;
  arrows.horizontal = true;
  arrows.arrow1 = &Picture(parent, "arrow_left", left, "Sprites/arrow_left", color).Owner();
  arrows.arrow2 = &Picture(parent, "arrow_right", right, "Sprites/arrow_right", color).Owner();
  return arrows;
}

SceneObject& MenuLook::Empty(SceneObject& parent, const std::string& icon, const std::string& key) {
  SceneObject& empty = parent.AddChild("Empty");
  PlaceOf(empty) = Place();
  Picture(empty, "Icon", {Anchor::Center, {0, 70}, {140, 140}}, "Sprites/" + icon, Look::kFaintText);
  Text& text = Localized(empty, "Text", {Anchor::Center, {0, -70}, {Columns(2), 100}}, key, 34, Anchor::Top);
  text.wraps = true;
  text.color = Look::kFaintText;
  return empty;
}

SceneObject& MenuLook::Busy(SceneObject& parent) {
  Image& ring = Picture(parent, "Busy", {Anchor::Center, {0, 0}, {110, 110}}, "Sprites/ring", Look::kAccent);
  ring.fillFrom = Image::Fill::Around;
  // Leaves 30 percent of the circle open, since a closed ring would look the same while it turns.
  ring.fill = 0.7f;
  ring.With<TurningRing>();
  return ring.Owner();
}

// --- popups ---

SceneObject& MenuLook::AddHidden(SceneObject& popups, const std::string& name, Color veil,
                                 const std::string& sound) {
  SceneObject& popup = popups.AddChild(name);
  PlaceOf(popup) = Place();  // objects without a Place are searched for 3D models in every frame
  popup.SetActive(false);
  if (!sound.empty()) Sounding(popup, sound).playsAtStart = true;
  Panel(popup, "Veil", Place(), veil);
  return popup;
}

SceneObject& MenuLook::AddCard(SceneObject& popup, Vec2 size, const std::string& titleKey) {
  SceneObject& card = Panel(popup, "Card", {Anchor::Center, {0, 0}, size}).Owner();
  const Place title{Anchor::TopLeft, {kMargin, -40}, {size.x - 2 * kMargin, 68}};
  Localized(card, "Title", title, titleKey, Look::kTitle, Anchor::Left);
  return card;
}

void MenuLook::AddCross(SceneObject& card, PopupView& popup) {
  // Moves the title's right end from 48 to 150 before the card's edge: in a card 900 wide, its
  // width falls from 804 to 702. A second call would shorten it again, so call this once per card.
  PlaceOf(*card.FindChild("Title")).size.x += kMargin - 150;  // makes room for the cross
  IconButton(card, "btnClose", {Anchor::TopRight, {-20, -20}, {kFinger, kFinger}}, "close")
      .OnClick.Add(&popup, &PopupView::Close);
}

Text& MenuLook::Sentence(SceneObject& card, const std::string& key, float height) {
  const Place place{{0, 1}, {1, 1}, {0.5f, 1}, {0, -140}, {-2 * kMargin, height}};
  Text& words = Localized(card, key, place, key, 34, Anchor::TopLeft);
  words.wraps = true;
  return words;
}

// BottomLeft and BottomRight take one half of the card each, with kGap between them; any other
// side takes the full width. In a card 900 wide, BottomLeft reaches from 48 to 450 - kGap / 2. The
// accent colour goes to a button that reaches the right side, which includes a single one.
Button& MenuLook::Answer(SceneObject& card, Anchor side, const std::string& name, const std::string& key,
                         const std::string& control) {
  const float from = side == Anchor::BottomRight ? 0.5f : 0, to = side == Anchor::BottomLeft ? 0.5f : 1;
  const Insets free{.left = from > 0 ? Look::kGap / 2 : kMargin, .right = to < 1 ? Look::kGap / 2 : kMargin};
  const Place place{{from, 0}, {to, 0}, {0, 0}, {free.left, kMargin}, {-free.left - free.right, kFinger}};
  return PlainButton(card, name, place, key, to < 1 ? Look::kButton : Look::kAccent, control);
}

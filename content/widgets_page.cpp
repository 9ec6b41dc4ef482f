/*
 * Builds a page of sample widgets in six cards. Each Add function receives its own Card, which
 * creates the panel and then hands out places from top to bottom, so the order of the calls is the
 * order on the screen. The Card only lives while it is being filled; the panel that it refers to
 * stays in the scene.
 */
#include "content/widgets_page.h"

#include "content/pieces.h"
#include "engine/base/text.h"

using namespace Pieces;

namespace {

constexpr float kMargin = 32, kLine = 80;  // units

// A panel with a heading. Lines are added from top to bottom.
class Card {
 public:
  // The page's y axis points up, hence the minus. The heading takes the first line, so whatever is
  // added next starts below it.
  Card(SceneObject& page, const std::string& heading, const Rect& area)  // area.y is measured from the top
      : width_(area.width - 2 * kMargin),
        panel_(Panel(page, heading, {Anchor::TopLeft, {area.x, -area.y}, area.Size()}).Owner()) {
    Label(panel_, "Heading", Next(44), heading, Look::kHeading);
  }

  Place Next(float height) { return Cell(0, 1, height); }
  // Returns the place of one of several columns in the current line. The last column ends the line.
  Place Cell(int column, int columns, float height) {
    // Adding one gap to the width lets every column, even the last, count as column plus gap. If
    // the gap were 10, two columns in a width of 526 would be 268 apart and 258 wide, and the
    // second would end at 32 + 268 + 258 = 558, exactly at the margin of a 590-unit card.
    const float width = (width_ + Look::kGap) / static_cast<float>(columns);
    const float left = kMargin + width * static_cast<float>(column), top = top_;
    // Columns must be requested from left to right. The height given for the last one decides
    // where the next line starts.
    if (column + 1 == columns) top_ += height + Look::kGap;
    return {Anchor::TopLeft, {left, -top}, {width - Look::kGap, height}};
  }
  SceneObject& Object() { return panel_; }

 private:
  float width_, top_ = kMargin;
  SceneObject& panel_;
};

void AddButtons(Card card) {
  SceneObject& parent = card.Object();
  TextButton(parent, "btnAccent", card.Next(kLine), "Into battle", Look::kAccent);
  TextButton(parent, "btnPlain", card.Cell(0, 2, kLine), "Equipment");
  TextButton(parent, "btnDisabled", card.Cell(1, 2, kLine), "Locked").interactable = false;
  TextButton(parent, "btnGood", card.Cell(0, 2, kLine), "Accept", Look::kGood);
  TextButton(parent, "btnBad", card.Cell(1, 2, kLine), "Decline", Look::kBad);
  TextButton(parent, "btnLong", card.Next(kLine),
             "A label that is far too long for the place that it was given");
  // Created without TextButton, which gives the others their look, so that the plain widget can be
  // compared with them.
  Button& bare = Child<Button>(parent, "btnBare");
  bare.place = card.Next(kLine);
  Label(bare.Owner(), "Label", Place(), "Without any look of its own", Look::kBody, Anchor::Center);
}

void AddSwitches(Card card) {
  SceneObject& parent = card.Object();
  auto& group = parent.Add<ToggleGroup>();
  const char* names[] = {"Team", "Squad", "Friends"};
  for (int i = 0; i < 3; ++i) {
    auto& tab = Child<Toggle>(parent, names[i]);
    tab.place = card.Cell(i, 3, 60);
    tab.SetGroup(&group);
    // Only the first tab starts switched on.
    tab.SetOn(i == 0);
    Label(tab.Owner(), "Label", Place(), names[i], Look::kBody, Anchor::Center);
  }
  // These two belong to no group. One is on and the other off, so that both looks can be seen.
  for (const bool on : {true, false}) {
    auto& toggle = Child<Toggle>(parent, on ? "Music" : "Subtitles");
    toggle.place = card.Next(60);
    toggle.SetOn(on);
    Label(toggle.Owner(), "Label", Place(), toggle.Owner().name);
  }
  auto& slider = Child<Slider>(parent, "Slider");
  slider.place = card.Next(48);
  slider.SetValue(0.6f);
  auto& progress = Child<ScrollBar>(parent, "Progress");
  progress.place = card.Next(30);
  progress.SetSize(0.35f);
}

// The card is passed by reference because its position must advance for the caller. With a copy,
// all fields would land on the same line.
InputField& AddField(Card& card, const std::string& name, const std::string& text) {
  auto& field = Child<InputField>(card.Object(), name);
  field.place = card.Next(kLine);
  field.placeholder->text = name;
  field.text = text;
  // The typed text and the placeholder get the same place and size, so that the text doesn't jump
  // when one replaces the other.
  for (const auto& part : {field.shownText, field.placeholder}) {
    part->place = Place::Fill({.left = 20, .right = 20});
    part->size = Look::kBody;
  }
  return field;
}

void AddFields(Card card) {
  AddField(card, "Your name", "");
  // Three states are shown: empty with its placeholder, focused, and disabled with a text that is
  // too long.
  AddField(card, "Squad name", "Night Rooks").SetFocused(true);
  AddField(card, "Invitation", "What doesn't fit into a field is moved to the left").interactable = false;
}

void AddTexts(Card card) {
  SceneObject& parent = card.Object();
  Label(parent, "Marks", card.Next(40),
        "<b>Bold</b>, <i>slanted</i>, <color=orange>coloured</color>, <size=40>large</size>, "
        "<size=20>small</size>");
  Label(parent, "Cyrillic", card.Next(40), "Победа! Ваш отряд занял первое место");
  // Arabic is read from right to left, so it is aligned to the right.
  Label(parent, "Arabic", card.Next(40), "مرحبا بكم في المعركة", Look::kBody, Anchor::Right);
  Text& wrapped =
      Label(parent, "Wrapped", card.Next(130),
            "A text of several lines breaks where the widget ends. What doesn't fit even then becomes "
            "smaller, so that every word can be read in every language.",
            Look::kSmall, Anchor::TopLeft);
  wrapped.wraps = true;
  wrapped.color = Look::kFaintText;
}

void AddImages(Card card) {
  SceneObject& parent = card.Object();
  const Color colors[] = {Look::kAccent, Look::kGold, Look::kGood, Look::kButton};
  for (int i = 0; i < 4; ++i) {
    Image& image = Panel(parent, "Image" + ToText(i), card.Cell(i, 4, 146), colors[i]);
    // The second image is filled to 0.7 around its middle, the third to 0.4 from the bottom. The
    // others are full, so their direction makes no difference.
    image.fill = i == 1 ? 0.7f : i == 2 ? 0.4f : 1;
    image.fillFrom = i == 1 ? Image::Fill::Around : Image::Fill::FromBottom;
  }
}

void AddList(Card card) {
  auto& view = Child<ScrollView>(card.Object(), "List");
  view.place = card.Next(320);
  view.MakeColumn(10);
  // Twelve rows of 64 units need at least 768, far more than the view's 320, so there is something
  // to scroll.
  for (int i = 1; i <= 12; ++i) {
    // The row's width is the card's 612 minus two margins of 32. It has to be changed together
    // with the card.
    Image& row = Panel(*view.content, "Row" + ToText(i), {Anchor::TopLeft, {0, 0}, {548, 64}}, Look::kCard);
    Label(row.Owner(), "Rank", {Anchor::Left, {20, 0}, {60, 40}}, ToText(i)).color = Look::kGold;
    Label(row.Owner(), "Name", {Anchor::Left, {90, 0}, {250, 40}}, "Player " + ToText(1000 + 37 * i));
    Label(row.Owner(), "Points", {Anchor::Right, {-20, 0}, {130, 40}}, ToText(5000 - 211 * i), Look::kBody,
          Anchor::Right);
  }
}

}

void BuildWidgetsPage() {
  SceneObject& page = NewScreen("Widgets");
  Panel(page, "Ground", Place(), Look::kGround);
  Label(page, "Title", {Anchor::TopLeft, {40, -24}, {800, 72}}, "Widgets", Look::kTitle);
  Label(page, "Version", {Anchor::TopRight, {-40, -24}, {600, 72}}, "every one of them, in its default look",
        Look::kSmall, Anchor::Right)
      .color = Look::kFaintText;
  // The cards form three columns with gaps of 24: 40 + 590 + 24 = 654, and 654 + 590 + 24 = 1268.
  // Each column ends at 1040. Card doesn't check whether its lines fit into the area, so a new
  // line may need a larger height here.
  AddButtons({page, "Buttons", {40, 110, 590, 628}});
  AddImages({page, "Pictures", {40, 762, 590, 278}});
  AddSwitches({page, "Switches and sliders", {654, 110, 590, 486}});
  AddFields({page, "Fields", {654, 620, 590, 420}});
  AddTexts({page, "Texts", {1268, 110, 612, 454}});
  AddList({page, "List", {1268, 588, 612, 452}});
}

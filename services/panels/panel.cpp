/*
 * Builds panels from scene objects on one shared canvas and carries the player's choice back to
 * the caller. Show lays out the texts, the optional input field and the buttons, then connects
 * each button to Choose with its index in the content. Choose only records the first choice,
 * whether it comes from a click, from code or from the countdown. EachFrame acts on it later: it
 * reads the input, destroys the panel and calls the answer, so the answer never runs inside Show
 * or Choose.
 */
#include "services/panels/panel.h"

#include "engine/base/text.h"
#include "engine/picture/screen.h"
#include "engine/scene/find.h"
#include "engine/time/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/look.h"
#include "engine/ui/visual_order.h"

namespace {

constexpr int kAboveEverything = 30000;
constexpr Vec2 kScreen{1920, 1080};
constexpr float kWidth = 900, kMargin = 48, kInner = kWidth - 2 * kMargin;
constexpr float kButtonText = 36, kRowHeight = 110, kFieldMargin = 28;
constexpr int kMostInRow = 2;  // more buttons form a list

std::function<std::string(const std::string&)> translate;

SceneObject& PanelCanvas() {
  static Ref<SceneObject> object;
  if (!object) {
    object = &Create("Panels");
    KeepAcrossScenes(*object);
    auto& canvas = object->Add<Canvas>();
    canvas.order = kAboveEverything;
    canvas.SetReference(kScreen, 0.5f);
  }
  return *object;
}

Text& AddText(SceneObject& column, const std::string& name, const std::string& words, float size) {
  auto& text = column.AddChild(name).Add<Text>();
  text.text = words;
  text.size = size;
  text.alignment = BeginsAtRight(words) ? Anchor::TopRight : Anchor::TopLeft;
  text.rich = false;
  text.wraps = true;
  text.place = {Anchor::TopLeft, {}, {kInner, size}};
  // The width stays at kInner and the text wraps, so only the height follows the content.
  text.With<FitToContent>().width = false;
  return text;
}

Button& AddButton(SceneObject& parent, const std::string& words, float width) {
  auto& button = parent.AddChild(words).Add<Button>();
  button.place = {Anchor::TopLeft, {}, {width, kRowHeight}};
  button.With<Image>().tint = Look::kButton;
  auto& label = button.Child<Text>("Label");
  label.text = words;
  label.size = kButtonText;
  return button;
}

std::vector<Ref<Button>> AddList(SceneObject& column, const std::vector<std::string>& words) {
  std::vector<Ref<Button>> buttons;
  for (const std::string& each : words) buttons.emplace_back(&AddButton(column, each, kInner));
  return buttons;
}

// The first button, by which the player agrees, is on the right.
std::vector<Ref<Button>> AddRow(SceneObject& column, const std::vector<std::string>& words) {
  SceneObject& row = column.AddChild("Buttons");
  PlaceOf(row) = {Anchor::TopLeft, {}, {kInner, kRowHeight}};
  row.Add<Row>().spacing = Look::kGap;
  // The buttons and the gaps between them fill kInner exactly. With a gap of 24, for example, two
  // buttons get (804 + 24) / 2 - 24 = 390 each, and 390 + 24 + 390 = 804.
  const float width = (kInner + Look::kGap) / static_cast<float>(words.size()) - Look::kGap;
  std::vector<Ref<Button>> buttons;
  for (const std::string& each : words) {
    buttons.emplace_back(&AddButton(row, each, width));
    // Moving each new button to the front reverses the order on screen but not in the vector. For
    // "Yes" and "No" the player sees No, Yes, while index 0 still means Yes.
    buttons.back()->Owner().SetSiblingIndex(0);
  }
  return buttons;
}

InputField& AddInput(SceneObject& column, const std::string& words) {
  auto& input = column.AddChild("Input").Add<InputField>();
  input.place = {Anchor::TopLeft, {}, {kInner, kRowHeight}};
  input.shownText->place = Place::Fill({.left = kFieldMargin, .right = kFieldMargin});
  input.shownText->size = Look::kBody;
  input.text = words;
  return input;
}

}

Panel& Panel::Show(PanelContent content, Answer answer) {
  SceneObject& veil = PanelCanvas().AddChild("Panel " + content.title);
  veil.Add<Image>().tint = Look::kVeil;
  SceneObject& column = veil.AddChild("Paper");
  PlaceOf(column) = {Anchor::Center, {}, {kWidth, 0}};
  column.Add<Image>().tint = Look::kPanel;
  auto& layout = column.Add<Column>();
  layout.spacing = Look::kGap;
  layout.insets = {.left = kMargin, .right = kMargin, .top = kMargin, .bottom = kMargin};
  column.Add<FitToContent>().width = false;

  auto& panel = veil.Add<Panel>();
  panel.title = &AddText(column, "Title", content.title, Look::kTitle);
  // An empty title or text is only hidden, so both references are set in every panel, while input
  // and countdown stay null if not requested.
  panel.title->Owner().SetActive(!content.title.empty());
  panel.text = &AddText(column, "Text", content.text, Look::kBody);
  panel.text->Owner().SetActive(!content.text.empty());
  if (content.input) panel.input = &AddInput(column, *content.input);
  if (content.countdown) {
    panel.countdown = &AddText(column, "Countdown", {}, Look::kTitle);
    panel.countdown->alignment = Anchor::Top;
    panel.endsAt_ = Time::RealNow() + *content.countdown;
  }
  const bool isRow = std::ssize(content.buttons) <= kMostInRow;
  panel.buttons = (isRow ? AddRow : AddList)(column, content.buttons);
  // Only a row without a countdown highlights the button that agrees. front() relies on there
  // being at least one button.
  if (isRow && !content.countdown) panel.buttons.front()->Get<Image>()->tint = Look::kAccent;
  if (content.costs) {  // declining also needs a deliberate press
    for (const auto& button : panel.buttons) button->With<Deliberate>();
  }
  for (int i = 0; i < std::ssize(panel.buttons); ++i)
    panel.buttons[i]->OnClick.Add(&panel, &Panel::Choose, i);
  // Moved last, because the lines above still read the content.
  panel.content_ = std::move(content);
  panel.answer_ = std::move(answer);
  return panel;
}

Panel* Panel::Top() {
  const auto panels = PanelCanvas().GetAllBelow<Panel>();
  // Searches from the back, where the newest panels are. EachFrame empties answer_ before calling
  // it, so a panel that has been answered is skipped even while its object still exists.
  const auto open =
      std::find_if(panels.rbegin(), panels.rend(), [](const Panel* one) { return one->answer_; });
  return open == panels.rend() ? nullptr : *open;
}

void Panel::SetTranslator(std::function<std::string(const std::string&)> translator) {
  translate = std::move(translator);
}
std::string Panel::Say(const std::string& english) {
  return translate ? translate(english) : english;
}

void Panel::Choose(int button) {
  // Later choices are ignored: if a click was recorded before the countdown ends, the click counts
  // and not kRanOut.
  if (!chosen_) chosen_ = button;
}

void Panel::WhenDisabled() {
  Deliberate::WhenUncovered();
}

void Panel::EachFrame() {
  if (countdown) {
    // Rounded up, so 2.1 seconds left are shown as 3, and 0 appears only when the time is over.
    // Without max(), a late frame could show a negative number.
    countdown->text = ToText(static_cast<int>(std::ceil(std::max(0.0, endsAt_ - Time::RealNow()))));
    if (Time::RealReached(endsAt_)) Choose(kRanOut);
  }
  if (!chosen_ || !answer_) return;
  // Copied now, because the input field belongs to the object that is destroyed next.
  const std::string typed = input ? input->text : std::string();
  Destroy(&Owner());
  KeepPicture();  // until the answer has an effect
  // Emptied before the call, so that the answer can't run twice and Top() doesn't find this panel
  // while it runs.
  std::exchange(answer_, {})(*chosen_, typed);
}

#include "services/panels/panel.h"

#include "engine/base/text.h"
#include "engine/scene/find.h"
#include "engine/time/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"

namespace {

constexpr int kAboveEverything = 30000;
constexpr Vec2 kScreen{1920, 1080};
constexpr float kWidth = 900, kInner = kWidth - 80;
constexpr float kTitleSize = 52, kTextSize = 34, kRowHeight = 110;
constexpr Color kVeil{0, 0, 0, 0.6f}, kPaper{0.12f, 0.13f, 0.16f, 1}, kControl{0.27f, 0.32f, 0.42f, 1};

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
  text.rich = false;
  text.wraps = true;
  text.place = {Anchor::TopLeft, {}, {kInner, size}};
  text.With<FitToContent>().width = false;
  return text;
}

Button& AddButton(SceneObject& column, const std::string& words) {
  auto& button = column.AddChild(words).Add<Button>();
  button.place = {Anchor::TopLeft, {}, {kInner, kRowHeight}};
  button.With<Image>().tint = kControl;
  auto& label = button.Child<Text>("Label");
  label.text = words;
  label.size = kTextSize;
  return button;
}

InputField& AddInput(SceneObject& column, const std::string& words) {
  auto& input = column.AddChild("Input").Add<InputField>();
  input.place = {Anchor::TopLeft, {}, {kInner, kRowHeight}};
  input.With<Image>().tint = Color::White;
  input.shownText->color = Color::Black;
  input.text = words;
  return input;
}

}

Panel& Panel::Show(PanelContent content, Answer answer) {
  SceneObject& veil = PanelCanvas().AddChild("Panel " + content.title);
  veil.Add<Image>().tint = kVeil;
  SceneObject& column = veil.AddChild("Paper");
  PlaceOf(column) = {Anchor::Center, {}, {kWidth, 0}};
  column.Add<Image>().tint = kPaper;
  auto& layout = column.Add<Column>();
  layout.spacing = 20;
  layout.insets = {.left = 40, .right = 40, .top = 30, .bottom = 40};
  column.Add<FitToContent>().width = false;

  auto& panel = veil.Add<Panel>();
  panel.title = &AddText(column, "Title", content.title, kTitleSize);
  panel.text = &AddText(column, "Text", content.text, kTextSize);
  panel.text->Owner().SetActive(!content.text.empty());
  if (content.input) panel.input = &AddInput(column, *content.input);
  if (content.countdown) {
    panel.countdown = &AddText(column, "Countdown", {}, kTextSize);
    panel.endsAt_ = Time::RealNow() + *content.countdown;
  }
  for (int i = 0; i < std::ssize(content.buttons); ++i) {
    auto& button = AddButton(column, content.buttons[i]);
    button.OnClick.Add(&panel, &Panel::Choose, i);
    panel.buttons.push_back(&button);
  }
  panel.content_ = std::move(content);
  panel.answer_ = std::move(answer);
  return panel;
}

Panel* Panel::Top() {
  const auto panels = PanelCanvas().GetAllBelow<Panel>();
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
  if (!chosen_) chosen_ = button;
}

void Panel::EachFrame() {
  if (countdown) {
    countdown->text = ToText(static_cast<int>(std::ceil(std::max(0.0, endsAt_ - Time::RealNow()))));
    if (Time::RealReached(endsAt_)) Choose(kRanOut);
  }
  if (!chosen_ || !answer_) return;
  const std::string typed = input ? input->text : std::string();
  Destroy(&Owner());
  std::exchange(answer_, {})(*chosen_, typed);
}

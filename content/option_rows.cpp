/*
 * Stacks rows below the panel's top edge and fills each with a name and, if wanted, a slider or a
 * two-state switch. Next places every row and moves `top_` down, so the order of calls is the
 * order on the page.
 */
#include "content/option_rows.h"

using namespace Pieces;

static constexpr float kInset = 32, kNameShare = 0.42f;  // kNameShare is relative to the row's width
static constexpr float kName = 34;

SceneObject& OptionRows::Next(const std::string& key) {
  // With a height of 110 and a gap of 12, rows start at 0, 122, 244 and so on.
  const Place place{{0, 1}, {1, 1}, {0.5f, 1}, {0, -top_}, {0, kRow}};
  top_ += kRow + kGap;
  SceneObject& row = Panel(panel_, key, place, Look::kCard.WithAlpha(0.9f)).Owner();
  const Place left{{0, 0}, {kNameShare, 1}, {0, 0.5f}, {kInset, 0}, {-2 * kInset, 0}};
  Beside(row, "Name", left, key, kName).wraps = true;
  return row;
}

Slider& OptionRows::AddSlider(const std::string& key, float lowest, float highest, Ref<Text>& value) {
  SceneObject& row = Next(key);
  auto& slider = Child<Slider>(row, "Slider");
  // In a row 1000 wide, the slider reaches from 420 to 840, and the value takes the last 160.
  slider.place = {{kNameShare, 0}, {1, 1}, {0, 0.5f}, {0, 0}, {-kValueWidth, 0}};
  slider.SetRange(lowest, highest, true);
  value =
      &Label(row, "Value", {Anchor::Right, {0, 0}, {kValueWidth, kRow}}, {}, Look::kHeading, Anchor::Center);
  return slider;
}

OnOff OptionRows::AddSwitch(const std::string& key, std::function<void(bool)> choose) {
  SceneObject& row = Next(key);
  OnOff states;
  states.Next = AddArrow(row, "Next", 0, "arrow_right", [choose] { choose(true); });
  const Place middle{Anchor::Right, {-kRow, 0}, {kValueWidth, kRow}};
  // Both texts share one place between the arrows, so only one may be shown at a time.
  states.Label = {&Localized(row, "On", middle, "options_on", kName).Owner(),
                  &Localized(row, "Off", middle, "options_off", kName).Owner()};
  states.Previous = AddArrow(row, "Previous", kRow + kValueWidth, "arrow_left", [choose] { choose(false); });
  return states;
}

TwoStatesObject OptionRows::AddArrow(SceneObject& row, const std::string& name, float fromRight,
                                     const std::string& picture, std::function<void()> press) {
  const Place place{Anchor::Right, {-fromRight, 0}, {kRow, kRow}};
  Button& button = TextButton(row, name, place, {});
  button.OnClick.Add(std::move(press));
  SceneObject& faint = row.AddChild(name + "Off");
  PlaceOf(faint) = place;
  // The faint twin has the same place but no Button, so it can't be pressed.
  for (SceneObject* parent : {&button.Owner(), &faint}) {
    const Color tint = parent == &faint ? Look::kFaintText.WithAlpha(0.3f) : Look::kText;
    Picture(*parent, "Arrow", {Anchor::Center, {0, 0}, {44, 44}}, "Sprites/" + picture, tint);
  }
  return {&button.Owner(), &faint};
}

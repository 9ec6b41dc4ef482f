#include "content/controls_panel.h"

#include "content/pieces.h"
#include "engine/storage/picture.h"
#include "game/framework/services/localization_text.h"
#include "game/menu/shell/options_controls.h"

using namespace Pieces;

namespace {

constexpr float kRow = 110, kGap = 12, kInset = 32;     // the first is also what a finger needs
constexpr float kValueWidth = 160, kNameShare = 0.42f;  // of the row's width
constexpr float kSlowest = 1, kFastest = 100;           // per cent

class Rows {
 public:
  Rows(SceneObject& panel, OptionsControlsView& view) : panel_(panel), view_(view) {}

  SceneObject& Next(const std::string& key) {
    const Place place{{0, 1}, {1, 1}, {0.5f, 1}, {0, -top_}, {0, kRow}};
    top_ += kRow + kGap;
    SceneObject& row = Panel(panel_, key, place, Look::kCard.WithAlpha(0.9f)).Owner();
    Localized(row, "Name", {{0, 0}, {kNameShare, 1}, {0, 0.5f}, {kInset, 0}, {-2 * kInset, 0}}, key,
              kSmallest, Anchor::Left);
    return row;
  }

  void AddSpeed(const std::string& key, Ref<Slider>& slider, Ref<Text>& value,
                void (OptionsControlsView::*changed)()) {
    SceneObject& row = Next(key);
    slider = &Child<Slider>(row, "Slider");
    slider->place = {{kNameShare, 0}, {1, 1}, {0, 0.5f}, {0, 0}, {-kValueWidth, 0}};
    slider->SetRange(kSlowest, kFastest, true);
    slider->OnChanged.Add(&view_, changed);
    value = &Label(row, "Value", {Anchor::Right, {0, 0}, {kValueWidth, kRow}}, {}, Look::kHeading,
                   Anchor::Center);
  }

  void AddSwitch(const std::string& key, OnOff& states, void (OptionsControlsView::*chosen)(bool)) {
    SceneObject& row = Next(key);
    states.Next = AddArrow(row, "Next", 0, "arrow_right", chosen, true);
    const Place middle{Anchor::Right, {-kRow, 0}, {kValueWidth, kRow}};
    states.Label = {&Localized(row, "On", middle, "options_on").Owner(),
                    &Localized(row, "Off", middle, "options_off").Owner()};
    states.Previous = AddArrow(row, "Previous", kRow + kValueWidth, "arrow_left", chosen, false);
  }

 private:
  // Where it leads nowhere, a faint picture stands in its place.
  TwoStatesObject AddArrow(SceneObject& row, const std::string& name, float fromRight,
                           const std::string& picture, void (OptionsControlsView::*chosen)(bool), bool to) {
    const Place place{Anchor::Right, {-fromRight, 0}, {kRow, kRow}};
    Button& button = TextButton(row, name, place, {});
    button.OnClick.Add(&view_, chosen, to);
    SceneObject& faint = row.AddChild(name + "Off");
    PlaceOf(faint) = place;
    for (SceneObject* parent : {&button.Owner(), &faint}) {
      const Color tint = parent == &faint ? Look::kFaintText.WithAlpha(0.3f) : Look::kText;
      Picture(*parent, "Arrow", {Anchor::Center, {0, 0}, {44, 44}}, "Sprites/" + picture, tint);
    }
    return {&button.Owner(), &faint};
  }

  SceneObject& panel_;
  OptionsControlsView& view_;
  float top_ = 0;
};

}

OptionsControlsController& AddControlsPanel(SceneObject& page, const Place& place) {
  SceneObject& panel = page.AddChild("Controls");
  panel.SetActive(false);  // while it is put together
  PlaceOf(panel) = place;
  auto& view = panel.Add<OptionsControlsView>();
  auto& controller = panel.Add<OptionsControlsController>();
  controller.SetView(view);

  using View = OptionsControlsView;
  Rows rows(panel, view);
  rows.AddSpeed("options_speed_x", view.sensitiveXSlider, view.sensitivityTextX, &View::OnChangeSensitivityX);
  rows.AddSpeed("options_speed_y", view.sensitiveYSlider, view.sensitivityTextY, &View::OnChangeSensitivityY);
  rows.AddSwitch("options_inverted", view.invAxisY, &View::OnInvAxisYSwitch);
  rows.AddSwitch("options_auto_aim", view.autoAim, &View::OnAutoAimSwitch);
  rows.AddSwitch("options_auto_attack", view.autoAttack, &View::OnAutoAttackSwitch);

  PlainButton(panel, "btnDefault", {Anchor::BottomRight, {0, 0}, {520, kRow}}, "options_default")
      .OnClick.Add(&view, &View::OnBtnDefaultClick);
  panel.SetActive(true);
  return controller;
}

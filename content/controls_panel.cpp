/*
 * Builds the panel by filling one view with two sliders and three switches, whose changes go back
 * to that view. Without a touch screen, two lines of keys follow, and the button for the defaults
 * comes last. The caller gets the controller, which has the view from the start.
 */
#include "content/controls_panel.h"

#include "content/keys.h"
#include "content/option_rows.h"
#include "game/widgets/options_controls.h"

using namespace Pieces;

static constexpr float kSlowest = 1, kFastest = 100;  // percent
static constexpr float kDefault = 280;                // width of the last button, which restores the defaults
static constexpr float kBetween = 18;                 // gap between the two lines of keys

OptionsControlsController& AddControlsPanel(SceneObject& page, const Place& place) {
  SceneObject& panel = page.AddChild("Controls");
  panel.SetActive(false);  // inactive until it is complete
  PlaceOf(panel) = place;
  auto& view = panel.Add<OptionsControlsView>();
  auto& controller = panel.Add<OptionsControlsController>();
  controller.SetView(view);

  using View = OptionsControlsView;
  OptionRows rows(panel);
  view.sensitiveXSlider = &rows.AddSlider("options_speed_x", kSlowest, kFastest, view.sensitivityTextX);
  view.sensitiveXSlider->OnChanged.Add(&view, &View::OnChangeSensitivityX);
  view.sensitiveYSlider = &rows.AddSlider("options_speed_y", kSlowest, kFastest, view.sensitivityTextY);
  view.sensitiveYSlider->OnChanged.Add(&view, &View::OnChangeSensitivityY);
  view.invAxisY = rows.AddSwitch("options_inverted", [&view](bool on) { view.OnInvAxisYSwitch(on); });
  view.autoAim = rows.AddSwitch("options_auto_aim", [&view](bool on) { view.OnAutoAimSwitch(on); });
  view.autoAttack = rows.AddSwitch("options_auto_attack", [&view](bool on) { view.OnAutoAttackSwitch(on); });

  if (!OnTouchScreen()) {
    // The usual keys start one line plus a gap of 18 above the bottom, so they sit over the rare
    // ones.
    AddKeyLine(panel, {{0, 0}, {1, 0}, {0.5f, 0}, {0, kKeyLine + kBetween}, {0, kKeyLine}}, KeyLine::Usual);
    // The negative width leaves 280 and a gap free at the right, where the button for the defaults
    // is anchored.
    AddKeyLine(panel, {{0, 0}, {1, 0}, {0, 0}, {0, 0}, {-kDefault - Look::kGap, kKeyLine}}, KeyLine::Rare);
  }
  PlainButton(panel, "btnDefault", {Anchor::BottomRight, {0, 0}, {kDefault, kFinger}}, "options_default")
      .OnClick.Add(&view, &View::OnBtnDefaultClick);
  panel.SetActive(true);
  return controller;
}

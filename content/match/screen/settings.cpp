// The settings during a match.
#include "content/controls_panel.h"
#include "content/match/screen/match_look.h"
#include "content/match/screen/pause.h"
#include "game/match/hud/settings_screen.h"
#include "game/widgets/options_controls.h"

using namespace MatchLook;

// Returns the controller of a page that starts hidden, so the caller has to open it. The back
// button calls the view, not the controller, so the two must be connected by SetView.
SettingsController& AddMatchSettings(SceneObject& screen) {
  SceneObject& page = screen.AddChild("Settings");
  page.SetActive(false);
  auto& view = page.Add<SettingsView>();
  auto& controller = page.Add<SettingsController>();
  controller.SetView(view);
  // Keeps the buttons of the pause menu behind it from being pressed.
  Pieces::Panel(page, "Ground", Place(), Look::kVeil);
  Localized(page, "Title", {Anchor::TopLeft, {48, -30}, {600, 80}}, "pause_settings", Look::kTitle,
            Anchor::Left);
  PlainButton(page, "btnBack", {Anchor::TopRight, {-48, -16}, {250, kFinger}}, "settings_back", Look::kAccent)
      .OnClick.Add(&view, &SettingsView::OnBackBtnClick);
  // Begins 144 below the top, under the title, which ends at 30 + 80 = 110.
  view.optionsControlsController = &AddControlsPanel(page, {Anchor::Top, {0, -144}, {1400, 888}});
  return controller;
}

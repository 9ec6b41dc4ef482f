/*
 * Builds a simple pause page: one large button at the lower edge in three versions, and one for
 * leaving in the upper corner. The page starts hidden, and its PauseView receives the buttons and
 * the countdown texts for the PauseController to work with.
 */
#include "content/match_ui/plain_pages.h"

#include "content/match_ui/match_look.h"
#include "engine/ui/canvas_group.h"
#include "game/framework/core/touch_controls.h"
#include "game/framework/services/localization_text.h"
#include "game/match_ui/pause_screen.h"

using namespace MatchLook;

namespace {

SceneObject& AddControl(SceneObject& page, const std::string& name, const Place& place,
                        const std::string& key, const std::string& control, Color color) {
  Image& button = Pieces::Panel(page, name, place, color);
  // An empty control name makes a plate with a label that triggers no control, as for "respawn".
  if (!control.empty()) button.With<TouchButton>().Name = control;
  Localized(button.Owner(), "Label", Place(), key, Look::kHeading);
  return button.Owner();
}

}

void AddPlainPause(SceneObject& screen) {
  SceneObject& page = screen.AddChild("Pause");
  page.SetActive(false);
  page.Add<CanvasGroup>();
  auto& view = page.Add<PauseView>();
  page.Add<PauseController>().SetView(view);
  // All three versions lie on this same place, so only one of them should be active at a time.
  const Place middle{Anchor::Bottom, {0, 64}, {620, 120}};
  // Deploying and resuming press the same control, "resume"; only the label differs.
  view.deployButton = &AddControl(page, "deploy", middle, "pause_deploy", "resume", Look::kAccent);
  view.resumeButton = &AddControl(page, "resume", middle, "pause_resume", "resume", Look::kAccent);
  view.respawnInButton = &AddControl(page, "respawn", middle, "pause_respawn", "", Look::kButton);
  // The labels are made inside AddControl, so they are looked up below the buttons, which must
  // exist by now.
  view._deployCountdownText = view.deployButton->GetBelow<LocalizationTextUI>(true);
  view._respawnInCountdownText = view.respawnInButton->GetBelow<LocalizationTextUI>(true);
  AddControl(page, "leave", {Anchor::TopRight, {-kMargin, -kMargin}, {300, kFinger}}, "pause_leave",
             "leftroom", Look::kButton);
}

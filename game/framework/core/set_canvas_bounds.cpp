/*
 * On wide screens, scales the canvas by height and anchors the panel to the screen area.
 * WhenStarted registers with AppController and does the first update; later updates redo only what
 * was reset or has changed.
 */
#include "game/framework/core/set_canvas_bounds.h"

#include "game/framework/core/app_controller.h"

bool SetCanvasBounds::IsTooWideScreen() {
  const Vec2 screen = Screen::Size();
  // Integer division: 2340 x 1080 gives 2 and is too wide, 1920 x 1080 gives 1 and isn't.
  return screen.y > 0 && static_cast<int>(screen.x) / static_cast<int>(screen.y) >= 2;
}

void SetCanvasBounds::WhenStarted() {
  if (!IsTooWideScreen()) return;
  AppController::Instance()->AddSetCanvasBounds(*this);
  UpdateCanvasScaler();
}

void SetCanvasBounds::ResetCanvasScaler() {
  // FitScale only runs while this reference is empty.
  canvasScaler = nullptr;
  UpdateCanvasScaler();
}

void SetCanvasBounds::UpdateCanvasScaler() {
  if (!IsTooWideScreen()) return;
  const Rect fitArea{0, 0, Screen::Size().x, Screen::Size().y};
  if (!canvasScaler) FitScale(fitArea.height);
  if (fitArea != lastSafeArea) ApplySafeArea(fitArea);
}

void SetCanvasBounds::FitScale(float height) {
  canvasScaler = Get<Canvas>();
  // A height of 1080 with a reference height of 720 gives a scale of 1.5.
  if (canvasScaler && canvasScaler->HasReference())
    canvasScaler->SetScale(height / canvasScaler->Reference().y);
}

void SetCanvasBounds::ApplySafeArea(const Rect& area) {
  lastSafeArea = area;
  if (!panel) return;
  Place& place = PlaceOf(*panel);
  place.anchorMin = area.Min() / Screen::Size();
  place.anchorMax = area.Max() / Screen::Size();
}

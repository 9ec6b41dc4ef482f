// Keeps a canvas readable on very wide screens.
#pragma once

#include "engine/ui/canvas.h"

class SetCanvasBounds : public Component {
 public:
  Ref<SceneObject> panel;  // resized to fit the screen

  static bool IsTooWideScreen();  // true if the screen is at least twice as wide as high
  void UpdateCanvasScaler();
  void ResetCanvasScaler();  // called after the quality settings have changed

 protected:
  void WhenStarted() override;

 private:
  void FitScale(float height);
  void ApplySafeArea(const Rect& area);
  Rect lastSafeArea;
  Ref<Canvas> canvasScaler;
};

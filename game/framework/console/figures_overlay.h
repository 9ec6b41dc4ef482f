// Shows the console's statistics at the top of the screen, above everything else.
#pragma once

#include "engine/ui/text.h"
#include "game/framework/console/counters.h"

class FiguresOverlay {
 public:
  void Show(SceneObject& console);
  void Hide();
  void Refresh(int mode);  // call this in each frame; 2 adds memory, 3 also the round-trip time

 private:
  std::string Figures(int mode);

  FPSCounter fps;
  MemoryCounter memoryCounter;
  PingCounter pingCounter;
  Ref<SceneObject> ui_fps_root;
  Ref<Text> text_fps;
};

// The console's figures at the top of the screen, over all else.
#pragma once

#include "engine/ui/text.h"
#include "game/console/counters.h"

class FiguresOverlay {
 public:
  void Show(SceneObject& console);
  void Hide();
  void Refresh(int mode);  // once a frame; 2 adds the memory, 3 the round trip too

 private:
  std::string Figures(int mode);

  FPSCounter fps;
  MemoryCounter memoryCounter;
  PingCounter pingCounter;
  Ref<SceneObject> ui_fps_root;
  Ref<Text> text_fps;
};

// The work that widgets do in each frame.
#pragma once

#include "engine/ui/layout.h"

class WidgetFrame {
 public:
  static void Join();  // called by the first widget: registers them with the frame

 private:
  friend class SettledWidget;
  static void MoveAll();
  static void SettleAll();
  static std::vector<Ref<SettledWidget>>& Active();
};

// The work that widgets do in each frame.
#pragma once

#include "engine/ui/layout.h"

class WidgetFrame {
 public:
  static void Join();  // called by the first widget: registers them with the frame

 private:
  friend class UpdatedWidget;
  static void MoveAll();
  static void UpdateLayouts();
  static std::vector<Ref<UpdatedWidget>>& Active();
};

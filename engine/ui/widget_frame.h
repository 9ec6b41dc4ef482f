// The widgets' turns in the frame.
#pragma once

#include "engine/ui/layout.h"

class WidgetFrame {
 public:
  static void Join();  // the first widget brings them into the frame

 private:
  friend class SettledWidget;
  static void MoveAll();
  static void SettleAll();
  static std::vector<Ref<SettledWidget>>& Active();
};

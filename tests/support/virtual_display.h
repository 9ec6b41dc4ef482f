// A display without a screen, for tests that check what is drawn.
#pragma once

class VirtualDisplay {
 public:
  VirtualDisplay();  // starts Xvfb and sets DISPLAY; fails the test if it can't
  ~VirtualDisplay();
  VirtualDisplay(const VirtualDisplay&) = delete;
  VirtualDisplay& operator=(const VirtualDisplay&) = delete;

 private:
  int process_ = 0;
};

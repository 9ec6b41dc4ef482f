// A display without a screen, for tests that look at what is drawn.
#pragma once

class VirtualDisplay {
 public:
  VirtualDisplay();  // starts Xvfb and names it in DISPLAY; fails the test when it can't
  ~VirtualDisplay();
  VirtualDisplay(const VirtualDisplay&) = delete;
  VirtualDisplay& operator=(const VirtualDisplay&) = delete;

 private:
  int process_ = 0;
};

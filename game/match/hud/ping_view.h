// Displays the round trip time to the room service, in milliseconds. The colour shows how good it is.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "game/framework/console/counters.h"

class Image;
class Text;

class PingView : public Component {
 public:
  Ref<Text> PingText;
  std::vector<Ref<Image>> PingImages;  // get the same colour as the text
  std::string PingFormat = "{0} MS";
  Color greenColor{0, 1, 0, 1}, yellowColor{1, 0.9215686f, 0.0156863f, 1}, redColor{1, 0, 0, 1};
  float updateInterval = 0.1f;  // seconds between measurements, in real time

 protected:
  void AfterFrame() override;

 private:
  void Show(int ping);
  PingCounter pingCounter;
  float timer = 0;
  int shown_ = -1;
};

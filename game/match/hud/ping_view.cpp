/*
 * Polls the ping counter after frames and redraws the label only when the measured value differs
 * from the one shown.
 */
#include "game/match/hud/ping_view.h"

#include "engine/base/text.h"
#include "engine/time/time.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace {
constexpr float kUpdateTime = 0.05f;  // seconds between checks
// Milliseconds; between kFair and kBad, the colour doesn't change.
constexpr int kGood = 150, kFair = 224, kBad = 226;
}

void PingView::AfterFrame() {
  if (timer > 0) {
    timer -= Time::FrameTime();
    return;
  }
  timer = kUpdateTime;
  if (pingCounter.Update(updateInterval) && pingCounter.ping != shown_) Show(pingCounter.ping);
}

void PingView::Show(int ping) {
  shown_ = ping;
  PingText->text = Format(PingFormat, ping);
  // The text is already updated here. 224 turns yellow and 226 red, but 225 keeps the previous
  // colour, which prevents flicker at the limit.
  if (ping > kFair && ping < kBad) return;
  PingText->color = ping <= kGood ? greenColor : ping <= kFair ? yellowColor : redColor;
  for (const auto& image : PingImages) image->tint = PingText->color;
}

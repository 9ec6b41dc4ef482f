/*
 * Holds three independent helpers: one copies the player's team and control state once at the
 * start, one averages the frame rate over short intervals, and one formats timing and tells
 * platforms apart.
 */
#include "game/match/rules/match_components.h"

#include "engine/base/text.h"
#include "engine/scene/find.h"
#include "engine/time/time.h"
#include "engine/ui/text.h"
#include "game/match/player/player_settings.h"
#include "services/device/device.h"
#include "services/rooms/network_view.h"

void kv_CTFPlayerLogic::WhenStarted() {
  m_settings = Get<kv_PlayerSettings>();
  m_PlayerTeam = m_settings->m_Team;
  isLocal = View()->IsControlled();
}

// --- the frame rate ---

void kv_FrameRate::WhenStarted() {
  timeleft = updateInterval;
}

void kv_FrameRate::EachFrame() {
  if (!TextUI) return Destroy(this);
  // No time passes while the game is paused, and the division below needs a positive value.
  if (Time::FrameTime() <= 0) return;
  timeleft -= Time::FrameTime();
  // Multiplying by the time scale gives the real rate: at half speed, a frame of 1/60 second
  // counts as 1/120, and 0.5 * 120 is 60.
  accum += Time::Scale() / Time::FrameTime();
  ++frames;
  if (timeleft <= 0) {
    framerate = Format("{0:000}", accum / static_cast<float>(frames));
    timeleft = updateInterval;
    accum = 0;
    frames = 0;
  }
  TextUI->text = "FPS: <color=orange>" + framerate + "</color>";
}

std::string kv_ApplicationDataManager::FrameRate() {
  // At least 1, because it is a divisor below. Rounding makes the result coarse: 16.7 ms becomes
  // 17, which gives 58 instead of 60.
  const int milliseconds = std::max(RoundToInt(Time::SmoothFrameTime() * 1000), 1);
  return Format("{0} ({1}ms)", 1000 / milliseconds, milliseconds);
}

bool kv_ApplicationDataManager::IsDesktop() {
  const Platform platform = Device::Facts().platform;
  return platform == Platform::MacOS || platform == Platform::Windows;
}

bool kv_ApplicationDataManager::IsMobile() {
  const Platform platform = Device::Facts().platform;
  return platform == Platform::Android || platform == Platform::IPhone;
}

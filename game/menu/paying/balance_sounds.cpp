#include "game/menu/paying/balance_sounds.h"

#include "engine/sound/audio_source.h"
#include "engine/sound/sound.h"
#include "engine/time/time.h"
#include "game/account/own.h"
#include "game/framework/core/popup_manager.h"
#include "game/menu/parts/your_reward.h"

namespace {

// Most rewards come with a popup that plays the same sound. It may open shortly after the money has arrived.
constexpr float kPopupSeconds = 0.5f;

template <class Popup>
bool IsOpen() {
  const auto* popup = PopupManager::Instance()->GetRegisteredPopup<Popup>();
  return popup && popup->Owner().Active();
}

// These popups don't play the sound when they open, but later, when they show what the player has got.
bool IsPopupAboutToPlay() {
  return IsOpen<PopupCrateView>() || IsOpen<PopupYourRewardView>();
}

}

void BalanceSounds::EachFrame() {
  // Static, so that the earnings of a match are heard when the menu opens again.
  static std::optional<std::array<int, 2>> known;
  static bool hasEarned = false;  // and hasn't heard it yet
  const auto& balances = *Own::Store().UserVirtualCurrency();
  if (balances.Empty()) return;
  const std::array now{balances.Get(PlayerCurrencyType::Golds), balances.Get(PlayerCurrencyType::Credits)};
  const auto before = std::exchange(known, now).value_or(now);
  if (now[0] < before[0] || now[1] < before[1]) return buy->Play();
  if (now != before) hasEarned = true, waited_ = 0;
  if (!reward || !hasEarned || (waited_ += Time::FrameTime()) < kPopupSeconds) return;
  hasEarned = false;
  const auto& voices = Sound::Voices();
  const bool isPlaying = std::ranges::find(voices, reward->clip, &Voice::clip) != voices.end();
  if (!isPlaying && !IsPopupAboutToPlay()) reward->Play();
}

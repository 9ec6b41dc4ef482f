// The server's time.
#include "engine/base/clock.h"
#include "game/account/playfab_manager.h"
#include "game/account/purchases/purchase_context.h"
#include "game/account/requests.h"

using requests::Answer;
using requests::Backend;

namespace {

constexpr double kClockWasSet = 2;  // seconds; smaller changes are ignored

TimeSpan SinceStart() {
  return TimeSpan::FromSeconds(Clock::Shared().RealSeconds());
}
// The date when the game started, by the computer's clock. Changes if that is set, and when the computer
// sleeps.
DateTime DateOfStart() {
  return Clock::Shared().Utc() - SinceStart();
}
DateTime knownDateOfStart;  // when the server was asked for the time that it last told
// The computer's time if nobody had set its clock since then.
DateTime SteadyUtc() {
  return knownDateOfStart + SinceStart();
}

// Services on this computer use its clock, and only the server knows how long the computer has slept.
Routine AskAgainWhenClockWasSet() {
  for (;; co_await RealSeconds(1)) {
    const double change = (DateOfStart() - knownDateOfStart).TotalSeconds();
    PlayFabManager& backend = *PlayFabManager::Instance();
    if (std::abs(change) >= kClockWasSet && backend.CanGetTime()) backend.GetTime();
  }
}

}

bool PlayFabStore::GetPlayFabTime(Callback onSuccess) {
  if (timeIsUpdating || !Backend().SignedIn()) return false;
  timeIsUpdating = true;
  const auto answered = [this, onSuccess, asked = SinceStart(),
                         dateOfStart = DateOfStart()](const DateTime& time) {
    // The server read its clock between the request and the answer. Change the old estimate no more than that
    // requires: otherwise, countdowns could jump back.
    const DateTime known = UtcNow();
    knownDateOfStart = dateOfStart;
    OnServerTime(time);
    localDateTimeDiffUtc = std::clamp(known, time, time + (SinceStart() - asked)) - SteadyUtc();
    Answer(onSuccess);
    OnGetTimeChanged.Raise();
  };
  const auto failed = [this](const BackendError& error) {
    timeIsUpdating = false;
    requests::LogError("PlayFabStore::OnGetTimeChangingCallbackFailed", error);
    OnGetTimeChangingFailed.Raise(error.Text());
  };
  Backend().ServerTime(IfAlive(this, answered), IfAlive(this, failed));
  return true;
}

// Both differences ignore time zones: the device's local time plus localDateTimeDiff is the server's UTC.
void PlayFabStore::OnServerTime(DateTime time) {
  if (serverDateTime == DateTime()) StartRoutine(AskAgainWhenClockWasSet());
  timeIsUpdating = false;
  serverDateTime = time;
  localDateTimeDiff = time - Clock::Shared().Local();
  localDateTimeDiffUtc = time - SteadyUtc();
}

// Once the server has told the time, setting the computer's clock doesn't change this.
DateTime PlayFabStore::UtcNow() const {
  return serverDateTime == DateTime() ? Clock::Shared().Utc() : SteadyUtc() + localDateTimeDiffUtc;
}

void PlayFabStore::WhenPaused(bool paused) {
  const bool isPurchasing =
      OrvantaPurchaseContext::IsAlive() && OrvantaPurchaseContext::Instance()->IsPurchasing();
  if (paused || isPurchasing) return;
  GetPlayFabTime([] { Log::Write("PlayFabStore.WhenPaused() the server time was refreshed"); });
}

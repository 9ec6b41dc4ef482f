#include "game/menu/welcome/daily_bonus.h"

#include "engine/ui/button.h"
#include "engine/ui/scroll_view.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/menu/parts/countdown.h"

namespace {

constexpr int kDay = 24 * 60 * 60;    // seconds
constexpr float kTileStep = 0.1025f;  // distance between two tiles, as a share of the scroll range
constexpr int kGlideSteps = 50;
constexpr float kGlidePause = 0.005f;  // seconds

struct Decision {
  bool isInitialize = false;  // the check has been done
  bool isInteractableBtnClaim = false;
};
Own::Kept<Decision> decision;

PlayerSettingsData::PlayerProgress* Progress() {
  const auto profile = Own::Profile();
  return profile ? &profile->Progress : nullptr;
}

}

void ItemDailyBonusView::UpdateView(int day, int today) {
  Status[Ready]->SetActive(day < today);
  Status[NotReady]->SetActive(day >= today);
  FX->SetActive(day == today);
}

// --- which day it is ---

std::optional<std::int64_t> PopupDailyBonusController::ServerTime() {
  if (Own::Store().ServerDateTime() == DateTime()) return {};
  return static_cast<std::int64_t>(Own::Store().UtcNow().UnixSeconds());
}

std::optional<PopupDailyBonusController::Streak> PopupDailyBonusController::NextDay(const Streak& last,
                                                                                    std::int64_t now) {
  // If the stored time is in the future, treat it as long ago.
  const auto since = last.TimeLastRequest > now ? now : now - last.TimeLastRequest;
  if (since < kDay) return {};
  return Streak{now, since >= 2 * kDay ? 1 : last.Day % kDays + 1};
}

void PopupDailyBonusController::Initialize() {
  auto* progress = Progress();
  if (decision->isInitialize || !progress || Own::Profile()->Tournament.TournamentMode()) return;
  decision->isInitialize = true;
  const auto now = ServerTime();
  if (!now) return;
  if (!progress->DailyBonus) {  // the player's first visit: the gifts start with the next one
    progress->DailyBonus = Streak();
    return PlayFabManager::Instance()->SetUserData("Progress", JsonText(*progress), true);
  }
  dailyBonusData = NextDay(*progress->DailyBonus, *now);
  if (!dailyBonusData) return;
  decision->isInteractableBtnClaim = true;
  View().Show();
}

// Loads the data if players open the popup themselves, perhaps after a match: what Initialize found out was
// lost with the previous menu.
void PopupDailyBonusController::TakeStored() {
  const auto* progress = Progress();
  if (dailyBonusData || !progress || !progress->DailyBonus) return;
  const auto now = ServerTime();
  if (decision->isInteractableBtnClaim && now) dailyBonusData = NextDay(*progress->DailyBonus, *now);
  if (!dailyBonusData) dailyBonusData = progress->DailyBonus;
}

// --- the popup ---

void PopupDailyBonusController::_OnEnable() {
  View().OnBtnClaimClickEvent.Hear(this, &PopupDailyBonusController::OnBtnClaim);
  View().OnUpdateViewEvent.Hear(this, &PopupDailyBonusController::UpdateView);
  View().ClaimBtn->interactable = decision->isInteractableBtnClaim;
  View().ItemsScroll->SetEnabled(true);
  TakeStored();
  ShowWhatToDo();
  UpdateView();
}

// Shows the button for today's gift, or when the next one comes. If a gift becomes available while the game
// is running, the player gets it when they next start the game. Tournaments offer no gifts, so the series may
// start again afterwards.
void PopupDailyBonusController::ShowWhatToDo() {
  const bool hasBegun = dailyBonusData && dailyBonusData->Day > 0;
  const bool isReady = hasBegun && decision->isInteractableBtnClaim;
  const DateTime next = DateTime::FromUnixSeconds(hasBegun ? dailyBonusData->TimeLastRequest + kDay : 0);
  const bool isToCome = !isReady && TimeLeft(next) > TimeSpan();
  View().ClaimBtn->Owner().SetActive(isReady);
  View().nextGift->SetActive(isToCome);
  const bool isDue = !isReady && !isToCome;
  View().onNextVisit->SetActive(isDue && !Own::IsInTournament());
  View().inCareer->SetActive(isDue && Own::IsInTournament());
  if (isToCome) StartRoutine(CountDown(View().timeToNext, next, IfAlive(this, [this] { ShowWhatToDo(); })));
}

void PopupDailyBonusController::UpdateView() {
  if (!dailyBonusData || dailyBonusData->Day < 1) return;
  int day = 0;
  for (const auto& item : View().ItemsDailyBonus) item->UpdateView(++day, dailyBonusData->Day);
  StartRoutine(ScrollToItemDailyBonus(dailyBonusData->Day - 2));
}

// Scrolls smoothly. The player can't drag the strip while it scrolls.
Routine PopupDailyBonusController::ScrollToItemDailyBonus(int day) {
  ScrollView& strip = *View().ItemsScroll;
  const float target = std::min(static_cast<float>(std::clamp(day, 1, kDays) - 1) * kTileStep, 1.0f);
  const float start = strip.HorizontalPosition();
  if (std::abs(target - start) < 0.001f) co_return;
  strip.SetEnabled(false);
  for (int step = 1; step <= kGlideSteps; ++step) {
    View().ItemsScroll->SetHorizontalPosition(Lerp(start, target, static_cast<float>(step) / kGlideSteps));
    co_await Seconds(kGlidePause);
  }
  View().ItemsScroll->SetEnabled(true);
}

// --- the gift ---

void PopupDailyBonusController::OnBtnClaim() {
  if (!Progress() || !dailyBonusData) return;
  dailyBonusData->TimeLastRequest =  // until now, this was the time when the gift was offered
      static_cast<std::int64_t>(Own::Store().UtcNow().UnixSeconds());
  View().ClaimBtn->interactable = decision->isInteractableBtnClaim = false;
  Own::Store().DailyBonus(dailyBonusData->Day, [] { decision->isInteractableBtnClaim = true; });
  View().Close();
}

/*
 * Switches an offer between its available and its waiting look, depending on whether the marker
 * item is in the inventory. UpdateState runs on enabling, after each load of the player's data and
 * from the countdown's callback. For Credits, a watched video leads to a grant request, then a
 * reload, then the answer; a crate leaves all of this to its buy controller.
 */
#include "game/menu/shop/free_offer.h"

#include "game/account/analytics/analytics_manager.h"
#include "game/account/goods.h"
#include "game/account/own.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/parts/countdown.h"
#include "game/menu/paying/buy_controller.h"
#include "game/menu/paying/store_popups.h"
#include "game/widgets/rewarded_video.h"

// GetItemFromInventory ignores items that have expired.
bool FreeOffer::IsDue() const {
  return !Own::Store().GetItemFromInventory(mark);
}

// Each load of the player's data may change the state: after an outage, it shows what has been granted.
void FreeOffer::WhenEnabled() {
  Own::Store().OnGetCombinedInfoSuccess.Hear(this, &FreeOffer::UpdateState);
  UpdateState();
}

void FreeOffer::UpdateState() {
  const bool isDue = IsDue();
  _enableObj->SetActive(isDue);
  _disableObj->SetActive(!isDue);
  StopRoutines();
  // Past this line the marker item exists, so `running` below can't be null. StopRoutines has
  // ended the previous countdown, so repeated updates don't stack.
  if (isDue || !ActiveAndEnabled()) return;
  const auto* running = Own::Store().GetItemFromInventory(mark);
  if (running->Expiration)
    StartRoutine(CountDown(_timer, *running->Expiration, IfAlive(this, [this] { UpdateState(); })));
}

// --- Credits ---

void AdFreeCredits::ShowPending(bool state) const {
  if (auto* hub = Owner().Root().Get<MainSceneConnection>()) hub->ShowPending(state);
}

void AdFreeCredits::OnBtnBuyClick() {
  if (IsDue()) PayByVideo(IfAlive(this, [this] { OnVideoWatched(); }));
}

void AdFreeCredits::OnVideoWatched() {
  ShowPending(true);
  AnalyticsManager::Instance()->TrackAdWatch("free credits");
  const auto answered = [this](bool isGranted) {
    return IfAlive(this, [this, isGranted] {
      // The reload follows a refusal too, and its own result is ignored: only the grant decides
      // whether rewards are shown.
      Own::Store().GetCombinedInfo(IfAlive(this, [this, isGranted](bool) { OnAnswer(isGranted); }));
    });
  };
  Own::Store().AddFreeCurrency(answered(true), Refused(answered(false), "reward_fail"));
}

void AdFreeCredits::OnAnswer(bool isGranted) {
  ShowPending(false);
  if (isGranted) ShowRewards({{PlayerCurrencyType::Credits, "", CratesSlotTypes::Credits, credits}});
}

// --- a crate ---

void AdFreeCrate::WhenEnabled() {
  BuyController->View().OnBuyBtnBuyClickEvent.Hear(this, &AdFreeCrate::OnBtnBuyClick);
  FreeOffer::WhenEnabled();
}

void AdFreeCrate::OnBtnBuyClick() {
  if (IsDue()) BuyController->ShowVideo();
}

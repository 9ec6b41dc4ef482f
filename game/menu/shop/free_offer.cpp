#include "game/menu/shop/free_offer.h"

#include "game/backend/account/own.h"
#include "game/framework/platform/platform_util.h"
#include "game/framework/services/analytics_manager.h"
#include "game/framework/services/localization.h"
#include "game/hub/main_scene_connection.h"
#include "game/menu/parts/countdown.h"
#include "game/menu/paying/buy_controller.h"
#include "game/menu/paying/rewarded_video.h"
#include "game/menu/paying/store_popups.h"

// A mark that has run out counts as gone.
bool FreeOffer::IsDue() const {
  return !Own::Store().GetItemFromInventory(mark);
}

void FreeOffer::UpdateState() {
  const bool isDue = IsDue();
  _enableObj->SetActive(isDue);
  _disableObj->SetActive(!isDue);
  StopRoutines();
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
  const auto reload =
      IfAlive(this, [this] { Own::Store().GetCombinedInfo(IfAlive(this, [this](bool) { OnAnswer(); })); });
  Own::Store().AddFreeCurrency(reload, reload);
}

// A failed request may have been carried out all the same: the mark tells.
void AdFreeCredits::OnAnswer() {
  ShowPending(false);
  UpdateState();
  if (!IsDue()) return ShowRewards({{PlayerCurrencyType::Credits, "", CratesSlotTypes::Credits, credits}});
  PlatformUtil::ShowAlert("", Localization::GetValue("alert_add_new_item_fail_title", {}));
}

// --- a crate ---

void AdFreeCrate::WhenEnabled() {
  BuyView& view = BuyController->View();
  view.OnBuyBtnBuyClickEvent.Hear(this, &AdFreeCrate::OnBtnBuyClick);
  view.OnBuyPendingEndEvent.Hear(this, &AdFreeCrate::UpdateState);
  FreeOffer::WhenEnabled();
}

void AdFreeCrate::OnBtnBuyClick() {
  if (IsDue()) BuyController->ShowVideo();
}

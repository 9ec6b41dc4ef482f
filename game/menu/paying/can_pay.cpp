/*
 * Compares prices with the profile's balance and passes any shortfall to the popup; nothing is
 * deducted here.
 */
#include "game/menu/paying/can_pay.h"

#include "game/account/own.h"
#include "game/menu/paying/store_popups.h"

int BalanceOf(CurrencyType currency) {
  const auto profile = Own::Profile();
  // Every currency but Credits is read as Golds.
  const char* code =
      currency == CurrencyType::Credits ? PlayerCurrencyType::Credits : PlayerCurrencyType::Golds;
  return profile ? profile->Currency->Get(code) : 0;
}

bool CanPay(int price, const std::string& caller, CurrencyType currency) {
  // A price of 500 with a balance of 420 leaves 80 to offer; an exact balance leaves 0 and passes.
  const int missing = price - BalanceOf(currency);
  if (missing > 0) OfferMissing(missing, caller, currency);
  return missing <= 0;
}

void OfferMissing(int amount, const std::string& caller, CurrencyType currency) {
  auto* popup = PopupManager::Instance()->GetRegisteredPopup<PopupNotEnoughCurrencyView>();
  if (!popup) return Log::Warning(caller + " can't get PopupNotEnoughCurrencyView");
  popup->CurCurrencyType = currency;
  popup->Show(amount);
}

bool CanPressPrice(int price, CurrencyType currency) {
  return price <= BalanceOf(currency) ||
         PopupManager::Instance()->GetRegisteredPopup<PopupNotEnoughCurrencyView>() != nullptr;
}

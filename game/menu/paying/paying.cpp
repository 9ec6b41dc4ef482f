/*
 * Compares prices with the player's balance. CanPay may open a popup that offers the missing
 * amount, whereas CanPressPrice has no side effects and suits code that just updates a button.
 */
#include "game/menu/paying/paying.h"

#include "game/backend/account/own.h"
#include "game/framework/platform/platform_util.h"
#include "game/framework/services/localization.h"
#include "game/menu/paying/store_popups.h"

namespace {

// Positive if money is missing: a price of 300 with a balance of 120 gives 180, with 500 it gives
// -200. Without a profile the balance counts as 0.
int LackOf(int price, CurrencyType currency) {
  const auto profile = Own::Profile();
  const char* code =
      currency == CurrencyType::Credits ? PlayerCurrencyType::Credits : PlayerCurrencyType::Golds;
  return price - (profile ? profile->Currency->Get(code) : 0);
}

}

bool CanPay(int price, const std::string& caller, CurrencyType currency) {
  const int lack = LackOf(price, currency);
  if (lack <= 0) return true;
  auto* popup = PopupManager::Instance()->GetRegisteredPopup<PopupNotEnoughCurrencyView>();
  if (!popup) {
    Log::Warning(caller + " can't get PopupNotEnoughCurrencyView");
    return false;
  }
  popup->CurCurrencyType = currency;
  popup->Show(lack);
  return false;
}

void TellRefusal(const std::string& key) {
  if (!Own::Store().IsGrantUnknown()) PlatformUtil::ShowAlert("", Localization::GetValue(key, {}));
}

bool CanPressPrice(int price, CurrencyType currency) {
  return LackOf(price, currency) <= 0 ||
         PopupManager::Instance()->GetRegisteredPopup<PopupNotEnoughCurrencyView>() != nullptr;
}

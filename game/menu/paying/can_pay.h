// Checks whether the player can pay a price in Golds or Credits, and offers more if they can't.
#pragma once

#include "game/widgets/value_views.h"

int BalanceOf(CurrencyType currency);  // 0 until the profile has loaded

// CanPay returns true if the player has enough. Otherwise, it calls OfferMissing, which opens a popup that
// sells more. `caller` is only used for the log if there is no such popup.
bool CanPay(int price, const std::string& caller, CurrencyType currency = CurrencyType::Gold);
void OfferMissing(int amount, const std::string& caller, CurrencyType currency = CurrencyType::Gold);

// Whether a button with this price should be enabled. That is also the case if the player can't afford it,
// but the scene has the popup that sells more.
bool CanPressPrice(int price, CurrencyType currency = CurrencyType::Gold);

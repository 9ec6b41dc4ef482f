// What the player has in Golds and Credits, and what happens when that doesn't suffice.
#pragma once

#include "game/framework/screens/value_views.h"
#include "services/backend/client.h"

int BalanceOf(CurrencyType currency);  // 0 before his profile has loaded

// Whether the player has as much. If not, he is offered more; `caller` stands in the log when nothing can.
bool CanPay(int price, const std::string& caller, CurrencyType currency = CurrencyType::Gold);
void OfferMissing(int amount, const std::string& caller, CurrencyType currency = CurrencyType::Gold);

// That he doesn't get what he wanted, by its key: unless told otherwise, it couldn't be bought and has cost
// nothing. Silent when no answer has come: nobody knows that, and the store has told him so.
void TellRefusal(const BackendError& error, const std::string& key = "alert_add_new_item_fail_title");
// For the store's operations: tells it, and goes on.
[[nodiscard]] Else Refused(std::function<void()> then = {},
                           const std::string& key = "alert_add_new_item_fail_title");

// For buttons: what is too dear can be pressed while there is something that offers more.
bool CanPressPrice(int price, CurrencyType currency = CurrencyType::Gold);

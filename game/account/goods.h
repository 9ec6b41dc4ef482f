// Asks the backend for goods, whether they are given or sold:
//
//   RequestGoods("buyTrophy", {{"colour", 3}}, [] { Own::Store().GetUserVirtualCurrency(); }, Refused());
//
// This is all that most scripts need. PlayFabStore has functions for those with a result, but each one added
// there makes the compiler build half of the game again.
#pragma once

#include "services/backend/client.h"

// Exactly one of the two functions is called, never during this call. onFail is also called if the script
// returns false or 0. Nothing is loaded afterwards: do that in onSuccess.
void RequestGoods(const char* script, const Json& arguments, std::function<void()> onSuccess, Else onFail);

// Tells the player why they don't get something; `key` is a text key. The default text says that it couldn't
// be bought and has cost nothing. Shows nothing if the backend hasn't answered: the result is unknown then,
// and the player has already been told.
void TellRefusal(const BackendError& error, const std::string& key = "alert_add_new_item_fail_title");
// An error handler for the store's operations: calls TellRefusal, then `then`.
[[nodiscard]] Else Refused(std::function<void()> then = {},
                           const std::string& key = "alert_add_new_item_fail_title");

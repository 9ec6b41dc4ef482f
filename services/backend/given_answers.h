// What each running game was last answered to a request that changed something. A game that has lost the
// answer asks again under the same number, and is given the same one: each number is carried out once.
#pragma once

#include "services/backend/core.h"

std::optional<Json> GivenAnswer(Call& call);      // none: the request hasn't been carried out
void KeepAnswer(Call& call, const Json& answer);  // in the transaction of the change
void ForgetOldAnswers(Database& data, double now);

// Remembers the last answer that each running game got for a request that changed something. If the answer is
// lost, the game repeats the request under the same number and gets the same answer. So each request is
// carried out only once.
#pragma once

#include "services/backend/call.h"

std::optional<Json> GivenAnswer(Call& call);      // empty if the request hasn't been carried out yet
void KeepAnswer(Call& call, const Json& answer);  // within the transaction of the change
void ForgetOldAnswers(Database& data, double now);

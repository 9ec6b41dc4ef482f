// The analytics service. Writes events to a log of limited size in the player's folder.
#pragma once

#include "engine/base/json.h"

enum class AnalyticsResult { Success, TooManyRequests, Failed };

namespace Analytics {

AnalyticsResult SendEvent(const std::string& name, const Json& parameters = nullptr);  // an object or null
void SetBirthYear(int year);

void AnswerWith(AnalyticsResult result);  // for tests

}

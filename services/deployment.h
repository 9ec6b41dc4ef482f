// Settings of a deployment that can be changed without compiling: its keys for other services, and its own
// addresses. They are read by name from content/Configs/Services.json; missing ones are empty.
#pragma once

#include "engine/base/json.h"

struct Deployment {
  std::string RealtimeApplicationId, TournamentGameKey, TournamentAdvancedSecurity, PushServerApiKey,
      AndroidServerId, FeedbackMailAddress, GdprMailAddress, TermsAddress, StorePage;
  FIELDS(Deployment, RealtimeApplicationId, TournamentGameKey, TournamentAdvancedSecurity, PushServerApiKey,
         AndroidServerId, FeedbackMailAddress, GdprMailAddress, TermsAddress, StorePage)
};
Deployment ReadDeployment();

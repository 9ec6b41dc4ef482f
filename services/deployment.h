// What a deployment sets for itself, without compiling: its keys with other services and its own addresses.
// content/Configs/Services.json has each by its name; what isn't there is empty.
#pragma once

#include "engine/base/json.h"

struct Deployment {
  std::string RealtimeApplicationId, TournamentGameKey, TournamentAdvancedSecurity, PushServerApiKey,
      AndroidServerId, FeedbackMailAddress, GdprMailAddress, TermsAddress, StorePage;
  FIELDS(Deployment, RealtimeApplicationId, TournamentGameKey, TournamentAdvancedSecurity, PushServerApiKey,
         AndroidServerId, FeedbackMailAddress, GdprMailAddress, TermsAddress, StorePage)
};
Deployment ReadDeployment();

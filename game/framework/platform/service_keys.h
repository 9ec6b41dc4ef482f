// Keys and addresses of this installation's services, from the fields of the same names in
// content/Configs/Services.json.
#pragma once

namespace Service {

std::string PushServerApiKey();       // 32 hexadecimal digits
std::string AndroidServerId();        // 13 digits
std::string RealtimeApplicationId();  // of the room service; a GUID

// If one of these is empty, the game offers no link to it.
std::string FeedbackMailAddress();  // for feedback from players
std::string GdprMailAddress();      // for questions about stored personal data
std::string TermsAddress();         // of the terms of use; ends in "/"
std::string StorePage();            // of the game

}

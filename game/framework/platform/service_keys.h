// Keys and addresses of this installation's services, from the fields of the same names in
// content/Configs/Services.json.
#pragma once

namespace Service {

std::string PushServerApiKey();       // 32 hexadecimal digits
std::string AndroidServerId();        // 13 digits
std::string RealtimeApplicationId();  // the game's ID at the room service, a GUID

// If one of these is empty, the game offers no link to it.
std::string FeedbackMailAddress();  // receives feedback from players
std::string GdprMailAddress();      // receives questions about stored personal data
std::string TermsAddress();         // address of the terms of use; ends in "/"
std::string StorePage();            // address of the game's page in the store

}

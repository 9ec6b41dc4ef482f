// The deployment's own keys and addresses: content/Configs/Services.json has each by its name.
#pragma once

namespace Service {

std::string PushServerApiKey();       // 32 hexadecimal digits
std::string AndroidServerId();        // 13 digits
std::string RealtimeApplicationId();  // the rooms', a GUID

// Nothing leads to those that are empty.
std::string FeedbackMailAddress();  // where players write to
std::string GdprMailAddress();      // where they ask what is stored of them
std::string TermsAddress();         // where the terms of use lie; ends in "/"
std::string StorePage();            // the game's

}

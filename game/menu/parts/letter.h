// E-mails to the game's support.
#pragma once

#include <string>

// Opens the device's mail program with a message that includes the game's version, the device and the
// player's account. `subjectKey` is a text key.
void WriteLetter(const std::string& address, const std::string& subjectKey);

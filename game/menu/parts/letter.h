// Letters to those who run the game.
#pragma once

#include <string>

// Opens the device's mail with what helps to answer: version, device, and who writes. The subject is a text's
// key.
void WriteLetter(const std::string& address, const std::string& subjectKey);

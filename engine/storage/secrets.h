// The player's tokens and keys. They are stored encrypted, in a separate file, and never logged.
#pragma once

namespace Secrets {

std::string Get(const std::string& name);  // empty if it is missing or can't be decrypted
void Set(const std::string& name, const std::string& value);

}

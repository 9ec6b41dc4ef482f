// Tokens and keys of this player. They lie sealed in a file of their own and are never logged.
#pragma once

namespace Secrets {

std::string Get(const std::string& name);  // empty when missing or when it can't be opened
void Set(const std::string& name, const std::string& value);

}

// What players may be called, apart from what the service decides: the length, and that a name is free.
#pragma once

#include <string>

// No bot's name, since hits and kills are counted by name, and no insult.
bool MayBeCalled(const std::string& name);

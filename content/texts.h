#pragma once

#include "engine/base/json.h"

// The texts of all languages, as "GameLocalize" has them. Each subsystem has a file of its own beside it,
// with a line for each key.
Json ReadTexts();
void RegisterTexts();  // before anything asks for one

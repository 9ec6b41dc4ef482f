#pragma once

#include "engine/base/json.h"

// The texts of all languages, as the game reads them. Each subsystem has a file of its own in
// content/Localization/, with a line for each key; GameLocalize.json names the languages.
Json ReadTexts();
void RegisterTexts();  // before anything asks for one

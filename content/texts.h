#pragma once

#include "engine/base/json.h"

// Reads the texts of all languages. Each subsystem has its own file in content/Localization/, with one line
// for each key. GameLocalize.json lists the languages.
Json ReadTexts();
void RegisterTexts();  // call it before anything asks for a text

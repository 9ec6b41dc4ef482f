// What the lists of the model book may hold. README.md tells what the members mean.
#pragma once

#include "engine/base/json.h"

using BookFiles = std::map<std::pair<std::string, std::string>, std::string>;  // by list and entry

// Throws a std::runtime_error that names file, entry and member for what is misspelt, missing or of the wrong
// kind, and for names that lead nowhere: a match would break on them. A gun with a fault is logged and left
// out, as the economy does with its weapon.
void CheckBook(Json& lists, const BookFiles& files);
std::string PlaceInBook(const BookFiles& files, const std::string& list, const std::string& name);

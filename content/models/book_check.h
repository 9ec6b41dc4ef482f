// Checks the structure of the model book. README.md explains the members.
#pragma once

#include "engine/base/json.h"

// The file that defines each entry; key: list and name of the entry.
using BookFiles = std::map<std::pair<std::string, std::string>, std::string>;

// Throws a std::runtime_error with file, entry and member if something is misspelt, missing, of the wrong
// type, or refers to something unknown: otherwise, it would break a match. Only guns with mistakes are logged
// and left out, as the economy does with their weapons.
void CheckBook(Json& lists, const BookFiles& files);
std::string PlaceInBook(const BookFiles& files, const std::string& list, const std::string& name);

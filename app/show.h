// Opens a single scene, menu page or level, for looking at it during development.
#pragma once

#include <string>

// Returns false if nothing has this name: no scene, no page template and no file in content/levels.
bool ShowAlone(const std::string& name);
bool IsAllShown();  // false while it is still opening
void CheckShown();  // throws a std::runtime_error if the menu lacks the page or a button

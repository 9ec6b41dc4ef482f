// Opens one scene, menu page or level alone, for engineers who want to look at it.
#pragma once

#include <string>

// False when nothing has this name: neither a scene, nor the resource path of a page's template, nor a file
// of content/levels.
bool ShowAlone(const std::string& name);
bool IsAllShown();  // false while what it opens is on its way

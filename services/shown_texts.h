// Texts written by one player and shown to others.
#pragma once

#include "engine/base/json.h"

// False for control characters, invisible characters, and those that change the direction of writing.
bool IsReadable(char32_t character);
bool IsBlank(char32_t character);

// Removes unreadable characters, then shortens the text to `longest` characters.
std::string ReadableText(const std::string& text, std::size_t longest);

// Does the same with all texts of a record, and drops members with unreadable names.
Json ReadableTexts(Json record);

// Whether the text may name a kill sign's picture or colour.
bool IsSignName(std::string_view text);

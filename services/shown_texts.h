// Texts that one player writes and others see.
#pragma once

#include "engine/base/json.h"

// False for control characters, letters that nobody sees, and those that turn the direction of writing.
bool IsReadable(char32_t character);
bool IsBlank(char32_t character);

std::string ReadableText(const std::string& text,
                         std::size_t longest);  // without the rest; cut, in characters

// The record with readable texts alone, none of them long.
Json ReadableTexts(Json record);

// A sign or its colour: the name of a picture, or six digits.
bool IsSignName(std::string_view text);

// Arabic texts for widgets that draw letter by letter: joined into their contextual forms, without diacritic
// marks, with Western digits. The order stays as it is read; the widgets turn each line round once they have
// broken it.
#pragma once

std::string ShapeArabic(std::string_view text);
bool HasArabic(std::string_view text);

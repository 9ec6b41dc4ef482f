// Arabic texts for widgets that draw letter by letter from the left: letters joined into their contextual
// forms, in visual order, without diacritic marks, with Western digits.
#pragma once

std::string ShapeArabic(std::string_view text);

// A line of Arabic for widgets that draw from the left.
#pragma once

// Letters run from the right; words in Latin letters, numbers, placeholders and marks keep their own order.
std::u32string InVisualOrder(const std::u32string& line);

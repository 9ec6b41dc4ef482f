// Arabic letters in the forms that they take beside each other, without diacritic marks, with Western digits.
// The layout of texts does it with all that is shown; what is joined already stays as it is. So does the
// order: lines are turned round once they are broken.
#pragma once

std::string ShapeArabic(std::string text);

// Replaces Arabic letters with the forms that they take next to each other, removes diacritics, and uses
// Western digits. Text layout calls this for all texts. Letters that are already joined don't change. Neither
// does their order: lines are reversed later, after they have been broken.
#pragma once

std::string ShapeArabic(std::string text);

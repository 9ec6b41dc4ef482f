// Writing into the widgets of a page that may lack some of them.
#pragma once

#include "engine/ui/text.h"

// What stands there already is left alone, so it may be called in each frame.
inline void WriteText(const Ref<Text>& text, const std::string& words) {
  if (text && text->text != words) text->text = words;
}
inline void WriteText(const Ref<Text>& text, std::int64_t number) {
  WriteText(text, std::to_string(number));
}

inline void Show(const Ref<SceneObject>& object, bool shown) {
  if (object) object->SetActive(shown);
}

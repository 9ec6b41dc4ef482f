// Functions for pages whose widgets may be null.
#pragma once

#include "engine/ui/text.h"

// Changes nothing if the text is already there, so this can be called in each frame.
inline void WriteText(const Ref<Text>& text, const std::string& words) {
  if (text && text->text != words) text->text = words;
}
inline void WriteText(const Ref<Text>& text, std::int64_t number) {
  WriteText(text, std::to_string(number));
}

inline void Show(const Ref<SceneObject>& object, bool shown) {
  if (object) object->SetActive(shown);
}

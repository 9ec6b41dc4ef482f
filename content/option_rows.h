// The rows of the options' pages, from top to bottom: a name at the left, and what is chosen at the right.
#pragma once

#include "content/pieces.h"
#include "game/menu/options/on_off.h"

class OptionRows {
 public:
  static constexpr float kRow = Pieces::kFinger, kGap = 12;
  static constexpr float kValueWidth = 160;

  explicit OptionRows(SceneObject& panel) : panel_(panel) {}

  SceneObject& Next(const std::string& key);  // with its name alone
  Slider& AddSlider(const std::string& key, float lowest, float highest, Ref<Text>& value);  // whole numbers
  OnOff AddSwitch(const std::string& key, std::function<void(bool)> choose);

  // At the row's right, counted from its edge. Where it leads nowhere, a faint picture stands in its place.
  static TwoStatesObject AddArrow(SceneObject& row, const std::string& name, float fromRight,
                                  const std::string& picture, std::function<void()> press);

 private:
  SceneObject& panel_;
  float top_ = 0;
};

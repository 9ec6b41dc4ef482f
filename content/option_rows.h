// Rows for the options pages, added from top to bottom. Each has a name on the left and a control on the
// right.
#pragma once

#include "content/pieces.h"
#include "game/widgets/on_off.h"

class OptionRows {
 public:
  static constexpr float kRow = Pieces::kFinger, kGap = 12;
  static constexpr float kValueWidth = 160;

  explicit OptionRows(SceneObject& panel) : panel_(panel) {}

  SceneObject& Next(const std::string& key);  // adds a row that only has its name
  // For whole numbers.
  Slider& AddSlider(const std::string& key, float lowest, float highest, Ref<Text>& value);
  OnOff AddSwitch(const std::string& key, std::function<void(bool)> choose);

  // Adds an arrow button to the row's right part. `fromRight` is its distance from the row's edge. While it
  // is disabled, a fainter picture is shown instead.
  static TwoStatesObject AddArrow(SceneObject& row, const std::string& name, float fromRight,
                                  const std::string& picture, std::function<void()> press);

 private:
  SceneObject& panel_;
  float top_ = 0;
};

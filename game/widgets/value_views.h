// Widgets that show a value and keep it up to date.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/scroll_bar.h"
#include "engine/ui/text.h"

enum class CurrencyType { Gold, Credits, Real, Free };

// Shows the player's balance in one currency.
class CurrencyValueView : public Component {
 public:
  CurrencyType type = CurrencyType::Gold;  // must be Gold or Credits
  Ref<Text> currencyValueText;

  int Value() const { return value; }

 protected:
  void WhenEnabled() override;

 private:
  const char* CurrencyCode() const;  // null if the type has no balance
  void OnVirtualCurrencyChanged(const std::string& code);
  int value = 0;
};

// A progress bar controlled by two texts: "30" of "120" fills a quarter.
class FillProgressImage : public Component {
 public:
  Ref<Image> progressImage;       // optional
  Ref<ScrollBar> progressScroll;  // optional
  Ref<Text> currentValueText, maxValueText;
  float updateInverval = 0.1f;  // seconds

 protected:
  void EachFrame() override;

 private:
  void UpdateProgress();
  Routine ShowOnScroll(float share);
  float time = std::numeric_limits<float>::infinity();
};

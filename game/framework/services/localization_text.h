// Binds a text to a key: it follows the player's language.
#pragma once

#include "engine/base/text.h"
#include "engine/scene/component.h"

class Text;
class TextMesh;

class LocalizedText : public Component {
 public:
  virtual void ChangeLanguageCommand() = 0;  // at the start, and whenever the player chooses another language

 protected:
  void WhenStarted() override;
};

// Until a key is chosen, the text that stands in the widget is the key.
//
//   With<LocalizationTextUI>(*view.title).SetLocalizationKey("shop_title");
class LocalizationTextUI : public LocalizedText {
 public:
  const std::string& LocalizationKey() const { return _localizationKey; }
  void SetLocalizationKey(const std::string& key);  // shown at once

  // For the numbered placeholders of the text. They stay when the language or the key changes.
  template <class... Args>
  void SetParameters(const Args&... args) {
    parameters = [values = std::make_tuple(Kept<Args>(args)...)](const std::string& pattern) {
      return std::apply([&](const auto&... one) { return Format(pattern, one...); }, values);
    };
    UpdateText();
  }
  void StayLeft();  // Arabic words, too: they belong to what stands at their left

  void ChangeLanguageCommand() override;
  void UpdateText();

 protected:
  void WhenCreated() override;
  virtual std::string GetKey() const;

 private:
  template <class T>
  using Kept = std::conditional_t<std::is_convertible_v<const T&, std::string_view>, std::string, T>;
  Text* UiText() const;
  void BeginOnItsSide(Text& shown);

  static constexpr const char* nullKey = "null";  // none chosen yet
  std::string _localizationKey = nullKey, text;
  bool movedToRight = false, staysLeft = false;
  std::function<std::string(const std::string& pattern)> parameters;
};

// The same for a text that stands in the world.
class LocalizationTextMesh : public LocalizedText {
 public:
  void ChangeLanguageCommand() override;

 protected:
  virtual std::string GetKey() const;

 private:
  std::string _localizationKey;
};

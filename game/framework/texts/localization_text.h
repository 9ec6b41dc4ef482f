// Shows the text of a key in the player's language.
#pragma once

#include "engine/base/text.h"
#include "engine/scene/component.h"

class Text;
class TextMesh;

class LocalizedText : public Component {
 public:
  // Called at the start and whenever the player changes the language.
  virtual void ChangeLanguageCommand() = 0;

 protected:
  void WhenStarted() override;
};

// Until you set a key, the widget's own text is the key.
//
//   With<LocalizationTextUI>(*view.title).SetLocalizationKey("shop_title");
class LocalizationTextUI : public LocalizedText {
 public:
  const std::string& LocalizationKey() const { return _localizationKey; }
  void SetLocalizationKey(const std::string& key);  // updates the text immediately

  // Fills the numbered placeholders of the text. The values are kept when the language or the key changes.
  template <class... Args>
  void SetParameters(const Args&... args) {
    parameters = [values = std::make_tuple(Kept<Args>(args)...)](const std::string& pattern) {
      return std::apply([&](const auto&... one) { return Format(pattern, one...); }, values);
    };
    UpdateText();
  }
  void StayLeft();  // keeps Arabic text left-aligned: for words that belong to something on their left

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

  static constexpr const char* nullKey = "null";  // means that no key is set yet
  std::string _localizationKey = nullKey, text;
  bool movedToRight = false, staysLeft = false;
  std::function<std::string(const std::string& pattern)> parameters;
};

// The same for a text in the 3D world.
class LocalizationTextMesh : public LocalizedText {
 public:
  void ChangeLanguageCommand() override;

 protected:
  virtual std::string GetKey() const;

 private:
  std::string _localizationKey;
};

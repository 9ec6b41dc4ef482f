/*
 * Keeps the texts of widgets and of the 3D world in the player's language. Each component fetches
 * its text when it starts and again whenever the language event is raised. A widget keeps the
 * fetched pattern apart from what it shows, so that parameters can be filled in anew, and then
 * aligns the result to suit its script.
 */
#include "game/framework/texts/localization_text.h"

#include "engine/ui/text.h"
#include "engine/ui/visual_order.h"
#include "game/framework/texts/localization.h"

void LocalizedText::WhenStarted() {
  Localization::Instance()->OnChangeLanguageEvent.Add(this, &LocalizedText::ChangeLanguageCommand);
  ChangeLanguageCommand();
}

// Sets the text before WhenStarted. Otherwise, the first frame could show the key.
void LocalizationTextUI::WhenCreated() {
  if (!GetKey().empty()) ChangeLanguageCommand();
}

Text* LocalizationTextUI::UiText() const {
  return Get<Text>();
}

std::string LocalizationTextUI::GetKey() const {
  const Text* shown = UiText();
  return shown ? shown->text : std::string();
}

void LocalizationTextUI::SetLocalizationKey(const std::string& key) {
  if (key == _localizationKey) return;
  _localizationKey = key;
  ChangeLanguageCommand();
}

void LocalizationTextUI::StayLeft() {
  staysLeft = true;
  UpdateText();
}

void LocalizationTextUI::ChangeLanguageCommand() {
  // Must happen before UpdateText overwrites the widget, because from then on the widget holds the
  // translation and no longer the key.
  if (_localizationKey == nullKey) _localizationKey = GetKey();
  if (_localizationKey.empty()) {
    text.clear();
  } else if (Localization::TestMode()) {
    text = "~" + _localizationKey;
  } else {
    text = Localization::GetValue(_localizationKey, {});
  }
  UpdateText();
}

void LocalizationTextUI::UpdateText() {
  Text* shown = UiText();
  if (!shown) return;
  shown->text = parameters ? parameters(text) : text;
  BeginOnItsSide(*shown);
}

// Aligns Arabic text to the right, unless it is centred or there already. Moves it back for other languages.
void LocalizationTextUI::BeginOnItsSide(Text& shown) {
  using enum Anchor;
  const bool right = !staysLeft && BeginsAtRight(shown.text);
  constexpr std::pair<Anchor, Anchor> kSides[]{{TopLeft, TopRight}, {Left, Right}, {BottomLeft, BottomRight}};
  // Text that was not moved here keeps its alignment, so a label designed for the right stays
  // there in English.
  if (!right && !movedToRight) return;
  for (const auto& [left, other] : kSides) {
    if (shown.alignment != (right ? left : other)) continue;
    // TopLeft becomes TopRight for Arabic and, thanks to movedToRight, TopLeft again for English.
    // Centred anchors match no pair and stay.
    shown.alignment = right ? other : left;
    movedToRight = right;
    return;
  }
}

std::string LocalizationTextMesh::GetKey() const {
  return Get<TextMesh>()->text;
}

void LocalizationTextMesh::ChangeLanguageCommand() {
  auto* textMesh = Get<TextMesh>();
  if (!textMesh) return;
  if (_localizationKey.empty()) _localizationKey = GetKey();
  Localization::Instance()->LocalizeTextMesh(textMesh, _localizationKey, _localizationKey);
}

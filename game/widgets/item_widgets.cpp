/*
 * Fills small item views from values that callers pass in; the widgets look up pictures and texts
 * but don't decide what is better or rarer.
 */
#include "game/widgets/item_widgets.h"

#include "engine/base/text.h"
#include "engine/storage/picture.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/account/catalogue/pictures.h"
#include "game/framework/texts/localization.h"
#include "game/framework/texts/localization_text.h"

void PreviewIcon::UpdateView(const std::string& icon, bool weapon) {
  // An empty name is an error only for other items; a weapon goes on and may lose its image.
  if (icon.empty() && !weapon) return Log::Warning("PreviewIcon.UpdateView() icon can not be null");
  auto& sprite = With<Image>(Owner()).sprite;
  auto picture = PictureOf(icon);
  if (picture || weapon) sprite = std::move(picture);
}

void RarityView::UpdateView(int current) {
  // Switches the others off in the same pass. A rarity outside the list, such as -1, hides them
  // all.
  for (int i = 0; i < std::ssize(rarityFXes); ++i) rarityFXes[i]->SetActive(i == current);
}

void ItemRatioView::UpdateView(int current, int indication, bool locked) {
  lockedState->SetActive(locked);
  // Exactly one of the two states is on, and only its text is written; the hidden one keeps its
  // old number.
  unlockedState->SetActive(!locked);
  (locked ? lockedRatioText : unlockedRatioText)->text = ToText(current);
  // Zero hides both arrows, as for an item of equal strength.
  moreIndicator->SetActive(indication > 0);
  lessIndicator->SetActive(indication < 0);
}

void NameBoth(LocalizationTextUI& text, const std::string& of, const std::string& name) {
  text.SetLocalizationKey("store_name_of");
  // Both keys are translated first, because the pattern takes finished texts.
  text.SetParameters(Localization::GetValue(of, {}), Localization::GetValue(name, {}));
}

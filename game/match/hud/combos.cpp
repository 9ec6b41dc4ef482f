/*
 * Adds messages to the HUD's stack. Both public methods pass a template and a text to AddItem,
 * which creates the object below StackPanel and fills in its title.
 */
#include "game/match/hud/combos.h"

#include "engine/base/text.h"
#include "engine/scene/template.h"
#include "engine/ui/text.h"
#include "game/framework/texts/localization.h"

void CombosController::AddComboItem(const std::string& text) {
  AddItem(ComboItemPrefab, text);
}

void CombosController::AddComboNewWaveItem(int waveNumber) {
  AddItem(ComboNewWaveItemPrefab,
          Format(Localization::Instance()->GetValueByKey("title_wave_number"), waveNumber));
}

void CombosController::AddItem(const std::shared_ptr<Template>& prefab, const std::string& text) {
  SceneObject& item = Instantiate(*prefab, &View().StackPanel->Owner());
  // As the first sibling, it pushes the older messages down.
  item.SetSiblingIndex(0);
  item.Get<ComboItem>()->TitleText->text = "<b>" + text + "</b>";
}

// The messages that praise the local player, and those that announce a wave of monsters.
#pragma once

#include "game/framework/core/ui_controller.h"

class Template;
class Text;
class Widget;

class ComboItem : public Component {
 public:
  Ref<Text> TitleText;
};

class CombosView : public UIView {
 public:
  Ref<Widget> StackPanel;  // the newest message is at the top
};

// Messages destroy themselves after a while.
class CombosController : public UIController<CombosView> {
 public:
  std::shared_ptr<Template> ComboItemPrefab, ComboNewWaveItemPrefab;

  void AddComboItem(const std::string& text);
  void AddComboNewWaveItem(int waveNumber);

 private:
  void AddItem(const std::shared_ptr<Template>& prefab, const std::string& text);
};

// The player's character: who he is, his hair, beard and headgear, and their tones.
#pragma once

#include "engine/ui/button.h"
#include "game/menu/equipment/equipment_list.h"
#include "game/menu/equipment/tried_loadout.h"

class CharacterSwipeForRotation;
class EquipmentLoadoutController;
class Slider;

// A character, a universe, a hairstyle…
class CustomizationItem : public EquipmentItem {
 public:
  Event<Ref<CustomizationItem>> OnItemClick;
  std::shared_ptr<CustomizationDataItem> DataItem;

  void UpdateView(std::shared_ptr<CustomizationDataItem> item, const std::string& picture);
  void ShowState(bool isWorn, bool isSelected, bool isLocked);

 protected:
  void WhenEnabled() override;

 private:
  void OnToggleButtonClick() { OnItemClick.Raise(this); }
};

class EquipmentCustomizationView : public MenuPageView {
 public:
  Event<> OnBtnChooseClickEvent, OnBtnGetNowClickEvent, OnBtnPacksClickEvent;
  Event<int> OnTabClickEvent;
  Ref<EquipmentLoadoutController> _loadOutController;
  std::vector<Ref<ToggleButton>> tabs;  // in the order of EquipmentCustomizationController::Part
  Ref<ScrollView> scrollRect;
  Rows<CustomizationItem> universes, items;
  Ref<SceneObject> UniverseLocked;  // stands in the figure's place
  Ref<SceneObject> ownArmour;       // says why the one just chosen is less protected
  Ref<Slider> HairSlider, BeardSlider;
  // What can be done with the selected one. One of them is shown.
  Ref<SceneObject> btnReady, btnChoose, btnPacks, btnLocked;
  Ref<Button> btnGetNow, btnGetNowCredits;  // for Golds, for Credits
  Ref<Text> GetNowPrice, GetNowCreditsPrice;
  Ref<LocalizationTextUI> lockedText;  // which level is needed

  void OnTabClick(int part) { OnTabClickEvent.Raise(part); }
  void OnBtnChooseClick() { OnBtnChooseClickEvent.Raise(); }
  void OnBtnGetNowClick() { OnBtnGetNowClickEvent.Raise(); }
  void OnBtnPacksClick() { OnBtnPacksClickEvent.Raise(); }
  void ShowButton(const Ref<SceneObject>& button);  // alone
};

class EquipmentCustomizationController : public MenuPageController<EquipmentCustomizationView> {
 public:
  enum class Part { Characters, Hair, Beard, Accessories };
  Ref<::Customization> Customization;  // the figure that the pages share
  Ref<CharacterSwipeForRotation> characterSwipeForRotation;
  Ref<SceneObject> notices;  // would cover the figure, and are hidden meanwhile

  void OnHairToneValueChanged(float value);
  void OnBeardToneValueChanged(float value);

 protected:
  void OnCreate() override;
  void _OnEnable() override;
  void _OnDisable() override;

 private:
  using Item = std::shared_ptr<CustomizationDataItem>;

  TriedLoadout Worn() const;
  void PlaceFigure();
  void ShowPart(int part);
  void ShowUniverse(const std::string& icon);
  void ShowFigure(bool isThere);
  void FillUniverses();
  void FillItems();
  std::vector<Item> ItemsOfPart() const;
  const CustomizationCharacter::BodyPart& BodyPart() const;
  void Select(const Item& item);
  void ShowTried();
  void UpdateStates();
  void SwitchBottomButtons();
  void SetTone(float BaseCustomizationSet::*tone, float value);
  void StoreTones();
  void OnItemClick(const Ref<CustomizationItem>& tile) { Select(tile->DataItem); }
  void OnUniverseClick(const Ref<CustomizationItem>& tile) { ShowUniverse(tile->DataItem->UniverseIcon); }
  void OnTrialEnded(const ItemProgress::Id&);
  void OnBuyPack() { UpdateStates(); }
  void OnChooseBtn();
  void OnGetNowBtn();
  void OnPacksBtn();

  std::optional<TriedLoadout> tried;
  Part part = Part::Characters;
  std::string currentUniverse;  // its picture
  Item selected;
  bool setsTones = false;                                             // code moves the sliders
  inline static Own::Kept<std::map<std::string, TriedLoadout>> kept;  // what each character wore last
};

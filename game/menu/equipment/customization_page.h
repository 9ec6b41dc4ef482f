// The page for the player's character: who they are, their hair, beard and headgear, and the colours of hair
// and beard.
#pragma once

#include "engine/ui/button.h"
#include "game/menu/equipment/equipment_list.h"
#include "game/menu/equipment/tried_loadout.h"

class CharacterSwipeForRotation;
class EquipmentLoadoutController;
class Slider;

// A list's row for a character, a universe, a hairstyle and so on.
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
  Ref<SceneObject> UniverseLocked;  // replaces the character if the universe has none yet
  Ref<SceneObject> ownArmour;       // explains why the character just chosen has less protection
  Ref<Slider> HairSlider, BeardSlider;
  // Actions for the selected item. Only one of these is shown.
  Ref<SceneObject> btnReady, btnChoose, btnPacks, btnLocked;
  Ref<Button> btnGetNow, btnGetNowCredits;  // buy the item for Golds or for Credits
  Ref<Text> GetNowPrice, GetNowCreditsPrice;
  Ref<LocalizationTextUI> lockedText;  // says which level is required

  void OnTabClick(int part) { OnTabClickEvent.Raise(part); }
  void OnBtnChooseClick() { OnBtnChooseClickEvent.Raise(); }
  void OnBtnGetNowClick() { OnBtnGetNowClickEvent.Raise(); }
  void OnBtnPacksClick() { OnBtnPacksClickEvent.Raise(); }
  void ShowButton(const Ref<SceneObject>& button);  // hides the others; null hides all
};

class EquipmentCustomizationController : public MenuPageController<EquipmentCustomizationView> {
 public:
  enum class Part { Characters, Hair, Beard, Accessories };
  Ref<::Customization> Customization;  // the character that the pages share
  Ref<CharacterSwipeForRotation> characterSwipeForRotation;
  Ref<SceneObject> notices;  // hidden while the page is open, since they would cover the character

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
  void SetTone(float BaseCustomizationSet::* tone, float value);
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
  std::string currentUniverse;  // identified by its picture
  Item selected;
  bool setsTones = false;  // true while code moves the sliders, not the player
  inline static Own::Kept<std::map<std::string, TriedLoadout>> kept;  // what each character last wore
};

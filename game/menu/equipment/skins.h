// The skins of a weapon or a piece of armour. The player can try them on, buy them and apply them.
#pragma once

#include "engine/base/event.h"
#include "game/framework/core/ui_controller.h"
#include "game/menu/parts/rows.h"
#include "game/menu/upgrades/item_progress.h"
#include "services/backend/records/item_settings.h"

class DragWeaponPreview;
class LocalizationTextUI;
class ScrollView;
class Text;

class SkinItem : public Component {
 public:
  Ref<SceneObject> readyTick, locked;
  inline static Event<Ref<SkinItem>> OnItemClick;

  const std::shared_ptr<SkinDataItem>& DataItem() const { return dataItem; }
  void UpdateView(std::shared_ptr<SkinDataItem> skin);
  void ShowState(const std::string& wornUid, const std::string& selectedUid);

 protected:
  void WhenEnabled() override;

 private:
  void OnToggleButtonClick() { OnItemClick.Raise(this); }
  std::shared_ptr<SkinDataItem> dataItem;
};

class EquipmentSkinsView : public UIView {
 public:
  Event<> OnBtnApplyClickEvent, OnBtnUnlockClickEvent, OnBtnGetInPackClickEvent;
  // Actions for the selected skin. Only one of these is shown.
  Ref<SceneObject> btnApplied, btnApply, btnUnlock, btnGetInPack, tournamentSkinHint;
  Ref<Text> UnlockPrice;
  Ref<LocalizationTextUI> skinName;
  Ref<ScrollView> scrollRect;
  Rows<SkinItem> skins;

  void OnBtnApplyClick() { OnBtnApplyClickEvent.Raise(); }
  void OnBtnUnlockClick() { OnBtnUnlockClickEvent.Raise(); }
  void OnBtnGetInPackClick() { OnBtnGetInPackClickEvent.Raise(); }
};

class EquipmentSkinsController : public UIController<EquipmentSkinsView> {
 public:
  // `preview` shows the selected skin. It isn't used for armour: Customization::OnSkinPreviewChanged is
  // raised instead.
  void UpdateView(const ItemProgress::Id& item, const std::vector<std::string>& skinUids,
                  DragWeaponPreview* preview);
  bool HasNewSkins() const { return hasNewSkins; }  // only valid while this list is closed

 protected:
  void _OnEnable() override;
  void _OnDisable() override;

 private:
  using Skin = std::shared_ptr<SkinDataItem>;
  bool IsNew(const SkinDataItem& skin) const;
  Skin Worn() const;
  void FillContentWithItems();
  void ShowStates();
  void SwitchBottomButtons();
  Ref<SceneObject> ButtonFor(const Skin& skin) const;
  void Preview(const SkinDataItem& skin) const;
  void OnItemClick(const Ref<SkinItem>& tile);
  void OnApplyBtn();
  void OnUnlockBtn();
  void OnGetInPackBtn();

  ItemProgress::Id item;
  std::vector<Skin> dataItems;
  Ref<DragWeaponPreview> currentPreview;
  Skin selected, beingBought;
  bool hasNewSkins = false;
};

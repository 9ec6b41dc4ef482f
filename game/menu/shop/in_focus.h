// One weapon on the store's first page, to be turned and bought: the first of a list that the player doesn't
// own.
#pragma once

#include "game/menu/shell/menu_page.h"
#include "services/backend/records.h"

class BuyController;
class DragWeaponPreview;
class LocalizationTextUI;
struct GunInitSettings;

class InFocusView : public UIView {
 public:
  Ref<LocalizationTextUI> Name, Desc;
  Ref<SceneObject> PreviewContainer;
  Ref<::DragWeaponPreview> DragWeaponPreview;
  Ref<SceneObject> _btnGetInCrates, _btnGetInPack;  // one of these, or the buy button
  Ref<BuyController> _buyController;

  Event<> OnGetInPackClickEvent;
  void OnGetInPackClick() { OnGetInPackClickEvent.Raise(); }
};

class InFocusController : public UIController<InFocusView> {
 protected:
  void _OnEnable() override;

 private:
  // What is offered: a skin with the weapon that wears it, or a thing by itself.
  struct Offer {
    const CatalogItem *item = nullptr, *skin = nullptr;
  };
  void GetLoadedData();
  static Offer FindOffer(const std::string& id);
  static bool IsOwned(const Offer& offer);
  void CreateItem(const Offer& offer);
  void ShowPreview(const GunInitSettings& gun, const Offer& offer);
  void ShowButton(const Offer& offer);
  void OnGetInPack();

  std::string wanted;  // the skin's id, or the item's
};

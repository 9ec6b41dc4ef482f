// The featured weapon on the store's first page, which the player can turn and buy. Shows the first one in a
// list that the player doesn't own.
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
  // Shown instead of the buy button if the item is only available in crates or packs.
  Ref<SceneObject> _btnGetInCrates, _btnGetInPack;
  Ref<BuyController> _buyController;

  Event<> OnGetInPackClickEvent;
  void OnGetInPackClick() { OnGetInPackClickEvent.Raise(); }
};

class InFocusController : public UIController<InFocusView> {
 protected:
  void _OnEnable() override;

 private:
  // A weapon with the skin that is offered for it, or an item without a skin.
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

  std::string wanted;  // the skin's id or, without a skin, the item's
};

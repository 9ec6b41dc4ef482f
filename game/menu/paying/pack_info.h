// Shows the contents of a pack, and a button that buys it.
//
//   ShowPopup<PopupPackInfoView>([&](auto& popup) { popup.ShopItemsData = item; });
#pragma once

#include "game/framework/core/popup_manager.h"
#include "game/menu/parts/reward_item_data.h"
#include "game/menu/parts/rows.h"

class BuyController;
class ScrollView;

class PopupPackInfoView : public HidingPopupView {
 public:
  // The pack. Set this before showing the popup.
  std::shared_ptr<::ShopItemsData> ShopItemsData = std::make_shared<::ShopItemsData>();

  Ref<LocalizationTextUI> _title, _desc;
  Ref<Image> _image;
  Rows<RewardItemData> items;  // the pack's contents
  Ref<ScrollView> _scroll;     // contains the items
  Ref<::BuyController> BuyController;

  void Close() override;

 protected:
  void WhenEnabled() override;

 private:
  void OnBought();
  void Redraw();
  void CountLuxuryPack() const;
};

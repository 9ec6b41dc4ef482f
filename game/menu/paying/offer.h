// Shows products that the advertising service offers, in the game's own style, one tile each.
#pragma once

#include "game/framework/core/popup_manager.h"
#include "game/menu/parts/rows.h"
#include "services/adverts/adverts.h"

class Button;
class RewardItemData;
class Text;

class OfferItem : public Component {
 public:
  Ref<RewardItemData> product;
  Ref<Button> buy;
  Ref<Text> price;
};

// Calls `choose` exactly once: with the id of the chosen product, or with an empty one if the player closes
// the popup or leaves the scene.
class PopupOfferView : public HidingPopupView {
 public:
  Rows<OfferItem> items;

  void Show(const std::vector<StoreProduct>& products, Adverts::Choice choose);

 protected:
  void WhenDisabled() override;

 private:
  void Choose(std::string productId);

  Adverts::Choice choose_;
};

// Returns false if the scene has no such popup.
bool ShowOffer(const std::vector<StoreProduct>& products, const Adverts::Choice& choose);

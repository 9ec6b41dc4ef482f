// What the advertising service offers, in the game's own look: a tile for each product.
#pragma once

#include "game/menu/parts/rows.h"
#include "game/menu/shell/shell_popups.h"
#include "services/adverts/adverts.h"

class Button;
class RewardItemData;

class OfferItem : public Component {
 public:
  Ref<RewardItemData> product;
  Ref<Button> buy;
  Ref<Text> price;
};

// Answers once: with what the player takes, or with none when he closes it or leaves its scene.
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

// False: this scene has no such popup.
bool ShowOffer(const std::vector<StoreProduct>& products, const Adverts::Choice& choose);

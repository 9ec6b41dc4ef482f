// A tile that sells Golds or Credits for real money.
#pragma once

#include "game/account/purchases/in_apps.h"
#include "game/framework/core/ui_controller.h"

class BuyController;
class Image;
class LocalizationTextUI;
class Text;

class CurrencyItem : public UIView {
 public:
  Ref<Text> GoldCount, CreditsCount;  // only one of them is shown
  Ref<Image> _image;
  Ref<LocalizationTextUI> _bonusCount;
  Ref<SceneObject> bonus;  // the badge around _bonusCount
  Ref<::BuyController> BuyController;

  // `isInPopup`: for the popup that opens when the player can't afford something. It doesn't show what was
  // bought, so that the player can continue immediately.
  void OnFillItem(const InAppPurchase& product, bool isInPopup);
};

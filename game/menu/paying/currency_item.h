// A tile that sells Golds or Credits for real money.
#pragma once

#include "game/framework/core/ui_controller.h"
#include "game/menu/paying/in_apps.h"

class BuyController;
class Image;
class LocalizationTextUI;
class Text;

class CurrencyItem : public UIView {
 public:
  Ref<Text> GoldCount, CreditsCount;  // the amount; one of them is shown
  Ref<Image> _image;
  Ref<LocalizationTextUI> _bonusCount;
  Ref<SceneObject> bonus;  // the badge around it
  Ref<::BuyController> BuyController;

  // In the popup of who lacks money, nothing is shown for what has come: he goes on with what he wanted.
  void OnFillItem(const InAppPurchase& product, bool isInPopup);
};

// What a video pays for, and what is due again some hours later: a crate, and some Credits.
#pragma once

#include "engine/scene/component.h"

class BuyController;
class SceneObject;
class Text;

class FreeOffer : public Component {
 public:
  std::string mark;  // the item that lies in the inventory until it is due again
  Ref<SceneObject> _enableObj, _disableObj;
  Ref<Text> _timer;  // until then

 protected:
  void WhenEnabled() override { UpdateState(); }
  bool IsDue() const;
  void UpdateState();
};

class AdFreeCredits : public FreeOffer {
 public:
  int credits = 0;  // that the service gives

  void OnBtnBuyClick();

 private:
  void OnVideoWatched();
  void OnAnswer(bool isGranted);
  void ShowPending(bool state) const;
};

// Its buy button rolls and shows what has come.
class AdFreeCrate : public FreeOffer {
 public:
  Ref<::BuyController> BuyController;

 protected:
  void WhenEnabled() override;

 private:
  void OnBtnBuyClick();
};

// An offer that costs watching a video, and is available again a few hours later: a crate or some Credits.
#pragma once

#include "engine/scene/component.h"

class BuyController;
class SceneObject;
class Text;

class FreeOffer : public Component {
 public:
  std::string mark;  // an inventory item that expires when the offer is available again
  Ref<SceneObject> _enableObj, _disableObj;
  Ref<Text> _timer;  // shows the remaining time

 protected:
  void WhenEnabled() override;
  bool IsDue() const;

 private:
  void UpdateState();
};

class AdFreeCredits : public FreeOffer {
 public:
  int credits = 0;  // how many Credits the backend gives

  void OnBtnBuyClick();

 private:
  void OnVideoWatched();
  void OnAnswer(bool isGranted);
  void ShowPending(bool state) const;
};

// Its buy button opens the crate and shows the contents.
class AdFreeCrate : public FreeOffer {
 public:
  Ref<::BuyController> BuyController;

 protected:
  void WhenEnabled() override;

 private:
  void OnBtnBuyClick();
};

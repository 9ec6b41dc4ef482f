// A selection of items that is only sold for one day. The player can replace it earlier, for Golds or by
// watching a video.
#pragma once

#include "engine/base/event.h"
#include "game/framework/core/ui_controller.h"
#include "game/menu/parts/rows.h"

class Button;
class BuyController;
class LocalizationTextUI;
class RewardItemData;
class Text;
struct BackendError;

class BlackMarketItem : public Component {
 public:
  Ref<RewardItemData> look;
  Ref<::BuyController> _buyController;

  // `id` comes from the container's list. "blueprints" stands for blueprints of an item that the player
  // hasn't built yet.
  void OnFillItem(const std::string& id, bool isBought);
};

class BlackMarketView : public UIView {
 public:
  Event<> OnBlackMarketBtnRefreshClickEvent, OnBlackMarketBtnAdsClickEvent;
  std::vector<Rows<BlackMarketItem>> lines;
  Ref<LocalizationTextUI> containerName;
  Ref<Text> TimeTextRemain;
  Ref<Button> btnRefresh;
  Ref<Text> refreshPrice;
  Ref<SceneObject> BtnFreeUnlock;

  void OnBlackMarketRefreshClick() { OnBlackMarketBtnRefreshClickEvent.Raise(); }
  void OnBlackMarketAdsClick() { OnBlackMarketBtnAdsClickEvent.Raise(); }
};

class BlackMarketController : public UIController<BlackMarketView> {
 public:
  int HorizontalItems = 4;

  void Preload() { GetLoadedData(); }  // call this early, so that the shop opens with today's items

 protected:
  void _OnEnable() override;
  void _OnDisable() override;

 private:
  void GetLoadedData();
  void Refill();
  void CreateContainerItems(const std::string& containerId);
  void AddNewContainer(bool replaces);
  void OnAnswer(const BackendError& error, const char* failureKey, bool isByPlayer);
  void Look(bool isLoaded);
  Routine LookAgain();
  std::string AnotherContainer() const;  // a random one, but not the current one; empty if there is none
  void OnBlackMarketRefreshBtn();
  void OnBlackMarketAdsBtn();
  void SetWaiting(bool waits);
  void CoverMenu(bool covers);

  bool isAdding = false;
};

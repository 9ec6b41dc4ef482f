// Featured packs, a page each, which turn by themselves, but not under a pointer: he would buy the next one.
// The last page leads to the crates.
#pragma once

#include "game/menu/parts/rows.h"
#include "game/menu/paying/shop_items_data.h"
#include "game/menu/shell/menu_page.h"

class BuyController;
class Image;
class LocalizationTextUI;
class PageStrip;
class StoreMainPageController;
class Text;

class MainSaleItem : public Component {
 public:
  std::shared_ptr<::ShopItemsData> ShopItemsData;  // none: the way to the crates
  Ref<LocalizationTextUI> _title, _desc;
  Ref<Image> _image;
  Ref<SceneObject> money;  // shown when the pack holds some
  Ref<Text> _goldCount, _creditsCount;

  void OnFillItem(const std::shared_ptr<::ShopItemsData>& pack);
};

// One of the dots that tell which page shows.
class PaginatorItem : public Component {
 public:
  Ref<Image> look;
};

class MainSaleView : public UIView {
 public:
  Ref<PageStrip> ScrollSnap;
  std::shared_ptr<Template> page;  // carries a MainSaleItem
  Rows<PaginatorItem> dots;
  Ref<::BuyController> BuyController;  // sells the page that shows
  Ref<SceneObject> moreInfo;           // lies over its button: what costs money is looked at first
  Ref<SceneObject> toCrates;

  Event<> OnShowInfoClickEvent, OnCratesClickEvent;
  void OnShowInfoClick() { OnShowInfoClickEvent.Raise(); }
  void OnCratesClick() { OnCratesClickEvent.Raise(); }
};

class MainSaleController : public UIController<MainSaleView> {
 public:
  Ref<StoreMainPageController> storePage;

 protected:
  void _OnEnable() override;
  void _OnDisable() override;
  void EachFrame() override;

 private:
  void UpdateScroll();
  MainSaleItem& PageOf(const std::string& id);
  MainSaleItem* CurrentPage() const;
  void UpdateButton();  // it follows the page, but not while it buys
  void NextScreenAnimation();
  void OnShowInfoClick();
  void OnCratesClick();
  void OnPackBuy(const std::string& id);

  OrderedMap<std::string, Ref<MainSaleItem>> pages;  // by pack
  Ref<MainSaleItem> sold;                            // what the button sells now
};

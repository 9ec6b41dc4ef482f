// Featured packs, one on each page. The pages turn by themselves, except under the pointer: otherwise, the
// player could buy the wrong pack by accident. The last page leads to the crates.
#pragma once

#include "game/menu/parts/rows.h"
#include "game/menu/parts/shop_items_data.h"
#include "game/menu/shell/menu_page.h"

class BuyController;
class Image;
class LocalizationTextUI;
class PageStrip;
class StoreMainPageController;
class Text;

class MainSaleItem : public Component {
 public:
  std::shared_ptr<::ShopItemsData> ShopItemsData;  // null on the page that leads to the crates
  Ref<LocalizationTextUI> _title, _desc;
  Ref<Image> _image;
  Ref<SceneObject> money;  // shown if the pack contains Golds or Credits
  Ref<Text> _goldCount, _creditsCount;

  void OnFillItem(const std::shared_ptr<::ShopItemsData>& pack);
};

// One of the dots that show which page is open.
class PaginatorItem : public Component {
 public:
  Ref<Image> look;
};

class MainSaleView : public UIView {
 public:
  Ref<PageStrip> ScrollSnap;
  std::shared_ptr<Template> page;  // must have a MainSaleItem
  Rows<PaginatorItem> dots;
  Ref<::BuyController> BuyController;  // sells the pack on the current page
  // Covers the buy button of packs that cost real money, and opens their details instead.
  Ref<SceneObject> moreInfo;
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
  void UpdateButton();  // makes the buy button sell the current page's pack, except during a purchase
  void NextScreenAnimation();
  void OnShowInfoClick();
  void OnCratesClick();
  void OnPackBuy(const std::string& id);

  OrderedMap<std::string, Ref<MainSaleItem>> pages;  // indexed by the pack's id
  Ref<MainSaleItem> sold;                            // the page whose pack the button currently sells
};

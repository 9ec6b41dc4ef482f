// The contents of the shop's tabs. Each tab fills its rows when it opens, and again after a purchase.
#pragma once

#include "game/menu/parts/rows.h"
#include "game/menu/parts/shop_items_data.h"
#include "game/menu/paying/currency_item.h"

class RarityView;

// --- money ---

class CurrencyTab : public Component {
 public:
  Rows<CurrencyItem> golds, credits;

 protected:
  void WhenEnabled() override;
};

// --- boosts ---

class BoostsItem : public Component {
 public:
  Ref<LocalizationTextUI> _title, _description;
  Ref<Text> _time;  // in hours
  Ref<Image> _image;
  Ref<::BuyController> _buyController;

  void OnFillItem(const BoostInitSettings& boost);
};

class BoostsTab : public Component {
 public:
  Ref<BoostsItem> _boostsItemPack;  // contains both kinds of boost
  Rows<BoostsItem> ExpRow, DmgRow;

 protected:
  void WhenEnabled() override;
};

// --- crates ---

class CrateItem : public Component {
 public:
  Ref<LocalizationTextUI> _title, _description;
  Ref<Image> _image;
  Ref<::RarityView> rarityView;
  // _blueprintItem shows how many blueprints the crate may contain, comingSoon that it isn't sold yet.
  Ref<SceneObject> _blueprintItem, comingSoon;
  Ref<Text> blueprintCount;
  Ref<::BuyController> _buyController;

  void OnFillItem(const std::shared_ptr<CrateInitSettings>& crate);

 protected:
  void WhenEnabled() override;

 private:
  void ShowBlueprints();
  void OnBtnBuyClick();
  CratesContainerType containerType = CratesContainerType::None;
};

class CratesTab : public Component {
 public:
  Ref<CrateItem> free;           // costs watching a video
  Rows<CrateItem> upper, lower;  // sorted by rank, alternating between the two rows

 protected:
  void WhenEnabled() override;
};

// --- packs ---

class PacksItem : public Component {
 public:
  Ref<LocalizationTextUI> _title, _desc;
  Ref<Image> _image;
  Ref<::RarityView> rarityView;
  Ref<SceneObject> money;
  Ref<Text> golds, credits;
  Ref<::BuyController> _buyController;

  void OnFillItem(const PackInitSettings& pack);
  void OnShowInfoClick();

 private:
  std::shared_ptr<ShopItemsData> offer;
};

class PacksTab : public Component {
 public:
  Rows<PacksItem> packs;

 protected:
  void WhenEnabled() override;

 private:
  void Fill();
};

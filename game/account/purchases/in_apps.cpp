/*
 * Builds the products for real money from the economy files and searches them. The files are read
 * on first use into a single list, which KeepOnly shortens and ALL_INAPPS returns. The gold and
 * credit lists are filtered copies, made when they are first asked for, so KeepOnly has to run
 * before that. The lists share their product objects, so a price that the store writes into one
 * shows up in the others too.
 */
#include "game/account/purchases/in_apps.h"

#include "engine/base/text.h"
#include "engine/storage/json_kind.h"
#include "game/account/catalogue/sections.h"

using InApps::List;

namespace {

// The members of the economy's items that matter for selling them.
struct Sale {
  double Money = 0;  // price in US dollars; 0 if it isn't sold for real money
  std::vector<std::string> Banners = {};
  std::string Title = {}, ItemClass = {}, PreviewIcon = {};
  OrderedMap<std::string, int> Currencies = {};
  bool BuyOneTime = true;  // for packs: can only be bought once
  FIELDS(Sale, Money, Banners, Title, ItemClass, PreviewIcon, Currencies, BuyOneTime)
};

void Add(List& list, const std::string& id, const Sale& sale) {
  if (sale.Money == 0) return;
  InAppPurchase product;
  product.ProductID = id;
  product.Dollars = sale.Money;
  product.StoreSpriteName = sale.PreviewIcon;
  product.TitleLocalizationKey = sale.Title;
  if (sale.ItemClass == "Golds") {
    product.GoldValue = sale.Currencies.Get("GD");
    // The title depends on the amount: 500 gold gives the key "500_gc_title".
    product.TitleLocalizationKey = Format("{0}_gc_title", product.GoldValue);
  } else if (sale.ItemClass == "Credits") {
    product.CreditValue = sale.Currencies.Get("CS");
    product.TitleLocalizationKey = Format("{0}_cr_title", product.CreditValue);
  } else if (sale.ItemClass == "Pack" && sale.BuyOneTime) {
    // Any other product, including a pack that can be bought again, stays Consumable.
    product.InAppType = ProductType::NonConsumable;
  }
  product.PromoPlacements = sale.Banners;
  product.IsPromo = !sale.Banners.empty();
  list.push_back(std::make_shared<InAppPurchase>(std::move(product)));
}

// Adds the products that contain a skin. Each weapon has its own banner.
void AddSkins(List& list, const StoreFile::Banners& banners) {
  for (const auto& [weapon, products] : banners.Skins) {
    for (const auto& [shortId, skin] : products) {
      // BuyOneTime keeps its default, so these packs are NonConsumable, and the banner makes them
      // promotional. A weapon "X" gets the banner "bannerInappSkinX".
      Add(list, banners.Prefix + shortId,
          {.Money = banners.Money, .Banners = {"bannerInappSkin" + weapon}, .ItemClass = "Pack"});
    }
  }
}

List All() {
  List all;
  const auto addItems = [&all](const Json& sections) {
    EachItem(sections, [&all](const std::string& id, const Json& members) {
      // An item that can't be read is left out, and the rest are still added.
      if (const auto sale = ReadJson<Sale>(JsonText(members), id)) Add(all, id, *sale);
    });
  };
  const auto products = Resources::ReadFile<StoreFile>("economy/products");
  // Without this file nothing is sold, not even boosts and packs. Either of those two may be
  // missing without affecting the others.
  if (!products) return all;
  addItems(products->Products);
  for (const char* file : {"boosts", "packs"})
    addItems(Resources::ReadFile<Json>(std::string("economy/") + file).value_or(Json::array()));
  AddSkins(all, products->SkinBanners);
  return all;
}

List& Everything() {
  // Filled once, on the first call. The reference isn't const, because KeepOnly removes products
  // from this same list.
  static List list = All();
  return list;
}

// Selects by the given member, which is -1 in products that aren't purely this currency. Nothing
// is sorted here: the result keeps the order in which the items were read.
List Those(int InAppPurchase::* value) {
  List list = InApps::ALL_INAPPS();
  std::erase_if(list, [value](const auto& product) { return product.get()->*value < 0; });
  return list;
}

}

std::string InApps::ShortId(std::string_view productId) {
  const std::string_view prefix = kPrefix;
  return productId.starts_with(prefix) ? std::string(productId.substr(prefix.size())) : "";
}

const List& InApps::GOLD_INAPPS() {
  static const List list = Those(&InAppPurchase::GoldValue);
  return list;
}
const List& InApps::CREDITS_INAPPS() {
  static const List list = Those(&InAppPurchase::CreditValue);
  return list;
}
const List& InApps::ALL_INAPPS() {
  return Everything();
}
// Changes the shared list in place, so don't call it while looping over ALL_INAPPS.
void InApps::KeepOnly(const std::function<bool(const std::string& id)>& isOffered) {
  std::erase_if(Everything(), [&](const auto& product) { return !isOffered(product->ProductID); });
}

OrderedMap<std::string, std::vector<std::string>> InApps::ByPlacement() {
  OrderedMap<std::string, std::vector<std::string>> products;
  for (const auto& product : ALL_INAPPS()) {
    // A product with two banners is listed under both, and one without banners doesn't appear.
    for (const std::string& placement : product->PromoPlacements)
      products[placement].push_back(product->ProductID);
  }
  return products;
}

std::shared_ptr<InAppPurchase> InApps::Find(std::string_view productId) {
  const List& all = ALL_INAPPS();
  // Compares whole ids, including kPrefix, so the result of ShortId won't be found.
  const auto found =
      std::find_if(all.begin(), all.end(), [&](const auto& one) { return one->ProductID == productId; });
  return found == all.end() ? nullptr : *found;
}

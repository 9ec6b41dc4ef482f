/*
 * Builds the table of products in code and hands it out as lists. Each list is a local static,
 * made at the first call and then kept. ALL_INAPPS() starts with the gold and credits bundles and
 * appends boosts, packs and banner products. The lists hold shared pointers, so a bundle in
 * GOLD_INAPPS() is the same object as in ALL_INAPPS(), and a change made through one list shows in
 * the other. ByPlacement() and Find() search the full list on every call.
 */
#include "game/menu/paying/in_apps.h"

#include "engine/base/text.h"

using Category = InAppPurchase::InAppCategory;
using InApps::List;

namespace {

// What offers sell, by the placement that shows it. The ids are registered with the store: also the odd ones.
struct Placement {
  // Ends up in the products' PromoPlacements and so becomes the key in ByPlacement().
  const char* id;
  std::vector<const char*> products;
};
// The order within a row is kept up to the result of ByPlacement(). The ids are written without
// kPrefix, which Product() adds.
const Placement kSkinPlacements[]{
    {"bannerInappSkinRF1", {"bannerskinflamesrf101", "bannerskinreddragrf102", "bannerskingamblerrf103"}},
    {"bannerInappSkinSnx1", {"bannerskinflamessnx101", "bannerskinreddragsnx102", "bannerskingamblersnx103"}},
    {"bannerInappSkinRF2", {"bannerskinreddragrf201", "bannerskinflamesrf202", "bannerskingamblerrf203"}},
    {"bannerInappSkinSnx2",
     {"bannerskinpurpledragsnx201", "bannerskinflamessnx202", "bannerskingamblersnx203"}},
    {"bannerInappSkinRF4", {"bannerskinflamesrf401", "bannerskinreddragrf402", "bannerskingamblerrf403"}},
    {"bannerInappSkinSnx3",
     {"bannerskinreddragsnx301", "bannerskinpurpledragsnx302", "bannerskingamblersnx303"}},
    {"bannerInappSkinRF5", {"bannerskincobrahexrf501", "bannerskingettorf502", "bannerskinpurpledragrf503"}},
    {"bannerInappSkinSnx4",
     {"bannerskincobrahexsnx401", "bannerskingettosnx402", "bannerskinpurpledragsnx403"}},
    {"bannerInappSkinRF6", {"bannerskincamo2rf601", "bannerskinreddragrf602", "bannerskingamblerrf603"}},
    {"bannerInappSkinSnx5", {"bannerskincamo2rf501", "bannerskinreddragsnx502", "bannerskingamblersnx503"}},
    {"bannerInappSkinRF7", {"bannerskinreddragrf701", "bannerskinpurpledragrf702", "bannerskingamblerrf703"}},
    {"bannerInappSkinSnx6",
     {"bannerskinreddragsnx601", "bannerskinpurpledragsnx602", "bannerskingamblersnx603"}},
    {"bannerInappSkinRF8", {"bannerskinreddragrf801", "bannerskinpurpledragrf802", "bannerskingamblerrf803"}},
    {"bannerInappSkinQUORL1",
     {"bannerskinreddragquorl101", "bannerskingamblerquorl102", "bannerskinsantaquorl103"}},
    {"bannerInappSkinQUORL2",
     {"bannerskinflamesquorl201", "bannerskingamblerquorl202", "bannerskinsantaquorl203"}},
    {"bannerInappSkinQUORL3",
     {"bannerskingamblerquorl301", "bannerskinbelcarquorl302", "bannerskinsantaquorl303"}},
    {"bannerInappSkinQUORL4",
     {"bannerskingamblerquorl401", "bannerskinbelcarquorl402", "bannerskinsantaquorl403"}},
};
const Placement kSupplyPlacements[]{
    {"bannerInappSupply", {"bannersupply01", "bannersupply02", "bannersupply03"}},
    {"bannerInappSupplyLoose", {"bannersupply_loose01", "bannersupply_loose02", "bannersupply_loose03"}},
    {"bannerInappSupplyDead", {"bannersupply_dead01", "bannersupply_dead02", "bannersupply_dead03"}},
};

// Leaves GoldValue and CreditValue at -1, so a product counts as a currency bundle only if
// Currency() sets one of them.
std::shared_ptr<InAppPurchase> Product(const std::string& shortId, Category category, ProductType type,
                                       const std::string& titleKey = {}) {
  auto product = std::make_shared<InAppPurchase>();
  product->ProductID = InApps::kPrefix + shortId;
  product->Category = category;
  product->InAppType = type;
  product->TitleLocalizationKey = titleKey;
  return product;
}

// "goldpack02" on: the pictures are one number ahead.
List Currency(Category category, std::initializer_list<int> amounts) {
  const bool isGold = category == Category::Coins;
  List list;
  // The first gold amount, 400, gets the id goldpack02 and the picture item_gold_03; the next,
  // 1000, gets goldpack03 and item_gold_04.
  int number = 2;
  for (const int amount : amounts) {
    auto product = Product(Format(isGold ? "goldpack0{0}" : "creditspack0{0}", number), category,
                           ProductType::Consumable, Format(isGold ? "{0}_gc_title" : "{0}_cr_title", amount));
    (isGold ? product->GoldValue : product->CreditValue) = amount;
    // The increment must follow the formatting of the id above. It gives this picture the higher
    // number and at the same time moves on to the next product's id.
    product->StoreSpriteName = Format(isGold ? "item_gold_0{0}" : "item_credits_0{0}", ++number);
    list.push_back(std::move(product));
  }
  return list;
}

void AddPromo(List& list, std::shared_ptr<InAppPurchase> product, std::vector<std::string> placements) {
  product->IsPromo = true;
  product->PromoPlacements = std::move(placements);
  list.push_back(std::move(product));
}

// The damage boosts carry the titles of the experience boosts.
void AddBoosts(List& list) {
  constexpr const char *kExp = "dexpBoostPacks01", *kDamage = "ddBoostPacks01";
  const auto add = [&](const std::string& shortId, int title, std::vector<std::string> placements) {
    auto product =
        Product(shortId, Category::Boosts, ProductType::Consumable, Format("boost_exp_title_{0}", title));
    product->StoreSpriteName = "item_gold_01";
    AddPromo(list, std::move(product), std::move(placements));
  };
  for (int i = 1; i <= 3; ++i) add(Format("doublexp0{0}", i), i, {kExp});
  for (int i = 1; i <= 3; ++i) add(Format("doubldmg0{0}", i), i, {kDamage});
  // Both packs share the third title and join both placements. They come after the three single
  // boosts there, because ByPlacement() keeps the order of the list.
  for (const char* pack : {"boostpack01", "boostpack01sale"}) add(pack, 3, {kExp, kDamage});
}

void AddPacks(List& list) {
  constexpr auto kTitle = "pack_currency_title";
  // The store sells a non-consumable product only once to each account, unlike packcurrency01,
  // which can be bought again.
  constexpr auto kOnce = ProductType::NonConsumable;
  const auto add = [&](const char* shortId, ProductType type, std::vector<std::string> placements) {
    AddPromo(list, Product(shortId, Category::Packs, type, kTitle), std::move(placements));
  };
  add("packcurrency01", ProductType::Consumable, {"otherPacks01"});
  add("packcustomization01new", kOnce, {"otherPacks01"});
  // A product may belong to several placements. ByPlacement() lists this one under all three,
  // while the full list holds it once.
  add("packquorlluxuryskins01", kOnce, {"otherPacks01", "corranLuxuryWeaponSkins", "quorlPacks012"});
  add("packquorlalternativemelee01", kOnce, {"quorlPacks01"});
  add("packquorlcorranarmor01", kOnce, {"quorlPacks01", "quorlPacks012"});
  add("packquorlpossession01", kOnce, {"quorlPacks01", "quorlPacks012"});
  // Added without AddPromo(), so it has no placement and IsPromo stays false. ByPlacement() leaves
  // it out, but Find() still finds it.
  list.push_back(Product("packvkcustom01", Category::Packs, kOnce, kTitle));
}

// Gives every product of a table the same category and type, and its row's id as the only
// placement. A product that needs several placements can't be described this way.
void AddPlacements(List& list, std::span<const Placement> placements, Category category, ProductType type) {
  for (const Placement& placement : placements) {
    for (const char* shortId : placement.products)
      AddPromo(list, Product(shortId, category, type), {placement.id});
  }
}

List All() {
  // Copies the pointers into a new list, so the additions below don't end up in GOLD_INAPPS().
  List all = InApps::GOLD_INAPPS();
  const List& credits = InApps::CREDITS_INAPPS();
  all.insert(all.end(), credits.begin(), credits.end());
  AddBoosts(all);
  AddPacks(all);
  AddPlacements(all, kSkinPlacements, Category::Skins, ProductType::NonConsumable);
  AddPlacements(all, kSupplyPlacements, Category::Packs, ProductType::Consumable);
  return all;
}

}

const List& InApps::GOLD_INAPPS() {
  // The position of an amount decides its product id, from goldpack02 for 400 to goldpack07 for
  // 25000. Inserting or moving an amount would therefore change the ids of others. The amounts
  // must also ascend, because the popup for missing currency takes the first ones that suffice.
  static const List list = Currency(Category::Coins, {400, 1000, 2000, 5000, 10000, 25000});
  return list;
}
const List& InApps::CREDITS_INAPPS() {
  // The same rules hold here: 2000 is creditspack02 and 120000 is creditspack07.
  static const List list = Currency(Category::Credits, {2000, 5000, 10000, 25000, 50000, 120000});
  return list;
}
const List& InApps::ALL_INAPPS() {
  static const List list = All();
  return list;
}

// Builds a new map at each call. The plain currency bundles have no placements and so don't appear
// in it.
OrderedMap<std::string, std::vector<std::string>> InApps::ByPlacement() {
  OrderedMap<std::string, std::vector<std::string>> products;
  for (const auto& product : ALL_INAPPS()) {
    for (const std::string& placement : product->PromoPlacements)
      products[placement].push_back(product->ProductID);
  }
  return products;
}

// Expects the full id including kPrefix; a short id such as "goldpack02" gives null.
std::shared_ptr<InAppPurchase> InApps::Find(std::string_view productId) {
  const List& all = ALL_INAPPS();
  const auto found =
      std::find_if(all.begin(), all.end(), [&](const auto& one) { return one->ProductID == productId; });
  return found == all.end() ? nullptr : *found;
}

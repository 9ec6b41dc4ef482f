/*
 * Picks one catalogue item to feature and fills the name, description, model and button from it.
 * GetLoadedData runs on enabling and after each load of the player's settings. It goes through the
 * ids of a list, lets FindOffer resolve each one to an item and perhaps a skin, and gives the
 * first that isn't owned to CreateItem. CreateItem also stores the id that OnGetInPack needs
 * later.
 */
#include "game/menu/shop/in_focus.h"

#include "engine/scene/template.h"
#include "game/account/character/player_settings_storage.h"
#include "game/account/own.h"
#include "game/account/wallet.h"
#include "game/framework/texts/localization_text.h"
#include "game/match/weapons/weapon_factory.h"
#include "game/menu/equipment/gun_preview.h"
#include "game/menu/paying/buy_controller.h"
#include "game/menu/paying/pack_offers.h"
#include "game/widgets/item_widgets.h"

namespace {

constexpr const char* kWhenAllIsOwned = "kestrunShooter_weapon_38";

const CatalogItem* InCatalogue(const std::string& id) {
  return Own::Store().GetItemFromCatalog(id);
}
// Empty for items without custom data. These never count as owned and get no preview.
std::optional<GunInitSettings> GunOf(const CatalogItem& item) {
  return item.CustomData.empty() ? std::nullopt : ReadJson<GunInitSettings>(item.CustomData, item.ItemId);
}

}

void InFocusController::_OnEnable() {
  Owner().Root().Get<PlayerSettingsStorage>()->OnDataLoaded.Hear(this, &InFocusController::GetLoadedData);
  View().OnGetInPackClickEvent.Hear(this, &InFocusController::OnGetInPack);
  GetLoadedData();
}

void InFocusController::GetLoadedData() {
  const PackInitSettings* list = FindPack("MainMenuInFocus");
  if (!list) return;
  for (const std::string& id : list->Items) {
    const Offer offer = FindOffer(id);
    if (offer.item && !IsOwned(offer)) return CreateItem(offer);
  }
  // Reached if the list is empty or each of its ids is unknown or owned. The item comes without a
  // skin.
  if (const CatalogItem* last = InCatalogue(kWhenAllIsOwned)) CreateItem({last});
}

// For a skin's id, `item` becomes the weapon it belongs to and `skin` the entry itself. `item` is
// null if the id or the skin's weapon isn't in the catalogue, so callers must check it before
// IsOwned or CreateItem, which dereference it.
InFocusController::Offer InFocusController::FindOffer(const std::string& id) {
  const CatalogItem* item = InCatalogue(id);
  if (!item || item->ItemClass != "Skin") return {item};
  return {InCatalogue(Own::Wallet().GetItemIdBySkinId(id)), item};
}

// Only guns can count as owned here.
bool InFocusController::IsOwned(const Offer& offer) {
  const auto gun = GunOf(*offer.item);
  if (!gun) return false;
  if (offer.skin) {
    // These are the skins still to be had for the weapon, so a skin that isn't among them counts
    // as owned.
    const auto lacking = Own::Wallet().GetActualSkinIdsByWeaponId(offer.item->ItemId);
    return std::ranges::find(lacking, offer.skin->ItemId) == lacking.end();
  }
  return Own::Wallet().HaveWeaponById(gun->GunID) || Own::Wallet().HaveWeaponByItemId(offer.item->ItemId);
}

void InFocusController::CreateItem(const Offer& offer) {
  const CatalogItem& named = offer.skin ? *offer.skin : *offer.item;
  wanted = named.ItemId;
  if (offer.skin) {
    NameBoth(*View().Name, offer.item->DisplayName, named.DisplayName);
  } else {
    View().Name->SetLocalizationKey(named.DisplayName);
  }
  View().Desc->SetLocalizationKey(named.Description);
  if (const auto gun = GunOf(*offer.item)) ShowPreview(*gun, offer);
  ShowButton(offer);
}

void InFocusController::ShowPreview(const GunInitSettings& gun, const Offer& offer) {
  SceneObject& container = *View().PreviewContainer;
  // Goes through a copy, because destroying a child may change the container's own list.
  for (SceneObject* old : std::vector(container.Children())) Destroy(old);
  const auto model = WeaponFactory::GetPreviewGun(gun.GunID);
  if (!model) return;
  SceneObject& shown = Instantiate(*model, &container);
  View().DragWeaponPreview->SetPreview(&shown);
  GunPreview* preview = View().DragWeaponPreview->GetPreview();
  if (!preview) return;
  if (!offer.skin) return preview->UpdateView(gun.GunID);  // with the skin that the player has chosen for it
  const auto skin = ReadJson<SkinDataItem>(offer.skin->CustomData, offer.skin->ItemId);
  if (skin) preview->UpdateView(gun.GunID, *skin);
}

void InFocusController::ShowButton(const Offer& offer) {
  InFocusView& view = View();
  auto item = std::make_shared<ShopItemsData>();
  // Only a skin brings prices along. Without one the offer keeps no prices, and the steps after
  // the return rely on this when they read offer.skin.
  if (offer.skin) item->CurrencyPrices = offer.skin->VirtualCurrencyPrices;
  const bool isConsumable = offer.item->ItemClass == "Medikit" || offer.item->ItemClass == "Grenade";
  // Exactly one of the three buttons is shown. A grenade leads to the crates, a weapon without a
  // skin to the packs, and a skin with a price gets the buy button.
  const bool isForSale = !isConsumable && item->Price();
  view._btnGetInCrates->SetActive(isConsumable);
  view._btnGetInPack->SetActive(!isConsumable && !isForSale);
  view._buyController->Owner().SetActive(isForSale);
  if (!isForSale) return;
  item->type = item->packItemID = "Skin";
  item->packItemCount = 1;
  item->itemID = offer.skin->ItemId;
  item->skinID = offer.item->ItemId;
  view._buyController->CanBought = false;
  view._buyController->Offer(item);
}

void InFocusController::OnGetInPack() {
  ShowPackWith(wanted);
}

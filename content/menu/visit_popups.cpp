/*
 * Puts sample data into the views that a popup carries. FillPopup asks for each view type and
 * skips those that are absent, so the same call serves popups of different kinds. Guns, packs and
 * boosts come from the catalogue, the player's own profile and the store; the rest is mostly fixed
 * here. ShowGun also changes that profile.
 */
#include "content/menu/visit_popups.h"

#include "content/menu/visit_friends.h"
#include "engine/ui/image.h"
#include "game/account/catalogue/find_item.h"
#include "game/account/own.h"
#include "game/account/purchases/in_apps.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/parts/player_profile.h"
#include "game/menu/paying/offer.h"
#include "game/menu/paying/pack_offers.h"
#include "game/menu/paying/store_popups.h"
#include "game/menu/results/award_boxes.h"
#include "game/menu/squad/lobby_popups.h"
#include "game/menu/tournament/tournament_popups.h"
#include "game/menu/upgrades/upgrade_popups.h"
#include "game/menu/welcome/boxes_left.h"
#include "game/widgets/player_sign.h"

namespace {

// Shows the contents of a pack, as an offer or as a reward. The reward has blueprints, too.
void ShowPack(SceneObject& popup) {
  const auto packs = FeaturedPacks();
  if (packs.empty()) return;
  if (auto* offer = popup.Get<PopupPackInfoView>()) offer->ShopItemsData = packs.back();
  // The blueprints come first, then one reward for each line of the pack: a pack with two lines
  // gives three rewards.
  std::vector<CrateOptionItem> rewards{{"kestrunShooter_weapon_38", "", CratesSlotTypes::WeaponBlueprint, 3}};
  for (const ItemsTypeCount& line : packs.back()->itemsType) rewards.push_back(RewardOf(line));
  // Must stay before the next step, which moves the rewards out of the vector.
  if (popup.Get<PopupCrateView>()) OpenCrate(*FindItem<CrateInitSettings>("Crate_league_2"), rewards);
  if (auto* reward = popup.Get<PopupYourRewardView>()) reward->DropedItems = std::move(rewards);
}

// Shows a gun that has been built and upgraded.
void ShowGun(SceneObject& popup) {
  constexpr int kLongbarrel = 16;
  const auto gun = FindItem<GunInitSettings>(kLongbarrel);
  const auto state = Own::Profile()->WeaponOf(kLongbarrel);
  if (!gun || !state) return;
  // Set before either view reads the state. It goes into the player's own profile, even if the
  // popup has neither view.
  state->UpgradeLevel = 2;
  if (auto* upgraded = popup.Get<PopupNewUpgradeLevelView>()) upgraded->UpdateFor(*state, *gun);
  if (auto* built = popup.Get<PopupItemAssembledView>()) built->UpdateFor(*state, *gun);
}

// Shows the same offers as the banner for boosts.
void ShowBoosts(PopupOfferView& popup) {
  StoreController* store = Store::Controller();
  if (!store) return;
  std::vector<StoreProduct> products;
  // Each id of this placement must be a product that the store knows, because the result is
  // dereferenced at once.
  for (const std::string& id : InApps::ByPlacement().Get("dexpBoostPacks01"))
    products.push_back(*store->Product(id));
  // The callback keeps the store's pointer, so the controller must outlive it. An empty id starts
  // no purchase.
  popup.Show(products, [store](const std::string& id) {
    if (!id.empty()) store->InitiatePurchase(id);
  });
}

}

void FillPopup(SceneObject& popup) {
  if (auto* offer = popup.Get<PopupOfferView>()) ShowBoosts(*offer);
  ShowGun(popup);
  ShowPack(popup);
  if (auto* left = popup.Get<PopupBoxesLeftView>())
    left->boxes->UpdateView({.boxes = 3, .opened = {1, 5}, .video = true, .golds = true});
  if (auto* region = popup.Get<PopupMatchRegionView>()) region->Show(Region::eu, Region::us, nullptr);
  if (auto* profile = popup.Get<PopupPlayerProfileView>()) ShowSomebody(*profile);
  if (auto* question = popup.Get<ConfirmAboutPlayerView>())
    question->Show({"Tern", "image_killsign_03", "FF8A2B", nullptr}, {});
  auto* manager = popup.Root().Get<GameOnManager>();
  if (auto* soon = popup.Get<PopupNextTournamentSoonView>()) soon->gameOnManager = manager;
  if (auto* expired = popup.Get<PopupTournamentExpiredView>()) expired->gameOnManager = manager;
}

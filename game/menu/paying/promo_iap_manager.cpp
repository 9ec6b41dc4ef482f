/*
 * Chooses banners, then shows the first one that is allowed and ready. The menu's own banner is
 * chosen by rules for a launch or a return from another scene, while the other requests wait in
 * PopupQueue. Both end in Show, which starts ShowFirstReady, which in turn calls ShowBanner. The
 * state of AdsManager, a running routine, a purchase in progress and the limit on impressions can
 * each hold a banner back. A change of scene stops a routine that is still waiting.
 */
#include "game/menu/paying/promo_iap_manager.h"

#include "engine/base/text.h"
#include "engine/storage/settings.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/account/purchases/purchase_context.h"
#include "game/framework/platform/ads_manager.h"
#include "game/match/player/slots.h"
#include "game/menu/hub/popup_queue.h"
#include "game/menu/parts/your_reward.h"
#include "game/menu/paying/running_boost.h"
#include "services/device/remote_settings.h"

namespace {

constexpr const char* kDecisions = "TotalAdImpressionsCount";
constexpr const char* kLastBoost = "LastBoostBannerType";  // stores a BoostTypes value as a number
constexpr const char* kPacks = "quorlPacks01";
constexpr double kPatience = 10;  // how long to wait for a placement to be ready, in seconds
constexpr int kFewSupplies = 5;

// Running low on either is enough: 4 of "MedKit" and 20 of "Grenade" give true. Without a profile
// the answer is false.
bool LacksSupplies() {
  const auto profile = Own::Profile();
  return profile && (Slots::StockOf(*profile, "MedKit") < kFewSupplies ||
                     Slots::StockOf(*profile, "Grenade") < kFewSupplies);
}

// The numbers must not include 0, since each one is used as a divisor.
bool IsMultipleOf(int count, std::initializer_list<int> numbers) {
  return std::any_of(numbers.begin(), numbers.end(), [count](int number) { return count % number == 0; });
}

// True after every third and every tenth match with a Corran character.
bool IsCorranPackDue() {
  const auto* analytics = AnalyticsManager::Instance();
  const auto& characters = analytics->LastLaunchCharactersName;
  const int matches = analytics->LaunchCorranCount();
  // The test for 0 is needed because 0 would pass as a multiple. Counts of 3, 6, 9 and 10 pass.
  return std::find(characters.begin(), characters.end(), "Corran") != characters.end() && matches != 0 &&
         IsMultipleOf(matches, {3, 10});
}

// Whether to offer skins, depending on how often the player has won and lost. Since 0 is a multiple of every
// number, this is also true for players who haven't won or haven't lost yet.
bool IsSkinDue(MatchResultState result) {
  const int wins = PlayFabManager::Instance()->GetStatistics("NumOfWins"),
            losses = PlayFabManager::Instance()->GetStatistics("NumOfLesions");
  // With 9 wins and 4 losses, a win gives true, because 9 is a multiple of 3, and a loss gives
  // false.
  return IsMultipleOf(wins, {10, 7}) || IsMultipleOf(losses, {10, 7}) ||
         (result == MatchResultState::Win && IsMultipleOf(wins, {3})) ||
         (result == MatchResultState::Lose && IsMultipleOf(losses, {3}));
}

}

void PromoIapManager::OnCreate() {
  Scenes::OnChanged.Add(this, &PromoIapManager::OnSceneChanged);
  RemoteSettings::OnUpdated.Add(this, &PromoIapManager::OnRemoteSettings);
}

PlacementsManager& PromoIapManager::GetPlacementsManager() {
  if (!placementsManager) placementsManager = &Owner().AddChild("PlacementManager").Add<PlacementsManager>();
  return *placementsManager;
}

void PromoIapManager::OnRemoteSettings() {
  // Impressions already counted stay counted: if the new limit is 1 and two banners were shown, no
  // more follow.
  maxAdImpressionsCount = RemoteSettings::GetInt("MaxPromoIapImpressionsCount");
}

void PromoIapManager::OnSceneChanged(const SceneInfo& previous, const SceneInfo& current) {
  // Loading the same scene again isn't a new visit, so it doesn't allow a second banner.
  if (previous.name != current.name) {
    isShowMainSceneBanner = false;
    previousSceneName = previous.name;
  }
  AdsManager::Instance()->SetIsShowing(false);
  StopRoutines();
}

// --- choosing a banner ---

void PromoIapManager::ShowMainSceneBanner() {
  // Nothing has been changed when this returns, so a later call in the same visit can still choose
  // a banner.
  if (isShowMainSceneBanner || !PopupQueue::IsFree() || !IsCanStartShowingAd()) return;
  isShowMainSceneBanner = true;
  // Counts decisions, even those that end without a banner. It must be raised before choosing,
  // because IsBoostDue reads it: a stored 2 becomes 3 here, and a boost is due.
  Settings::SetInt(kDecisions, Settings::GetInt(kDecisions) + 1);
  // The exchange returns the old value, so this is true for the first decision since the start and
  // false afterwards. Just that first banner waits for its placement to become ready.
  const bool isLaunch = !std::exchange(isShowBannerOnlyGameLaunch, true);
  Show(isLaunch ? AfterLaunch() : AfterReturn(), isLaunch);
}

PromoIapManager::Placements PromoIapManager::AfterLaunch() {
  constexpr int kFirstLaunches = 2;  // these launches show no skins or packs
  const int launch = AnalyticsManager::Instance()->LaunchCount();
  // Comes before the check of the launch count, so a boost can appear even on the first two
  // launches. After those, launch 3 brings skins and launch 4 packs.
  if (IsBoostDue()) return {BoostPlacement()};
  if (launch <= kFirstLaunches) return {};
  if (launch % 2 != 0) return GetPlacementsManager().PlacementsSkinsCurrentEquippedWeapons();
  return Own::IsInTournament() ? Placements{kPacks} : Placements{kPacks, "otherPacks01"};
}

// The first rule that applies decides, and its banner is not replaced by a later rule's if it
// can't be shown.
PromoIapManager::Placements PromoIapManager::AfterReturn() {
  constexpr int kMonsterMatches = 2, kLossesInRow = 3;
  if (previousSceneName == "SplashScenes") return {};
  auto* analytics = AnalyticsManager::Instance();
  const MatchResultState result = analytics->LastMatchResult();
  if (result == MatchResultState::None && analytics->LaunchMorkinModeCountForPromoIap() >= kMonsterMatches) {
    // Starts the count anew, so the next banner of this kind takes two more matches.
    analytics->SetLaunchMorkinModeCountForPromoIap(0);
    return {"bannerInappSupplyDead"};
  }
  if (result != MatchResultState::None && LacksSupplies())
    return {result == MatchResultState::Win ? "bannerInappSupply" : "bannerInappSupplyLoose"};
  if (IsBoostDue()) return {BoostPlacement()};
  // The blacklist is checked here so that a player who owns the pack gets a chance at skins.
  // ShowFirstReady would merely skip the placement and show nothing.
  if (IsCorranPackDue() && !GetPlacementsManager().PlacementIsBlackList(kPacks)) return {kPacks};
  const Placements skins = GetPlacementsManager().PlacementsSkinsCurrentEquippedWeapons();
  if (!skins.empty() && IsSkinDue(result)) return skins;
  if (analytics->LosesInRowCount() == kLossesInRow) analytics->SetLosesInRowCount(0);
  return {};
}

// True every third time, unless both boosts are active.
bool PromoIapManager::IsBoostDue() {
  return !Own::IsInTournament() && IsMultipleOf(Settings::GetInt(kDecisions), {3}) &&
         !(RunningBoost(BoostTypes::Dmg) && RunningBoost(BoostTypes::Exp));
}

// Alternates between the two boosts, but skips one that is active.
std::string PromoIapManager::BoostPlacement() {
  const std::string damage = ToText(static_cast<int>(BoostTypes::Dmg));
  const bool wasDamage = Settings::GetText(kLastBoost, damage) == damage;
  // After damage comes experience, unless that is running; after experience comes damage, unless
  // that is running. With nothing stored, damage counts as the last one, so experience is first.
  // IsBoostDue has ruled out that both are running.
  const bool isExperience = wasDamage ? !RunningBoost(BoostTypes::Exp) : bool(RunningBoost(BoostTypes::Dmg));
  Settings::SetText(kLastBoost, isExperience ? ToText(static_cast<int>(BoostTypes::Exp)) : damage);
  return isExperience ? "dexpBoostPacks01" : "ddBoostPacks01";
}

void PromoIapManager::ShowBannerQuorlPacks012() {
  Add({"quorlPacks012"});
}
void PromoIapManager::ShowBannerSkinWeapon(int gunId) {
  const std::string placement = PlacementsManager::GunIdToPlacementId(gunId);
  if (!placement.empty()) Add({placement});
}

// The offer waits for the first page, and the player may equip another weapon until then.
void PromoIapManager::ShowBannerSkinCurrentEquippedWeapons() {
  PopupQueue::Add(PopupQueue::Turn::Offer,
                  [this] { Show(GetPlacementsManager().PlacementsSkinsCurrentEquippedWeapons(), false); });
}

// --- showing a banner ---

bool PromoIapManager::IsCanStartShowingAd() const {
  return !showing && !AdsManager::Instance()->IsShowing() &&
         !OrvantaPurchaseContext::Instance()->IsPurchasing() && adImpressionsCount < maxAdImpressionsCount;
}

void PromoIapManager::Add(Placements placements) {
  PopupQueue::Add(PopupQueue::Turn::Offer, [this, placements] { Show(placements, false); });
}

void PromoIapManager::Show(Placements placements, bool waits) {
  // Checked again because a queued request runs later, when a purchase may be in progress or the
  // limit may have been reached.
  if (!placements.empty() && IsCanStartShowingAd())
    showing = StartRoutine(ShowFirstReady(std::move(placements), waits));
}

// The placements are passed by value because the routine continues after its caller has returned,
// when a reference could be dangling.
Routine PromoIapManager::ShowFirstReady(Placements placements, bool waits) {
  for (const std::string& placement : placements) {
    if (GetPlacementsManager().PlacementIsBlackList(placement)) {
      Log::Warning("IAP Promo: Placement in BlackList: " + placement);
      continue;
    }
    Log::Write(Format("IAP Promo: Start Placement: {0} {1}", placement, Time::RealNow()));
    AnalyticsManager::Instance()->TrackStartShowPromoIAP();
    // Each placement gets its own 10 seconds, so two that never become ready take about 20.
    // Without waiting, those that aren't ready are passed over at once.
    const double end = Time::RealNow() + kPatience;
    while (waits && !Time::RealReached(end) && !Adverts::IsReady(placement)) co_await NextFrame();
    if (ShowBanner(placement)) co_return;
  }
}

bool PromoIapManager::ShowBanner(const std::string& placement) {
  // Frames may have passed since Show made its checks, so another popup or advert can be open by
  // now. Returning false moves on to the next placement.
  if (!Adverts::IsReady(placement) || AdsManager::Instance()->IsShowing() || !PopupQueue::IsFree()) {
    Log::Warning(Format("IAP Promo: {0} PlacementState: {1} {2}", placement,
                        EnumName(Adverts::State(placement)), Time::RealNow()));
    return false;
  }
  Log::Write(Format("IAP Promo: Show Placement: {0} {1}", placement, Time::RealNow()));
  ++adImpressionsCount;
  // Set before the call, so that the callback is the last to change it even if it runs
  // immediately.
  AdsManager::Instance()->SetIsShowing(true);
  Adverts::Show(placement, [](ShowResult) {
    AnalyticsManager::Instance()->TrackShowPromoIAP();
    AdsManager::Instance()->SetIsShowing(false);
  });
  // Purchases from a banner don't use a buy button, so the reward has to be shown here.
  OrvantaPurchaseContext::Instance()->SetOnSuccessPromoPurchaseEvent(
      IfAlive(this, [this](const std::string& productId) { ShowReward(productId); }));
  return true;
}

void PromoIapManager::ShowReward(const std::string& id) {
  const CatalogItem* item = Own::Store().GetItemFromCatalog(id);
  if (!item) return;
  std::vector<CrateOptionItem> rewards;
  for (const ItemsTypeCount& line : ContentsOf(GetAllItemsInContainer(id))) {
    // Currency lines are left out because the amounts are added below from the price table;
    // otherwise they would appear twice.
    if (line.itemType != "Golds" && line.itemType != "Credits") rewards.push_back(RewardOf(line));
  }
  const auto& contents = item->Bundle ? item->Bundle : item->Container;
  // A plain item has neither bundle nor container, so its table is empty and no currency is added.
  const PriceTable currencies = contents ? contents->currencies : PriceTable();
  const auto add = [&](const char* code, CratesSlotTypes type) {
    if (const auto amount = currencies.Get(code); amount > 0)
      rewards.push_back({code, "", type, static_cast<int>(amount)});
  };
  add(PlayerCurrencyType::Golds, CratesSlotTypes::Golds);
  add(PlayerCurrencyType::Credits, CratesSlotTypes::Credits);
  PopupQueue::Add(PopupQueue::Turn::Reward, [rewards = std::move(rewards)] { ShowRewards(rewards); });
}

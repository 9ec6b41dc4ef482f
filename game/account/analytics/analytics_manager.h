// Reports to analytics what players do. Each event has its own method. Some are reported only once per
// installation. The offers and the request for a rating also use the counters.
#pragma once

#include "game/framework/core/singletons.h"

// Declared without its values, which is enough for the parameter of TrackCrateTap. Code that names
// a value needs the full definition.
enum class CratesContainerType;

// Saved between runs by SetLastMatchResult, so a change to these values also affects results that
// are already stored. None means that no result is known.
enum class MatchResultState { Win, Lose, None };
// The names Gun and Armor appear in events, as in "Blaze Gun Apply", so renaming a value changes
// what is reported. None marks an ID that isn't a skin.
enum class SkinType { Gun, Armor, None };
// Selects the events in TrackActionSkin. Tab reports only whether guns or armour were opened; the
// others concern one skin.
enum class SkinActionType { Unlock, Apply, Attempt, Tap, Tab };

// The Track methods end in LogEventParams, directly or through LogEventParamsOnce, and from there
// events enter the queue. LogInApp is the exception: it reports to the social network and leaves
// the queue alone.
class AnalyticsManager : public DontDestroyMonoSingleton<AnalyticsManager> {
 public:
  // LaunchCount and CheckGunSkinCount are 0 until this has run, because it loads them from the
  // settings.
  static void Init();  // called when the application has loaded

  // Counters, saved at every change.
  MatchResultState LastMatchResult();
  void SetLastMatchResult(MatchResultState result);
  // One less than the real number of losses in a row, because the first one isn't counted. A win
  // sets it back to 0.
  int LosesInRowCount() const;
  void SetLosesInRowCount(int count);
  // Raised by RememberDeployed at the first Corran deployment after TrackBattleStart, however many
  // follow.
  int LaunchCorranCount() const;  // number of matches with a Corran character
  void SetLaunchCorranCount(int count);
  int LaunchMorkinModeCountForPromoIap() const;
  void SetLaunchMorkinModeCountForPromoIap(int count);
  // Includes the current run, so it is 1 during the first one.
  int LaunchCount() const { return launchCount; }
  // Set to 0 whenever a skin unlock is reported. Nothing in this class raises it; that is up to
  // callers.
  int CheckGunSkinCount() const { return checkGunSkinCount; }
  void SetCheckGunSkinCount(int count);
  int CheckQGVLuxuryPackCount() const { return checkQGVLuxuryPackCount; }
  void SetCheckQGVLuxuryPackCount(int count);
  // Gets one entry per deployment, so a group can appear several times. Brannoc is never entered.
  // TrackBattleStart empties the list.
  std::vector<std::string> LastLaunchCharactersName;  // groups of the characters used in this match

  // Start, account, tutorial.
  void TrackFirstLaunch() { LogEventParamsOnce("First Launch"); }
  void TrackFacebookLogin() { LogEventParamsOnce("Facebook Login"); }
  void TrackTutorialComplete();
  void TrackAccountCreationSuccess();
  // Reported once per battle number, so leaving the same battle twice gives one event. Initialize
  // calls it for a match that the previous run didn't finish.
  void TrackChurn();

  // Matches.
  void TrackBattle(int battles);  // this and the next three report milestones only
  void TrackPlayerLevel(int level);
  void TrackKills(int kills);
  void TrackBattleStart(int battleNumber);
  // The number isn't used; the call itself marks a win and ends the row of losses.
  void TrackWins(int wins);
  void TrackLose();
  void TrackIPDeployed();  // reports "IP Deployed" last
  // Call it before TrackIPDeployed. Its events would otherwise replace "IP Deployed" as the last
  // one saved, and a match that was quit would go unnoticed.
  void TrackGunDeployed();
  void TrackLevel(int levelId) { LogEventParams("Level", "SnxLevel" + std::to_string(levelId)); }
  void TrackMorkinsWave(int wave) { LogEventParams("Wave " + std::to_string(wave)); }
  void TrackRealPlayersBattle();
  void TrackAllPlayersBattle();
  void TrackMorkinMatchAlone() { LogEventParams("Morkin match alone"); }
  void TrackMorkinMatchCoope() { LogEventParams("Morkin match co-op"); }
  void TrackMorkinFriendsMatchCoope() { LogEventParams("Morkin friends co-op"); }
  void TrackFriendsMatch() { LogEventParams("Friends match"); }
  void TrackFriendsMatchStartFailure() { LogEventParams("Friends match start failure"); }
  void TrackFriendsOffline() { LogEventParams("Friends offline"); }
  void TrackTournamentMatchSuccess() { LogEventParams("Tournament match success"); }
  void TrackTournamentMatchNoOpponents() { LogEventParams("Tournament match no opponents"); }
  void TrackNetworkIssue() { LogEventParams("Network issue"); }
  void TrackChangeLoadoutsAtRespawnPause() { LogEventParams("Change Loadouts at Respawn Pause"); }

  // Results.
  void TrackBtnNext(int page) { LogEventParams("Next " + std::to_string(page)); }
  void TrackOpenBox(int boxes) { LogEventParams("Box " + std::to_string(boxes)); }
  void TrackBtnComplete() { LogEventParams("Complete"); }
  void TrackGetRewardForGold() { LogEventParams("Get Reward for Gold"); }

  // Equipment.
  void TrackItemAssembled() { LogEventParamsOnce("Item Assembled"); }
  void TrackCharacterChanged() { LogEventParamsOnce("Character Changed"); }
  // Once for each value, so every new selection is reported the first time.
  void TrackIPSelected(const std::string& value) { LogEventParamsOnce("IP Selected", value); }
  // Counts its own calls and reports at the second, so call it once per selection.
  void TrackUserMoreThanOneIP();
  void Track2ndSlot(const std::string& type);
  void TrackArmor(const std::string& armorId);
  void TrackTrialArmor() { LogEventParams("Trial Armor"); }
  void TrackTrialWeapon() { LogEventParams("Trial Weapon"); }
  void TrackWeaponItemMenu() { LogEventParams("Weapon Item Menu"); }
  void TrackArmorItemMenu() { LogEventParams("Armor Item Menu"); }
  void TrackInitiateSkinUnlock() { LogEventParams("Initiate Skin Unlock"); }
  // `isCrate` matters only for Unlock. IDs that aren't found, or aren't skins for guns or armour,
  // are ignored.
  void TrackActionSkin(const std::string& skinId, SkinActionType action, bool isCrate);
  void TrackFindMoreTap() { LogEventParams("Find More Tap"); }
  void TrackGoldTap() { LogEventParams("gold tap"); }
  void TrackFirstRifleEquip() { LogEventParamsOnce("First Rifle Equip"); }
  void TrackNewGunNotEnough() { LogEventParams("New gun not enough"); }
  void TrackUpgradeGunNotEnough() { LogEventParams("Upgrade gun not enough"); }
  void TrackNewGunEnough() { LogEventParams("New gun enough"); }
  void TrackUpgradeGunEnough() { LogEventParams("Upgrade gun enough"); }
  void TrackNewArmorNotEnough() { LogEventParams("New armor not enough"); }
  void TrackUpgradeArmorNotEnough() { LogEventParams("Upgrade armor not enough"); }
  void TrackNewArmorEnough() { LogEventParams("New armor enough"); }
  void TrackUpgradeArmorEnough() { LogEventParams("Upgrade armor enough"); }

  // Marks of new items: when shown, and when tapped.
  void TrackNewSignalCustomize() { Signal("customize"); }
  // Both methods of a pair must pass the same text, because a tap also repeats the event of the
  // mark being shown.
  void TrackTapNewSignalCustomize() { TapSignal("customize"); }
  void TrackNewSignalIPKestrun() { Signal("IP Kestrun"); }
  void TrackTapNewSignalIPKestrun() { TapSignal("IP Kestrun"); }
  void TrackNewSignalIPSundral() { Signal("IP Sundral"); }
  void TrackTapNewSignalIPSundral() { TapSignal("IP Sundral"); }
  void TrackNewSignalIPCorran() { Signal("IP Corran vs Gravemoor"); }
  void TrackTapNewSignalIPCorran() { TapSignal("IP Corran vs Gravemoor"); }
  void TrackNewSignalArmorChest() { Signal("armor chest"); }
  void TrackTapNewSignalArmorChest() { TapSignal("armor chest"); }
  void TrackNewSignalArmorLeg() { Signal("armor leg"); }
  void TrackTapNewSignalArmorLeg() { TapSignal("armor leg"); }
  void TrackNewSignalWeapon() { Signal("weapon"); }
  void TrackTapNewSignalWeapon() { TapSignal("weapon"); }
  void TrackNewSignalMeleeWeapon() { Signal("melee weapon"); }
  void TrackTapNewSignalMeleeWeapon() { TapSignal("melee weapon"); }

  // Store.
  void TrackShopTap() { LogEventParams("Shop Tap"); }
  void TrackNotEnoughCurrency() { LogEventParams("not enough currency"); }
  void TrackAdWatch(const std::string& value) { LogEventParams("Ad Watch", value); }
  void TrackPurchase(const std::string& value) { LogEventParams("Purchase", value); }
  // For a free crate the type isn't reported.
  void TrackCrateTap(CratesContainerType type, bool isFree);
  void TrackStartShowPromoIAP() { LogEventParams("Start Show PromoIAP"); }
  void TrackShowPromoIAP() { LogEventParams("Show PromoIAP"); }
  void TrackInitiateIAP(const std::string& productId);
  void TrackSuccessfulIAP() { LogEventParams("Successful IAP"); }
  void TrackPurchaseFailure(const std::string& reason) { LogEventParams("PurchaseFailure: " + reason); }
  // Also runs by itself after each successful purchase, because Initialize subscribes it.
  void TrackBuySkinInPack(const std::string& productId);
  // Reports only when `category` is "BuyServerSuccess". Being static, it needs no instance of this
  // class.
  static void LogInApp(const std::string& transactionId, const std::string& name,
                       const std::string& productId, float price, int quantity, const std::string& category,
                       const std::string& currency);

  // The value is joined to the name, as in "Level: SnxLevel3". It is sent every time.
  void LogEventParams(const std::string& eventName, const std::string& value = {});
  // Ignored if the same event and value were already reported from this installation.
  void LogEventParamsOnce(const std::string& eventName, const std::string& value = {});

 private:
  void Initialize();
  // `thresholds` must be in ascending order.
  void Milestones(const std::string& eventName, int reached, const std::vector<int>& thresholds);
  void RememberDeployed(const std::string& group);
  void TrackSkinFromCrate(const std::string& name, const std::string& crate);
  void TrackSkinUnlock(const std::string& crate);
  void Signal(const std::string& what) { LogEventParams("New signal " + what); }
  void TapSignal(const std::string& what);
  // Runs across many frames, so it is started with StartRoutine and its handle is kept in
  // checkingFPS.
  Routine CheckFPS();

  // Empty means not read yet, which differs from a known result of None.
  std::optional<MatchResultState> lastMatchResult;
  int launchCount = 0, checkGunSkinCount = 0, checkQGVLuxuryPackCount = 0;
  // Lets TrackBattleStart and TrackChurn stop a measurement that is still running.
  RoutineHandle checkingFPS;
};

// The server-side scripts that grant, take or check value on the player's account.
#include "game/account/catalogue/find_item.h"
#include "game/account/goods.h"
#include "game/account/playfab_store.h"
#include "game/account/requests.h"
#include "game/account/tournament/game_on_api.h"
#include "game/framework/platform/platform_util.h"
#include "game/framework/texts/localization.h"
#include "services/backend/records/match_rewards.h"

using requests::Answer;
using requests::Report;
using requests::RunScript;

namespace {

using Result = const ScriptResult&;
const Json kNoArguments = Json::object();
constexpr float kPauseBetweenLooks = 5;  // seconds

// Turns a script's result into text for the log: no value gives an empty text, a string stays as
// it is, and other types go through ToText().
std::string TextOf(Result result) {
  return std::visit(
      []<class T>(const T& value) -> std::string {
        if constexpr (std::is_same_v<T, std::monostate>) {
          return "";
        } else if constexpr (std::is_same_v<T, std::string>) {
          return value;
        } else {
          return ToText(value);
        }
      },
      result);
}

void LogResult(const char* wrapper, Result result) {
  Log::Write(std::string(wrapper) + "() " + TextOf(result));
}
// The returned function keeps the pointer, not a copy of the text, so the name must live until the
// answer comes. The callers pass string literals. The same holds for Warned(), NotHeard(),
// ReportMatch() and RunGrant().
Then<ScriptResult> Logged(const char* wrapper) {
  return [wrapper](Result result) { LogResult(wrapper, result); };
}
// Runs `then` after logging, so a caller that waits for an answer gets one on failure too.
Else Warned(const char* wrapper, Callback then = {}) {
  return [wrapper, then](const BackendError& error) {
    Log::Warning(std::string(wrapper) + "() " + error.Text());
    Answer(then);
  };
}

bool IsTrue(Result result) {
  // Only a real boolean counts: the number 1 or the text "true" gives false.
  const bool* flag = std::get_if<bool>(&result);
  return flag && *flag;
}

// Handles errors of reports. After kNoAnswer, a report is repeated, so only other errors mean that it was
// refused.
Else NotHeard(const char* wrapper, Callback onRefused = {}) {
  return [wrapper, onRefused](const BackendError& error) {
    Log::Warning(std::string(wrapper) + "() " + error.Text());
    if (error.code != BackendError::kNoAnswer) Answer(onRefused);
  };
}

// A match is refused in two ways: the script answers with something other than true, or an error
// other than kNoAnswer arrives. In both cases onRefused is called.
void ReportMatch(PlayFabStore* store, const char* script, const char* wrapper, const Json& match,
                 const Callback& onRefused = {}) {
  const auto decided = [wrapper, onRefused](Result result) {
    LogResult(wrapper, result);
    if (!IsTrue(result)) Answer(onRefused);
  };
  Report(store, script, match, decided, NotHeard(wrapper, onRefused));
}

// Always calls exactly one of the two functions, even if nobody is signed in: the caller may be waiting with
// a disabled button.
void RunAnswered(PlayFabStore* store, const char* script, const Json& arguments,
                 const Then<ScriptResult>& then, const Else& otherwise) {
  // True means that the request has started and will call one of the two functions itself, so
  // answering here as well would be a second answer.
  if (RunScript(store, script, arguments, then, otherwise)) return;
  requests::AnswerLater(
      store, [otherwise] { otherwise({0, BackendError::kNotSignedIn, "Nobody is signed in", {}}); });
}

// Runs a script that grants something. If the result is false or 0, nothing was granted. Without an answer,
// asks the player to check, unless the game made the request by itself.
void RunGrant(PlayFabStore* store, const char* script, const char* wrapper, const Json& arguments,
              const Then<ScriptResult>& onGranted, const Else& onFail, bool isByPlayer = true) {
  // Used both for errors of the request and for results that grant nothing, so onFail is called in
  // one place.
  const Else failed = [store, wrapper, onFail, isByPlayer](const BackendError& error) {
    Log::Warning(std::string(wrapper) + "() " + error.Text());
    if (isByPlayer) store->OnNotGranted(error);
    Answer(onFail, error);
  };
  const auto answered = [wrapper, onGranted, failed](Result result) {
    LogResult(wrapper, result);
    // Negative numbers count as refusals too. The code is kRefused, not kNoAnswer, so
    // OnNotGranted() returns at once and the player isn't asked to check.
    if (AsInt(result) < 1) return failed({0, BackendError::kRefused, "Nothing was granted", {}});
    onGranted(result);
  };
  RunAnswered(store, script, arguments, answered, failed);
}

// The price that the game shows. The service refuses the purchase if the price has changed.
int ShownPrice(const PlayFabStore& store, const std::string& itemId) {
  const CatalogItem* item = store.GetItemFromCatalog(itemId);
  if (!item) return 0;
  // Takes the first price above 0: with prices of 0 and 50, the result is 50. An unknown item, or
  // one without such a price, gives 0.
  for (const auto& [code, amount] : item->VirtualCurrencyPrices) {
    if (amount > 0) return static_cast<int>(amount);
  }
  return 0;
}

// The level that the game offers. The service gets it, so that pressing twice pays for one upgrade only.
int NextLevel(const PlayerSettingsData& profile, const std::string& itemId) {
  // States of guns are stored by GunID, and those of other items by the item's own ID. Without a
  // state the next level is 1; from level 3 it is 4.
  const auto gun = FindItem<GunInitSettings>(itemId);
  const std::shared_ptr<BaseItemState> state =
      gun ? profile.WeaponOf(gun->GunID) : std::shared_ptr<BaseItemState>(profile.Items.Get(itemId));
  return (state ? state->UpgradeLevel : 0) + 1;
}

// Contains no price, because the free and league crates send none; AddCrateItems() adds it.
Json CrateArguments(const std::string& crateId, const PlayFabStore::CrateGoods& goods,
                    const std::string& catalogVersion) {
  return {{"crateId", crateId},
          {"itemIDs", goods.itemIDs},
          {"types", goods.types},
          {"counts", goods.counts},
          {"catalogVersion", catalogVersion}};
}

}

// The script's name also serves as the name in the log. The result itself is dropped, so onSuccess
// learns only that something was granted. Balances and user data aren't reloaded here; a caller
// that needs them does it in onSuccess, as ClaimPrizes() does.
void RequestGoods(const char* script, const Json& arguments, Callback onSuccess, Else onFail) {
  const auto granted = [onSuccess = std::move(onSuccess)](Result) { Answer(onSuccess); };
  RunGrant(&Own::Store(), script, script, arguments, granted, onFail);
}

// --- reports ---

void PlayFabStore::GravemoorMatchEnded(int score, int waves, Callback onRefused) {
  ReportMatch(this, "gv_matchEnded", "GravemoorMatchEnded", {{"score", score}, {"waves", waves}}, onRefused);
}

void PlayFabStore::TournamentMatchEnded(int score, int kills, int deaths, bool victory, Callback onRefused) {
  ReportMatch(this, "tnm_matchEnded", "TournamentMatchEnded",
              {{"score", score}, {"kills", kills}, {"deaths", deaths}, {"victory", victory}}, onRefused);
}

// Takes no onRefused, unlike the two reports above, so a refusal only appears in the log.
void PlayFabStore::MatchEnded(int score, int kills, int deaths, bool victory, int rating) {
  ReportMatch(
      this, "matchEnded", "MatchEnded",
      {{"score", score}, {"kills", kills}, {"deaths", deaths}, {"victory", victory}, {"rating", rating}});
}

void PlayFabStore::UnlockBoxesForVideo() {
  Report(this, "unlockBoxesForVideo", kNoArguments, Logged("UnlockBoxesForVideo"),
         NotHeard("UnlockBoxesForVideo"));
}

void PlayFabStore::TrainingGoesOn() {
  Report(this, "trainingGoesOn", kNoArguments, Logged("TrainingGoesOn"), NotHeard("TrainingGoesOn"));
}

// onRefused hears of errors only. A result of 0 goes to ReloadAfterReward(), which then loads
// nothing.
void PlayFabStore::DailyBonus(int day, Callback onRefused) {
  const auto given = [this](Result result) {
    LogResult("DailyBonus", result);
    ReloadAfterReward(AsInt(result));
  };
  Report(this, "dailyBonus", {{"day", day}}, given, NotHeard("DailyBonus", std::move(onRefused)));
}

// --- after matches ---

void PlayFabStore::GetOwedRewards(CallbackOf<const OwedRewards&> onCompleted) {
  RunAnswered(
      this, "getOwedRewards", kNoArguments,
      [onCompleted](Result result) {
        // Unreadable text becomes an empty OwedRewards, and so does an error below. The caller is
        // answered either way, but can't tell these cases from having no rewards.
        Answer(onCompleted,
               requests::ReadText<OwedRewards>(result, "getOwedRewards").value_or(OwedRewards()));
      },
      Warned("GetOwedRewards", [onCompleted] { Answer(onCompleted, OwedRewards()); }));
}

void PlayFabStore::LevelUpReward(CallbackOf<const OrderedMap<std::string, int>&> onCompleted) {
  using Rewards = OrderedMap<std::string, int>;
  RunAnswered(
      this, "levelUpReward", kNoArguments,
      [onCompleted](Result result) {
        // As in GetOwedRewards(), an empty map may mean no rewards, unreadable text or an error.
        Answer(onCompleted, requests::ReadText<Rewards>(result, "levelUpReward").value_or(Rewards()));
      },
      Warned("LevelUpReward", [onCompleted] { Answer(onCompleted, Rewards()); }));
}

void PlayFabStore::TournamentReset() {
  RunScript(this, "tnm_reset", kNoArguments, Logged("TournamentReset"), Warned("TournamentReset"));
}

// The script returns what it has changed: 1 for balances, 2 for user data, 3 for both.
void PlayFabStore::ReloadAfterReward(int code) {
  // A code of 3 passes both tests and starts both loads, neither waiting for the other. Any code
  // outside 1 to 3, such as 0, loads nothing.
  if (code == 2 || code == 3) GetSomeUserDataValues();
  if (code == 1 || code == 3) GetUserVirtualCurrency();
}

void PlayFabStore::GetReward(int box, int id, const std::string& itemId, int gunId, bool getInfo,
                             CallbackOf<bool> onCompleted) {
  RunAnswered(
      this, "getReward", {{"id", id}, {"itemId", itemId}, {"gunId", gunId}, {"box", box}},
      [this, getInfo, onCompleted](Result result) {
        LogResult("GetReward", result);
        // With getInfo, both balances and user data are loaded whatever the script returned, even
        // after 0.
        ReloadAfterReward(getInfo ? 3 : AsInt(result));
        // Doesn't wait for the loads started above, so the listener may still see the old
        // balances. Any number but 0 counts as success, negative ones included.
        Answer(onCompleted, AsInt(result) != 0);
      },
      Warned("GetReward", [onCompleted] { Answer(onCompleted, false); }));
}

void PlayFabStore::UnlockAwardBoxes(CallbackOf<int> onSuccess, Else onFail) {
  const auto unlocked = [this, onSuccess](Result count) {
    // Only starts the load: onSuccess gets the count straight away, perhaps before the new
    // balances arrive.
    GetUserVirtualCurrency();
    Answer(onSuccess, AsInt(count));
  };
  RunGrant(this, "unlockAwardBoxes", "UnlockAwardBoxes", kNoArguments, unlocked, onFail);
}

void PlayFabStore::OnNotGranted(const BackendError& error) {
  // With any other error the outcome is known, so there is nothing for the player to check.
  if (error.code != BackendError::kNoAnswer) return;
  PlatformUtil::ShowAlert("", Localization::GetValue("purchase_unknown", {}));
  // Stops an earlier wait first, so that several unanswered purchases don't leave several routines
  // loading the same data.
  StopRoutine(lookingAgain);
  lookingAgain = StartRoutine(LoadWhenAnswered());
}

// Reloads the player's data as soon as the service answers, because the player has been asked to check it
// before trying again. Waits for the end of a round, because its profile mustn't change. The result pages
// sell things, too.
Routine PlayFabStore::LoadWhenAnswered() {
  // Pauses before the first test too, so the earliest load comes after 5 seconds. During a round
  // it looks again every 5 seconds.
  do {
    co_await RealSeconds(kPauseBetweenLooks);
  } while (match);
  GetCombinedInfo(IfAlive(this, [this](bool isLoaded) {
    // A failed load starts a new wait, and so another pause, until one succeeds. Storing it in
    // lookingAgain lets OnNotGranted() stop it.
    if (!isLoaded) lookingAgain = StartRoutine(LoadWhenAnswered());
  }));
}

// --- weapons and armour. The service has already saved what was paid for, so this only loads it. ---

void PlayFabStore::LoadWhatWasPaid(Callback then) {
  // Loads the balances first and the user data after them. Each step passes the same function for
  // success and failure, so `then` also runs if a load fails: the purchase has already succeeded,
  // and the caller mustn't be left waiting.
  const auto loadUserData = [this, then] { GetSomeUserDataValues(then, then); };
  GetUserVirtualCurrency(loadUserData, loadUserData);
}

void PlayFabStore::GetTrial(const std::string& itemId, CallbackOf<int> onSuccess, Else onFail) {
  const auto begun = [this, onSuccess](Result minutes) {
    // Copies the number now, because `minutes` is a reference to the script's result and the
    // callback runs only after two more requests.
    LoadWhatWasPaid([onSuccess, minutes = AsInt(minutes)] { Answer(onSuccess, minutes); });
  };
  RunGrant(this, "getTrial", "GetTrial", {{"itemId", itemId}, {"catalogVersion", CatalogName}}, begun,
           onFail);
}

void PlayFabStore::AccelerateItemNow(const std::string& itemId, Callback onSuccess, Else onFail) {
  RunGrant(
      this, "accelerateItemNow", "AssembleItemNow", {{"itemId", itemId}, {"catalogVersion", CatalogName}},
      [this, onSuccess](Result) { LoadWhatWasPaid(onSuccess); }, onFail);
}

void PlayFabStore::UpgradeItem(const std::string& itemId, Callback onSuccess, Else onFail) {
  // Without a loaded profile, the first level is requested.
  const int level = playerSettings ? NextLevel(*playerSettings, itemId) : 1;
  RunGrant(
      this, "upgradeItem", "UpgradeItem",
      {{"itemId", itemId}, {"level", level}, {"catalogVersion", CatalogName}},
      [this, onSuccess](Result) { LoadWhatWasPaid(onSuccess); }, onFail);
}

// --- the store's goods ---

void PlayFabStore::AddItem(const std::string& type, const std::string& itemID, int gunID, int count,
                           const std::string& tag, Callback onSuccess, Else onFail) {
  // For blueprints, the price is that of the catalogue item "blueprints", whichever item they are
  // for; otherwise it is the item's own price.
  RequestGoods("addItem",
               {{"type", type},
                {"itemID", itemID},
                {"gunID", gunID},
                {"count", count},
                {"tag", tag},
                {"price", ShownPrice(*this, type == "Blueprint" ? "blueprints" : itemID)},
                {"catalogVersion", CatalogName}},
               onSuccess, onFail);
}

void PlayFabStore::AddCrateItems(const std::string& crateId, const CrateGoods& goods, Callback onSuccess,
                                 Else onFail) {
  Json arguments = CrateArguments(crateId, goods, CatalogName);
  arguments["price"] = ShownPrice(*this, crateId);
  RequestGoods("addCrateItems", arguments, onSuccess, onFail);
}

void PlayFabStore::AddFreeCrateItems(const std::string& crateId, const CrateGoods& goods, Callback onSuccess,
                                     Else onFail) {
  RequestGoods("addFreeCrateItems", CrateArguments(crateId, goods, CatalogName), onSuccess, onFail);
}

void PlayFabStore::AddLeagueCrateItems(const std::string& crateId, const CrateGoods& goods,
                                       Callback onSuccess, Else onFail) {
  RequestGoods("addLeagueCrateItems", CrateArguments(crateId, goods, CatalogName), onSuccess, onFail);
}

// RequestGoods() drops the result, so the pack's ID is captured here and handed to onSuccess.
void PlayFabStore::GetFreePack(const std::string& packId, CallbackOf<std::string> onSuccess, Else onFail) {
  RequestGoods(
      "getFreePack",
      {{"packId", packId}, {"catalogVersion", CatalogName}, {"price", ShownPrice(*this, packId)}},
      [packId, onSuccess] { Answer(onSuccess, packId); }, onFail);
}

// `replaces` is also passed as isByPlayer: if it is false, a request without an answer shows no
// alert and starts no reload.
void PlayFabStore::BlackMarketAddNew(const std::string& id, Callback onSuccess, Else onFail, bool replaces) {
  RunGrant(
      this, "blackMarketAddNew", "blackMarketAddNew",
      {{"itemId", id}, {"replaces", replaces}, {"catalogVersion", CatalogName}},
      [onSuccess](Result) { Answer(onSuccess); }, onFail, replaces);
}

void PlayFabStore::AddFreeCurrency(Callback onSuccess, Else onFail) {
  RequestGoods("addFreeCurrency", {{"catalogVersion", CatalogName}}, onSuccess, onFail);
}

void PlayFabStore::BuyConsumablesPack(const std::string& type, bool slot, CallbackOf<int> onSuccess,
                                      bool updateData, Else onFail) {
  const auto bought = [this, onSuccess, updateData](Result result) {
    // Keeps the number rather than the result, because with updateData it is needed only after the
    // reloads. Without updateData, onSuccess runs at once and the data in memory stays old.
    const auto proceed = [onSuccess, code = AsInt(result)] { Answer(onSuccess, code); };
    updateData ? LoadWhatWasPaid(proceed) : proceed();
  };
  RunGrant(this, "buyConsumablesPack", "BuyConsumablesPack", {{"type", type}, {"slot", slot}}, bought,
           onFail);
}

// --- tournaments ---

// The service claims the prizes on the player's behalf.
void PlayFabStore::ClaimPrizes(const std::vector<std::string>& prizesList, Callback onSuccess, Else onFail) {
  const GameOnAPI* tournaments = GameOnAPI::Instance();
  // Passes onSuccess for failure too: the prizes are already claimed by then, so a failed load of
  // the balances mustn't look like a failed claim.
  const auto loadBalances = [this, onSuccess] { GetUserVirtualCurrency(onSuccess, onSuccess); };
  RequestGoods("makeHTTPClaimPrizes",
               {{"sessionId", tournaments->SessionId()},
                {"sessionApiKey", tournaments->SessionApiKey()},
                {"prizesList", prizesList},
                {"catalogVersion", CatalogName}},
               loadBalances, onFail);
}

// Uses RunAnswered() instead of RunGrant(), because success is a text here, not a number. An
// unanswered request therefore shows no alert and goes straight to onFail.
void PlayFabStore::GetTournamentSkin(CallbackOf<std::string> onSuccess, Callback onFail) {
  RunAnswered(
      this, "getTournamentSkin", {{"catalogVersion", CatalogName}},
      [onSuccess, onFail](Result result) {
        const auto* skin = std::get_if<std::string>(&result);
        // Any result that isn't text, such as false, counts as a failure.
        if (!skin) return Answer(onFail);
        Answer(onSuccess, *skin);
      },
      [onFail](const BackendError&) { Answer(onFail); });
}

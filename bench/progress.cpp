// Simulates the first weeks of a beginner, an average player and a good player. They use the real services
// every day, without a window: they collect gifts, open boxes and crates, build and upgrade, buy what helps
// them most, and use up supplies. Only the results of their matches are random: most are career matches, some
// are in the weekly tournament, and some against monsters.
//
// usage: bench_progress [days] [seed for the matches]
#include <sys/wait.h>
#include <unistd.h>

#include "bench/cup_player.h"
#include "bench/length.h"
#include "bench/match_game.h"
#include "engine/base/text.h"
#include "game/account/catalogue/find_item.h"
#include "game/account/character/customization.h"
#include "game/account/character/upgrades.h"
#include "game/account/levels.h"
#include "game/account/wallet.h"
#include "game/match/bots/bot_damage.h"
#include "game/match/player/slots.h"
#include "game/menu/paying/crate_roll.h"
#include "game/menu/results/award_boxes.h"
#include "game/menu/tournament/game_on_manager.h"
#include "services/backend/records/match_rewards.h"

namespace {

// Simulates each kind of player in turn and prints a table row for every day, followed by totals.
// Life holds one player's run: Live alternates matches with visits to the menu, where gifts,
// finished upgrades, building, equipping, buying and new upgrades follow in that order. The
// profile is changed in memory, so it has to be written to the service before a reload replaces
// it. Requests answer through callbacks, and Until plays frames until they have come. News
// collects whatever a player would notice, for the table and for the counts of dull matches and
// days.
struct Kind {
  const char* name;
  int fewestKills, mostKills, deaths;
  float pointsOfKill;          // including those for headshots, streaks and assists
  float first, second, third;  // share of matches that end in this place
  int waves;                   // waves of monsters survived
};
// The shares leave the rest to the lower places: a beginner reaches the first three in 37.5 % of
// matches and gets no rating in the other 62.5 %.
constexpr std::array kKinds{Kind{"beginner", 1, 5, 7, 15, 0.125f, 0.1f, 0.15f, 4},
                            Kind{"average player", 6, 12, 6, 15, 0.35f, 0.2f, 0.15f, 8},
                            Kind{"good player", 13, 22, 4, 17, 0.65f, 0.2f, 0.1f, 14}};

constexpr int kFewestMatches = 3, kMostMatches = 6;  // per day, in two sessions
// In seconds, like Now. Six matches and the break take about 11 hours, so there is time left to
// wait at the end of a day.
constexpr double kHour = 3600, kMatch = 660, kBetweenSittings = 10 * kHour;
constexpr int kBoxes = 9;
constexpr float kVideoAfterMatch = 0.3f, kVideoForGift = 0.7f;  // how often they watch one
constexpr float kInCup = 0.15f, kAgainstMonsters = 0.15f;       // shares of all matches
constexpr int kPointsOfWave = 50;
constexpr float kMoreBoxes = 0.2f;  // how often they pay for more boxes
constexpr int kSpareGolds = 50;     // with at least this many, they pay for boxes and supplies
constexpr float kHealth = 100, kFar = 1000;
// Share of their strongest gun's power that a gun needs to be worth using while upgrading it.
constexpr float kStrongEnough = 0.75f;
constexpr int kTreatEvery = 3;        // days between purchases that only look good
constexpr int kRich = 250;            // Golds from which they make such purchases every day
constexpr int kRichInCredits = 1000;  // the same for Credits, at each visit
constexpr int kSpareKits = 5;         // with more kits than this, they also upgrade what they don't wear

using Types = CratesSlotTypes;

class Life {
 public:
  Life(Game& game, const Kind& kind) : game_(game), kind_(kind) {
    Backend().PlayFabLogin();  // creates the account
    Backend().LogIn();
    // Everything after this reads the profile, so frames have to run until it is there.
    Until([] { return Backend().PlayerSettings() && Backend().IsClientAuthenticated(); });
  }

  void Live(int days) {
    std::printf("\n%s\n", kind_.name);
    std::printf(
        "day level league   Golds Credits kits  parts guns armour gun holds raised waited next  wants");
    std::printf(", and what was new\n");
    for (int day = 1; day <= days; ++day) {
      news_.clear();
      waited_ = 0;
      const double began = Now();
      const int matches = dice_.Between(kFewestMatches, kMostMatches);
      VisitMenu(day);
      for (int i = 0; i < matches; ++i) {
        // With 5 matches the break comes before the third, at i == 2. Because there are at least 3
        // matches, it never comes before the first.
        if (i == matches / 2) {
          game_.Wait(kBetweenSittings);
          VisitMenu(day);
        }
        PlaySomething();
        VisitMenu(day);
        // Counted after the visit to the menu, so what the player builds or buys with a match's
        // rewards belongs to that match.
        CountNews();
      }
      PrintDay(day);
      if (news_.empty()) emptyDays_.push_back(day);
      if (wallet_.EnoughBlueprints()) ++daysWithAllBuilt_;
      // Waits for the rest of the 24 hours, so days are equally long however many matches they
      // had.
      game_.Wait(began + 24 * kHour - Now());
    }
    PrintList("new after each of the first ten matches", newsOfMatches_);
    PrintList("days without anything new", emptyDays_);
    PrintList("levels that opened nothing", emptyLevels_);
    std::printf("most matches without anything new: %d\n", longestPause_);
    std::printf("days that end with every unlocked item built: %d\n", daysWithAllBuilt_);
    std::printf("medikits available when wanted: %.0f %%, grenades: %.0f %%\n", medikits_.Percent(),
                grenades_.Percent());
  }

 private:
  static PlayFabManager& Backend() { return *PlayFabManager::Instance(); }
  static PlayFabStore& Store() { return Backend().PlayFabStore(); }
  // Looked up at each use instead of being kept, so that code after a Reload works with what
  // PlayerSettings holds by then.
  static PlayerSettingsData& Profile() { return *Backend().PlayerSettings(); }
  static PlayerSettingsData::PlayerProgress& Progress() { return Profile().Progress; }
  static int Money(const char* code) { return Profile().Currency->Get(code); }
  static double Now() { return Clock::Shared().Utc().UnixSeconds(); }

  // Feeds two records with different lifetimes: the list is cleared at the start of each day, the
  // counter after each match.
  void News(std::string text) {
    news_.push_back(std::move(text));
    ++newsOfMatch_;
  }
  void CountNews() {
    if (newsOfMatches_.size() < 10) newsOfMatches_.push_back(newsOfMatch_);
    // Matches with 2, 0, 0 and 1 pieces of news give pauses of 0, 1, 2 and 0, and so a longest
    // pause of 2.
    pause_ = newsOfMatch_ > 0 ? 0 : pause_ + 1;
    longestPause_ = std::max(longestPause_, pause_);
    newsOfMatch_ = 0;
  }

  // --- the service ---

  template <class Condition>
  void Until(Condition holds) {
    for (int i = 0; !holds(); ++i) {
      // After 1000 frames without an answer the exception ends this player's process, and the
      // parent reports its status.
      if (i == 1000) throw std::runtime_error("The service gives no answer");
      game_.PlayFrame();
    }
  }
  // Saves changes, sends the request with a callback for each outcome, and reloads everything. Returns
  // whether the request succeeded.
  template <class Request>
  bool Ask(Request send) {
    // The reload below fetches the profile again, so changes that exist only in memory have to be
    // sent first.
    Write();
    // Empty until one of the callbacks runs. They refer to this local variable, so the method must
    // not return normally before an answer has come.
    std::optional<bool> done;
    send([&done] { done = true; }, [&done](const BackendError&) { done = false; });
    Until([&done] { return done.has_value(); });
    Reload();
    return *done;
  }
  void Reload() {
    game_.Wait(2);
    bool done = false;
    Store().GetCombinedInfo([&done](bool) { done = true; });
    Until([&done] { return done; });
  }
  // Sends the four parts of the profile that this class changes itself. Currency is only read
  // here, so it is not among them.
  void Write() {
    Backend().SetUserData("Weapons", JsonText(Profile().Weapons), false);
    Backend().SetUserData("Items", JsonText(Profile().Items), false);
    Backend().SetUserData("Loadouts", JsonText(Profile().Loadouts), false);
    Backend().SetUserData("Progress", JsonText(Progress()), false);
    bool done = false;
    Backend().SendUserData([&done] { done = true; });
    Until([&done] { return done; });
  }

  // --- a match ---

  void PlaySomething() {
    // One draw decides the kind of match: below 0.15 is the cup, above 0.85 the monsters. The two
    // shares must not overlap, or the cup would take some of the monsters' matches.
    const float mode = dice_.Share();
    // Below the required level, a draw for the cup turns into a career match.
    if (mode < kInCup && Progress().CurrentLevel >= GameOnManager::requiredLevel) return PlayForCup();
    if (mode > 1 - kAgainstMonsters) return FightMonsters();
    PlayMatch();
  }
  void PlayForCup() {
    game_.Wait(kMatch);
    UseSupplies();
    const int kills = dice_.Between(kind_.fewestKills, kind_.mostKills);
    // A good player with 20 kills scores 340, at 17 points each.
    const int score = static_cast<int>(static_cast<float>(kills) * kind_.pointsOfKill);
    cup_.Submit(score);
    // Saves the supplies that were just used before the reload can bring them back.
    Write();
    Store().TournamentMatchEnded(score, kills, kind_.deaths, dice_.Share() < kind_.first);
    Reload();
  }
  void FightMonsters() {
    game_.Wait(kMatch);
    UseSupplies();
    const int score = kind_.waves * kPointsOfWave;
    Write();
    Store().GravemoorMatchEnded(score, kind_.waves);
    Reload();
  }
  // A reward without blueprints comes with an empty armour name and gun -1. A refusal stops the
  // whole run, because the results would no longer be comparable with a normal account.
  void TakeReward(int box, const Reward& reward, const std::string& armour, int gun) {
    std::optional<bool> granted;
    Store().GetReward(box, EncodeReward(reward), armour, gun, false,
                      [&granted](bool done) { granted = done; });
    Until([&granted] { return granted.has_value(); });
    if (!*granted) throw std::runtime_error("A match's award was refused");
  }

  // The player would like to use one of each in every life.
  void UseSupplies() {
    // The pointers let one loop body lower the right counter in Progress and record into the right
    // statistic.
    for (const auto& [name, held, had] : {std::tuple{"MedKit", &Progress().MedKits, &medikits_},
                                          {"Grenade", &Progress().Grenades, &grenades_}}) {
      for (int life = 0; life < kind_.deaths; ++life) {
        // Asked anew for each life, because the previous one may have used up the last piece. A
        // life without any still counts as a wish that was not met.
        const bool hasOne = Slots::StockOf(Profile(), name) > 0;
        had->Count(hasOne);
        if (!hasOne) continue;
        int& stock = Profile().Items[name]->Amount;
        // Takes from the item's own Amount first. With an Amount of 1 and 2 in Progress, the first
        // life lowers the Amount to 0 and the next one lowers Progress to 1.
        --(stock > 0 ? stock : *held);
      }
    }
  }

  void PlayMatch() {
    game_.Wait(kMatch);
    UseSupplies();
    const int kills = dice_.Between(kind_.fewestKills, kind_.mostKills);
    const float luck = dice_.Share();
    const bool victory = luck < kind_.first;
    // The same draw decides victory and rating, so they always agree. For an average player the
    // limits are 0.35, 0.55 and 0.7, and a draw of 0.6 gives 5 points.
    const int rating = victory                                           ? 15
                       : luck < kind_.first + kind_.second               ? 10
                       : luck < kind_.first + kind_.second + kind_.third ? 5
                                                                         : 0;
    const int score = static_cast<int>(static_cast<float>(kills) * kind_.pointsOfKill);
    // NextLevel holds back a gun's upgrade until its MasteryScore suffices, so kills with the
    // equipped gun bring that upgrade closer.
    if (const auto gun = Profile().WeaponOf(Profile().Loadouts[Profile().CurrentLoadout]->PrimaryWeaponID))
      gun->MasteryScore += kills, gun->KillsNumber += kills;
    // Only the experience is doubled for a video. MatchEnded below still gets the plain score.
    GainExperience(dice_.Share() < kVideoAfterMatch ? 2 * score : score);
    Write();
    Store().MatchEnded(score, kills, kind_.deaths, victory, rating);
    Reload();
    // BoxesToOpen gets 3 for every result but a victory, even for a second place.
    OpenBoxes(BoxesToOpen(victory ? 1 : 3) + WatchForBoxes() + BuyBoxes());
  }
  int WatchForBoxes() {
    if (dice_.Share() >= kVideoAfterMatch) return 0;
    Store().UnlockBoxesForVideo();
    return kBoxesForVideo;
  }
  int BuyBoxes() {
    // The draw comes first, so most matches end here without looking at the money.
    if (dice_.Share() >= kMoreBoxes || Money("GD") < kSpareGolds) return 0;
    std::optional<int> bought;
    // An error counts as no boxes bought, and the player goes on to open the others.
    Store().UnlockAwardBoxes([&bought](int count) { bought = count; },
                             [&bought](const BackendError&) { bought = 0; });
    Until([&bought] { return bought.has_value(); });
    return *bought;
  }

  void GainExperience(int score) {
    const int before = Progress().CurrentLevel;
    Progress().Experience += score;
    RaiseLevel(Progress());
    // A match can raise the player by several levels. From level 3 to 5, this handles 4 and 5
    // separately, and TakeGifts later claims a reward for each.
    for (int level = before + 1; level <= Progress().CurrentLevel; ++level) {
      levelsToReward_ += 1;
      News("level " + std::to_string(level));
      // Measured after the news of the level itself, so the comparison below notices only items
      // that the level opened.
      const std::size_t opened = news_.size();
      const auto tell = [&](const auto& item, const std::string& name) {
        if (item.LevelToUnlock == level) News("opens " + name);
      };
      for (const auto& gun : AllItems<GunInitSettings>()) tell(*gun, gun->GunName);
      for (const auto& piece : AllItems<BodyPartItem>()) tell(*piece, piece->Uid);
      for (const auto& sign : AllItems<KillsignInitSettings>()) tell(*sign, sign->ItemID);
      if (news_.size() == opened) emptyLevels_.push_back(level);
    }
  }

  void OpenBoxes(int count) {
    SceneObject& object = Create("Boxes");
    object.SetActive(false);
    auto& page = object.Add<MatchResultsRewardsController>();
    std::vector<int> boxes(kBoxes);
    std::iota(boxes.begin(), boxes.end(), 0);
    for (int i = 0; i < count; ++i) {
      // Shuffles only as far as needed: places before i hold opened boxes, and the next one comes
      // from the rest, so none is opened twice. The count must not be more than kBoxes.
      std::swap(boxes[i], boxes[dice_.Below(i, kBoxes)]);
      OpenBox(page, boxes[i]);
    }
    Destroy(&object);
    // One reload after the last box is enough, since the boxes in between need only the answers to
    // their own requests.
    Reload();
  }
  void OpenBox(MatchResultsRewardsController& page, int id) {
    const AwardBox box(id, page);
    // Read before the next line sets the flag, so at most one box on a page can be the training
    // one. The match was reported before, so the first battle is already counted as 1.
    const bool isFirst = Backend().GetStatistics("NumOfBattles") == 1 && !page.TrainingBattleBlueprints();
    page.SetTrainingBattleBlueprints(true);
    AwardBox::AwardItem item =
        isFirst && box.TrainingItem().BlueprintsData ? box.TrainingItem() : box.CurrentItem();
    const auto& target = item.BlueprintsData;
    // The league's bonus raises only rewards without blueprints. Blueprints keep the amount from
    // the box.
    if (const auto league = Backend().TryGetLeague(-1); league && !target) item.Amount += league->MatchBonus;
    TakeReward(id, {item.Type, item.Amount}, target ? target->ArmorID : "", target ? target->GunID : -1);
    if (target) page.CountBlueprints(*target, item.Amount);
  }

  // --- the menu ---

  void VisitMenu(int day) {
    Reload();
    TakeGifts(day);
    // NextLevel offers nothing while a Timestamp is set, so finished upgrades have to be closed
    // before new ones can start.
    FinishUpgrades();
    // Building comes before dressing, because only assembled items can be equipped.
    Build();
    Dress();
    // Buy judges by what is equipped and built, so both are brought up to date after each
    // purchase. The limit of 20 ends a visit even if there is still something to buy.
    for (int i = 0; i < 20 && Buy(); ++i) {
      Build();
      Dress();
    }
    // Comes after the purchases, so that new kits and parts can be spent at once, and on the
    // equipment chosen last.
    StartUpgrades();
    // The next visit may begin with a reload before any match is played, which would lose the
    // upgrades started here.
    Write();
  }

  void TakeGifts(int day) {
    for (; levelsToReward_ > 0; --levelsToReward_) {
      bool done = false;
      Store().LevelUpReward([&done](const auto&) { done = true; });
      Until([&done] { return done; });
    }
    // The menu is visited several times a day, but the bonus is requested only at the first visit.
    if (day != giftOfDay_) {
      giftOfDay_ = day;
      Store().DailyBonus(day);
    }
    Reload();
    // On the first day these gifts wait until a battle has been counted.
    if (day > 1 || Backend().GetStatistics("NumOfBattles") > 0) {
      // The inventory is checked first, so no request is sent for a pack that the player has. The
      // inner callback drops the text it gets, because Ask expects one without arguments.
      if (!Store().HasItemInInventoty("pack_welcome") && Ask([](auto then, auto otherwise) {
            Store().GetFreePack("pack_welcome", [then](const std::string&) { then(); }, otherwise);
          }))
        News("welcome pack");
      GreetLeague();
      TakeForVideos();
      if (cup_.TakePrizes() > 0) News("a cup's prize");
      Reload();
    }
    // After a treat on day 3 the next is due on day 6, or on day 4 with more than 250 Golds. If
    // nothing was bought, lastTreat_ stays and the next visit tries again.
    if (day >= lastTreat_ + (Money("GD") > kRich ? 1 : kTreatEvery) && Treat()) lastTreat_ = day;
    if (Money("CS") > kRichInCredits) BuyLooks("CS");
  }
  void GreetLeague() {
    const auto league = Backend().TryGetLeague(-1);
    // league_ starts as Rookie, so that league is not greeted at the beginning.
    if (!league || league->Name == league_) return;
    league_ = league->Name;
    if (league->WelcomeReward.empty()) return;
    News("league " + league_);
    // Rolled once before the request, so that the rows outlive the callbacks that refer to them.
    const auto rows = Roll(league->WelcomeReward);
    Ask([&](auto then, auto otherwise) {
      wallet_.AddLeagueCrateItems(league->WelcomeReward, rows, then, otherwise);
    });
  }
  void TakeForVideos() {
    // An item in the inventory marks a gift as taken. Until then each visit is a new chance of
    // 0.7, so after two visits 91 % have taken it.
    if (!Store().HasItemInInventoty("Crate_free_1") && dice_.Share() < kVideoForGift) Open("Crate_free_1");
    if (!Store().HasItemInInventoty("free_currency") && dice_.Share() < kVideoForGift)
      Ask([](auto then, auto otherwise) { Store().AddFreeCurrency(then, otherwise); });
  }

  // --- crates ---

  bool Open(const std::string& id) {
    const auto rows = Roll(id);
    // An empty roll would give the player nothing, so no request is made for it.
    if (rows.empty()) return false;
    const bool opened = Ask([&](auto then, auto otherwise) {
      wallet_.AddCrateItems(id, rows, id == "Crate_free_1", then, otherwise);
    });
    // insert reports true only for an id that is not yet in the set, so each kind of crate is news
    // once.
    if (opened && opened_.insert(id).second) News("first " + id);
    return opened;
  }
  static std::vector<CrateOptionItem> Roll(const std::string& id) {
    return RollCrate(*FindItem<CrateInitSettings>(id));
  }

  // --- possessions ---

  template <class Use>
  void EachOwn(Use use) {  // with its catalogue record and name
    // Calls use with two different types of state and record, so callers pass generic lambdas.
    // Invisible guns and items that are not body parts are left out.
    for (const auto& state : Profile().Weapons) {
      const auto gun = FindItem<GunInitSettings>(state->GunID);
      if (gun && gun->Visible) use(*state, *gun, gun->GunName);
    }
    for (const auto& [id, state] : Profile().Items) {
      if (const auto piece = FindItem<BodyPartItem>(id)) use(*state, *piece, id);
    }
  }
  void Build() {
    EachOwn([&](BaseItemState& state, const auto& item, const std::string& name) {
      // Items that need no blueprints are not built here. More blueprints than needed do no harm,
      // and the count is left as it is.
      if (state.Assembled || item.BlueprintsNeeded == 0 || state.Blueprints < item.BlueprintsNeeded) return;
      state.Assembled = true;
      News("builds " + name);
    });
  }
  void FinishUpgrades() {
    EachOwn([&](auto& state, const auto&, const std::string& name) {
      // Timestamp is the time when a running upgrade ends, and 0 means that none is running.
      if (state.Timestamp <= 0 || state.Timestamp > Now()) return;
      state.Timestamp = 0;
      ++state.UpgradeLevel;
      ++raised_;
      // Only the state of weapons has a MasteryScore, hence the check at compile time. Practice
      // starts from 0 again for every level of a gun.
      if constexpr (requires { state.MasteryScore; }) state.MasteryScore = 0;
      News("raises " + name);
    });
  }

  static float Power(const GunInitSettings& gun, const BaseItemState& state) {
    // FireRate divides, so a smaller value makes a gun stronger: a damage of 30 with 6 from
    // upgrades at a FireRate of 0.2 gives 180.
    return static_cast<float>(gun.Damage + UpgradeOf(gun, state).Damage) / gun.FireRate;
  }
  static float Power(const BodyPartItem& piece, const BaseItemState& state) {
    return piece.Amount + UpgradeOf(piece, state).Amount;
  }
  template <class Item>
  static float HighestPower(const Item& item) {
    // A made-up state in which every level is done, so Power can be asked about the future without
    // touching the player's item.
    BaseItemState whole;
    whole.UpgradeLevel = static_cast<int>(item.Upgrade.size());
    return Power(item, whole);
  }
  template <class Item>
  static bool IsWhole(const Item& item, const BaseItemState& state) {
    return state.UpgradeLevel >= static_cast<int>(item.Upgrade.size());
  }

  template <class Use>
  void EachGun(Use use) {  // guns that the first character can use
    // Passes over guns that are missing in the catalogue or the profile, and those not assembled
    // yet.
    for (const auto& choice : Character().PrimaryWeapon.Items) {
      const auto gun = FindItem<GunInitSettings>(choice.GunID);
      const auto state = Profile().WeaponOf(choice.GunID);
      if (gun && state && state->Assembled) use(*gun, *state);
    }
  }

  // Equips the first character with the best items. Among the guns, chooses the one with the best potential,
  // unless it is much weaker at the moment.
  void Dress() {
    auto& loadout = *Profile().Loadouts[0];
    float strongest = 0, best = 0;
    // A pass of its own, because the limit below needs the strongest gun before any gun can be
    // judged.
    EachGun([&](const auto& gun, const auto& state) { strongest = std::max(strongest, Power(gun, state)); });
    EachGun([&](const auto& gun, const auto& state) {
      if (Power(gun, state) < kStrongEnough * strongest) return;
      // With 200 as the strongest, guns below 150 are out. A finished gun is worth only 1, so guns
      // that can still be raised beat it if their highest power is above 1. If all are finished,
      // the first in the list stays.
      const float worth = IsWhole(gun, state) ? 1 : HighestPower(gun);
      if (worth > best) best = worth, loadout.PrimaryWeaponID = gun.GunID;
    });
    for (const auto& [slot, wardrobe] : Wardrobes()) {
      // Starts below 0, so even a piece without any power is better than none. Among equal pieces
      // the earlier one stays.
      best = -1;
      for (const auto& piece : wardrobe->Items) {
        const auto state = Profile().Items.Get(piece->Uid);
        if (!state || !state->Assembled || Power(*piece, *state) <= best) continue;
        best = Power(*piece, *state);
        loadout.ArmorSet.Set(slot, piece->Uid);
      }
    }
    Profile().CurrentLoadout = 0;
  }
  static const CustomizationCharacter& Character() {
    return *Customization::CharacterData()->Characters.front();
  }
  static std::array<std::pair<const char*, const CustomizationCharacter::BodyPart*>, 2> Wardrobes() {
    return {{{"BodyArmor", &Character().BodyArmor}, {"LegsArmor", &Character().LegsArmor}}};
  }
  template <class Use>
  void EachPiece(Use use) {  // worn armour
    // Each worn piece must be in both the catalogue and the profile, as neither lookup is checked.
    for (const auto& [slot, id] : Profile().Loadouts[0]->ArmorSet)
      use(*FindItem<BodyPartItem>(id), *Profile().Items.Get(id));
  }

  // --- upgrades ---

  static int KitsFor(const GunUpgradeSettings& level) { return level.WeaponKits; }
  static int KitsFor(const BodyPartItem::BodyPartItemUpgrade& level) { return level.ArmorKits; }
  // Returns a reference to the player's own counter, so StartUpgrade can subtract from it and Buy
  // can tell by its address which kind it is.
  static int& Kits(const GunUpgradeSettings&) { return Progress().WeaponKits; }
  static int& Kits(const BodyPartItem::BodyPartItemUpgrade&) { return Progress().ArmorKits; }
  static int Unskilled(const GunUpgradeSettings& level, const BaseItemState& state) {
    // The cast needs a WeaponState, which holds because levels of this type come only from guns.
    // With 50 required and 30 reached, 20 are missing. With 60 reached, it is 0.
    return std::max(0, level.MasteryScore - static_cast<const WeaponState&>(state).MasteryScore);
  }
  static int Unskilled(const BodyPartItem::BodyPartItemUpgrade&, const BaseItemState&) { return 0; }

  // Null if there is no next level, an upgrade is running, or the weapon needs more practice.
  template <class Item, class State>
  static auto NextLevel(const Item& item, const State& state) {
    // UpgradeLevel counts finished levels, so it is also the index of the next one: a new item
    // looks at Upgrade[0]. The check against the size has to precede the access in Unskilled.
    const auto next = static_cast<std::size_t>(state.UpgradeLevel);
    const bool isDue = state.Assembled && state.Timestamp == 0 && next < item.Upgrade.size() &&
                       Unskilled(item.Upgrade[next], state) == 0;
    return isDue ? &item.Upgrade[next] : nullptr;
  }
  template <class Use>
  void EachDue(Use use) {  // only for equipped items
    const auto look = [&](const auto& item, auto& state) {
      if (const auto* level = NextLevel(item, state)) use(state, *level);
    };
    const int gunId = Profile().Loadouts[0]->PrimaryWeaponID;
    look(*FindItem<GunInitSettings>(gunId), *Profile().WeaponOf(gunId));
    EachPiece(look);
  }
  void StartUpgrades() {
    // Equipped items choose first and may use the last kit. The second pass covers everything
    // owned, but skips what has just been started, because its Timestamp is set.
    EachDue([&](BaseItemState& state, const auto& level) { StartUpgrade(state, level, 0); });
    EachOwn([&](auto& state, const auto& item, const std::string&) {
      if (const auto* level = NextLevel(item, state)) StartUpgrade(state, *level, kSpareKits);
    });
  }
  template <class Level>
  void StartUpgrade(BaseItemState& state, const Level& level, int spare) {
    // For a level of 3 kits and 100 parts, an equipped item needs just that, while another needs 8
    // kits and 200 parts in stock. The price is the same for both.
    if (Kits(level) < KitsFor(level) + spare || Progress().Parts < level.Parts * (spare > 0 ? 2 : 1)) return;
    Kits(level) -= KitsFor(level);
    Progress().Parts -= level.Parts;
    const int spared = dice_.Share() < kVideoForGift ? level.AccelerateForFreeTime : 0;
    const int minutes = std::max(0, level.TimeToUpgrade - spared);
    // Even an upgrade of 0 minutes gets a Timestamp other than 0, so it is finished by
    // FinishUpgrades at a later visit like the others.
    state.Timestamp = Now() + 60 * minutes;
    waited_ += minutes;
  }

  // --- the store ---

  // Buys one thing at a time, the most useful first. Returns false if nothing useful is affordable.
  bool Buy() {
    // Keeps only the wishes of the latest round, the first of which appears in the table.
    wants_.clear();
    int weaponKits = 0, armourKits = 0, parts = 0;
    // Adds up what the next levels of all equipped items need together, so the player buys for all
    // of them at once.
    EachDue([&](BaseItemState&, const auto& level) {
      (&Kits(level) == &Progress().WeaponKits ? weaponKits : armourKits) += KitsFor(level);
      parts += level.Parts;
    });
    const bool lacksKits = weaponKits > Progress().WeaponKits || armourKits > Progress().ArmorKits;
    if (lacksKits && Want("supplies", "CS", PriceOf("Crate_supply_1")) && Open("Crate_supply_1")) return true;
    if (lacksKits && BuyOnBlackMarket(weaponKits > Progress().WeaponKits)) return true;
    const bool lacksArmour = !wallet_.GetActualBodyPartBlueprintIds().empty();
    const bool lacksWeapon = !wallet_.GetActualWeaponBlueprintIds().empty();
    for (const auto& [id, lacks] :
         {std::pair{"Crate_armor_1", lacksArmour}, {"Crate_weapon_1", lacksWeapon}}) {
      // If both kinds of blueprint are missing, the crate opened last is passed over and the two
      // alternate. If only one kind is missing, its crate may be opened again and again.
      const bool isDue = lacks && (lastCrate_ != id || !lacksArmour || !lacksWeapon);
      if (!isDue || !Want("blueprints", "CS", PriceOf(id))) continue;
      lastCrate_ = id;
      return Open(id);
    }
    // The crate for weapons also serves as a source of parts, but only when no blueprints are
    // wanted any more.
    const bool lacksPartsAlone = parts > Progress().Parts && !lacksWeapon && !lacksArmour;
    if (lacksPartsAlone && Want("parts", "CS", PriceOf("Crate_weapon_1"))) return Open("Crate_weapon_1");
    return BuySupplies() || BuyBetter();
  }
  // Buys supplies for the next match, if there are enough Golds to spare.
  bool BuySupplies() {
    for (const char* type : {"MedKit", "Grenade"}) {
      // Stocks up to one piece for each expected death, and stops when fewer than 50 Golds are
      // left.
      if (Slots::StockOf(Profile(), type) >= kind_.deaths || Money("GD") < kSpareGolds) continue;
      // This request doesn't go through Ask, so it has to save and reload by itself.
      Write();
      std::optional<int> bought;
      Store().BuyConsumablesPack(
          type, false, [&bought](int result) { bought = result; }, true,
          [&bought](const BackendError&) { bought = 0; });
      Until([&bought] { return bought.has_value(); });
      Reload();
      return *bought > 0;
    }
    return false;
  }
  static int PriceOf(const std::string& id) {
    for (const auto& [code, amount] : Store().GetItemFromCatalog(id)->VirtualCurrencyPrices) {
      // Takes the first price above 0 and doesn't tell its currency, so callers have to know it.
      // The result is 0 if there is no price.
      if (amount > 0) return static_cast<int>(amount);
    }
    return 0;
  }
  bool Want(const char* what, const char* code, int price) {
    if (Money(code) >= price) return true;
    // A shortage reads like "supplies 120/200 CS": what the player has, then what it costs.
    wants_.push_back(Format("{0} {1}/{2} {3}", what, Money(code), price, code));
    return false;
  }
  // Buys missing kits on the black market.
  bool BuyOnBlackMarket(bool lacksWeaponKits) {
    const char* box = lacksWeaponKits ? "weapon_kits_pack" : "armor_kits_pack";
    const auto container = TodaysMarket();
    // The market sells only what its container lists, and there may be no container if opening one
    // failed.
    if (!container || std::ranges::find(*container->Items, box) == container->Items->end()) return false;
    if (Money("GD") < PriceOf(box)) return false;
    return Ask([&](auto then, auto otherwise) {
      wallet_.AddItem(Store().GetItemFromCatalog(box)->ItemClass, box, 1, "BlackMarket", then, otherwise);
    });
  }
  std::shared_ptr<ContainerInitSettings> TodaysMarket() {
    std::vector<std::string> all;
    for (const auto& container : AllItems<ContainerInitSettings>()) {
      if (!container->isBlackMarket) continue;
      // A container in the inventory is the market that is already open. Only if there is none is
      // a new one drawn and requested.
      if (Store().HasItemInInventoty(container->ItemId)) return container;
      all.push_back(container->ItemId);
    }
    const std::string next = dice_.Pick(all);
    const bool opened =
        Ask([&](auto then, auto otherwise) { Store().BlackMarketAddNew(next, then, otherwise); });
    return opened ? FindItem<ContainerInitSettings>(next) : nullptr;
  }
  // Buys an unlocked item that is better than the current one, for the price of assembling it immediately.
  bool BuyBetter() {
    std::string best;
    int price = INT_MAX;
    const auto look = [&](const auto& item, const BaseItemState* state, float own, const std::string& id) {
      if (!state || state->Assembled || item.BlueprintsNeeded == 0 || item.InPack) return;
      // Compares the strength that the item would have right away, not its potential as Dress
      // does.
      if (item.LevelToUnlock > Progress().CurrentLevel || Power(item, *state) <= own) return;
      // Among all items better than the equipped one, the cheapest wins and not the strongest.
      // INT_MAX lets the first candidate through.
      if (item.AccelerateNowPrice < price) best = id, price = item.AccelerateNowPrice;
    };
    const auto& loadout = *Profile().Loadouts[0];
    const auto gun = FindItem<GunInitSettings>(loadout.PrimaryWeaponID);
    const float ownGun = Power(*gun, *Profile().WeaponOf(gun->GunID));
    for (const auto& choice : Character().PrimaryWeapon.Items) {
      const auto other = FindItem<GunInitSettings>(choice.GunID);
      if (other) look(*other, Profile().WeaponOf(choice.GunID).get(), ownGun, other->ItemID);
    }
    for (const auto& [slot, wardrobe] : Wardrobes()) {
      const std::string worn = loadout.ArmorSet.Get(slot);
      const float own = Power(*FindItem<BodyPartItem>(worn), *Profile().Items.Get(worn));
      for (const auto& piece : wardrobe->Items)
        look(*piece, Profile().Items.Get(piece->Uid).get(), own, piece->Uid);
    }
    // Without a candidate, Want is not reached, so no wish with a meaningless price gets into the
    // table.
    if (best.empty() || !Want("gear", "GD", price)) return false;
    const bool bought =
        Ask([&](auto then, auto otherwise) { Store().AccelerateItemNow(best, then, otherwise); });
    if (bought) News("buys " + best);
    return bought;
  }

  // Alternates between a crate and something that only looks good.
  bool Treat() {
    // Treats 1 and 3 are looks, 2 is the crate for armour, 4 the one for weapons, and then it
    // repeats. If the crate is too expensive, the player buys looks instead.
    const char* vault = ++treats_ % 4 == 0 ? "Crate_weapon_2" : treats_ % 4 == 2 ? "Crate_armor_2" : nullptr;
    return vault && Money("GD") >= PriceOf(vault) ? Open(vault) : BuyLooks("GD");
  }
  // For Golds, buys a skin for one of the guns, or else a kill sign. For Credits, buys something for the
  // character's head.
  bool BuyLooks(const char* code) {
    std::vector<std::string> offers;
    // The conversion to a string compares the text. Two plain pointers would compare addresses.
    if (code == std::string("GD")) {
      EachGun([&](const auto& gun, const auto&) {
        offers.insert(offers.end(), gun.Skins.begin(), gun.Skins.end());
      });
      for (const auto& sign : AllItems<KillsignInitSettings>()) offers.push_back(sign->ItemID);
    } else {
      for (const auto* part : {&Character().Hair, &Character().Beard, &Character().Accessories}) {
        for (const auto& piece : part->Items) offers.push_back(piece->Uid);
      }
    }
    for (const std::string& id : offers) {
      const auto price = static_cast<int>(Store().GetItemFromCatalog(id)->VirtualCurrencyPrices.Get(code));
      // A price below 1 means that the item isn't sold in this currency. The first affordable
      // offer that the player doesn't own is tried, and no other follows if it fails.
      if (price < 1 || price > Money(code) || Store().HasItemInInventoty(id)) continue;
      const bool bought = Ask(
          [&](auto then, auto otherwise) { Store().PurchasePlayFabItem(id, code, price, then, otherwise); });
      if (bought) News("buys " + id);
      return bought;
    }
    return false;
  }

  // --- the table ---

  // The number of matches until the next level, league or upgrade.
  int NextGoal() const {
    float next = kFar;
    // A beginner makes 3 kills on average, or 45 points, so 450 missing points of experience are
    // 10 matches.
    const float kills = static_cast<float>(kind_.fewestKills + kind_.mostKills) / 2;
    std::vector<std::int64_t> needed;
    if (Backend().TryGetScoresToLevelUp({Progress().CurrentLevel + 1}, needed))
      next = static_cast<float>(needed.front() - Progress().Experience) / (kills * kind_.pointsOfKill);
    const auto& leagues = *Store().ItemInitSettings<std::vector<LeagueData>>("RangeOfLeague")->front();
    for (const LeagueData& league : leagues) {
      const int missing = league.InitialRating - Backend().GetStatistics("Rating");
      // The rating to expect from one match: 8 for an average player, from 5.25 + 2 + 0.75, so a
      // league 40 points away takes 5 matches.
      const float gain = 15 * kind_.first + 10 * kind_.second + 5 * kind_.third;
      if (missing > 0) next = std::min(next, static_cast<float>(missing) / gain);
    }
    const auto state = Profile().WeaponOf(Profile().Loadouts[0]->PrimaryWeaponID);
    const auto gun = FindItem<GunInitSettings>(state->GunID);
    // A finished gun has no next level, so the index would be past the end. The result is 0 when
    // the gun has enough practice already.
    if (!IsWhole(*gun, *state))
      next = std::min(next, static_cast<float>(Unskilled(gun->Upgrade[state->UpgradeLevel], *state)) / kills);
    return static_cast<int>(std::ceil(next));
  }

  static void PrintList(const char* title, const std::vector<int>& numbers) {
    std::printf("%s:", title);
    for (const int number : numbers) std::printf(" %d", number);
    std::printf(numbers.empty() ? " none\n" : "\n");
  }

  void PrintDay(int day) {
    int guns = 0, armour = 0;
    EachOwn([&](const BaseItemState& state, const auto& item, const std::string&) {
      if (!state.Assembled) return;
      // The parameter is a reference to a const record, so the type has to be stripped before the
      // comparison can match.
      ++(std::is_same_v<std::decay_t<decltype(item)>, GunInitSettings> ? guns : armour);
    });
    float gun = 0, points = kHealth;
    // The strongest gun that the character can use, which need not be the one equipped.
    EachGun([&](const auto& one, const auto& state) { gun = std::max(gun, Power(one, state)); });
    EachPiece([&](const auto& piece, const auto& state) { points += Power(piece, state); });
    const auto& progress = Progress();
    // The order and widths of the columns have to match the heading that Live prints.
    std::printf("%3d %5d %-8s %5d %7d %2d+%-2d %5d %4d %6d %3.0f %5.0f %6d %5.1fh %4d  %s |", day,
                progress.CurrentLevel, league_.c_str(), Money("GD"), Money("CS"), progress.WeaponKits,
                progress.ArmorKits, progress.Parts, guns, armour, gun, points / DamageFactorOfPlayer(),
                raised_, waited_ / 60.0, NextGoal(), wants_.empty() ? "-" : wants_.front().c_str());
    for (const std::string& one : news_) std::printf(" %s;", one.c_str());
    std::printf("\n");
    // Shows each day as soon as it is done, and keeps the finished rows if the process ends early.
    std::fflush(stdout);
  }

  Game& game_;
  const Kind& kind_;
  Wallet wallet_;
  Random& dice_ = Random::Shared();
  // raised_ grows over the whole run, while waited_ holds the minutes of the current day only.
  int levelsToReward_ = 0, giftOfDay_ = 0, lastTreat_ = 0, raised_ = 0, waited_ = 0;
  int treats_ = 0, daysWithAllBuilt_ = 0;
  Share medikits_, grenades_;
  // Lends Until to the cup's player, so that it can play frames while it waits for answers.
  CupPlayer cup_{[this](const auto& holds) { Until(holds); }};
  // The last two count successive matches without anything new.
  int newsOfMatch_ = 0, pause_ = 0, longestPause_ = 0;
  std::string league_ = "Rookie", lastCrate_;
  std::set<std::string> opened_;
  std::vector<std::string> news_, wants_;
  std::vector<int> newsOfMatches_, emptyDays_, emptyLevels_;
};

}

// Uses a process for each player, because a game has only one account.
int main(int count, char** arguments) {
  const auto number = [&](int place, int otherwise) {
    return count > place ? ToInt(arguments[place]).value_or(otherwise) : otherwise;
  };
  bool hasFailed = false;
  for (const Kind& kind : kKinds) {
    // A forked process inherits unwritten output, which would then be printed twice.
    std::fflush(stdout);
    if (fork() == 0) {
      Game game(20, number(2, 1));
      Life(game, kind).Live(number(1, Times(30)));
      // _exit skips the flush of a normal exit, and also destructors and exit handlers, so the
      // output has to be written here.
      std::fflush(stdout);
      _exit(0);
    }
    int status = 0;
    // Waits before the next fork, so the players run one after another and their tables don't mix.
    wait(&status);
    // This is the raw status from wait, in which an exit code of 1 reads as 256.
    if (status != 0) std::printf("ended with %d\n", status);
    hasFailed |= status != 0;
  }
  return hasFailed;
}

/*
 * Registers scenes that show the table of players and the results pages with made-up values. A
 * scene builds a level, a fighter, a camera, the game manager and the canvas, and leaves the rest
 * to InventedMatch. This component starts a room, waits for the profile and the room, fills the
 * lists of the room menu beside it, reports the match and switches the results object on. From
 * then on, its frames only open boxes and click forward to the wanted page.
 */
#include "content/match/screen/results_scene.h"

#include "content/match/screen/hud.h"
#include "content/match/screen/results.h"
#include "content/pieces.h"
#include "content/scenes/parts.h"
#include "engine/level/build_level.h"
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/event_handler.h"
#include "game/match/hud/kill_feed_lines.h"
#include "game/match/match_results_info.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/live_score.h"
#include "game/match/rules/room_menu.h"
#include "game/menu/results/lootbox.h"
#include "game/menu/results/match_results.h"
#include "game/widgets/navigation.h"
#include "services/rooms/client.h"
#include "services/rooms/network_view.h"

namespace {

using Keys = PropiertiesKeys;

struct Invented {
  const char* name;
  int level, kills, deaths, assists, score;
  float seconds;
};
constexpr std::array<Invented, 4> kOurs{{{"Nightjar", 23, 14, 6, 3, 143, 312},
                                         {"", 17, 12, 7, 2, 121, 298},
                                         {"Oak_77", 8, 5, 9, 4, 66, 120},
                                         {"WWWWLongNameHere1420", 100, 0, 12, 0, 4, 61}}};
constexpr std::array<Invented, 4> kTheirs{{{"Bramble", 31, 11, 8, 1, 117, 301},
                                           {"<size=200>X", 2, 9, 8, 5, 98, 222},
                                           {"Vesper", 44, 7, 9, 0, 71, 180},
                                           {"Зимородок", 12, 2, 10, 1, 22, 45}}};

// A room menu that does nothing, so that the made-up lists remain and the game doesn't leave the scene.
class InventedMenu : public kv_RoomMenu {
  void WhenStarted() override {}
  void EachFrame() override {}
  void EachPhysicsStep() override {}
  void WhenRoomLeft() override {}
};

// Fills a room with made-up players. The real player is alone in it.
class InventedMatch : public Component {
 public:
  GameMode mode = GameMode::TDM;
  bool isTournament = false, opensBoxes = false;
  std::optional<int> page;  // number of the results page; none while the match continues
  Ref<ResultsController> results;

 protected:
  void WhenStarted() override {
    Rooms::SetNickname("Redkestrel");
    PlayAlone(mode, 8);
  }
  void EachFrame() override {
    // The active results object is the mark that everything is filled in. Without this check,
    // later frames would add the same players again and report another match.
    if (results->Owner().ActiveSelf()) return TurnPages();
    if (!Own::Profile() || !Rooms::InRoom()) return;
    FillLists(*Get<kv_RoomMenu>());
    FillResults(*Get<kv_RoomMenu>()->MatchResults);
    ReportMatch(Get<kv_RoomMenu>()->MatchResults);
    results->Owner().SetActive(true);
    kv_EventHandler::OnRoundTimeEvent("04:17");
    if (auto* feed = Find<KillFeedController>()) feed->UpdateKillFeed({});
    // Asks whether a page was given, not which one: page 0 also ends the round, while no page
    // shows the table over the running match.
    if (page) {
      kv_EventHandler::OnRoundEndEvent();
    } else {
      results->ShowPopupResults();
    }
  }

 private:
  // Clicks at most once per frame and counts down, so page 2 takes two clicks in separate frames
  // and then stays at 0. A disabled button only delays the click.
  void TurnPages() {
    const auto* pages = results->View().MatchResults->Get<MatchResultsView>();
    if (opensBoxes) OpenBoxes();
    if (page.value_or(0) == 0 || !pages->NextNavButton->Enabled()) return;
    --*page;
    pages->NextNavButton->Click();
  }
  // Opens all available boxes but one.
  static void OpenBoxes() {
    auto* boxes = Find<MatchResultsRewardsController>();
    // Runs in every frame after filling, so it simply waits until there are boxes, and stops once
    // fewer than two are left.
    if (!boxes || boxes->AvailableBoxes() < 2) return;
    constexpr std::array kOpened{0, 1, 4};
    // The numbers are positions in the list from FindAll, so the scene needs at least five
    // lootboxes.
    for (const int box : kOpened) FindAll<LootboxController>()[box]->OnLootboxClick();
  }
  static PlayerPtr MakePlayer(const Invented& one, int number) {
    // An entry without a name becomes the local player, who keeps the nickname set in WhenStarted.
    const bool isLocal = *one.name == 0;
    const PlayerPtr player = isLocal ? Rooms::LocalPlayer() : std::make_shared<Player>();
    if (!isLocal) player->nickname = one.name;
    // The level also serves as the wave, so Nightjar has 23 for both. The kill sign's name ends in
    // 0 and the number, which must therefore stay below 10: player 8 gets image_killsign_08.
    player->SetProperties({{Keys::LevelKey, one.level},
                           {Keys::KillsKey, one.kills},
                           {Keys::DeathsKey, one.deaths},
                           {Keys::AssistScoreKey, one.assists},
                           {Keys::ScoreKey, one.score},
                           {Keys::TimeKey, one.seconds},
                           {Keys::WaveKey, one.level},
                           {Keys::KillSignKey, "image_killsign_0" + std::to_string(number)},
                           {Keys::KillSignColorKey, std::string(number % 2 ? "00D390" : "E0E000")}});
    return player;
  }
  void FillLists(kv_RoomMenu& menu) const {
    int number = 0;
    for (const auto& one : kOurs) menu.Playerlist1.push_back(MakePlayer(one, ++number));
    for (const auto& one : kTheirs) menu.Playerlist2.push_back(MakePlayer(one, ++number));
    menu.Team_1_Score = 34;
    menu.Team_2_Score = 29;
    // The common list holds all eight players, but only the first four in GV. Only this list is
    // sorted; the team lists keep the order of the arrays above.
    menu.Playerlist = menu.Playerlist1;
    if (mode != GameMode::GV)
      menu.Playerlist.insert(menu.Playerlist.end(), menu.Playerlist2.begin(), menu.Playerlist2.end());
    std::ranges::sort(menu.Playerlist, [](const PlayerPtr& a, const PlayerPtr& b) {
      // A negative result puts a first. Equal players must give false, because sort needs a strict
      // order.
      return kv_RoomMenu::GetSortPlayerByScore(a, b) < 0;
    });
  }
  // Lets the gain cross a level: the old experience is 60 below the first needed score, and 143 +
  // 72 = 215 more puts the new total 155 above it. The settings therefore hold level 18, and
  // OldLevel is 17.
  static void FillResults(MatchResultsInfo& results) {
    auto& backend = *PlayFabManager::Instance();
    auto& progress = backend.PlayerSettings()->Progress;
    progress.CurrentLevel = 18;
    std::vector<std::int64_t> needed;
    backend.TryGetScoresToLevelUp({18, 19}, needed);
    results.OldLevel = 17;
    results.OldEXP = needed.front() - 60;
    results.EXP = 143;
    results.BoostEXP = 72;
    progress.Experience = results.OldEXP + results.EXP + results.BoostEXP;
    results.Rating = 15;
    results.NewRecord = true;
    backend.SetStatistics("Rating", 230);  // the player has just reached the Gold League
    backend.SetStatistics("NumOfBattles", 9);
  }
  // Reports the made-up match to the service, which only grants rewards for reported matches.
  void ReportMatch(const std::shared_ptr<MatchResultsInfo>& shown) const {
    MatchResultsInfo& results = *shown;
    // Captures the shared pointer by value, so the results stay alive as long as the callback
    // does.
    const auto refused = [shown] { shown->isPaid = false; };
    auto& backend = *PlayFabManager::Instance();
    // Tested before the mode, because the tournament scene runs in TDM and would otherwise be
    // reported as an ordinary match.
    if (isTournament) {
      backend.PlayerSettings()->Tournament.currentTournament = "Invented";
      results.TournamentScore = results.EXP;
      results.LeaderboardInfo.emplace().currentPlayer.emplace().rank = 2;
      results.LeaderboardInfo->currentPlayer->score = 1240;
      backend.PlayFabStore().TournamentMatchEnded(results.EXP, 14, 6, true, refused);
    } else if (mode == GameMode::GV) {
      results.KilledWavesMorkins = 7;
      backend.PlayFabStore().GravemoorMatchEnded(results.EXP, results.KilledWavesMorkins, refused);
    } else {
      backend.PlayFabStore().MatchEnded(results.EXP, 14, 6, true, results.Rating);
    }
  }
};

InventedMatch& BuildInventedMatch(GameMode mode, std::optional<int> page) {
  BuildLevel(Create("Level"), "yard");
  AddFighter("Character_01", "KS_Rifle_001", {-9, 0, -9}, 200);
  AddMainCamera({-16, 1.9f, -17.6f}, {-9, 1.2f, -7});
  SceneObject& root = Create("GameManager");
  root.Add<NetworkView>();
  root.Add<kv_GameManager>();
  // EachFrame asks for the base class kv_RoomMenu and gets this one, so InventedMatch must be on
  // the same object.
  root.Add<InventedMenu>();

  SceneObject& screen = Pieces::NewScreen("UI");
  if (!page) BuildHud(screen);
  AddResults(screen);
  auto& match = root.Add<InventedMatch>();
  // Has to be set before WhenStarted, which starts the room with this mode.
  match.mode = mode;
  match.page = page;
  match.results = screen.GetBelow<ResultsController>(true);
  // If it started active, EachFrame would skip the filling and go straight to turning pages.
  match.results->Owner().SetActive(false);
  return match;
}

}

void BuildInventedResults(GameMode mode, int page) {
  BuildInventedMatch(mode, page);
}

void RegisterResultScenes() {
  for (const GameMode mode : {GameMode::TDM, GameMode::FFA, GameMode::GV}) {
    const std::string suffix = mode == GameMode::TDM ? "" : std::string(EnumName(mode));
    // The empty page selects the table during the match. The mode is captured by value because the
    // scene is built after the loop has ended.
    Scenes::Register("Scoreboard" + suffix, [mode] { BuildInventedMatch(mode, {}); });
    Scenes::Register("Results" + suffix, [mode] { BuildInventedResults(mode, 0); });
  }
  Scenes::Register("Experience", [] { BuildInventedResults(GameMode::TDM, 1); });
  Scenes::Register("Boxes", [] { BuildInventedMatch(GameMode::TDM, 2).opensBoxes = true; });
  Scenes::Register("RewardsGV", [] { BuildInventedResults(GameMode::GV, 1); });
  Scenes::Register("RewardsTournament", [] { BuildInventedMatch(GameMode::TDM, 1).isTournament = true; });
}

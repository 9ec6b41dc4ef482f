// Ends the game, its connection or the server at some point between a match and the menu. Everything that the
// player has earned arrives exactly once, in this menu or the next.
#include <sys/wait.h>
#include <unistd.h>

#include "app/rooms.h"
#include "app/service_host.h"
#include "app/services.h"
#include "engine/base/random.h"
#include "engine/net/http.h"
#include "engine/storage/files.h"
#include "engine/storage/stores.h"
#include "engine/ui/button.h"
#include "game/account/connection_popups.h"
#include "game/account/playfab_manager.h"
#include "game/framework/platform/ads_manager.h"
#include "game/match/match_results_info.h"
#include "game/match/rules/room_menu.h"
#include "game/menu/results/lootbox.h"
#include "game/menu/results/match_results.h"
#include "game/menu/shell/shell_popups.h"
#include "game/menu/welcome/boxes_left.h"
#include "game/menu/welcome/daily_bonus.h"
#include "services/addresses.h"
#include "services/backend/records/match_rewards.h"
#include "services/panels/panel.h"
#include "tests/app/menu/in_menu.h"
#include "tests/support/test_folder.h"

namespace {

// Plays a session from the results of a match to the menu, breaks it off at a chosen request, and
// checks with a second session that the player has got each reward once. Each Session runs in a
// forked process with its own service host, and only the files in its folder connect one session
// with the next. Requests to the backend pass through Serve, which counts down to the chosen
// moment and then ends the game, the connection or the server. SignUp has to come first, as its
// folder is copied for each kind of end. ExpectAllOnce then asks the service directly.
enum class End { Game, Line, Server };

// The request during which something ends. A connection ends before the service has received the request, and
// the server restarts in the meantime. Game and server end after it was carried out.
struct Moment {
  const char* script;
  int time;   // which of the requests with this name
  int boxes;  // how many boxes the player may have opened by then
};
void PrintTo(const Moment& moment, std::ostream* out) {
  *out << moment.script << moment.time;
}
// The numbers of boxes follow the order in ReadResults: 4 can be opened after the match, 4 + 2 = 6
// after the video, and 6 + 3 = 9 after paying Golds.
constexpr Moment kMoments[]{
    {"matchEnded", 1, 4},       {"getReward", 1, 4}, {"getReward", 3, 4},      {"unlockBoxesForVideo", 1, 6},
    {"unlockAwardBoxes", 1, 9}, {"getReward", 8, 9}, {"getOwedRewards", 1, 9}, {"trainingGoesOn", 1, 9},
    {"levelUpReward", 1, 9},    {"dailyBonus", 1, 9}};

constexpr int kBoxes = 9, kBoxesForGolds = 3, kPrice = 15, kKills = 5;

// Each box contains one part, except the first box of the first match.
EconomyContent EconomyOfParts() {
  EconomyContent content = LoadEconomy();
  auto& items = content.backend.items;
  // Each of the nine places gets the same four entries, so it doesn't matter for the sums which
  // box is opened. The catalogue must contain "AwardBoxes", as the result of the search isn't
  // checked.
  const std::vector<AwardBoxDataItem> box(4, {1, 1, "Parts", 1});
  std::ranges::find(items, "AwardBoxes", &CatalogItem::ItemId)->CustomData =
      JsonText(std::vector(kBoxes, box));
  // Comes after the change, so that the index is built from the new contents.
  content.backend.Index();
  return content;
}

// One run of the game, in its own process.
class Session : public InMenu<WorldTest> {
 public:
  Session(const Files::Path& folder, double hours, std::optional<Moment> moment = {}, End end = {})
      : served_(folder / "served"), moment_(moment), end_(end) {
    // Each session has a clock of its own. The hours place it after the earlier sessions, whose
    // times are in the stored data.
    clock.Advance(hours * 3600);
    Random::Seed(Random().Next());
    // Opens the stores in the player's folder, where the next process finds what this one has
    // left.
    Stores::Open(folder);
    Settings::SetInt("TutorialComplete", 1);
    Settings::SetInt("RookfallGDPRIsRead", 1);
    // The popup about what is new would only get in the way, so the running version is stored as
    // already seen.
    Settings::SetText("LatestVersionPopupWhatIsNewShow", Application::VersionText());
    StartServer();
    Http::Mount("http://service", [](const HttpRequest&) { return HttpAnswer{.status = 200}; });
    Http::Mount("http://service/backend", [this](const HttpRequest& request) { return Serve(request); });
    // The tournaments can't be reached, so they add nothing to the rewards.
    Http::Mount(Addresses::Tournaments(), [](const HttpRequest&) { return HttpAnswer{.error = "none"}; });
    StartServices({"http://service", folder / "services", false});
    // Uses host_ at the time of the call and not a copy of it, so tickets still work after
    // StartServer has replaced the host.
    StartRooms({}, [this](std::string_view application, std::string_view player, std::string_view ticket) {
      return host_->TakeRoomTicket(application, player, ticket);
    });
  }

  // Creates the account, with a player who has just reached level 2.
  void SignUp() {
    EnterMenu("Ann");
    Progress().TrainingCompleted = false;
    Progress().CurrentLevel = 2;
    Progress().LeagueWasOpened.Set("Bronze", true);  // its crate would have random contents
    PlayFabManager::Instance()->SetUserData("Progress", JsonText(Progress()), true);
    Play(0.5f);
    host_->NoteStay(OwnId(), true);  // all later servers read this from the stored data
    // The test copies this folder as soon as the process is over, so the data must be in the files
    // by then.
    host_->SaveData();
  }

  // Visits the results pages and uses everything on them, then returns to the menu.
  void ReadResults() {
    Scenes::Load("Results");
    for (int i = 0; i < 300 && !Find<MatchResultsController>(); ++i) PlayFrame();
    for (const char* name : {"NumOfBattles", "Rating"}) PlayFabManager::Instance()->SetStatistics(name, 1);
    Find<kv_RoomMenu>()->MatchResults->Rating = 0;  // prevents a new league
    Progress().CurrentLevel = 2;
    // These kills are sent with the weapons and must still be counted in the next session.
    Own::Profile()->Weapons.front()->KillsNumber += kKills;
    PlayFabManager::Instance()->SetUserData("Weapons", JsonText(Own::Profile()->Weapons), true);
    Wait();
    for (int page = 0; page < 2; ++page) {
      Find<MatchResultsController>()->OnBtnNextClick();
      Play(0.5f);
    }
    auto& boxes = *Find<MatchResultsRewardsController>();
    // Opens the boxes in three rounds: those of the match, those for the video and those for
    // Golds. Each round waits for its answers, since the next boxes are only available after them.
    Open(boxes);
    AdsManager::Instance()->OnRewardedVideoFinishedEvent.Raise();
    Wait();
    Open(boxes);
    boxes.View().OnBtnUnlockAllClick();
    Wait();
    Open(boxes);
    Find<MatchResultsController>()->OnBtnQuitClick();
    for (int i = 0; i < 1000 && Scenes::Active().name != "MainScene"; ++i) PlayFrame();
  }

  void ReadNews() {
    // Deals with at most one popup in each of the 40 rounds. A lost connection is looked for
    // first, because nothing else can be granted before the game has reconnected.
    for (int i = 0; i < 40; ++i) {
      Play(0.5f);
      if (Panel::Top()) Panel::Top()->Decline();
      if (auto* lost = Find<PopupLostConnectionView>()) {
        lost->OnBtnReconnect();
      } else if (auto* gift = Find<PopupDailyBonusView>()) {
        Tap(gift->ClaimBtn);
      } else if (auto* left = Find<PopupBoxesLeftView>()) {
        Open(*left->boxes);
        left->Close();
      } else if (auto* training = Find<PopupTrainingCompletedView>()) {
        training->OnContinueButtonClick();
      } else {
        PopupManager::Instance()->CloseCurrentPopup();
      }
    }
  }
  void VisitMenu() {
    Scenes::Load("MainScene");
    ReadNews();
  }

  // Serve counts the moment down to zero. Sessions without a moment must not call this.
  bool HasEnded() const { return moment_->time <= 0; }

  // If the player has bought more boxes with Golds, the price is only charged if these arrive.
  void ExpectAllOnce(int boxes, int kills) {
    constexpr int kStartGolds = 60, kStartCredits = 500, kStartParts = 40;
    constexpr int kLevelGolds = 10, kLevelCredits = 100, kDayCredits = 50;
    const auto all = Ask("PlayerData", {{"parts", 0}}).get<PlayerDataAnswer>();
    // Removes the starting balance and the reward for the level, so what remains is 0 or the price
    // of 15 for the extra boxes. A second charge or a second reward gives another number.
    const int golds = all.balances.Get("GD") - kStartGolds - kLevelGolds;
    EXPECT_TRUE(golds == 0 || golds == -kPrice) << golds;
    EXPECT_EQ(all.balances.Get("CS"), kStartCredits + kLevelCredits + kDayCredits);
    int guns = 0, counted = 0;
    for (const Json& gun : Json::parse(all.userData.Get("Weapons"))) {
      guns += gun.value("Blueprints", 0) > 0;
      counted += gun.value("KillsNumber", 0);
    }
    EXPECT_EQ(guns, 1) << "only the first box contains a blueprint";
    // The first box gives a blueprint instead of a part, so the gun is added to make up for it.
    // With all nine boxes paid for, 48 parts - 40 + 1 = 9. If the purchase never happened, no
    // Golds are missing and three boxes fewer are expected: 45 - 40 + 1 = 6.
    EXPECT_EQ(Json::parse(all.userData.Get("Progress")).value("Parts", 0) - kStartParts + guns,
              boxes == kBoxes && golds == 0 ? boxes - kBoxesForGolds : boxes);
    EXPECT_GE(counted, kills);
    EXPECT_EQ(Own::Profile()->Currency->Get("GD"), all.balances.Get("GD"))
        << "the menu's balance differs from the service's";

    // Asks for the rewards that are still owed. Something left here would be granted once more at
    // the next visit.
    const Json answer = Ask("RunScript", {{"name", "getOwedRewards"}, {"arguments", Json::object()}});
    const auto owed = ReadJson<OwedRewards>(answer.get<std::string>(), "getOwedRewards");
    EXPECT_EQ(owed->boxes + owed->levels + owed->training, 0) << answer;
  }

 private:
  // GoogleTest's base class leaves this method abstract. It is empty because a Session is created
  // as an ordinary object and not run as a test.
  void TestBody() override {}
  void StartServer() {
    // Destroys the old host before the new one is created, as both use the same folder. The
    // assignment alone would let them exist side by side for a moment.
    host_.reset();
    host_ = std::make_unique<ServiceHost>(served_, EconomyOfParts(), HostOptions{.hostsRooms = true});
  }
  HttpAnswer Serve(const HttpRequest& request) {
    constexpr double kSilence = 45;
    const HttpAnswer lost{.error = "no way", .delay = 0.1};
    if (IsSilent()) return lost;
    const Json asked = Json::parse(*request.body);
    const bool isScript = asked["operation"] == "RunScript";
    // The count goes down only for the script of this moment, because the conditions before it
    // fail otherwise. For {"getReward", 3, 4} it goes 3, 2, 1 and reaches 0 at the third request.
    // Later requests make it negative, so the moment comes once.
    const bool isNow =
        isScript && moment_ && asked["arguments"]["name"] == moment_->script && --moment_->time == 0;
    // Returns before the host sees the request, so nothing was carried out. For the next 45
    // seconds all further requests are lost as well.
    if (isNow && end_ == End::Line) {
      silentUntil_ = clock.RealSeconds() + kSilence;
      StartServer();
      return lost;
    }
    HttpAnswer answer = host_->AnswerBackend(request);
    answer.delay = 0.1;
    // Keeps the player's latest ticket, which Ask needs to speak for the player.
    if (!request.Header("X-Ticket").empty()) ticket_ = request.Header("X-Ticket");
    if (!isNow) return answer;
    // The request was carried out, but the game ends without its answer and without any cleaning
    // up. The exit code passes on the failures so far, since the parent sees nothing else of this
    // process.
    if (end_ == End::Game) _exit(HasFailure());
    StartServer();
    return lost;
  }
  bool IsSilent() const { return clock.RealSeconds() < silentUntil_; }
  Json Ask(const std::string& operation, Json arguments) {
    return host_->Backend().Handle({operation, ticket_, std::move(arguments), "", 0}).result;
  }

  void Wait() {
    Play(1.5f);
    // Sixty seconds outlast the silence of 45, so the game can get through again before the test
    // goes on.
    if (IsSilent()) Play(60);
  }
  void Open(MatchResultsRewardsController& page) {
    for (auto* box : FindAll<LootboxController>()) {
      // The number available is read again for each box, because opening one can use it up.
      if (box->Closed() && page.AvailableBoxes() > 0) box->OnLootboxClick();
    }
    Wait();
  }

  const Files::Path served_;
  std::optional<Moment> moment_;
  End end_;
  double silentUntil_ = 0;
  std::string ticket_;
  std::unique_ptr<ServiceHost> host_;
};

class OwedTest : public testing::TestWithParam<Moment> {
 protected:
  template <class Play>
  static void InOwnProcess(Play play) {
    // Empties the buffers before the fork. Otherwise both processes would own a copy of the
    // waiting output and print it twice.
    std::fflush(nullptr);
    const pid_t id = fork();
    if (id == 0) {
      // An exception ends the child here because of noexcept. If it got out, the child would go on
      // with the parent's tests.
      [&]() noexcept { play(); }();
      std::fflush(nullptr);
      // Leaves without running the destructors of the objects that the child has inherited from
      // the parent.
      _exit(HasFailure());
    }
    // Starts with a failure, so a fork or a wait that doesn't work isn't taken for success.
    int status = -1;
    waitpid(id, &status, 0);
    EXPECT_EQ(status, 0);
  }

  const TestFolder folder;
};

TEST_P(OwedTest, EachRewardIsGrantedOnce) {
  InOwnProcess([&] { Session(folder / "new", 0).SignUp(); });
  for (const End end : {End::Game, End::Line, End::Server}) {
    SCOPED_TRACE(Json(end).dump());
    const Files::Path player = folder / ToText(static_cast<int>(end));
    std::filesystem::copy(folder / "new", player, std::filesystem::copy_options::recursive);
    InOwnProcess([&] {
      // After 25 hours the daily gift is due. The second session comes one hour later, so a second
      // gift would be wrong, and ExpectAllOnce counts one.
      Session run(player, 25, GetParam(), end);
      run.ReadResults();
      run.ReadNews();
      // When the game itself is to end, the process is gone before this line. Reaching it then
      // means that the request never came, and the check fails.
      EXPECT_TRUE(run.HasEnded());
    });
    InOwnProcess([&] {
      Session run(player, 26);
      run.VisitMenu();
      // A game that has ended can't open further boxes, so those up to the moment count, and the
      // kills may not have been sent. After the other ends the player goes on and opens all nine.
      run.ExpectAllOnce(end == End::Game ? GetParam().boxes : kBoxes, end == End::Game ? 0 : kKills);
    });
  }
}

INSTANTIATE_TEST_SUITE_P(Moments, OwedTest, testing::ValuesIn(kMoments));

}

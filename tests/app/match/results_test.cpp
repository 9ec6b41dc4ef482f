// Score, table and results pages as players see them, with made-up matches.
#include "app/rooms.h"
#include "app/services.h"
#include "content/content.h"
#include "content/match/screen/scoreboard.h"
#include "content/pieces.h"
#include "engine/net/http.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/storage/files.h"
#include "engine/storage/picture.h"
#include "engine/storage/settings.h"
#include "engine/ui/canvas_group.h"
#include "game/account/just_unlocked.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/platform/ads_manager.h"
#include "game/framework/rooms/player_properties.h"
#include "game/framework/texts/localization_text.h"
#include "game/match/hud/kill_feed_lines.h"
#include "game/match/match_results_info.h"
#include "game/match/rules/live_score.h"
#include "game/match/rules/room_menu.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/results/experience_page.h"
#include "game/menu/results/match_results.h"
#include "game/menu/results/scoreboard.h"
#include "services/addresses.h"
#include "services/backend/client.h"
#include "services/device/dialogs.h"
#include "services/panels/panel.h"
#include "services/rooms/client.h"
#include "tests/support/allocations.h"
#include "tests/support/hands.h"
#include "tests/support/world_test.h"

namespace {

using Keys = PropiertiesKeys;

// Loads a scene with one of the results pages, changes what the page reads (the scores and player
// list of kv_RoomMenu, the match record or the profile) and checks what the views then show. Open
// has to come first, because Menu and Record dereference what they find in the loaded scene. Some
// tests call UpdateView for an immediate result, and others play time to see the page refresh
// itself or move. Players made by Other never join the room; they exist only in the lists of the
// tests.
class ResultsTest : public WorldTest {
 protected:
  using Status = PopupResultsController::PlayerStatus;

  ResultsTest() {
    StartRooms({}, StartServices({{}, Files::PlayerFolder() / "services", false}));
    RegisterContent();
  }
  // Loading can take several frames, so up to 200 are played until a ResultsController exists;
  // without one the test fails. The further 1.2 seconds let the page settle before it is checked
  // or tapped.
  void Open(const std::string& scene) {
    Scenes::Load(scene);
    for (int i = 0; i < 200 && !Find<ResultsController>(); ++i) PlayFrame();
    ASSERT_TRUE(Find<ResultsController>());
    Play(1.2f);
  }
  static kv_RoomMenu& Menu() { return *Find<kv_RoomMenu>(); }
  static MatchResultsInfo& Record() { return *Menu().MatchResults; }
  static PlayerSettingsData& Profile() { return *Own::Profile(); }
  static PlayerPtr Other(const std::string& name, const Properties& properties = {}) {
    const auto player = std::make_shared<Player>();
    player->nickname = name;
    player->SetProperties(properties);
    return player;
  }
  static std::vector<std::string> Rows(Ref<Text> PopupResultsItemView::* text) {
    std::vector<std::string> texts;
    for (const auto* row : FindAll<PopupResultsItemView>()) texts.push_back((row->*text)->text);
    return texts;
  }
  static int CountNewItems() {
    int count = 0;
    for (const auto& gun : Profile().Weapons) count += gun->JustUnlocked;
    for (const auto& [id, item] : Profile().Items) count += item->JustUnlocked;
    return count;
  }
};

TEST_F(ResultsTest, TeamsWinLoseOrDraw) {
  Open("Results");
  struct Case {
    int own, other;
    Status status;
    int rewards;
  };
  // A draw without points, 0:0, counts as a defeat, while 3:3 has a status of its own. Only a
  // victory gives rewards 1; the other results give 3.
  for (const Case& one : {Case{0, 0, Status::Loser, 3},
                          {3, 3, Status::Man, 3},
                          {4, 3, Status::Boss, 1},
                          {3, 4, Status::Loser, 3}}) {
    Menu().Team_1_Score = one.own;
    Menu().Team_2_Score = one.other;
    EXPECT_EQ(Find<PopupResultsController>()->UpdateView(), one.status) << one.own << ":" << one.other;
    EXPECT_EQ(Record().RewardsLogicId, one.rewards) << one.own << ":" << one.other;
  }
}

TEST_F(ResultsTest, WithoutTeamsThePlaceDecidesTheRewards) {
  Open("ResultsFFA");
  const PlayerPtr me = Rooms::LocalPlayer(), a = Other("a"), b = Other("b"), c = Other("c");
  struct Case {
    std::vector<PlayerPtr> list;
    int score, rewards;
    std::string cup;
  };
  // The place is the position in the list. Being first gives gold and rewards 1, except with 0
  // points against a rival, as in {me, a}; alone, 0 points are enough. Second and third place
  // still get a cup but rewards 3, and the fourth gets no cup.
  for (const Case& one : {Case{{me, a, b}, 5, 1, "gold"},
                          {{me}, 0, 1, "gold"},
                          {{me, a}, 0, 3, ""},
                          {{a, me, b}, 5, 3, "silver"},
                          {{a, b, me}, 5, 3, "bronze"},
                          {{a, b, c, me}, 5, 3, ""}}) {
    Menu().Playerlist = one.list;
    // Only this player's score is set, so the expected cups follow from the order of the list and
    // not from comparing scores.
    me->SetProperties({{Keys::ScoreKey, one.score}});
    EXPECT_EQ(Find<PopupResultsController>()->UpdateView(), Status::Boss);
    EXPECT_EQ(Record().RewardsLogicId, one.rewards) << one.list.size();
    for (const char* cup : {"gold", "silver", "bronze"})
      EXPECT_EQ(FindByName(cup) != nullptr, one.cup == cup);
  }
}

TEST_F(ResultsTest, WithoutPointsThereIsNoRecord) {
  Open("ResultsGV");
  auto& page = *Find<PopupResultsController>();
  for (const int score : {0, 5}) {
    page.View().GvRecordPersonal->SetActive(false);
    Rooms::LocalPlayer()->SetProperties({{Keys::ScoreKey, score}});
    page.UpdateView();
    EXPECT_EQ(page.View().GvRecordPersonal->ActiveSelf(), score > 0);
  }
}

TEST_F(ResultsTest, RowsShowAnyValuesOfOtherPlayers) {
  Open("ScoreboardGV");
  // Properties of other players can have unexpected types or be absent, and the table must still
  // show something for them. 3725.5 seconds are 1 hour, 2 minutes and 5.5 seconds, shown as 02:05
  // without the hour. Kills given as text become 0, a level of 2.5 becomes 00 and a missing time
  // becomes dashes. Five players are listed, but four rows are expected.
  Menu().Playerlist = {
      Other("hours", {{Keys::TimeKey, 3725.5f}, {Keys::KillsKey, 7}, {Keys::LevelKey, 7}}),
      Other(std::string(128, 'W'), {{Keys::KillsKey, std::string("many")}, {Keys::LevelKey, 2.5f}}),
      Other("signs",
            {{Keys::KillSignKey, std::string("../../x")}, {Keys::KillSignColorKey, std::string("?")}}),
      Other("fourth"), Other("fifth")};
  Find<PopupResultsController>()->UpdateView();
  EXPECT_THAT(Rows(&PopupResultsItemView::time), testing::ElementsAre("02:05", "--:--", "--:--", "--:--"));
  EXPECT_THAT(Rows(&PopupResultsItemView::_kills), testing::ElementsAre("7", "0", "0", "0"));
  EXPECT_THAT(Rows(&PopupResultsItemView::_curLevel), testing::ElementsAre("07", "00", "00", "00"));
  for (const auto* row : FindAll<PopupResultsItemView>()) EXPECT_TRUE(row->_killSign->sprite);
}

TEST_F(ResultsTest, PicturesOfOtherPlayersAreDownloadedOnceAndFollowThem) {
  int requests = 0;
  Http::Mount(Addresses::kSocialPictures, [&requests](const HttpRequest& request) {
    ++requests;
    if (request.path.starts_with("broken")) return HttpAnswer{.status = 500};
    return HttpAnswer{.status = 200, .body = Texture(2, 2).ToPng()};
  });
  const auto playerWithPicture = [](const std::string& name) {
    return Other(name, {{Keys::AvatarUrlKey, Addresses::kSocialPictures + name + "/picture"}});
  };
  Open("ScoreboardFFA");
  Menu().Playerlist = {playerWithPicture("ann"), playerWithPicture("broken"), Other("without")};
  for (int update = 0; update < 4; ++update) {
    Play(0.6f);
    for (const auto* row : FindAll<PopupResultsItemView>()) {
      const bool hasPicture = row->_name->text == "ann";
      EXPECT_EQ(row->_fbMask->Active(), hasPicture) << row->_name->text;
      EXPECT_EQ(row->_killSign->Owner().Active(), !hasPicture) << row->_name->text;
    }
    // Puts the first player last, so ann appears in the first, third, second and again the first
    // row. A picture that stuck to its row instead of its player would be noticed.
    std::ranges::rotate(Menu().Playerlist, Menu().Playerlist.begin() + 1);
  }
  // One request each for ann and broken. The failed one isn't repeated in the later updates, and
  // the player without an address causes none.
  EXPECT_EQ(requests, 2);
}

TEST_F(ResultsTest, TheOpenTableIsUpdatedDuringTheMatch) {
  Open("ScoreboardFFA");
  Menu().Playerlist = {Rooms::LocalPlayer()};
  Rooms::LocalPlayer()->SetProperties({{Keys::KillsKey, 41}});
  Play(1);
  EXPECT_THAT(Rows(&PopupResultsItemView::_kills), testing::ElementsAre("41"));
  const auto& kills = *Find<KillFeedController>()->Get<CanvasGroup>();
  EXPECT_EQ(kills.opacity, 0) << "the news of kills must be hidden while the table covers them";
  Find<ResultsController>()->HidePopupResults();
  EXPECT_EQ(kills.opacity, 1);
}

// The room, which has this setting, no longer exists while the player reads the results.
TEST_F(ResultsTest, ATournamentNeverShowsLevels) {
  Open("Scoreboard");
  Rooms::SetRoomProperties({{Keys::Tournament, true}});
  PlayFrame();
  SceneObject& page = Pieces::NewScreen("Other").AddChild("Table");
  page.SetActive(false);
  auto& table = AddScoreboard(page, true);
  page.SetActive(true);
  EXPECT_FALSE(table.Owner().GetBelow<PopupResultsItemView>()->_curLevel->Owner().Active());
  // From here the room can't be asked, so UpdateView must use what the table learned while it was
  // connected.
  Rooms::Disconnect();
  Play(0.1f);
  table.UpdateView();
  EXPECT_FALSE(table.Owner().GetBelow<PopupResultsItemView>()->_curLevel->Owner().Active());
}

TEST_F(ResultsTest, WithoutTeamsTheRivalIsShown) {
  Open("ScoreboardFFA");
  auto& live = Find<ResultsController>()->View();
  Find<ResultsController>()->HidePopupResults();
  const auto words = [&](bool own) {
    const auto& texts = own ? std::array{live.YourPosition, live.YourNickname, live.YourScore}
                            : std::array{live.OtherPosition, live.OtherNickname, live.OtherScore};
    return texts[0]->text + " " + texts[1]->text + " " + texts[2]->text;
  };
  Play(1.5f);
  EXPECT_EQ(words(true), "2 Redkestrel 121");
  EXPECT_EQ(words(false), "1 Nightjar 143");
  EXPECT_LT(live.YourTransform->place.position.y, live.OtherTransform->place.position.y);

  // The rival now has 9 points against 121, so the rows change places. The nickname contains
  // markup, which must appear as plain characters, so rich has to be off.
  Menu().Playerlist = {Rooms::LocalPlayer(), Other("<b>second", {{Keys::ScoreKey, 9}})};
  Play(1.5f);
  EXPECT_EQ(words(true), "1 Redkestrel 121");
  EXPECT_EQ(words(false), "2 <b>second 9");
  EXPECT_FALSE(live.OtherNickname->rich);
  EXPECT_GT(live.YourTransform->place.position.y, live.OtherTransform->place.position.y);

  Menu().Playerlist = {Other("third", {{Keys::ScoreKey, 1}})};  // before this player has entered the match
  PlayFrame();
  // The text begins with a space because the position is empty: a player missing from the list has
  // no place.
  EXPECT_EQ(words(true), " Redkestrel 121");

  Menu().Playerlist = {Rooms::LocalPlayer()};  // alone against monsters
  PlayFrame();
  EXPECT_EQ(words(true), "1 Redkestrel 121");
  EXPECT_FALSE(live.OtherTransform->Owner().Active());
}

TEST_F(ResultsTest, ANewRivalsRowDoesntSlideOverThePlayers) {
  Open("ScoreboardFFA");
  Find<ResultsController>()->HidePopupResults();
  Play(1.5f);  // a better player's row is above
  // Without a rival, that row is hidden while it is still in the upper place. The worse rival
  // added next needs it in the lower place at once.
  Menu().Playerlist = {Rooms::LocalPlayer()};
  Play(1.5f);
  Menu().Playerlist = {Rooms::LocalPlayer(), Other("second", {{Keys::ScoreKey, 9}})};
  PlayFrame();
  const ResultsView& live = Find<ResultsController>()->View();
  // Only one frame has passed since the rival appeared, too short for a slide, so the row must
  // have been put below the player's directly.
  EXPECT_GT(live.YourTransform->place.position.y - live.OtherTransform->place.position.y, 60);
}

TEST_F(ResultsTest, TheLiveScoreAllocatesNothingWhileItDoesntChange) {
  Open("ScoreboardFFA");
  Find<ResultsController>()->HidePopupResults();
  Play(3);
  EXPECT_EQ(AllocationsOf(PlayFrame), 0);
}

TEST_F(ResultsTest, ButtonsLeadThroughThePagesAndToTheMenu) {
  Open("Results");
  auto& view = Find<MatchResultsController>()->View();
  EXPECT_EQ(view.BigTitleText->LocalizationKey(), "title_game_victory");
  EXPECT_FALSE(view.PrevButton->Owner().Active());
  Tap(view.NextButton);
  // The second tap is ignored, because the pages are still moving.
  Tap(view.NextButton->Owner().Active() ? view.NextButton : view.GreenQuitButton);
  Play(0.5f);
  EXPECT_FALSE(FindByName("Scoreboard"));
  EXPECT_TRUE(FindByName("Experience"));
  Tap(view.PrevButton);
  Play(0.5f);
  EXPECT_TRUE(FindByName("Scoreboard"));
  EXPECT_FALSE(FindByName("Experience"));
  EXPECT_TRUE(view.ShareButton->Owner().Active());

  MainSceneConnection::currentMatchId = 3;
  view.OnBtnNextMatchClick();
  Play(2);
  EXPECT_EQ(Scenes::Active().name, "MainScene");
}

// The button for leaving appears where "next" was.
TEST_F(ResultsTest, ASlowDoubleClickOnNextShowsTheRewards) {
  Open("ResultsGV");
  const auto& view = Find<MatchResultsController>()->View();
  Tap(view.NextButton);
  Play(0.4f);
  Drag(view.GreenQuitButton, {0, 0});  // Tap would wait
  Play(2);
  // The early click may only bring up the rewards. Leaving takes another tap, after the page has
  // had two seconds to appear.
  ASSERT_TRUE(FindByName("MonsterRewards"));
  Tap(view.GreenQuitButton);
  Play(2);
  EXPECT_EQ(Scenes::Active().name, "MainScene");
}

TEST_F(ResultsTest, ThePlayerCanLeaveWithoutTheService) {
  Open("Results");
  // Replaced after Open, so the page itself loads normally and only leaving meets a service that
  // doesn't answer. The loop gives up after 500 frames, so leaving mustn't wait forever.
  BackendClient::SetShared(std::make_unique<BackendClient>("http://127.0.0.1:9"));
  Find<MatchResultsController>()->OnBtnQuitClick();
  for (int i = 0; i < 500 && Scenes::Active().name != "MainScene"; ++i) PlayFrame();
  EXPECT_EQ(Scenes::Active().name, "MainScene");
}

TEST_F(ResultsTest, APictureOfTheTableIsShared) {
  Open("Results");
  const auto& share = Find<MatchResultsController>()->View().ShareButton;
  share->Click();
  share->Click();  // ignored, because the first click is still being processed
  Play(0.1f);
  ASSERT_TRUE(Panel::Top());
  EXPECT_EQ(Panel::Top()->title->text, "Rookfall");
  // The path follows the first line break. Without a break, find returns npos and adding 1 gives
  // 0, so the whole text would be taken.
  const std::string shared = Panel::Top()->Content().text, file = shared.substr(shared.find('\n') + 1);
  Tap(Panel::Top()->buttons[0]);
  // The name contains the time of the test's clock, so playing longer before the click would
  // change it.
  EXPECT_TRUE(file.ends_with("Rookfall_2024-05-17_12-30-01.png")) << file;
  EXPECT_TRUE(Texture::FromPng(*Files::Read(file), file));
  Play(0.1f);
  EXPECT_FALSE(Panel::Top());
}

TEST_F(ResultsTest, ExperienceCountsUpToTheNewLevel) {
  Open("Results");
  const auto& view =
      *Find<ResultsController>()->View().MatchResults->GetBelow<MatchResultsExperienceView>(true);
  Find<MatchResultsController>()->OnBtnNextClick();
  Play(1);
  // Two texts without a space between them, level 17 and progress 0: after one second the counting
  // hasn't changed them yet.
  EXPECT_EQ(view.CurLevelText->text + view.CurProgressText->text, "170");
  EXPECT_EQ(view.LeagueTotalRatingText->text, "230");
  Play(6);
  EXPECT_EQ(view.CurLevelText->text + " " + view.NextLevelText->text, "18 19");
  EXPECT_EQ(view.MatchBonusText->text + " " + view.CurProgressText->text, "143 215");
  EXPECT_EQ(view.LeaguePosRatingText->text, "15");
  EXPECT_TRUE(Profile().Progress.LeagueWasOpened.Contains("Gold"));

  // When the page is opened again, nothing moves.
  Find<MatchResultsController>()->OnBtnPreviosClick();
  Play(0.5f);
  Find<MatchResultsController>()->OnBtnNextClick();
  Play(0.1f);
  // A tenth of a second is enough for the final values, whereas the first opening still showed the
  // old ones after a full second.
  EXPECT_EQ(view.CurLevelText->text + " " + view.CurProgressText->text, "18 215");
}

TEST_F(ResultsTest, AtTheHighestLevelTheBarIsFull) {
  Open("Results");
  std::vector<std::int64_t> needed;
  ASSERT_TRUE(PlayFabManager::Instance()->TryGetScoresToLevelUp({100}, needed));
  // Old and current values are equal, so nothing is gained, and they are set before the page opens
  // and reads them. With no level above 100, the next level is shown as 100 too.
  Record().OldLevel = Profile().Progress.CurrentLevel = 100;
  Record().OldEXP = Profile().Progress.Experience = needed[0];
  Find<MatchResultsController>()->OnBtnNextClick();
  Play(0.5f);
  const auto& view = *Find<MatchResultsExperienceView>();
  EXPECT_EQ(view.CurLevelText->text + " " + view.NextLevelText->text, "100 100");
  EXPECT_EQ(view.progressBar->Size(), 1);
}

TEST_F(ResultsTest, AVideoDoublesTheExperienceOnce) {
  Open("Results");
  const auto& view =
      *Find<ResultsController>()->View().MatchResults->GetBelow<MatchResultsExperienceView>(true);
  Find<MatchResultsController>()->OnBtnNextClick();
  Play(0.5f);
  const auto before = Profile().Progress.Experience;
  EXPECT_TRUE(view.BtnDoubleExp->Owner().Active());
  // Raising the event stands for a watched video. The profile changes at once by the 215 points of
  // the match, and hiding the button prevents a second reward.
  AdsManager::Instance()->OnRewardedVideoFinishedEvent.Raise();
  EXPECT_EQ(Profile().Progress.Experience, before + 215);
  EXPECT_FALSE(view.BtnDoubleExp->Owner().Active());
  EXPECT_EQ(view.AdvertisingBonusText->text, "215");
  EXPECT_EQ(DoubleExpData::Load().Count(), 1);
}

TEST_F(ResultsTest, DoubledExperienceIsCountedPerDay) {
  Open("Results");
  const double now = DoubleExpData::CurrentTime();
  const auto load = [](const std::string& text) {
    Settings::SetText("DoubleExpData", text);
    return DoubleExpData::Load();
  };
  const auto stored = [](double time, int count) {
    return "{\"timeFirstReward\":" + std::to_string(time) + ",\"Count\":" + std::to_string(count) + "}";
  };
  // The count lasts for a day of 86400 seconds: a first reward 80000 seconds ago keeps the 4, and
  // one 90000 seconds ago gives 0. A time in the future and unreadable text also give 0.
  EXPECT_EQ(load(stored(now - 80000, 4)).Count(), 4);
  EXPECT_EQ(load(stored(now - 90000, 4)).Count(), 0);
  EXPECT_EQ(load(stored(now + 90000, 4)).Count(), 0) << "the computer's clock was wrong";
  EXPECT_EQ(load("{broken").Count(), 0);
  DoubleExpData fresh;
  fresh.SetCount(1);
  // Exact equality works because no frame is played after now was read, so the clock stands still.
  EXPECT_EQ(fresh.timeFirstReward, now);
}

TEST_F(ResultsTest, ItemsUnlockedByALevelAreMarkedAsNew) {
  Open("Results");
  // The numbers are the old and the new level. The result tells whether an item was newly marked,
  // so equal levels and a repeated call give false.
  EXPECT_FALSE(MarkJustUnlocked(*Own::Profile(), 5, 5));
  const int before = CountNewItems();
  EXPECT_TRUE(MarkJustUnlocked(*Own::Profile(), 5, 30));
  EXPECT_GT(CountNewItems(), before);
  EXPECT_FALSE(MarkJustUnlocked(*Own::Profile(), 5, 30)) << "there is nothing new to send";
}

// Players may close the game on this page, so the service must know them.
TEST_F(ResultsTest, ItemsUnlockedByAVideoAreMarkedAsNew) {
  Open("Results");
  Find<MatchResultsController>()->OnBtnNextClick();
  Play(0.5f);
  const int before = CountNewItems();
  Record().EXP = 100'000;
  AdsManager::Instance()->OnRewardedVideoFinishedEvent.Raise();
  Play(10);
  // Fetches the profile from the service again, so marks that had not been sent would be missing
  // from the count.
  Own::Store().GetCombinedInfo();
  Play(1);
  EXPECT_GT(CountNewItems(), before);
}

}

// A whole tournament in the real menu, played with its buttons: entering it, the ranking, and the return with
// a prize.
#include "app/rooms.h"
#include "app/services.h"
#include "content/content.h"
#include "engine/net/http.h"
#include "engine/scene/application.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/storage/files.h"
#include "engine/storage/secrets.h"
#include "engine/storage/settings.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/connection_popups.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/equipment/weapon_page.h"
#include "game/menu/home/home.h"
#include "game/menu/home/tournament_rewards_switch.h"
#include "game/menu/hub/loading.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/hub/popup_queue.h"
#include "game/menu/loadout/loadout_hub.h"
#include "game/menu/parts/your_reward.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/tournament/game_mode_popup.h"
#include "game/menu/tournament/leaderboards_tournament.h"
#include "game/menu/tournament/tournament_countdown.h"
#include "game/menu/tournament/tournament_popups.h"
#include "game/menu/tournament/tournament_results.h"
#include "game/widgets/tournament_badge.h"
#include "services/addresses.h"
#include "services/panels/panel.h"
#include "services/rooms/client.h"
#include "tests/support/hands.h"
#include "tests/support/log_lines.h"
#include "tests/support/world_test.h"

namespace {

// Plays the tournament through the real menu of a single game, with the services running inside
// the test. GoOver signs a new player in and enters the tournament, and most tests start with it.
// They then move the shared clock towards the end of the tournament, or mount handlers that make
// its service fail, and reload "MainScene" to see how the menu reacts. Popups open one after
// another, so many tests play for some seconds and close them before they press the next button.
class CupTest : public WorldTest {
 protected:
  CupTest() {
    StartRooms({}, StartServices({{}, Files::PlayerFolder() / "services", false}));
    RegisterContent();
    // Marks the tutorial as done, so that it doesn't come between the player and the menu.
    Settings::SetInt("TutorialComplete", 1);
  }
  static PlayerSettingsData& Profile() { return *Own::Profile(); }
  static MainSceneConnection& Hub() { return *Find<MainSceneConnection>(); }
  static void ShowModes() {
    // The popup gets its manager and connection from the current hub, so the main scene must be
    // loaded.
    ShowPopup<PopupGameModeView>([](PopupGameModeView& popup) {
      popup.gameOnManager = Hub().gameOnManager;
      popup.photonConnection = &Hub();
    });
  }
  // Leaves the results of a match as their button does.
  static void PressNextMatch() {
    // Has to be set before the scene loads, because the new menu finds the waiting match there.
    MainSceneConnection::nextMatchId = 1;
    Scenes::Load("MainScene");
  }
  // Enters the tournament as a new player who has just reached the required level.
  void GoOver() {
    Scenes::Load("MainScene");
    for (const char* name : {"btnAgree", "btnContinue", "btnSignIn"}) Choose(name);
    Play(6);
    // The level is raised after signing in, when the profile is there, and before the popup offers
    // the tournament.
    Profile().Progress.CurrentLevel = 2;
    ShowModes();
    Choose("btnTournament");
    Choose("cup_ok");
    ASSERT_TRUE(Profile().Tournament.TournamentMode());
  }
  // The game offers the tournament from its second start, but not yet to this new player.
  static void BeginForTheSecondTime() {
    // Each call counts as one start of the game.
    for (int launches = 0; launches < 2; ++launches) AnalyticsManager::Init();
    Scenes::Load("MainScene");
    for (const char* name : {"btnAgree", "btnContinue", "btnSignIn"}) Choose(name);
    // Closing them once wouldn't do, since further popups may follow. They are closed ten times, a
    // second apart.
    for (int popups = 0; popups < 10; ++popups, Play(1)) PopupManager::Instance()->CloseAllPopups();
  }
};

TEST_F(CupTest, APlayerEntersATournamentAndGetsThePrize) {
  // Records from the very beginning, so that the search for secrets at the end covers the entry as
  // well.
  const LogLines log;
  GoOver();

  // Reports a match, without playing it.
  auto& service = *GameOnAPI::Instance();
  // The second callback is for failure. The match id that SubmitScore uses is known once the
  // service has answered, hence the short wait.
  Hub().gameOnManager->EnterMatch([] {}, [] { ADD_FAILURE(); });
  Play(0.2f);
  clock.Advance(60);
  service.SubmitScore(GameOnAPI::currentMatchId, 120);
  Play(0.2f);

  Profile().Progress.KillSignColor = "FF0000";  // changed since the service has received the player's data
  auto& board = *Hub().Get<MenuPages>()->Find<LeaderboardsTournamentController>();
  board.Owner().SetActive(true);
  Play(0.5f);
  EXPECT_EQ(board.View().LeaderboardItems.Shown().size(), 1u);
  // The player's own row must show the colour of the current profile, not the older one that the
  // service knows: "FF0000" is (1, 0, 0).
  EXPECT_EQ(board.View().leaderboardItemMe->killsign->tint, Color(1, 0, 0));
  EXPECT_EQ(board.View().leaderboardItemMe->badge->tournamentScore->text, "120");
  EXPECT_EQ(board.View().leaderboardItemMe->nickname->text, Rooms::LocalPlayer()->nickname);
  EXPECT_THAT(Find<TournamentCountdown>()->Get<Text>()->text, testing::StartsWith("02:"))
      << "the tournament must still run for two days";
  Choose("btnBack");
  EXPECT_EQ(Find<TournamentRewardsSwitch>()->rank->text, "1-3");

  // Copied now, because the service object is destroyed below.
  const std::vector<std::string> secrets{service.PlayerToken(), service.SessionId(), service.SessionApiKey(),
                                         service.gamePubKey};
  // The player closes the game, and starts it again when the tournament is over.
  DestroyNow(&service.Owner());
  // About two days were left, so three days later the tournament is over.
  clock.Advance(3 * 86400);
  Scenes::Load("MainScene");
  // Read before the prize is claimed, to compare with the amount afterwards.
  const int golds = Profile().Currency->Get(PlayerCurrencyType::Golds);
  Choose("ClaimButton");
  EXPECT_FALSE(Profile().Tournament.TournamentMode());
  Play(1);
  EXPECT_GT(Profile().Currency->Get(PlayerCurrencyType::Golds), golds);
  EXPECT_TRUE(Find<PopupYourRewardView>());
  EXPECT_TRUE(Profile().Tournament.lastTournament.empty());
  Play(3);
  std::vector<std::string> amounts;
  for (const auto* tile : FindAll<RewardItemData>()) amounts.push_back(tile->_count->text);
  EXPECT_THAT(amounts, testing::Contains("300"));  // the Golds in the chest

  for (const std::string& secret : secrets) {
    // An empty string would make the search meaningless, so each secret must have a value.
    ASSERT_FALSE(secret.empty());
    EXPECT_THAT(log.With(secret), testing::IsEmpty());
  }
}

TEST_F(CupTest, APrizeIsShownAsOnePackWithItsContents) {
  GoOver();
  ShowPopup<PopupTournamentRewardsView>([](auto&) {});
  Play(0.5f);
  const auto prizes = FindAll<TournamentRewardItemView>();
  ASSERT_FALSE(prizes.empty());
  EXPECT_THAT(prizes.front()->_description->text, testing::HasSubstr("Box of Parts (50)"));
}

TEST_F(CupTest, PlayersWithoutPointsAreToldOnce) {
  GoOver();
  EXPECT_EQ(Find<HomeController>()->View().badge->tournamentScore->text, "0");
  // Enters a match but reports no score, which leaves the player without points.
  Hub().gameOnManager->EnterMatch([] {}, [] { ADD_FAILURE(); });
  Play(0.2f);
  clock.Advance(3 * 86400);
  Scenes::Load("MainScene");
  Choose("GotItButton");
  // The message was confirmed after the first load, so this second one mustn't bring it back.
  Scenes::Load("MainScene");
  Play(8);
  EXPECT_FALSE(Find<PopupTournamentCompletedView>());
}

TEST_F(CupTest, PlayersWithoutAMatchWaitForNoResults) {
  GoOver();
  Play(8);
  PopupManager::Instance()->CloseAllPopups();
  // Leaves 300 seconds, so the tournament is in its last five minutes.
  clock.Advance(Hub().gameOnManager->currentTournamentInfo->UntilEnd().TotalSeconds() - 300);
  Choose("btnBattle");
  Choose("cup_to_career");
  // Looks every half second for 15 seconds, so that a popup that appears briefly is noticed too.
  for (int i = 0; i < 30; ++i) {
    Play(0.5f);
    EXPECT_FALSE(Find<PopupTournamentResultsInProcessView>());
  }
  EXPECT_FALSE(Own::IsInTournament());
}

TEST_F(CupTest, PlayersCanReturnToTheCareerWithoutTheTournamentService) {
  GoOver();
  // From here on, each request to the tournament service fails with a connection error.
  Http::Mount(Addresses::Tournaments(), [](const HttpRequest&) { return HttpAnswer{.error = "no route"}; });
  Scenes::Load("MainScene");
  Play(2);  // until the old menu has gone
  Choose("btnCareer");
  for (int news = 0; news < 4; ++news) {
    Play(4);
    PopupManager::Instance()->CloseAllPopups();
  }
  Choose("btnBattle");
  Play(4);
  EXPECT_FALSE(Profile().Tournament.TournamentMode());
  EXPECT_TRUE(Rooms::InRoom());
}

// Until the tournament is known, the player can choose any universe.
TEST_F(CupTest, ATournamentThatLoadsLateKeepsItsLoadout) {
  GoOver();
  const int own = Profile().CurrentLoadout;
  const int rifle = Profile().Loadouts[own]->PrimaryWeaponID;
  // Only the list of tournaments fails; the rest of the service still answers.
  const std::string list = Addresses::Tournaments() + "/tournaments";
  Http::Mount(list, [](const HttpRequest&) { return HttpAnswer{.error = "no route"}; });
  GameOnManager::CurrentTournamentInfo.reset();  // as if the game had been started again
  Scenes::Load("MainScene");
  Play(8);
  PopupManager::Instance()->CloseAllPopups();
  Choose("btnEquipment");
  // Selects a loadout other than the tournament's, which is possible as long as the tournament is
  // unknown.
  Find<EquipmentLoadoutController>()->UpdateCurrentLoadoutValue(own + 1, "", true);
  Tap(*FindByName("SlotsPrimaryWeapon")->GetBelow<Button>());
  Play(0.5f);
  // Taps one weapon after another until one can be equipped, and leaves the rest alone.
  for (const auto& row : Find<EquipmentWeaponController>()->own.Shown()) {
    if (!CanPress("btnEquip")) Tap(row);
  }
  ASSERT_TRUE(CanPress("btnEquip"));
  ShowPopup<PopupPending>();  // the page is waiting for an answer that it won't hear once it is closed
  ShowPopup<PopupLostConnectionView>();
  // An empty handler removes the failing one, so the list can be loaded again.
  Http::Mount(list, {});
  // Long enough for the game to ask for the list again. The tournament's loadout must then be
  // back, and the pending popup gone.
  Play(31);
  EXPECT_EQ(Profile().CurrentLoadout, own);
  EXPECT_FALSE(Find<PopupPending>());
  Choose("btnReconnect");
  // If the button can still be pressed, it mustn't put the chosen weapon into the tournament's
  // loadout.
  if (CanPress("btnEquip")) Choose("btnEquip");
  EXPECT_EQ(Profile().Loadouts[own]->PrimaryWeaponID, rifle);
}

TEST_F(CupTest, LateAnswersDontTakePlayersOutOfTheStore) {
  GoOver();
  Play(8);
  PopupManager::Instance()->CloseAllPopups();
  // The final slash limits the failure to requests about a single tournament, such as the entry.
  // The list itself still loads.
  const std::string entry = Addresses::Tournaments() + "/tournaments/";
  Http::Mount(entry, [](const HttpRequest&) { return HttpAnswer{.error = "no route", .delay = 5}; });
  Choose("btnBattle");
  Choose("cup_fight");
  // After one second the answer, which takes five, is still on its way, and the store must be out
  // of reach. Five seconds later it has arrived.
  Play(1);
  EXPECT_FALSE(CanPress("btnStore"));
  Play(5);
  Panel::Top()->Choose(0);  // closes the message that the service doesn't answer
  Choose("btnStore");
}

TEST_F(CupTest, AnExpiredSessionIsReplacedInTheSameMenu) {
  GoOver();
  Play(8);
  PopupManager::Instance()->CloseAllPopups();
  const std::string entry = Addresses::Tournaments() + "/tournaments/";
  // 401 is the HTTP status for a request without valid credentials.
  Http::Mount(entry, [](const HttpRequest&) { return HttpAnswer{.status = 401}; });
  Choose("btnBattle");
  Choose("cup_fight");
  Play(1);
  // The service accepts requests again. The player stays in the same menu, and half a minute later
  // the entry must work.
  Http::Mount(entry, {});
  Panel::Top()->Choose(0);
  Play(31);
  Choose("btnBattle");
  Play(5);
  EXPECT_TRUE(Rooms::InRoom());
}

TEST_F(CupTest, PlayersCanFightAfterLosingTheConnectionAtTheEntry) {
  GoOver();
  Play(8);
  PopupManager::Instance()->CloseAllPopups();
  Choose("btnBattle");
  // The connection breaks between opening the popup and pressing its button. That attempt may
  // fail, but it mustn't block the second one.
  Rooms::Disconnect();
  Choose("cup_fight");
  Play(5);
  EXPECT_FALSE(Rooms::InRoom());
  Choose("btnBattle");
  Play(5);
  EXPECT_TRUE(Rooms::InRoom());
}

TEST_F(CupTest, AFinishedCupEndsEvenIfTheDevicesClockIsSlow) {
  GoOver();
  Play(8);
  PopupManager::Instance()->CloseAllPopups();
  clock.Advance(Hub().gameOnManager->currentTournamentInfo->UntilEnd().TotalSeconds());
  // When the tournament ends at 12:00, this clock shows 10:00, so by the game's own time two hours
  // are left.
  SetClock behind(clock.Utc() - TimeSpan::FromSeconds(7200), clock.ZoneOffset());
  Clock::SetShared(&behind);  // the service's clock is correct, only this game's is two hours behind
  Choose("btnBattle");
  Play(2);  // the game notices the change, and asks for the time
  Choose("cup_fight");
  Play(1);
  EXPECT_TRUE(Find<PopupTournamentFinishedView>());
  Choose("cup_to_career");
  Play(10);
  EXPECT_FALSE(Own::IsInTournament());
  // The other clock is a local variable, so the shared one has to be restored before the test
  // returns.
  Clock::SetShared(&clock);
}

TEST_F(CupTest, ACupCanEndWhileThePopupAboutItsLastMinutesIsOpen) {
  GoOver();
  Play(8);
  PopupManager::Instance()->CloseAllPopups();
  // Three seconds are left when the popup opens, and four are played, so the end falls into the
  // time in which it is open.
  clock.Advance(Hub().gameOnManager->currentTournamentInfo->UntilEnd().TotalSeconds() - 3);
  Choose("btnBattle");
  EXPECT_TRUE(Find<PopupTournamentExpiredView>());
  Play(4);
  EXPECT_FALSE(Find<PopupTournamentExpiredView>());
  EXPECT_TRUE(Find<PopupTournamentFinishedView>());
  Choose("cup_to_career");
  EXPECT_FALSE(Own::IsInTournament());
}

TEST_F(CupTest, ACupCanBeginWhileThePopupForLowLevelsIsOpen) {
  Scenes::Load("MainScene");
  for (const char* name : {"btnAgree", "btnContinue", "btnSignIn"}) Choose(name);
  Play(6);
  // A minute after the end, the reloaded menu should already know the next tournament, which
  // hasn't begun.
  clock.Advance(Hub().gameOnManager->currentTournamentInfo->UntilEnd().TotalSeconds() + 60);
  Scenes::Load("MainScene");
  Play(6);
  const auto next = Hub().gameOnManager->currentTournamentInfo;
  ASSERT_TRUE(next->IsToCome());
  // The popup opens 3 seconds before the start. The first pass looks 1.5 seconds before it and the
  // second, 3 seconds later, 1.5 seconds after it. The popup stays open all the time.
  clock.Advance(next->UntilStart().TotalSeconds() - 3);
  ShowModes();
  Play(1.5f);
  const auto& popup = *Find<PopupGameModeView>();
  for (const bool runs : {false, true}) {
    EXPECT_EQ(popup.tournamentInactiveLive->Active(), runs);
    EXPECT_EQ(popup.tournamentInactiveUpcoming->Active(), !runs);
    Play(3);
  }
}

TEST_F(CupTest, FrequentWinnersGetAChampionsSkinBeforeTheNextMatch) {
  GoOver();
  // Switches off the information about the controls, which would otherwise come before the match.
  Settings::SetInt("showTournamentControlsInfo", 0);
  auto& store = Own::Store();
  for (int i = 0; i < 5; ++i) store.TournamentMatchEnded(30, 3, 1, true);
  Profile().Tournament.winsForSkins = 5;
  // The menu loads the profile again, so the number of wins must be stored with the service as
  // well.
  PlayFabManager::Instance()->SetUserData("Tournament", JsonText(Profile().Tournament), true);
  Play(0.5f);
  const std::string skin =
      store.GetItemFromCatalog("TournamentRewardsPrizesSkins")->Container->items->front();
  EXPECT_FALSE(store.HasItemInInventoty(skin));
  PressNextMatch();
  Play(8);
  const auto* reward = Find<PopupYourRewardView>();
  ASSERT_TRUE(reward);
  EXPECT_TRUE(store.HasItemInInventoty(skin));
  EXPECT_EQ(Profile().Tournament.winsForSkins, 0);
  // The match waits while the reward is open, and starts once it has been closed.
  EXPECT_FALSE(Rooms::InRoom());
  PopupManager::Instance()->CloseAllPopups();
  Play(8);
  EXPECT_TRUE(Rooms::InRoom());
}

TEST_F(CupTest, TheWayToTheNextMatchShowsItsArenaAndNeverTheMenu) {
  GoOver();
  Settings::SetInt("showTournamentControlsInfo", 0);
  PressNextMatch();
  PlayFrame();
  // Read after one frame, when the new menu has chosen the match. The room that is entered later
  // must have this arena.
  const int arena = MainSceneConnection::currentMatchId;
  for (int frame = 0; frame < 1000 && !Rooms::InRoom(); ++frame) {
    // Checked before each frame, so that the menu can't appear even for a moment. After 1000
    // frames without a room, the assertion below fails.
    ASSERT_FALSE(CanPress("btnStore")) << frame;
    PlayFrame();
  }
  ASSERT_TRUE(Rooms::InRoom());
  EXPECT_EQ(Hub().GetMatchId(*Rooms::Room()), arena);
}

TEST_F(CupTest, ANextMatchThatHadToWaitDoesntStartAfterThePlayerHasOpenedAPage) {
  GoOver();
  Settings::SetInt("showTournamentControlsInfo", 0);
  PressNextMatch();
  Play(0.1f);
  // Announces a popup that doesn't come, so the match has to wait for its turn.
  PopupQueue::Expect(PopupQueue::Turn::TournamentSkin);  // the service is slow
  Choose("btnStore");
  Play(15);
  Choose("btnBack");
  // Back at home, the old request mustn't start a match that the player no longer expects.
  Play(8);
  EXPECT_FALSE(Rooms::InRoom());
}

TEST_F(CupTest, ANextMatchThatHadToWaitStartsEvenIfThePlayerMinimisesTheGame) {
  GoOver();
  Settings::SetInt("showTournamentControlsInfo", 0);
  PressNextMatch();
  Play(0.5f);
  const SceneObject& loading = *Hub().LoadingPrefab->Get<Loading>()->_main;
  EXPECT_EQ(loading.FindChild("Text")->Get<LocalizationTextUI>()->LocalizationKey(), "menu_entering_match");
  PopupQueue::Expect(PopupQueue::Turn::TournamentSkin);  // the service is slow
  Play(5);
  // While the match waits, the menu can be used.
  ASSERT_TRUE(CanPress("btnStore"));
  // Being paused isn't the same as opening a page: the waiting match must still start afterwards.
  Application::SetPaused(true);
  Play(15);
  Application::SetPaused(false);
  Play(5);
  EXPECT_TRUE(Rooms::InRoom());
}

TEST_F(CupTest, PlayersWhoHaveJustEnteredArentAskedHowTheyWantToPlay) {
  BeginForTheSecondTime();
  // The level is sufficient before the button is pressed, so the player can enter at once.
  Profile().Progress.CurrentLevel = 2;
  for (const char* name : {"GameModeActiveButton", "cup_ok"}) Choose(name);
  Play(5);
  EXPECT_TRUE(Own::IsInTournament());
  EXPECT_FALSE(Find<PopupGameModeView>());
}

TEST_F(CupTest, PlayersWhoseLevelWasTooLowAreAskedOnceTheyMayEnter) {
  BeginForTheSecondTime();
  // The new player's level is too low, so the button leads to the locked popup. After the level
  // has risen, the next load of the menu must ask.
  Choose("GameModeActiveButton");
  ASSERT_TRUE(Find<PopupTournamentLockedView>());
  PopupManager::Instance()->CloseAllPopups();
  Profile().Progress.CurrentLevel = 2;
  Scenes::Load("MainScene");
  Play(8);
  EXPECT_TRUE(Find<PopupGameModeView>());
}

}

// A match between two real games in one of the game's own arenas, with bots.
#include "engine/net/http.h"
#include "engine/picture/camera.h"
#include "engine/scene/application.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/trees/tree.h"
#include "game/account/own.h"
#include "game/framework/core/popup_manager.h"
#include "game/framework/core/virtual_input.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/bots/monster_waves.h"
#include "game/match/bots/trees_controller.h"
#include "game/match/bots/unit_behavior_initializer.h"
#include "game/match/damage_info.h"
#include "game/match/match_results_info.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/player/player_names.h"
#include "game/match/player/player_sync.h"
#include "game/match/player/ragdoll.h"
#include "game/match/rules/afk_detect.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/live_score.h"
#include "game/match/rules/room_menu.h"
#include "game/match/rules/round_time.h"
#include "game/match/weapons/bullet.h"
#include "game/match/weapons/gun.h"
#include "game/match/weapons/gun_manager.h"
#include "services/backend/client.h"
#include "services/panels/panel.h"
#include "tests/app/match/match_games.h"

namespace {

// Plays whole matches in two games at once, and checks that both agree on players, bots, scores,
// waves and results, also when one player leaves, pauses or is idle. Each body runs in both games.
// Branches on isAnn or isBob choose who acts, and the Play calls let time pass and messages arrive
// before anything is compared. Ann is the first master, whose game creates the bots and runs their
// behaviour trees, so tests let her leave or pause to hand these tasks to Bob. Most values are
// fetched anew from Menu() and Manager(), which exist only while a level is loaded.
class MatchTest : public MatchGames {
 protected:
  // The pause menu must be open, since the button for leaving is looked up by its name and used
  // without a check. The second tap answers the question that the first one opens.
  static void Leave() {
    Tap(*FindByName("btnLeave"));
    Tap(*FindByName("btnYes"));
  }
};

TEST_F(MatchTest, TwoPlayersPlayWithBotsAndOneLeaves) {
  Enter(GameMode::FFA);
  EXPECT_EQ(Manager().Bots().size(), 6u);
  EXPECT_FALSE(Manager().OurPlayer);
  // The overview camera turns around the level, but bullet holes mustn't turn with it.
  EXPECT_NE(Manager().m_RoomCamera->Owner().EulerAngles().y, 0);
  EXPECT_EQ(Manager().Owner().Rotation(), kNoTurn);
  Tap(Menu()->PausePanel->View().deployButton);
  // Shorter than the wait in Deploy(), so that the weapon is checked very soon after the player
  // has appeared.
  Play(0.05f);
  ASSERT_TRUE(Manager().OurPlayer);
  EXPECT_TRUE(Manager().OurPlayer->GetBelow<kv_GunManager>()->HoldsGun())
      << "players mustn't appear without their weapons";
  EXPECT_FALSE(Menu()->showMenu);
  const auto listed = Names(Menu()->Playerlist);
  // Six bots and two players make eight. The set drops repeated names, so a smaller number means
  // that two share a name or someone is missing.
  EXPECT_EQ(std::set(listed.begin(), listed.end()).size(), 8u);

  Menu()->ShowPause();
  Play(0.1f);
  if (isBob) Leave();
  Play(1);
  EXPECT_EQ(Scenes::Active().name, isBob ? "MainScene" : "Kestrun");
  Play(2);
  EXPECT_EQ(FindAll<kv_AISync>().size(), isBob ? 0u : 7u);  // a new bot has taken Bob's place
}

TEST_F(MatchTest, ScoresAreShownWhileTheirKeyIsHeld) {
  Enter(GameMode::FFA);
  Deploy();
  CrossPlatformInputManager::SwitchTo(CrossPlatformInputManager::Source::Hardware);
  const auto areShown = [] { return Menu()->ResultsPanel->View().PopupResults->ActiveSelf(); };
  for (const bool isHeld : {true, false}) {
    Input::FeedKey(Key::Tab, isHeld);
    Play(0.1f);
    EXPECT_EQ(areShown(), isHeld);
    EXPECT_TRUE(Input::PointerIsHeld())
        << "the player must be able to run and look around while the scores are shown";
  }
  // Both events are fed before a frame is played, so the game gets the press and the release
  // together.
  for (const bool isHeld : {true, false}) Input::FeedKey(Key::Tab, isHeld);
  Play(0.1f);
  EXPECT_FALSE(areShown()) << "the scores must be hidden again after a press and release between two frames";
  Input::FeedKey(Key::Tab, true);
  Play(0.1f);
  // The key is still held here and its release is never fed. The loss of input alone must hide the
  // scores.
  Input::TakeAway();
  Play(0.1f);
  EXPECT_FALSE(areShown()) << "the scores must be hidden when another window gets the focus";

  for (const bool isPaused : {true, false}) {
    // The first round opens the pause menu and the second resumes the match, so the same key is
    // tried in both states.
    isPaused ? Menu()->ShowPause() : Tap(Menu()->PausePanel->View().resumeButton);
    Input::FeedKey(Key::Tab, true);
    Play(0.1f);
    EXPECT_EQ(Menu()->ResultsPanel->View().TableGround->Active(), isPaused)
        << "the table needs a background in the pause menu, and none during the match";
    Input::FeedKey(Key::Tab, false);
    Play(0.1f);
  }

  Menu()->IsFinish = true;
  Input::FeedKey(Key::Tab, true);
  Play(0.1f);
  EXPECT_FALSE(areShown())
      << "the scores must stay hidden after the match, because the results have their own";
}

// Bob has met another player, so his game wants to save his account.
TEST_F(MatchTest, ASilentServiceKeepsNobodyInTheMatch) {
  Enter(GameMode::FFA);
  Http::Mount("http://silent", [](const HttpRequest& request) {
    const bool isLogin = Json::parse(*request.body)["operation"] == "Login";
    const BackendAnswer answer{.error = {}, .result = LoginAnswer{"Ann", "ticket"}};
    // Only the login is answered at once. Any other request waits a billion seconds, so a game
    // that waited for its account to be saved would never leave the match.
    return HttpAnswer{.status = 200, .body = JsonText(answer), .delay = isLogin ? 0 : 1e9};
  });
  BackendClient::SetShared(std::make_unique<BackendClient>("http://silent"));
  BackendClient::Shared().Login({}, false, {}, {});
  Play(0.1f);
  // Ann leaves a second before Bob, so each game is tested on its own way out.
  if (isAnn) Menu()->LeftOfRoom();
  Play(1);
  if (isBob) Menu()->LeftOfRoom();
  Play(5);
  EXPECT_EQ(Scenes::Active().name, "MainScene");
}

// The number of bots stays the same, and dead ones return.
TEST_F(MatchTest, TheNextMasterContinuesToCreateBots) {
  Enter(GameMode::TDM);
  Deploy();  // both players enter at the same moment, and still get different sides
  Play(0.2f);
  ASSERT_EQ(Manager().Bots().size(), 6u);
  const Ref<SceneObject> victim = Manager().Bots().front();
  // The name is copied, because the bot itself will be gone when it is compared.
  const std::string name = victim->name;
  // Both games set this directly and no damage is dealt, so the bot is dead on either side when
  // Ann leaves.
  victim->Get<kv_PlayerDamageManager>()->dead = true;
  // Ann goes before the dead bot has been replaced, so the task passes to Bob's game.
  if (isAnn) Menu()->LeftOfRoom();
  Play(5.5f);
  if (isAnn) return;
  EXPECT_TRUE(Rooms::IsMaster());
  EXPECT_FALSE(victim);
  const auto delta = Names(Menu()->GetPlayerListByTeam(Team::Delta, true)),
             recon = Names(Menu()->GetPlayerListByTeam(Team::Recon, true));
  // Four on each side are Bob and seven bots, because another bot has taken Ann's place.
  EXPECT_EQ(delta.size(), 4u);
  EXPECT_EQ(recon.size(), 4u);
  std::set<std::string> names(delta.begin(), delta.end());
  names.insert(recon.begin(), recon.end());
  EXPECT_EQ(names.size(), 8u);
  // The replacement carries the name of the bot that died.
  EXPECT_TRUE(names.contains(name));
}

// Each player sends the positions where they see the bots, as properties.
TEST_F(MatchTest, BothPlayersSeeTheSameFightAndItSurvivesItsMaster) {
  Enter(GameMode::FFA);
  Deploy();
  ASSERT_EQ(Manager().Bots().size(), 6u);
  int tracers = 0;
  for (int second = 0; second < 12; ++second) {
    // The key goes down in seconds 0 and 8 and up in the seconds that follow them.
    Input::FeedKey(Key::W, second % 8 == 0);  // moves now and then, because idle players are sent home
    Play(1);
    for (const kv_Bullet* bullet : FindAll<kv_Bullet>()) tracers += bullet->isTracer;
  }
  EXPECT_GT(tracers, 0);
  Properties places;
  for (const auto& bot : Manager().Bots()) {
    // The bot's name is part of the key, so the positions of all bots fit into one set of
    // properties and can be matched in the other game.
    places[bot->name + " x"] = bot->Position().x;
    places[bot->name + " z"] = bot->Position().z;
  }
  Rooms::LocalPlayer()->SetProperties(places);
  Play(0.1f);
  // Ann is player 1 and Bob is player 2, so each game looks up the other one.
  const PlayerPtr other = Rooms::FindPlayer(isAnn ? 2 : 1);
  for (const auto& bot : Manager().Bots()) {
    // Only x and z were sent. The height is taken from this game's own bot, so the distance below
    // is measured along the ground.
    const Vec3 seen{Property<float>(other->Table(), bot->name + " x"), bot->Position().y,
                    Property<float>(other->Table(), bot->name + " z")};
    EXPECT_LT(Distance(seen, bot->Position()), 2.5f) << bot->name;
  }

  if (isAnn) Menu()->LeftOfRoom();
  Play(1);
  // Ann has nothing left to check, but her game plays on for the same 12 seconds as Bob's loop.
  if (isAnn) return Play(12);
  float harm = 0;
  for (int second = 0; second < 12; ++second) {
    Input::FeedKey(Key::W, second % 8 == 0);
    Play(1);
    for (const auto& bot : Manager().Bots()) {
      const auto& health = *bot->Get<kv_PlayerDamageManager>();
      // Lost health is added up again every second, so the sum has no meaning as an amount.
      // Anything above zero shows that the bots still fight under their new master.
      harm += health.maxHealth - health.health;
      const auto& brain = *bot->Get<kv_AISync>()->BehaviorInitializer();
      // Bob's game must now run a tree for each living bot and none for a dead one.
      EXPECT_EQ(bool(brain.BehaviorTree()), !health.IsDead()) << bot->name;
    }
  }
  EXPECT_GT(harm, 0);
}

// Bots spare players only for the first seconds of a game's first match. After a win, these are five.
TEST_F(MatchTest, BotsStillAttackPlayersAfterTheirMasterHasLeft) {
  // The steps of Enter are written out here, because the number of wins must be set after the
  // login and before the match begins.
  LogIn();
  PlayFabManager::Instance()->SetStatistics("NumOfWins", 1);
  MeetInRoom(RoomFor(GameMode::FFA, 600));
  if (isAnn) Rooms::LoadLevel("Kestrun");
  Play(6.5f);
  Deploy();
  // Slightly longer than the five seconds in which players are spared, so that attacks are allowed
  // before Ann leaves.
  Play(5.5f);
  if (isAnn) Menu()->LeftOfRoom();
  Play(1);
  if (isAnn) return;
  ASSERT_TRUE(Rooms::IsMaster());
  EXPECT_TRUE(TreesController::Instance()->CanAtackPlayer);
}

// Beginners meet one weak bot in each team. Here, Recon's makes room for a player.
TEST_F(MatchTest, WeakBotsDontGatherInOneTeam) {
  Enter(GameMode::TDM);
  if (isBob) return;  // only the master creates bots
  // Counts the beginners' bots of one team. Two calls are enough to see whether they are spread
  // over both sides.
  const auto weakBotsOf = [](Team team) {
    return std::ranges::count_if(Manager().Bots(), [team](const auto& bot) {
      auto& sync = *bot->template Get<kv_AISync>();
      return sync.Team() == team && sync.BehaviorInitializer()->isForBeginners;
    });
  };
  // Recon loses its weak bot here, which the next check makes sure of. Only Delta has one left
  // when the bots are created again.
  Manager().DestroyBotAsTeam(Team::Recon);
  ASSERT_EQ(weakBotsOf(Team::Recon), 0);
  // The loop goes over a copy of the list, because respawning replaces bots in the original.
  for (const auto& bot : kv_GameManager::BotList(Manager().Bots())) Manager().RespawnBot(bot);
  EXPECT_EQ(weakBotsOf(Team::Delta), 1);
  EXPECT_EQ(weakBotsOf(Team::Recon), 1);
}

// Bob joins during the fourth wave. After Ann has left, his game sends the fifth.
TEST_F(MatchTest, LateJoinersSeeTheSameWaveAndCanStartTheNext) {
  const auto killMonsters = [] {
    kv_OnDamageInfo hit;
    hit.mFrom = Rooms::LocalPlayer()->nickname;
    // Far more than needed, so that each monster dies from one hit.
    hit.mDamage = 1000;
    // A copy again, as deaths can change the list during the loop. Monsters that have gone in the
    // meantime are skipped.
    for (const auto& monster : kv_GameManager::BotList(Manager().Bots()))
      if (monster) monster->Get<kv_PlayerDamageManager>()->GetDamage(hit);
  };
  const auto wave = [] { return Manager().MorkinSpawnManager->WavesCount; };
  const auto survive = [this](int seconds) {
    for (int second = 0; second < seconds; ++second) {
      // Before Bob joins there is no level in his game and Manager() would have nothing to return,
      // so the menu is looked for first.
      if (Find<kv_RoomMenu>() && Manager().OurPlayer) {
        auto& player = *Manager().OurPlayer->Get<kv_PlayerDamageManager>();
        // Health is filled up before each second, so that the monsters can't end the test by
        // killing a player.
        player.health = player.maxHealth = 1000;
      }
      Play(1);
    }
  };
  LogIn();
  EnterLobby();
  // Ann opens the room alone. Bob stays in the lobby and plays the same 52 seconds there before he
  // joins.
  if (isAnn) Rooms::Create("room", RoomFor(GameMode::GV, 3600));
  Play(0.1f);
  if (isAnn) Rooms::LoadLevel("Gravemoor");
  for (int second = 0; second < 52; ++second) {
    Input::FeedKey(Key::W, second % 8 == 0);
    // Ann clears a wave only when it has appeared completely, and stops at the fourth, so that Bob
    // finds it alive.
    survive(1);
    if (isAnn && Find<kv_RoomMenu>() && wave() < 4 && !Manager().MorkinSpawnManager->IsSpawning())
      killMonsters();
  }
  if (isBob) Rooms::Join("room");
  survive(8);
  ASSERT_TRUE(Menu());
  EXPECT_EQ(wave(), 4);
  EXPECT_EQ(Manager().Bots().size(), 6u);
  for (const auto& monster : Manager().Bots()) {
    auto& brain = *monster->Get<kv_AISync>()->BehaviorInitializer();
    // Both games show the six monsters, but only the master's game thinks for them.
    EXPECT_EQ(bool(brain.BehaviorTree()), isAnn) << monster->name;
  }

  // The death of the fourth wave starts the fifth, and three seconds later Ann leaves in the
  // middle of it.
  if (isAnn) killMonsters();
  survive(3);
  if (isAnn) Menu()->LeftOfRoom();  // half of the fifth wave hasn't appeared yet
  survive(10);
  if (isAnn) return Play(14);
  EXPECT_EQ(wave(), 5);
  // Bob's game knows only part of the wave when it takes over, and must add exactly the rest to
  // reach eight.
  EXPECT_EQ(Manager().Bots().size(), 8u);
  killMonsters();
  survive(14);
  // This wave is started by Bob's game alone, which shows that it continues the count and doesn't
  // begin again.
  EXPECT_EQ(wave(), 6);
  EXPECT_EQ(Manager().Bots().size(), 8u);
  for (const auto& monster : Manager().Bots())
    EXPECT_TRUE(monster->Get<kv_AISync>()->BehaviorInitializer()->BehaviorTree()) << monster->name;
}

// Each bot has exactly one behaviour tree, in the game of the current master, and continues to fight.
TEST_F(MatchTest, APausedMasterTransfersTheMatchAndGetsItBack) {
  Enter(GameMode::FFA);
  // Compares a game's role with its bots: the master has a tree for each living bot, and the other
  // game has none.
  const auto expectMaster = [](bool isMaster) {
    EXPECT_EQ(Rooms::IsMaster(), isMaster);
    for (const auto& bot : Manager().Bots()) {
      const bool lives = !bot->Get<kv_PlayerDamageManager>()->IsDead();
      const auto& brain = *bot->Get<kv_AISync>()->BehaviorInitializer();
      EXPECT_EQ(bool(brain.BehaviorTree()), isMaster && lives) << bot->name;
    }
  };
  if (isAnn) Application::SetPaused(true);
  Play(0.1f);
  expectMaster(isBob);
  if (isAnn) Application::SetPaused(false);
  Play(0.1f);
  // Ann is back by now, so there is someone to take over when Bob pauses.
  if (isBob) Application::SetPaused(true);
  Play(0.1f);
  expectMaster(isAnn);  // Ann is the master again when Bob pauses

  // A copy of the list keeps the order, so that each bot is compared with its own earlier position
  // even if the manager's list changes.
  const auto bots = Manager().Bots();
  EXPECT_EQ(bots.size(), 6u);
  std::vector<Vec3> places;
  for (const auto& bot : bots) places.push_back(bot->Position());
  Play(1.5f);
  expectMaster(isAnn);
  float walked = 0;
  for (std::size_t i = 0; i < bots.size(); ++i) walked += Distance(bots[i]->Position(), places[i]);
  // The way of all six bots is added up, so some may stand still. On average, each must cover 10 /
  // 6 = 1.7 m in 1.5 seconds.
  EXPECT_GT(walked, 10);
}

// A popup without any content. It only has to be open, because that is what stops the countdown.
class AnyPopup : public PopupView {
  void Close() override { Owner().SetActive(false); }
};

TEST_F(MatchTest, IdlePlayersAreDeployedAutomatically) {
  Enter(GameMode::FFA);
  const PauseView& panel = Menu()->PausePanel->View();
  Play(10);
  EXPECT_EQ(panel.DeployCountdown(), "11");
  SceneObject& popup = Create("popup");
  popup.Add<AnyPopup>();
  Play(5);
  // The popup was open for these five seconds, so the countdown still shows 11 and goes on only
  // after the popup is hidden.
  EXPECT_EQ(panel.DeployCountdown(), "11");
  popup.SetActive(false);
  Play(11);
  EXPECT_EQ(panel.DeployCountdown(), "0");
  // At 0 the player gets one more second before the match starts for them.
  EXPECT_FALSE(Menu()->isPlaying);
  Play(1);
  EXPECT_TRUE(Menu()->isPlaying);
}

TEST_F(MatchTest, DeadPlayersWaitForTheirRespawn) {
  Enter(GameMode::FFA);
  Deploy();
  Menu()->Stop();
  // Cutting off the fraction would show 1 here. The countdown must round 1.96 to 2.
  Menu()->RespawnIn = 1.96f;
  Menu()->ShowPause();
  const PauseView& panel = Menu()->PausePanel->View();
  EXPECT_EQ(panel.RespawnInCountdown(), "2") << "the countdown must be right from the first frame";
  EXPECT_TRUE(panel.respawnInButton->ActiveSelf());
  // The test plays no time between ShowPause and these taps, unlike the first test, which waits
  // 0.1 seconds. Here even the tap on the confirmation mustn't end the match.
  Leave();  // the player wanted to press something else when the button for leaving appeared
  Tap(*FindByName("btnNo"));
  Play(2.5f);
  EXPECT_TRUE(Rooms::InRoom());
  EXPECT_EQ(panel.RespawnInCountdown(), "0");
  // The countdown is already at 0, but the button for entering appears only a moment later, which
  // is why the test plays on before Deploy().
  EXPECT_FALSE(panel.deployButton->ActiveSelf());
  Play(0.5f);
  // Kept to see that entering again removes the avatar of the former life.
  const auto former = Manager().OurPlayer;
  Deploy();
  EXPECT_TRUE(Menu()->isPlaying);
  EXPECT_FALSE(former);

  Menu()->ShowPause();
  Play(0.1f);
  // Resuming must keep this avatar, whereas Deploy() above has replaced the old one.
  const auto same = Manager().OurPlayer;
  Tap(panel.resumeButton);
  Play(0.1f);
  EXPECT_TRUE(same);
  EXPECT_FALSE(Menu()->showMenu);
}

TEST_F(MatchTest, EscapeOpensThePauseAndClosesOnePageAtATime) {
  Enter(GameMode::FFA);
  Press(Key::Escape);
  EXPECT_FALSE(Menu()->isPlaying);  // the key doesn't start the match
  Deploy();
  Press(Key::Escape);
  Play(0.1f);
  EXPECT_TRUE(Menu()->showMenu);
  Tap(*FindByName("btnSettings"));
  ASSERT_TRUE(FindByName("Settings"));
  // Closes the settings only. The pause menu below stays open until it is the topmost page itself,
  // so the last of these presses returns to the match.
  Press(Key::Escape);
  EXPECT_FALSE(FindByName("Settings"));
  EXPECT_TRUE(Menu()->showMenu);
  Tap(*FindByName("btnLeave"));
  Play(0.5f);
  Press(Key::Escape);
  EXPECT_FALSE(FindByName("btnYes"));
  EXPECT_TRUE(Menu()->showMenu);
  Press(Key::Escape);
  Play(0.1f);
  EXPECT_FALSE(Menu()->showMenu);
  EXPECT_TRUE(Menu()->isPlaying);
}

// A touch screen and two thumbs are enough to play.
TEST_F(MatchTest, AMatchCanBePlayedByTouch) {
  using Controls = CrossPlatformInputManager;
  // The source is chosen before the level loads, so the match begins with touch as its input.
  Controls::SwitchTo(Controls::Source::Touch);
  Enter(GameMode::FFA);
  Deploy();
  Play(1);
  ASSERT_TRUE(Manager().OurPlayer);
  const auto& gun = *Manager().OurPlayer->GetBelow<kv_GunManager>()->CurrentGun();
  const int rounds = gun.bulletsLeft;
  const Vec2 stick = ScreenRectOf(*FindByName("Stick")).Centre();
  Input::FeedTouch(0, true, stick);
  // A frame has to pass between the two positions, so that the finger first rests on the stick and
  // is then dragged, as a real thumb would do.
  Play(0.05f);
  Input::FeedTouch(0, true, stick + Vec2(0, 200));
  // A second finger presses the trigger while the first keeps holding the stick, so both must be
  // followed separately.
  Input::FeedTouch(1, true, ScreenRectOf(*FindByName("Attack")).Centre());
  Play(0.5f);
  EXPECT_GT(Controls::GetAxis("Vertical"), 0.9f);
  EXPECT_LT(gun.bulletsLeft, rounds);
  Input::FeedTouch(1, false, {});

  Input::FeedTouch(2, true, ScreenRectOf(*FindByName("LiveScore")).Centre());  // while running
  Play(0.1f);
  EXPECT_TRUE(FindByName("PopupResults"));
  // The third finger has opened the scores, and this mustn't take the stick from the first.
  EXPECT_GT(Controls::GetAxis("Vertical"), 0.9f);
  Input::FeedTouch(2, false, {});
  Input::FeedTouch(0, false, {});
  Play(0.1f);
  EXPECT_FALSE(FindByName("PopupResults"));

  Tap(*FindByName("PauseButton"));
  Play(0.1f);
  ASSERT_TRUE(Menu()->showMenu);
  Tap(*FindByName("btnSettings"));
  Tap(*FindByName("btnBack"));
  Tap(*FindByName("SUNDRAL"));
  Play(0.5f);
  Tap(*FindByName("btnApply"));
  EXPECT_EQ(Own::Profile()->CurrentLoadout, 1);
  Tap(Menu()->PausePanel->View().resumeButton);
  Play(0.1f);
  EXPECT_FALSE(Menu()->showMenu);
  EXPECT_TRUE(Menu()->isPlaying);
}

TEST_F(MatchTest, ResultsStayOpenUntilThePlayerLeaves) {
  Enter(GameMode::FFA);
  Deploy();
  // This flag keeps the level open. In other tests, LeftOfRoom() without it leads to the main
  // scene.
  Menu()->IsFinish = true;
  // The names are stored before leaving, because the list must still show everyone after the room
  // is gone.
  const auto listed = Names(Menu()->Playerlist);
  Menu()->LeftOfRoom();
  Play(3);
  EXPECT_FALSE(Rooms::InRoom());
  EXPECT_EQ(Scenes::Active().name, "Kestrun");
  EXPECT_FALSE(Manager().OurPlayer);
  EXPECT_EQ(Names(Menu()->Playerlist), listed);
  Menu()->FadeOut(true);
  Play(1);
  EXPECT_EQ(Scenes::Active().name, "MainScene");
}

TEST_F(MatchTest, IdlePlayersAreNoLongerRemovedAfterTheEnd) {
  Enter(GameMode::FFA);
  Deploy();
  Menu()->RoundTime()->FinishRoundNow();
  Play(0.1f);
  // The next test shows that this value removes a player during a match. Here the round has ended,
  // so nothing may happen.
  Find<kv_AFKDectect>()->m_AFKTime = 0;
  Play(3);
  EXPECT_FALSE(Panel::Top()) << "the results are open, so the player hasn't left the match";
}

TEST_F(MatchTest, PlayersRemovedForBeingIdleStillSeeWhoTheyHaveMet) {
  Enter(GameMode::FFA);
  if (isBob) Find<kv_AFKDectect>()->m_AFKTime = 0;
  Play(3);
  EXPECT_EQ(Scenes::Active().name, isBob ? "MainScene" : "Kestrun");
  const auto& met = Own::Profile()->Progress.RecentPlayers;
  // Bob has left, so Ann is already in his list. Ann still plays, so hers is empty.
  EXPECT_EQ(met.empty() ? "" : met.back().Name, isBob ? "Ann" : "");
}

TEST_F(MatchTest, AKilledPlayerRespawnsAndBothSeeTheSameWinner) {
  Enter(GameMode::FFA, 12);
  Deploy();
  const float left = Menu()->RoundTime()->CurrentTime;
  // The hit is dealt in Ann's game to her view of Bob, and must reach his own game as a death.
  if (isAnn) {
    kv_OnDamageInfo hit;
    hit.mFrom = "Ann";
    hit.mDamage = 500;
    FindByTag("Enemy")->Get<kv_PlayerDamageManager>()->GetDamage(hit);
  }
  Play(1);
  // Each check compares with isAnn or isBob, so a single line covers the survivor's game and the
  // victim's.
  EXPECT_EQ(Manager().isAlive, isAnn);
  EXPECT_EQ(bool(Manager().OurPlayer), isAnn);
  EXPECT_EQ(bool(Find<kv_Ragdoll>()), isBob);
  EXPECT_EQ(FindAllByTag("Enemy").size(), isBob ? 1u : 0u);
  Play(4.2f);
  // 5.2 seconds after the hit, the menu is open for Bob only. Ann's match isn't interrupted.
  EXPECT_EQ(Menu()->showMenu, isBob);
  Play(1);
  if (isBob) Tap(Menu()->PausePanel->View().deployButton);
  Play(0.1f);
  EXPECT_TRUE(Manager().OurPlayer);

  // Played since the time was read: 1 + 4.2 + 1 + 0.1 = 6.3 seconds. Dying and respawning mustn't
  // stop or restart the clock.
  EXPECT_NEAR(Menu()->RoundTime()->CurrentTime, left - 6.3f, 0.05f);
  Play(6);
  EXPECT_TRUE(Menu()->IsFinish);
  EXPECT_EQ(Names(Menu()->Playerlist).front(), "Ann");
  EXPECT_EQ(Menu()->MatchResults->Rating, isAnn ? 15 : 0);
  EXPECT_EQ(Menu()->Playerlist.size(), 8u);
}

// Bob's line is slow, so Ann's game learns of his kill only after the end.
TEST_F(MatchTest, AKillAtTheLastMomentCountsInBothGames) {
  constexpr int kSeconds = 14;
  constexpr float kLastMoment = 0.1f;  // seconds before the end
  Enter(GameMode::FFA, kSeconds);
  // Without bots the final list holds just the two players, so their order is certain.
  Manager().SetBotCanSpawn(false);
  Deploy();
  // A delay of 0.15 seconds is longer than the last moment of 0.1, so the kill arrives in Ann's
  // game when the match is already over there.
  WorsenBobsLine(0.15f, 0);
  // Ann leads with these points. If her game ignored the late kill, she would be first in her own
  // list.
  if (isAnn) PlayerProperties::PostScore(Rooms::LocalPlayer(), 5);
  bool hasStruck = false;
  // 700 frames of 0.02 seconds make 14 seconds. Part of the match has already passed in Enter, so
  // the loop runs beyond its end.
  for (int frame = 0; frame < 50 * kSeconds; ++frame) {
    // The time is tested before exchange sets the flag, so the flag changes only in the last
    // moment and Bob strikes once.
    if (isBob && Menu()->RoundTime()->CurrentTime < kLastMoment && !std::exchange(hasStruck, true)) {
      kv_OnDamageInfo hit;
      hit.mFrom = "Bob";
      hit.mDamage = 500;
      FindByTag("Enemy")->Get<kv_PlayerDamageManager>()->GetDamage(hit);
    }
    Play(0.02f);
  }
  EXPECT_TRUE(Menu()->IsFinish);
  EXPECT_EQ(Names(Menu()->Playerlist), (std::vector<std::string>{"Bob", "Ann"}));
  EXPECT_EQ(Menu()->MatchResults->Rating, isBob ? 15 : 10);
}

TEST_F(MatchTest, PlayersWhoSpawnSimultaneouslyAreKeptApart) {
  Enter(GameMode::FFA);
  Manager().SetBotCanSpawn(false);
  const PlayerPtr other = Rooms::FindPlayer(isAnn ? 2 : 1);
  // A single spawn could keep the players apart by chance, so it is repeated 20 times. In half of
  // the rounds, they start without a team.
  for (int life = 0; life < 20; ++life) {
    Manager().SpawnPlayer(Team::All);
    Play(0.1f);
    const SceneObject* seen = kv_PhotonHelper::FindPhotonPlayer(other);
    ASSERT_TRUE(Manager().OurPlayer && seen);
    EXPECT_GT(Distance(Manager().OurPlayer->Position(), seen->Position()), 3);
    // Both avatars are removed, and the wait below lets the other game see it, so that the next
    // distance isn't measured to an old one.
    Manager().DestroyPlayer();
    // As at the start of a match, when nobody has a team yet.
    if (life % 2 == 0) Rooms::LocalPlayer()->SetProperties({{PropiertiesKeys::TeamKey, std::string("None")}});
    Play(0.1f);
  }
}

TEST_F(MatchTest, ATournamentMatchEndsWithoutOpponents) {
  Enter(GameMode::FFA);
  if (isAnn) Own::Profile()->Tournament.currentTournament = "cup";
  // In Bob's game this is false without looking at the menu, which is gone while he is out of the
  // room.
  const auto isOver = [this] { return isAnn && Menu()->IsFinish; };
  if (isBob) Rooms::Leave();
  Play(5);
  if (isBob) Rooms::Join("room");
  // With the five seconds before, this makes 16, longer than an opponent may be missing. The match
  // goes on only if Bob's return has stopped the countdown.
  Play(11);
  EXPECT_FALSE(isOver());  // Bob has returned in time
  if (isBob) Rooms::Leave();
  Play(14);
  EXPECT_FALSE(isOver());
  // Bob has now been away for 15.2 seconds. At 14 the match was still running, so the limit lies
  // between the two.
  Play(1.2f);
  EXPECT_EQ(isOver(), isAnn);
}

TEST_F(MatchTest, OnlyTeammatesHaveNamesAboveThem) {
  Enter(GameMode::TDM);
  Deploy();
  Play(1);
  std::set<std::string> shown, mates;
  for (const Text* name : Find<PlayerNames>()->Owner().GetAllBelow<Text>(true)) shown.insert(name->text);
  for (const auto* avatar : FindAll<kv_PlayerSync>()) {
    // The player's own avatar is left out, since nobody needs a name above themselves.
    if (!avatar->isMine() && avatar->RemoteTeam == kv_PhotonHelper::myTeam())
      mates.insert(avatar->Owner().name);
  }
  EXPECT_EQ(shown, mates);
  // Teams have four members, so each player has three mates. This also rules out that the two sets
  // above are equal because both are empty.
  EXPECT_EQ(mates.size(), 3u);
}

}

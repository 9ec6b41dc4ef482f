// The points for a kill, and who gets them.
#include "engine/base/text.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/damage_info.h"
#include "game/match/event_handler.h"
#include "game/match/player/player_damage_manager.h"
#include "services/rooms/network_view.h"
#include "tests/support/two_games.h"

namespace {

using Keys = PropiertiesKeys;

void BuildFighter(SceneObject& root) {
  root.Add<NetworkView>();
  root.Add<kv_PlayerSync>();
  root.Add<kv_PlayerDamageManager>();
}

void BuildBot(SceneObject& root) {
  root.Add<NetworkView>();
  root.Add<kv_AISync>().IsAI = true;
  root.Add<kv_PlayerDamageManager>().IsAI = true;
}

// Each test body runs in both Ann's game and Bob's, and isAnn and isBob choose who acts. Steps
// that let time pass are taken by both, and most results are checked on both sides, which also
// shows that they were transmitted. Ann is the master, so the bots' actions are started in her
// game.
class KillsTest : public TwoGames {
 protected:
  KillsTest() {
    Template::Register("Fighter", BuildFighter);
    Template::Register("Bot", BuildBot);
    // Keeps the text of a streak message, or killer and victim of another one, each followed by a
    // space. A first kill by head shot thus reads "Ann>Bob gp_headshot gp_first_blood ".
    kv_EventHandler::OnKillFeed.Add(
        [this](const std::string& killer, const std::string& killed, const std::string& how,
               const std::string&, int gunId, float,
               bool) { told += gunId == kv_EventHandler::Streak ? how + " " : killer + ">" + killed + " "; });
  }
  // The team is set before Come, which copies it to the avatars. Both team scores start as
  // numbers, so that TeamScores can read them.
  void Meet(const std::string& mode, const std::string& annsTeam, const std::string& bobsTeam) {
    MeetInRoom({8, {{Keys::GameModeKey, mode}, {Keys::Team1Score, 0}, {Keys::Team2Score, 0}}, {}});
    Rooms::LocalPlayer()->SetProperties({{Keys::TeamKey, isAnn ? annsTeam : bobsTeam}});
    Come(true);
  }
  // Both games call this even if just one spawns an avatar, because the other has to wait for it
  // and name its own copy.
  void Come(bool isWanted) {
    if (isWanted) Rooms::Instantiate("Fighter", Vec3(0), kNoTurn);
    Play(0.1f);
    for (kv_PlayerDamageManager* one : FindAll<kv_PlayerDamageManager>()) {
      const PlayerPtr player = Rooms::FindPlayer(one->View()->OwnerId());
      // Bots belong to the room and not to a player, so they are skipped here; AddBot names them.
      if (!player) continue;
      // Of finds avatars by the name of their object, so a respawned one needs it again.
      one->Owner().name = player->nickname;
      one->Get<kv_PlayerSync>()->RemoteTeam = kv_PhotonHelper::GetTeam(player);
    }
  }
  // Creates a bot in the game of Ann, who is the master.
  void AddBot(const std::string& name, Team team) {
    if (isAnn) Rooms::InstantiateForRoom("Bot", Vec3(0), kNoTurn, {});
    Play(0.1f);
    for (kv_AISync* bot : FindAll<kv_AISync>()) {
      // A new bot is recognised by the name "AI", which it loses here. Bots must therefore be
      // added one at a time.
      if (bot->aiName != "AI") continue;
      bot->Owner().name = bot->aiName = name;
      bot->SetTeam(team);
    }
  }
  // The avatar must exist: FindByName returns null once a dead one has been removed.
  static kv_PlayerDamageManager& Of(const std::string& name) {
    return *FindByName(name)->Get<kv_PlayerDamageManager>();
  }
  // Applies the damage to this game's copy of the victim, so tests call it in the game of the
  // attacker, or in Ann's for a bot.
  static void Hit(const std::string& victim, float damage, const std::string& by, bool head = false) {
    kv_OnDamageInfo hit;
    hit.mDamage = damage;
    hit.mFrom = by;
    hit.mWeapon = "Gun";
    hit.mWeaponType = "Pistol";
    hit.mHeatShot = head;
    Of(victim).GetDamage(hit);
  }
  static PlayerPtr Who(const std::string& name) {
    for (const PlayerPtr& player : Rooms::Players()) {
      if (player->nickname == name) return player;
    }
    return nullptr;
  }
  static std::string Counts(const std::string& name) {
    const PlayerPtr player = Who(name);
    return Format("{0} points, {1} kills, {2} deaths", PlayerProperties::GetPlayerScore(player),
                  PlayerProperties::GetKills(player), PlayerProperties::GetDeaths(player));
  }
  // Delta or the Players come first, Recon or the Morkins second.
  static std::string TeamScores() {
    const Properties& room = Rooms::Room()->properties;
    return Format("{0}:{1}", Property<int>(room, Keys::Team1Score), Property<int>(room, Keys::Team2Score));
  }

  // What the kill feed of this game reported. In these tests it stays empty for Bob wherever it is
  // checked, as Ann's game makes those kills.
  std::string told;
};

TEST_F(KillsTest, KillsCountForTheKillerAndRevengeGivesMore) {
  Meet("FFA", "All", "All");
  if (isAnn) Hit("Bob", 40, "Ann");
  Play(0.1f);
  EXPECT_EQ(Of("Bob").health, 60);
  // 10 points for the kill, 15 for the first one and 5 for the head shot make 30.
  if (isAnn) Hit("Bob", 60, "Ann", true);
  Play(0.1f);
  // Includes the bonuses for the first kill and a head shot.
  EXPECT_EQ(Counts("Ann"), "30 points, 1 kills, 0 deaths");
  EXPECT_EQ(Counts("Bob"), "0 points, 0 kills, 1 deaths");
  EXPECT_EQ(PlayerProperties::GetLastKillerName(Who("Bob")), "Ann");
  EXPECT_EQ(told, isAnn ? "Ann>Bob gp_headshot gp_first_blood " : "");
  Play(0.2f);
  EXPECT_EQ(FindByName("Bob"), nullptr);

  Come(isBob);
  // Far more than the health left, but still one kill. Ann was Bob's last killer, so he gets 15
  // points on top of the usual 10, and the name of his last killer is cleared.
  if (isBob) Hit("Ann", 500, "Bob");
  Play(0.1f);
  EXPECT_EQ(Counts("Bob"), "25 points, 1 kills, 1 deaths");
  EXPECT_EQ(PlayerProperties::GetLastKillerName(Who("Bob")), "");
}

TEST_F(KillsTest, TeamsShareTheirScoreAndAssistsCount) {
  Meet("TDM", "Delta", "Delta");
  AddBot("Rex", Team::Recon);
  PlayFrame();  // until both games know the bot's team
  if (isBob) Hit("Rex", 40, "Bob");
  Play(0.1f);
  // Ann gets 10 points for the kill and 15 for the first one, and Bob 2 for his 40 damage. Their
  // team gets the sum, 27.
  if (isAnn) Hit("Rex", 60, "Ann");
  Play(0.2f);
  EXPECT_EQ(Counts("Ann"), "25 points, 1 kills, 0 deaths");
  EXPECT_EQ(Counts("Bob"), "2 points, 0 kills, 0 deaths");
  EXPECT_EQ(TeamScores(), "27:0");
  EXPECT_TRUE(Of("Rex").dead);
  EXPECT_EQ(Of("Rex").Get<kv_AISync>()->deaths, 1);

  AddBot("Max", Team::Recon);
  if (isAnn) Hit("Bob", 100, "Max");
  Play(0.1f);
  EXPECT_EQ(Of("Max").Get<kv_AISync>()->kills, 1);
  EXPECT_EQ(Of("Max").Get<kv_AISync>()->score, 10);
  EXPECT_EQ(TeamScores(), "27:10");
  EXPECT_EQ(PlayerProperties::GetLastKillerName(Who("Bob")), "Max");

  Play(0.1f);
  Come(isBob);
  // Killing a teammate costs 20 points, for Ann (25 to 5) as well as for the team (27 to 7), and
  // isn't counted as a kill.
  if (isAnn) Hit("Bob", 100, "Ann");
  Play(0.1f);
  EXPECT_EQ(Counts("Ann"), "5 points, 1 kills, 0 deaths");
  EXPECT_EQ(TeamScores(), "7:10");
}

TEST_F(KillsTest, BotsGetNothingForKillingThemselves) {
  Meet("TDM", "Delta", "Delta");
  AddBot("Rex", Team::Recon);
  if (isAnn) Hit("Rex", 100, "Rex");
  Play(0.1f);
  const auto& rex = *Of("Rex").Get<kv_AISync>();
  EXPECT_EQ(rex.deaths, 1);
  EXPECT_EQ(rex.kills, 0);
  EXPECT_EQ(rex.score, 0);
  EXPECT_EQ(TeamScores(), "0:0");
  // The feed names Rex as the killer and leaves the victim empty.
  EXPECT_EQ(told, isAnn ? "Rex> " : "");
}

TEST_F(KillsTest, SimultaneousPointsOfTeammatesBothCount) {
  Meet("TDM", "Delta", "Delta");
  // Both games post 10 and 5 before they hear from each other. If one overwrote the team score of
  // the other, points would be missing from the 30.
  for (const int points : {10, 5}) PlayerProperties::PostScore(Rooms::LocalPlayer(), points);
  Play(0.1f);
  EXPECT_EQ(TeamScores(), "30:0");
  // Ann loses 15 and Bob gains 10, so 30 becomes 25.
  PlayerProperties::PostScore(Rooms::LocalPlayer(), isAnn ? -20 : 10);
  Play(0.1f);
  EXPECT_EQ(TeamScores(), "25:0");  // Ann had only 15 points to lose
}

TEST_F(KillsTest, AMonsterTakesItsVictimsScore) {
  Meet("GV", "Players", "Players");
  AddBot("Rex", Team::Players);
  AddBot("Morkin7", Team::Morkins);
  if (isAnn) PlayerProperties::PostTeamScore(Team::Players, 50);
  if (isAnn) Of("Rex").Get<kv_AISync>()->score = 30;
  // Rex's 30 points move from the Players (50 to 20) to the Morkins. The feed shows the monster's
  // name without its number.
  if (isAnn) Hit("Rex", 100, "Morkin7");
  Play(0.1f);
  EXPECT_EQ(TeamScores(), "20:30");
  EXPECT_EQ(Of("Rex").Get<kv_AISync>()->score, 0);
  EXPECT_EQ(told, isAnn ? "Morkin>Rex " : "");
}

// Ann kills bots without dying in between.
TEST_F(KillsTest, MultikillsArePraisedAndEveryFourthKillIsASpree) {
  Meet("FFA", "All", "All");
  // The time counts from the previous kill: AddBot already takes 0.1 s of it, so the rest is
  // played here. The counter inside the lambda gives each bot its own name.
  auto killAfter = [this, number = 0](float seconds) mutable {
    const std::string name = "bot" + std::to_string(++number);
    AddBot(name, Team::All);
    Play(seconds - 0.1f);
    if (isAnn) Hit(name, 100, "Ann");
  };
  // The first kill brings a message of its own, which is cleared so that the feed starts with the
  // second.
  killAfter(1);
  told.clear();
  for (const float seconds : {1.0f, 1.5f, 0.4f}) killAfter(seconds);
  // Shortly after the fourth kill, the spree has been announced but the multikill hasn't; that
  // follows within the next 0.2 s.
  Play(0.05f);
  const std::string kills = "Ann>bot2 Ann>bot3 Ann>bot4 ";
  EXPECT_EQ(told, isAnn ? kills + "gp_killing_spree " : "");
  EXPECT_TRUE(Of("Ann").killingSpreeActivated);
  Play(0.2f);
  EXPECT_EQ(told, isAnn ? kills + "gp_killing_spree gp_multikill " : "");
  EXPECT_EQ(Counts("Ann"),
            "120 points, 4 kills, 0 deaths");  // 4 * 10, first kill 15, killing spree 25, multikill 40

  // Ann is on a spree, and Bob gets 25 points instead of 10 for ending it, although she never
  // killed him here.
  if (isBob) Hit("Ann", 100, "Bob");
  Play(0.1f);
  EXPECT_EQ(Counts("Bob"), "25 points, 1 kills, 0 deaths");
}

}

// Two whole games that play together, from the first invitation to the match.
#include <fstream>
#include <thread>

#include "app/service_host.h"
#include "app/services.h"
#include "engine/net/http.h"
#include "engine/net/http_server.h"
#include "engine/scene/frame.h"
#include "engine/storage/files.h"
#include "game/match/room_menu.h"
#include "game/menu/squad/lobby_popups.h"
#include "game/menu/squad/match_lobby.h"
#include "tests/app/in_menu.h"
#include "tests/support/two_games.h"

namespace {

constexpr float kPoll = 10.5f;  // seconds until the backend has been asked for invitations again

// Ann's game keeps the backend.
struct SharedBackend {
  explicit SharedBackend(const std::filesystem::path& folder) : host(folder, LoadEconomy(), {}) {
    http.Mount("/backend", [this](const HttpRequest& request) { return host.AnswerBackend(request); });
    http.Mount("/tournaments/v1",
               [this](const HttpRequest& request) { return host.AnswerTournaments(request); });
    http.Start();
  }
  ~SharedBackend() { http.Stop(); }
  ServiceHost host;
  HttpServer http{{.host = "127.0.0.1", .idleSeconds = 1}};
};

class SquadGamesTest : public InMenu<TwoGames> {
 protected:
  SquadGamesTest() {
    if (isAnn) {
      backend_.emplace(folder_);
      std::ofstream(portFile_ + ".new") << backend_->http.Port();
      std::filesystem::rename(portFile_ + ".new", portFile_);
    }
    while (!std::filesystem::exists(portFile_)) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    Http::AllowOutside(true);
    // Answers over HTTP take real time, and frames must not run ahead of them.
    Frame::At(Phase::Messages, [] {
      for (int i = 0; i < 40 && Http::IsWaiting(); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    });
    StartServices({"127.0.0.1:" + Files::Read(portFile_).value(), {}, false});
  }
  ~SquadGamesTest() override {
    if (!isAnn) return;
    std::filesystem::remove(portFile_);
    std::filesystem::remove_all(folder_);
  }

  // Ann leads a squad and has asked Bob, who sees it.
  void InviteBob() {
    EnterMenu(isAnn ? "Ann" : "Bob");
    const auto met = [](const auto& bob) { Progress().RecentPlayers.push_back({"Bob", bob->PlayFabId}); };
    if (isAnn) PlayFabManager::Instance()->PlayFabLogin().GetAnotherAccountInfo("Bob", {}, met);
    Play(1);
    if (isAnn) Press("btnBattle");
    Play(3);
    if (isAnn) Press("squad_recent");
    Play(3);
    if (isAnn) Press("btnInvite");
    Play(kPoll);
  }

 private:
  const std::string portFile_ =
      testing::TempDir() + "port of " + std::to_string(isAnn ? getpid() : getppid());
  const std::filesystem::path folder_ = portFile_ + " data";
  std::optional<SharedBackend> backend_;
};

TEST_F(SquadGamesTest, WhoAcceptsPlaysTheSameMatch) {
  InviteBob();
  if (isBob) Press("btnAccept");
  Play(4);
  EXPECT_EQ(Rooms::Players().size(), 2u);
  EXPECT_EQ(SquadPlaces(), "Ann Bob - -");
  EXPECT_EQ(CanPress("btnStart"), isAnn);
  if (isAnn) Press("btnStart");
  Play(8);
  EXPECT_TRUE(Find<kv_RoomMenu>());
  EXPECT_EQ(Rooms::Players().size(), 2u);
}

TEST_F(SquadGamesTest, AGuestIsToldThatHisHostHasGone) {
  InviteBob();
  if (isBob) Press("btnAccept");
  Play(4);
  ASSERT_EQ(SquadPlaces(), "Ann Bob - -");
  if (isAnn) Press("btnBack");
  if (isAnn) Press("btnGoOn");
  Play(2 * kPoll);
  EXPECT_TRUE(FindByName("btnBattle"));
  EXPECT_FALSE(Rooms::InRoom());
  EXPECT_EQ(Find<PopupMatchCanceledView>() != nullptr, isBob);
}

// Bob sits on his own squad's page in another region.
TEST_F(SquadGamesTest, AnInvitationLeadsIntoTheHostsRegion) {
  if (isBob) Rooms::SetPreferredRegion(Region::us);
  InviteBob();
  if (isBob) Press("btnReject");
  Play(1);
  EXPECT_EQ(SquadPlaces(), isAnn ? "Ann Bob? - -" : "");
  Play(kPoll);
  EXPECT_EQ(SquadPlaces(), isAnn ? "Ann - - -" : "");
  if (isBob) Press("btnBattle");
  if (isAnn) Press("btnInvite");
  Play(kPoll);
  if (isBob) {
    EXPECT_EQ(SquadPlaces(), "Bob - - -");
    Press("btnAccept");
    Press("btnGoOn");
  }
  Play(10);
  EXPECT_EQ(SquadPlaces(), "Ann Bob - -");
  EXPECT_EQ(Rooms::Players().size(), 2u);
}

}

/*
 * Checks who controls a networked object, and how kv_PhotonHelper reads the mode, the team and the
 * local name. A local service connects this game with a second bare client, and the test moves the
 * role of master from that client to this game by letting the client leave the room. Each step
 * then asks the same two objects again, one plain and one marked as a bot.
 */
#include "game/match/rules/photon_helper.h"

#include "engine/scene/find.h"
#include "engine/scene/frame.h"
#include "engine/scene/template.h"
#include "services/rooms/client.h"
#include "services/rooms/network_view.h"
#include "tests/services/rooms/bare_clients.h"
#include "tests/support/world_test.h"

namespace {

class PhotonHelperTest : public WorldTest {
 protected:
  PhotonHelperTest() {
    Rooms::SetService([this] { return service.Open(); });
    Rooms::SetApplicationId(std::string(kTestApplication));
    Rooms::SetTicket("me", std::string(kGoodTicket));
    Rooms::SetNickname("me");
    Rooms::SetPreferredRegion(Region::eu);
    // The order lets a message get through in one frame: the service delivers, the other client
    // answers, and then this game receives. What this game has to say goes out later, in the
    // sending phase.
    Frame::At(Phase::Messages, [this] {
      service.Run();
      master.Turn();
      Rooms::Receive();
    });
    Frame::At(Phase::Sending, Rooms::Send);
    master.Connect(service.Open());
    Play(0.1f);
  }
  // The object gets its view id by hand, as it wasn't made through the room and so has no player
  // as its owner.
  static kv_PhotonHelper& Add(int view, bool isBot) {
    SceneObject& object = Create("thing");
    object.Add<NetworkView>().SetId(view);
    auto& helper = object.Add<kv_PhotonHelper>();
    helper.IsAI = isBot;
    return helper;
  }
  LocalTransport service{clock};
  BareClient master{clock, "master"};
};

TEST_F(PhotonHelperTest, TheMasterControlsObjectsWithoutAPlayer) {
  const auto &thing = Add(10, false), &bot = Add(11, true);
  EXPECT_EQ(thing.GetGameMode(), GameMode::TDM);  // not known yet, so it is read again later
  EXPECT_EQ(thing.LocalName(), "None");

  master.session.Create("room", {8, {{"GameMode", std::string("GV")}}, {}});
  Rooms::Connect("1.0");
  Play(0.1f);
  Rooms::Join("room");
  Play(0.1f);
  ASSERT_TRUE(Rooms::InRoom());
  // While the other client is the master, this game controls neither object.
  EXPECT_FALSE(thing.isMine() || thing.isLocalBot() || bot.isMine() || bot.isLocalBot());

  // This game is now alone in the room and becomes the master. A plain object is then its own, but
  // a bot only counts as a local bot, so the two answers never overlap here.
  master.session.Leave();
  Play(0.1f);
  EXPECT_TRUE(thing.isMine() && !thing.isLocalBot());
  EXPECT_TRUE(!bot.isMine() && bot.isLocalBot());

  // Another player's object belongs to them, even if it looks like a bot.
  Template::Register("Bot", [](SceneObject& object) {
    object.Add<NetworkView>();
    object.Add<kv_PhotonHelper>().IsAI = true;
  });
  master.session.Join("room");
  Play(0.1f);
  master.Make("Bot");
  Play(0.1f);
  ASSERT_EQ(FindAll<kv_PhotonHelper>().size(), 3u);
  // The third helper is the one the other client has made. It is marked as a bot too, but only the
  // bot without a player is local to the master.
  for (const auto* helper : FindAll<kv_PhotonHelper>()) EXPECT_EQ(helper->isLocalBot(), helper == &bot);

  EXPECT_EQ(thing.GetGameMode(), GameMode::GV);
  EXPECT_EQ(thing.LocalName(), "me");
  // Team names are compared with their case, so the lower-case name gives no team.
  Rooms::LocalPlayer()->SetProperties({{"Team", std::string("players")}});
  EXPECT_EQ(thing.GetTeamEnum(Rooms::LocalPlayer()), Team::None);
  Rooms::LocalPlayer()->SetProperties({{"Team", std::string("Players")}});
  EXPECT_EQ(thing.GetTeamEnum(Rooms::LocalPlayer()), Team::Players);
  // Outside a room a player has no team, although the property was set before.
  Rooms::Disconnect();
  EXPECT_EQ(thing.GetTeamEnum(Rooms::LocalPlayer()), Team::None);
  EXPECT_EQ(thing.GetGameMode(), GameMode::GV);  // the mode stays the same for the whole match
}

}

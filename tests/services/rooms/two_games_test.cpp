// A small match between two complete games.
#include "tests/support/two_games.h"

#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/scene/template.h"
#include "services/rooms/network_view.h"

namespace {

// Health is decided in one place. Hit tells every copy about the damage, but only the copy that is
// controlled works out the new value and sends it to all. With 100 health and a hit of 10, it
// sends 90, and each copy stores that number instead of subtracting for itself.
class Body : public NetworkComponent {
 public:
  float health = 100;
  void Hit(float damage) { Call(&Body::SyncDamage, To::All, Kept::Yes, damage); }

 private:
  void ListCalls(CallList& calls) override {
    calls.Add("SyncDamage", &Body::SyncDamage);
    calls.Add("SyncHealth", &Body::SyncHealth, From::Controller);
  }
  void SyncDamage(float damage) {
    // The new health isn't stored here. It arrives through SyncHealth, on the controlling copy as
    // well.
    if (View()->IsControlled()) Call(&Body::SyncHealth, To::All, Kept::Yes, health - damage);
  }
  void SyncHealth(float value) { health = value; }
};

class Referee : public NetworkComponent {
 public:
  std::vector<std::string> heard;

 private:
  // Each game that loads the Dock adds its own avatar, so the number of avatars shows how many
  // players are there.
  void WhenStarted() override { Rooms::Instantiate("Avatar", Vec3(0), kNoTurn); }
  void WhenPlayerJoined(const PlayerPtr& player) override { heard.push_back("+" + player->nickname); }
  void WhenPlayerLeft(const PlayerPtr& player) override { heard.push_back("-" + player->nickname); }
  void WhenMasterSwitched(const PlayerPtr& player) override { heard.push_back("master " + player->nickname); }
  void WhenRoomLeft() override { Scenes::Load("Menu"); }
};

class SmallMatch : public TwoGames {
 protected:
  // The templates and scenes are registered before the lobby is entered, because the tests later
  // refer to them by name only.
  SmallMatch() {
    for (const char* path : {"Avatar", "Bot"}) {
      Template::Register(path, [](SceneObject& root) {
        root.Add<NetworkView>();
        root.Add<Body>();
      });
    }
    Scenes::Register("Menu", [] { Create("Menu"); });
    Scenes::Register("Dock", [] { Create("Referee").Add<Referee>(); });
    Scenes::Load("Menu");
    EnterLobby();
  }
  // Avatars and bots both have a Body. Only the bot is created with data, and that is how it is
  // told apart.
  static Ref<Body> Bot() {
    for (Body* body : FindAll<Body>()) {
      if (!body->View()->Data().empty()) return body;
    }
    return {};
  }
};

TEST_F(SmallMatch, LateJoinersTakeOverTheBotsOfALeavingMaster) {
  if (isAnn) Rooms::Create("room", {});
  Play(0.1f);
  if (isAnn) Rooms::LoadLevel("Dock");
  Play(0.1f);
  // The hit happens before Bob joins. He can see 90 health later only because the calls are kept
  // for late joiners.
  if (isAnn)
    Rooms::InstantiateForRoom("Bot", Vec3(5, 0, 0), kNoTurn, {std::string("a bot")})->Get<Body>()->Hit(10);
  if (isBob) Rooms::Join("room");
  Play(0.2f);
  EXPECT_EQ(Scenes::Active().name, "Dock");
  // Two avatars and the bot.
  EXPECT_EQ(FindAll<Body>().size(), 3u);
  ASSERT_TRUE(Bot());
  EXPECT_EQ(Bot()->health, 90);
  EXPECT_EQ(Bot()->View()->IsControlled(), isAnn);

  // Bob doesn't control the bot, so his hit has to reach Ann's game, which answers with 90 - 30 =
  // 60.
  if (isBob) Bot()->Hit(30);
  Play(0.1f);
  EXPECT_EQ(Bot()->health, 60);

  if (isAnn) Rooms::Leave();
  Play(0.2f);
  if (isAnn) {
    EXPECT_EQ(Scenes::Active().name, "Menu");
    EXPECT_TRUE(FindAll<Body>().empty());
  } else {
    // The order is part of the check: Bob hears that he is the new master before he hears that Ann
    // left.
    EXPECT_THAT(Find<Referee>()->heard, testing::ElementsAre("master Bob", "-Ann"));
    // Ann's avatar went with her, while the bot belongs to the room and stays. That leaves Bob's
    // avatar and the bot.
    EXPECT_EQ(FindAll<Body>().size(), 2u);
    ASSERT_TRUE(Bot());
    EXPECT_TRUE(Bot()->View()->IsControlled());
    // Bob controls the bot now, so 60 - 60 = 0 is there at once, without playing on.
    Bot()->Hit(60);
    EXPECT_EQ(Bot()->health, 0);
  }
}

TEST_F(SmallMatch, APlayerCanConnectAgainAfterLeaving) {
  MeetInRoom();
  if (isBob) Rooms::Disconnect();
  Play(0.1f);
  // Ann is left alone in the room, and a disconnected player sees nobody, not even himself.
  EXPECT_EQ(Rooms::Players().size(), isAnn ? 1u : 0u);
  if (isBob) Rooms::Connect("1.0");
  Play(0.1f);
  if (isBob) Rooms::Join("room");
  Play(0.1f);
  EXPECT_EQ(Rooms::Players().size(), 2u);
}

}

// The news of kills, as two players see it.
#include "game/match/rules/kill_feed.h"
#include "content/content.h"
#include "content/match/screen/hud.h"
#include "content/pieces.h"
#include "engine/scene/find.h"
#include "game/match/event_handler.h"
#include "game/match/hud/color_keys.h"
#include "game/match/hud/combos.h"
#include "game/match/hud/hud.h"
#include "game/match/rules/room_menu.h"
#include "services/rooms/network_view.h"
#include "tests/support/two_games.h"

namespace {

// Runs the same match in two connected games, Ann's and Bob's, and compares what each of them
// displays. Most events are raised in one game only, so a line in the other proves that it has
// travelled through the room. kv_KillFeed holds the current lines, and the display's rows show
// them with the newest at index 0. Meet must come first, as it joins the room and builds the
// display and the game manager that the feed needs.
class KillFeedTest : public TwoGames {
 protected:
  void Meet(const std::string& mode) {
    RoomOptions room;
    room.properties = {{"GameMode", mode}};
    MeetInRoom(room);
    // Ann and Bob are in opposite teams, so the same line must be coloured differently in their
    // games.
    Rooms::LocalPlayer()->SetProperties({{"Team", std::string(isAnn ? "Delta" : "Recon")}});
    RegisterContent();
    SceneObject& screen = Pieces::NewScreen("UI");
    screen.SetActive(false);  // inactive until it is complete
    hud = &BuildHud(screen);
    screen.SetActive(true);
    SceneObject& root = Create("GameManager");
    root.SetActive(false);
    // Both games give the object the same number, by which the room's messages find their
    // counterpart.
    root.Add<NetworkView>().SetId(1);
    // The display is assigned while the root is inactive, so it is in place before the components
    // start.
    root.Add<kv_RoomMenu>().GamePlayHUD = hud;
    feed = &root.Add<kv_KillFeed>();
    root.SetActive(true);
    root.Get<kv_RoomMenu>()->SetEnabled(false);  // the kill feed only needs it to find the display
    Play(0.1f);
  }
  static void Kill(const std::string& killer, const std::string& killed, int gunId = 1,
                   bool teammate = false) {
    kv_EventHandler::KillEvent(killer, killed, "image_grenade", kv_PhotonHelper::myTeam(), gunId, -1,
                               teammate);
  }
  MessageItem& Line(int index) const { return *hud->View().KillFeedController->_messageItems[index]; }
  std::string LocalName() const { return Rooms::LocalPlayer()->nickname; }

  Ref<GamePlayHUDController> hud;
  Ref<kv_KillFeed> feed;
};

TEST_F(KillFeedTest, EachTeamSeesItsOwnMembersInBlue) {
  Meet("TDM");
  if (isAnn) Kill("Ann", "Bob");
  Play(0.1f);
  ASSERT_EQ(feed->Lines().size(), 1u);
  const auto& kill = Line(0)._killMessage;
  EXPECT_EQ(kill.killer->text + " " + kill.victim->text, "Ann Bob");
  EXPECT_EQ(kill.killer->color, isAnn ? ColorKeys::MyTeamColor : ColorKeys::OtherTeamColor);
  EXPECT_EQ(kill.victim->color, isAnn ? ColorKeys::OtherTeamColor : ColorKeys::MyTeamColor);

  // This kill takes over row 0, to which `kill` still refers. Killer and victim are teammates, so
  // both names have one colour, whichever team is looking.
  if (isBob) Kill("Bob", "Bo", 3, true);
  Play(0.1f);
  EXPECT_EQ(kill.killer->color, kill.victim->color);

  const Color before = kill.killer->color;
  const std::string other = isAnn ? "Recon" : "Delta";
  Rooms::LocalPlayer()->SetProperties({{"Team", other}});
  kv_EventHandler::PlayerLocalSpawnEvent(other);
  Play(0.1f);
  EXPECT_NE(kill.killer->color, before) << "the colour must change with the player's team";
}

TEST_F(KillFeedTest, ShowsTheFiveNewestMessagesForAWhile) {
  Meet("FFA");
  // One kill more than there are rows: "Bot0" has to give way, and "Bot1" becomes the oldest in
  // row 4.
  for (int i = 0; i < 6; ++i) {
    if (isAnn) Kill("Ann", "Bot" + std::to_string(i));
  }
  Play(1.3f);
  ASSERT_EQ(feed->Lines().size(), 5u);
  EXPECT_EQ(Line(0)._killMessage.victim->text, "Bot5");
  EXPECT_EQ(Line(4)._killMessage.victim->text, "Bot1");
  EXPECT_EQ(Line(0)._killMessage.victim->color, Color::White.WithAlpha(0.6f));
  EXPECT_EQ(Line(0).Get<CanvasGroup>()->opacity, 1);
  // 4.8 s after the kills the lines are fading, and at 5.1 s they are gone.
  Play(3.5f);
  EXPECT_LT(Line(0).Get<CanvasGroup>()->opacity, 1);
  Play(0.3f);
  EXPECT_TRUE(feed->Lines().empty());
}

TEST_F(KillFeedTest, DeparturesBeforeTheStartAreShownWhenTheMatchBegins) {
  Meet("FFA");
  hud->Owner().SetActive(false);  // the waiting screen hides the display
  // Each game raises this event for itself, unlike the arrivals below, which only Ann's game
  // sends.
  kv_EventHandler::KillEvent("Cat", {}, "title_game_left", "Recon", kv_EventHandler::Left);
  // This is far longer than a line stays visible, so its time must not run while the display is
  // hidden.
  Play(20);
  // Seven arrivals would fill all five rows, but they must not push out the older message that Cat
  // has left.
  for (int i = 0; i < 7; ++i) {
    if (isAnn) kv_EventHandler::KillEvent("Bot", {}, "gp_title_joined", "Recon", kv_EventHandler::Joined);
  }
  Play(1);
  hud->Owner().SetActive(true);
  Play(1.3f);
  EXPECT_EQ(feed->Lines().size(), 5u);
  EXPECT_TRUE(Line(4)._otherMessage.message->text.starts_with("Cat")) << Line(4)._otherMessage.message->text;
  Play(4);
  EXPECT_TRUE(feed->Lines().empty());
}

TEST_F(KillFeedTest, TextsByOtherPlayersFitTheirArea) {
  Meet("FFA");
  // A markup tag of 10 characters and 100 wide letters. Shown as markup, it would enlarge the
  // text; as plain text, it is far too long.
  const std::string wild = "<size=200>" + std::string(100, 'W');
  if (isAnn) {
    kv_EventHandler::KillEvent(wild, wild, "no such weapon", "Delta", 1, 1e6f);
    kv_EventHandler::KillEvent(wild, "", wild, "Delta", kv_EventHandler::Joined);
  }
  Play(0.1f);
  for (const int i : {0, 1}) {
    const Rect plate = Line(i).Get<Image>()->Rect();
    EXPECT_TRUE(plate.width <= 700 && plate.height <= 56) << plate.width << " x " << plate.height;
  }
  // The name is cut after 20 characters: the tag, taken literally, and ten letters. The kill is in
  // row 1 because the arrival came after it.
  EXPECT_EQ(Line(1)._killMessage.killer->text, wild.substr(0, 20));
  EXPECT_FALSE(Line(1)._killMessage.killer->rich);
  EXPECT_EQ(Line(0)._otherMessage.message->Runs().front().size, 30);
  Play(10);
  EXPECT_TRUE(feed->Lines().empty());
}

TEST_F(KillFeedTest, PraiseIsOnlyForTheLocalPlayerAndDisappears) {
  Meet("FFA");
  // The streak takes the place of the gun's number, which turns the message into praise instead of
  // a line in the feed.
  if (isAnn) Kill("Ann", "Bob", kv_EventHandler::Streak);
  Play(0.1f);
  // Bob's game gets the message as well but must not show praise that is meant for Ann.
  EXPECT_EQ(FindAll<ComboItem>().size(), isAnn ? 1u : 0u);
  EXPECT_TRUE(feed->Lines().empty());
  Play(1.7f);
  EXPECT_EQ(FindAll<ComboItem>().size(), 0u);
}

}

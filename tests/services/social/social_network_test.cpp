/*
 * Checks logging in, requests, sharing and sending as a player would go through them. Each request
 * gets a callback that collects its result in the fixture. The test then plays for a moment, types
 * or taps in the panel on top if there is one, and takes the single result out again. Requests
 * fail until the network is initialized, and those about the player also need a login.
 */
#include "services/social/social_network.h"

#include "engine/storage/settings.h"
#include "services/panels/panel.h"
#include "tests/support/hands.h"
#include "tests/support/world_test.h"

namespace {

class SocialNetworkTest : public WorldTest {
 protected:
  SocialNetwork::Answer Keep() {
    return [this](const SocialResult& result) { results.push_back(result); };
  }
  // Expects exactly one answer for each request and empties the list for the next one. If none
  // came, at(0) throws, because EXPECT_EQ alone wouldn't stop the test.
  SocialResult TakeResult() {
    Play(0.1f);
    EXPECT_EQ(results.size(), 1u);
    return std::exchange(results, {}).at(0);
  }
  // Button 0 confirms the name and button 1 cancels. The panel isn't there until the game has
  // played on, hence the Play before typing.
  SocialResult LogIn(const std::string& name, std::size_t button = 0) {
    SocialNetwork::LogIn({"public_profile"}, Keep());
    Play(0.1f);
    Type(Panel::Top()->input, name);
    Tap(Panel::Top()->buttons[button]);
    return TakeResult();
  }
  std::vector<SocialResult> results;
};

TEST_F(SocialNetworkTest, TheSameNameIsTheSamePerson) {
  SocialNetwork::LogIn({}, Keep());
  EXPECT_NE(TakeResult().error, "");  // not initialized yet
  SocialNetwork::Initialize({}, {});
  Play(0.1f);
  EXPECT_TRUE(LogIn("Ann", 1).cancelled);
  // A name made only of spaces counts as cancelled, even when confirmed.
  EXPECT_TRUE(LogIn("  ").cancelled);
  EXPECT_FALSE(SocialNetwork::LoggedIn());

  const SocialResult entered = LogIn("Ann");
  EXPECT_EQ(entered.error, "");
  ASSERT_TRUE(SocialNetwork::Token());
  // A copy, because the token is gone after logging out and is compared with a later one below.
  const SocialToken ann = *SocialNetwork::Token();
  EXPECT_TRUE(ann.text.starts_with(ann.userId + "."));
  // The raw answer mustn't contain the token, or it would spread to wherever that answer is kept
  // or printed.
  EXPECT_EQ(entered.raw.find(ann.text), std::string::npos);
  SocialNetwork::LogOut();
  EXPECT_FALSE(SocialNetwork::Token());
  LogIn("Bea");
  EXPECT_NE(SocialNetwork::Token()->userId, ann.userId);
  SocialNetwork::LogOut();
  LogIn("Ann");
  // Neither logging out nor another person's login in between changes Ann's token.
  EXPECT_EQ(SocialNetwork::Token()->text, ann.text);
}

TEST_F(SocialNetworkTest, AnswersFriendsLikesAndShares) {
  SocialNetwork::Initialize({}, {});
  Play(0.1f);
  SocialNetwork::Graph("me/likes", SocialNetwork::Method::Get, Keep());
  EXPECT_NE(TakeResult().error, "");  // nobody is logged in
  LogIn("Ann");
  const auto ask = [&](const char* path) {
    SocialNetwork::Graph(path, SocialNetwork::Method::Get, Keep());
    return TakeResult().raw;
  };
  EXPECT_EQ(ask("me/likes"), R"({"data":[]})");
  EXPECT_EQ(ask("me/friends?fields=id,name"), R"({"data":[]})");
  // The text of this setting becomes the "data" of the answer as it is.
  Settings::SetText("socialNetworkFriends", R"([{"id":"7","name":"Bea"}])");
  EXPECT_EQ(ask("me/friends?fields=id,name"), R"({"data":[{"id":"7","name":"Bea"}]})");

  SocialNetwork::Share(SocialNetwork::LinkShare{"http://a", "Title", "Text", ""}, Keep());
  Play(0.1f);
  Tap(Panel::Top()->buttons[0]);
  EXPECT_NE(TakeResult().postId, "");
  SocialNetwork::Send({"Come and play", "Title"}, Keep());
  Play(0.1f);
  Tap(Panel::Top()->buttons[0]);
  // The message goes to the friend from the setting above, whose id is 7.
  EXPECT_THAT(TakeResult().recipients, testing::ElementsAre("7"));
  SocialNetwork::FailRequests("down");
  SocialNetwork::Graph("me", SocialNetwork::Method::Get, Keep());
  EXPECT_EQ(TakeResult().error, "down");
}

}

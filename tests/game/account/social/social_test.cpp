// The social network: actions that wait for a login, rewards that are granted once, and pictures from
// outside.
#include "engine/net/http.h"
#include "game/account/social/facebook_controller.h"
#include "game/framework/platform/check_internet.h"
#include "services/addresses.h"
#include "services/panels/panel.h"
#include "tests/game/account/account_test.h"

namespace {

class SocialTest : public AccountTest {
 protected:
  SocialTest() {
    // All probe pages answer, so the check started below finds a connection. The short play gives
    // it time to finish before a test uses the network.
    for (const std::string& page : Addresses::Probes())
      Http::Mount(page, [](const HttpRequest&) { return HttpAnswer{.status = 200}; });
    CheckInternetService::Instance();
    Play(0.2f);
    FacebookController::OnShared.Add([this] { ++shares; });
    FacebookController::OnRewardSuccess.Add([this](FacebookRewardType reward) { rewards.push_back(reward); });
    FacebookController::OnProfilePictureLoaded.Add(
        [this](const std::string&, const auto& picture) { pictures.push_back(picture); });
  }
  // This waits for the panel, fills in the name if one is given and presses the first button. A
  // failed assertion leaves only this function, and the calling test goes on.
  static void AnswerPanel(const std::string& name = {}) {
    Play(0.1f);
    ASSERT_TRUE(Panel::Top());
    if (!name.empty()) Panel::Top()->input->text = name;
    Panel::Top()->Choose(0);
    Play(0.1f);
  }
  FacebookController& social = *FacebookController::Instance();
  int shares = 0;
  std::vector<FacebookRewardType> rewards;
  std::vector<std::shared_ptr<Texture>> pictures;
};

TEST_F(SocialTest, SharingSignsInFirst) {
  social.ShareLink();  // without a description, nothing is shared
  EXPECT_FALSE(social.IsExecuting());
  social.SetLinkDescription("Look at this");
  social.ShareLink();
  // The first panel is the login, which needs a name. The share was kept waiting and opens the
  // second panel afterwards, without another call.
  AnswerPanel("Ann");
  EXPECT_TRUE(social.IsLoggedIn());
  AnswerPanel();
  EXPECT_EQ(shares, 1);
  EXPECT_EQ(rewards, (std::vector{FacebookRewardType::Login, FacebookRewardType::Share}));

  social.Logout();
  social.Login();
  AnswerPanel("Ann");
  // The share that waited for the first login is finished and must not run again after the second.
  EXPECT_EQ(shares, 1);
  EXPECT_EQ(rewards.size(), 2u);  // each reward is granted once
  social.UploadScreenshot();      // not allowed without the permission
  EXPECT_FALSE(social.IsExecuting());
}

// If this name of the social network already has an account, that one is used instead of the device's own.
TEST_F(SocialTest, AKnownNameSignsInWithItsOwnAccount) {
  social.Login2();
  AnswerPanel("Ann");
  // This creates the account belonging to the name, whose id is kept for comparison with the later
  // sign-ins.
  login.LoginWithFacebook(social.GetAccessToken(), true);
  PlayFrame();
  const std::string known = login.playFabId;
  std::vector<std::string> tickets;
  login.OnLoginSuccess.Add([&](const std::string& ticket) { tickets.push_back(ticket); });
  login.ReloginNeeded = true;
  Start();
  EXPECT_EQ(login.LoggedInUserInfo->playFabId, known);
  // One ticket means that the game doesn't first sign in with the device's account and then
  // switch.
  EXPECT_EQ(tickets.size(), 1u);
  EXPECT_TRUE(login.FacebookLoggedIn);

  // Without the social login, the next sign-in goes back to the device's own account.
  social.Logout();
  login.ReloginNeeded = true;
  Start();
  EXPECT_NE(login.LoggedInUserInfo->playFabId, known);
}

TEST_F(SocialTest, PicturesAreLoadedOnceAndOnlyFromTheNetworksAddress) {
  int asked = 0;
  const std::string pictureOf = Addresses::kSocialPictures;
  Http::Mount(pictureOf, [&asked](const HttpRequest& request) {
    ++asked;
    // Other addresses also answer with status 200 but with a page, so success alone doesn't prove
    // that a picture came.
    const bool isPicture = request.address.ends_with("ann");
    return HttpAnswer{.status = 200, .body = isPicture ? Texture(2, 2).ToPng() : "<html>"};
  });
  // Earlier pictures are dropped first, so each check sees just the events of its own call.
  const auto load = [&](const std::string& address, bool fromCache = false) {
    pictures.clear();
    const bool isStarted = social.LoadFacebookProfilePicture(address, false, fromCache);
    Play(0.2f);
    return isStarted;
  };
  for (const char* address : {"", "https://pictures.example/ann", "file:///etc/passwd", "no address"})
    EXPECT_FALSE(load(address)) << address;
  // With the last argument set, only the cache is asked. It's still empty, so no event comes,
  // while the same call after the download delivers the picture without a second request.
  load(pictureOf + "ann", true);
  EXPECT_TRUE(pictures.empty());
  load(pictureOf + "ann");
  load(pictureOf + "ann", true);
  ASSERT_EQ(pictures.size(), 1u);
  EXPECT_TRUE(pictures[0]);
  EXPECT_EQ(asked, 1);
  load(pictureOf + "page");
  ASSERT_EQ(pictures.size(), 1u);
  // A body that can't be read as a picture still raises the event, with a null picture, so
  // listeners aren't left waiting.
  EXPECT_FALSE(pictures[0]);
}

}

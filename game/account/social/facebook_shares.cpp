// What the player sends to friends: invitations, links and posts.
#include "game/account/social/facebook_controller.h"
#include "services/device/dialogs.h"

namespace {

constexpr const char* kAppLink = "http://www.orvanta.example/rookfall";
constexpr const char* kSharePicture = "http://www.orvanta.example/rookfall/share.png";
constexpr const char* kVideoLink = "http://video.orvanta.example/rookfall";

}

void FacebookController::Invite() {
  Log::Write(Format("FacebookController::Invite {0}", _isExecuting));
  if (!_isExecuting) WhenOnline(&FacebookController::SendInvite);
}

void FacebookController::SendInvite() {
  // Needs a ready SDK but doesn't check for a login. Waiting restarts at Invite, which tests the
  // busy flag again.
  if (!IsInitialized(&FacebookController::Invite)) return;
  _isExecuting = true;
  SocialNetwork::Send({"Hey! Come and play this kestrun game!", ProductName()},
                      Answered([](const SocialResult& result) {
                        Log::Write("FACEBOOK::APP REQUEST:" + result.raw);
                        if (!IsCorrectResult(result)) return;
                        if (result.cancelled) return Log::Write("User canceled request/invite");
                        // The invitation counts, and can earn its reward, if at least one
                        // recipient was chosen.
                        if (!result.recipients.empty()) OnInviteSuccess.Raise();
                      }));
}

bool FacebookController::CanShare(const char* name) const {
  // Each share needs a fresh SetLinkDescription, because SendLink and SendFeed empty the text when
  // they use it. Without a text nothing is sent, and no login is started.
  if (linkDescription.empty()) {
    Log::Warning("FacebookController::ShareLink linkDescription is empty!");
    return false;
  }
  Log::Write(Format("FacebookController::{0} {1}", name, _isExecuting));
  return !_isExecuting;
}

void FacebookController::ShareLink() {
  if (CanShare("ShareLink")) WhenOnline(&FacebookController::SendLink);
}

void FacebookController::SendLink() {
  if (!IsLogined(&FacebookController::ShareLink)) return;
  _isExecuting = true;
  // Takes the text and leaves it empty in one step. This must stay after the login check:
  // ShareLink runs again after a login, and CanShare would refuse it if the text were already
  // gone.
  const SocialNetwork::LinkShare link{kAppLink, ProductName(), std::exchange(linkDescription, {}),
                                      kSharePicture};
  SocialNetwork::Share(link, Answered([](const SocialResult& result) {
                         Log::Write("FACEBOOK::SHARE RAW:" + result.raw);
                         Log::Write("FACEBOOK::SHARE POSTID:" + result.postId);
                         if (!IsCorrectResult(result)) return;
                         if (result.cancelled) return Log::Write("Sharing canceled");
                         // The post ID may be missing from its field and still appear in the raw
                         // text, so either one counts as posted. An answer with neither raises no
                         // event.
                         const bool isPosted =
                             !result.postId.empty() || result.raw.find("postId") != std::string::npos;
                         if (isPosted) OnShared.Raise();
                       }));
}

void FacebookController::FeedShare() {
  if (CanShare("FeedShare")) WhenOnline(&FacebookController::SendFeed);
}

void FacebookController::SendFeed() {
  if (!IsLogined(&FacebookController::FeedShare)) return;
  _isExecuting = true;
  SocialNetwork::FeedShare post;
  // The link asks the video page to start playing, while mediaSource below uses the plain address.
  post.link = std::string(kVideoLink) + "?autoplay=1";
  post.linkName = post.linkCaption = ProductName();
  post.linkDescription = std::exchange(linkDescription, {});
  post.mediaSource = kVideoLink;
  SocialNetwork::Share(post, Answered([](const SocialResult& result) {
                         if (!IsCorrectResult(result)) return;
                         if (result.cancelled) return Log::Write("Feedshare canceled");
                         // Unlike SendLink, this needs no post ID: an answer without an error or
                         // cancellation counts as shared.
                         OnShared.Raise();
                       }));
}

void FacebookController::LikeApp() {
  // Doesn't test the busy flag, because opening a page sends no request and leaves the flag alone.
  WhenOnline(&FacebookController::OpenAppPage);
}

void FacebookController::OpenAppPage() {
  // Opening the page gives no reward. FetchUserLikes looks for the like later, for instance when
  // WhenPaused reports the player's return.
  if (IsLogined(&FacebookController::LikeApp)) Device::OpenAddress(kAppLink);
}

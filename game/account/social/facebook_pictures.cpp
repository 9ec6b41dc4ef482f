// Uploads screenshots to the player's photos, and loads profile pictures.
#include "engine/net/http.h"
#include "engine/picture/screen.h"
#include "engine/ui/canvas.h"
#include "game/account/social/facebook_controller.h"
#include "game/framework/texts/localization.h"
#include "services/addresses.h"

namespace {

// 2 << 20 is 2 * 1,048,576 = 2,097,152 bytes. GetProfilePicture passes it on as the limit for the
// answer.
constexpr std::size_t kLargestPicture = 2 << 20;  // bytes; the address may come from another player's profile

}

void FacebookController::UploadScreenshot() {
  Log::Write(Format("FacebookController::UploadScreenshot {0}", _isExecuting));
  if (!_isExecuting) WhenOnline(&FacebookController::SendScreenshot);
}

void FacebookController::SendScreenshot() {
  // After a login the operation restarts at UploadScreenshot, so the busy and connection checks
  // are repeated. The token below is read without a null check and relies on this test.
  if (!IsLogined(&FacebookController::UploadScreenshot)) return;
  const auto& permissions = SocialNetwork::Token()->permissions;
  const bool mayPublish =
      std::find(permissions.begin(), permissions.end(), "publish_actions") != permissions.end();
  if (!mayPublish) {
    Log::Warning("FacebookController::UploadScreenshot have not \"publish_actions\" permission");
    return;
  }
  Log::Write("FacebookController::UploadScreenshot have \"publish_actions\" permission");
  // Set before the routine starts, because the routine waits for the end of the frame and a second
  // press during that time must be refused. The upload's answer clears it.
  _isExecuting = true;
  StartRoutine(TakeScreenshot());
}

Routine FacebookController::TakeScreenshot() {
  Log::Write("FacebookController::TakeScreenshot");
  // The screen is read after the frame has ended, so that the picture shows a finished frame.
  co_await FrameEnd();
  const auto picture = ReadScreen({0, 0, Screen::Size().x, Screen::Size().y});
  if (postTitle.empty()) postTitle = "product_name";
  const std::vector<SocialNetwork::FormField> form{{"image", picture->ToPng(), "Screenshot.png"},
                                                   {"caption", Localization::GetValue(postTitle, postTitle)}};
  const auto uploaded = Answered([](const SocialResult& result) {
    Log::Write("FacebookController::ScreenshotUploadCallback result: " + result.raw);
    if (!IsCorrectResult(result)) return;
    if (result.cancelled) return Log::Write("User canceled upload screenshot");
    OnUploadScreenshot.Raise();
  });
  SocialNetwork::Graph("me/photos", SocialNetwork::Method::Post, uploaded, form);
}

std::string FacebookController::GetProfilePictureURL(const std::string& userID) const {
  // An empty ID means the local player. If nobody is logged in either, the result is an empty
  // string. With the default size of 128 the URL ends in "/picture?width=128".
  const std::string id = userID.empty() ? GetUserID() : userID;
  return id.empty()
             ? std::string()
             : Addresses::kSocialPictures + id + "/picture?width=" + std::to_string(profilePictureSize);
}

bool FacebookController::LoadFacebookProfilePicture(const std::string& url, bool updateMine, bool fromCache) {
  if (!url.starts_with(Addresses::kSocialPictures)) return false;
  StartRoutine(GetProfilePicture(url, updateMine, fromCache));
  // True means that loading has started, not that a picture exists. The outcome comes through
  // OnProfilePictureLoaded.
  return true;
}

// Takes the URL by value, because the routine goes on after the caller has returned and a
// reference could dangle.
Routine FacebookController::GetProfilePicture(std::string url, bool updateMine, bool fromCache) {
  const bool isMine = updateMine || url == GetProfilePictureURL({});
  if (const auto cached = cachedProfilePictures.Get(url)) {
    co_await FrameEnd();
    co_await FrameEnd();
    if (isMine) profilePicture = cached;
    OnProfilePictureLoaded.Raise(url, cached);
    co_return;
  }
  // With fromCache, a picture that isn't cached ends the routine silently: no download and no
  // event.
  if (fromCache) co_return;
  HttpRequest request{.address = url, .largestAnswer = kLargestPicture};
  HttpCall call = Http::Send(request);
  co_await call;
  const HttpAnswer& answer = call.Answer();
  const auto picture = answer.status == 200 ? Texture::FromPng(answer.body, "A profile picture") : nullptr;
  if (!picture) {
    // A failure is reported with a null picture and isn't cached, so the next request tries the
    // download again.
    OnProfilePictureLoaded.Raise(url, nullptr);
    Log::Warning("GetProfilePicture() " + answer.error);
    co_return;
  }
  // Set before the event, so that a listener calling GetMyProfilePicture already gets the new
  // picture.
  if (isMine) profilePicture = picture;
  OnProfilePictureLoaded.Raise(url, picture);
  cachedProfilePictures.Set(url, picture);
}

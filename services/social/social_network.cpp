/*
 * Plays a social network on the player's own device. Requests first ask Trouble whether they are
 * possible, then answer through Reply or through a panel that the player must confirm. The login
 * consists of the token in memory and the name in the settings; Enter sets both, LogOut removes
 * both, and Initialize restores the token from the name. Nothing here sends a post or request to
 * other people; the results are made up locally.
 */
#include "services/social/social_network.h"

#include "engine/base/text.h"
#include "engine/storage/crypto.h"
#include "engine/storage/secrets.h"
#include "engine/storage/settings.h"
#include "engine/time/main_thread.h"
#include "services/analytics/analytics.h"
#include "services/panels/panel.h"

namespace {

using namespace SocialNetwork;

constexpr const char* kName = "socialNetworkName";        // who is logged in
constexpr const char* kFriends = "socialNetworkFriends";  // a JSON list of {id, name}
constexpr int kLongestName = 40;

// The second flag is read when the posted part of Initialize runs, so it must be set before that.
bool isInitialized = false, failsInitialization = false;
std::string failure;
std::optional<SocialToken> token;
// Numbers the posts for their ids. It isn't saved, so it starts at 0 with each run of the program.
int posts = 0;

void Reply(Answer then, SocialResult result) {
  // Posting keeps the promise that answers never arrive during the call. The result is moved along
  // because the caller's variables are gone by then.
  MainThread::Post([then = std::move(then), result = std::move(result)] {
    if (then) then(result);
  });
}
SocialResult Failed(std::string error) {
  SocialResult result;
  result.error = std::move(error);
  return result;
}
// The error stays empty here, so callers must look at `cancelled` before they take an empty error
// for success.
SocialResult Cancelled() {
  SocialResult result;
  result.cancelled = true;
  result.raw = R"({"cancelled":true})";
  return result;
}
SocialResult Answered(const Json& raw) {
  SocialResult result;
  result.raw = JsonText(raw);
  return result;
}

// The reason why requests aren't possible now; empty if they are.
std::string Trouble(bool needsLogin = true) {
  // A failure set by FailRequests comes before all other reasons.
  if (!failure.empty()) return failure;
  if (!isInitialized) return "The social network isn't initialized";
  return needsLogin && !token ? "Nobody is logged in" : "";
}

// Returns "id.secret". The same name always gets the same token.
SocialToken TokenOf(const std::string& name) {
  const std::string key = "social network: " + name;
  // The token stays in Secrets after a logout, so a returning name gets its old user id back.
  std::string text = Secrets::Get(key);
  if (text.empty()) {
    text = Crypto::ToHex(Crypto::RandomBytes(8)) + "." + Crypto::RandomToken();
    Secrets::Set(key, text);
  }
  // Hex digits contain no dot, so the first dot ends the id: "ab12.xyz" gives the user id "ab12"
  // and keeps the whole text as the token.
  return {text.substr(0, text.find('.')), text, {}};
}

void Enter(const std::string& name, const std::vector<std::string>& permissions) {
  token = TokenOf(name);
  // Replaces the earlier permissions instead of adding to them.
  token->permissions = permissions;
  Settings::SetText(kName, name);
}

Json Friends() {
  const std::string text = Settings::GetText(kFriends);
  const auto friends = text.empty() ? std::nullopt : ParseJson(text, "The social network's friends");
  // A missing, unreadable or otherwise shaped list counts as having no friends.
  return friends && friends->is_array() ? *friends : Json::array();
}

bool MayPost() {
  // Needs a token. AnswerGraph is reached only after Trouble has checked for one.
  const auto& granted = token->permissions;
  return std::find(granted.begin(), granted.end(), "publish_actions") != granted.end();
}

SocialResult AnswerGraph(std::string_view path, Method method) {
  // Only the path decides the answer, so "me/friends?limit=5" is treated as "me/friends". Without
  // a question mark the path stays whole.
  path = path.substr(0, path.find('?'));
  if (method == Method::Get && path == "me") return Answered({{"id", token->userId}, {"name", UserName()}});
  if (method == Method::Get && path == "me/friends") return Answered({{"data", Friends()}});
  if (method == Method::Get && path == "me/likes") return Answered({{"data", Json::array()}});
  if (method == Method::Post && path == "me/photos")
    return MayPost() ? Answered({{"id", Format("{0}_{1}", token->userId, ++posts)}})
                     : Failed("The permission publish_actions is missing");
  return Failed("Unknown path");
}

// Asks the player before sending anything in their name.
void AskToSend(PanelContent content, Answer then, std::function<SocialResult()> send) {
  content.buttons = {Panel::Say("Send"), Panel::Say("Cancel")};
  Panel::Show(content, [then = std::move(then), send = std::move(send)](int button, const std::string&) {
    // Button 0 is Send, the first in the list above. `send` runs only then, so a cancelled panel
    // uses up no post number.
    if (then) then(button == 0 ? send() : Cancelled());
  });
}

void Post(const std::string& title, const std::string& text, Answer then) {
  if (const auto trouble = Trouble(); !trouble.empty()) return Reply(std::move(then), Failed(trouble));
  AskToSend({title, text, {}}, std::move(then), [] {
    // Checked again because the player may have been logged out while the panel was open. User
    // "ab12" gets "ab12_1" for the first post.
    const std::string postId = Format("{0}_{1}", token ? token->userId : "", ++posts);
    SocialResult result = Answered({{"postId", postId}});
    result.postId = postId;
    return result;
  });
}

}

void SocialNetwork::Initialize(std::function<void()> then, std::function<void(bool)>) {
  MainThread::Post([then = std::move(then)] {
    isInitialized = !failsInitialization;
    const std::string name = Settings::GetText(kName);
    // A restored login has just these permissions. It lacks publish_actions, so photos can't be
    // posted until LogIn grants it.
    if (isInitialized && !token && !name.empty()) Enter(name, {"public_profile", "email", "user_friends"});
    if (then) then();
  });
}
bool SocialNetwork::Initialized() {
  return isInitialized;
}
void SocialNetwork::ActivateApp() {
  LogEvent("activate", {}, nullptr);
}

void SocialNetwork::LogIn(const std::vector<std::string>& permissions, Answer then) {
  if (const auto trouble = Trouble(false); !trouble.empty()) return Reply(std::move(then), Failed(trouble));
  // Holds its own copy of the permissions, because the panel answers after LogIn has returned.
  const auto enter = [permissions](const std::string& name) {
    Enter(name, permissions);
    return Answered({{"user_id", token->userId}, {"permissions", permissions}});  // without the secret token
  };
  // Someone already logged in isn't asked again: the name stays and only the permissions change.
  if (token) return Reply(std::move(then), enter(UserName()));
  PanelContent content{Panel::Say("Social network"),
                       Panel::Say("Which name do you go by?"),
                       {Panel::Say("Log in"), Panel::Say("Cancel")}};
  content.input = "";
  Panel::Show(content, [enter, then = std::move(then)](int button, const std::string& typed) {
    // Trimmed first, then cut to 40 code points, so spaces in front don't count. A name of spaces
    // alone becomes empty and counts as cancelled.
    const std::string name = FromCodePoints(ToCodePoints(Trim(typed)).substr(0, kLongestName));
    const SocialResult result = button == 0 && !name.empty() ? enter(name) : Cancelled();
    if (then) then(result);
  });
}
void SocialNetwork::LogOut() {
  token.reset();
  // Without this, the next Initialize would log the same name in again.
  Settings::Delete(kName);
}
bool SocialNetwork::LoggedIn() {
  return token.has_value();
}
std::string SocialNetwork::UserName() {
  return token ? Settings::GetText(kName) : std::string();
}
const SocialToken* SocialNetwork::Token() {
  // Points to the shared token, so it must not be kept beyond a LogOut.
  return token ? &*token : nullptr;
}

void SocialNetwork::Send(const AppRequest& request, Answer then) {
  // App requests need the initialization, but no login.
  if (const auto trouble = Trouble(false); !trouble.empty()) return Reply(std::move(then), Failed(trouble));
  AskToSend({request.title, request.message, {}}, std::move(then), [] {
    SocialResult result;
    // The friends are read when the player confirms, and all of them become recipients.
    for (const Json& one : Friends()) result.recipients.push_back(one.value("id", ""));
    result.raw = JsonText({{"to", result.recipients}});
    return result;
  });
}
void SocialNetwork::Share(const LinkShare& link, Answer then) {
  Post(link.title, link.description + "\n" + link.address, std::move(then));
}
void SocialNetwork::Share(const FeedShare& post, Answer then) {
  Post(post.linkName, post.linkDescription + "\n" + post.link, std::move(then));
}

void SocialNetwork::Graph(const std::string& path, Method method, Answer then,
                          const std::vector<FormField>&) {
  const auto trouble = Trouble();
  Reply(std::move(then), trouble.empty() ? AnswerGraph(path, method) : Failed(trouble));
}
void SocialNetwork::FetchDeferredAppLink(Answer then) {
  FetchAppLink(std::move(then));
}
void SocialNetwork::FetchAppLink(Answer then) {  // there are never any links
  const auto trouble = Trouble(false);
  // Success with an empty object tells the caller that there is no link.
  Reply(std::move(then), trouble.empty() ? Answered(Json::object()) : Failed(trouble));
}

void SocialNetwork::LogEvent(const std::string& name, std::optional<float> value, const Json& parameters) {
  Analytics::SendEvent("social: " + name, {{"value", value}, {"parameters", parameters}});
}
void SocialNetwork::LogPurchase(float price, const std::string& currency, const Json& parameters) {
  LogEvent("purchase in " + currency, price, parameters);
}

void SocialNetwork::FailInitialization(bool fail) {
  failsInitialization = fail;
}
void SocialNetwork::FailRequests(std::string error) {
  failure = std::move(error);
}

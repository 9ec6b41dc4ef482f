// The social network. It has no other members: a panel asks for a name, which is kept until the logout.
// Answers arrive in a later frame, never during the call.
#pragma once

#include "engine/base/json.h"

struct SocialResult {
  std::string error;  // empty if successful
  bool cancelled = false;
  std::string raw;                      // the answer as JSON
  std::string postId;                   // of a share
  std::vector<std::string> recipients;  // of an app request
};
struct SocialToken {
  std::string userId, text;
  std::vector<std::string> permissions;
};

namespace SocialNetwork {

using Answer = std::function<void(const SocialResult&)>;

void Initialize(std::function<void()> then, std::function<void(bool isGameShown)> hidden);
bool Initialized();
void ActivateApp();

void LogIn(const std::vector<std::string>& permissions, Answer then);
void LogOut();
bool LoggedIn();
const SocialToken* Token();  // null while logged out
std::string UserName();      // empty while logged out

struct AppRequest {
  std::string message, title, data = {};
};
void Send(const AppRequest& request, Answer then);
struct LinkShare {
  std::string address, title, description, photoAddress;
};
void Share(const LinkShare& link, Answer then);
struct FeedShare {
  std::string toId, link, linkName, linkCaption, linkDescription, picture, mediaSource;
};
void Share(const FeedShare& post, Answer then);

enum class Method { Get, Post };
struct FormField {
  std::string name, value, fileName = {};  // with a fileName, value is the file's content
};
void Graph(const std::string& path, Method method, Answer then, const std::vector<FormField>& form = {});

void FetchDeferredAppLink(Answer then);
void FetchAppLink(Answer then);
void LogEvent(const std::string& name, std::optional<float> value, const Json& parameters);
void LogPurchase(float price, const std::string& currency, const Json& parameters);

// For tests.
void FailInitialization(bool fail);
void FailRequests(std::string error);  // empty: they succeed again

}

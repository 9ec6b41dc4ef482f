// Sends requests to the tournament service, and manages the player's account there. The individual requests
// are in game_on_calls.cpp.
#include "game/account/tournament/game_on_api.h"

#include "engine/base/text.h"
#include "engine/net/http.h"
#include "engine/storage/crypto_rsa.h"
#include "engine/storage/secrets.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "services/addresses.h"
#include "services/deployment.h"
#include "services/rooms/client.h"
#include "services/tournaments/game_key.h"

namespace {

constexpr const char *playerTokenKey = "GameOn::PlayerToken", *kTokenOwner = "GameOn::PlayerTokenOwner",
                     *clientPrivateKey = "GameOn::PKey", *clientPublicKey = "GameOn::PubKey";
constexpr const char *kRegistration = "/players/register", *kAuthentication = "/players/auth";
constexpr double kLongestAnswer = 20;  // seconds, because the player may be waiting behind a loading screen
constexpr int kClientKeyBits = 1024;
constexpr int kUnauthorized = 401, kTooManyRequests = 429;
constexpr int kLongestNickname = 48;  // characters

struct RegisterPlayerResponse {
  std::string encryptedPlayerToken, playerToken, externalPlayerId;
  FIELDS(RegisterPlayerResponse, encryptedPlayerToken, playerToken, externalPlayerId)
};
struct AuthenticatePlayerResponse {
  std::string sessionApiKey;
  std::int64_t sessionExpirationDate = 0;
  std::string sessionId;
  FIELDS(AuthenticatePlayerResponse, sessionApiKey, sessionExpirationDate, sessionId)
};

void Answer(const GameOnAPI::OnError& onError, std::int64_t code, std::string message) {
  if (onError) onError({code, std::move(message)});
}

bool CarriesCredentials(const std::string& path) {
  return path == kRegistration || path == kAuthentication;
}

std::string OwnAccount() {
  return Own::Login().playFabId;
}

// Each game account on this device has its own tournament player.
std::string StoredToken() {
  const std::string owner = Secrets::Get(kTokenOwner);
  return owner.empty() || owner == OwnAccount() ? Secrets::Get(playerTokenKey) : std::string();
}

std::string PlainNickname() {
  std::string name = Rooms::LocalPlayer()->nickname;
  std::erase_if(name, [](char c) {
    return std::string_view(R"("^[<>'/\%&;=*{}?#()+:]$,)").find(c) != std::string_view::npos;
  });
  return name.empty() ? "Player777" : name;
}

}

std::string GameOnAPIError::ToString() const {
  return Format("GameOnAPIError({0}) {1}", code, message);
}

// An expired session can be renewed.
bool GameOnAPIError::IsFinal() const {
  return code / 100 == 4 && code != kUnauthorized && code != kTooManyRequests;
}

GameOnAPI::GameOnAPI()
    : gamePubKey(TournamentGameKey()),
      host(Addresses::Tournaments()),
      advancedSecurity(ReadDeployment().TournamentAdvancedSecurity == "true") {
  FindKeptScores();
}

std::string GameOnAPI::NickName() {
  const std::string name = PlainNickname();
  const auto profile = Own::Profile();
  if (!profile) return name;
  const std::string whole = name + "," + profile->Progress.KillSign + "," + profile->Progress.KillSignColor;
  return CharacterCount(whole) <= kLongestNickname ? whole : name;
}

// --- one request ---

namespace {

void LogFailure(const HttpAnswer& answer, const std::string& method, const std::string& path,
                const std::string& text) {
  if (answer.status == 204 && method == "GET") {
    Log::Write(Format("GameOnAPI (status:204). [{0}] {1}", path, text));
  } else if (answer.status == 0 || answer.status == 200) {
    Log::Warning("GameOnAPI: " + text);
  } else {
    Log::Warning(Format("GameOnAPI: Request failed (status:{0}). {1}", answer.status, text));
  }
}

}

Routine GameOnAPI::Send(HttpRequest request, Read read, OnError onError) {
  const std::string method = request.method, path = request.address;
  Log::Write("GameOnAPI: " + method + " " + path);
  request.address = host + path;
  request.seconds = kLongestAnswer;
  request.headers.Set("Content-Type", "application/json");
  request.headers.Set("X-Api-Key", IsAuthenticatedPlayer() ? sessionApiKey : gamePubKey);
  const std::string session = sessionId;
  if (IsAuthenticatedPlayer()) request.headers.Set("Session-Id", session);
  const HttpCall call = Http::Send(std::move(request));
  co_await call;

  const HttpAnswer& answer = call.Answer();
  const bool isSecret = answer.status == 200 && CarriesCredentials(path);
  const std::string text = answer.status == 0 ? answer.error : isSecret ? "" : answer.body;
  if (answer.status == kUnauthorized && session == sessionId) EndSession();  // the menu starts a new one
  if (answer.status != 200 || !answer.body.starts_with('{')) {
    LogFailure(answer, method, path, text);
    Answer(onError, answer.status == 200 ? 0 : answer.status, "[" + path + "] " + text);
    co_return;
  }
  co_await NextFrame();
  Log::Write("GameOnAPI: Request is successful. " + text);
  if (!read(answer.body)) Answer(onError, 0, "[" + path + "] The answer can't be read.");
}

// --- the player's account ---

// Searches again in each call, because the player may have switched accounts.
bool GameOnAPI::PlayerRegistred() {
  const auto profile = Own::Profile();
  const std::string token = profile ? profile->Progress.tournamentToken : "";
  KeepToken(token.empty() ? StoredToken() : token);
  return !playerToken.empty();
}

void GameOnAPI::EndSession() {
  sessionApiKey.clear(), sessionId.clear();
}

void GameOnAPI::KeepToken(const std::string& token) {
  if (token == playerToken) return;
  playerToken = token;
  EndSession();  // the session belongs to the previous player
  if (token.empty()) return;
  Secrets::Set(playerTokenKey, token);
  Secrets::Set(kTokenOwner, OwnAccount());
}

void GameOnAPI::TakeRegistration(const std::string& token) {
  KeepToken(token);
  auto& backend = *PlayFabManager::Instance();
  const auto profile = backend.PlayerSettings();
  if (!profile) return;
  profile->Progress.tournamentToken = token;  // so that the player's other devices find it
  backend.SetUserData("Progress", JsonText(profile->Progress), false);
}

void GameOnAPI::RegisterPlayer(std::function<void(const std::string&)> onSuccess, const OnError& onError) {
  if (PlayerRegistred()) return Answer(onError, 0, "RegisterPlayer() The player has already registered!");
  Json body = Json::object();
  Rsa::Keys keys;
  if (advancedSecurity) {
    keys = Rsa::MakeKeys(kClientKeyBits);
    const auto payload = Rsa::Encrypt(gamePubKey, keys.publicKey);
    if (!payload) return Answer(onError, 0, "RegisterPlayer() The game's key can't encrypt.");
    Secrets::Set(clientPrivateKey, keys.privateKey);
    Secrets::Set(clientPublicKey, keys.publicKey);
    body["encryptedPayload"] = *payload;
  }
  const auto registered = [this, keys, onSuccess, onError](const RegisterPlayerResponse& answer) {
    const auto token = keys.privateKey.empty() ? answer.playerToken
                                               : Rsa::Decrypt(keys.privateKey, answer.encryptedPlayerToken);
    if (!token) return Answer(onError, 0, "RegisterPlayer() The token can't be decrypted.");
    TakeRegistration(*token);
    if (onSuccess) onSuccess(*token);
  };
  Ask<RegisterPlayerResponse>({.method = "POST", .address = kRegistration, .body = JsonText(body)},
                              registered, onError);
}

void GameOnAPI::AuthenticatePlayer(const AuthenticatePlayerRequest& request, std::function<void()> onSuccess,
                                   const OnError& onError) {
  if (playerToken.empty()) KeepToken(StoredToken());
  if (playerToken.empty())
    return Answer(onError, 0,
                  "AuthenticatePlayer() playerToken is empty! Firstly, you need to register a player.");
  const auto payload = advancedSecurity ? Rsa::Encrypt(gamePubKey, playerToken) : playerToken;
  if (!payload) return Answer(onError, 0, "AuthenticatePlayer() The game's key can't encrypt.");
  const Json body{{advancedSecurity ? "encryptedPayload" : "playerToken", *payload},
                  {"playerName", request.playerName},
                  {"devicePushNotificationToken", request.devicePushNotificationToken},
                  {"deviceOSType", "android"},
                  {"appBuildType", "release"}};
  const auto authenticated = [this, token = playerToken, onSuccess,
                              onError](const AuthenticatePlayerResponse& answer) {
    if (token != playerToken) return Answer(onError, 0, "AuthenticatePlayer() The player has changed.");
    sessionApiKey = answer.sessionApiKey;
    sessionId = answer.sessionId;
    TellScores();
    if (onSuccess) onSuccess();
  };
  Ask<AuthenticatePlayerResponse>(
      {.method = "POST", .address = kAuthentication, .body = JsonText(WithoutNulls(body))}, authenticated,
      onError);
}

/*
 * Imitates a platform's sign-in with one stored secret as the player's identity. SignIn changes
 * the state only when its posted work runs; from then until SignOut, UserId and ServerCode give
 * values. Since both come from the same secret, signing in again leads to the same player.
 */
#include "services/device/game_services.h"

#include "engine/base/log.h"
#include "engine/storage/crypto.h"
#include "engine/storage/secrets.h"
#include "engine/time/main_thread.h"

namespace {

GameServices::Configuration configuration;
bool signedIn = false, refuses = false, logs = false;

// Always the same code, so that the player gets the same account.
std::string PlayersSecret() {
  constexpr const char* name = "game services";
  std::string secret = Secrets::Get(name);
  if (secret.empty()) Secrets::Set(name, secret = Crypto::RandomToken());
  return secret;
}

}

void GameServices::Configure(Configuration newConfiguration) {
  configuration = std::move(newConfiguration);
}
void GameServices::SetDebugLog(bool enabled) {
  logs = enabled;
}

void GameServices::SignIn(std::function<void(bool)> then) {
  // `refuses` is read when this work runs, so a call of Refuse after SignIn can still decide the
  // answer.
  MainThread::Post([then = std::move(then)] {
    signedIn = !refuses;
    if (logs) Log::Write(signedIn ? "Game services: signed in" : "Game services: signing in was refused");
    if (then) then(signedIn);
  });
}
void GameServices::SignOut() {
  signedIn = false;
}
bool GameServices::SignedIn() {
  return signedIn;
}

std::string GameServices::UserId() {
  // A hash, so that the id doesn't reveal the secret that ServerCode returns.
  return signedIn ? Crypto::Sha256Hex("user " + PlayersSecret()) : std::string();
}
std::string GameServices::ServerCode() {
  return signedIn && configuration.serverCode ? PlayersSecret() : std::string();
}

void GameServices::Refuse(bool refuse) {
  refuses = refuse;
}

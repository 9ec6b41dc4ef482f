// Two complete games that share a backend over HTTP. Ann leads a squad and invites Bob.
#pragma once

#include <thread>

#include "app/service_host.h"
#include "app/services.h"
#include "engine/net/http.h"
#include "engine/net/http_server.h"
#include "engine/scene/frame.h"
#include "engine/storage/files.h"
#include "tests/app/menu/in_menu.h"
#include "tests/app/menu/squad_places.h"
#include "tests/support/two_games.h"

// The backend runs in Ann's process.
struct SharedBackend {
  explicit SharedBackend(const std::filesystem::path& folder) : host(folder, LoadEconomy(), {}) {
    http.Mount("/backend", [this](const HttpRequest& request) { return host.AnswerBackend(request); });
    http.Mount("/tournaments/v1",
               [this](const HttpRequest& request) { return host.AnswerTournaments(request); });
    http.Start();
  }
  ~SharedBackend() { http.Stop(); }
  ServiceHost host;
  HttpServer http{{.host = "127.0.0.1"}};
};

class SquadGames : public InMenu<TwoGames> {
 protected:
  SquadGames() {
    if (isAnn) {
      backend_.emplace(shared_ / "data");
      SetRoomAccess(backend_->host.AccessToRooms());
      Files::Write(port_, std::to_string(backend_->http.Port()));
    }
    while (!Files::Exists(port_)) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    Http::AllowOutside(true);
    // HTTP answers take real time, so each frame waits a little for them.
    Frame::At(Phase::Messages, [] {
      for (int i = 0; i < 40 && Http::IsWaiting(); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    });
    StartServices({"127.0.0.1:" + Files::Read(port_).value(), {}, false});
  }

  void EnterMenu() { InMenu::EnterMenu(isAnn ? "Ann" : "Bob"); }

  // Goes from the menu to the point where Bob sees the invitation.
  void InviteBob() {
    const auto met = [](const auto& bob) { Progress().RecentPlayers.push_back({"Bob", bob->PlayFabId}); };
    if (isAnn) Own::Login().GetAnotherAccountInfo("Bob", {}, met);
    Play(1);
    if (isAnn) Press("btnBattle");
    Play(3);
    if (isAnn) Press("squad_recent");
    Play(3);
    if (isAnn) Press("btnInvite");
    Play(kPoll);
  }

  // Sends a request for a player without a game. Only for Ann's process, which has the backend.
  Json AskAs(const std::string& stranger, const std::string& script, const Json& arguments) {
    const Json identity{{"kind", IdentityKind::Custom}, {"value", stranger}, {"password", ""}};
    BackendRequest request;
    request.operation = "Login";
    request.arguments = {{"identity", identity}, {"create", true}, {"installation", stranger}};
    request.ticket = backend_->host.Backend().Handle(request).result.at("sessionTicket");
    request.operation = "RunScript";
    request.arguments = {{"name", script}, {"arguments", arguments}};
    return backend_->host.Backend().Handle(request).result;
  }

 private:
  const Files::Path port_ = shared_ / "port";
  std::optional<SharedBackend> backend_;
};

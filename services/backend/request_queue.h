// The queue of a game's requests to the service. They are sent one after another, and answered in order.
//
// An unanswered request is repeated under its number; the service carries out each number only once. After
// half a minute without any answer, it fails, and so do all requests behind it. From then on, each request is
// tried only once, until the service answers again. Writes and reports are kept even then, and sent before
// all newer requests until the service has decided. Otherwise, loading user data would overwrite changes that
// haven't been stored yet.
#pragma once

#include <deque>

#include "engine/net/http.h"
#include "services/backend/held_texts.h"
#include "services/backend/records.h"

class BackendServer;

enum class Patience { HalfAMinute, Endless };  // Endless: for reports

class RequestQueue {
 public:
  explicit RequestQueue(BackendServer& server);  // in this process: answers immediately
  explicit RequestQueue(std::string address);

  using Handler = std::function<void(const BackendAnswer&)>;
  void Send(std::string operation, Json arguments, Handler handler,
            std::vector<HeldTexts::Change> changes = {},  // for writes: also sends their bases
            Patience patience = Patience::HalfAMinute);
  void Deliver();  // once per frame; calls the handlers

  void SetTicket(std::string ticket) { ticket_ = std::move(ticket); }
  bool HasTicket() const { return !ticket_.empty(); }
  void DropKept();               // call when another player signs in
  double SilentSeconds() const;  // how long the service has owed an answer; 0 if it owes none

 private:
  struct Entry {
    BackendRequest request;
    Handler handler;
    std::vector<HeldTexts::Change> changes;
    Patience patience;
    bool mayBeDone = false;                    // an earlier copy may have been carried out
    std::optional<BackendAnswer> answer = {};  // for its handler
    // Whether the request is kept until the service has decided.
    bool IsKept() const { return patience == Patience::Endless || !changes.empty(); }
  };
  std::shared_ptr<Entry> Next() const;
  void SendNext();
  void Answered(const BackendAnswer& answer);
  void NotAnswered(const std::shared_ptr<Entry>& entry, const BackendError& error);
  static void AddBases(Entry& write);
  static void Undo(const Entry& write);

  BackendServer* server_ = nullptr;
  std::string address_, ticket_;
  const std::string process_;
  int lastNumber_ = 0;
  // In the order of sending: requests whose handler hasn't been called, and those that the service hasn't
  // decided.
  std::deque<std::shared_ptr<Entry>> unhandled_, undecided_;
  std::shared_ptr<Entry> inFlight_;
  HttpCall call_;
  double sentAt_ = 0, nextAttempt_ = 0, silence_ = 0;  // seconds of real time
};

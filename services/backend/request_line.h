// The requests of one game on their way to the service: one after another, and answered in their order.
//
// One without an answer is asked again under its number; the service carries each number out once. After half
// a minute of silence it is given up, with all that waits behind it, and from then on each one is asked once
// until the service answers again. Writes and reports stay in the line also then, and go before all newer
// ones until the service has decided: a load would take from the game what a write had kept for later.
#pragma once

#include <deque>

#include "engine/net/http.h"
#include "services/backend/held_texts.h"
#include "services/backend/records.h"

class BackendServer;

enum class Patience { HalfAMinute, Endless };  // endless: a report

class RequestLine {
 public:
  explicit RequestLine(BackendServer& server);  // in this process: it answers at once
  explicit RequestLine(std::string address);

  using Handler = std::function<void(const BackendAnswer&)>;
  void Send(std::string operation, Json arguments, Handler handler,
            std::vector<HeldTexts::Change> changes = {},  // a write names their bases when it is asked
            Patience patience = Patience::HalfAMinute);
  void Deliver();  // each frame: the handlers run here

  void SetTicket(std::string ticket) { ticket_ = std::move(ticket); }
  bool HasTicket() const { return !ticket_.empty(); }
  void DropKept();               // another player signs in
  double SilentSeconds() const;  // since when the service has owed an answer; 0: it owes none

 private:
  struct Question {
    BackendRequest request;
    Handler handler;
    std::vector<HeldTexts::Change> changes;
    Patience patience;
    bool mayBeDone = false;                    // an earlier copy of it may have been carried out
    std::optional<BackendAnswer> answer = {};  // what its handler is told
    bool Stays() const { return patience == Patience::Endless || !changes.empty(); }
  };
  std::shared_ptr<Question> Next() const;
  void AskNext();
  void Answered(const BackendAnswer& answer);
  void NotAnswered(const std::shared_ptr<Question>& question, const BackendError& error);
  static void NameBases(Question& write);
  static void Undo(const Question& write);

  BackendServer* server_ = nullptr;
  std::string address_, ticket_;
  const std::string process_;
  int sent_ = 0;
  // In the order of sending: whose handlers wait, and what the service has to decide.
  std::deque<std::shared_ptr<Question>> untold_, undecided_;
  std::shared_ptr<Question> asked_;  // on its way now
  HttpCall call_;
  double askedAt_ = 0, nextQuestion_ = 0, silence_ = 0;  // seconds of the real clock
};

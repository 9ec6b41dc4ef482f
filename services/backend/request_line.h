// The requests of one game on their way to the service: one after another, and answered in their order.
//
// One without an answer is asked again under its number; the service carries each number out once. After half
// a minute of silence it is given up, with all that waits behind it, and from then on each one is asked once
// until the service answers again. A write that was asked stays, since the next ones are based on it: it goes
// first until the service has decided.
#pragma once

#include <deque>

#include "engine/net/http.h"
#include "services/backend/held_texts.h"
#include "services/backend/records.h"

class BackendServer;

class RequestLine {
 public:
  explicit RequestLine(BackendServer& server);  // in this process: it answers at once
  explicit RequestLine(std::string address);

  using Handler = std::function<void(const BackendAnswer&)>;
  void Send(std::string operation, Json arguments, Handler handler,
            std::vector<HeldTexts::Change> changes = {});  // a write names their bases when it is asked
  void Deliver();                                          // each frame: the handlers run here

  void SetTicket(std::string ticket) { ticket_ = std::move(ticket); }
  bool HasTicket() const { return !ticket_.empty(); }
  void DropWrites();             // another player signs in
  double SilentSeconds() const;  // since when the service has owed an answer; 0: it owes none

 private:
  struct Question {
    BackendRequest request;
    Handler handler;
    std::vector<HeldTexts::Change> changes;
    bool mayBeDone = false;                    // an earlier copy of it may have been carried out
    std::optional<BackendAnswer> answer = {};  // what its handler is told
  };
  std::shared_ptr<Question> Next() const;
  void AskNext();
  void Answered(const HttpAnswer& answer);
  void NotAnswered(const std::shared_ptr<Question>& question, const BackendError& error);
  static void NameBases(Question& write);
  static void Undo(const Question& write);

  BackendServer* server_ = nullptr;
  std::string address_, ticket_;
  const std::string process_;
  int sent_ = 0;
  std::deque<std::shared_ptr<Question>> waiting_;  // in the order of sending
  std::shared_ptr<Question> asked_, undecided_;    // on its way now; the write that goes first
  HttpCall call_;
  double askedAt_ = 0, nextQuestion_ = 0, silence_ = 0;  // seconds of the real clock
};

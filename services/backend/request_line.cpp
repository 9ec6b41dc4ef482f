#include "services/backend/request_line.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "services/backend/server.h"

namespace {

constexpr double kAnswerSeconds = 10, kPause = 1;  // seconds for each attempt, and before the next
constexpr double kPatience = 30;                   // seconds without any answer
constexpr std::size_t kLargestAnswer = 16 << 20;

// The game repeats these regularly. They would pile up while the service is silent.
bool IsPoll(const BackendRequest& request) {
  return request.operation == "Friends" ||
         (request.operation == "RunScript" && !request.arguments.value("playStream", true));
}

bool IsAskedOnce(const BackendRequest& request) {
  return IsPoll(request) || request.operation == "Login";
}

bool Is(const BackendAnswer& answer, int error) {
  return answer.error && answer.error->code == error;
}

BackendAnswer NoAnswer(std::string why) {
  return {BackendError{0, BackendError::kNoAnswer, std::move(why), {}}, nullptr};
}

BackendAnswer Read(const HttpAnswer& answer) {
  if (answer.status == 0) return NoAnswer(answer.error);
  return ReadJson<BackendAnswer>(answer.body, "The backend's answer")
      .value_or(NoAnswer("The answer can't be read"));
}

}

RequestLine::RequestLine(BackendServer& server) : RequestLine(std::string()) {
  server_ = &server;
}
RequestLine::RequestLine(std::string address)
    : address_(std::move(address)), process_(Random::Shared().Guid()) {}

void RequestLine::Send(std::string operation, Json arguments, Handler handler,
                       std::vector<HeldTexts::Change> changes, Patience patience) {
  BackendRequest request{std::move(operation), ticket_, std::move(arguments), process_, ++sent_};
  untold_.push_back(
      std::make_shared<Question>(std::move(request), std::move(handler), std::move(changes), patience));
  undecided_.push_back(untold_.back());
  AskNext();
}

void RequestLine::Deliver() {
  if (call_.Done()) Answered(Read(std::exchange(call_, {}).Answer()));
  // Only handles answers that are here by now: requests made by a handler wait for the next frame.
  for (std::size_t left = untold_.size(); left > 0 && !untold_.empty() && untold_.front()->answer; --left) {
    const auto done = untold_.front();
    untold_.pop_front();
    if (Is(*done->answer, BackendError::kNotSignedIn) && done->request.ticket == ticket_) ticket_.clear();
    Guarded(nullptr, [&] { done->handler(*done->answer); });
  }
  AskNext();
}

// Some requests stay in the queue after their handler was told that they have failed. While signed out, skips
// these, so that they don't block newer ones.
std::shared_ptr<RequestLine::Question> RequestLine::Next() const {
  const auto next = std::ranges::find_if(
      undecided_, [this](const auto& question) { return HasTicket() || !question->answer; });
  return next == undecided_.end() ? nullptr : *next;
}

void RequestLine::AskNext() {
  const double now = Clock::Shared().RealSeconds();
  if (asked_ || now < nextQuestion_) return;
  asked_ = Next();
  if (!asked_) return;
  askedAt_ = now;
  BackendRequest& request = asked_->request;
  if (request.operation != "Login") request.ticket = ticket_;
  NameBases(*asked_);
  if (server_) return Answered(server_->Handle(request));
  Json body = request;
  body.erase("ticket");
  call_ = Http::Send({.method = "POST",
                      .address = address_ + "/backend",
                      .headers = {{"Content-Type", "application/json"}, {"X-Ticket", request.ticket}},
                      .body = JsonText(body),
                      .largestAnswer = kLargestAnswer,
                      .seconds = kAnswerSeconds});
}

void RequestLine::Answered(const BackendAnswer& answer) {
  const auto question = std::exchange(asked_, nullptr);
  // The service returns these errors before it carries out anything. So they don't say what happened to an
  // earlier copy, and don't decide requests that must be kept.
  const bool isOfThisCopy =
      Is(answer, BackendError::kTooManyRequests) || Is(answer, BackendError::kNotSignedIn);
  if (Is(answer, BackendError::kNoAnswer) || (isOfThisCopy && (question->mayBeDone || question->Stays())))
    return NotAnswered(question, *answer.error);
  silence_ = 0;
  if (answer.error) Undo(*question);
  std::erase(undecided_, question);
  if (!question->answer) question->answer = answer;
}

void RequestLine::NotAnswered(const std::shared_ptr<Question>& question, const BackendError& error) {
  const double now = Clock::Shared().RealSeconds();
  nextQuestion_ = now + kPause;
  silence_ += std::min(now - askedAt_, kAnswerSeconds) + kPause;  // excludes time while suspended
  question->mayBeDone |= HasTicket();

  const bool lacksTicket = error.code == BackendError::kNotSignedIn;
  if (lacksTicket) ticket_.clear(), silence_ = 0;  // the service has answered
  const bool isOver = silence_ >= kPatience;
  const bool endsHere = isOver || lacksTicket || IsAskedOnce(question->request);
  std::erase_if(undecided_, [&](const auto& one) {
    const bool isGivenUp = isOver || IsPoll(one->request) || (one == question && endsHere);
    if (!isGivenUp) return false;
    if (!one->answer) one->answer = NoAnswer(error.message);
    return !one->Stays();
  });
}

void RequestLine::DropKept() {
  std::erase_if(undecided_, [](const auto& question) {
    if (!question->Stays()) return false;
    if (!question->answer)
      question->answer = {BackendError{0, BackendError::kNotSignedIn, "Another player has signed in", {}},
                          nullptr};
    return true;
  });
}

double RequestLine::SilentSeconds() const {
  if (!Next()) return 0;
  return silence_ + (asked_ ? Clock::Shared().RealSeconds() - askedAt_ : 0);
}

// All earlier writes are decided by now, so the bases are known.
void RequestLine::NameBases(Question& write) {
  for (const auto& change : write.changes) write.request.arguments["bases"][change.key] = change.Base();
}

void RequestLine::Undo(const Question& write) {
  for (const auto& change : write.changes) change.Undo();
}

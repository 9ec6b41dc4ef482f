#include "services/backend/request_line.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "services/backend/server.h"

namespace {

constexpr double kAnswerSeconds = 10, kPause = 1;  // for each question; before the next one
constexpr double kPatience = 30;                   // with a silent service
constexpr std::size_t kLargestAnswer = 16 << 20;

// They come again and again by themselves, and would pile up before a silent service.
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
                       std::vector<HeldTexts::Change> changes) {
  BackendRequest request{std::move(operation), ticket_, std::move(arguments), process_, ++sent_};
  waiting_.push_back(std::make_shared<Question>(std::move(request), std::move(handler), std::move(changes)));
  if (!server_) return AskNext();
  Question& question = *waiting_.back();
  NameBases(question);
  question.answer = server_->Handle(question.request);
  if (question.answer->error && !Is(*question.answer, BackendError::kNoAnswer)) Undo(question);
}

void RequestLine::Deliver() {
  if (call_.Done()) Answered(std::exchange(call_, {}).Answer());
  // Only what has been answered by now: a handler's own requests wait for the next frame.
  for (std::size_t left = waiting_.size(); left > 0 && !waiting_.empty() && waiting_.front()->answer;
       --left) {
    const auto done = waiting_.front();
    waiting_.pop_front();
    if (Is(*done->answer, BackendError::kNotSignedIn) && done->request.ticket == ticket_) ticket_.clear();
    Guarded(nullptr, [&] { done->handler(*done->answer); });
  }
  AskNext();
}

std::shared_ptr<RequestLine::Question> RequestLine::Next() const {
  if (undecided_ && HasTicket()) return undecided_;
  const auto next = std::ranges::find_if(waiting_, [](const auto& question) { return !question->answer; });
  return next == waiting_.end() ? nullptr : *next;
}

void RequestLine::AskNext() {
  const double now = Clock::Shared().RealSeconds();
  if (server_ || asked_ || now < nextQuestion_) return;
  asked_ = Next();
  if (!asked_) return;
  askedAt_ = now;
  BackendRequest& request = asked_->request;
  if (request.operation != "Login") request.ticket = ticket_;
  NameBases(*asked_);
  Json body = request;
  body.erase("ticket");
  call_ = Http::Send({.method = "POST",
                      .address = address_ + "/backend",
                      .headers = {{"Content-Type", "application/json"}, {"X-Ticket", request.ticket}},
                      .body = JsonText(body),
                      .largestAnswer = kLargestAnswer,
                      .seconds = kAnswerSeconds});
}

void RequestLine::Answered(const HttpAnswer& http) {
  const auto question = std::exchange(asked_, nullptr);
  const BackendAnswer answer = Read(http);
  // These are said before anything is carried out, and tell nothing of an earlier copy.
  const bool isOfThisCopy =
      Is(answer, BackendError::kTooManyRequests) || Is(answer, BackendError::kNotSignedIn);
  if (Is(answer, BackendError::kNoAnswer) || (question->mayBeDone && isOfThisCopy))
    return NotAnswered(question, *answer.error);
  silence_ = 0;
  if (answer.error) Undo(*question);
  if (question == undecided_) undecided_ = nullptr;
  if (!question->answer) question->answer = answer;
}

void RequestLine::NotAnswered(const std::shared_ptr<Question>& question, const BackendError& error) {
  const double now = Clock::Shared().RealSeconds();
  nextQuestion_ = now + kPause;
  silence_ += std::min(now - askedAt_, kAnswerSeconds) + kPause;  // a device that slept hasn't waited
  question->mayBeDone |= HasTicket();

  const bool isOver = silence_ >= kPatience, lacksTicket = error.code == BackendError::kNotSignedIn;
  if (lacksTicket) ticket_.clear();
  const bool endsHere = isOver || lacksTicket || IsAskedOnce(question->request);
  if (endsHere && question->mayBeDone && !question->changes.empty()) undecided_ = question;
  for (const auto& waiting : waiting_) {
    const bool isGivenUp = isOver || IsPoll(waiting->request) || (waiting == question && endsHere);
    if (waiting->answer || !isGivenUp) continue;
    waiting->answer = NoAnswer(error.message);
    if (!waiting->mayBeDone) Undo(*waiting);
  }
}

void RequestLine::DropWrites() {
  undecided_ = nullptr;
  for (const auto& waiting : waiting_) {
    if (waiting->answer || waiting->changes.empty()) continue;
    waiting->answer = {BackendError{0, BackendError::kNotSignedIn, "Another player has signed in", {}},
                       nullptr};
  }
}

double RequestLine::SilentSeconds() const {
  if (!Next()) return 0;
  return silence_ + (asked_ ? Clock::Shared().RealSeconds() - askedAt_ : 0);
}

// All earlier writes are decided by now.
void RequestLine::NameBases(Question& write) {
  for (const auto& change : write.changes) write.request.arguments["bases"][change.key] = change.Base();
}

void RequestLine::Undo(const Question& write) {
  for (const auto& change : write.changes) change.Undo();
}

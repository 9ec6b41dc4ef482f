#include "services/backend/request_queue.h"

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

bool IsSentOnce(const BackendRequest& request) {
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

RequestQueue::RequestQueue(BackendServer& server) : RequestQueue(std::string()) {
  server_ = &server;
}
RequestQueue::RequestQueue(std::string address)
    : address_(std::move(address)), process_(Random::Shared().Guid()) {}

void RequestQueue::Send(std::string operation, Json arguments, Handler handler,
                        std::vector<HeldTexts::Change> changes, Patience patience) {
  BackendRequest request{std::move(operation), ticket_, std::move(arguments), process_, ++lastNumber_};
  unhandled_.push_back(
      std::make_shared<Entry>(std::move(request), std::move(handler), std::move(changes), patience));
  undecided_.push_back(unhandled_.back());
  SendNext();
}

void RequestQueue::Deliver() {
  if (call_.Done()) Answered(Read(std::exchange(call_, {}).Answer()));
  // Only handles answers that are here by now: requests made by a handler wait for the next frame.
  for (std::size_t left = unhandled_.size(); left > 0 && !unhandled_.empty() && unhandled_.front()->answer;
       --left) {
    const auto done = unhandled_.front();
    unhandled_.pop_front();
    if (Is(*done->answer, BackendError::kNotSignedIn) && done->request.ticket == ticket_) ticket_.clear();
    Guarded(nullptr, [&] { done->handler(*done->answer); });
  }
  SendNext();
}

// Returns the next request to send. While signed out, skips kept requests whose handler has already been told
// that they failed: otherwise, they would block newer ones.
std::shared_ptr<RequestQueue::Entry> RequestQueue::Next() const {
  const auto next =
      std::ranges::find_if(undecided_, [this](const auto& entry) { return HasTicket() || !entry->answer; });
  return next == undecided_.end() ? nullptr : *next;
}

void RequestQueue::SendNext() {
  const double now = Clock::Shared().RealSeconds();
  if (inFlight_ || now < nextAttempt_) return;
  inFlight_ = Next();
  if (!inFlight_) return;
  sentAt_ = now;
  BackendRequest& request = inFlight_->request;
  if (request.operation != "Login") request.ticket = ticket_;
  AddBases(*inFlight_);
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

void RequestQueue::Answered(const BackendAnswer& answer) {
  const auto entry = std::exchange(inFlight_, nullptr);
  // The service returns these errors before it carries out anything. So they don't say what happened to an
  // earlier copy, and don't decide requests that must be kept.
  const bool isOfThisCopy =
      Is(answer, BackendError::kTooManyRequests) || Is(answer, BackendError::kNotSignedIn);
  if (Is(answer, BackendError::kNoAnswer) || (isOfThisCopy && (entry->mayBeDone || entry->IsKept())))
    return NotAnswered(entry, *answer.error);
  silence_ = 0;
  if (answer.error) Undo(*entry);
  std::erase(undecided_, entry);
  if (!entry->answer) entry->answer = answer;
}

void RequestQueue::NotAnswered(const std::shared_ptr<Entry>& entry, const BackendError& error) {
  const double now = Clock::Shared().RealSeconds();
  nextAttempt_ = now + kPause;
  silence_ += std::min(now - sentAt_, kAnswerSeconds) + kPause;  // excludes time while suspended
  entry->mayBeDone |= HasTicket();

  const bool lacksTicket = error.code == BackendError::kNotSignedIn;
  if (lacksTicket) ticket_.clear(), silence_ = 0;  // the service has answered
  const bool isOver = silence_ >= kPatience;
  const bool endsHere = isOver || lacksTicket || IsSentOnce(entry->request);
  std::erase_if(undecided_, [&](const auto& one) {
    const bool isGivenUp = isOver || IsPoll(one->request) || (one == entry && endsHere);
    if (!isGivenUp) return false;
    if (!one->answer) one->answer = NoAnswer(error.message);
    return !one->IsKept();
  });
}

void RequestQueue::DropKept() {
  std::erase_if(undecided_, [](const auto& entry) {
    if (!entry->IsKept()) return false;
    if (!entry->answer)
      entry->answer = {BackendError{0, BackendError::kNotSignedIn, "Another player has signed in", {}},
                       nullptr};
    return true;
  });
}

double RequestQueue::SilentSeconds() const {
  if (!Next()) return 0;
  return silence_ + (inFlight_ ? Clock::Shared().RealSeconds() - sentAt_ : 0);
}

// All earlier writes are decided by now, so the bases are known.
void RequestQueue::AddBases(Entry& write) {
  for (const auto& change : write.changes) write.request.arguments["bases"][change.key] = change.Base();
}

void RequestQueue::Undo(const Entry& write) {
  for (const auto& change : write.changes) change.Undo();
}

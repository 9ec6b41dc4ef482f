// Web requests. Answers arrive on the main thread, at the start of a later frame, never inside the call that
// asks.
//
//   auto call = Http::Send({.address = "https://example.org/time"});
//   co_await call;                       // or ask Done() now and then
//   if (call.Answer().status == 200) ...
//
// Never co_await Send({...}) in one expression: the compiler frees the braces' record twice.
#pragma once

#include "engine/net/http_message.h"
#include "engine/time/routine.h"

// One request on its way. Dropping the last copy cancels it.
class HttpCall : public Wait {
 public:
  struct State;
  HttpCall() = default;
  explicit HttpCall(std::shared_ptr<State> state) : state_(std::move(state)) {}

  bool Done() const;
  const HttpAnswer& Answer() const;  // empty until done
  bool Ready() override { return Done(); }

 private:
  std::shared_ptr<State> state_;
};

namespace Http {

// Nothing is sent again, and there is no time limit unless the request has one. Redirects are followed only
// for a GET without headers of its own, so that keys never reach another host. Certificates are checked.
HttpCall Send(HttpRequest request);

// The same, for those who would rather be called. The call can't be cancelled.
void Send(HttpRequest request, std::function<void(const HttpAnswer&)> then);

// Answers the addresses that begin with the prefix inside this process, on the main thread. The longest
// prefix counts; an empty handler takes the mount away.
void Mount(const std::string& prefix, HttpHandler handler);

// For tests: what isn't mounted can't be reached.
void AllowOutside(bool allowed);
bool IsWaiting();  // for an answer, whoever has asked

}

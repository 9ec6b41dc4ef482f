// Web requests. Answers arrive on the main thread at the start of a later frame, never during the call that
// sends the request.
//
//   auto call = Http::Send({.address = "https://example.org/time"});
//   co_await call;                       // or check Done() in later frames
//   if (call.Answer().status == 200) ...
//
// Never write co_await Send({...}) in one expression: the compiler frees the braced record twice.
#pragma once

#include "engine/net/http_message.h"
#include "engine/time/routine.h"

// A request in flight. Destroying the last copy cancels it.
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

// Requests that may have reached the server are never sent again. There is no time limit unless the request
// sets one. Redirects are only followed for GET requests without headers, so that keys never reach another
// host. Certificates are checked.
HttpCall Send(HttpRequest request);

// The same with a callback. This request can't be cancelled.
void Send(HttpRequest request, std::function<void(const HttpAnswer&)> then);

// Lets this process answer all addresses that begin with the prefix, on the main thread. The longest matching
// prefix is used. An empty handler removes the mount.
void Mount(const std::string& prefix, HttpHandler handler);

// For tests: false makes all addresses unreachable that aren't mounted.
void AllowOutside(bool allowed);
bool IsWaiting();  // whether any request is in flight

}

/*
 * Runs web requests as shared states, each answered once on the main thread by a mount or a
 * connection. Start arms the time limit and calls Begin, which checks the address and chooses a
 * mount, a connection or a failure. Answers go to Arrive, which calls Begin again for a redirect
 * or ends the call with Finish. Waiting work holds only weak pointers, so a call is cancelled when
 * its last owner lets go. The globals have no lock and belong to the main thread.
 */
#include "engine/net/http.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/net/http_connection.h"
#include "engine/time/main_thread.h"

namespace {

// Counts the requests in flight.
struct Running {
  Running() { ++count; }
  Running(const Running&) = delete;
  ~Running() { --count; }
  static inline int count = 0;
};

}

struct HttpCall::State {
  // Optional so that Finish can end the count while a handle still keeps the answer.
  std::optional<Running> running{std::in_place};
  HttpRequest request;
  HttpAnswer answer;
  bool done = false;
  int redirects = 0;
  std::shared_ptr<HttpConnection> connection;  // while the request is in flight
  std::function<void(const HttpAnswer&)> then;

  ~State() {
    // Dropping the last handle of an unanswered call leads here. The connection's thread holds its
    // own reference, so the connection can outlive this one.
    if (connection) connection->Stop();
  }
};

namespace {

using State = HttpCall::State;

constexpr int kMostRedirects = 10;
constexpr const char* kNoConnection = "Could not establish connection";
constexpr double kKeptSeconds = 4;  // many servers close idle connections after 5

struct IdleConnection {
  std::shared_ptr<HttpConnection> connection;
  double since;
};

HttpMounts mounts;
std::vector<IdleConnection> idle;
std::map<State*, std::shared_ptr<State>> kept;  // calls without a handle, kept until they are answered
bool outsideAllowed = true;

void Begin(const std::shared_ptr<State>& state);

void Finish(State& state, HttpAnswer answer) {
  state.answer = std::move(answer);
  // Set before the callback runs, which therefore sees a finished call that IsWaiting no longer
  // counts. Erasing from kept comes last because it drops a reference to the state.
  state.done = true;
  state.running.reset();
  if (const auto then = std::exchange(state.then, nullptr)) Guarded(nullptr, [&] { then(state.answer); });
  kept.erase(&state);
}

// Returns the full address to which a redirect leads.
std::string Resolve(const std::string& address, const std::string& location) {
  if (location.find("://") != location.npos) return location;
  const auto host = address.find("://") + 3;
  if (location.starts_with("//")) return address.substr(0, host - 2) + location;
  // From the path /x/y?q=1, the location /z leads to /z, and z leads to /x/z because only the part
  // after the last slash is replaced. If the last slash is the one in ://, there is no path yet
  // and a slash is added.
  const std::string plain = address.substr(0, address.find_first_of("?#", host));
  if (location.starts_with('/')) return plain.substr(0, plain.find('/', host)) + location;
  const auto slash = plain.rfind('/');
  return (slash < host ? plain + "/" : plain.substr(0, slash + 1)) + location;
}

// Headers and bodies may contain keys, so requests with either aren't redirected to other hosts.
bool FollowsRedirects(const HttpRequest& request) {
  return request.method == "GET" && request.headers.Empty() && !request.body;
}

void Arrive(const std::shared_ptr<State>& state, HttpAnswer answer) {
  if (state->done) return;
  const std::string location = answer.status / 100 == 3 ? answer.Header("Location") : "";
  if (answer.body.size() > state->request.largestAnswer) {
    Finish(*state, {.error = "The answer is too large"});
  } else if (location.empty() || !FollowsRedirects(state->request)) {
    Finish(*state, std::move(answer));
  } else if (++state->redirects > kMostRedirects) {
    // The tenth redirect is still followed; the eleventh ends here.
    Finish(*state, {.error = "Too many redirects"});
  } else {
    // The time limit from Start isn't set again, so it covers all redirects together.
    state->request.address = Resolve(state->request.address, location);
    Begin(state);
  }
}

// Runs the work in a later frame, unless the call has been cancelled or answered by then.
void Later(const std::shared_ptr<State>& state, std::function<void(const std::shared_ptr<State>&)> work) {
  MainThread::Post([weak = std::weak_ptr(state), work = std::move(work)] {
    if (const auto call = weak.lock(); call && !call->done) work(call);
  });
}

void LaterAt(const std::shared_ptr<State>& state, double time,
             std::function<void(const std::shared_ptr<State>&)> work) {
  Later(state, [time, work = std::move(work)](const std::shared_ptr<State>& call) {
    // Asks again in later frames until the time has come. This stops by itself once the call is
    // answered or dropped, since Later then skips the work.
    if (Clock::Shared().RealSeconds() >= time) {
      work(call);
    } else {
      LaterAt(call, time, work);
    }
  });
}

void Fail(const std::shared_ptr<State>& state, std::string why) {
  // Put off to a later frame, so that Send has returned its handle or filled kept before the call
  // is answered.
  Later(state, [why = std::move(why)](const auto& call) { Finish(*call, {.error = why}); });
}

void AskMount(const std::shared_ptr<State>& state) {
  const auto answer = mounts.Answer(state->request);
  if (!answer) return Finish(*state, {.error = kNoConnection});  // unmounted in the meantime
  if (answer->delay <= 0) return Arrive(state, *answer);
  LaterAt(state, Clock::Shared().RealSeconds() + answer->delay,
          [answer](const auto& call) { Arrive(call, *answer); });
}

std::shared_ptr<HttpConnection> TakeConnection(const std::string& origin) {
  const double now = Clock::Shared().RealSeconds();
  // Old connections are only dropped here, when the next one is needed. One that has been idle
  // since second 10 is still used at 13.9 but gone at 14.5.
  std::erase_if(idle, [&](const IdleConnection& one) { return now - one.since > kKeptSeconds; });
  const auto found = std::find_if(idle.begin(), idle.end(),
                                  [&](const auto& one) { return one.connection->Origin() == origin; });
  if (found == idle.end()) return std::make_shared<HttpConnection>(origin);
  auto connection = std::move(found->connection);
  idle.erase(found);
  return connection;
}

void AskOutside(const std::shared_ptr<State>& state, const std::string& origin, const std::string& target) {
  state->connection = TakeConnection(origin);
  state->connection->Send(state->request, target, [weak = std::weak_ptr(state)](HttpAnswer answer) {
    const auto call = weak.lock();
    if (!call || call->done) return;
    // Taken out before Arrive, which may follow a redirect and store another connection. Because
    // this one is put in the idle list first, a redirect to the same origin can use it again.
    // Status 0 means that no answer came, so that connection is dropped.
    auto connection = std::exchange(call->connection, nullptr);
    if (answer.status != 0) idle.push_back({std::move(connection), Clock::Shared().RealSeconds()});
    Arrive(call, std::move(answer));
  });
}

bool HasControlBytes(std::string_view text) {
  // As signed chars, the bytes of UTF-8 text from 0x80 up would be negative and count as control
  // bytes.
  return std::any_of(text.begin(), text.end(), [](unsigned char c) { return c < ' ' || c == 0x7f; });
}

bool NamesHost(std::string_view host) {
  // Including the port; the library's parser is recursive and could overflow the stack.
  constexpr std::size_t kLongest = 300;
  return !host.empty() && host.size() <= kLongest && !HasControlBytes(host) && host.find(' ') == host.npos;
}

void Begin(const std::shared_ptr<State>& state) {
  const HttpRequest& request = state->request;
  const std::string& address = request.address;
  const std::string scheme = ToLower(address.substr(0, address.find("://")));
  if (scheme != "http" && scheme != "https") return Fail(state, "The address is neither http nor https");
  for (const auto& [name, value] : request.headers) {
    if (HasControlBytes(name) || HasControlBytes(value))
      return Fail(state, "A header contains control characters");
  }
  // Mounts come before the check of outsideAllowed, so they still answer when the outside is shut
  // off.
  if (mounts.Covers(address)) return Later(state, AskMount);
  if (!outsideAllowed) return Fail(state, kNoConnection);

  const auto start = scheme.size() + 3, path = std::min(address.find_first_of("/?#", start), address.size());
  const std::string host = address.substr(start, path - start);
  if (!NamesHost(host)) return Fail(state, "The address has no host");
  std::string target = address.substr(path, address.find('#', path) - path);
  // An address may have a query but no path: ?q=1 becomes /?q=1.
  if (!target.starts_with('/')) target.insert(0, 1, '/');
  AskOutside(state, scheme + "://" + host, Http::EncodeForbidden(target));
}

void GiveUp(const std::shared_ptr<State>& state) {
  // A stopped connection isn't put back in the idle list. If its answer still arrives, it is
  // ignored because the call is done.
  if (const auto connection = std::exchange(state->connection, nullptr)) connection->Stop();
  Finish(*state, {.error = "There was no answer in time"});
}

std::shared_ptr<State> Start(HttpRequest request, std::function<void(const HttpAnswer&)> then) {
  const auto state = std::make_shared<State>();
  state->request = std::move(request);
  state->then = std::move(then);
  if (const double limit = state->request.seconds; limit > 0) {
    LaterAt(state, Clock::Shared().RealSeconds() + limit, GiveUp);
  }
  Begin(state);
  return state;
}

}

bool HttpCall::Done() const {
  return state_ && state_->done;
}

const HttpAnswer& HttpCall::Answer() const {
  static const HttpAnswer none;
  return state_ ? state_->answer : none;
}

namespace Http {

HttpCall Send(HttpRequest request) {
  return HttpCall(Start(std::move(request), {}));
}

void Send(HttpRequest request, std::function<void(const HttpAnswer&)> then) {
  // Start must not finish a call at once: Finish would look for the entry in kept before it is
  // added below, and the state would then stay there for good.
  const auto state = Start(std::move(request), std::move(then));
  kept[state.get()] = state;
}

void Mount(const std::string& prefix, HttpHandler handler) {
  mounts.Set(prefix, std::move(handler));
}

void AllowOutside(bool allowed) {
  outsideAllowed = allowed;
}

}

bool Http::IsWaiting() {
  return Running::count > 0;
}

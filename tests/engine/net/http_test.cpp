/*
 * Checks the engine's HTTP client against handlers mounted within the process, a real server on
 * this machine and sockets that never answer. Sending returns a call at once; its answer arrives
 * in a later frame, so the tests run frames until the call is done. The same cases run against the
 * mounted service and the real server, which must behave alike. The remaining tests cover
 * malformed requests, calls that are dropped, and calls still open when the program ends.
 */
#include "engine/net/http.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <future>
#include <thread>

#include "engine/net/http_server.h"
#include "tests/support/world_test.h"

namespace {

struct WebTest : WorldTest {
  WebTest() { Http::AllowOutside(true); }

  // Runs frames until the answer has arrived. Real time passes, too, because answers may come from outside.
  const HttpAnswer& Wait(const HttpCall& call) {
    const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!call.Done() && std::chrono::steady_clock::now() < limit) {
      Play(0.02f);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_TRUE(call.Done());
    // Keep the call while using the result. A temporary call lasts until the end of the full
    // expression, which is enough for a direct comparison.
    return call.Answer();
  }
};

// A server that accepts connections but never answers.
struct SilentMachine {
  int listener = socket(AF_INET, SOCK_STREAM, 0);
  std::string address;

  SilentMachine() {
    // Port 0 lets the system pick a free port, which getsockname reads back after binding.
    sockaddr_in place{
        .sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    socklen_t size = sizeof place;
    EXPECT_EQ(bind(listener, reinterpret_cast<sockaddr*>(&place), size), 0);
    EXPECT_EQ(listen(listener, 5), 0);
    getsockname(listener, reinterpret_cast<sockaddr*>(&place), &size);
    address = "http://127.0.0.1:" + std::to_string(ntohs(place.sin_port));
  }
  ~SilentMachine() { close(listener); }
  // Blocks until a client connects. The caller owns the returned socket.
  int Accept() const { return accept(listener, nullptr, nullptr); }
};

// The same service, once within the process and once on a separate server.
struct ServiceTest : WebTest, testing::WithParamInterface<bool> {
  std::promise<void> ended;
  std::shared_future<void> end = ended.get_future().share();
  // Declared after the future, so the server is destroyed first, while its handlers may still be
  // waiting for the future.
  HttpServer server{{.host = "127.0.0.1", .idleSeconds = 1}};
  std::string base = "http://service.test";

  ServiceTest() {
    const bool mounted = GetParam();
    const HttpHandler service = [this, mounted](const HttpRequest& request) -> HttpAnswer {
      if (request.path == "/answer") {
        // Missing parts stay visible in the text: no body gives a dash but an empty one gives
        // nothing, and a missing header leaves two spaces in a row.
        return {.status = 200,
                .body = request.method + " " + request.body.value_or("-") + " " + request.Header("x-key") +
                        " " + request.query.Get("q")};
      }
      if (request.path == "/refuse") return {.status = 403, .body = "no"};
      if (request.path == "/redirect") return {.status = 302, .headers = {{"Location", "/answer?q=moved"}}};
      if (request.path == "/circle") return {.status = 302, .headers = {{"location", "circle"}}};
      if (request.path == "/large") return {.status = 200, .body = std::string(1000, 'x')};
      // Other paths, such as /stall, get no answer in time. On the real server the handler waits
      // until the test ends, while a mounted service returns at once with a delay that no test
      // lives to see.
      if (!mounted) end.wait();
      return {.status = 200, .delay = 1e9};
    };
    if (mounted) {
      Http::Mount(base, service);
    } else {
      server.Mount("", service);
      EXPECT_TRUE(server.Start());
      base = "http://127.0.0.1:" + std::to_string(server.Port());
    }
  }
  ~ServiceTest() override {
    // Stalled handlers must be released before the server is destroyed, or their threads would
    // wait forever. The mounted service is removed because it refers to this object.
    ended.set_value();
    Http::Mount(base, nullptr);
  }
};

}

TEST_P(ServiceTest, AnswersArriveCompleteInALaterFrame) {
  struct Case {
    HttpRequest request;
    int status;
    std::string body;
  };
  // Status 0 stands for a request that got no usable answer. A redirect is followed for a plain
  // GET, but handed back as 302 when the request has its own header or is a POST, so neither the
  // key nor the body is passed on. A circle of redirects fails, and so does an answer one byte
  // over its limit.
  const std::vector<Case> cases = {
      {{.address = "/answer?q=a%20b+c"}, 200, "GET -  a b c"},
      {{.method = "POST", .address = "/answer", .headers = {{"X-Key", "k"}}, .body = "{}"},
       200,
       "POST {} k "},
      {{.method = "PUT", .address = "/answer", .body = ""}, 200, "PUT   "},
      {{.address = "/refuse"}, 403, "no"},
      {{.address = "/redirect"}, 200, "GET -  moved"},
      {{.address = "/redirect", .headers = {{"X-Key", "k"}}}, 302, ""},
      {{.method = "POST", .address = "/redirect", .body = "secret"}, 302, ""},
      {{.address = "/circle"}, 0, ""},
      {{.address = "/large", .largestAnswer = 1000}, 200, std::string(1000, 'x')},
      {{.address = "/large", .largestAnswer = 999}, 0, ""},
      {{.address = "/stall", .seconds = 0.5}, 0, ""},
  };
  for (Case one : cases) {
    SCOPED_TRACE(one.request.method + " " + one.request.address);
    one.request.address.insert(0, base);
    const HttpCall call = Http::Send(one.request);
    EXPECT_FALSE(call.Done());
    const HttpAnswer& answer = Wait(call);
    EXPECT_EQ(answer.status, one.status);
    EXPECT_EQ(answer.body, one.body);
    // An error text goes with status 0 only: a 403 is a regular answer.
    EXPECT_EQ(answer.error.empty(), one.status != 0) << answer.error;
  }
}

TEST_P(ServiceTest, HandlesManyRequestsAtOnce) {
  // All requests are sent before the first wait, so they are under way together, and each call
  // must get the answer to its own number.
  std::vector<HttpCall> calls;
  for (int i = 0; i < 20; ++i)
    calls.push_back(Http::Send({.address = base + "/answer?q=" + std::to_string(i)}));
  for (int i = 0; i < 20; ++i) EXPECT_EQ(Wait(calls[i]).body, "GET -  " + std::to_string(i));
}

INSTANTIATE_TEST_SUITE_P(Web, ServiceTest, testing::Values(true, false),
                         [](const auto& info) { return info.param ? "Mounted" : "Loopback"; });

TEST_F(WebTest, InvalidRequestsFail) {
  Http::Mount("http://mounted.test/", [](const HttpRequest&) { return HttpAnswer{.status = 200}; });
  // The mounted host would answer 200, so the two requests that name it fail because of the
  // missing scheme and the line break in a header, which would otherwise add a second header. Even
  // these fail in a later frame, not while sending.
  for (const HttpRequest& request : std::vector<HttpRequest>{
           {.address = ""},
           {.address = "mounted.test/"},
           {.address = "file:///etc/passwd"},
           {.address = "http://"},
           {.address = "http://exa mple.test/"},
           {.address = "http://127.0.0.1:99999999999/"},
           {.address = "http://" + std::string(1'000'000, 'x') + "/"},
           {.address = "http://mounted.test/", .headers = {{"X-Name", "a\r\nX-Key: b"}}},
           {.address = "http://127.0.0.1:1/"},
       }) {
    const HttpCall call = Http::Send(request);
    EXPECT_FALSE(call.Done());
    EXPECT_EQ(Wait(call).status, 0) << request.address;
    EXPECT_NE(call.Answer().error, "") << request.address;
  }
  // This shuts out other hosts only; mounted ones still answer.
  Http::AllowOutside(false);
  EXPECT_EQ(Wait(Http::Send({.address = "http://mounted.test/x"})).status, 200);
  EXPECT_EQ(Wait(Http::Send({.address = "http://elsewhere.test/x"})).status, 0);
}

TEST_F(WebTest, ADroppedCallIsCancelled) {
  const SilentMachine machine;
  // The address is sent unchanged, except that the space is encoded.
  HttpCall call = Http::Send({.address = machine.address + "/v1/%41{} b?c=%26"});
  // No frame has run since sending, so the request must leave without one. Otherwise this would
  // block.
  const int connection = machine.Accept();
  char request[4096] = {};
  ASSERT_GT(recv(connection, request, sizeof request - 1, 0), 0);
  EXPECT_TRUE(std::string_view(request).starts_with("GET /v1/%41{}%20b?c=%26 HTTP/1.1\r\n")) << request;

  // Replacing the only handle drops the call. The time limit set next turns a connection that
  // stays open into a failed check instead of a test that hangs.
  call = {};
  const timeval limit{10, 0};
  setsockopt(connection, SOL_SOCKET, SO_RCVTIMEO, &limit, sizeof limit);
  // Skips what is left of the request. The loop also ends on a timeout, so the check after it
  // reads once more: 0 means closed, -1 that nothing came.
  while (recv(connection, request, sizeof request, 0) > 0) {
  }
  EXPECT_EQ(recv(connection, request, sizeof request, 0), 0)
      << "the connection must be closed when the call is dropped";
  close(connection);

  bool asked = false;
  Http::Mount("http://mounted.test/",
              [&](const HttpRequest&) { return asked = true, HttpAnswer{.status = 200}; });
  // The returned call is dropped at once, so the handler must not even be asked. With a callback,
  // as below, the request goes on although nobody keeps the call.
  Http::Send({.address = "http://mounted.test/"});
  Play(0.1f);
  EXPECT_FALSE(asked);

  int status = 0;
  Http::Send({.address = "http://mounted.test/"}, [&](const HttpAnswer& answer) { status = answer.status; });
  EXPECT_EQ(status, 0);
  Play(0.1f);
  EXPECT_EQ(status, 200);
}

TEST_F(WebTest, TheProgramDoesntWaitForAnswersAtItsEnd) {
  // Static objects are destroyed after the tests, in reverse order, so the call is still open when
  // the program ends and the machine outlives it.
  static const SilentMachine machine;
  static const HttpCall call = Http::Send({.address = machine.address + "/kept"});
  Http::Send({.address = machine.address + "/posted"}, [](const HttpAnswer&) { FAIL(); });
  // Accepting twice makes sure that both requests have really connected and are waiting for an
  // answer when the test ends.
  machine.Accept();
  machine.Accept();
}

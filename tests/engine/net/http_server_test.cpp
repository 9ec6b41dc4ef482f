/*
 * Starts real servers on this machine and talks to them through the httplib client, raw sockets
 * and the engine's own client. The tests cover size limits, slow and silent connections, refusal
 * by headers, limits on connections, and HTTPS with certificates written on the spot. Handlers are
 * mounted before a server starts, and the port is asked for afterwards, since the system may
 * choose it. Two further tests check the rate limit on its own, with times passed in instead of a
 * clock.
 */
#include "engine/net/http_server.h"

#include <netinet/in.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>
#include <sys/socket.h>

#include <deque>
#include <thread>

#include "engine/base/text.h"
#include "engine/net/http.h"
#include "engine/net/http_library.h"
#include "engine/net/rate_limit.h"
#include "engine/storage/files.h"
#include "tests/support/world_test.h"

struct HttpServerTest : WorldTest {};

TEST_F(HttpServerTest, EnforcesItsLimits) {
  HttpServer server({.host = "127.0.0.1", .largestBody = 1000, .idleSeconds = 1});
  server.Mount("/v1", [](const HttpRequest& request) {
    return HttpAnswer{.status = 200, .body = request.path + " " + ToText(request.body.value_or("").size())};
  });
  // Both prefixes match /v1/far/a, and the longer one must win. The handler sees the path without
  // its prefix, here /a.
  server.Mount("/v1/far", [](const HttpRequest& request) {
    return HttpAnswer{.status = 200, .body = "far " + request.path + " " + request.from};
  });
  ASSERT_TRUE(server.Start());
  httplib::Client client("127.0.0.1", server.Port());

  // Produces a body in parts of up to 100 bytes without announcing its length, so the server can
  // only enforce its limit while reading. For 1000 bytes there are ten parts; the next one is
  // empty and ends the body.
  const auto chunks = [](std::size_t size) {
    return [size](std::size_t offset, httplib::DataSink& sink) {
      const std::string part(std::min<std::size_t>(100, size - offset), 'x');
      part.empty() ? sink.done() : static_cast<void>(sink.write(part.data(), part.size()));
      return true;
    };
  };
  EXPECT_EQ(client.Get("/v1/a?b=c")->body, "/a 0");
  EXPECT_EQ(client.Get("/v1/far/a")->body, "far /a 127.0.0.1");
  // On Linux the whole 127 range belongs to this machine, so a server that listened on all
  // addresses would answer here.
  EXPECT_FALSE(httplib::Client("127.0.0.2", server.Port()).Get("/v1/a"))
      << "the server must only listen on its own address";
  EXPECT_EQ(client.Get("/v2")->status, 404);
  EXPECT_EQ(client.Get("/v1/" + std::string(3000, 'x'))->status, 414);
  EXPECT_EQ(client.Delete("/v1/a")->status, 405);
  EXPECT_EQ(client.Post("/v1/a", std::string(1000, 'x'), "text/plain")->body, "/a 1000");
  EXPECT_EQ(client.Post("/v1/a", std::string(1001, 'x'), "text/plain")->status, 413);
  EXPECT_EQ(client.Post("/v1/a", chunks(1000), "text/plain")->body, "/a 1000");
  for (const char* encoding : {"", "gzip"}) {  // such a body has no end
    const auto unknown = client.Post("/v1/a", {{"Transfer-Encoding", encoding}}, "body", "text/plain");
    // A missing answer counts as 0 and fails, so the server has to answer with an error rather
    // than just hang up.
    EXPECT_GE(unknown ? unknown->status : 0, 400) << encoding;  // newer versions of the library answer 501
  }
  const std::string form = "--x\r\nContent-Disposition: form-data; name=\"a\"\r\n\r\nb\r\n--x--\r\n";
  EXPECT_EQ(client.Post("/v1/a", form, "multipart/form-data; boundary=x")->status, 200);
  // This body is 100 times the limit. The server may hang up while the client is still sending, so
  // no answer is as good as a 413. A client of its own keeps this from disturbing other requests.
  const auto refused =
      httplib::Client("127.0.0.1", server.Port()).Post("/v1/a", chunks(100'000), "text/plain");
  EXPECT_TRUE(!refused || refused->status == 413);
}

// Opens connections that send nothing.
static std::vector<int> Strangers(const HttpServer& server, int count) {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(static_cast<std::uint16_t>(server.Port()));
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  std::vector<int> strangers;
  for (int i = 0; i < count; ++i) {
    strangers.push_back(socket(AF_INET, SOCK_STREAM, 0));
    EXPECT_EQ(connect(strangers.back(), reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
  }
  return strangers;
}
// Peeks without waiting: an open, silent connection reports EAGAIN, while a closed one returns 0.
// Received data also counts as not open, so an error answer ends the waiting just like a hang-up,
// but its first byte is consumed.
static bool IsOpen(int stranger) {
  char answer;
  return recv(stranger, &answer, 1, MSG_DONTWAIT) < 0 && errno == EAGAIN;
}

TEST_F(HttpServerTest, SlowOrSilentClientsDontBlockOthers) {
  // With only 2 threads, 200 silent connections would leave none for the real client if each
  // connection occupied a thread.
  HttpServer server({.host = "127.0.0.1", .idleSeconds = 30, .requestSeconds = 2, .threads = 2});
  server.Mount("/", [](const HttpRequest&) { return HttpAnswer{.status = 200, .body = "here"}; });
  ASSERT_TRUE(server.Start());
  const std::vector<int> strangers = Strangers(server, 200);
  const auto start = std::chrono::steady_clock::now();
  const auto seconds = [&] {
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
  };
  httplib::Client client("127.0.0.1", server.Port());
  EXPECT_EQ(client.Get("/")->body, "here");
  EXPECT_LT(seconds(), 1.5);

  // Sends one byte at a time, without ever completing a request.
  const std::string request = "GET / HTTP/1.1\r\nHost: somebody\r\nOther: " + std::string(1000, 'x');
  std::size_t sent = 0;
  // A byte every 100 ms keeps the connection from ever being idle for 30 s, and the whole text
  // would take over 100 s. Only the limit of 2 s per request can therefore end this loop before
  // the 10 s checked below.
  while (IsOpen(strangers[0]) && seconds() < 20) {
    // Some connections may already be closed. Without MSG_NOSIGNAL, sending to one of them would
    // raise SIGPIPE and end the test program.
    for (const int stranger : strangers) send(stranger, &request[sent], 1, MSG_NOSIGNAL);
    ++sent;
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
  }
  EXPECT_LT(seconds(), 10);
  for (const int stranger : strangers) close(stranger);
}

TEST_F(HttpServerTest, RequestsCanBeRefusedByTheirHeaders) {
  // Returning nothing lets the request through, while an answer is sent in place of the handler's.
  HttpServer server({.host = "127.0.0.1", .idleSeconds = 1, .refuse = [](const HttpRequest& head) {
                       const bool isWelcome = head.Header("Content-Length") != "100000";
                       return isWelcome ? std::nullopt
                                        : std::optional(HttpAnswer{.status = 401, .body = "who?"});
                     }});
  server.Mount("/", [](const HttpRequest& request) {
    return HttpAnswer{.status = 200, .body = ToText(request.body.value_or("").size())};
  });
  ASSERT_TRUE(server.Start());
  httplib::Client client("127.0.0.1", server.Port());
  EXPECT_EQ(client.Post("/", std::string(100'000, 'x'), "text/plain")->body, "who?");
  EXPECT_EQ(client.Post("/", std::string(99'999, 'x'), "text/plain")->body, "99999");

  // The length that is checked must be the one by which the body is read, in whichever order they are sent.
  for (const auto& [first, second] : {std::pair{"100000", "1"}, {"1", "100000"}}) {
    const httplib::Headers two{{"Content-Length", first}, {"Content-Length", second}};
    const auto answer = client.Post("/", two, std::string(100'000, 'x'), "text/plain");
    // A refusal, a body of one byte and no answer all pass. The answer 100000 would mean that the
    // check saw the 1 while the body was read by the other length.
    EXPECT_NE(answer ? answer->body : "", "100000") << first;
  }
}

TEST_F(HttpServerTest, TheLongestSilentConnectionsAreClosedFirst) {
  constexpr int kPlaces = 8;
  // Both time limits are 30 s, so within the 10 s checked below a place can only become free
  // because the server gives one up.
  HttpServer server({.host = "127.0.0.1", .idleSeconds = 30, .requestSeconds = 30, .connections = kPlaces});
  server.Mount("/", [](const HttpRequest&) { return HttpAnswer{.status = 200, .body = "here"}; });
  ASSERT_TRUE(server.Start());
  std::deque<httplib::Client> silent;
  for (int i = 0; i < kPlaces; ++i) {
    // Keep-alive holds the connection open after its answer, so these clients fill all 8 places
    // and the next client is the ninth.
    silent.emplace_back("127.0.0.1", server.Port()).set_keep_alive(true);
    silent.back().Get("/");
  }
  const auto start = std::chrono::steady_clock::now();
  const auto answer = httplib::Client("127.0.0.1", server.Port()).Get("/");
  ASSERT_TRUE(answer);
  EXPECT_EQ(answer->body, "here");
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10));
}

TEST_F(HttpServerTest, ConnectionsAreLimitedPerAddress) {
  HttpServer server({.host = "127.0.0.1", .connectionsOfAddress = 2});
  server.Mount("/", [](const HttpRequest&) { return HttpAnswer{.status = 200, .body = "here"}; });
  ASSERT_TRUE(server.Start());
  // The clients must outlive the loop, since a destroyed client would close its connection and
  // free its place for the third one.
  std::deque<httplib::Client> clients;
  std::string answers;
  for (int i = 0; i < 3; ++i) {
    auto& client = clients.emplace_back("127.0.0.1", server.Port());
    client.set_keep_alive(true);
    answers += client.Get("/") ? "here " : "gone ";
  }
  EXPECT_EQ(answers, "here here gone ");
}

// Creates a self-signed certificate for this machine.
static void WriteCertificate(const Files::Path& certificateFile, const Files::Path& keyFile) {
  EVP_PKEY* key = EVP_RSA_gen(2048);
  X509* certificate = X509_new();
  // Versions count from zero, so 2 means X.509 version 3, the first one that allows extensions
  // such as the host names below.
  X509_set_version(certificate, 2);
  X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
  X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
  X509_set_pubkey(certificate, key);
  X509_NAME* name = X509_get_subject_name(certificate);
  X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("localhost"),
                             -1, -1, 0);
  // Naming itself as issuer and signing with its own key makes the certificate self-signed, so
  // clients reject it until they are told to trust it.
  X509_set_issuer_name(certificate, name);
  X509_EXTENSION* hosts =
      X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "DNS:localhost,IP:127.0.0.1");
  // The certificate gets a copy, which is why the extension is freed separately below. Signing
  // must come after this, as the signature covers all the fields set before it.
  X509_add_ext(certificate, hosts, -1);
  X509_sign(certificate, key, EVP_sha256());

  std::FILE* file = std::fopen(certificateFile.c_str(), "w");
  PEM_write_X509(file, certificate);
  std::fclose(file);
  file = std::fopen(keyFile.c_str(), "w");
  // No cipher is given, so the key is stored unencrypted and can be loaded without a password.
  PEM_write_PrivateKey(file, key, nullptr, nullptr, 0, nullptr, nullptr);
  std::fclose(file);
  X509_EXTENSION_free(hosts);
  X509_free(certificate);
  EVP_PKEY_free(key);
}

TEST_F(HttpServerTest, ServesHttpsToClientsThatTrustIt) {
  const auto folder = Files::PlayerFolder();
  Files::MakeFolder(folder);
  WriteCertificate(folder / "certificate.pem", folder / "key.pem");
  HttpServer server({.certificateFile = folder / "certificate.pem", .keyFile = folder / "key.pem"});
  server.Mount("/", [](const HttpRequest&) { return HttpAnswer{.status = 200, .body = "safe"}; });
  ASSERT_TRUE(server.Start());

  const auto ask = [&](const std::string& host) {
    Http::AllowOutside(true);
    const HttpCall call = Http::Send({.address = "https://" + host + ":" + ToText(server.Port()) + "/"});
    // The engine's client delivers answers in frames, while the server works in real time, so each
    // round runs a frame and then sleeps. After 10,000 rounds it gives up and returns whatever the
    // call holds.
    for (int i = 0; i < 10'000 && !call.Done(); ++i) {
      Play(0.02f);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return call.Answer();
  };
  EXPECT_TRUE(ask("127.0.0.1").isUntrusted) << "the certificate isn't signed by a trusted authority";
  setenv("SSL_CERT_FILE", (folder / "certificate.pem").c_str(), 1);
  EXPECT_EQ(ask("127.0.0.1").body, "safe");
  EXPECT_TRUE(ask("127.0.0.2").isUntrusted) << "the certificate is for another host";

  // Every new connection needs a TLS handshake, which delays all others.
  const std::vector<int> strangers = Strangers(server, 200);
  const auto areAllIn = [&] { return std::ranges::all_of(strangers, IsOpen); };
  // None of these connections begins a handshake. It is enough that the server closes one of them
  // within about 5 s.
  for (int i = 0; i < 500 && areAllIn(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
  EXPECT_FALSE(areAllIn());
  for (const int stranger : strangers) close(stranger);
}

TEST_F(HttpServerTest, LogsWhatIsWrongWithItsCertificate) {
  const auto folder = Files::PlayerFolder();
  Files::MakeFolder(folder);
  WriteCertificate(folder / "certificate.pem", folder / "key.pem");
  WriteCertificate(folder / "other.pem", folder / "others-key.pem");
  for (const auto& [key, told] :
       {std::pair{"gone.pem", "gone.pem can't be read"}, {"others-key.pem", "key do not match"}}) {
    // The error has to be announced before the server is created and started, as it is logged in
    // between. The second key exists and is readable, but belongs to the other certificate.
    ExpectError(told);
    HttpServer server({.certificateFile = folder / "certificate.pem", .keyFile = folder / key});
    EXPECT_FALSE(server.Start()) << told;
  }
}

TEST(RateLimit, CountsForEachKeyAndWindow) {
  // Allows 2 per key within 10 s. The window of b begins with its first use at 9, not at a
  // multiple of 10, so 12 is its second use and 13 is one too many.
  RateLimit limit(2, 10);
  for (const auto& [key, now, allowed] :
       std::vector<std::tuple<std::string, double, bool>>{{"a", 0, true},
                                                          {"a", 1, true},
                                                          {"a", 9, false},
                                                          {"b", 9, true},
                                                          {"a", 10, true},
                                                          {"b", 12, true},
                                                          {"b", 13, false}}) {
    EXPECT_EQ(limit.Take(key, now), allowed) << key << " at " << now;
  }
}

TEST(RateLimit, ReturnedCostsDontRaiseTheLimit) {
  RateLimit limit(2, 10);
  limit.Take("a", 0);
  // One use minus five would leave -4 and allow six more. The count must stop at 0, so that
  // exactly two are allowed again.
  for (int i = 0; i < 5; ++i) limit.Charge("a", 0, -1);
  for (const bool allowed : {true, true, false}) EXPECT_EQ(limit.Take("a", 0), allowed);
}

// The server program, as other machines see it.
#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <thread>

#include "engine/base/text.h"
#include "engine/net/http_library.h"
#include "engine/scene/frame.h"
#include "services/backend/client.h"
#include "services/rooms/enet_link.h"
#include "tests/support/test_folder.h"

namespace {

// Runs the server program. With port 0, the system chooses a free port.
class ServerProgram {
 public:
  // The program's stderr goes into a pipe that Port reads. It inherits the environment and the
  // ignored signals of the test, so both must be set before this constructor runs.
  explicit ServerProgram(int wantedPort = 0) {
    int ends[2];
    if (pipe(ends) != 0) return;
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], STDERR_FILENO);
    posix_spawn_file_actions_addclose(&actions, ends[0]);
    std::string program = SERVER_PROGRAM, port = "--port", number = std::to_string(wantedPort),
                data = "--data", folder = folder_.path;
    char* arguments[] = {program.data(), port.data(), number.data(), data.data(), folder.data(), nullptr};
    posix_spawn(&id_, program.c_str(), &actions, nullptr, arguments, environ);
    posix_spawn_file_actions_destroy(&actions);
    // With this end still open here, fgets would wait forever after the program has ended, instead
    // of reporting the end of its output.
    close(ends[1]);
    output_ = fdopen(ends[0], "r");
  }
  ~ServerProgram() {
    // The id is 0 if nothing was started or End was already called. Sending a signal to id 0 would
    // reach the test's own process group.
    if (id_ > 0) End();
    fclose(output_);
  }
  // Reads the log up to the line that names the port. If the program ends first, its output ends
  // too and the result stays 0.
  int Port() {  // 0 if it doesn't start
    int port = 0;
    char line[300];
    while (port == 0 && fgets(line, sizeof line, output_)) {
      std::tm time{};
      const char* text = strptime(line, "%F %T %z ", &time);
      EXPECT_TRUE(text) << line;
      if (!text) continue;
      const auto east = time.tm_gmtoff;
      // timegm takes the local time as UTC, so the offset has to be subtracted: 12:00 at +0530 is
      // 43200 - 19800 = 23400 seconds, which is 06:30 UTC.
      EXPECT_LT(std::abs(timegm(&time) - east - std::time(nullptr)), 60) << line;
      std::sscanf(text, "Rooms on UDP port %d", &port);
      said_ += text;
    }
    return port;
  }
  const std::string& Said() const { return said_; }
  void Send(int signal) const { kill(id_, signal); }
  // Returns the raw status of waitpid, which is 0 only if the program ended by itself with exit
  // code 0. A program killed by the signal gives another value.
  int End(int signal = SIGTERM) {
    int status = -1;
    Send(signal);
    waitpid(std::exchange(id_, 0), &status, 0);
    return status;
  }

 private:
  const TestFolder folder_;
  pid_t id_ = 0;
  FILE* output_ = nullptr;
  std::string said_;
};

TEST(ServerProgram, NotifiesPlayersWhenItEnds) {
  for (const int signal : {SIGTERM, SIGHUP}) {  // SIGHUP: its terminal was closed
    ServerProgram server;
    const int port = server.Port();
    ASSERT_GT(port, 0);
    const Clock clock;
    const auto link = OpenEnetLink("127.0.0.1", port, clock);
    const auto waitFor = [&](ClientLink::State state) {
      // Waits up to about 10 seconds, 2000 times 5 ms.
      for (int tries = 0; tries < 2000 && link->GetState() != state; ++tries) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
      }
      return link->GetState() == state;
    };
    ASSERT_TRUE(waitFor(ClientLink::State::Open));
    EXPECT_EQ(server.End(signal), 0);
    ASSERT_TRUE(waitFor(ClientLink::State::Closed));
    EXPECT_EQ(link->ClosedFor(), Cause::ServiceEnded);
  }
}

TEST(ServerProgram, ContinuesWithoutItsTerminalIfStartedWithNohup) {
  std::signal(SIGHUP, SIG_IGN);  // as nohup does
  ServerProgram server;
  const int port = server.Port();
  ASSERT_GT(port, 0);
  server.Send(SIGHUP);
  // Gives the server time to end, if it were going to, before the request.
  std::this_thread::sleep_for(std::chrono::milliseconds(300));
  EXPECT_TRUE(httplib::Client("127.0.0.1", port).Get("/"));
}

// The old server closes its players' connections. The system keeps these ports in use for a minute.
TEST(ServerProgram, UsesItsPortAloneAndCanRestartImmediately) {
  // In this notation the sign is reversed, so the zone lies 5:30 east of UTC.
  setenv("TZ", "Somewhere-5:30", 1);  // for the times in its log
  auto first = std::make_unique<ServerProgram>();
  const int port = first->Port();
  ASSERT_GT(port, 0);
  httplib::Client player("127.0.0.1", port);
  // The connection stays open after the answer, so it is the server that closes it on ending.
  player.set_keep_alive(true);
  ASSERT_TRUE(player.Get("/"));

  ServerProgram second(port);
  EXPECT_EQ(second.Port(), 0);
  EXPECT_NE(second.Said().find("already in use"), std::string::npos) << second.Said();

  // Waits until the first server has ended, so the port is free of it before the next one starts.
  first.reset();
  EXPECT_EQ(ServerProgram(port).Port(), port);
}

TEST(ServerProgram, ServesAccountsOnTheSamePortNumber) {
  ServerProgram server;
  const int port = server.Port();
  ASSERT_GT(port, 0);
  BackendClient client("http://127.0.0.1:" + std::to_string(port));
  std::optional<DateTime> time;
  std::string failure;
  client.ServerTime([&](const DateTime& answer) { time = answer; },
                    [&](const BackendError& error) { failure = error.Text(); });
  for (int tries = 0; tries < 2000 && !time && failure.empty(); ++tries) {
    Frame::Run(0.005f);
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  ASSERT_TRUE(time) << failure;
  EXPECT_LT(std::abs((*time - Clock::Shared().Utc()).TotalSeconds()), 60);
}

}

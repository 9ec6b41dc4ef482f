/*
 * Checks how the program reads its switches, chooses its data folder and paces its frames. Nothing
 * here starts the program. Switches come from an array and their complaints are caught from
 * stderr, the folder follows from environment variables, and frames run on simulated time, so a
 * minute passes at once.
 */
#include "app/program.h"

#include <gmock/gmock.h>
#include <pwd.h>
#include <unistd.h>

#include "app/pace.h"
#include "tests/support/test_folder.h"

namespace {

TEST(ProgramTest, TooShortTournamentsAreRefusedWithAReason) {
  int minutes = 0;
  const auto says = [&minutes](std::string value) {
    std::string name = "--cup";
    std::array arguments{name.data(), value.data()};
    testing::internal::CaptureStderr();
    const bool isRead = ReadSwitches(arguments, {CupSwitch(minutes)}, "");
    const std::string said = testing::internal::GetCapturedStderr();
    // A refusal must print its reason and a success must stay silent.
    EXPECT_EQ(isRead, said.empty());
    return said;
  };
  for (const char* value : {"19", "-30", "soon", ""})
    EXPECT_THAT(says(value), testing::HasSubstr("20 minutes"));
  EXPECT_EQ(says("20"), "");
  EXPECT_EQ(minutes, 20);
}

// The system starts its services without the variable HOME.
TEST(ProgramTest, DataIsFoundAgainEvenWithoutHome) {
  const auto folderWith = [](const char* home, const char* data = "") {
    home ? setenv("HOME", home, 1) : unsetenv("HOME");
    setenv("XDG_DATA_HOME", data, 1);
    return DefaultFolder("rook").string();
  };
  EXPECT_EQ(folderWith("/home/ann"), "/home/ann/.local/share/rook");
  EXPECT_EQ(folderWith("/"), "/.local/share/rook");  // in some containers
  EXPECT_EQ(folderWith("/home/ann", "/data"), "/data/rook");
  EXPECT_EQ(folderWith("/home/ann", "data"), "/home/ann/.local/share/rook");

  const TestFolder start;
  // The last check creates a relative folder, and the checks before it need that folder to be
  // missing, so the test works in a folder of its own.
  std::filesystem::current_path(start.path);
  const std::string own = std::string(getpwuid(getuid())->pw_dir) + "/.local/share/rook";
  for (const char* home : std::initializer_list<const char*>{nullptr, "", "ann"})
    EXPECT_EQ(folderWith(home), own);
  std::filesystem::create_directories(".local/share/rook");  // created by an older version
  EXPECT_EQ(folderWith(nullptr), ".local/share/rook");
}

// Plays one minute and returns how many frames it had.
template <class Work>
int FramesOfAMinute(Work work) {
  constexpr double kLate = 0.0001;  // seconds by which the program wakes up late
  Pace pace(0);
  int frames = 0;
  for (double now = 0; now < 60; ++frames) {
    now += work(frames);
    if (const double rest = pace.Rest(now, 60); rest > 0) now += rest + kLate;
  }
  return frames;
}

TEST(ProgramTest, LateWakeUpsAndSlowFramesDontLowerTheFrameRate) {
  // Resting a full 1/60 s after each late wake-up would give 60 / 0.01677, about 3578 frames.
  EXPECT_NEAR(FramesOfAMinute([](int) { return 0.004; }), 3600, 1);
  // The short frame makes up for the long one: both take 30 ms of the 33.3 ms they have. Without
  // that, a pair would last 36.7 ms, which gives about 3273 frames.
  EXPECT_NEAR(FramesOfAMinute([](int frame) { return frame % 2 ? 0.02 : 0.01; }), 3600, 1);
}

TEST(ProgramTest, FramesMissedDuringAPauseArentCaughtUp) {
  // The pause takes 30 of the 60 seconds, and the other 30 hold 1800 frames.
  const int frames = FramesOfAMinute([](int frame) { return frame == 100 ? 30 : 0.004; });
  EXPECT_NEAR(frames, 1800, 2);
}

}

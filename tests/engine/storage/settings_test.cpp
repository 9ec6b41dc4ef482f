/*
 * Tests that settings and secrets keep their values and types across reopening, a killed process,
 * damaged files and a lost key. Settings and Secrets work on the stores that Stores::Open last
 * opened, so the tests open the folder before they use them. Tests that read or replace the files
 * themselves close the stores first.
 */
#include "engine/storage/settings.h"

#include <sys/stat.h>
#include <sys/wait.h>

#include <csignal>

#include "engine/storage/files.h"
#include "engine/storage/secrets.h"
#include "engine/storage/stores.h"
#include "tests/support/world_test.h"

struct StoresTest : WorldTest {
  Files::Path folder = Files::PlayerFolder() / "player";
  // Also works while the stores are open, and then reads back what has been set so far.
  void Reopen() { Stores::Open(folder); }
};

TEST_F(StoresTest, ValuesOfAnotherTypeReadAsTheDefault) {
  Reopen();
  Settings::SetInt("int", 7);
  Settings::SetFloat("float", 0.4f);
  Settings::SetFloat("whole float", 2);
  Settings::SetText("text", "5");
  // The first pass reads the values as they were just set, the second after they have been to
  // disk, where their types must be kept too.
  for (const bool reopened : {false, true}) {
    SCOPED_TRACE(reopened);
    if (reopened) Reopen();
    EXPECT_EQ(Settings::GetInt("int", 1), 7);
    EXPECT_EQ(Settings::GetFloat("float", 1), 0.4f);
    EXPECT_EQ(Settings::GetFloat("whole float", 1), 2);
    EXPECT_EQ(Settings::GetText("text", "x"), "5");
    // There is no conversion between numbers: the float 2 read as an int gives the default 1, not
    // 2.
    EXPECT_EQ(Settings::GetInt("whole float", 1), 1);
    EXPECT_EQ(Settings::GetInt("text", 1), 1);
    EXPECT_EQ(Settings::GetFloat("int", 1), 1);
    EXPECT_EQ(Settings::GetText("int", "x"), "x");
    EXPECT_EQ(Settings::GetText("missing"), "");
  }
}

TEST_F(StoresTest, ChangesOfAFrameSurviveAKilledProcess) {
  const pid_t child = fork();
  if (child == 0) {
    Reopen();
    Settings::SetInt("launches", 3);
    Settings::SetText("gone", "x");
    Secrets::Set("token", "sesame");
    // Ends a frame so that "gone" is stored first; its deletion in the next frame must then reach
    // the disk as well.
    Play(0.02f);
    Settings::Delete("gone");
    Settings::SetText("name", "Zo\xc3\xab");
    Play(0.02f);
    // SIGKILL runs no destructors or exit handlers, so what the parent finds was stored by the end
    // of a frame. It also keeps the child from running the remaining tests.
    kill(getpid(), SIGKILL);
  }
  int status = 0;
  waitpid(child, &status, 0);
  ASSERT_TRUE(WIFSIGNALED(status));

  Reopen();
  EXPECT_EQ(Settings::GetInt("launches"), 3);
  EXPECT_EQ(Settings::GetText("name"), "Zo\xc3\xab");
  EXPECT_FALSE(Settings::Has("gone"));
  EXPECT_EQ(Secrets::Get("token"), "sesame");
}

TEST_F(StoresTest, ADamagedFileIsRenamed) {
  Reopen();
  for (int i = 0; i < 1000; ++i) Settings::SetInt("key " + std::to_string(i), i);
  Stores::Close();
  const std::string sound = *Files::Read(folder / "settings.db");
  std::string holed = sound;
  // Overwrites bytes 4096 to 12287 and keeps the beginning intact, so the damage can't be noticed
  // from the first bytes. The 1000 keys make the file long enough for this.
  std::fill(holed.begin() + 4096, holed.begin() + 3 * 4096, 'x');

  int number = 0;
  for (const std::string& damaged : {std::string(5000, 'x'), sound.substr(0, 9000), holed}) {
    SCOPED_TRACE(++number);
    Files::Write(folder / "settings.db", damaged);
    Reopen();
    EXPECT_FALSE(Settings::Has("key 1"));
    // The number counts up, so files damaged earlier are not overwritten.
    EXPECT_EQ(Files::Read(folder / ("settings.db.damaged-" + std::to_string(number))), damaged);
    Settings::SetInt("new", 1);
    Reopen();
    EXPECT_EQ(Settings::GetInt("new"), 1);
    Stores::Close();
  }
}

TEST_F(StoresTest, SecretsAreEncryptedAndSurviveLostSettings) {
  Reopen();
  Settings::SetInt("level", 2);
  Secrets::Set("token", "sesame");
  Settings::DeleteAll();
  Reopen();
  EXPECT_FALSE(Settings::Has("level"));
  EXPECT_EQ(Secrets::Get("token"), "sesame");
  EXPECT_EQ(Secrets::Get("missing"), "");
  Stores::Close();

  EXPECT_EQ(Files::Read(folder / "secrets.db")->find("sesame"), std::string::npos);
  struct stat key{};
  ASSERT_EQ(stat((folder / "secrets.key").c_str(), &key), 0);
  EXPECT_EQ(key.st_mode & 0777, 0600u);

  // With another key the stored secret can't be decrypted. It then reads as missing, the log names
  // it without its value, and it can be set anew.
  Files::Write(folder / "secrets.key", std::string(32, 'x'));
  Reopen();
  testing::internal::CaptureStderr();
  EXPECT_EQ(Secrets::Get("token"), "");
  const std::string log = testing::internal::GetCapturedStderr();
  EXPECT_NE(log.find("token"), std::string::npos);
  EXPECT_EQ(log.find("sesame"), std::string::npos);
  Secrets::Set("token", "open");
  EXPECT_EQ(Secrets::Get("token"), "open");
}

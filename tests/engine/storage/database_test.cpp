/*
 * Checks the database wrapper, first in memory and then with a file that gets lost, damaged or
 * replaced. In the file tests, changes go to a log beside the file, Checkpoint moves them into the
 * file, and KeepCopy makes a second file with the ending .copy. A bad or missing file gives way to
 * that copy when it is opened. Damaged files and the data of replaced ones are set aside under
 * names such as .damaged-1 and .replaced-1. Different amounts, such as 500, 700 and 900, tell
 * which state was opened.
 */
#include "engine/storage/database.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>
#include <fstream>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "tests/support/test_folder.h"

struct DatabaseTest : testing::Test {
  Database data = Database::InMemory();
  DatabaseTest() {
    data.Script("CREATE TABLE players (id INTEGER PRIMARY KEY, name TEXT UNIQUE, golds, note)");
  }
  int Count() {
    auto rows = data.Read("SELECT count(*) FROM players");
    rows.Next();
    return rows.Int(0);
  }
};

TEST_F(DatabaseTest, ValuesAreNeverSql) {
  // Would end the statement and drop the table if it were pasted into the SQL. As a bound value,
  // it is stored as plain text.
  const std::string hostile = "x'); DROP TABLE players; --";
  const std::string zero("a\0b", 3);
  data.Run("INSERT INTO players (name, golds, note) VALUES (?, ?, ?)", hostile, 1.5, std::optional<int>());
  data.Run("INSERT INTO players (name, golds, note) VALUES (?, ?, ?)", zero, std::int64_t{1} << 60, true);

  auto rows = data.Read("SELECT name, golds, note FROM players ORDER BY id");
  ASSERT_TRUE(rows.Next());
  EXPECT_EQ(rows.Text(0), hostile);
  EXPECT_EQ(rows.Number(1), 1.5);
  EXPECT_TRUE(rows.IsNull(2));
  ASSERT_TRUE(rows.Next());
  EXPECT_EQ(rows.Text(0), zero);
  EXPECT_EQ(rows.Int64(1), std::int64_t{1} << 60);
  EXPECT_TRUE(rows.Flag(2));
  EXPECT_FALSE(rows.Next());
}

TEST_F(DatabaseTest, ATransactionAppliesCompletelyOrNotAtAll) {
  {
    Database::Transaction change(data);
    data.Run("INSERT INTO players (name) VALUES (?)", "first");
  }
  EXPECT_EQ(Count(), 0);
  try {
    Database::Transaction change(data);
    data.Run("INSERT INTO players (name) VALUES (?)", "first");
    // Fails before Commit is reached, so the first insert must vanish with it. That is why the
    // name is free again below.
    data.Run("INSERT INTO players (name) VALUES (?)", "first");
    change.Commit();
    ADD_FAILURE() << "the names must be unique, but the second one was accepted";
  } catch (const DatabaseError& error) {
    EXPECT_NE(std::string(error.what()).find("UNIQUE"), std::string::npos);
  }
  EXPECT_EQ(Count(), 0);
  {
    Database::Transaction change(data);
    data.Run("INSERT INTO players (name) VALUES (?)", "first");
    change.Commit();
  }
  EXPECT_EQ(Count(), 1);
}

TEST_F(DatabaseTest, MissingColumnsAreAddedToOlderTables) {
  data.Run("INSERT INTO players (name, golds) VALUES ('first', 5)");
  // Stands for two starts of a program. The first adds `level` and `motto`, and the second must
  // find nothing left to add.
  for (int start = 0; start < 2; ++start) {
    // There are commas inside brackets and a quoted text with an unpaired bracket, so the columns
    // can't be found by splitting at each comma. The index uses a new column, which must be added
    // first.
    data.Tables(R"(
      CREATE TABLE IF NOT EXISTS players (
        id INTEGER PRIMARY KEY, name TEXT UNIQUE, golds, note, level INTEGER NOT NULL DEFAULT 1 CHECK (level IN (1, 2)),
        motto TEXT DEFAULT 'so, (and' COLLATE NOCASE, CHECK (golds >= 0));
      CREATE INDEX IF NOT EXISTS players_by_level ON players (level))");
  }
  // The old row has received the default of `motto`, and the NOCASE rule makes the capitals match.
  auto row = data.Read("SELECT name, golds, level, motto FROM players WHERE motto = 'SO, (AND'");
  ASSERT_TRUE(row.Next());
  EXPECT_EQ(row.Text(0), "first");
  EXPECT_EQ(row.Int(2), 1);
  EXPECT_THROW(data.Run("UPDATE players SET level = 3"), DatabaseError);
}

TEST_F(DatabaseTest, ImpossibleTableChangesAreRefused) {
  // Columns are written by position, so their order matters.
  EXPECT_THROW(
      data.Tables("CREATE TABLE IF NOT EXISTS players (id INTEGER PRIMARY KEY, nick TEXT, name TEXT)"),
      DatabaseError);
  // SQLite can't add a UNIQUE column to an existing table.
  EXPECT_THROW(data.Tables("CREATE TABLE IF NOT EXISTS players (id, name, golds, note, mail TEXT UNIQUE)"),
               DatabaseError);
  // The SQL comment holds an apostrophe and a comma, which could be mistaken for the start of a
  // text and the end of a column.
  EXPECT_THROW(data.Tables("CREATE TABLE IF NOT EXISTS guns (id, -- the owner's, or none\n owner)"),
               DatabaseError);
}

TEST_F(DatabaseTest, TheSameQueryCanRunTwiceAtOnce) {
  for (int i = 0; i < 3; ++i) data.Run("INSERT INTO players (golds) VALUES (?)", i);
  int pairs = 0;
  const auto all = [&] { return data.Read("SELECT golds FROM players WHERE golds >= ?", 0); };
  for (auto outer = all(); outer.Next();) {
    // The inner read starts from the beginning for each outer row without moving the outer one: 3
    // * 3 = 9.
    for (auto inner = all(); inner.Next();) ++pairs;
  }
  EXPECT_EQ(pairs, 9);
  EXPECT_EQ(data.Run("UPDATE players SET golds = golds + 1 WHERE golds > ?", 0), 2);
}

class DatabaseCopyTest : public testing::Test {
 protected:
  // The shared clock points to a member, so it must be reset before that member is destroyed. The
  // body of the destructor runs early enough.
  DatabaseCopyTest() { Clock::SetShared(&clock); }
  ~DatabaseCopyTest() override { Clock::SetShared(nullptr); }
  // Returns the amount in the first row, or -1 if the table is empty.
  static int Golds(Database& data) {
    auto rows = data.Read("SELECT golds FROM account");
    return rows.Next() ? rows.Int(0) : -1;
  }

  static int RootOf(const std::string& name, Database& data) {  // the number of its first page in the file
    auto rows = data.Read("SELECT rootpage FROM sqlite_master WHERE name = ?", name);
    return rows.Next() ? rows.Int(0) : -1;
  }

  SetClock clock{DateTime(2024, 5, 1)};
  const TestFolder folder;
  const Files::Path file = folder / "data.db";
};

// The state at closing is 900, so the copy must have it, although 700 was copied first and the
// clock stood still.
TEST_F(DatabaseCopyTest, ReplacesADamagedEmptyOrMissingFile) {
  {
    Database data(file);
    data.Script("CREATE TABLE account (golds)");
    data.Run("INSERT INTO account VALUES (?)", 700);
    data.KeepCopy();
    data.Run("UPDATE account SET golds = ?", 900);  // closing the database copies it once more
  }
  for (const auto& left : std::vector<std::optional<std::string>>{std::string(5000, 'x'), "", {}}) {
    SCOPED_TRACE(left ? left->substr(0, 1) : "gone");
    left ? Files::Write(file, *left) : Files::Delete(file);
    testing::internal::CaptureStderr();
    Database data(file);
    EXPECT_NE(testing::internal::GetCapturedStderr().find("as it was last copied"), std::string::npos);
    EXPECT_EQ(Golds(data), 900);
  }
}

// While the program runs, its owner deletes files or restores an old version of them. Then the program ends.
TEST_F(DatabaseCopyTest, SurvivesFilesDeletedOrReplacedByTheOwner) {
  constexpr auto kOver = std::filesystem::copy_options::overwrite_existing;
  const Files::Path older = folder / "older.db";
  // `told` is a part of the expected message, `golds` is the amount after opening the file again,
  // and `keptAside` is the amount in the file set aside, if there must be one.
  struct Slip {
    std::string told;
    std::function<void()> make;
    int golds;
    std::optional<int> keptAside = {};
  };
  // Before each slip, the file and its copy have 700, and older.db has 500. A moved or deleted
  // file is written again with the latest 900. Renaming older.db over it leaves the opened file
  // intact, so 900 can be set aside while the owner's 500 stays. Copying overwrites the opened
  // file itself, so what is set aside is the 700 from the last copy. Garbage isn't accepted as the
  // owner's choice, and 700 comes back.
  for (const Slip& slip :
       {Slip{"is gone", [&] { Files::Rename(file, folder / "moved.db"); }, 900},
        Slip{"is gone", [&] { std::filesystem::remove_all(folder.path); }, 900},
        Slip{"Another file", [&] { Files::Rename(older, file); }, 500, 900},
        Slip{"Another file", [&] { std::filesystem::copy_file(older, file, kOver); }, 500, 700},
        Slip{"Another file", [&] { std::ofstream(file) << std::string(5000, 'x'); }, 700, 700}}) {
    SCOPED_TRACE(slip.told);
    std::filesystem::remove_all(folder.path);
    for (const int golds : {500, 700}) {
      Database data(golds == 500 ? older : file);
      data.Script("CREATE TABLE account (golds)");
      data.Run("INSERT INTO account VALUES (?)", golds);
    }
    testing::internal::CaptureStderr();
    {
      Database data(file);
      data.KeepCopy();
      data.Checkpoint();
      slip.make();
      // Depending on the slip, the change may be refused. The message then goes to the captured
      // output, too.
      try {
        data.Run("UPDATE account SET golds = 900");
        data.Checkpoint();
      } catch (const DatabaseError& problem) {
        Log::Warning(problem.what());
      }
      EXPECT_EQ(data.IsLost(), slip.keptAside.has_value());
    }
    const std::string told = testing::internal::GetCapturedStderr();
    EXPECT_NE(told.find(slip.told), told.npos) << told;
    Database data(file);
    EXPECT_EQ(Golds(data), slip.golds);
    const Files::Path aside = file.string() + ".replaced-1";
    ASSERT_EQ(Files::Exists(aside), slip.keptAside.has_value());
    if (!slip.keptAside) continue;
    Database replaced(aside);
    EXPECT_EQ(Golds(replaced), slip.keptAside);
  }
}

// The disk has lost a page's last change: the page has its previous contents.
TEST_F(DatabaseCopyTest, ADamagedPageIsNoticedAndNeverCopied) {
  for (const char* spoilt : {"account", "by_golds"}) {
    SCOPED_TRACE(spoilt);
    std::filesystem::remove_all(folder.path);
    {
      Database data(file);
      data.Script(
          "CREATE TABLE account (golds); CREATE INDEX by_golds ON account (golds); CREATE TABLE other (x)");
      // Pages are numbered from 1 and taken to have 4096 bytes, so page 3 starts at byte 8192.
      const auto place = static_cast<std::size_t>(RootOf(spoilt, data) - 1) * 4096;
      data.Checkpoint();
      // This is the page before the insert, when it had no entry yet.
      const std::string page = Files::Read(file)->substr(place, 4096);
      data.Run("INSERT INTO account VALUES (700)");
      data.Checkpoint();
      data.KeepCopy();
      EXPECT_FALSE(data.IsLost());
      // The page put back is well formed, but table and index now disagree: one has the row with
      // 700, and the other has none.
      std::fstream(file, std::ios::in | std::ios::out).seekp(static_cast<std::streamoff>(place)) << page;

      // The next copy isn't due before a minute has passed, and the insert gives it something new.
      // The damage must be noticed first, or it would spoil the good copy.
      clock.Advance(60);
      data.Run("INSERT INTO other VALUES (1)");
      data.Checkpoint();
      data.KeepCopy();
      EXPECT_TRUE(data.IsLost());
    }
    Database data(file);
    EXPECT_EQ(Golds(data), 700);
    EXPECT_TRUE(Files::Exists(file.string() + ".damaged-1"));
  }
}

// An older version didn't notice the damage, and was killed some time after making the copy.
TEST_F(DatabaseCopyTest, AnIndexDamagedInFileAndCopyIsRebuilt) {
  const Files::Path copy = file.string() + ".copy";
  std::string page;
  std::streamoff place = 0;
  {
    Database data(file);
    data.Script("CREATE TABLE account (golds); CREATE INDEX by_golds ON account (golds)");
    // Moves the pages from the log into the file, where they are read below.
    data.Checkpoint();
    place = (RootOf("by_golds", data) - 1) * 4096;
    page = Files::Read(file)->substr(static_cast<std::size_t>(place), 4096);
    data.Run("INSERT INTO account VALUES (700)");
    data.KeepCopy();
  }
  // The copy stays at 700 while the file goes to 900, so the amount tells which of them was
  // opened.
  Database(file).Run("UPDATE account SET golds = 900");
  for (const Files::Path& spoilt : {file, copy})
    std::fstream(spoilt, std::ios::in | std::ios::out).seekp(place) << page;
  {
    Database data(file);
    EXPECT_EQ(Golds(data), 900);
  }
  // Leaves just the copy, whose index has the same damage. An index can be rebuilt from its table
  // without losing data, so nothing is set aside.
  Files::Delete(file);
  Database data(file);
  EXPECT_EQ(Golds(data), 700);
  EXPECT_FALSE(Files::Exists(file.string() + ".damaged-1"));
}

// The damaged file is kept, because its owner may be able to save a part of the data.
TEST_F(DatabaseCopyTest, AFileThatCantBeRepairedIsKept) {
  std::streamoff place = 0;
  {
    Database data(file);
    data.Script(
        "CREATE TABLE account (golds); CREATE INDEX by_golds ON account (golds); CREATE TABLE other (x)");
    for (int golds = 0; golds < 1000; ++golds) data.Run("INSERT INTO account VALUES (?)", golds);
    place = (RootOf("other", data) - 1) * 4096;
  }
  // This page belongs to a table, so it can't be rebuilt from other data as an index can.
  std::fstream(file, std::ios::in | std::ios::out).seekp(place) << std::string(4096, 'x');
  // Must be read before the file is opened again, since opening may replace it.
  const auto damaged = Files::Read(file);
  Database data(file);
  EXPECT_TRUE(Files::Read(file.string() + ".damaged-1") == damaged);
}

// Nothing has changed since the last copy.
TEST_F(DatabaseCopyTest, SurvivesReplacedFilesWithoutRecentChanges) {
  const Files::Path older = folder / "older.db", oldest = folder / "oldest.db";
  // Runs `slip` while the database is open and has nothing new to save. Closing must then cope
  // with the replaced or missing file.
  const auto open = [this](const std::function<void()>& slip) {
    Database data(file);
    data.KeepCopy();
    slip();
  };
  for (const int golds : {500, 700}) {
    Database data(golds == 500 ? older : file);
    data.Script("CREATE TABLE account (golds)");
    data.Run("INSERT INTO account VALUES (?)", golds);
  }
  std::filesystem::copy_file(older, oldest);
  for (const Files::Path& tried : {older, oldest}) open([&] { Files::Rename(tried, file); });
  // The first round has set 700 aside, and the second must not overwrite it with 500.
  Database replaced(file.string() + ".replaced-1");
  EXPECT_EQ(Golds(replaced), 700);

  // Takes the file and its copy away together, so closing must write the data again.
  open([&] { std::filesystem::remove_all(folder.path); });
  Database data(file);
  EXPECT_EQ(Golds(data), 500);
}

TEST_F(DatabaseCopyTest, AKilledProgramDoesntChangeAFileRestoredLater) {
  const auto copy = [](const Files::Path& from, const Files::Path& to) {
    std::filesystem::copy_file(from, to);
  };
  Database data(file);
  data.Script("CREATE TABLE account (golds)");
  data.Run("INSERT INTO account VALUES (500)");
  data.Checkpoint();
  copy(file, folder / "older.db");
  data.Run("UPDATE account SET golds = 900");
  data.Checkpoint();
  // Puts the log beside the older file, as if a killed program had left it there. Opening that
  // file must not apply the change to 900.
  copy(file.string() + "-wal", folder / "older.db-wal");
  Database next(folder / "older.db");
  EXPECT_EQ(Golds(next), 500);
}

// For example, the owner of a server looks something up in a database shell.
TEST_F(DatabaseCopyTest, AnotherProgramMayReadAndWriteTheFile) {
  Database data(file);
  data.Script("CREATE TABLE account (golds)");
  data.Run("INSERT INTO account VALUES (500)");
  data.Checkpoint();
  Database other(file);
  {
    // The unfinished read still needs the state with 500, so Checkpoint can't complete its work
    // and must give up soon.
    auto reader = other.Read("SELECT golds FROM account");
    ASSERT_TRUE(reader.Next());
    data.Run("UPDATE account SET golds = 700");
    const auto begun = std::chrono::steady_clock::now();
    data.Checkpoint();
    EXPECT_LT(std::chrono::steady_clock::now() - begun,
              std::chrono::seconds(2));  // Checkpoint keeps others from writing, so it mustn't wait long
  }
  // Now the other connection moves the log into the file. This must not be taken for a damaged or
  // replaced file.
  other.Script("PRAGMA wal_checkpoint(PASSIVE)");  // large changes cause this, too
  data.Checkpoint();
  EXPECT_FALSE(data.IsLost());
}

// Changes are still accepted, but the file can't grow.
TEST_F(DatabaseCopyTest, AFullDiskLosesNothing) {
  {
    Database data(file);
    data.Script("CREATE TABLE account (golds)");
    data.Run("INSERT INTO account VALUES (500), (zeroblob(1000000))");
    data.Checkpoint();
    data.Run("UPDATE account SET golds = 700 WHERE golds = 500");
    data.Run("INSERT INTO account VALUES (zeroblob(1000000))");

    // Exceeding the limit would otherwise end the program. With the signal ignored, the write
    // fails with an error instead.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit limit{};
    getrlimit(RLIMIT_FSIZE, &limit);
    // The file has about 1 MB, and the second blob would bring it to about 2 MB, so a limit of 1.5
    // MB stops the checkpoint.
    const rlim_t usual = std::exchange(limit.rlim_cur, 1500000);
    setrlimit(RLIMIT_FSIZE, &limit);
    EXPECT_THROW(data.Checkpoint(), DatabaseError);
    limit.rlim_cur = usual;
    setrlimit(RLIMIT_FSIZE, &limit);

    // The changes are still in the log, so a second attempt can finish them.
    data.Checkpoint();
    EXPECT_FALSE(data.IsLost());
  }
  Database data(file);
  EXPECT_EQ(Golds(data), 700);
}

TEST_F(DatabaseCopyTest, IsMadeOncePerMinuteOrLessOftenForLargeFiles) {
  Database data(file);
  data.Script("CREATE TABLE account (golds)");
  data.Run("INSERT INTO account VALUES (?)", 1);
  // Gives KeepCopy the chance to make a copy, then reads the amount from a duplicate, so that the
  // copy itself isn't opened.
  const auto goldsInCopy = [&] {
    data.KeepCopy();
    std::filesystem::copy_file(file.string() + ".copy", folder / "seen.db",
                               std::filesystem::copy_options::overwrite_existing);
    Database seen(folder / "seen.db");
    return Golds(seen);
  };
  EXPECT_EQ(goldsInCopy(), 1);
  data.Run("UPDATE account SET golds = ?", 2);
  // No time has passed since the last copy, so it still has the first amount.
  EXPECT_EQ(goldsInCopy(), 1);
  clock.Advance(60);
  EXPECT_EQ(goldsInCopy(), 2);

  data.Run("UPDATE account SET golds = ?", 3);
  data.Run("INSERT INTO account VALUES (zeroblob(50000000))");
  data.Checkpoint();
  clock.Advance(60);
  // With about 50 MB, a minute is no longer enough. After 60 + 150 = 210 seconds, the next copy
  // must have been made.
  EXPECT_EQ(goldsInCopy(), 2);
  clock.Advance(150);
  EXPECT_EQ(goldsInCopy(), 3);
}

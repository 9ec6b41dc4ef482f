/*
 * Checks the database wrapper in memory: bound values, transactions and nested reads. Each test
 * gets a new database with one table, changes it through Run and reads it back as rows. Next must
 * be called before the first row can be read.
 */
#include "engine/storage/database.h"

#include <gtest/gtest.h>

struct DatabaseTest : testing::Test {
  Database data = Database::InMemory();
  DatabaseTest() {
    // The last two columns have no type, so SQLite stores numbers, texts and flags there without
    // converting them.
    data.Script("CREATE TABLE players (id INTEGER PRIMARY KEY, name TEXT UNIQUE, golds, note)");
  }
  int Count() {
    auto rows = data.Read("SELECT count(*) FROM players");
    rows.Next();
    return rows.Int(0);
  }
};

TEST_F(DatabaseTest, ValuesAreNeverSql) {
  const std::string hostile = "x'); DROP TABLE players; --";
  // The length is given, because the text would otherwise end at the zero.
  const std::string zero("a\0b", 3);
  data.Run("INSERT INTO players (name, golds, note) VALUES (?, ?, ?)", hostile, 1.5, std::optional<int>());
  EXPECT_EQ(data.LastId(), 1);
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

TEST_F(DatabaseTest, ATransactionHoldsWholeOrNotAtAll) {
  {
    // Ends without Commit, so the row must disappear.
    Database::Transaction change(data);
    data.Run("INSERT INTO players (name) VALUES (?)", "first");
  }
  EXPECT_EQ(Count(), 0);
  try {
    Database::Transaction change(data);
    data.Run("INSERT INTO players (name) VALUES (?)", "first");
    // Breaks the UNIQUE rule and throws before Commit, so the first row is undone, too.
    data.Run("INSERT INTO players (name) VALUES (?)", "first");
    change.Commit();
    ADD_FAILURE() << "the name was taken";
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

TEST_F(DatabaseTest, TheSameQueryCanRunInsideItself) {
  // The names stay NULL, which UNIQUE allows several times.
  for (int i = 0; i < 3; ++i) data.Run("INSERT INTO players (golds) VALUES (?)", i);
  int pairs = 0;
  const auto all = [&] { return data.Read("SELECT golds FROM players WHERE golds >= ?", 0); };
  for (auto outer = all(); outer.Next();) {
    // Each read needs its own position in the rows, which gives 3 * 3 = 9 pairs.
    for (auto inner = all(); inner.Next();) ++pairs;
  }
  EXPECT_EQ(pairs, 9);
  EXPECT_EQ(data.Run("UPDATE players SET golds = golds + 1 WHERE golds > ?", 0), 2);
}

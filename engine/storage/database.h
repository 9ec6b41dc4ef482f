// One SQLite file. SQL is always written out in the source and takes its values by "?", so nothing from
// outside can become a part of it.
//
//   Database::Transaction change(data);
//   data.Run("UPDATE accounts SET golds = golds + ? WHERE id = ?", amount, id);
//   auto rows = data.Read("SELECT name, golds FROM accounts WHERE golds > ?", 100);
//   while (rows.Next()) use(rows.Text(0), rows.Int(1));
//   change.Commit();                                     // without it all is rolled back
//
// One thread at a time, except where it is said otherwise.
#pragma once

#include <atomic>
#include <filesystem>

struct sqlite3;
struct sqlite3_stmt;

// A broken rule of the schema. Its text holds no values.
struct DatabaseError : std::runtime_error {
  using std::runtime_error::runtime_error;
};
// A full disk, a damaged file, one that another program holds: later the same may go, or after the next
// start.
struct DatabaseBlocked : DatabaseError {
  using DatabaseError::DatabaseError;
};

// SQL that stands in the source: the compiler refuses any other text.
class Sql {
 public:
  consteval Sql(const char* text) : text_(text) {}
  const char* Text() const { return text_; }

 private:
  const char* text_;
};

class Database {
 public:
  class Rows;
  class Transaction;
  // One value to bind: a number, a flag, a text or none.
  using Value = std::variant<std::nullptr_t, std::int64_t, double, std::string_view>;

  // A damaged file is set aside under another name, with a warning. Its copy takes its place, and so it does
  // when the file is empty or gone; without a copy the database starts empty. Where no copy is sound and only
  // indexes are damaged, these are made anew.
  explicit Database(const std::filesystem::path& file);
  static Database InMemory() { return Database(Bare{":memory:"}); }
  Database(const Database&) = delete;
  Database& operator=(const Database&) = delete;
  ~Database();

  void Script(Sql sql);  // several statements without values
  // Makes the tables that the file lacks, and gives those from before the columns that have been added since.
  // These stand last, and each has a default or may be NULL. What SQLite can't add, such as UNIQUE, it
  // refuses.
  void Tables(Sql schema);

  template <class... Values>
  int Run(Sql sql, const Values&... values) {  // gives the number of rows changed
    const std::array<Value, sizeof...(Values)> bound{ToValue(values)...};
    return RunBound(sql, bound);
  }
  template <class... Values>
  Rows Read(Sql sql, const Values&... values);
  int Changes() const { return changes_; }  // counts all rows changed by Run

  // Keeps a sound copy beside the file. It copies at most once a minute, a gigabyte at most once an hour, and
  // then again when the database is closed. A second thread may call it: the one that works with the database
  // doesn't wait for it.
  void KeepCopy();

  // Returns when all that was committed before the call would outlast a power cut; throws when the disk
  // refuses it. Any thread may call it, and calls that come together share one flush.
  void Flush();

  // Brings the changes from the log into the file, which else some commit has to wait for. For a second
  // thread, now and then; LeaveSettling() first. Throws when the file is gone: the program may go on.
  void Settle();
  void LeaveSettling() { Script("PRAGMA wal_autocheckpoint = 0"); }

  // The file is damaged, or somebody has put another one in its place: the next start won't know what is
  // changed from now on. So the program should end. The destructor tells its owner why. Any thread may ask.
  bool IsLost() const;

 private:
  struct Beside;
  struct Bare {
    std::string file;
  };
  explicit Database(const Bare& bare);
  static constexpr int kWaitForOthersMs = 2000;
  static bool IsDamage(int result);  // a full disk, a locked or a read-only file are none
  void Connect(const std::string& file);
  bool IsSound();
  bool HasSoundCopy() const;
  bool MendIndexes();
  void CopyNow();
  bool CopyTo(const std::string& fresh);
  void Leave();
  void Disconnect();
  std::vector<std::string> ColumnsOf(const std::string& table);
  [[noreturn]] void Fail(std::string_view doing) const;
  sqlite3_stmt* Prepare(Sql sql, std::span<const Value> values);
  void PutBack(Sql sql, sqlite3_stmt* statement);
  int RunBound(Sql sql, std::span<const Value> values);

  template <class T>
  // Inlined, an empty optional would look unset to g++.
  [[gnu::noinline]] static Value ToValue(const T& value) {
    if constexpr (std::same_as<T, std::nullptr_t>) {
      return nullptr;
    } else if constexpr (std::is_enum_v<T> || std::integral<T>) {
      return static_cast<std::int64_t>(value);
    } else if constexpr (std::floating_point<T>) {
      return static_cast<double>(value);
    } else if constexpr (std::convertible_to<T, std::string_view>) {
      return std::string_view(value);
    } else {
      return value ? ToValue(*value) : Value(nullptr);  // std::optional
    }
  }

  std::filesystem::path file_;  // none: in memory
  std::optional<double> copiedAt_;
  std::atomic<int> changes_ = 0;
  int changesCopied_ = -1;
  sqlite3* connection_ = nullptr;
  mutable std::atomic<bool> isLost_ = false;
  std::unique_ptr<Beside> beside_;                                    // none: in memory
  std::unordered_map<const char*, std::vector<sqlite3_stmt*>> idle_;  // prepared, by their source text
};

// The rows of one query, read one after another.
class Database::Rows {
 public:
  Rows(const Rows&) = delete;
  Rows& operator=(const Rows&) = delete;
  ~Rows();
  bool Next();  // to the first row, then to the next; false after the last
  std::int64_t Int64(int column) const;
  int Int(int column) const { return static_cast<int>(Int64(column)); }
  bool Flag(int column) const { return Int64(column) != 0; }
  double Number(int column) const;
  std::string Text(int column) const;
  bool IsNull(int column) const;
  Value Any(int column) const;  // a text lives until Next()

 private:
  friend class Database;
  Rows(Database& data, Sql sql, sqlite3_stmt* statement) : data_(data), sql_(sql), statement_(statement) {}
  Database& data_;
  Sql sql_;
  sqlite3_stmt* statement_;
};

class Database::Transaction {
 public:
  explicit Transaction(Database& data);
  Transaction(const Transaction&) = delete;
  Transaction& operator=(const Transaction&) = delete;
  ~Transaction();  // rolls back what isn't committed
  void Commit();

 private:
  Database& data_;
  bool open_ = true;
};

template <class... Values>
Database::Rows Database::Read(Sql sql, const Values&... values) {
  const std::array<Value, sizeof...(Values)> bound{ToValue(values)...};
  return Rows(*this, sql, Prepare(sql, bound));
}

// A SQLite database in a single file. SQL must be written in the source code, with "?" in place of values, so
// that outside input can't become part of it.
//
//   Database::Transaction change(data);
//   data.Run("UPDATE accounts SET golds = golds + ? WHERE id = ?", amount, id);
//   auto rows = data.Read("SELECT name, golds FROM accounts WHERE golds > ?", 100);
//   while (rows.Next()) use(rows.Text(0), rows.Int(1));
//   change.Commit();                                     // otherwise, everything is rolled back
//
// Only one thread may use it at a time, except for functions that say otherwise.
#pragma once

#include <atomic>
#include <filesystem>

struct sqlite3;
struct sqlite3_stmt;

// An error, such as a violation of the schema. The message contains no values.
struct DatabaseError : std::runtime_error {
  using std::runtime_error::runtime_error;
};
// A full disk, a damaged file, or one that another program has locked. The same operation may succeed later,
// or after the next start.
struct DatabaseBlocked : DatabaseError {
  using DatabaseError::DatabaseError;
};

// SQL from the source code: the compiler refuses any other text.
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
  // A value to bind: a number, flag, text or null.
  using Value = std::variant<std::nullptr_t, std::int64_t, double, std::string_view>;

  // If the file is damaged, it is renamed with a warning, and replaced by its copy. The copy is also used if
  // the file is empty or missing. Without a copy, the database starts empty. If there is no intact copy and
  // only indexes are damaged, they are built again.
  explicit Database(const std::filesystem::path& file);
  static Database InMemory() { return Database(Bare{":memory:"}); }
  Database(const Database&) = delete;
  Database& operator=(const Database&) = delete;
  ~Database();

  void Script(Sql sql);  // several statements without values
  // Creates missing tables, and adds new columns to existing ones. New columns must be at the end of their
  // table, and have a default or allow NULL. SQLite refuses some definitions for new columns, such as UNIQUE.
  void Tables(Sql schema);

  template <class... Values>
  int Run(Sql sql, const Values&... values) {  // returns the number of changed rows
    const std::array<Value, sizeof...(Values)> bound{ToValue(values)...};
    return RunBound(sql, bound);
  }
  template <class... Values>
  Rows Read(Sql sql, const Values&... values);
  int Changes() const { return changes_; }  // how many rows Run has changed so far

  // Keeps an intact copy next to the file. It copies at most once per minute (a gigabyte: once per hour), and
  // again when the database is closed. A second thread can call this without blocking the one that uses the
  // database.
  void KeepCopy();

  // Returns when everything committed before the call would survive a power cut. Throws if the disk fails.
  // Any thread can call this; simultaneous calls share one flush.
  void Flush();

  // Copies changes from the log to the file. Otherwise, a commit has to wait for that from time to time. Call
  // it regularly on a second thread, after TurnOffAutoCheckpoints(). Throws if the file is missing, but the
  // program can continue.
  void Checkpoint();
  void TurnOffAutoCheckpoints() { Script("PRAGMA wal_autocheckpoint = 0"); }

  // The file is damaged or has been replaced by another one, so the next start won't find any changes made
  // from now on. The program should therefore end. The destructor logs the reason. Any thread can call this.
  bool IsLost() const;

 private:
  struct SecondConnection;
  struct Bare {
    std::string file;
  };
  explicit Database(const Bare& bare);
  static constexpr int kWaitForOthersMs = 2000;
  static bool IsDamage(int result);  // false for a full disk, and for locked or read-only files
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
  // If this were inlined, g++ would warn that an empty optional isn't initialized.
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

  std::filesystem::path file_;  // empty: in memory
  std::optional<double> copiedAt_;
  std::atomic<int> changes_ = 0;
  int changesCopied_ = -1;
  sqlite3* connection_ = nullptr;
  mutable std::atomic<bool> isLost_ = false;
  std::unique_ptr<SecondConnection> second_;                          // null: in memory
  std::unordered_map<const char*, std::vector<sqlite3_stmt*>> idle_;  // prepared statements by their SQL
};

// The rows that a query returns, one after another.
class Database::Rows {
 public:
  Rows(const Rows&) = delete;
  Rows& operator=(const Rows&) = delete;
  ~Rows();
  bool Next();  // moves to the first row, then to the next; false after the last
  std::int64_t Int64(int column) const;
  int Int(int column) const { return static_cast<int>(Int64(column)); }
  bool Flag(int column) const { return Int64(column) != 0; }
  double Number(int column) const;
  std::string Text(int column) const;
  bool IsNull(int column) const;
  Value Any(int column) const;  // a text is only valid until Next()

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
  ~Transaction();  // rolls back unless Commit() was called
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

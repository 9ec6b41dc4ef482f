#include "engine/storage/database.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

#include <condition_variable>
#include <mutex>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/storage/files.h"

namespace {

constexpr int kWaitForOthersMs = 2000;
constexpr double kCopiedInAnHour = 1e9;  // bytes
constexpr double kShortestPause = 60;    // seconds, of a small file, or when there is nothing but the copy

Files::Path CopyOf(const Files::Path& file) {
  return file.string() + ".copy";
}

// A full disk, a locked or a read-only file are none.
bool IsDamage(int result) {
  return (result & 0xff) == SQLITE_CORRUPT || (result & 0xff) == SQLITE_NOTADB;
}

// In bytes; 0 when it is gone.
std::uintmax_t SizeOf(const Files::Path& file) {
  std::error_code error;
  const auto size = std::filesystem::file_size(file, error);
  return error ? 0 : size;
}

// Which file has this name now, by device and number. Both are 0 when there is none.
using FileId = std::pair<std::uint64_t, std::uint64_t>;
FileId FileNamed(const Files::Path& name) {
  struct stat found {};
  return stat(name.c_str(), &found) == 0 ? FileId(found.st_dev, found.st_ino) : FileId();
}

// What was still in the log belongs to the damaged file and must not reach the new one.
void SetAsideWithLog(const Files::Path& file) {
  const std::string aside = Files::SetAside(file).string();
  if (Files::Exists(file.string() + "-wal")) Files::Rename(file.string() + "-wal", aside + "-wal");
  Files::Delete(file.string() + "-shm");
}

// False when there is none.
bool TakeCopy(const Files::Path& file) {
  if (!Files::Exists(CopyOf(file)) || !Files::Rename(CopyOf(file), file)) return false;
  for (const char* rest : {"-wal", "-shm"}) Files::Delete(file.string() + rest);
  Log::Warning(file.string() + " is back as it was last copied. What came later, if anything, is lost.");
  return true;
}

}

// What other threads work with. All of it is opened at once: later the names may lead to other files, or to
// none.
struct Database::Beside {
  explicit Beside(const Files::Path& data)
      : connection(Bare{data.string()}), dataId(FileNamed(data)), log(OpenLog(data)) {}
  ~Beside() {
    if (log >= 0) close(log);
  }
  int OpenLog(const Files::Path& data) {
    connection.Script("PRAGMA synchronous = NORMAL; SELECT count(*) FROM sqlite_master");  // which makes it
    return open((data.string() + "-wal").c_str(), O_RDWR | O_CLOEXEC);
  }

  Database connection;
  const FileId dataId;
  const int log;                // the write-ahead log, which holds what was committed last
  std::optional<Mark> settled;  // of the last settled state

  std::mutex mutex;  // for all below
  std::condition_variable flushed;
  std::uint64_t begun = 0, done = 0;  // flushes
  bool refused = false;               // what the disk has once lost may be gone for good
};

Database::Database(const Bare& bare) {
  Connect(bare.file);
}

Database::Database(const std::filesystem::path& file) : file_(file) {
  Files::MakeFolder(file.parent_path());
  bool isCopy = SizeOf(file) == 0 && TakeCopy(file);
  Connect(file.string());
  while (!IsSound()) {
    Disconnect();
    SetAsideWithLog(file);
    isCopy = TakeCopy(file);
    Connect(file.string());
  }
  Script("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA foreign_keys = ON;");
  beside_ = std::make_unique<Beside>(file);
  if (isCopy) KeepCopy();
}

Database::~Database() {
  if (beside_) Leave();
  beside_.reset();
  Disconnect();
}

// What was overwritten nobody can read any more: the last copy is all that is left of it, and the log would
// change what is there now.
void Database::Leave() {
  const Fate fate = FateOfFile();
  if (fate == Fate::Overwritten) {
    for (sqlite3* one : {connection_, beside_->connection.connection_})
      sqlite3_db_config(one, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
    for (const char* rest : {"-wal", "-shm"}) Files::Delete(file_.string() + rest);
  } else {
    if (copiedAt_) CopyNow();
    // SQLite doesn't do it when another file has taken this one's place.
    sqlite3_wal_checkpoint_v2(connection_, nullptr, SQLITE_CHECKPOINT_TRUNCATE, nullptr, nullptr);
  }
  if (fate == Fate::Overwritten || fate == Fate::Replaced) {
    LeaveToOther();
  } else if (IsLost()) {
    Log::Error(file_.string() + " is damaged. Start the program again: it goes on from the last sound copy.");
  }
}

// The copy stays where it is, too: perhaps the other file can't be used.
void Database::LeaveToOther() {
  constexpr auto kOver = std::filesystem::copy_options::overwrite_existing;
  const Files::Path kept = file_.string() + ".replaced";
  std::error_code error;
  std::filesystem::copy_file(CopyOf(file_), kept, kOver, error);
  Log::Error("Another file has taken the place of " + file_.string() +
             ". Start the program again: it uses that one. What was here before is kept as " + kept.string());
}

void Database::KeepCopy() {
  const double now = Clock::Shared().RealSeconds();
  const double hours = static_cast<double>(SizeOf(file_)) / kCopiedInAnHour;
  const double pause = std::max(kShortestPause, 3600 * hours);
  if (!beside_ || IsLost() || (copiedAt_ && now - *copiedAt_ < pause)) return;
  copiedAt_ = now;
  CopyNow();
}

// A flush that has begun before the call may lack the caller's change: he waits for the next one.
void Database::Flush() {
  if (!beside_) return;
  Beside& log = *beside_;
  std::unique_lock lock(log.mutex);
  const std::uint64_t needed = log.begun + 1;
  while (log.done < needed && !log.refused) {
    if (log.begun > log.done) {
      log.flushed.wait(lock);
      continue;
    }
    const std::uint64_t mine = ++log.begun;
    lock.unlock();
    const bool isKept = log.log >= 0 && fdatasync(log.log) == 0;
    lock.lock();
    log.refused |= !isKept;
    log.done = mine;
    log.flushed.notify_all();
  }
  if (log.refused) throw DatabaseError("The disk doesn't keep " + file_.string());
}

// The second step finds little left to do, so nobody waits for it. It empties the log: what a killed program
// leaves there would change an older state that somebody then puts in the file's place.
void Database::Settle() {
  const Fate fate = FateOfFile();
  if (fate == Fate::Replaced || fate == Fate::Overwritten) isLost_ = true;
  if (IsLost()) return;
  Database& own = beside_->connection;
  struct stat log {};
  if (!beside_->settled || fstat(beside_->log, &log) != 0 || log.st_size > 0) {
    own.MakeMark();
    own.Script("PRAGMA wal_checkpoint(PASSIVE); PRAGMA wal_checkpoint(TRUNCATE)");
  }
  beside_->settled = own.MarkInFile();
  if (fate == Fate::Gone)
    throw DatabaseError(file_.string() + " is gone. The next start makes it anew from its copy.");
}

bool Database::IsLost() const {
  return isLost_ || (beside_ && beside_->connection.isLost_);
}

Database::Fate Database::FateOfFile() const {
  const FileId named = FileNamed(file_);
  if (named == FileId()) return Fate::Gone;
  if (named != beside_->dataId) return Fate::Replaced;
  const bool isOurs = !beside_->settled || beside_->settled == beside_->connection.MarkInFile();
  return isOurs ? Fate::Kept : Fate::Overwritten;
}

// Each settled state gets a number of its own, which SQLite keeps for its users in the file's head. Whoever
// overwrites the file brings another one.
void Database::MakeMark() {
  Mark mark = 0;
  sqlite3_randomness(sizeof mark, &mark);
  const std::string pragma = "PRAGMA user_version = " + std::to_string(mark);
  if (sqlite3_exec(connection_, pragma.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK) Fail("marking");
}

// As it stands on the disk, its bytes in another order. To open the file once more would end SQLite's locks.
Database::Mark Database::MarkInFile() const {
  constexpr int kPlace = 60;
  Mark mark = 0;
  sqlite3_file* file = nullptr;
  sqlite3_file_control(connection_, "main", SQLITE_FCNTL_FILE_POINTER, &file);
  file->pMethods->xRead(file, &mark, sizeof mark, kPlace);
  return mark;
}

// The old copy stays until the new one is whole and sound. Once the file is gone, the copy may be gone, too.
void Database::CopyNow() {
  const int changes = changes_;
  const Fate fate = FateOfFile();
  if (fate == Fate::Overwritten || (fate != Fate::Gone && changes == changesCopied_)) return;
  const std::string fresh = CopyOf(file_).string() + ".new";
  std::error_code error;
  try {
    Files::MakeFolder(file_.parent_path());
    std::filesystem::remove(fresh, error);
    if (std::filesystem::space(file_.parent_path(), error).available < 2 * SizeOf(file_))
      throw DatabaseError("The disk has no room for a copy of " + file_.string());
    if (!CopyTo(fresh)) {
      isLost_ = true;
    } else if (Files::Rename(fresh, CopyOf(file_))) {
      changesCopied_ = changes;
    }
  } catch (const DatabaseError& problem) {
    Log::Warning(problem.what());
  }
  std::filesystem::remove(fresh, error);
}

// False when the file is damaged.
bool Database::CopyTo(const std::string& fresh) {
  Database copy(Bare{fresh});
  sqlite3_backup* backup =
      sqlite3_backup_init(copy.connection_, "main", beside_->connection.connection_, "main");
  const bool isWhole = backup && sqlite3_backup_step(backup, -1) == SQLITE_DONE;
  const int result = sqlite3_backup_finish(backup);
  if (IsDamage(result)) return false;
  if (result != SQLITE_OK || !isWhole) copy.Fail("copying");
  return copy.IsSound();
}

void Database::Connect(const std::string& file) {
  const int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX | SQLITE_OPEN_EXRESCODE;
  if (sqlite3_open_v2(file.c_str(), &connection_, flags, nullptr) != SQLITE_OK) {
    const int cause = sqlite3_system_errno(connection_);
    const std::string reason =
        cause ? std::generic_category().message(cause) : std::string(sqlite3_errmsg(connection_));
    Disconnect();
    throw DatabaseError("Can't open " + file + ": " + reason);
  }
  sqlite3_busy_timeout(connection_, kWaitForOthersMs);
  if (sqlite3_db_readonly(connection_, "main") == 1) {
    Disconnect();
    throw DatabaseError("Can't write " + file);
  }
}

// False only when the file itself is damaged: one that is locked or can't be read must stay where it is.
bool Database::IsSound() {
  sqlite3_stmt* check = nullptr;
  int result = sqlite3_prepare_v2(connection_, "PRAGMA integrity_check(1)", -1, &check, nullptr);
  if (result == SQLITE_OK) result = sqlite3_step(check);
  const bool says = result == SQLITE_ROW;
  const bool sound =
      says && std::strcmp(reinterpret_cast<const char*>(sqlite3_column_text(check, 0)), "ok") == 0;
  sqlite3_finalize(check);
  if (!says && !IsDamage(result)) Fail("checking");
  return sound;
}

void Database::Disconnect() {
  for (auto& [text, statements] : idle_) {
    for (sqlite3_stmt* statement : statements) sqlite3_finalize(statement);
  }
  idle_.clear();
  sqlite3_close_v2(connection_);
  connection_ = nullptr;
}

void Database::Fail(std::string_view doing) const {
  const std::string text = "Database error (" + std::string(doing) + "): " + sqlite3_errmsg(connection_);
  const int kind = sqlite3_errcode(connection_) & 0xff;
  if (IsDamage(kind)) isLost_ = true;
  constexpr std::array kMayEnd{SQLITE_BUSY,     SQLITE_FULL,    SQLITE_IOERR, SQLITE_CANTOPEN,
                               SQLITE_READONLY, SQLITE_CORRUPT, SQLITE_NOTADB};
  if (std::ranges::count(kMayEnd, kind) > 0) throw DatabaseBlocked(text);
  throw DatabaseError(text);
}

void Database::Script(Sql sql) {
  if (sqlite3_exec(connection_, sql.Text(), nullptr, nullptr, nullptr) != SQLITE_OK) Fail(sql.Text());
}

// The definitions in a table's SQL, as they were written. Those of the columns come first.
static std::vector<std::string> Definitions(std::string_view table) {
  std::vector<std::string> definitions(1);
  int depth = 0;
  bool isQuoted = false;
  for (const char c : table) {
    isQuoted ^= c == '\'';
    if (!isQuoted && c == ')') --depth;
    if (!isQuoted && c == ',' && depth == 1) {
      definitions.emplace_back();
    } else if (depth > 0) {
      definitions.back() += c;
    }
    if (!isQuoted && c == '(') ++depth;
  }
  return definitions;
}

std::vector<std::string> Database::ColumnsOf(const std::string& table) {
  std::vector<std::string> names;
  auto columns = Read("SELECT name FROM pragma_table_xinfo(?) ORDER BY cid", table);
  while (columns.Next()) names.push_back(columns.Text(0));
  return names;
}

// An empty database with the same schema tells which columns belong where. SQLite refuses to add what would
// not hold for the rows that are there, such as UNIQUE.
void Database::Tables(Sql schema) {
  Database wanted = InMemory();
  wanted.Script(schema);
  auto tables = wanted.Read("SELECT name, sql FROM sqlite_master WHERE type = 'table'");
  while (tables.Next()) {
    const std::string table = tables.Text(0);
    const auto there = ColumnsOf(table), columns = wanted.ColumnsOf(table);
    const std::size_t shared = std::min(there.size(), columns.size());
    if (!std::equal(there.begin(), there.begin() + static_cast<std::ptrdiff_t>(shared), columns.begin()))
      throw DatabaseError("Table " + table + " has other columns there: new ones stand last");
    const auto definitions = Definitions(tables.Text(1));
    for (std::size_t i = there.size(); i < columns.size() && !there.empty(); ++i) {
      const std::string add = "ALTER TABLE " + table + " ADD COLUMN " + definitions[i];
      if (sqlite3_exec(connection_, add.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK) Fail(add);
    }
  }
  Script(schema);
}

static int Bind(sqlite3_stmt* statement, int place, const Database::Value& value) {
  return std::visit(
      [&]<class T>(const T& bound) {
        if constexpr (std::same_as<T, std::int64_t>) {
          return sqlite3_bind_int64(statement, place, bound);
        } else if constexpr (std::same_as<T, double>) {
          return sqlite3_bind_double(statement, place, bound);
        } else if constexpr (std::same_as<T, std::string_view>) {
          return sqlite3_bind_text64(statement, place, bound.data() ? bound.data() : "", bound.size(),
                                     SQLITE_TRANSIENT, SQLITE_UTF8);
        } else {
          return sqlite3_bind_null(statement, place);
        }
      },
      value);
}

sqlite3_stmt* Database::Prepare(Sql sql, std::span<const Value> values) {
  auto& idle = idle_[sql.Text()];
  sqlite3_stmt* statement = nullptr;
  if (!idle.empty()) {
    statement = idle.back();
    idle.pop_back();
  } else if (sqlite3_prepare_v3(connection_, sql.Text(), -1, SQLITE_PREPARE_PERSISTENT, &statement,
                                nullptr) != SQLITE_OK) {
    Fail(sql.Text());
  }
  int place = 0;
  for (const Value& value : values) {
    if (Bind(statement, ++place, value) == SQLITE_OK) continue;
    PutBack(sql, statement);
    Fail(sql.Text());
  }
  return statement;
}

void Database::PutBack(Sql sql, sqlite3_stmt* statement) {
  sqlite3_reset(statement);
  sqlite3_clear_bindings(statement);
  idle_[sql.Text()].push_back(statement);
}

int Database::RunBound(Sql sql, std::span<const Value> values) {
  Rows rows(*this, sql, Prepare(sql, values));
  while (rows.Next()) {
  }
  changes_ = sqlite3_total_changes(connection_);
  return sqlite3_changes(connection_);
}

Database::Rows::~Rows() {
  data_.PutBack(sql_, statement_);
}

bool Database::Rows::Next() {
  const int result = sqlite3_step(statement_);
  if (result != SQLITE_ROW && result != SQLITE_DONE) data_.Fail(sql_.Text());
  return result == SQLITE_ROW;
}

std::int64_t Database::Rows::Int64(int column) const {
  return sqlite3_column_int64(statement_, column);
}
double Database::Rows::Number(int column) const {
  return sqlite3_column_double(statement_, column);
}
bool Database::Rows::IsNull(int column) const {
  return sqlite3_column_type(statement_, column) == SQLITE_NULL;
}

std::string Database::Rows::Text(int column) const {
  const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement_, column));
  return text ? std::string(text, static_cast<std::size_t>(sqlite3_column_bytes(statement_, column))) : "";
}

Database::Value Database::Rows::Any(int column) const {
  switch (sqlite3_column_type(statement_, column)) {
    case SQLITE_INTEGER:
      return Int64(column);
    case SQLITE_FLOAT:
      return Number(column);
    case SQLITE_NULL:
      return nullptr;
    default: {
      const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement_, column));
      return std::string_view(text, static_cast<std::size_t>(sqlite3_column_bytes(statement_, column)));
    }
  }
}

// Takes the right to write at once: two that both began by reading could not both go on.
Database::Transaction::Transaction(Database& data) : data_(data) {
  data_.Run("BEGIN IMMEDIATE");
}

Database::Transaction::~Transaction() {
  // A grave error has already rolled back.
  if (open_ && !sqlite3_get_autocommit(data_.connection_)) {
    sqlite3_exec(data_.connection_, "ROLLBACK", nullptr, nullptr, nullptr);
  }
}

void Database::Transaction::Commit() {
  data_.Run("COMMIT");
  open_ = false;
}

// Looks after the file of an open database, and the copy next to it.
#include <arpa/inet.h>
#include <fcntl.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

#include <condition_variable>
#include <mutex>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/storage/database.h"
#include "engine/storage/files.h"

namespace {

constexpr double kCopiedInAnHour = 1e9;  // bytes that KeepCopy() copies per hour, at most
constexpr double kShortestPause = 60;    // seconds; also applies if the file is small or missing

// What has happened to the file since it was opened.
enum class Fate { Kept, Gone, Replaced, Overwritten };

Files::Path CopyOf(const Files::Path& file) {
  return file.string() + ".copy";
}

// In bytes; 0 if it is missing.
std::uintmax_t SizeOf(const Files::Path& file) {
  std::error_code error;
  const auto size = std::filesystem::file_size(file, error);
  return error ? 0 : size;
}

// Identifies the file that has this name now, by device and inode. Both are 0 if there is none.
using FileId = std::pair<std::uint64_t, std::uint64_t>;
FileId FileNamed(const Files::Path& name) {
  struct stat found{};
  return stat(name.c_str(), &found) == 0 ? FileId(found.st_dev, found.st_ino) : FileId();
}

// The rest of the log belongs to the damaged file, and mustn't be applied to the new one.
void SetAsideWithLog(const Files::Path& file) {
  const std::string aside = Files::SetAside(file).string();
  if (Files::Exists(file.string() + "-wal")) Files::Rename(file.string() + "-wal", aside + "-wal");
  Files::Delete(file.string() + "-shm");
}

void DeleteLog(const Files::Path& file) {
  for (const char* rest : {"-wal", "-shm"}) Files::Delete(file.string() + rest);
}

// Replaces the file with its copy. Returns false if there is no copy.
bool TakeCopy(const Files::Path& file) {
  if (!Files::Exists(CopyOf(file)) || !Files::Rename(CopyOf(file), file)) return false;
  DeleteLog(file);
  Log::Warning(file.string() + " was restored as it was last copied. Later changes, if any, are lost.");
  return true;
}

// Called when another file has replaced ours. Keeps a second copy of our data under a new name. The first
// copy also stays, in case the other file can't be used.
void LeaveToOther(const Files::Path& file) {
  const std::string kept = Files::FreeName(file, ".replaced-").string();
  std::error_code error;
  std::filesystem::copy_file(CopyOf(file), kept, error);
  Log::Error("Another file has replaced " + file.string() + ". Restart the program to use that one." +
             (error ? "" : " The previous data is kept as " + kept));
}

}

// For use by other threads. All files are opened at the start, because their names may later refer to other
// files, or to none.
struct Database::SecondConnection {
  explicit SecondConnection(const Files::Path& data)
      : connection(Bare{data.string()}), dataId(FileNamed(data)), log(OpenLog(data)) {}
  ~SecondConnection() {
    if (log >= 0) close(log);
  }
  int OpenLog(const Files::Path& data) {
    // The query creates the log.
    connection.Script("PRAGMA synchronous = NORMAL; SELECT count(*) FROM sqlite_master");
    return open((data.string() + "-wal").c_str(), O_RDWR | O_CLOEXEC);
  }
  Fate FateOf(const Files::Path& data) const;
  void EmptyLog();
  std::int32_t MarkInFile() const;

  Database connection;
  const FileId dataId;
  const int log;  // the write-ahead log, which contains the latest commits
  std::optional<std::int32_t> mark;

  std::mutex mutex;  // protects everything below
  std::condition_variable flushed;
  std::uint64_t begun = 0, done = 0;  // how many flushes have started and finished
  bool refused = false;               // the disk has failed once, so data may be lost for good
};

Fate Database::SecondConnection::FateOf(const Files::Path& data) const {
  const FileId named = FileNamed(data);
  if (named == FileId()) return Fate::Gone;
  if (named != dataId) return Fate::Replaced;
  return !mark || mark == MarkInFile() ? Fate::Kept : Fate::Overwritten;
}

// Moves all changes from the log to the file, and empties the log. If the program is killed and someone then
// restores an older file, a log with changes would damage that one. The first checkpoint does the work while
// others write. The second would block them for as long as anyone reads, so it doesn't wait.
//
// To detect whether the file is overwritten, each such state is marked by a random number in the file's
// header, in a field that SQLite leaves to its users. As long as the log isn't empty, another program could
// apply it to the new file, including the number; so the next call chooses another one. If the disk is full,
// the number can't be written, but emptying the log makes room for it.
void Database::SecondConnection::EmptyLog() {
  struct stat found{};
  if (mark && fstat(log, &found) == 0 && found.st_size == 0) return;
  mark.reset();  // until all has succeeded
  sqlite3* own = connection.connection_;
  std::int32_t next = 0;
  sqlite3_randomness(sizeof next, &next);
  const std::string pragma = "PRAGMA user_version = " + std::to_string(next);
  sqlite3_exec(own, pragma.c_str(), nullptr, nullptr, nullptr);
  connection.Script("PRAGMA wal_checkpoint(PASSIVE)");
  sqlite3_busy_timeout(own, 0);
  sqlite3_wal_checkpoint_v2(own, nullptr, SQLITE_CHECKPOINT_TRUNCATE, nullptr, nullptr);
  sqlite3_busy_timeout(own, kWaitForOthersMs);
  if (MarkInFile() == next) mark = next;
}

// Reads directly from the file, because SQLite caches its header. Opening the file a second time would
// release SQLite's locks.
std::int32_t Database::SecondConnection::MarkInFile() const {
  constexpr int kOffset = 60;
  std::uint32_t written = 0;
  sqlite3_file* file = nullptr;
  sqlite3_file_control(connection.connection_, "main", SQLITE_FCNTL_FILE_POINTER, &file);
  file->pMethods->xRead(file, &written, sizeof written, kOffset);
  return static_cast<std::int32_t>(ntohl(written));
}

Database::Database(const Bare& bare) {
  Connect(bare.file);
}

Database::Database(const std::filesystem::path& file) : file_(file) {
  Files::MakeFolder(file.parent_path());
  bool isCopy = SizeOf(file) == 0 && TakeCopy(file);
  Connect(file.string());
  while (!IsSound() && (HasSoundCopy() || !MendIndexes())) {
    Disconnect();
    SetAsideWithLog(file);
    isCopy = TakeCopy(file);
    Connect(file.string());
  }
  Script("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA foreign_keys = ON;");
  second_ = std::make_unique<SecondConnection>(file);
  if (isCopy) KeepCopy();
}

bool Database::HasSoundCopy() const {
  const Files::Path copy = CopyOf(file_);
  return SizeOf(copy) > 0 && Database(Bare{copy.string()}).IsSound();
}

// If an index and its table differ, either may have lost data. An intact copy has lost neither, so that is
// used first. But copies from earlier versions can have the same damage. A full disk mustn't be mistaken for
// damage here.
//
// If the list of free pages is damaged, new indexes can overwrite rows. So the changes are only committed if
// they help. Otherwise, they are discarded with the connection.
bool Database::MendIndexes() {
  const int result = sqlite3_exec(connection_, "BEGIN; REINDEX", nullptr, nullptr, nullptr);
  const bool isBeyondMending = IsDamage(result) || (result & 0xff) == SQLITE_CONSTRAINT;
  if (result != SQLITE_OK && !isBeyondMending) Fail("mending the indexes");
  if (isBeyondMending || !IsSound()) return false;
  Script("COMMIT");
  Log::Warning(file_.string() + " had a damaged index, which has been rebuilt.");
  return true;
}

Database::~Database() {
  if (second_) Leave();
  second_.reset();
  Disconnect();
}

void Database::Leave() {
  const Fate fate = second_->FateOf(file_);
  if (fate == Fate::Overwritten) {
    // The old data can't be read any more, and the log would damage the new file.
    for (sqlite3* one : {connection_, second_->connection.connection_})
      sqlite3_db_config(one, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
    DeleteLog(file_);
  } else {
    if (copiedAt_) CopyNow();
    // SQLite doesn't do this if another file has replaced this one.
    sqlite3_wal_checkpoint_v2(connection_, nullptr, SQLITE_CHECKPOINT_TRUNCATE, nullptr, nullptr);
  }
  if (fate == Fate::Overwritten || fate == Fate::Replaced) {
    LeaveToOther(file_);
  } else if (IsLost()) {
    Log::Error(file_.string() + " is damaged. Restart the program: it continues from the last intact copy.");
  }
}

void Database::KeepCopy() {
  const double now = Clock::Shared().RealSeconds();
  const double hours = static_cast<double>(SizeOf(file_)) / kCopiedInAnHour;
  const double pause = std::max(kShortestPause, 3600 * hours);
  if (!second_ || IsLost() || (copiedAt_ && now - *copiedAt_ < pause)) return;
  copiedAt_ = now;
  CopyNow();
}

// The old copy is kept until the new one is complete and intact. If the file is missing, its copy may be
// missing, too, so this makes a new one even if nothing has changed.
void Database::CopyNow() {
  const int changes = changes_;
  const Fate fate = second_->FateOf(file_);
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

// Returns false if the file is damaged.
bool Database::CopyTo(const std::string& fresh) {
  Database copy(Bare{fresh});
  sqlite3_backup* backup =
      sqlite3_backup_init(copy.connection_, "main", second_->connection.connection_, "main");
  const bool isWhole = backup && sqlite3_backup_step(backup, -1) == SQLITE_DONE;
  const int result = sqlite3_backup_finish(backup);
  if (IsDamage(result)) return false;
  if (result != SQLITE_OK || !isWhole) copy.Fail("copying");
  return copy.IsSound();
}

// A flush that started before this call may not include the caller's changes. In that case, waits for the
// next one.
void Database::Flush() {
  if (!second_) return;
  SecondConnection& log = *second_;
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
  if (log.refused) throw DatabaseError("The disk failed to store " + file_.string());
}

void Database::Checkpoint() {
  const Fate fate = second_->FateOf(file_);
  if (fate == Fate::Replaced || fate == Fate::Overwritten) isLost_ = true;
  if (IsLost()) return;
  second_->EmptyLog();
  if (fate == Fate::Gone)
    throw DatabaseError(file_.string() + " is gone. The next start restores it from its copy.");
}

bool Database::IsLost() const {
  return isLost_ || (second_ && second_->connection.isLost_);
}

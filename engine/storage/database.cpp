/*
 * Opens an SQLite file, brings its tables up to date and runs statements on it. Prepare() takes a
 * compiled statement from idle_ or compiles a new one, Rows steps through it, and the destructor
 * of Rows hands it back through PutBack() for the next use of the same SQL. Rows and Transaction
 * refer to the database, so they must end before it does. Failed statements lead to Fail(), which
 * chooses the exception and notes in isLost_ if the file is damaged.
 */
#include "engine/storage/database.h"

#include <sqlite3.h>

void Database::Connect(const std::string& file) {
  // NOMUTEX leaves out SQLite's lock on the connection, so threads must not use it at the same
  // time. EXRESCODE makes calls return extended codes, which is why codes are masked with 0xff
  // below.
  const int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX | SQLITE_OPEN_EXRESCODE;
  if (sqlite3_open_v2(file.c_str(), &connection_, flags, nullptr) != SQLITE_OK) {
    // A failed open normally still leaves a connection. It holds the reason, so this is read
    // before Disconnect().
    const int cause = sqlite3_system_errno(connection_);
    const std::string reason =
        cause ? std::generic_category().message(cause) : std::string(sqlite3_errmsg(connection_));
    Disconnect();
    throw DatabaseError("Can't open " + file + ": " + reason);
  }
  sqlite3_busy_timeout(connection_, kWaitForOthersMs);
  // SQLite opens a write-protected file as read-only without reporting an error, so this has to
  // ask.
  if (sqlite3_db_readonly(connection_, "main") == 1) {
    Disconnect();
    throw DatabaseError("Can't write " + file);
  }
}

// Returns false only if the file itself is damaged. Throws if it is locked or can't be read: then it must
// stay where it is.
bool Database::IsSound() {
  sqlite3_stmt* check = nullptr;
  // The 1 stops the check at the first problem, since one is enough for the answer.
  int result = sqlite3_prepare_v2(connection_, "PRAGMA integrity_check(1)", -1, &check, nullptr);
  if (result == SQLITE_OK) result = sqlite3_step(check);
  const bool says = result == SQLITE_ROW;
  // The text belongs to the statement, so it must be compared before sqlite3_finalize().
  const bool sound =
      says && std::strcmp(reinterpret_cast<const char*>(sqlite3_column_text(check, 0)), "ok") == 0;
  sqlite3_finalize(check);
  if (!says && !IsDamage(result)) Fail("checking");
  return sound;
}

void Database::Disconnect() {
  // sqlite3_close_v2() keeps the connection open in the background while statements remain, so
  // these go first.
  for (auto& [text, statements] : idle_) {
    for (sqlite3_stmt* statement : statements) sqlite3_finalize(statement);
  }
  idle_.clear();
  sqlite3_close_v2(connection_);
  connection_ = nullptr;
}

bool Database::IsDamage(int result) {
  // The low byte is the basic code: SQLITE_CORRUPT_INDEX is 779, and 779 & 0xff is 11,
  // SQLITE_CORRUPT.
  return (result & 0xff) == SQLITE_CORRUPT || (result & 0xff) == SQLITE_NOTADB;
}

void Database::Fail(std::string_view doing) const {
  std::string text = "Database error (" + std::string(doing) + "): " + sqlite3_errmsg(connection_);
  const int kind = sqlite3_errcode(connection_) & 0xff;
  if (const int cause = sqlite3_system_errno(connection_); cause && kind == SQLITE_IOERR)
    text += ", " + std::generic_category().message(cause);  // such as a full disk
  if (IsDamage(kind)) isLost_ = true;
  // These kinds come from the file or its surroundings. Others, such as a violated constraint or a
  // mistake in the SQL, become a DatabaseError.
  constexpr std::array kMayEnd{SQLITE_BUSY,     SQLITE_FULL,    SQLITE_IOERR, SQLITE_CANTOPEN,
                               SQLITE_READONLY, SQLITE_CORRUPT, SQLITE_NOTADB};
  if (std::ranges::count(kMayEnd, kind) > 0) throw DatabaseBlocked(text);
  throw DatabaseError(text);
}

void Database::Script(Sql sql) {
  if (sqlite3_exec(connection_, sql.Text(), nullptr, nullptr, nullptr) != SQLITE_OK) Fail(sql.Text());
}

// Splits the SQL of a table into its definitions. Those of the columns come first.
static std::vector<std::string> Definitions(std::string_view table) {
  // Splits only at commas directly inside the outer parentheses. "t (a INTEGER, b TEXT CHECK (b IN
  // ('x,y', 'z')))" gives "a INTEGER" and "b TEXT CHECK (b IN ('x,y', 'z'))".
  std::vector<std::string> definitions(1);
  int depth = 0;
  bool isQuoted = false;
  for (const char c : table) {
    const bool isBlank = definitions.back().empty() && std::isspace(static_cast<unsigned char>(c));
    // A doubled quote inside a string switches twice and so changes nothing.
    isQuoted ^= c == '\'';
    // The depth drops before a character is stored and rises after it, which leaves out the outer
    // parentheses but keeps inner ones.
    if (!isQuoted && c == ')') --depth;
    if (!isQuoted && c == ',' && depth == 1) {
      definitions.emplace_back();
    } else if (depth > 0 && !isBlank) {
      definitions.back() += c;
    }
    if (!isQuoted && c == '(') ++depth;
  }
  return definitions;
}

std::vector<std::string> Database::ColumnsOf(const std::string& table) {
  std::vector<std::string> names;
  // Unlike table_info, table_xinfo includes generated columns, which have definitions too. A table
  // that doesn't exist gives an empty list.
  auto columns = Read("SELECT name FROM pragma_table_xinfo(?) ORDER BY cid", table);
  while (columns.Next()) names.push_back(columns.Text(0));
  return names;
}

// Compares the tables with those of a new database in memory that has the same schema. SQLite refuses to add
// columns that existing rows might violate, such as UNIQUE ones.
void Database::Tables(Sql schema) {
  Database wanted = InMemory();
  wanted.Script(schema);
  auto tables = wanted.Read("SELECT name, sql FROM sqlite_master WHERE type = 'table'");
  while (tables.Next()) {
    const std::string table = tables.Text(0);
    const auto there = ColumnsOf(table), columns = wanted.ColumnsOf(table);
    const std::size_t shared = std::min(there.size(), columns.size());
    // With a, b in the file, a schema of a, b, c passes and c is added below, but a, c, b fails at
    // the second name. Extra columns at the end of the file's table are left alone.
    if (!std::equal(there.begin(), there.begin() + static_cast<std::ptrdiff_t>(shared), columns.begin()))
      throw DatabaseError("Table " + table +
                          " has other columns in this file: new columns must be added at the end");
    const auto definitions = Definitions(tables.Text(1));
    // Definitions are picked by the column's index below, so each must start with the name at the
    // same index.
    if (definitions.size() < columns.size() ||
        !std::equal(columns.begin(), columns.end(), definitions.begin(),
                    [](auto& name, auto& text) { return text.starts_with(name); }))
      throw DatabaseError("Table " + table + " must be written without comments and quoted names");
    // If `there` is empty, the file doesn't have the table yet, and the script below creates it
    // whole.
    for (std::size_t i = there.size(); i < columns.size() && !there.empty(); ++i) {
      const std::string add = "ALTER TABLE " + table + " ADD COLUMN " + definitions[i];
      if (sqlite3_exec(connection_, add.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK) Fail(add);
    }
  }
  // Runs after the columns are added, because indexes in the schema may need them. It runs on
  // existing files too, so it must accept what is already there, as with IF NOT EXISTS.
  Script(schema);
}

static int Bind(sqlite3_stmt* statement, int index, const Database::Value& value) {
  return std::visit(
      [&]<class T>(const T& bound) {
        if constexpr (std::same_as<T, std::int64_t>) {
          return sqlite3_bind_int64(statement, index, bound);
        } else if constexpr (std::same_as<T, double>) {
          return sqlite3_bind_double(statement, index, bound);
        } else if constexpr (std::same_as<T, std::string_view>) {
          // A null pointer would bind NULL instead of an empty text. SQLite copies the text,
          // because the caller's may be gone before the statement runs.
          return sqlite3_bind_text64(statement, index, bound.data() ? bound.data() : "", bound.size(),
                                     SQLITE_TRANSIENT, SQLITE_UTF8);
        } else {
          return sqlite3_bind_null(statement, index);
        }
      },
      value);
}

sqlite3_stmt* Database::Prepare(Sql sql, std::span<const Value> values) {
  auto& idle = idle_[sql.Text()];
  sqlite3_stmt* statement = nullptr;
  // Taking the statement out of the list keeps two queries with the same SQL that run at once from
  // sharing one; the second compiles its own.
  if (!idle.empty()) {
    statement = idle.back();
    idle.pop_back();
  } else if (sqlite3_prepare_v3(connection_, sql.Text(), -1, SQLITE_PREPARE_PERSISTENT, &statement,
                                nullptr) != SQLITE_OK) {
    Fail(sql.Text());
  }
  int index = 0;
  for (const Value& value : values) {
    if (Bind(statement, ++index, value) == SQLITE_OK) continue;
    PutBack(sql, statement);
    Fail(sql.Text());
  }
  return statement;
}

void Database::PutBack(Sql sql, sqlite3_stmt* statement) {
  // Without the reset, a query that wasn't read to its end would keep its lock on the file.
  // Clearing the bindings keeps old values out of the next use.
  sqlite3_reset(statement);
  sqlite3_clear_bindings(statement);
  idle_[sql.Text()].push_back(statement);
}

int Database::RunBound(Sql sql, std::span<const Value> values) {
  Rows rows(*this, sql, Prepare(sql, values));
  while (rows.Next()) {
  }
  changes_ = sqlite3_total_changes(connection_);
  // Counts only the latest INSERT, UPDATE or DELETE. After another kind of statement, it still
  // gives the earlier number.
  return sqlite3_changes(connection_);
}

Database::Rows::~Rows() {
  data_.PutBack(sql_, statement_);
}

bool Database::Rows::Next() {
  // Don't call this again after it has returned false: SQLite would run the statement anew.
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
  // The size must be asked for after the text, since fetching the text may convert the value. NULL
  // becomes an empty text; IsNull() tells them apart.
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
      // Points into the statement's memory, so it is valid only until the next call of Next() or
      // the end of the Rows. Blobs come out this way too.
      return std::string_view(text, static_cast<std::size_t>(sqlite3_column_bytes(statement_, column)));
    }
  }
}

// Takes the right to write immediately. Otherwise, if two transactions both started by reading, one of them
// would fail.
Database::Transaction::Transaction(Database& data) : data_(data) {
  data_.Run("BEGIN IMMEDIATE");
}

Database::Transaction::~Transaction() {
  // After a serious error, SQLite has already rolled back.
  if (open_ && !sqlite3_get_autocommit(data_.connection_)) {
    // Doesn't use Run(), which could throw, and a destructor must not.
    sqlite3_exec(data_.connection_, "ROLLBACK", nullptr, nullptr, nullptr);
  }
}

void Database::Transaction::Commit() {
  // If this throws, open_ stays true and the destructor rolls back what is still open.
  data_.Run("COMMIT");
  open_ = false;
}

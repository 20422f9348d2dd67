#include "server/books/Database.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <unistd.h>

#include <memory>

namespace Server {
namespace {

constexpr char kBeginAnew[] = " To begin a new game, move this file elsewhere.";

/// SQLite gives its journal the rights of the database. Where there is no room for one, opening it says why.
void CreateForOwner(const std::filesystem::path& file) {
  std::error_code error;
  std::filesystem::create_directories(file.parent_path(), error);
  if (std::filesystem::exists(file)) return;
  const int descriptor = open(file.c_str(), O_CREAT | O_WRONLY | O_CLOEXEC, S_IRUSR | S_IWUSR);
  if (descriptor >= 0) close(descriptor);
}

}  // namespace

Database::Database(std::filesystem::path file) : _file(std::move(file)) {
  if (!_file.empty()) CreateForOwner(_file);
  try {
    Check(sqlite3_open(_file.empty() ? ":memory:" : _file.c_str(), &_connection) == SQLITE_OK);
    Run("PRAGMA locking_mode = EXCLUSIVE");
    Run("PRAGMA journal_mode = WAL");
    Run("PRAGMA synchronous = FULL");
    // Takes the lock now, so that a second backend on the same books fails at its start.
    Run("BEGIN IMMEDIATE");
    Run("COMMIT");
  } catch (...) {
    Close();
    throw;
  }
}

Database::~Database() {
  Close();
}

void Database::Close() {
  for (const auto& [sql, statement] : _statements) sqlite3_finalize(statement);
  sqlite3_close(_connection);
}

std::vector<std::string> Database::Run(const std::string& sql, Parameters parameters) {
  sqlite3_stmt*& statement = _statements[sql];
  if (!statement) Check(sqlite3_prepare_v2(_connection, sql.c_str(), -1, &statement, nullptr) == SQLITE_OK);
  const std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_reset)> resetAtEnd(statement, &sqlite3_reset);

  int place = 0;
  for (const auto& parameter : parameters) {
    const auto* text = std::get_if<std::string_view>(&parameter);
    Check(SQLITE_OK == (text ? sqlite3_bind_text64(statement, ++place, text->empty() ? "" : text->data(),
                                                   text->size(), SQLITE_STATIC, SQLITE_UTF8)
                             : sqlite3_bind_int64(statement, ++place, std::get<std::int64_t>(parameter))));
  }

  std::vector<std::string> rows;
  for (int step = sqlite3_step(statement); step != SQLITE_DONE; step = sqlite3_step(statement)) {
    Check(step == SQLITE_ROW);
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, 0));
    rows.emplace_back(text ? text : "", static_cast<std::size_t>(sqlite3_column_bytes(statement, 0)));
  }
  return rows;
}

std::optional<std::string> Database::Find(const std::string& sql, Parameters parameters) {
  std::vector<std::string> rows = Run(sql, parameters);
  if (rows.empty()) return std::nullopt;
  return std::move(rows.front());
}

std::uintmax_t Database::GetFreeSpace() const {
  std::error_code unknown;
  // The largest number where nobody can tell, as in memory.
  return std::filesystem::space(_file.parent_path(), unknown).available;
}

bool Database::IsInTransaction() const {
  return sqlite3_get_autocommit(_connection) == 0;
}

void Database::DemandTransaction() const {
  if (!IsInTransaction()) Fail("an earlier change has failed.");
}

void Database::Check(bool isFine) const {
  if (isFine) return;
  int code = sqlite3_errcode(_connection);
  // SQLite calls a disk that can't be written by either name.
  if (code == SQLITE_IOERR || code == SQLITE_CANTOPEN) {
    if (sqlite3_system_errno(_connection) == ENOSPC) code = SQLITE_FULL;
    if (access(_file.parent_path().c_str(), W_OK) != 0) code = SQLITE_READONLY;
  }
  const std::string message = sqlite3_errmsg(_connection);
  // SQLite rolls back by itself after some failures only. After others, such as a page that can't be read, it
  // may fail to undo an inner transaction, and would keep a part of it with the outer one.
  sqlite3_exec(_connection, "ROLLBACK", nullptr, nullptr, nullptr);
  switch (code) {
    case SQLITE_BUSY:
      Fail("another game or ./serve is using it.");
    case SQLITE_FULL:
      Fail("the disk is full.", " Make room on it.");
    case SQLITE_READONLY:
    case SQLITE_CANTOPEN:
    case SQLITE_PERM:
      Fail("it can't be written.", " Its folder has to be writable.");
    case SQLITE_CORRUPT:
    case SQLITE_NOTADB:
      FailAsDamaged(message);
    default:
      Fail(message + ".", code == SQLITE_IOERR ? kBeginAnew : "");
  }
}

void Database::FailAsDamaged(const std::string& what) const {
  Fail("it is damaged (" + what + ").", kBeginAnew);
}

void Database::Fail(const std::string& reason, const char* remedy) const {
  throw Failure("The backend's books in " + _file.string() + " can't be used: " + reason + remedy);
}

}  // namespace Server

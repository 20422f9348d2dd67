#include "server/books/Database.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <unistd.h>

#include <memory>

namespace Server {
namespace {

/// SQLite gives its journal the rights of the database.
void CreateForOwner(const std::filesystem::path& file) {
  std::filesystem::create_directories(file.parent_path());
  if (std::filesystem::exists(file)) return;
  const int descriptor = open(file.c_str(), O_CREAT | O_WRONLY | O_CLOEXEC, S_IRUSR | S_IWUSR);
  if (descriptor >= 0) close(descriptor);
}

}  // namespace

Database::Database(const std::filesystem::path& file) {
  if (!file.empty()) CreateForOwner(file);
  try {
    Check(sqlite3_open(file.empty() ? ":memory:" : file.c_str(), &_connection) == SQLITE_OK);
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

bool Database::IsInTransaction() const {
  return sqlite3_get_autocommit(_connection) == 0;
}

void Database::Check(bool isFine) const {
  if (isFine) return;
  const char* reason = sqlite3_errcode(_connection) == SQLITE_BUSY ? "another game or ./serve is using them"
                                                                   : sqlite3_errmsg(_connection);
  throw Failure(std::string("The backend's books: ") + reason);
}

}  // namespace Server

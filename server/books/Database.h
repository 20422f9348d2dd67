#pragma once

#include <cstdint>
#include <filesystem>
#include <initializer_list>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace Server {

/// An SQLite database that this object has to itself. Statements are prepared once, and values only ever
/// reach them as parameters. Every failure throws a `Failure`, and rolls the transaction back with all those
/// around it.
class Database {
 public:
  struct Failure : std::runtime_error {
    using runtime_error::runtime_error;
  };
  using Parameters = std::initializer_list<std::variant<std::int64_t, std::string_view>>;

  /// The file is made for its owner alone. Without a path the database lies in memory.
  explicit Database(std::filesystem::path file);
  Database(const Database&) = delete;
  Database& operator=(const Database&) = delete;
  ~Database();

  /// Gives the first column of each row.
  std::vector<std::string> Run(const std::string& sql, Parameters parameters = {});
  /// The same for a statement with one row at most.
  std::optional<std::string> Find(const std::string& sql, Parameters parameters);

  /// How many bytes the disk has left for it.
  std::uintmax_t GetFreeSpace() const;

  bool IsInTransaction() const;
  /// Throws after a failure: what follows would be kept without what it belongs to.
  void DemandTransaction() const;

  /// For what the file holds and no reader understands.
  [[noreturn]] void FailAsDamaged(const std::string& what) const;

 private:
  void Check(bool isFine) const;
  /// Says to people which file it is, what is wrong with it, and what helps.
  [[noreturn]] void Fail(const std::string& reason, const char* remedy = "") const;
  void Close();

  std::filesystem::path _file;
  sqlite3* _connection = nullptr;
  std::map<std::string, sqlite3_stmt*> _statements;
};

}  // namespace Server

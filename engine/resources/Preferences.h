#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <variant>

#include "engine/core/Watched.h"

namespace Engine {

/// Small values that outlast the program, by key. A key holds one value, whatever its kind; asked for as
/// another kind it gives the default. The file is replaced as a whole and readable by its owner only.
///
/// No frame waits for the disk: what is saved stands in a second file at once, the draft, and another thread
/// brings it into the lasting one.
class Preferences final : public Watched {
 public:
  /// Those of this installation, from the persistent folder.
  static Preferences& Get();

  /// A file that can't be read counts as empty, and is kept beside the new one.
  explicit Preferences(std::string path);
  ~Preferences() override;

  bool Has(std::string_view key) const { return _values.find(key) != _values.end(); }
  int GetInt(std::string_view key, int fallback = 0) const;
  float GetFloat(std::string_view key, float fallback = 0) const;
  std::string GetText(std::string_view key, std::string_view fallback = {}) const;

  void SetInt(std::string_view key, int value) { Set(key, value); }
  void SetFloat(std::string_view key, float value) { Set(key, value); }
  void SetText(std::string_view key, std::string_view value) { Set(key, std::string(value)); }

  void Delete(std::string_view key);
  void DeleteAll();

  /// Writes what has changed, now: it is there even if the program is killed in the next moment. False when
  /// that fails; it is tried again at the next save.
  bool Save();
  /// Waits until a power cut can't harm what has been saved, by any of them.
  static void AwaitDisk();

 private:
  using Value = std::variant<int, float, std::string>;
  /// Waits for the disk on a thread of its own, for all of them.
  class Writer;

  void Load();
  void Read(const std::string& path);
  void Set(std::string_view key, Value value);

  std::string _path;
  std::map<std::string, Value, std::less<>> _values;
  bool _hasChanged = false;
  /// Shared, since the last preferences are saved at the program's end, when `Writer::Get` has let go of it.
  const std::shared_ptr<Writer> _writer;
};

}  // namespace Engine

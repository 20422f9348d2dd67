#include "engine/resources/Preferences.h"

#include <charconv>
#include <future>
#include <mutex>

#include "engine/core/Console.h"
#include "engine/core/Data.h"
#include "engine/core/Files.h"

namespace Engine {
namespace {

std::string ToJson(const std::string& text) {
  return QuoteJson(text);
}
template <class Number>
std::string ToJson(Number number) {
  std::array<char, 64> digits;
  const std::to_chars_result written = std::to_chars(digits.data(), digits.data() + digits.size(), number);
  return {digits.data(), written.ptr};
}

/// Gives a damaged file a name of its own, so that a new one can take its place and somebody may still read
/// the old one. Returns where it is now, and an empty path when it can't be moved.
std::filesystem::path SetAside(const std::string& path) {
  std::error_code error;
  std::filesystem::path aside = path + ".damaged";
  // A device that damages every file mustn't be filled with them: the tenth is replaced.
  for (int number = 2; number <= 10 && std::filesystem::exists(aside, error); number++) {
    aside = path + ".damaged-" + std::to_string(number);
  }
  std::filesystem::rename(path, aside, error);
  return error ? std::filesystem::path() : aside;
}

std::string GetDraft(const std::string& path) {
  return path + ".draft";
}

}  // namespace

class Preferences::Writer {
 public:
  static const std::shared_ptr<Writer>& Get() {
    static const auto writer = std::make_shared<Writer>();
    return writer;
  }

  bool Write(const std::string& path, std::string content) {
    const std::lock_guard lock(_guard);
    if (!WriteFileQuickly(GetDraft(path), content, Access::OwnerOnly)) return false;
    _waiting[path] = std::move(content);
    if (!std::exchange(_isWorking, true)) _work = std::async(std::launch::async, [this] { Work(); });
    return true;
  }

  void Await() const {
    if (_work.valid()) _work.wait();
  }

 private:
  void Work() {
    std::unique_lock lock(_guard);
    while (!_waiting.empty()) {
      const auto next = _waiting.extract(_waiting.begin());
      lock.unlock();
      const bool isWritten = WriteFile(next.key(), next.mapped(), Access::OwnerOnly);
      lock.lock();
      std::error_code error;
      if (isWritten && !_waiting.contains(next.key())) std::filesystem::remove(GetDraft(next.key()), error);
    }
    _isWorking = false;
  }

  std::mutex _guard;
  /// The newest content of each file, by its path.
  std::map<std::string, std::string> _waiting;
  bool _isWorking = false;
  /// Last, so that it ends before what it uses.
  std::future<void> _work;
};

Preferences& Preferences::Get() {
  static std::string path;
  static std::unique_ptr<Preferences> preferences;
  const std::string wanted = (Folders::Get().Persistent / "preferences.json").string();
  if (!preferences || path != wanted) {
    path = wanted;
    preferences = std::make_unique<Preferences>(wanted);
  }
  return *preferences;
}

Preferences::Preferences(std::string path) : _path(std::move(path)), _writer(Writer::Get()) {
  Load();
}

Preferences::~Preferences() {
  Save();
  _writer->Await();
}

void Preferences::Load() {
  std::error_code error;
  if (std::filesystem::exists(GetDraft(_path), error)) {
    try {
      Read(GetDraft(_path));
      _hasChanged = true;
      return;
    } catch (const std::exception&) {
      // The power was cut before the disk had it, or the disk fails there. The file is as it was before.
      _values.clear();
    }
  }
  if (!std::filesystem::exists(_path, error)) return;
  try {
    Read(_path);
  } catch (const DataFault& fault) {
    const std::filesystem::path aside = SetAside(_path);
    const std::string kept = aside.empty() ? "It can't be kept." : "It is kept as " + aside.string() + ".";
    Console::Write(LogKind::Error, _path + " is damaged, and a new one begins. " + kept, fault.what());
    _values.clear();
  }
}

void Preferences::Read(const std::string& path) {
  const std::optional<std::string> content = ReadFile(path);
  if (!content) throw DataFault("The file can't be read.");
  // The kind of each value is the name of its group: JSON alone can't tell 1 from 1.0.
  const Data data = Data::Parse(*content, "preferences");
  const Data ints = data.Find("int"), floats = data.Find("float"), texts = data.Find("text");
  for (std::size_t i = 0; i < ints.GetCount(); i++) _values[ints.GetName(i)] = ints[i].AsInt();
  for (std::size_t i = 0; i < floats.GetCount(); i++) {
    const auto value = static_cast<float>(floats[i].AsDouble());
    // The next save couldn't write it.
    if (std::isfinite(value)) _values[floats.GetName(i)] = value;
  }
  for (std::size_t i = 0; i < texts.GetCount(); i++) _values[texts.GetName(i)] = texts[i].AsText();
}

void Preferences::AwaitDisk() {
  Writer::Get()->Await();
}

bool Preferences::Save() {
  if (!_hasChanged) return true;
  std::array<std::string, 3> groups;
  for (const auto& [key, value] : _values) {
    std::string& group = groups[value.index()];
    group += (group.empty() ? "\n    " : ",\n    ") + QuoteJson(key) + ": ";
    group += std::visit([](const auto& one) { return ToJson(one); }, value);
  }
  std::string content = "{\n  \"int\": {" + groups[0] + "},\n  \"float\": {" + groups[1] +
                        "},\n  \"text\": {" + groups[2] + "}\n}\n";
  if (!_writer->Write(_path, std::move(content))) return false;
  _hasChanged = false;
  return true;
}

int Preferences::GetInt(std::string_view key, int fallback) const {
  const auto found = _values.find(key);
  const int* value = found == _values.end() ? nullptr : std::get_if<int>(&found->second);
  return value ? *value : fallback;
}

float Preferences::GetFloat(std::string_view key, float fallback) const {
  const auto found = _values.find(key);
  const float* value = found == _values.end() ? nullptr : std::get_if<float>(&found->second);
  return value ? *value : fallback;
}

std::string Preferences::GetText(std::string_view key, std::string_view fallback) const {
  const auto found = _values.find(key);
  const std::string* value = found == _values.end() ? nullptr : std::get_if<std::string>(&found->second);
  return value ? *value : std::string(fallback);
}

void Preferences::Set(std::string_view key, Value value) {
  // JSON has no way to write these.
  if (const float* number = std::get_if<float>(&value); number && !std::isfinite(*number)) value = 0.f;
  const auto found = _values.find(key);
  if (found != _values.end() && found->second == value) return;
  _values.insert_or_assign(std::string(key), std::move(value));
  _hasChanged = true;
}

void Preferences::Delete(std::string_view key) {
  const auto found = _values.find(key);
  if (found == _values.end()) return;
  _values.erase(found);
  _hasChanged = true;
}

void Preferences::DeleteAll() {
  _hasChanged = _hasChanged || !_values.empty();
  _values.clear();
}

}  // namespace Engine

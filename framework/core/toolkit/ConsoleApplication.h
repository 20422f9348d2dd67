#pragma once

#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "framework/core/collections/OrderedMap.h"
#include "framework/core/text/Format.h"

/// Command-line tools: an application holds named commands, each with options, and runs the one that the
/// arguments name.
namespace Quarrow::Console {

struct ConsoleException : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// A value given as "--name=value". Given again, numbers add up, a flag counts, texts form a list.
class ConsoleCommandOption {
 public:
  /// Names apart by "|": "v|verbose". The last one is the option's name.
  explicit ConsoleCommandOption(std::string config) : _config(std::move(config)) {}

  ConsoleCommandOption& WithDescription(std::string desc);
  ConsoleCommandOption& WithDefaultValue(std::string val);

  const std::string& GetConfig() const { return _config; }
  const std::string& GetDescription() const { return _description; }
  std::vector<std::string> GetNames() const;
  std::string GetName() const { return GetNames().back(); }
  bool HasName(std::string_view name) const;

  const std::optional<std::string>& GetValue() const { return _value ? _value : _defaultValue; }
  void SetValue(const std::string& value);
  /// 0 without a value, 1 for one that is no number.
  int GetIntValue() const;
  bool GetBoolValue() const;
  std::optional<std::vector<std::string>> GetListValue() const;

 private:
  std::string _config;
  std::string _description;
  std::optional<std::string> _defaultValue;
  std::optional<std::string> _value;
};

class ConsoleCommand : public Engine::Watched {
 public:
  using Delegate = Engine::Callback<void(ConsoleCommand&)>;
  static constexpr const char* WildcardString = "*";

  ConsoleCommand& WithOption(std::shared_ptr<ConsoleCommandOption> opt);
  ConsoleCommand& WithOptions(const std::vector<std::shared_ptr<ConsoleCommandOption>>& opts);
  ConsoleCommand& WithDescription(std::string desc);
  ConsoleCommand& WithDelegate(Delegate dlg);

  const std::string& GetDescription() const { return _description; }
  const std::vector<std::shared_ptr<ConsoleCommandOption>>& GetOptions() const { return _options; }
  const std::vector<std::string>& GetArguments() const { return _arguments; }
  /// Null when no option has this name.
  ConsoleCommandOption* Find(std::string_view name) const;

  /// Plain arguments go to the option "*" together, or to the options "0", "1", …
  void SetOptionValues(std::vector<std::string> args);

  /// Subclasses declare their options here.
  virtual void Define() {}
  virtual void Execute() { _delegate(*this); }

 private:
  bool SetOptionValue(std::string_view name, const std::string& value);

  std::string _description;
  Delegate _delegate;
  std::vector<std::string> _arguments;
  std::vector<std::shared_ptr<ConsoleCommandOption>> _options;
};

class ConsoleApplication : public Engine::Watched {
 public:
  ConsoleApplication();

  std::string Name;
  std::string Description;
  std::string HelpText;
  Engine::Event<ConsoleCommand&> BeforeCommandExecute;

  /// Other names apart by "|"; a name may have several words: "db migrate|migrate".
  ConsoleCommand& AddCommand(const std::string& name, std::shared_ptr<ConsoleCommand> cmd = nullptr);
  /// Stores a command as it is: without the shared options, and without `Define`.
  ConsoleCommand& SetCommand(const std::string& key, std::shared_ptr<ConsoleCommand> cmd);
  /// By its whole key; throws a `KeyNotFoundError` where there is none.
  ConsoleCommand& GetCommand(const std::string& key) const;
  /// For every command, those added later included.
  ConsoleCommandOption& AddOption(std::shared_ptr<ConsoleCommandOption> opt);
  const Utils::OrderedMap<std::string, std::shared_ptr<ConsoleCommand>>& GetCommands() const { return _cmds; }
  ConsoleCommand* FindCommand(std::string_view name) const;
  ConsoleCommand* GetCurrentCommand() const { return _currentCommand; }

  /// Without arguments it shows the help. Throws a `ConsoleException` when they name no command.
  void Run(std::vector<std::string> args);
  void ShowHelp();

 private:
  struct Selection {
    ConsoleCommand* Command = nullptr;
    std::size_t Words = 0;
  };
  Selection Select(const std::vector<std::string>& words) const;

  Utils::OrderedMap<std::string, std::shared_ptr<ConsoleCommand>> _cmds;
  std::vector<std::shared_ptr<ConsoleCommandOption>> _options;
  std::shared_ptr<ConsoleCommand> _helpCmd;
  ConsoleCommand* _currentCommand = nullptr;
};

/// Lines on the standard output.
namespace ConsoleUtils {

/// How much is told to engineers; 0 for nothing.
extern int Verbose;

void WriteOutput(std::string_view data);
void WriteLine(std::string_view text);
template <class... T>
void WriteInfoLine(std::string_view format, const T&... args) {
  WriteLine(Utils::Format(format, args...));
}
template <class... T>
void WriteSuccessLine(std::string_view format, const T&... args) {
  WriteLine(Utils::Format(format, args...));
}
template <class... T>
void WriteErrorLine(std::string_view format, const T&... args) {
  WriteLine(Utils::Format(format, args...));
}
template <class... T>
void WriteDebugLine(int level, std::string_view format, const T&... args) {
  if (Verbose >= level) WriteLine(Utils::Format(format, args...));
}
template <class... T>
void WriteDebugLine(std::string_view format, const T&... args) {
  WriteDebugLine(1, format, args...);
}
void WriteException(const std::exception& e, std::string_view msg = {});

}  // namespace ConsoleUtils

}  // namespace Quarrow::Console

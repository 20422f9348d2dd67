/*
 * Runs command lines: `Run` picks the command that the leading words name, cuts those words off,
 * turns the rest into option values and executes it. Commands hold options by shared pointer, so
 * an option added to the application is one object, with one value, in all the commands that have
 * it. Names apart by "|" are stored as one text and split at each lookup. The constructor
 * registers the help command, which is also what runs without arguments.
 */
#include "framework/core/toolkit/ConsoleApplication.h"

#include <cstdio>
#include <filesystem>

#include "engine/core/Enums.h"
#include "framework/core/text/NumberText.h"
#include "framework/core/text/StringUtils.h"

namespace Quarrow::Console {
namespace {

using Utils::StringUtils::Split;

constexpr auto ToNumber = &Utils::NumberText::ParseInteger<std::int32_t>;

/// How often `part` makes up the whole text, or 0.
std::size_t MatchRepeat(std::string_view all, std::string_view part) {
  // An empty part would divide by zero. "vvv" holds "v" 3 times; for "vv" the length 3 leaves a
  // remainder, so the result is 0.
  if (part.empty() || all.size() % part.size() != 0) return 0;
  for (std::size_t i = 0; i < all.size(); i += part.size()) {
    if (all.substr(i, part.size()) != part) return 0;
  }
  return all.size() / part.size();
}

// Belongs to the application that it refers to, and reads the commands when it executes, so those
// added later are listed too.
class ConsoleHelpCommand final : public ConsoleCommand {
 public:
  explicit ConsoleHelpCommand(ConsoleApplication& app) : _app(app) {}

  void Define() override {
    WithDescription("show help about the console application");
    // The name "*" makes `SetOptionValues` join all plain words, so "help db migrate" asks for "db
    // migrate".
    auto option = std::make_shared<ConsoleCommandOption>("*|command");
    option->WithDescription("the command to show help for");
    WithOption(option);
  }

  void Execute() override {
    using ConsoleUtils::WriteLine;
    WriteLine(_app.Name);
    WriteLine("----");
    for (const std::string& text : {_app.Description, _app.HelpText}) {
      if (text.empty()) continue;
      WriteLine(text);
      WriteLine("");
    }
    // `Define` has added this option, so `Find` can't give null here. "help" alone stores an empty
    // text and `ShowHelp` stores nothing; both cases lead to the full list.
    const std::optional<std::string>& name = Find("command")->GetValue();
    if (!name || name->empty()) {
      for (const auto& [key, command] : _app.GetCommands()) WriteLine(key + ": " + command->GetDescription());
      return;
    }
    const ConsoleCommand* command = _app.FindCommand(*name);
    if (!command) throw ConsoleException("Could not find the command");
    WriteLine(*name + ": " + command->GetDescription());
    WriteLine("----");
    for (const auto& option : command->GetOptions())
      WriteLine(option->GetConfig() + ": " + option->GetDescription());
  }

 private:
  ConsoleApplication& _app;
};

}  // namespace

// ---- options ----

ConsoleCommandOption& ConsoleCommandOption::WithDescription(std::string desc) {
  _description = std::move(desc);
  return *this;
}

ConsoleCommandOption& ConsoleCommandOption::WithDefaultValue(std::string val) {
  _defaultValue = std::move(val);
  return *this;
}

std::vector<std::string> ConsoleCommandOption::GetNames() const {
  return Split(_config, '|');
}

bool ConsoleCommandOption::HasName(std::string_view name) const {
  const std::vector<std::string> names = GetNames();
  return std::find(names.begin(), names.end(), name) != names.end();
}

void ConsoleCommandOption::SetValue(const std::string& value) {
  // Works on the given value alone, so a default is replaced by the first value and never added
  // to. "4" and then "5" give "9"; "a" and then "b" give "a,b".
  if (!_value) {
    _value = value;
  } else if (_value->empty() && value.empty()) {
    // Two bare flags: the first left an empty text, and from "2" on the next branch adds 1 for
    // each further one.
    _value = "2";
  } else if (const std::optional<int> present = ToNumber(*_value);
             present && (value.empty() || ToNumber(value))) {
    // Beyond the range it starts again at the other end.
    const auto sum =
        static_cast<unsigned>(*present) + static_cast<unsigned>(value.empty() ? 1 : *ToNumber(value));
    // Unsigned sums wrap, where an overflowing int would be undefined: 2147483647 and 1 give
    // -2147483648.
    _value = std::to_string(static_cast<int>(sum));
  } else {
    *_value += "," + value;
  }
}

int ConsoleCommandOption::GetIntValue() const {
  return GetValue() ? ToNumber(*GetValue()).value_or(1) : 0;
}

bool ConsoleCommandOption::GetBoolValue() const {
  // Whatever is not "false" counts as true, even "0" or an empty text.
  return GetValue() && !Engine::EqualIgnoringCase(*GetValue(), "false");
}

std::optional<std::vector<std::string>> ConsoleCommandOption::GetListValue() const {
  if (!GetValue()) return std::nullopt;
  // The comma is also what `SetValue` joins with, so "--f=a,b --f=c" gives three entries.
  return Split(*GetValue(), ',');
}

// ---- commands ----

ConsoleCommand& ConsoleCommand::WithOption(std::shared_ptr<ConsoleCommandOption> opt) {
  _options.push_back(std::move(opt));
  return *this;
}

ConsoleCommand& ConsoleCommand::WithOptions(const std::vector<std::shared_ptr<ConsoleCommandOption>>& opts) {
  _options.insert(_options.end(), opts.begin(), opts.end());
  return *this;
}

ConsoleCommand& ConsoleCommand::WithDescription(std::string desc) {
  _description = std::move(desc);
  return *this;
}

ConsoleCommand& ConsoleCommand::WithDelegate(Delegate dlg) {
  _delegate = std::move(dlg);
  return *this;
}

ConsoleCommandOption* ConsoleCommand::Find(std::string_view name) const {
  // The first option with the name wins. `AddCommand` puts the shared options in before `Define`
  // runs, so they go before a command's own of the same name.
  for (const auto& option : _options) {
    if (option->HasName(name)) return option.get();
  }
  return nullptr;
}

void ConsoleCommand::SetOptionValues(std::vector<std::string> args) {
  _arguments = std::move(args);
  const bool collects = Find(WildcardString) != nullptr;
  std::string collected;
  int position = 0;
  for (const std::string& argument : _arguments) {
    if (argument.starts_with('-')) {
      // Dashes are cut at the ends only, and the first "=" divides: "--dry-run=a=b" sets "dry-run"
      // to "a=b". Dashes alone leave an empty name.
      const std::size_t first = argument.find_first_not_of('-');
      const std::string name = first == std::string::npos
                                   ? ""
                                   : argument.substr(first, argument.find_last_not_of('-') - first + 1);
      const std::size_t assign = name.find('=');
      SetOptionValue(name.substr(0, assign), assign == std::string::npos ? "" : name.substr(assign + 1));
    } else if (collects) {
      collected += (collected.empty() ? "" : " ") + argument;
    } else {
      // Options use up no position: in "a -v b", "a" goes to "0" and "b" to "1".
      SetOptionValue(std::to_string(position++), argument);
    }
  }
  // Done even without plain words; the option then gets an empty text.
  if (collects) SetOptionValue(WildcardString, collected);
}

bool ConsoleCommand::SetOptionValue(std::string_view name, const std::string& value) {
  if (ConsoleCommandOption* option = Find(name)) {
    option->SetValue(value);
    return true;
  }
  // A name that no option has is passed over without an error. With a value it is not tried as a
  // repeated flag either.
  if (!value.empty()) return false;
  // "-vvv" means three times "-v".
  for (const auto& option : _options) {
    for (const std::string& one : option->GetNames()) {
      const std::size_t times = MatchRepeat(name, one);
      if (times > 0) option->SetValue(std::to_string(times));
    }
  }
  return false;
}

// ---- the application ----

ConsoleApplication::ConsoleApplication() : _helpCmd(Engine::Make<ConsoleHelpCommand>(*this)) {
  // With the error code, a link that can't be read leaves the name empty instead of throwing.
  std::error_code error;
  Name = std::filesystem::read_symlink("/proc/self/exe", error).filename().string();
  AddCommand("help|--help", _helpCmd);
}

ConsoleCommand& ConsoleApplication::AddCommand(const std::string& name, std::shared_ptr<ConsoleCommand> cmd) {
  // A plain command does its work through `WithDelegate`, which the caller can set on the returned
  // reference.
  if (!cmd) cmd = Engine::Make<ConsoleCommand>();
  cmd->WithOptions(_options).Define();
  return SetCommand(name, std::move(cmd));
}

ConsoleCommand& ConsoleApplication::SetCommand(const std::string& key, std::shared_ptr<ConsoleCommand> cmd) {
  return *(_cmds[key] = Engine::Require(std::move(cmd)));
}

ConsoleCommand& ConsoleApplication::GetCommand(const std::string& key) const {
  const auto* command = _cmds.Find(key);
  if (!command) throw Engine::KeyNotFoundError("There is no command " + key);
  return **command;
}

ConsoleCommandOption& ConsoleApplication::AddOption(std::shared_ptr<ConsoleCommandOption> opt) {
  // Reaches the commands present now; `AddCommand` gives later ones the same object from
  // `_options`.
  for (const auto& [name, command] : _cmds) command->WithOption(opt);
  return *_options.emplace_back(std::move(opt));
}

ConsoleApplication::Selection ConsoleApplication::Select(const std::vector<std::string>& words) const {
  Selection best;
  if (words.empty()) return best;
  // Names of several words may also be written as one: "db-migrate" finds "db migrate", uses up
  // one word and goes before any match below.
  for (const auto& [key, command] : _cmds) {
    for (std::string alias : Split(key, '|')) {
      if (alias.find(' ') == std::string::npos) continue;
      std::replace(alias.begin(), alias.end(), ' ', '-');
      if (alias == words[0]) return {command.get(), 1};
    }
  }
  for (const auto& [key, command] : _cmds) {
    for (const std::string& alias : Split(key, '|')) {
      const std::vector<std::string> names = Split(alias, ' ');
      // Counts the leading words that agree. For "db seed x", "db migrate" scores 1 and "db seed"
      // 2, so the latter wins; on a tie the earlier command stays. A partial match counts too:
      // "db" alone can select "db migrate".
      const auto matched = std::mismatch(names.begin(), names.end(), words.begin(), words.end());
      const auto count = static_cast<std::size_t>(matched.first - names.begin());
      if (count > best.Words) best = {command.get(), count};
    }
  }
  return best;
}

ConsoleCommand* ConsoleApplication::FindCommand(std::string_view name) const {
  return Select(Split(name, ' ')).Command;
}

void ConsoleApplication::Run(std::vector<std::string> args) {
  _currentCommand = nullptr;
  const Selection selection = args.empty() ? Selection{_helpCmd.get(), 0} : Select(args);
  if (!selection.Command) throw ConsoleException("Could not find any valid command");
  // The words of the name must go first, or they would be taken for plain arguments.
  args.erase(args.begin(), args.begin() + static_cast<std::ptrdiff_t>(selection.Words));
  _currentCommand = selection.Command;
  _currentCommand->SetOptionValues(std::move(args));
  // Listeners run after the values are set, so they can read the options and the current command.
  BeforeCommandExecute(*_currentCommand);
  _currentCommand->Execute();
}

void ConsoleApplication::ShowHelp() {
  // Keeps a help that is already running from being shown again. The help is executed directly,
  // without `BeforeCommandExecute`.
  if (_currentCommand == _helpCmd.get()) return;
  _currentCommand = _helpCmd.get();
  _helpCmd->Execute();
}

// ---- output ----

int ConsoleUtils::Verbose = 0;

void ConsoleUtils::WriteOutput(std::string_view data) {
  std::fwrite(data.data(), 1, data.size(), stdout);
}

void ConsoleUtils::WriteLine(std::string_view text) {
  WriteOutput(std::string(text) + "\n");
}

void ConsoleUtils::WriteException(const std::exception& e, std::string_view msg) {
  if (!msg.empty()) WriteLine(msg);
  // For a reference, `typeid` gives the class that was thrown, not `std::exception`.
  WriteLine(Engine::Readable(typeid(e).name()) + ": " + e.what());
}

}  // namespace Quarrow::Console

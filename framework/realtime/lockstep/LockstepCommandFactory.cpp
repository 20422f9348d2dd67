/*
 * Turns commands into bytes and back: `Write` finds the entry that matches a command and puts its
 * type byte before the body, and `Read` clones the prototype under that byte and lets it read the
 * rest.
 */
#include "framework/realtime/lockstep/LockstepCommandFactory.h"

#include <algorithm>

namespace Quarrow::Lockstep {
namespace {

[[noreturn]] void ThrowUnregistered(const std::string& type) {
  throw Engine::InvalidOperationError("Command type '" + type + "' not registered!");
}

}  // namespace

void LockstepCommandFactory::Register(CommandClass commandClass, std::uint8_t type,
                                      std::unique_ptr<ILockstepCommand> prototype) {
  Entry entry{type, commandClass, std::move(Engine::Require(prototype))};
  // Searched by type alone. Replacing in place keeps the entry's rank, which counts because
  // `Write` takes the first match.
  const auto present = std::find_if(_prototypes.begin(), _prototypes.end(),
                                    [type](const Entry& other) { return other.Type == type; });
  if (present == _prototypes.end()) {
    _prototypes.push_back(std::move(entry));
  } else {
    *present = std::move(entry);
  }
}

std::unique_ptr<ILockstepCommand> LockstepCommandFactory::Create(std::uint8_t type) const {
  for (const Entry& entry : _prototypes) {
    if (entry.Type == type) return entry.Prototype->Clone();
  }
  return nullptr;
}

std::unique_ptr<ILockstepCommand> LockstepCommandFactory::Read(IO::IReader& reader) const {
  const std::uint8_t type = reader.ReadByte();
  std::unique_ptr<ILockstepCommand> command = Create(type);
  if (!command) ThrowUnregistered(std::to_string(type));
  // Fills the clone, so the prototype keeps its own values for later ones.
  command->Deserialize(reader);
  return command;
}

void LockstepCommandFactory::Write(IO::IWriter& writer, const ILockstepCommand& command) const {
  for (const Entry& entry : _prototypes) {
    // `Matches` also accepts base classes, so the order of registration decides between several
    // entries.
    if (!entry.Class.Matches(command)) continue;
    writer.Write(entry.Type);
    command.Serialize(writer);
    return;
  }
  ThrowUnregistered(Engine::Readable(typeid(command).name()));
}

}  // namespace Quarrow::Lockstep

#pragma once

#include <vector>

#include "framework/realtime/lockstep/LockstepCommand.h"

namespace Quarrow::Lockstep {

/// Knows commands by the byte that stands before them on the wire. Everybody in a match registers the same
/// classes under the same bytes.
class LockstepCommandFactory {
 public:
  /// A second class under the same type replaces the first.
  template <class T>
  void Register(std::uint8_t type) {
    Register(type, std::make_unique<T>());
  }
  template <class T>
  requires(!std::is_abstract_v<T>) void Register(std::uint8_t type, std::unique_ptr<T> prototype) {
    Register(CommandClass::Of<T>(), type, std::move(prototype));
  }

  /// A new command of the type, or null.
  std::unique_ptr<ILockstepCommand> Create(std::uint8_t type) const;
  /// Both throw for a type that isn't registered.
  std::unique_ptr<ILockstepCommand> Read(IO::IReader& reader) const;
  /// A command that isn't registered itself is written as the first one that it derives from.
  void Write(IO::IWriter& writer, const ILockstepCommand& command) const;

 private:
  struct Entry {
    std::uint8_t Type;
    CommandClass Class;
    std::unique_ptr<ILockstepCommand> Prototype;
  };

  void Register(CommandClass commandClass, std::uint8_t type, std::unique_ptr<ILockstepCommand> prototype);

  std::vector<Entry> _prototypes;
};

}  // namespace Quarrow::Lockstep

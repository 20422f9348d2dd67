#pragma once

#include "framework/core/io/SystemBinaryReader.h"
#include "framework/core/io/SystemBinaryWriter.h"
#include "framework/realtime/lockstep/LockstepCommand.h"

namespace Quarrow::Lockstep {

/// A command that is a number.
struct TestCommand : LockstepCommand<TestCommand> {
  TestCommand() = default;
  explicit TestCommand(std::uint8_t value) : Value(value) {}
  void Deserialize(IO::IReader& reader) override { Value = reader.ReadByte(); }
  void Serialize(IO::IWriter& writer) const override { writer.Write(Value); }
  std::uint8_t Value = 0;
};

using Bytes = std::vector<std::uint8_t>;

inline Bytes Write(const IO::INetworkShareable& object) {
  IO::SystemBinaryWriter writer;
  object.Serialize(writer);
  return writer.GetBytes();
}

template <class T>
T ReadFrom(Bytes bytes) {
  IO::SystemBinaryReader reader(std::move(bytes));
  return IO::Read<T>(reader);
}

}  // namespace Quarrow::Lockstep

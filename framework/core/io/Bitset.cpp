#include "framework/core/io/Bitset.h"

#include "engine/core/Errors.h"

namespace Quarrow::IO {

void Bitset::Set(bool value) {
  if (_size >= MaxSize) throw Engine::InvalidOperationError("Max size reached.");
  const std::uint64_t bit = std::uint64_t{1} << _position;
  _data = value ? _data | bit : _data & ~bit;
  _position++;
  _size = std::max(_size, _position);
}

bool Bitset::Get() {
  if (IsFinished()) throw Engine::InvalidOperationError("Cannot read over the size.");
  return _data >> _position++ & 1;
}

void Bitset::Write(IWriter& writer, int size) const {
  if (size > _size) throw Engine::InvalidOperationError("Cannot read more than the size.");
  if (size < 0) size = _size;
  if (size == 0) return;
  if (size <= 8) {
    writer.Write(static_cast<std::uint8_t>(_data));
  } else if (size <= 16) {
    writer.Write(static_cast<std::uint16_t>(_data));
  } else if (size <= 32) {
    writer.Write(static_cast<std::uint32_t>(_data));
  } else {
    writer.Write(_data);
  }
}

void Bitset::Read(IReader& reader, int size) {
  if (size > MaxSize) throw Engine::InvalidOperationError("Cannot read more than the max size.");
  if (size <= 0) {
    _data = 0;
  } else if (size <= 8) {
    _data = reader.ReadByte();
  } else if (size <= 16) {
    _data = reader.ReadUInt16();
  } else if (size <= 32) {
    _data = static_cast<std::uint64_t>(std::int64_t{reader.ReadInt32()});
  } else {
    _data = reader.ReadUInt64();
  }
  _size = std::max(size, 0);
}

}  // namespace Quarrow::IO

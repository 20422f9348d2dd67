#pragma once

#include <cstdint>

#include "framework/core/io/IReader.h"
#include "framework/core/io/IWriter.h"

namespace Quarrow::IO {

/// Up to 64 flags that are set one after the other and, after `Reset`, read back in the same order. On the
/// wire they take 0, 1, 2, 4 or 8 bytes by their number, which both sides know.
class Bitset {
 public:
  static constexpr int MaxSize = 64;

  int GetCount() const { return _size; }
  bool IsFinished() const { return _position >= _size; }

  void Set(bool value);
  bool Get();
  /// Back to the first flag.
  void Reset() { _position = 0; }
  void Clear() { _position = _size = 0; }

  /// The first `size` flags; all of them for a negative one.
  void Write(IWriter& writer, int size = -1) const;
  void Read(IReader& reader, int size);

  /// True where there are no flags: a field that is always written needs none.
  static bool NullOrGet(Bitset* dirty) { return !dirty || dirty->Get(); }

 private:
  std::uint64_t _data = 0;
  int _position = 0;
  int _size = 0;
};

}  // namespace Quarrow::IO

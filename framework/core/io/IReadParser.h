#pragma once

#include <concepts>

#include "framework/core/io/Bitset.h"
#include "framework/core/io/INetworkShareable.h"

namespace Quarrow::IO {

template <class T>
class IReadParser {
 public:
  virtual ~IReadParser() = default;
  virtual T Parse(IReader& reader) = 0;
};

template <class T>
class IWriteSerializer {
 public:
  virtual ~IWriteSerializer() = default;
  virtual void Serialize(const T& newObject, IWriter& writer) = 0;
};

/// For objects that read and write themselves.
template <std::derived_from<INetworkShareable> T>
class NetworkShareableParser final : public IReadParser<T> {
 public:
  T Parse(IReader& reader) override { return Read<T>(reader); }
};
template <std::derived_from<INetworkShareable> T>
class NetworkShareableSerializer final : public IWriteSerializer<T> {
 public:
  void Serialize(const T& newObject, IWriter& writer) override { newObject.Serialize(writer); }
};

/// Reads the fields that changed since an older value: one flag for each field, then those whose flag is set.
template <class T>
class IDiffReadParser : public IReadParser<T> {
 public:
  using IReadParser<T>::Parse;
  virtual T Parse(const T& oldObject, IReader& reader, Bitset& dirty) = 0;
  /// How many flags the writer of such a value sets; nothing on the wire says it.
  virtual int GetDirtyBitsSize(const T& object) = 0;
};

template <class T>
class IDiffWriteSerializer : public IWriteSerializer<T> {
 public:
  using IWriteSerializer<T>::Serialize;
  /// Sets one flag for each field, true where it changed.
  virtual void Compare(const T& newObject, const T& oldObject, Bitset& dirty) = 0;
  /// Gets the flags in the same order and writes the fields that changed.
  virtual void Serialize(const T& newObject, const T& oldObject, IWriter& writer, Bitset& dirty) = 0;
};

inline namespace DiffReadParserExtensions {
template <class T>
T Parse(IDiffReadParser<T>& parser, const T& oldObject, IReader& reader) {
  Bitset dirty;
  dirty.Read(reader, parser.GetDirtyBitsSize(oldObject));
  return parser.Parse(oldObject, reader, dirty);
}
}  // namespace DiffReadParserExtensions

inline namespace DiffWriteSerializerExtensions {
template <class T>
void Serialize(IDiffWriteSerializer<T>& serializer, const T& newObject, const T& oldObject, IWriter& writer) {
  Bitset dirty;
  serializer.Compare(newObject, oldObject, dirty);
  dirty.Reset();
  dirty.Write(writer);
  serializer.Serialize(newObject, oldObject, writer, dirty);
}
}  // namespace DiffWriteSerializerExtensions

}  // namespace Quarrow::IO

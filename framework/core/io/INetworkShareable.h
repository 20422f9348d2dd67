#pragma once

#include <concepts>

#include "framework/core/io/IReader.h"
#include "framework/core/io/IWriter.h"

namespace Quarrow::IO {

/// An object that travels: it reads itself in the order in which it writes itself.
class INetworkShareable {
 public:
  virtual ~INetworkShareable() = default;
  virtual void Deserialize(IReader& reader) = 0;
  virtual void Serialize(IWriter& writer) const = 0;
};

inline namespace ShareableExtensions {

inline void Write(IWriter& writer, const INetworkShareable& object) {
  object.Serialize(writer);
}

template <std::derived_from<INetworkShareable> T>
T Read(IReader& reader) {
  T object;
  object.Deserialize(reader);
  return object;
}

}  // namespace ShareableExtensions
}  // namespace Quarrow::IO

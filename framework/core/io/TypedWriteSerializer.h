#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <typeindex>
#include <vector>

#include "framework/core/io/IReadParser.h"

namespace Quarrow::IO {

/// Writes objects of several classes, whose common base is `T`. It writes no code: who reads them back with a
/// `TypedReadParserOf` needs the one from `FindCode` before each.
template <class T>
class TypedWriteSerializerOf final : public IWriteSerializer<T> {
 public:
  template <std::derived_from<T> S>
  void Register(std::uint8_t code) {
    Register<S>(code, std::make_shared<NetworkShareableSerializer<S>>());
  }
  /// Takes the place of any serializer under the same code. A class also stands for those derived from it,
  /// and the one registered first is asked first.
  template <std::derived_from<T> S>
  void Register(std::uint8_t code, std::shared_ptr<IWriteSerializer<S>> serializer) {
    _types.insert_or_assign(typeid(S), code);
    TypeSerializer typed = [serializer](const T& object, IWriter& writer) {
      const auto* own = dynamic_cast<const S*>(&object);
      if (own) serializer->Serialize(*own, writer);
      return own != nullptr;
    };
    const auto known = std::find_if(_serializers.begin(), _serializers.end(),
                                    [&](const auto& entry) { return entry.first == code; });
    if (known == _serializers.end()) {
      _serializers.emplace_back(code, std::move(typed));
    } else {
      known->second = std::move(typed);
    }
  }
  /// The class keeps its code.
  template <class S>
  void Unregister() {
    const auto code = FindCode<S>();
    std::erase_if(_serializers, [&](const auto& entry) { return entry.first == code; });
  }

  /// False, with nothing written, where no serializer takes the object.
  bool TrySerialize(const T* object, IWriter& writer) {
    return object && std::any_of(_serializers.begin(), _serializers.end(),
                                 [&](const auto& entry) { return entry.second(*object, writer); });
  }
  void Serialize(const T& newObject, IWriter& writer) override {
    if (!TrySerialize(&newObject, writer)) throw Engine::InvalidOperationError("No valid serializer found");
  }

  std::optional<std::uint8_t> FindCode(const T& object) const { return CodeOf(typeid(object)); }
  template <class S>
  std::optional<std::uint8_t> FindCode() const {
    return CodeOf(typeid(S));
  }

 private:
  using TypeSerializer = std::function<bool(const T&, IWriter&)>;

  std::optional<std::uint8_t> CodeOf(std::type_index type) const {
    const auto found = _types.find(type);
    return found == _types.end() ? std::nullopt : std::optional(found->second);
  }

  std::map<std::type_index, std::uint8_t> _types;
  std::vector<std::pair<std::uint8_t, TypeSerializer>> _serializers;
};

using TypedWriteSerializer = TypedWriteSerializerOf<INetworkShareable>;

}  // namespace Quarrow::IO

#pragma once

#include <functional>
#include <map>
#include <memory>
#include <typeindex>

#include "engine/core/Watched.h"
#include "framework/core/io/IReadParser.h"

namespace Quarrow::IO {

/// Reads objects of several classes, each known by the byte that stands before it. `T` is their common base.
template <class T>
class TypedReadParserOf final : public IReadParser<std::shared_ptr<T>> {
 public:
  template <std::derived_from<T> S>
  void Register(std::uint8_t code) {
    Register<S>(code, std::make_shared<NetworkShareableParser<S>>());
  }
  /// Takes the place of any parser under the same code.
  template <std::derived_from<T> S>
  void Register(std::uint8_t code, std::shared_ptr<IReadParser<S>> parser) {
    _types.insert_or_assign(typeid(S), code);
    _parsers.insert_or_assign(code,
                              [parser](IReader& reader) { return Engine::Make<S>(parser->Parse(reader)); });
  }
  template <class S>
  void Unregister() {
    if (const auto type = _types.find(typeid(S)); type != _types.end()) _parsers.erase(type->second);
  }

  /// False, with nothing read, where no class has the code.
  bool TryParse(std::uint8_t code, IReader& reader, std::shared_ptr<T>& object) {
    const auto parser = _parsers.find(code);
    object = parser == _parsers.end() ? nullptr : parser->second(reader);
    return parser != _parsers.end();
  }
  std::shared_ptr<T> Parse(std::uint8_t code, IReader& reader) {
    std::shared_ptr<T> object;
    if (!TryParse(code, reader, object)) throw Engine::InvalidOperationError("No valid parser found");
    return object;
  }
  std::shared_ptr<T> Parse(IReader& reader) override {
    const std::uint8_t code = reader.ReadByte();
    return Parse(code, reader);
  }

 private:
  std::map<std::type_index, std::uint8_t> _types;
  std::map<std::uint8_t, std::function<std::shared_ptr<T>(IReader&)>> _parsers;
};

using TypedReadParser = TypedReadParserOf<INetworkShareable>;

}  // namespace Quarrow::IO

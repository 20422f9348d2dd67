#pragma once

#include <string>
#include <string_view>

#include "engine/core/Callback.h"

namespace Quarrow::Base {

/// How an operation failed, handed to its callback. Without a code and a message it means success.
struct Error final {
  static constexpr char Separator = ':';

  /// For engineers.
  std::string Msg;
  std::string Detail;
  /// For the player: a text from the backend, and the key of a localised one that goes before it.
  std::string ClientMsg;
  std::string ClientLocalize;
  int Code = 0;

  Error() = default;
  explicit Error(int code) : Code(code) {}
  explicit Error(std::string msg, std::string detail = {}) : Msg(std::move(msg)), Detail(std::move(detail)) {}
  Error(int code, std::string msg, std::string detail = {})
      : Msg(std::move(msg)), Detail(std::move(detail)), Code(code) {}

  void SetData(int code, std::string msg, std::string detail);
  /// Leaves the texts for the player as they are.
  void Clear() { SetData(0, {}, {}); }

  bool HasError() const { return Code != 0 || !Msg.empty(); }
  static bool IsNullOrEmpty(const Error* error) { return !error || !error->HasError(); }
  static bool IsNullOrEmpty(const Error& error) { return !error.HasError(); }

  /// "code: message: detail", which `FromString` reads back where the message has no colon.
  std::string ToString() const;
  /// Accepts any text; one without a colon is the message.
  static Error FromString(std::string_view text);

  friend bool operator==(const Error&, const Error&) = default;
};

using ErrorDelegate = Engine::Callback<void(const Error&)>;

}  // namespace Quarrow::Base

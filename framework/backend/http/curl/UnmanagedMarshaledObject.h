#pragma once

#include <forward_list>
#include <memory>
#include <optional>
#include <string>

namespace Quarrow::Base {

/// Keeps the texts and bytes that a plain record points to.
class NativeCopies {
 public:
  /// The address of a copy, with a zero behind its end.
  const char* Add(const std::string& bytes) { return _copies.emplace_front(bytes).c_str(); }
  /// Null for what is absent.
  const char* Add(const std::optional<std::string>& bytes) { return bytes ? Add(*bytes) : nullptr; }

 private:
  std::forward_list<std::string> _copies;
};

/// Owns a record in the plain form that a transport reads, with everything that it points to, at an address
/// that doesn't move. `T` names that form `Native`, and writes it with `Native ToNative(NativeCopies&)
/// const`.
template <class T>
class UnmanagedMarshaledObject {
 public:
  using Native = typename T::Native;

  explicit UnmanagedMarshaledObject(const T& content) : _block(std::make_unique<Block>()) {
    _block->Record = content.ToNative(_block->Copies);
  }

  /// Null after `Dispose`.
  operator const Native*() const { return _block ? &_block->Record : nullptr; }
  void Dispose() { _block.reset(); }

 private:
  struct Block {
    NativeCopies Copies;
    Native Record;
  };
  std::unique_ptr<Block> _block;
};

}  // namespace Quarrow::Base

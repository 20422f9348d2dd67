#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "framework/attributes/Attr.h"

namespace Quarrow::ServerSync {

using Attributes::Attr;
using Attributes::AttrDic;

/// One change that the client asks of the backend: a name and a tree of arguments, with an id by which its
/// reply is found.
///
/// A command is a value. Its subclasses only know how to fill it and add no state, so the queue keeps a plain
/// copy; copies share the arguments.
class Command {
 public:
  static constexpr const char* AttrKeyName = "cmd";
  static constexpr const char* AttrKeyId = "cid";
  static constexpr const char* AttrKeyTimestamp = "ts";
  static constexpr const char* AttrKeyArguments = "args";
  static constexpr const char* AttrKeyUnique = "unique";
  static constexpr const char* AttrKeyAtomic = "atomic";

  explicit Command(std::string name, std::shared_ptr<Attr> arguments = nullptr, bool unique = false,
                   bool atomic = true);
  /// From what `ToAttr` wrote.
  explicit Command(const Attr& data) { FromAttr(data); }

  const std::string& GetId() const { return _id; }
  const std::string& GetName() const { return _name; }
  /// When it was made, by the server's clock.
  std::int64_t GetTimestamp() const { return _timestamp; }
  /// It replaces older commands of its name that still wait in the same packet.
  bool IsUnique() const { return _unique; }
  /// It may leave without a flush. One command that isn't atomic holds back its whole packet.
  bool IsAtomic() const { return _atomic; }
  /// Null where it has none.
  const std::shared_ptr<Attr>& GetArguments() const { return _arguments; }

  /// What travels to the backend.
  std::shared_ptr<AttrDic> ToRequestAttr() const;
  /// Everything: for diagnostics, and for a copy that differs.
  std::shared_ptr<AttrDic> ToAttr() const;
  void FromAttr(const Attr& data);
  std::string ToString() const;

 private:
  std::string _id;
  std::string _name;
  std::int64_t _timestamp = 0;
  bool _unique = false;
  bool _atomic = true;
  std::shared_ptr<Attr> _arguments;
};

}  // namespace Quarrow::ServerSync

#pragma once

#include <concepts>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"

namespace Quarrow::Attributes {

/// Changes trees by patches: lists of operations such as {"op": "replace", "path": "/cards/0/level", "value":
/// 3}, with "add", "remove", "replace", "move", "copy" and "test". "move" and "copy" take their node at
/// "from".
///
/// A path names a key or an index after each "/". Inside a key "~" is written "~0" and "/" is written "~".
///
/// Trees are changed in place. An operation is false where the path leads through a value; indices that are
/// no numbers throw a FormatError, and those outside a list throw where a list does.
class AttrPatcher final {
 public:
  /// False at the first operation that fails; those before it stay applied.
  bool Patch(const AttrList& patch, const std::shared_ptr<Attr>& data) const;

  bool Add(std::string_view path, std::shared_ptr<Attr> value, const std::shared_ptr<Attr>& data) const;
  bool Remove(std::string_view path, const std::shared_ptr<Attr>& data) const;
  bool Replace(std::string_view path, std::shared_ptr<Attr> value, const std::shared_ptr<Attr>& data) const;
  /// Leaves the node where it was when it can't be added at the path.
  bool Move(std::string_view origin, std::string_view path, const std::shared_ptr<Attr>& data) const;
  bool Copy(std::string_view origin, std::string_view path, const std::shared_ptr<Attr>& data) const;
  bool Test(std::string_view path, const std::shared_ptr<Attr>& value,
            const std::shared_ptr<Attr>& data) const;
  /// A new EMPTY node where there is nothing.
  std::shared_ptr<Attr> Get(std::string_view path, const std::shared_ptr<Attr>& data) const;

  /// The patch that turns one tree into the other.
  std::shared_ptr<AttrList> Diff(const std::shared_ptr<Attr>& origin, const std::shared_ptr<Attr>& to) const;

  std::shared_ptr<AttrDic> CreatePatchOperation(std::string_view key, std::string_view path,
                                                std::shared_ptr<Attr> value = nullptr) const;
  std::vector<std::string> SplitPath(std::string_view path) const;
  std::string AddPath(std::string_view path, std::string_view key) const;
  std::string AddPath(std::string_view path, std::integral auto index) const {
    return AddPath(path, std::to_string(index));
  }
};

}  // namespace Quarrow::Attributes

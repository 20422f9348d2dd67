#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Errors.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/IAttrParser.h"

namespace Quarrow::Attributes {

template <class T>
class FamilyParser;

/// Parses one type of a family.
template <class T>
class IChildParser : public IAttrObjParser<T> {
 public:
  virtual std::string GetName() const = 0;
  /// The family, for members that are of the family themselves. It outlives its children.
  virtual void SetParent(FamilyParser<T>* parent) = 0;
};

/// Reads {"type": …, "value": …}: the type names the child parser that reads the value.
template <class T>
class FamilyParser final : public IAttrObjParser<T> {
 public:
  explicit FamilyParser(std::vector<std::shared_ptr<IChildParser<T>>> children)
      : _children(std::move(children)) {
    for (const auto& child : _children) child->SetParent(this);
  }
  FamilyParser(const FamilyParser&) = delete;
  FamilyParser& operator=(const FamilyParser&) = delete;

  /// T's default for an absent or EMPTY node; throws for a type that no child has.
  T Parse(const std::shared_ptr<Attr>& data) override {
    if (Attr::IsNullOrEmpty(data)) return T();
    const auto family = data->AsDic();
    const auto type = family->template Get<std::string>("type");
    if (IChildParser<T>* child = GetChild(type)) return child->Parse(family->Get("value"));
    throw Engine::InvalidOperationError("No parser for type '" + type + "' found.");
  }
  /// Null where there is none.
  IChildParser<T>* GetChild(std::string_view type) const {
    for (const auto& child : _children) {
      if (child->GetName() == type) return child.get();
    }
    return nullptr;
  }

 private:
  std::vector<std::shared_ptr<IChildParser<T>>> _children;
};

}  // namespace Quarrow::Attributes

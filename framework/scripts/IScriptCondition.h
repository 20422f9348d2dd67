#pragma once

#include <memory>
#include <string>

namespace Quarrow::Attributes {
class Attr;
}

namespace Quarrow::ScriptEvents {

/// Selects named events.
class IScriptCondition {
 public:
  virtual ~IScriptCondition() = default;
  virtual bool Matches(const std::string& name, const std::shared_ptr<Attributes::Attr>& arguments) const = 0;
  /// For logs.
  virtual std::string ToString() const = 0;
};

/// Null for no condition.
using ScriptCondition = std::shared_ptr<const IScriptCondition>;

}  // namespace Quarrow::ScriptEvents

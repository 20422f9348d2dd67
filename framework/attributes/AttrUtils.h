#pragma once

#include <memory>
#include <optional>

#include "framework/attributes/Attr.h"
#include "framework/core/Error.h"

namespace Quarrow::Attributes::AttrUtils {

/// The failure that a reply of the backend reports under "error", or nothing. A reply may carry an error
/// without code and message: whether that is a failure is the caller's to say.
std::optional<Base::Error> GetError(const std::shared_ptr<Attr>& data);

}  // namespace Quarrow::Attributes::AttrUtils

#pragma once

#include <memory>
#include <string>

namespace Quarrow::Attributes {

class Attr;

/// For texts of which a part is worse than nothing. It reads as `JsonAttrParser` does, but a text that is
/// blank or cut off is a `FormatError` too.
std::shared_ptr<Attr> ParseWholeJson(std::string text);

}  // namespace Quarrow::Attributes

#pragma once

#include <memory>
#include <string>

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"
#include "framework/attributes/IStreamReader.h"

namespace Quarrow::Attributes {

/// What every reader of documents does with the current token. Calls need no namespace before the name:
/// `GetIntValue(reader, 0)`.
inline namespace StreamReaderExtensions {

/// To the end of the object or array that starts here; anything else is left as it is.
void SkipElement(IStreamReader& reader);
/// To the end of the object around the current token.
void SkipToObjectEnd(IStreamReader& reader);

// Numbers may also stand in texts. The default is for nulls, for what is no number, and for a number of
// another kind whose text doesn't fit: 2.0 reads as the int 2, while 2.5 and a Long give the default.
std::string GetStringValue(const IStreamReader& reader);
std::int32_t GetIntValue(const IStreamReader& reader, std::int32_t defaultValue = 0);
std::int64_t GetLongValue(const IStreamReader& reader, std::int64_t defaultValue = 0);
float GetFloatValue(const IStreamReader& reader, float defaultValue = 0);
double GetDoubleValue(const IStreamReader& reader, double defaultValue = 0);
/// True for the flag true only, not for texts or numbers.
bool GetBoolValue(const IStreamReader& reader);

/// The element that starts here as a tree; the reader stops on its last token. A text that is cut off gives
/// what there is of it, and null where there is nothing. Throws a FormatError for what is no element, and for
/// one nested deeper than `Attr::kMaxDepth`.
std::shared_ptr<Attr> ParseElement(IStreamReader& reader);
std::shared_ptr<AttrDic> ParseObject(IStreamReader& reader);
std::shared_ptr<AttrList> ParseArray(IStreamReader& reader);
std::shared_ptr<AttrValue> ParseValue(IStreamReader& reader);

}  // namespace StreamReaderExtensions
}  // namespace Quarrow::Attributes

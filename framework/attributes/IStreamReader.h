#pragma once

#include "framework/attributes/PlainValue.h"

namespace Quarrow::Attributes {

enum class StreamToken : int {
  None,  ///< before the first `Read` and after the end
  ObjectStart,
  PropertyName,
  ObjectEnd,
  ArrayStart,
  ArrayEnd,
  Int,
  Long,  ///< an integer that doesn't fit an Int
  Double,
  String,
  Boolean,
  Null
};

/// Walks a document token by token, forwards only:
///
///     reader.Read();                                  // to the object's start
///     while (reader.Read() && reader.GetToken() != StreamToken::ObjectEnd) {
///       const bool isId = reader.GetValue() == "Id";  // on the name
///       reader.Read();                                // to its value
///       if (isId) id = GetIntValue(reader, 0);
///       else SkipElement(reader);
///     }
///
/// The functions that read values, skip and build trees are in StreamReaderExtensions.h.
class IStreamReader {
 public:
  virtual ~IStreamReader() = default;

  virtual StreamToken GetToken() const = 0;
  /// Goes to the next token; false at the end of the text. Throws a FormatError for what is no token, and the
  /// reader is of no use afterwards.
  virtual bool Read() = 0;
  /// The name, text, number or flag of the token; EMPTY for others. Its text lives until the next `Read`.
  virtual PlainValue GetValue() const = 0;
};

/// Stands in for a document that isn't there.
class EmptyStreamReader final : public IStreamReader {
 public:
  StreamToken GetToken() const override { return StreamToken::None; }
  bool Read() override { return false; }
  PlainValue GetValue() const override { return {}; }
};

}  // namespace Quarrow::Attributes

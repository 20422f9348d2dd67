#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Errors.h"
#include "framework/attributes/StreamReaderExtensions.h"
#include "framework/core/math/Fix64.h"
#include "game/persistence/gamedata/AppVersion.h"

/// What the readers of the configuration's sheets share.
///
/// A sheet is an object of tables, a table an array of rows, and a row an object of plain values. Every
/// reader gets the stream on the first token of what it reads and leaves it on the last one. What it doesn't
/// know, or finds in a form that it doesn't expect, it skips whole.
namespace KT::Model::Persistence::Parsers::GameDataParsers {

using Quarrow::Attributes::IStreamReader;
using Quarrow::Attributes::StreamToken;
using namespace Quarrow::Attributes::StreamReaderExtensions;

/// A fault whose own words don't tell where it is. The message begins with the sheet and the table.
struct PlacedFault : Engine::FormatError {
  using FormatError::FormatError;
};
/// Throws the exception that is being handled again, with the name of a member around it where it needs one.
[[noreturn]] void RethrowWithin(const std::string& member);

/// To the next token. Throws at the end of the text: a document that was cut off is never taken for a whole
/// one.
void ReadNext(IStreamReader& reader);
/// The same; false on the token that ends the object or array.
inline bool ReadUntil(IStreamReader& reader, StreamToken end) {
  ReadNext(reader);
  return reader.GetToken() != end;
}

/// Throws the message where no object starts here.
void RequireObject(const IStreamReader& reader, const char* message);

/// The member's name on which the reader stands; empty for a null. Throws where it is no text.
std::string_view GetMemberName(const IStreamReader& reader);

inline bool IsContainerStart(StreamToken token) {
  return token == StreamToken::ObjectStart || token == StreamToken::ArrayStart;
}

/// Calls `read(name)` on the value of each member of the object that starts here; false skips the value.
template <class Read>
void ReadMembers(IStreamReader& reader, Read&& read) {
  if (reader.GetToken() != StreamToken::ObjectStart) return SkipElement(reader);
  while (ReadUntil(reader, StreamToken::ObjectEnd)) {
    const std::string name(GetMemberName(reader));
    ReadNext(reader);
    try {
      if (!read(std::string_view(name))) SkipElement(reader);
    } catch (...) {
      RethrowWithin(name);
    }
  }
}

/// Calls `read()` on each element of the array that starts here.
template <class Read>
void ReadElements(IStreamReader& reader, Read&& read) {
  if (reader.GetToken() != StreamToken::ArrayStart) return SkipElement(reader);
  while (ReadUntil(reader, StreamToken::ArrayEnd)) read();
}

/// Reads the row that starts here: `select(name)` for each member, then `read(selected)` on its value. False
/// where the element is no row, where its bounds exclude this version of the client, or once `read` gives
/// false. What was read until then stays read.
template <class Select, class Read>
bool ReadRow(IStreamReader& reader, std::string_view version, Select&& select, Read&& read) {
  using namespace Utils::Extensions::VersioningParserExtensions;
  if (reader.GetToken() != StreamToken::ObjectStart) {
    SkipElement(reader);
    return false;
  }
  while (ReadUntil(reader, StreamToken::ObjectEnd)) {
    const std::string_view name = GetMemberName(reader);
    const std::string_view bound = name == kMinVersionKey   ? kMinVersionKey
                                   : name == kMaxVersionKey ? kMaxVersionKey
                                                            : std::string_view();
    // The name ends with the next token.
    auto&& selected = select(name);
    ReadNext(reader);
    const bool isTaken = (bound.empty() || CheckVersion(reader, bound, version)) && read(selected);
    // Where a plain value was expected, an object or array still stands at its start.
    if (IsContainerStart(reader.GetToken())) SkipElement(reader);
    if (!isTaken) {
      SkipToObjectEnd(reader);
      return false;
    }
  }
  return true;
}

// Lists between commas. Empty parts are dropped, parts are not trimmed, and a part that is no number is a
// fault of the document.
std::vector<std::string> ParseStrings(std::string_view commaList);
std::vector<int> ParseInts(std::string_view commaList);
std::vector<float> ParseFloats(std::string_view commaList);
/// Whole numbers.
std::vector<Fix64> ParseFix64s(std::string_view commaList);

/// Every part between commas, without the blanks around it. Empty ones count: even the empty text has one.
std::vector<std::string> ParseTrimmedStrings(std::string_view commaList);

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers

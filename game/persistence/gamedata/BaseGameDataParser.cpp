/*
 * Helpers that the sheet parsers share: steps and checks on the reader, comma lists in one cell,
 * and faults that tell where they arose. A bad number in a list throws a `PlacedFault`, to which
 * `RethrowWithin` adds the names of the members around it.
 */
#include "game/persistence/gamedata/BaseGameDataParser.h"

#include "engine/core/Errors.h"
#include "framework/core/text/NumberText.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers {
namespace {

using Quarrow::Attributes::AttrValueType;
namespace NumberText = Quarrow::Utils::NumberText;

// Skips empty parts, so "1,,2" gives two entries and an empty text none. The entry type is
// whatever `convert` returns.
template <class Convert>
auto ParseList(std::string_view commaList, Convert&& convert) {
  std::vector<decltype(convert(commaList))> list;
  while (!commaList.empty()) {
    const std::string_view part = commaList.substr(0, commaList.find(','));
    if (!part.empty()) list.push_back(convert(part));
    // The part goes together with its comma. The last part has no comma, and the minimum keeps the
    // cut within the text.
    commaList.remove_prefix(std::min(part.size() + 1, commaList.size()));
  }
  return list;
}

template <class T>
T RequireNumber(std::optional<T> number, std::string_view text) {
  // The fault quotes at most 50 characters, so that a long cell doesn't flood the message.
  if (number) return *number;
  throw PlacedFault("'" + std::string(text.substr(0, 50)) + "' is no number that may stand in a list");
}

int ParseInt(std::string_view text) {
  return RequireNumber(NumberText::ParseInteger<int>(text), text);
}

}  // namespace

// Call it only inside a catch block, as a bare `throw` with no current exception ends the program.
// Each level puts its name in front, so a fault passing "Level" and then "rows" starts with "rows:
// Level: ". Exceptions of other kinds pass through unchanged.
void RethrowWithin(const std::string& member) {
  const auto within = [&member](const std::exception& fault) {
    return PlacedFault(member + ": " + fault.what());
  };
  try {
    throw;
  } catch (const PlacedFault& fault) {
    throw within(fault);
  } catch (const Engine::DuplicateKeyError& fault) {
    throw within(fault);
  } catch (const std::out_of_range& fault) {
    throw within(fault);
  }
}

// For places where more has to follow, so that a cut-off document throws instead of ending a loop
// quietly.
void ReadNext(IStreamReader& reader) {
  if (!reader.Read()) throw Engine::FormatError("The document ends too early");
}

void RequireObject(const IStreamReader& reader, const char* message) {
  if (reader.GetToken() != StreamToken::ObjectStart) throw Engine::FormatError(message);
}

std::string_view GetMemberName(const IStreamReader& reader) {
  const auto name = reader.GetValue();
  // An empty value is let through, as a name may be empty; a number or another kind of value
  // throws.
  if (name.GetType() != AttrValueType::STRING && !name.IsEmpty()) {
    throw Engine::FormatError("'" + name.ToString() + "' stands where a member's name is expected");
  }
  return name.GetText();
}

// Keeps spaces and drops empty parts: "a, b," gives "a" and " b".
std::vector<std::string> ParseStrings(std::string_view commaList) {
  return ParseList(commaList, [](std::string_view text) { return std::string(text); });
}

// Unlike `ParseStrings`, it keeps empty parts, so places in the list stay meaningful: "a, ,b"
// gives "a", "" and "b", and an empty text gives one empty string.
std::vector<std::string> ParseTrimmedStrings(std::string_view commaList) {
  std::vector<std::string> parts;
  for (std::size_t start = 0; start <= commaList.size();) {
    const std::size_t end = std::min(commaList.find(',', start), commaList.size());
    parts.emplace_back(NumberText::Trim(commaList.substr(start, end - start)));
    start = end + 1;
  }
  return parts;
}

std::vector<int> ParseInts(std::string_view commaList) {
  return ParseList(commaList, ParseInt);
}

std::vector<float> ParseFloats(std::string_view commaList) {
  return ParseList(commaList, [](std::string_view text) {
    return static_cast<float>(RequireNumber(NumberText::ParseDecimal(NumberText::Trim(text)), text));
  });
}

// The parts are read as whole numbers, as in `ParseInts`, and converted afterwards, so no rounding
// of fractions comes in.
std::vector<Fix64> ParseFix64s(std::string_view commaList) {
  return ParseList(commaList, [](std::string_view text) { return Fix64(ParseInt(text)); });
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers

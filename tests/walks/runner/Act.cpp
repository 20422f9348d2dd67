#include "tests/walks/runner/Act.h"

#include <charconv>

namespace Walks {

Act::Act(std::string_view line) {
  constexpr std::string_view kBlanks = " \t\r";
  while (true) {
    line.remove_prefix(std::min(line.size(), line.find_first_not_of(kBlanks)));
    if (line.empty() || line[0] == '#') break;
    std::string word;
    bool isQuoted = false;
    for (; !line.empty() && (isQuoted || kBlanks.find(line[0]) == kBlanks.npos); line.remove_prefix(1)) {
      if (line[0] == '"') {
        isQuoted = !isQuoted;
      } else {
        word += line[0];
      }
    }
    if (isQuoted) throw Failure("A quotation mark is missing");
    if (_verb.empty()) {
      _verb = std::move(word);
    } else {
      _words.push_back(std::move(word));
    }
  }
}

const std::string& Act::operator[](std::size_t place) const {
  if (place >= _words.size()) throw Failure("\"" + _verb + "\" needs more words; see tests/walks/README.md");
  return _words[place];
}

double Act::GetSeconds(std::size_t place) const {
  static const std::pair<char, double> kUnits[] = {{'s', 1}, {'m', 60}, {'h', 3600}, {'d', 86400}};
  const std::string_view word = (*this)[place];
  for (const auto& [unit, seconds] : kUnits) {
    if (!word.ends_with(unit)) continue;
    if (const auto count = ReadNumber(word.substr(0, word.size() - 1)); count >= 0) return *count * seconds;
  }
  throw Failure("\"" + std::string(word) + "\" is no duration such as 3s, 5m, 8h or 2d");
}

double Act::GetSeconds(std::size_t place, double otherwise) const {
  return place < _words.size() ? GetSeconds(place) : otherwise;
}

double Act::GetNumber(std::size_t place) const {
  const auto number = ReadNumber((*this)[place]);
  if (!number) throw Failure("\"" + (*this)[place] + "\" is no number");
  return *number;
}

std::optional<double> ReadNumber(std::string_view text) {
  double number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(number)) return std::nullopt;
  return number;
}

}  // namespace Walks

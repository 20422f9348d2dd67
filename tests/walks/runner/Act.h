#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace Walks {

/// A walk can't go on. The text says why, as one would tell the walk's author.
struct Failure : std::runtime_error {
  using runtime_error::runtime_error;
};

/// One line of a walk: a verb and its words. Quotation marks hold a text with blanks together, and "#" at the
/// beginning of a word starts a comment.
class Act {
 public:
  explicit Act(std::string_view line);

  /// Empty for a line without an act.
  const std::string& GetVerb() const { return _verb; }
  std::size_t GetCount() const { return _words.size(); }
  /// Fails where the line has no such word.
  const std::string& operator[](std::size_t place) const;
  /// A duration such as "0.5s", "3m", "8h" or "2d".
  double GetSeconds(std::size_t place) const;
  double GetSeconds(std::size_t place, double otherwise) const;
  double GetNumber(std::size_t place) const;

 private:
  std::string _verb;
  std::vector<std::string> _words;
};

/// No value unless the whole text is a number.
std::optional<double> ReadNumber(std::string_view text);

}  // namespace Walks

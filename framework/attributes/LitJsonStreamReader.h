#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "framework/attributes/AttrChild.h"
#include "framework/attributes/IStreamReader.h"

namespace Quarrow::Attributes {

/// Reads JSON as strictly as the standard wants it. Tokens before a mistake are given, then `Read` throws.
class LitJsonStreamReader final : public IStreamReader {
 public:
  explicit LitJsonStreamReader(const std::string& text);
  /// From UTF-8.
  explicit LitJsonStreamReader(std::span<const std::uint8_t> bytes);

  StreamToken GetToken() const override;
  bool Read() override;
  PlainValue GetValue() const override;

 private:
  struct Step {
    StreamToken Token;
    AttrChild Value;
  };

  std::vector<Step> _steps;
  /// One more than the index of the present step.
  std::size_t _next = 0;
  /// What is wrong behind the last step, if anything is.
  std::string _mistake;
};

}  // namespace Quarrow::Attributes

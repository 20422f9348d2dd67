#pragma once

#include "engine/core/Errors.h"
#include "framework/core/text/Format.h"

namespace KT::Utils::Extensions::StringExtensions {

/// A pattern that doesn't fit its values stays as it is.
template <class... T>
std::string WithFormat(std::string_view str, const T&... args) {
  try {
    return Quarrow::Utils::Format(str, args...);
  } catch (const Engine::FormatError&) {
    return std::string(str);
  }
}

/// Each of the further parts is one step of the path: its slashes are left out.
std::string JoinUrls(std::string baseUrl, const std::vector<std::string>& subUrls);

/// Only the word "true", in any case and between any blanks.
bool ToBool(std::string_view str);

}  // namespace KT::Utils::Extensions::StringExtensions

#pragma once

#include <string>
#include <string_view>

/// Tokens and session ids. The books hold their digests only.
namespace Server::Secrets {

/// 128 bits from the system's secure source, as text.
std::string Make();
/// SHA-256, in hexadecimal digits.
std::string Digest(std::string_view secret);
/// The empty secret matches nothing.
bool Matches(std::string_view secret, std::string_view digest);

}  // namespace Server::Secrets

#pragma once

#include <cstdint>
#include <string>

/// Numbers that nobody should foresee, unlike those of `XRandom`. For the main thread.
namespace Quarrow::Utils::RandomUtils {

// One generator serves everything that is not a secret. It seeds itself from the device when first used.
void Init();
void InitRandomSeed();
std::int32_t GetRandomSeed();

std::uint32_t GenerateUint();
int Range(int minInclusive, int maxExclusive);
float Range(float minInclusive, float maxInclusive);
/// The server's time in seconds, with 31 random bits below it.
std::uint64_t GenerateUserId();

// From the operating system's secure source.

/// A random UUID: 32 digits with "N", in groups joined by "-" with "D", those in braces with "B" and in
/// parentheses with "P".
std::string GetUuid(char format = 'D');
/// The secret by which an account logs in.
std::string GenerateSecurityToken();
std::string GenerateClientToken();

}  // namespace Quarrow::Utils::RandomUtils

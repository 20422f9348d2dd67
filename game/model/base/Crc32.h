/*
 * Computes a CRC one byte at a time through a table that the constructor fills for the chosen
 * polynomial. `HashCore` carries the state in `_hash` from piece to piece, and the result is its
 * complement. `Initialize` must come before an unrelated text when an object is used again.
 */
#pragma once

#include <array>
#include <cstdint>
#include <span>

namespace KT::Model::Game::Base {

/// A reflected CRC of 32 bits over bytes that may come in pieces. By default it is the one of IEEE 802.3.
class Crc32 {
 public:
  using Bytes = std::span<const std::uint8_t>;
  static constexpr std::uint32_t DefaultPolynomial = 0xEDB88320;
  static constexpr std::uint32_t DefaultSeed = 0xFFFFFFFF;
  static constexpr int HashSize = 32;

  constexpr explicit Crc32(std::uint32_t polynomial = DefaultPolynomial, std::uint32_t seed = DefaultSeed)
      : _seed(seed), _hash(seed) {
    for (std::uint32_t byte = 0; byte < _table.size(); byte++) {
      std::uint32_t entry = byte;
      // Eight steps, lowest bit first, since the CRC is reflected. Entry 128 is shifted down to 1
      // in seven steps and becomes the polynomial itself in the eighth.
      for (int bit = 0; bit < 8; bit++) entry = entry >> 1 ^ (entry & 1 ? polynomial : 0);
      _table[byte] = entry;
    }
  }

  void Initialize() { _hash = _seed; }
  void HashCore(Bytes bytes) {
    for (const std::uint8_t byte : bytes) _hash = _table[(_hash ^ byte) & 0xFF] ^ _hash >> 8;
  }
  /// The highest byte first.
  std::array<std::uint8_t, 4> HashFinal() const {
    // The complement is taken on a copy, so `_hash` stays as it is and more bytes may still
    // follow.
    const auto byte = [this](int shift) { return static_cast<std::uint8_t>(~_hash >> shift); };
    return {byte(24), byte(16), byte(8), byte(0)};
  }

  static std::uint32_t Compute(Bytes buffer) { return Compute(DefaultSeed, buffer); }
  static std::uint32_t Compute(std::uint32_t seed, Bytes buffer) {
    return Compute(DefaultPolynomial, seed, buffer);
  }
  // The seed is the raw state before the first byte, not a finished CRC. To go on from an earlier
  // result, pass its complement. Each call builds the whole table anew.
  static std::uint32_t Compute(std::uint32_t polynomial, std::uint32_t seed, Bytes buffer) {
    Crc32 crc(polynomial, seed);
    crc.HashCore(buffer);
    return ~crc._hash;
  }

 private:
  std::array<std::uint32_t, 256> _table{};
  std::uint32_t _seed;
  std::uint32_t _hash;
};

}  // namespace KT::Model::Game::Base

#include "game/battle/sim/DeterministicRandomController.h"

#include <openssl/evp.h>

#include "engine/core/Errors.h"

namespace Game::DeterministicBattle::Controller {

void DeterministicRandomController::Init(std::string_view seed) {
  // As ASCII: what is no such character counts as a question mark, however many bytes it takes here.
  std::string text;
  for (const char letter : seed) {
    const auto byte = static_cast<unsigned char>(letter);
    if (byte < 0x80) {
      text += letter;
    } else if (byte >= 0xC0) {
      text += byte >= 0xF0 ? "??" : "?";
    }
  }
  unsigned char digest[EVP_MAX_MD_SIZE];
  if (EVP_Digest(text.data(), text.size(), digest, nullptr, EVP_md5(), nullptr) != 1) {
    throw Engine::InvalidOperationError("The seed of the battle has no digest");
  }
  Init(std::uint32_t{digest[0]} | std::uint32_t{digest[1]} << 8 | std::uint32_t{digest[2]} << 16 |
       std::uint32_t{digest[3]} << 24);
}

void DeterministicRandomController::Init(std::uint32_t seed) {
  _matchSeed = seed;
  _rand.emplace(seed);
}

void DeterministicRandomController::Reset() {
  _rand.reset();
  _matchSeed = 0;
}

int DeterministicRandomController::GetInt(int startIncluded, int endNotIncluded) {
  if (!_rand) Init(kDefaultSeed);
  return _rand->Range(startIncluded, endNotIncluded);
}

}  // namespace Game::DeterministicBattle::Controller

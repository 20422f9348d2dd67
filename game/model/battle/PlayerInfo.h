#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Quarrow::IO {
class IReader;
class IWriter;
}  // namespace Quarrow::IO

/// What describes a player of a battle. A list travels with its count in one byte.
namespace Game::DeterministicBattle::Info {

using Quarrow::IO::IReader;
using Quarrow::IO::IWriter;

/// A card of a deck, by its id in the game data.
struct Card {
  int ID = 0;
  int Level = 0;

  bool IsValid() const { return ID != 0 && Level != 0; }
  void Serialize(IWriter& writer) const;
  void Deserialize(IReader& reader);
  friend bool operator==(const Card&, const Card&) = default;
};

struct PlayerDeck {
  std::vector<Card> Cards;

  void Serialize(IWriter& writer) const;
  void Deserialize(IReader& reader);
};

/// A tower that the player brings, by its id in the game data.
struct Defense {
  std::string ID;
  int Level = 0;

  void Serialize(IWriter& writer) const;
  void Deserialize(IReader& reader);
  friend bool operator==(const Defense&, const Defense&) = default;
};

struct PlayerInfo {
  std::uint64_t ID = 0;
  std::string Name;
  /// The castle's level.
  int Level = 0;
  PlayerDeck Deck;
  /// By slot.
  std::vector<Defense> Defenses;
  std::string League;
  int Trophies = 0;
  /// Added to the mana that a side starts with.
  int ExtraMana = 0;
  std::string MatchID;
  int AllianceIcon = 0;
  std::string AllianceName;
  /// Only of an opponent in a duel: the extra mana that the host gives the player here. It may differ from
  /// what the player has by now. An older backend doesn't tell it.
  std::optional<int> OwnExtraMana;

  void Serialize(IWriter& writer) const;
  void Deserialize(IReader& reader);
  /// For logs.
  std::string ToString() const;
};

}  // namespace Game::DeterministicBattle::Info

#pragma once

#include <cstdint>

/// What players do in a battle. The same record is asked for, applied and told of.
namespace Game::DeterministicBattle::Info {

/// A card that brings dragons.
struct DroppedCard {
  int UnitModelID = 0;
  int LaneID = 0;
  int Column = 0;
  int TeamIdx = 0;
  int UnitLevel = 0;
  /// -1 unless it is played through a mirror card.
  int MirrorModelID = -1;
};

struct DroppedSpellCard {
  int UnitModelID = 0;
  int PosX = 0;
  /// May be a castle's index.
  int PosY = 0;
  int TeamIdx = 0;
  int NetworkInstanceID = 0;
  int UnitLevel = 0;
  int MirrorModelID = -1;
  bool HasParent = false;
  bool TargetingCastle = false;
};

struct ActivateDefenseInfo {
  int TeamIdx = 0;
  /// Among the towers that the player brought.
  int DefenseIdx = 0;
  int DefenseSlot = 0;
};

struct EmoteInfo {
  int TeamIdx = 0;
  int EmoteID = 0;
};

}  // namespace Game::DeterministicBattle::Info

// The same, recorded.
namespace Game::DeterministicBattle::Test {

/// Of a card of either kind.
struct DropInfo {
  int DeployTurn = 0;
  int CardID = 0;
  /// For a spell the y of its target, or a castle's index.
  int Lane = 0;
  /// For a spell the x of its target.
  int Column = 0;
  std::uint8_t Team = 0;
  std::uint8_t UnitLevel = 0;
  /// -1 when the card is not played through a mirror card.
  int MirrorCardID = -1;
  bool IsSpell = false;

  Info::DroppedCard GetCard() const {
    return {.UnitModelID = CardID,
            .LaneID = Lane,
            .Column = Column,
            .TeamIdx = Team,
            .UnitLevel = UnitLevel,
            .MirrorModelID = MirrorCardID};
  }
  Info::DroppedSpellCard GetSpell() const {
    return {.UnitModelID = CardID,
            .PosX = Column,
            .PosY = Lane,
            .TeamIdx = Team,
            .UnitLevel = UnitLevel,
            .MirrorModelID = MirrorCardID};
  }
};

struct ActivatedDefenseInfo {
  int DeployTurn = 0;
  std::uint8_t TeamIdx = 0;
  int DefenseIdx = 0;
  std::uint8_t DefenseSlot = 0;

  Info::ActivateDefenseInfo GetDefense() const { return {TeamIdx, DefenseIdx, DefenseSlot}; }
};

}  // namespace Game::DeterministicBattle::Test

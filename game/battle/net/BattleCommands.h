#pragma once

#include "framework/realtime/lockstep/LockstepCommandFactory.h"
#include "game/model/battle/Actions.h"

/// Everything that a player can do to a battle. What is small travels in one byte, and comes back from it.
namespace Game::Network::Commands {

using DeterministicBattle::Info::ActivateDefenseInfo;
using DeterministicBattle::Info::DroppedCard;
using DeterministicBattle::Info::DroppedSpellCard;
using DeterministicBattle::Info::EmoteInfo;
using Quarrow::IO::IReader;
using Quarrow::IO::IWriter;
using Quarrow::Lockstep::LockstepCommand;

/// Deploys a dragon card.
struct AddCardToMapCommand final : LockstepCommand<AddCardToMapCommand> {
  static constexpr std::uint8_t Code = 1;

  AddCardToMapCommand() = default;
  explicit AddCardToMapCommand(const DroppedCard& card);
  DroppedCard GetCard() const;
  void Deserialize(IReader& reader) override;
  void Serialize(IWriter& writer) const override;

  std::uint8_t TeamIdx = 0;
  std::uint8_t Lane = 0;
  std::uint8_t Column = 0;
  std::uint8_t Level = 0;
  std::int32_t CardID = 0;
  /// -1 unless it is played through a mirror card.
  std::int32_t MirrorCardID = -1;
};

struct AddSpellCardToMapCommand final : LockstepCommand<AddSpellCardToMapCommand> {
  static constexpr std::uint8_t Code = 2;

  AddSpellCardToMapCommand() = default;
  explicit AddSpellCardToMapCommand(const DroppedSpellCard& card);
  DroppedSpellCard GetCard() const;
  void Deserialize(IReader& reader) override;
  void Serialize(IWriter& writer) const override;

  std::uint8_t TeamIdx = 0;
  std::int32_t PosX = 0;
  /// May be a castle's index.
  std::int32_t PosY = 0;
  std::uint8_t Level = 0;
  std::int32_t CardID = 0;
  std::int32_t MirrorCardID = -1;
};

/// Puts a tower into its slot.
struct ActivateDefenseCommand final : LockstepCommand<ActivateDefenseCommand> {
  static constexpr std::uint8_t Code = 3;

  ActivateDefenseCommand() = default;
  explicit ActivateDefenseCommand(const ActivateDefenseInfo& defense);
  ActivateDefenseInfo GetDefense() const { return {TeamIdx, DefenseIdx, DefenseSlot}; }
  void Deserialize(IReader& reader) override;
  void Serialize(IWriter& writer) const override;

  std::uint8_t TeamIdx = 0;
  /// Among the towers that the player brought.
  std::uint8_t DefenseIdx = 0;
  std::uint8_t DefenseSlot = 0;
};

/// Changes nothing in the battle.
struct AddEmoteCommand final : LockstepCommand<AddEmoteCommand> {
  static constexpr std::uint8_t Code = 4;

  AddEmoteCommand() = default;
  explicit AddEmoteCommand(const EmoteInfo& emote);
  EmoteInfo GetEmote() const { return {TeamIdx, EmoteID}; }
  void Deserialize(IReader& reader) override;
  void Serialize(IWriter& writer) const override;

  std::uint8_t TeamIdx = 0;
  std::uint8_t EmoteID = 0;
};

/// Under the codes by which everybody knows them.
void RegisterBattleCommands(Quarrow::Lockstep::LockstepCommandFactory& factory);

}  // namespace Game::Network::Commands

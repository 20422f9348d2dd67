/*
 * Packs a player's action into narrow fields, writes and reads those fields, and widens them again
 * into the action's own struct. A sender builds a command from the action and calls Serialize; a
 * receiver starts from a default-made command, fills it with Deserialize and unpacks it. No field
 * names are written, so the order of the calls is the format, and both methods of a command have
 * to change together.
 */
#include "game/battle/net/BattleCommands.h"

namespace Game::Network::Commands {
namespace {

// Keeps the low eight bits without a check: 3 stays 3, but 256 turns into 0 and -1 into 255. Only
// values from 0 to 255 survive the trip.
std::uint8_t ToByte(int value) {
  return static_cast<std::uint8_t>(value);
}

}  // namespace

AddCardToMapCommand::AddCardToMapCommand(const DroppedCard& card)
    : TeamIdx(ToByte(card.TeamIdx)),
      Lane(ToByte(card.LaneID)),
      Column(ToByte(card.Column)),
      Level(ToByte(card.UnitLevel)),
      CardID(card.UnitModelID),
      MirrorCardID(card.MirrorModelID) {}

DroppedCard AddCardToMapCommand::GetCard() const {
  return {.UnitModelID = CardID,
          .LaneID = Lane,
          .Column = Column,
          .TeamIdx = TeamIdx,
          .UnitLevel = Level,
          .MirrorModelID = MirrorCardID};
}

// MirrorCardID comes before CardID, the reverse of the spell command. Both are 32-bit, so a swap
// on one side would raise no error here and would just exchange the two cards.
void AddCardToMapCommand::Deserialize(IReader& reader) {
  TeamIdx = reader.ReadByte();
  Lane = reader.ReadByte();
  Column = reader.ReadByte();
  Level = reader.ReadByte();
  MirrorCardID = reader.ReadInt32();
  CardID = reader.ReadInt32();
}

void AddCardToMapCommand::Serialize(IWriter& writer) const {
  writer.Write(TeamIdx);
  writer.Write(Lane);
  writer.Write(Column);
  writer.Write(Level);
  writer.Write(MirrorCardID);
  writer.Write(CardID);
}

AddSpellCardToMapCommand::AddSpellCardToMapCommand(const DroppedSpellCard& card)
    : TeamIdx(ToByte(card.TeamIdx)),
      PosX(card.PosX),
      PosY(card.PosY),
      Level(ToByte(card.UnitLevel)),
      CardID(card.UnitModelID),
      MirrorCardID(card.MirrorModelID) {}

DroppedSpellCard AddSpellCardToMapCommand::GetCard() const {
  return {.UnitModelID = CardID,
          .PosX = PosX,
          .PosY = PosY,
          .TeamIdx = TeamIdx,
          .UnitLevel = Level,
          .MirrorModelID = MirrorCardID};
}

// The position is read as two full 32-bit numbers, where a unit's Lane and Column take a byte
// each.
void AddSpellCardToMapCommand::Deserialize(IReader& reader) {
  TeamIdx = reader.ReadByte();
  PosX = reader.ReadInt32();
  PosY = reader.ReadInt32();
  Level = reader.ReadByte();
  CardID = reader.ReadInt32();
  MirrorCardID = reader.ReadInt32();
}

void AddSpellCardToMapCommand::Serialize(IWriter& writer) const {
  writer.Write(TeamIdx);
  writer.Write(PosX);
  writer.Write(PosY);
  writer.Write(Level);
  writer.Write(CardID);
  writer.Write(MirrorCardID);
}

ActivateDefenseCommand::ActivateDefenseCommand(const ActivateDefenseInfo& defense)
    : TeamIdx(ToByte(defense.TeamIdx)),
      DefenseIdx(ToByte(defense.DefenseIdx)),
      DefenseSlot(ToByte(defense.DefenseSlot)) {}

void ActivateDefenseCommand::Deserialize(IReader& reader) {
  TeamIdx = reader.ReadByte();
  DefenseIdx = reader.ReadByte();
  DefenseSlot = reader.ReadByte();
}

void ActivateDefenseCommand::Serialize(IWriter& writer) const {
  writer.Write(TeamIdx);
  writer.Write(DefenseIdx);
  writer.Write(DefenseSlot);
}

AddEmoteCommand::AddEmoteCommand(const EmoteInfo& emote)
    : TeamIdx(ToByte(emote.TeamIdx)), EmoteID(ToByte(emote.EmoteID)) {}

void AddEmoteCommand::Deserialize(IReader& reader) {
  TeamIdx = reader.ReadByte();
  EmoteID = reader.ReadByte();
}

void AddEmoteCommand::Serialize(IWriter& writer) const {
  writer.Write(TeamIdx);
  writer.Write(EmoteID);
}

// Ties each code to the type that is made for it. ReadConfirmedTurns relies on the same
// registration, so a code that moves to another type changes how stored battles are read.
void RegisterBattleCommands(Quarrow::Lockstep::LockstepCommandFactory& factory) {
  factory.Register<AddCardToMapCommand>(AddCardToMapCommand::Code);
  factory.Register<AddSpellCardToMapCommand>(AddSpellCardToMapCommand::Code);
  factory.Register<ActivateDefenseCommand>(ActivateDefenseCommand::Code);
  factory.Register<AddEmoteCommand>(AddEmoteCommand::Code);
}

}  // namespace Game::Network::Commands

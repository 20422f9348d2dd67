#include "game/battle/net/BattleCommands.h"

namespace Game::Network::Commands {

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

void AddEmoteCommand::Deserialize(IReader& reader) {
  TeamIdx = reader.ReadByte();
  EmoteID = reader.ReadByte();
}

void AddEmoteCommand::Serialize(IWriter& writer) const {
  writer.Write(TeamIdx);
  writer.Write(EmoteID);
}

void RegisterBattleCommands(Quarrow::Lockstep::LockstepCommandFactory& factory) {
  factory.Register<AddCardToMapCommand>(AddCardToMapCommand::Code);
  factory.Register<AddSpellCardToMapCommand>(AddSpellCardToMapCommand::Code);
  factory.Register<ActivateDefenseCommand>(ActivateDefenseCommand::Code);
  factory.Register<AddEmoteCommand>(AddEmoteCommand::Code);
}

}  // namespace Game::Network::Commands

/*
 * Writes a player with deck and towers to a binary stream, reads it back and prints it for people.
 * The stream holds bare values without names or a version, so each `Deserialize` must read the
 * same types in the same order as its `Serialize` writes them. A field that is added, moved or
 * widened on one side has to change on the other too, and data stored earlier no longer fits.
 */
#include "game/model/battle/PlayerInfo.h"

#include "framework/core/io/IReader.h"
#include "framework/core/io/IWriter.h"
#include "framework/core/text/StringUtils.h"

namespace Game::DeterministicBattle::Info {
namespace {

template <class T>
void WriteList(IWriter& writer, const std::vector<T>& list) {
  // The count goes out as a single byte; without this check 256 elements would be written with a
  // count of 0 and the reader would take them for the next fields. Whatever the caller wrote
  // before the list is already in the stream when this throws.
  if (list.size() > 255) throw Engine::ArgumentError("A player can't have more than 255 cards or towers");
  writer.Write(static_cast<std::uint8_t>(list.size()));
  for (const T& element : list) element.Serialize(writer);
}

template <class T>
void ReadList(IReader& reader, std::vector<T>& list) {
  // Replaces what the list held, so an object can be read into again, and a count of 0 leaves it
  // empty.
  list.assign(reader.ReadByte(), T());
  for (T& element : list) element.Deserialize(reader);
}

template <class T>
std::string ListToString(const std::vector<T>& list) {
  std::vector<std::string> texts;
  for (const T& element : list)
    texts.push_back(Quarrow::Utils::Format("{{ id: {0}, level: {1}}}", element.ID, element.Level));
  return "[" + Quarrow::Utils::StringUtils::Join(texts, ",\n") + "]";
}

}  // namespace

void Card::Serialize(IWriter& writer) const {
  writer.Write(std::int32_t{ID});
  // The braces fix the type that is written and don't compile if the field becomes wider than 32
  // bits.
  writer.Write(std::int32_t{Level});
}

void Card::Deserialize(IReader& reader) {
  ID = reader.ReadInt32();
  Level = reader.ReadInt32();
}

void PlayerDeck::Serialize(IWriter& writer) const {
  WriteList(writer, Cards);
}

void PlayerDeck::Deserialize(IReader& reader) {
  ReadList(reader, Cards);
}

void Defense::Serialize(IWriter& writer) const {
  writer.Write(std::string_view(ID));
  writer.Write(std::int32_t{Level});
}

void Defense::Deserialize(IReader& reader) {
  ID = reader.ReadString();
  Level = reader.ReadInt32();
}

void PlayerInfo::Serialize(IWriter& writer) const {
  // Here the type of the field itself picks the overload, so it has to stay in step with
  // `ReadUInt64` in `Deserialize`.
  writer.Write(ID);
  writer.Write(std::string_view(Name));
  writer.Write(std::int32_t{Level});
  Deck.Serialize(writer);
  WriteList(writer, Defenses);
  writer.Write(std::string_view(League));
  writer.Write(std::int32_t{Trophies});
  writer.Write(std::string_view(MatchID));
  writer.Write(std::int32_t{ExtraMana});
  writer.Write(std::int32_t{AllianceIcon});
  writer.Write(std::string_view(AllianceName));
}

void PlayerInfo::Deserialize(IReader& reader) {
  ID = reader.ReadUInt64();
  Name = reader.ReadString();
  Level = reader.ReadInt32();
  // The deck and the towers each bring their own count, which is how the reader finds where
  // `League` begins.
  Deck.Deserialize(reader);
  ReadList(reader, Defenses);
  League = reader.ReadString();
  Trophies = reader.ReadInt32();
  MatchID = reader.ReadString();
  ExtraMana = reader.ReadInt32();
  AllianceIcon = reader.ReadInt32();
  AllianceName = reader.ReadString();
}

std::string PlayerInfo::ToString() const {
  return Quarrow::Utils::Format(
      "id: {0},\nname: {1},\nlevel: {2},\nDeck: {3},\nDefenses: {4},\nleague: {5},\ntrophies: {6},\n"
      "match_id: {7},\nextra_mana: {8},\nalliance_icon: {9},\nalliance_name: {10}",
      ID, Name, Level, ListToString(Deck.Cards), ListToString(Defenses), League, Trophies, MatchID, ExtraMana,
      AllianceIcon, AllianceName);
}

}  // namespace Game::DeterministicBattle::Info

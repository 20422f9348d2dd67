/*
 * Puts options, events, properties and lists of actors into a message and takes them out again.
 * The functions come in pairs, and a reader must take the fields in the order and width in which
 * its partner wrote them. Content that may be text or something else stands behind a flag, true
 * for text, by which the reader picks the type.
 */
#include "engine/net/rooms/RoomProtocol.h"

namespace Engine::RoomProtocol {

void WriteActors(WireWriter& writer, const std::vector<int>& actors) {
  writer.WriteBlock(std::vector<std::uint8_t>(actors.begin(), actors.end()));
}

std::vector<int> ReadActors(WireReader& reader) {
  const auto actors = reader.ReadBlock();
  // A byte tells 256 actors apart, so a longer list would have to repeat some.
  if (actors.size() > 256) throw FormatError("No room has so many actors");
  return {actors.begin(), actors.end()};
}

void WriteOptions(WireWriter& writer, const RoomOptions& options) {
  writer.WriteFlag(options.IsVisible).WriteFlag(options.IsOpen).Write(options.MaxPlayers);
  writer.Write<std::int32_t>(options.EmptyRoomTtl);
}

RoomOptions ReadOptions(WireReader& reader) {
  // Braces evaluate their members from left to right, so these reads follow the order in
  // WriteOptions. Options that don't travel keep their defaults.
  return {.IsVisible = reader.ReadFlag(),
          .IsOpen = reader.ReadFlag(),
          .MaxPlayers = reader.Read<std::uint8_t>(),
          .EmptyRoomTtl = reader.Read<std::int32_t>()};
}

void WriteEvent(WireWriter& writer, std::uint8_t code, const RoomEventContent& content) {
  const auto* text = std::get_if<std::string>(&content);
  writer.Write(code).WriteFlag(text != nullptr);
  if (text) {
    writer.WriteText(*text);
  } else {
    writer.WriteBlock(std::get<std::vector<std::uint8_t>>(content));
  }
}

RoomEvent ReadEvent(WireReader& reader, int sender) {
  const auto code = reader.Read<std::uint8_t>();
  if (reader.ReadFlag()) return {code, reader.ReadText(), sender};
  const auto bytes = reader.ReadBlock();
  return {code, std::vector<std::uint8_t>(bytes.begin(), bytes.end()), sender};
}

void WriteProperty(WireWriter& writer, std::string_view key, const RoomProperty& value) {
  const auto* text = std::get_if<std::string>(&value);
  writer.WriteText(key).WriteFlag(text != nullptr);
  if (text) {
    writer.WriteText(*text);
  } else {
    writer.Write(std::get<std::int32_t>(value));
  }
}

std::pair<std::string, RoomProperty> ReadProperty(WireReader& reader) {
  std::string key = reader.ReadText();
  if (reader.ReadFlag()) return {std::move(key), reader.ReadText()};
  return {std::move(key), reader.Read<std::int32_t>()};
}

}  // namespace Engine::RoomProtocol

#include "framework/realtime/lockstep/LockstepMessages.h"

#include "framework/attributes/JsonAttrParser.h"
#include "framework/attributes/JsonAttrSerializer.h"

namespace Quarrow::Lockstep {

void ClientSetupMessage::Deserialize(IO::IReader& reader) {
  Config.Deserialize(reader);
  GameParams.Deserialize(reader);
}

void ClientSetupMessage::Serialize(IO::IWriter& writer) const {
  Config.Serialize(writer);
  GameParams.Serialize(writer);
}

void PlayerReadyMessage::Deserialize(IO::IReader& reader) {
  PlayerId = reader.ReadString();
  CurrentTurn = reader.ReadInt32();
  Version = reader.ReadString();
}

void PlayerReadyMessage::Serialize(IO::IWriter& writer) const {
  writer.Write(std::string_view(PlayerId));
  writer.Write(CurrentTurn);
  writer.Write(std::string_view(Version));
}

void ClientStartMessage::Deserialize(IO::IReader& reader) {
  ServerTimestamp = reader.ReadInt32();
  StartTime = reader.ReadInt32();
  PlayerIds = IO::ReadArray<std::string>(reader, [](IO::IReader& from) { return from.ReadString(); });
}

void ClientStartMessage::Serialize(IO::IWriter& writer) const {
  writer.Write(ServerTimestamp);
  writer.Write(StartTime);
  IO::WriteArray(writer, PlayerIds,
                 [](const std::string& id, IO::IWriter& to) { to.Write(std::string_view(id)); });
}

void ClientChangedConnectionStatusMessage::Deserialize(IO::IReader& reader) {
  CliendId = reader.ReadByte();
  Connected = reader.ReadBoolean();
}

void ClientChangedConnectionStatusMessage::Serialize(IO::IWriter& writer) const {
  writer.Write(CliendId);
  writer.Write(Connected);
}

void AttrMessage::Deserialize(IO::IReader& reader) {
  Data = nullptr;
  const std::int32_t length = reader.ReadInt32();
  if (length == 0) return;
  const std::vector<std::uint8_t> text = reader.ReadBytes(length);
  if (text.size() != static_cast<std::size_t>(length))
    throw Engine::FormatError("A text is shorter than it says");
  Data = Attributes::JsonAttrParser().Parse(text);
}

void AttrMessage::Serialize(IO::IWriter& writer) const {
  const auto text = Data ? Attributes::JsonAttrSerializer().Serialize(*Data) : std::vector<std::uint8_t>();
  const auto length = static_cast<std::int32_t>(text.size());
  writer.Write(length);
  writer.Write(text, length);
}

}  // namespace Quarrow::Lockstep

#include "framework/realtime/transport/NetworkMessage.h"

#include "framework/core/math/CryptographyUtils.h"
#include "framework/core/text/Format.h"

namespace Quarrow::Network {

std::int32_t NetworkMessageData::GetHashCode() const {
  using Utils::CryptographyUtils::HashCombine;
  return HashCombine(HashCombine(HashCombine(0, MessageType), Unreliable), ClientId);
}

std::string NetworkMessageData::ToString() const {
  return Utils::Format("[NetworkMessageData MessageType={0} Unreliable={1} ClientId={2}]", MessageType,
                       Unreliable, ClientId);
}

void NetworkMessageSenderExtensions::SendMessage(INetworkMessageSender& sender,
                                                 const NetworkMessageData& data,
                                                 const INetworkShareable& object) {
  const std::unique_ptr<INetworkMessage> message = sender.CreateMessage(data);
  object.Serialize(message->GetWriter());
  message->Send();
}

void NetworkMessageSenderExtensions::SendMessage(INetworkMessageSender& sender,
                                                 const NetworkMessageData& data,
                                                 std::span<const std::uint8_t> body) {
  const std::unique_ptr<INetworkMessage> message = sender.CreateMessage(data);
  message->GetWriter().Write(body, static_cast<std::int32_t>(body.size()));
  message->Send();
}

}  // namespace Quarrow::Network

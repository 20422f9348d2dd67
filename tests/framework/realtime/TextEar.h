#pragma once

#include "engine/core/Watched.h"
#include "framework/realtime/transport/INetworkClient.h"
#include "framework/realtime/transport/INetworkServer.h"

namespace Quarrow::Network {

/// Writes down what a transport tells: "+1" and "-1" for a client that comes and goes, "[7 from 1: text]" for
/// a message of type 7 whose body is a text, and errors with their code.
class TextEar final : public INetworkMessageReceiver,
                      public INetworkClientDelegate,
                      public INetworkServerDelegate,
                      public Engine::Watched {
 public:
  template <class Transport>
  explicit TextEar(Transport& transport) {
    transport.AddDelegate(this);
    transport.RegisterReceiver(this);
  }

  void OnMessageReceived(const NetworkMessageData& data, IReader& reader) override {
    Log += "[" + std::to_string(data.MessageType) + " from " + std::to_string(data.ClientId) + ": " +
           reader.ReadString() + "] ";
  }
  void OnMessageReceived(const NetworkMessageData&) override {}
  void OnClientConnected() override { Log += "connected "; }
  void OnClientDisconnected() override { Log += "disconnected "; }
  void OnServerStarted() override { Log += "started "; }
  void OnServerStopped() override { Log += "stopped "; }
  void OnClientConnected(std::uint8_t id) override { Log += "+" + std::to_string(id) + " "; }
  void OnClientDisconnected(std::uint8_t id) override { Log += "-" + std::to_string(id) + " "; }
  void OnNetworkError(const Base::Error& error) override {
    Log += "(" + std::to_string(error.Code) + " " + error.Msg + ") ";
  }
  std::string Take() { return std::exchange(Log, {}); }

  std::string Log;
};

inline void SendText(INetworkMessageSender& sender, const NetworkMessageData& data, std::string_view text) {
  const auto message = sender.CreateMessage(data);
  message->GetWriter().Write(text);
  message->Send();
}

}  // namespace Quarrow::Network

#include "framework/realtime/transport/SimulateNetwork.h"

#include <limits>

#include "framework/core/io/SystemBinaryReader.h"
#include "framework/core/io/SystemBinaryWriter.h"

namespace Quarrow::Network {

class SimulateNetworkBase::HeldMessage final : public INetworkMessage {
 public:
  HeldMessage(SimulateNetworkBase& link, const NetworkMessageData& data) : _link(&link), _data(data) {}

  IWriter& GetWriter() override { return _writer; }
  void Send() override {
    const IO::SystemBinaryWriter written = std::exchange(_writer, {});
    if (!_link) return;
    if (_link->_blockEmission) {
      _link->_sent.push_back({_data, written.GetBytes()});
    } else {
      SendMessage(_link->_inner, _data, written.GetBytes());
    }
  }

 private:
  Engine::Ref<SimulateNetworkBase> _link;
  NetworkMessageData _data;
  IO::SystemBinaryWriter _writer;
};

std::unique_ptr<INetworkMessage> SimulateNetworkBase::CreateOutgoing(const NetworkMessageData& data) {
  if (!_blockEmission) return _inner.CreateMessage(data);
  return std::make_unique<HeldMessage>(*this, data);
}

void SimulateNetworkBase::OnMessageReceived(const NetworkMessageData& data, IReader& reader) {
  if (_blockReception) {
    _received.push_back({data, reader.ReadBytes(std::numeric_limits<std::int32_t>::max())});
  } else {
    Receive(data, reader);
  }
}

void SimulateNetworkBase::Receive(const NetworkMessageData& data, IReader& reader) {
  if (_receiver) _receiver->OnMessageReceived(data, reader);
  NotifyDelegates(data);
}

void SimulateNetworkBase::SetBlockReception(bool value) {
  _blockReception = value;
  while (!_blockReception && ReceiveNextMessage()) {
  }
}

void SimulateNetworkBase::SetBlockEmission(bool value) {
  _blockEmission = value;
  while (!_blockEmission && SendNextMessage()) {
  }
}

bool SimulateNetworkBase::ReceiveNextMessage() {
  if (_received.empty()) return false;
  // Out of the list first: its receiver may come back here.
  const MessageInfo message = std::move(_received.front());
  _received.pop_front();
  IO::SystemBinaryReader reader(message.Body);
  Receive(message.Data, reader);
  return true;
}

bool SimulateNetworkBase::SendNextMessage() {
  if (_sent.empty()) return false;
  const MessageInfo message = std::move(_sent.front());
  _sent.pop_front();
  SendMessage(_inner, message.Data, message.Body);
  return true;
}

void SimulateNetworkBase::ClearSimulationData() {
  _received.clear();
  _sent.clear();
}

SimulateNetworkClient::SimulateNetworkClient(LocalNetworkServer* server)
    : SimulateNetworkClient(std::make_unique<LocalNetworkClient>(server)) {}

SimulateNetworkClient::SimulateNetworkClient(std::unique_ptr<INetworkClient> client)
    : SimulateNetworkClient(*client) {
  _owned = std::move(client);
}

void SimulateNetworkClient::Connect() {
  ClearSimulationData();
  _client.Connect();
}

void SimulateNetworkClient::Disconnect() {
  ClearSimulationData();
  _client.Disconnect();
}

void SimulateNetworkServer::Start() {
  ClearSimulationData();
  _server.Start();
}

void SimulateNetworkServer::Stop() {
  ClearSimulationData();
  _server.Stop();
}

}  // namespace Quarrow::Network

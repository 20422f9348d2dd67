#include <gtest/gtest.h>

#include "framework/core/io/SystemBinaryReader.h"
#include "framework/core/scheduling/UpdateScheduler.h"
#include "framework/realtime/transport/LocalNetwork.h"
#include "framework/realtime/transport/NetworkInstallers.h"
#include "framework/realtime/transport/NetworkStats.h"
#include "framework/realtime/transport/PhotonStream.h"
#include "framework/realtime/transport/SimulateNetwork.h"

namespace Quarrow::Network {
namespace {

/// Writes down what it hears: "+1" and "-1" for a client that comes and goes, "[3:ab]" for a message of
/// client 3 with that body, "(2)" for the length that a delegate is told.
class Ear final : public INetworkMessageReceiver,
                  public INetworkClientDelegate,
                  public INetworkServerDelegate,
                  public Engine::Watched {
 public:
  void OnMessageReceived(const NetworkMessageData& data, IReader& reader) override {
    const auto body = reader.ReadBytes(100);
    Log += "[" + std::to_string(data.ClientId) + ":" + std::string(body.begin(), body.end()) + "]";
  }
  void OnMessageReceived(const NetworkMessageData& data) override {
    Log += "(" + std::to_string(data.MessageLength) + ")";
  }
  void OnClientConnected() override { Log += "connected "; }
  void OnClientDisconnected() override { Log += "disconnected "; }
  void OnServerStarted() override { Log += "started "; }
  void OnServerStopped() override { Log += "stopped "; }
  void OnClientConnected(std::uint8_t id) override { Log += "+" + std::to_string(id); }
  void OnClientDisconnected(std::uint8_t id) override { Log += "-" + std::to_string(id); }
  void OnNetworkError(const Base::Error& error) override { Log += error.Msg + " "; }
  std::string Take() { return std::exchange(Log, {}); }
  std::string Log;
};

std::vector<std::uint8_t> Text(std::string_view text) {
  return {text.begin(), text.end()};
}

class LocalNetworkTest : public testing::Test {
 protected:
  LocalNetworkTest() {
    Server.AddDelegate(&AtServer);
    Server.RegisterReceiver(&AtServer);
    A.AddDelegate(&AtA);
    A.RegisterReceiver(&AtA);
  }
  Ear AtServer, AtA;
  LocalNetworkServer Server;
  LocalNetworkClient A{&Server}, B{&Server}, C{&Server};
};

TEST_F(LocalNetworkTest, GivesClientsTheLowestFreeId) {
  Server.Start();
  for (LocalNetworkClient* client : {&A, &B, &C}) client->Connect();
  EXPECT_EQ(AtServer.Take(), "started +1+2+3");
  B.Disconnect();
  LocalNetworkClient late(&Server);
  late.Connect();
  EXPECT_EQ(late.GetClientId(), 2);
  EXPECT_EQ(B.GetClientId(), 0);
  {
    LocalNetworkClient lost(&Server);
    lost.Connect();
  }
  EXPECT_EQ(AtServer.Take(), "-2+2+4-4");
  std::vector<std::unique_ptr<LocalNetworkClient>> crowd;
  for (int i = 0; i < 251; ++i) crowd.emplace_back(std::make_unique<LocalNetworkClient>(&Server))->Connect();
  EXPECT_THROW(B.Connect(), Engine::InvalidOperationError);
  EXPECT_FALSE(B.IsConnected());
}

TEST_F(LocalNetworkTest, ConnectsThoseWhoCameTooEarly) {
  A.Connect();
  EXPECT_FALSE(A.IsConnected());
  EXPECT_EQ(A.GetClientId(), 1);
  Server.Start();
  EXPECT_TRUE(A.IsConnected());
  EXPECT_EQ(A.GetClientId(), 2);
  Server.Fail(Base::Error("broken"));
  EXPECT_EQ(AtA.Take(), "connected broken disconnected ");
  EXPECT_FALSE(Server.IsRunning());
}

TEST_F(LocalNetworkTest, CarriesMessagesToWhomTheyAreFor) {
  SendMessage(A, {}, Text("lost"));
  Server.Start();
  A.Connect();
  B.Connect();
  AtServer.Take();
  AtA.Take();
  SendMessage(B, {.MessageType = 9, .ClientId = 77}, Text("hello"));
  EXPECT_EQ(AtServer.Take(), "[2:hello](0)");
  SendMessage(Server, {.ClientId = 1}, Text("you"));
  SendMessage(Server, {.ClientId = 2}, Text("other"));
  SendMessage(Server, {}, Text("all"));
  EXPECT_EQ(AtA.Take(), "[1:you](3)[0:all](3)");
}

TEST_F(LocalNetworkTest, LinksHoldMessagesBack) {
  SimulateNetworkClient link(&Server);
  Ear ear;
  link.RegisterReceiver(&ear);
  Server.Start();
  link.Connect();
  AtServer.Take();
  link.SetBlockEmission(true);
  for (const char* text : {"1", "2", "3"}) SendMessage(link, {}, Text(text));
  EXPECT_EQ(AtServer.Take(), "");
  EXPECT_TRUE(link.SendNextMessage());
  EXPECT_EQ(AtServer.Take(), "[1:1](0)");
  link.SetBlockEmission(false);
  EXPECT_EQ(AtServer.Take(), "[1:2](0)[1:3](0)");
  EXPECT_FALSE(link.SendNextMessage());

  link.SetBlockReception(true);
  for (const char* text : {"a", "b", "c"}) SendMessage(Server, {}, Text(text));
  EXPECT_TRUE(link.ReceiveNextMessage());
  EXPECT_EQ(ear.Take(), "[0:a]");
  link.SetBlockReception(false);
  EXPECT_EQ(ear.Take(), "[0:b][0:c]");
  link.SetBlockReception(true);
  SendMessage(Server, {}, Text("dropped"));
  link.Connect();
  EXPECT_FALSE(link.ReceiveNextMessage());

  SimulateNetworkServer serverLink(Server);
  serverLink.RegisterReceiver(&ear);
  serverLink.SetBlockReception(true);
  SendMessage(link, {}, Text("late"));
  EXPECT_EQ(ear.Take(), "");
  serverLink.SetBlockReception(false);
  EXPECT_EQ(ear.Take(), "[1:late]");
}

TEST_F(LocalNetworkTest, StatisticsCountBytesAndLatency) {
  /// A client whose transport measures by itself.
  struct Measured final : INetworkClient {
    std::uint8_t GetClientId() const override { return 0; }
    bool IsConnected() const override { return Latency > 0; }
    void Connect() override {}
    void Disconnect() override {}
    void AddDelegate(INetworkClientDelegate*) override {}
    void RemoveDelegate(INetworkClientDelegate*) override {}
    void RegisterReceiver(INetworkMessageReceiver*) override {}
    int GetDelay(int) const override { return 15; }
    bool IsLatencySupported() const override { return true; }
    int GetLatency() const override { return Latency; }
    std::unique_ptr<INetworkMessage> CreateMessage(const NetworkMessageData&) override { return nullptr; }
    int Latency = 0;
  } measured;
  Utils::UpdateScheduler scheduler([] { return 0; });
  NetworkStatsClient byTransport(measured, &scheduler);
  scheduler.Update(0, 10);
  EXPECT_EQ(byTransport.GetAverageLatency(), -1);
  for (const int latency : {30, 10, 20}) {
    measured.Latency = latency;
    scheduler.Update(0, 10);
  }
  EXPECT_EQ(byTransport.GetLowestLatency(), 10);
  EXPECT_EQ(byTransport.GetHighestLatency(), 30);
  EXPECT_EQ(byTransport.GetAverageLatency(), 20);

  NetworkStatsServer server(Server, &scheduler);
  NetworkStatsClient client(A, &scheduler);
  server.Start();
  client.Connect();
  scheduler.Update(0, 10);
  EXPECT_EQ(client.GetAverageLatency(), 0);
  EXPECT_EQ(server.GetUploadBandwith(), 0);
  SendMessage(client, {}, Text("five!"));
  SendMessage(server, {.ClientId = 1}, Text("six..."));
  EXPECT_EQ(client.GetUploadBandwith(), 5);
  EXPECT_EQ(server.GetUploadBandwith(), 6);
  Ear ear;
  client.RegisterReceiver(&ear);
  IO::SystemBinaryReader none{std::vector<std::uint8_t>()};
  client.OnMessageReceived({.MessageType = 3, .MessageLength = 40}, none);
  EXPECT_EQ(client.GetDownloadBandwith(), 40);
}

TEST(NetworkInstallers, WrapTheInternalTransport) {
  Dependency::DependencyContainer container;
  container.Install(Engine::Make<LocalNetworkInstaller>());
  container.Install(Engine::Make<NetworkStatsInstaller>());
  auto* client = dynamic_cast<NetworkStatsClient*>(Dependency::Resolve<INetworkClient>(container));
  ASSERT_TRUE(client);
  EXPECT_EQ(&client->GetClient(), Dependency::Resolve<LocalNetworkClient>(container));
  Dependency::Resolve<INetworkServer>(container)->Start();
  client->Connect();
  EXPECT_TRUE(client->IsConnected());
}

TEST(NetworkMessageData, ComparesWhatTheSenderSays) {
  const NetworkMessageData data{3, true, 2, 10};
  EXPECT_EQ(data, (NetworkMessageData{3, true, 2, 99}));
  EXPECT_NE(data, (NetworkMessageData{3, false, 2, 10}));
  EXPECT_EQ(data.GetHashCode(), (NetworkMessageData{3, true, 2, 99}).GetHashCode());
  EXPECT_EQ(data.ToString(), "[NetworkMessageData MessageType=3 Unreliable=True ClientId=2]");
}

TEST(PhotonStream, KeepsTheTypesOfItsValues) {
  struct Stream final : IO::IPhotonStream {
    void SendNext(IO::PhotonValue value) override { Values.push_back(std::move(value)); }
    IO::PhotonValue ReceiveNext() override {
      IO::PhotonValue value = Engine::At(Values, Next);
      ++Next;
      return value;
    }
    std::vector<IO::PhotonValue> Values;
    std::size_t Next = 0;
  } stream;
  IO::PhotonStreamWriter writer(stream);
  IO::PhotonStreamReader reader(stream);
  const std::vector<std::uint8_t> bytes{1, 2, 3, 4};
  writer.Write(std::int32_t{7});
  writer.Write("abc");
  writer.Write(std::uint64_t{5});
  writer.Write(bytes, 3);
  EXPECT_THROW(writer.Write(bytes, 2, 3), Engine::ArgumentError);
  EXPECT_EQ(stream.Values.size(), 6u);
  EXPECT_EQ(reader.ReadInt32(), 7);
  EXPECT_EQ(reader.ReadString(), "abc");
  EXPECT_EQ(reader.ReadUInt64(), 5u);
  EXPECT_EQ(reader.ReadBytes(3), (std::vector<std::uint8_t>{1, 2, 3}));
  EXPECT_ANY_THROW(reader.ReadByte());
  stream.Next = 0;
  EXPECT_THROW(reader.ReadInt64(), Engine::FormatError);
}

}  // namespace
}  // namespace Quarrow::Network

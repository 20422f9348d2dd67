#include <arpa/inet.h>
#include <enet/enet.h>
#include <malloc.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>

#include "engine/core/Files.h"
#include "engine/net/rooms/RoomProtocol.h"
#include "engine/net/udp/UdpHost.h"
#include "engine/scene/World.h"
#include "tests/server/BackendTest.h"
#include "tests/server/support/Fighter.h"
#include "tests/server/support/Siege.h"

namespace Server::Testing {
namespace {

using testing::HasSubstr;

constexpr int kMostMegabytes = 200;

/// "VmRSS:" is what this process holds, "VmHWM:" the most since that was last forgotten, and "VmData:" what
/// it has asked for.
int ReadMegabytes(const std::string& name) {
  const std::string status = Engine::ReadFile("/proc/self/status").value();
  return std::stoi(status.substr(status.find(name) + name.size())) / 1024;
}

void ForgetMemoryPeak() {
  // Otherwise the process still holds what earlier tests have freed.
  malloc_trim(0);
  std::ofstream("/proc/self/clear_refs") << 5;
}

/// As the address sanitizer does.
#ifdef __has_feature
constexpr bool kKeepsFreedMemory = __has_feature(address_sanitizer);
#else
constexpr bool kKeepsFreedMemory = false;
#endif

/// Enters a room with more connections from 127.0.0.2 than there are places, until a hundred had to go.
void Crowd(int port, const std::string& room) {
  using namespace Engine::RoomProtocol;
  const ENetAddress own{htonl(INADDR_LOOPBACK + 1), 0};
  const ENetAddress rooms{htonl(INADDR_LOOPBACK), static_cast<enet_uint16>(port)};
  const auto greet = Begin(Engine::RoomProtocol::Request::Greet).WriteText("practice").WriteText("").Write(0);
  Engine::WireWriter join = Begin(Engine::RoomProtocol::Request::Join);
  WriteOptions(join.Write(JoinWay::Existing).WriteText(room), {});
  ENetHost* host = enet_host_create(&own, 300, 2, 0, 0);
  for (int i = 0; i < 300; ++i) enet_host_connect(host, &rooms, 2, 0);
  ENetEvent event;
  for (int gone = 0; gone < 100;) {
    if (enet_host_service(host, &event, 1) <= 0) continue;
    if (event.type == ENET_EVENT_TYPE_DISCONNECT) ++gone;
    if (event.type != ENET_EVENT_TYPE_CONNECT) continue;
    for (const auto& bytes : {greet.GetBytes(), join.GetBytes()})
      enet_peer_send(event.peer, 0,
                     enet_packet_create(bytes.data(), bytes.size(), ENET_PACKET_FLAG_RELIABLE));
  }
}

using BesiegedBackend = BackendTest;

TEST_F(BesiegedBackend, LetsTwoPlayersInWhoOpenAChestAndFightADuelAndKeepWhatTheyHave) {
  if (kKeepsFreedMemory) GTEST_SKIP() << "The sanitizers slow the backend down more than the siege does.";
  ForgetMemoryPeak();
  Caller& ann = Add(Progress::Veteran, "Ann");
  Caller& bob = Add(Progress::Trained, "Bob");
  Server.SendMessages(1, R"([{"type": "reward", "params": {"Subject": "Prize"}}])");
  const Node chests = Find(ann.LogIn(), "chests/treasure");
  const Siege siege(Server, ann);
  // Until it is at its full strength.
  const auto start = std::chrono::steady_clock::now();
  while (std::chrono::steady_clock::now() - start < std::chrono::seconds(2)) Server.Poll();

  for (Caller* player : {&ann, &bob}) {
    player->HangUp();
    EXPECT_EQ(player->TryLogIn().Status, 200);
    player->Greet();
    player->Call("matchmaking.match.start");
  }
  EXPECT_GT(At(ann.Command("open_treasure_chest", "{'slot': 1}"), "rewards/gold"), 0);

  Engine::ManualClock clock;
  Engine::World world(clock);
  Fighter forAnn(world, ann.Take(502));
  Fighter forBob(world, bob.Take(502));
  for (int frame = 0; frame < 2000 && !(forAnn.Result && forBob.Result); ++frame) {
    clock.Advance(0.2);
    Now += std::chrono::milliseconds(200);
    Server.Poll();
    world.RunFrame();
    // Bob has the larger id, and so is team 0.
    if (frame % 10 == 0) forBob.Deploy(0, 1104, frame / 10 % 4);
  }
  ASSERT_TRUE(forAnn.Result && forBob.Result);
  EXPECT_EQ(At(forBob.Result, "2/flags"), 3);
  EXPECT_EQ(At(forAnn.Result, "2/flags"), 3);
  // On a slow machine, the backend has given up connections that were silent during the duel.
  for (Caller* player : {&ann, &bob}) player->HangUp();
  EXPECT_EQ(At(bob.LogIn(), "trophies"), At(forBob.Result, "2/trophies"));

  const std::string kept = ToJson(*Find(ann.LogIn(), "chests/treasure"));
  for (const int other : {1, 2})
    EXPECT_THAT(kept, HasSubstr(Text(chests, std::to_string(other) + "/chest_id")));
  EXPECT_THAT(ToJson(*ann.Command("messages.get")), HasSubstr("Prize"));
  if (!kKeepsFreedMemory) {
    EXPECT_LT(ReadMegabytes("VmHWM:"), kMostMegabytes);
  }
}

TEST_F(BesiegedBackend, KeepsAPlaceInADuelFromWhoeverTakesMost) {
  Caller& ann = Add(Progress::Trained);
  Caller& bob = Add(Progress::Trained);
  for (Caller* player : {&ann, &bob}) player->Call("matchmaking.match.start");
  const Dic match = bob.Take(502);
  Engine::ManualClock clock;
  Engine::World world(clock);
  Fighter player(world, match, true);
  const auto run = [&] {
    clock.Advance(0.001);
    Server.Poll();
    world.RunFrame();
  };
  while (!player.IsInRoom()) run();

  const pid_t crowd = fork();
  if (crowd == 0) {
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    close_range(3, ~0u, 0);
    Crowd(Server.GetRoomPort(), Text(match, "match_id"));
    _exit(0);
  }
  while (waitpid(crowd, nullptr, WNOHANG) == 0) run();
  EXPECT_TRUE(player.IsInRoom());
}

TEST_F(BesiegedBackend, MakesNoBattlesForPlayersWhoNeverCome) {
  if (kKeepsFreedMemory) GTEST_SKIP() << "The sanitizers need more memory than a battle.";
  std::vector<Caller*> players;
  for (int i = 0; i < 100; ++i) players.push_back(&Add(Progress::Trained));
  const int megabytes = ReadMegabytes("VmData:");
  for (Caller* player : players) player->Call("matchmaking.match.start");
  EXPECT_TRUE(players.back()->Take(502));
  EXPECT_LT(ReadMegabytes("VmData:"), megabytes + 5);
}

TEST_F(BesiegedBackend, KeepsNothingOfTenThousandPeersInARow) {
  const auto countFiles = [] {
    return std::distance(std::filesystem::directory_iterator("/proc/self/fd"), {});
  };
  const std::string upgrade =
      "GET /wamp HTTP/1.1\r\nHost: x\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n"
      "Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\n\r\n";
  const std::string words[] = {
      "", "GET / HT", "GET /deploy/a_b_en_c_d.json HTTP/1.1\r\n\r\n", upgrade,
      "POST / HTTP/1.1\r\nContent-Length: 100000\r\n\r\n" + std::string(50'000, 'x')};
  const auto come = [&](int count) {
    for (int i = 0; i < count; ++i) {
      Wire wire(Server.GetPort(), Pump(), 2 + i % 50);
      wire.Write(words[i % 5]);
      Engine::UdpHost stranger;
      if (i % 5 == 0) stranger.Connect("127.0.0.1", Server.GetRoomPort());
      stranger.Poll(0);
      Server.Poll();
    }
    Wait(10);
    for (int i = 0; i < 100; ++i) Server.Poll();
  };
  come(1000);
  const auto files = countFiles();
  const int megabytes = ReadMegabytes("VmRSS:");
  come(10'000);
  EXPECT_EQ(countFiles(), files);
  if (!kKeepsFreedMemory) {
    EXPECT_LT(ReadMegabytes("VmRSS:"), megabytes + 5);
  }
}

}  // namespace
}  // namespace Server::Testing

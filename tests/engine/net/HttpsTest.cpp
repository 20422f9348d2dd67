#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/net/HttpTransport.h"
#include "tests/support/LoopbackServer.h"
#include "tests/support/WebSocketServer.h"

namespace Engine {
namespace {

constexpr int kRefused = 60;
constexpr int kWrongKey = 90;

TEST(HttpsTest, TrustsOnlyAKnownCertificateForTheRightName) {
  const auto folder = std::filesystem::temp_directory_path() / ("https-" + std::to_string(getpid()));
  std::filesystem::create_directories(folder);
  Testing::WebSocketServer server(folder / "server.pem"), stranger(folder / "stranger.pem");

  const std::string otherKey = "sha256//" + std::string(43, 'A') + "=";
  const struct {
    const char* Host;
    HttpTransport::Config Trust;
    int ErrorCode;
  } cases[] = {{"localhost", {folder / "server.pem"}, 0},
               {"127.0.0.1", {folder / "server.pem"}, kRefused},
               {"localhost", {folder / "stranger.pem"}, kRefused},
               {"localhost", {}, kRefused},
               {"localhost", {folder / "server.pem", otherKey}, kWrongKey}};
  for (const auto& [host, trust, errorCode] : cases) {
    SCOPED_TRACE(host + (" " + trust.CertificateFile));
    HttpTransport transport(false, HttpTransport::Timing::System);
    HttpTransport::DefineConfig("test", trust);
    transport.SetConfig("test");
    const std::string url = std::string("https://") + host + ":" + std::to_string(server.GetPort()) + "/";
    const int id = transport.CreateConnection();
    ASSERT_TRUE(transport.Send({.Id = id, .Url = url.c_str()}));
    Testing::PollUntil([&] { server.Poll(), transport.Update(); }, [&] { return transport.IsFinished(id); });
    const HttpTransport::Result result = transport.TakeResult(id);
    EXPECT_EQ(result.ErrorCode, errorCode) << result.Error;
    // It speaks nothing but WebSocket behind the encryption, and says so.
    EXPECT_EQ(result.Status, errorCode == 0 ? 400 : 0);
  }
  std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace Engine

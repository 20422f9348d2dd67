#include <curl/curl.h>

#include "benchmarks/Figures.h"
#include "engine/net/Transfers.h"
#include "engine/scene/World.h"
#include "framework/backend/http/curl/CurlHttpClient.h"
#include "framework/backend/quality/QualityStatsHttpClient.h"
#include "framework/core/scheduling/EngineUpdateRunner.h"
#include "tests/support/LoopbackServer.h"

namespace {

using namespace Quarrow;

std::size_t Append(char* bytes, std::size_t, std::size_t count, void* body) {
  static_cast<std::string*>(body)->append(bytes, count);
  return count;
}

}  // namespace

/// A small request over a connection that stays open: through the clients as the game binds them, with the
/// frame that delivers the answer, against libcurl alone.
FIGURES(http) {
  const Testing::LoopbackServer server(Testing::LoopbackServer::Answer(200, R"({"ok": true})"));
  const std::string url = server.GetUrl("1/device/packet?session_id=1");

  Engine::ManualClock clock;
  Engine::World world(clock);
  auto* runner = Engine::Create("runner")->Add<Utils::EngineUpdateRunner>();
  Network::CurlHttpClient internal(*runner);
  QualityStats::QualityStatsHttpClient client(&internal);
  const auto own = [&] {
    bool isAnswered = false;
    client.Send(Network::HttpRequest(url), {runner, [&](const Network::HttpResponse& response) {
                                              isAnswered = !response.GetBody().empty();
                                            }});
    Engine::Transfers::Await();
    world.RunFrame();
    if (!isAnswered) throw std::runtime_error("The request wasn't answered");
  };

  const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> easy(curl_easy_init(), &curl_easy_cleanup);
  const auto bare = [&] {
    std::string body;
    curl_easy_setopt(easy.get(), CURLOPT_URL, url.c_str());
    curl_easy_setopt(easy.get(), CURLOPT_PROXY, "");
    curl_easy_setopt(easy.get(), CURLOPT_WRITEFUNCTION, &Append);
    curl_easy_setopt(easy.get(), CURLOPT_WRITEDATA, &body);
    if (curl_easy_perform(easy.get()) != CURLE_OK) throw std::runtime_error("The request wasn't answered");
  };

  const Figures::Pair times = Figures::Compare(own, bare);
  Figures::Print("http.roundtrip", times.Own * 1e6, "us", times.Ratio());
}

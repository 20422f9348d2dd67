#include <gtest/gtest.h>
#include <sys/resource.h>

#include <atomic>
#include <thread>

#include "engine/net/Transfers.h"
#include "engine/scene/World.h"
#include "framework/backend/http/HttpClientInstaller.h"
#include "framework/backend/http/HttpEncoding.h"
#include "framework/backend/http/RetryHttpClient.h"
#include "framework/backend/http/curl/CurlHttpClient.h"
#include "framework/backend/http/curl/CurlHttpStreamClient.h"
#include "framework/backend/http/web/WebRequestHttpClient.h"
#include "framework/core/dependency/DependencyContainer.h"
#include "framework/core/scheduling/EngineUpdateRunner.h"
#include "framework/services/appevents/BaseAppEvents.h"
#include "tests/support/Line.h"
#include "tests/support/LoopbackServer.h"

namespace Quarrow::Network {
namespace {

using namespace std::chrono_literals;
using Testing::LoopbackServer;
using Method = HttpRequest::MethodType;
using Reply = LoopbackServer::Reply;

Reply EchoTarget(const LoopbackServer::Request& request) {
  return LoopbackServer::Answer(200, request.Target);
}

/// How often a thread of this process has gone to sleep.
long CountWaits() {
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  return usage.ru_nvcsw;
}

class HttpClientTest : public testing::Test, public Engine::Watched {
 protected:
  HttpResponseDelegate Record() {
    return {this, [this](const HttpResponse& response) { responses.push_back(response); }};
  }
  bool RunUntil(const std::function<bool()>& isDone) {
    return Testing::PollUntil([this] { world.RunFrame(); }, isDone);
  }
  HttpResponse Exchange(IHttpClient& sender, HttpRequest request) {
    responses.clear();
    sender.Send(std::move(request), Record());
    EXPECT_TRUE(RunUntil([this] { return !responses.empty(); }));
    EXPECT_EQ(responses.size(), 1u);
    return responses.at(0);
  }
  HttpResponse Get(const std::string& url) { return Exchange(client, HttpRequest(url)); }
  /// Until the server has the request, and what it has answered so far is in.
  void RunUntilAsked(const LoopbackServer& server) {
    ASSERT_TRUE(RunUntil([&] { return !server.GetRequests().empty(); }));
    Engine::Transfers::Await(50ms);
    world.RunFrame();
  }

  Engine::ManualClock clock;
  Engine::World world{clock};
  Utils::EngineUpdateRunner& runner = *Engine::Create("runner")->Add<Utils::EngineUpdateRunner>();
  CurlHttpClient client{runner};
  std::vector<HttpResponse> responses;
};

TEST_F(HttpClientTest, CarriesEveryMethodOverOneConnection) {
  LoopbackServer server([](const auto& request) {
    const std::string body = request.Method == "HEAD" ? "" : HttpEncoding::Encode("hello", "gzip");
    return LoopbackServer::Answer(200, body, "content-encoding: gzip\r\nA: 1\r\nA: 08:12\r\n");
  });
  for (const Method method : {Method::GET, Method::POST, Method::PUT, Method::HEAD, Method::DELETE}) {
    HttpRequest request(server.GetUrl("a/?b=1"), method);
    const bool hasBody = method == Method::POST || method == Method::PUT;
    if (hasBody) request.SetBody(std::string(2000, '\0'));
    request.SetCompressBody(hasBody);
    const HttpResponse response = Exchange(client, request);
    EXPECT_FALSE(response.GetError().HasError());
    EXPECT_EQ(response.GetBody(), method == Method::HEAD ? "" : "hello");
    EXPECT_EQ(response.GetHeader("A"), "08:12");

    const auto seen = server.GetRequests().back();
    EXPECT_EQ(seen.Method + ' ' + seen.Target, request.GetMethodName() + " /a?b=1");
    EXPECT_EQ(HttpEncoding::Decode(seen.Body, seen.GetHeader("Content-Encoding")), request.GetBody());
    EXPECT_NE(seen.GetHeader("User-Agent"), "");
  }
  EXPECT_EQ(server.CountConnections(), 1);
}

TEST_F(HttpClientTest, NamesEachKindOfFailure) {
  const std::pair<Reply, int> cases[] = {
      {LoopbackServer::Answer(500, "why"), 500},
      {{"", true}, 475},
      {LoopbackServer::Answer(302, "", "Location: file:///etc/passwd\r\n"), 400},
      {LoopbackServer::Answer(302, "", "Location: /again\r\n"), 475},
      {LoopbackServer::Answer(200, "", "A: " + std::string(70000, 'a') + "\r\n"), 663},
      {{"HTTP/1.1 200 OK\r\nContent-Length: 5000000000\r\n\r\n"}, 663}};
  for (const auto& [reply, status] : cases) {
    const LoopbackServer server([&reply = reply](const auto&) { return reply; });
    const HttpResponse response = Get(server.GetUrl());
    EXPECT_EQ(response.GetStatusCode(), status);
    EXPECT_EQ(response.GetErrorCode(), status);
    EXPECT_EQ(response.GetBody(), status == 500 ? "why" : "");
  }
  EXPECT_EQ(Get(LoopbackServer::kRefusingUrl).GetStatusCode(), 475);
  EXPECT_EQ(Exchange(client, HttpRequest()).GetStatusCode(), 400);
  for (const auto& [number, status] : {std::pair{51, 475}, {60, 476}, {35, 475}, {42, 409}, {23, 623}})
    EXPECT_EQ(Curl::GetResponseErrorCode(number), status);
}

TEST_F(HttpClientTest, LeavesADeadConnectionWithWhatMayGoTwice) {
  for (const bool isRepeatable : {true, false}) {
    std::atomic<int> asked = 0;
    const LoopbackServer server(
        [&](const auto&) { return ++asked == 2 ? Reply() : LoopbackServer::Answer(200, "here"); });
    HttpRequest request(server.GetUrl(), Method::POST);
    request.SetIsRepeatable(isRepeatable);
    request.SetTimeout(10);
    EXPECT_EQ(Exchange(client, request).GetBody(), "here");

    responses.clear();
    client.Send(request, Record());
    ASSERT_TRUE(RunUntil([&] { return asked == 2; }));
    world.RunFrame();
    clock.Advance(3);
    if (!isRepeatable) clock.Advance(8);
    ASSERT_TRUE(RunUntil([this] { return !responses.empty(); }));
    EXPECT_EQ(responses[0].GetBody(), isRepeatable ? "here" : "");
    EXPECT_EQ(asked, isRepeatable ? 3 : 2);
    EXPECT_EQ(server.CountConnections(), isRepeatable ? 2 : 1);
  }
}

TEST_F(HttpClientTest, WhatWasGivenUpOnADeadLineNeverArrives) {
  const LoopbackServer server(EchoTarget);
  const std::string url = server.GetUrl();
  const std::string port = url.substr(url.rfind(':') + 1);
  Testing::Line line(std::stoi(port), 0);
  const auto send = [&](const char* target) {
    responses.clear();
    HttpRequest request("http://" + line.GetHost() + ":" + port + target, Method::POST);
    request.SetTimeout(10);
    client.Send(request, Record());
  };
  const auto passTime = [&](double now) {
    for (int i = 0; i < 50; i++) line.Poll(now), world.RunFrame();
  };
  line.SetIsDeadUntil(20);
  send("login");
  passTime(1);
  clock.Advance(11);
  passTime(12);
  ASSERT_EQ(responses.size(), 1u);
  EXPECT_EQ(responses[0].GetStatusCode(), 408);
  passTime(21);
  send("again");
  ASSERT_TRUE(Testing::PollUntil([&] { passTime(22); }, [&] { return !responses.empty(); }));
  EXPECT_EQ(responses[0].GetBody(), "/again");
  EXPECT_EQ(server.GetRequests().size(), 1u);
}

TEST_F(HttpClientTest, OnlySilenceCountsForTheActivityTimeout) {
  const std::string content(10000, 'a');
  const LoopbackServer server(LoopbackServer::Answer(200, content));
  const std::string url = server.GetUrl();
  const std::string port = url.substr(url.rfind(':') + 1);
  Testing::Line line(std::stoi(port), 0);
  line.Is.Down = 250;
  HttpRequest request("http://" + line.GetHost() + ":" + port);
  request.SetActivityTimeout(15);
  client.Send(request, Record());
  // All of it waits in the line before time passes.
  std::size_t come = 0;
  const auto poll = [&] { line.Poll(0), world.RunFrame(), come += line.TakeTraffic().Down; };
  ASSERT_TRUE(Testing::PollUntil(poll, [&] { return come > content.size(); }));
  for (int second = 1; second < 60; second++) {
    clock.Advance(1);
    line.Poll(second);
    world.RunFrame();
  }
  ASSERT_EQ(responses.size(), 1u);
  EXPECT_TRUE(responses[0].GetBody() == content);
}

TEST_F(HttpClientTest, TakesNoReplyThatIsCutOffForASuccess) {
  for (const std::string& whole :
       {LoopbackServer::Answer(200, "a").Bytes,
        std::string("HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n1\r\na\r\n0\r\n\r\n")}) {
    std::size_t length = 0;
    const LoopbackServer server([&](const auto&) { return Reply{whole.substr(0, length++), true}; });
    for (std::size_t i = 0; i < whole.size(); i++) {
      const HttpResponse response = Get(server.GetUrl());
      EXPECT_TRUE(response.HasError() || response.GetBody() == "a") << i;
    }
    EXPECT_FALSE(Get(server.GetUrl()).HasError());
  }
}

TEST_F(HttpClientTest, KeepsOnlyTheHeadOfTheFinalAnswerAndGoesThroughAProxy) {
  const LoopbackServer proxy([](const auto& request) {
    return request.Target.ends_with("new") ? EchoTarget(request)
                                           : LoopbackServer::Answer(302, "", "Location: /new\r\n");
  });
  client.SetDefaultProxy(proxy.GetUrl());
  const HttpResponse response = Get("http://backend.invalid/old");
  EXPECT_EQ(response.GetBody(), "http://backend.invalid/new");
  EXPECT_FALSE(response.HasHeader("Location"));
}

TEST_F(HttpClientTest, APostStaysOneWhereTheServerHasMoved) {
  for (const int status : {301, 302, 307, 308}) {
    const LoopbackServer server([status](const auto& request) {
      return request.Target == "/old" ? LoopbackServer::Answer(status, "", "Location: /new\r\n")
                                      : LoopbackServer::Answer(200, request.Method + ' ' + request.Body);
    });
    HttpRequest request(server.GetUrl("old"), Method::POST);
    request.SetBody("packet");
    EXPECT_EQ(Exchange(client, request).GetBody(), "POST packet") << status;
  }
}

TEST_F(HttpClientTest, TimesOutByTheWorldsClock) {
  struct Case {
    float Timeout, ActivityTimeout, Ends;
  };
  for (const Case& sample : {Case{0, 0, 60}, Case{2.7f, 0, 2}, Case{100, 15, 15}}) {
    const LoopbackServer server(Reply{"HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nhalf"});
    HttpRequest request(server.GetUrl());
    request.SetTimeout(sample.Timeout);
    request.SetActivityTimeout(sample.ActivityTimeout);
    responses.clear();
    client.Send(request, Record());
    RunUntilAsked(server);
    clock.Advance(sample.Ends - 0.5);
    world.RunFrame();
    EXPECT_TRUE(responses.empty());
    // The second round is for a server so slow that its half came in the first.
    for (int i = 0; i < 2 && responses.empty(); i++) {
      clock.Advance(i == 0 ? 1 : sample.Ends);
      world.RunFrame();
    }
    ASSERT_EQ(responses.size(), 1u);
    EXPECT_EQ(responses[0].GetStatusCode(), 408);
  }
}

TEST_F(HttpClientTest, HearsTheCurrentOneFirstAndThenTheOthersByPriority) {
  const LoopbackServer server([](const auto& request) {
    Reply reply = EchoTarget(request);
    reply.Delay = 20ms;
    return reply;
  });
  using enum HttpRequestPriority;
  for (const auto& [name, priority] :
       {std::pair{"a", Low}, {"b", Low}, {"c", Normal}, {"d", High}, {"e", Normal}}) {
    HttpRequest request(server.GetUrl(name));
    request.SetPriority(priority);
    client.Send(request, Record());
  }
  client.Send(HttpRequest(server.GetUrl("released")), Record())->Release();

  EXPECT_TRUE(Engine::Transfers::IsAnyUnderWay());
  int turns = 0;
  EXPECT_TRUE(Engine::Transfers::Await(10s, [&] { ++turns; }));
  EXPECT_GT(turns, 0);
  EXPECT_TRUE(responses.empty());
  world.RunFrame();
  std::string order;
  for (const HttpResponse& response : responses) order += response.GetBody();
  EXPECT_EQ(order, "/a/d/c/e/b");
  EXPECT_EQ(server.GetRequests().size(), 6u);
}

TEST_F(HttpClientTest, NobodyWaitsBehindASlowReport) {
  LoopbackServer server([](const LoopbackServer::Request& request) {
    return request.Target == "/track" ? Reply{} : EchoTarget(request);
  });
  Dependency::DependencyContainer container;
  Dependency::Bind<Utils::ICoroutineRunner>(container).ToInstance(&runner);
  Dependency::Install<HttpClientInstaller>(container);
  const auto find = [&](const char* tag) { return Dependency::Resolve<IHttpClient>(container, tag); };
  find(HttpClientInstaller::InternalUnawaitedTag)->Send(HttpRequest(server.GetUrl("track")));
  RunUntilAsked(server);
  EXPECT_EQ(Exchange(*find(HttpClientInstaller::InternalTag), HttpRequest(server.GetUrl("packet"))).GetBody(),
            "/packet");
}

TEST_F(HttpClientTest, CallsBackOnceWhenCancelledOrUnableToSend) {
  const LoopbackServer server(Reply{"HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nhalf"});
  const auto halfDone = client.Send(HttpRequest(server.GetUrl()), Record());
  RunUntilAsked(server);
  halfDone->Cancel();
  const auto unsent = client.Send(HttpRequest("ftp://host/a"), Record());
  ASSERT_EQ(responses.size(), 2u);
  EXPECT_TRUE(responses[0].HasError());
  EXPECT_EQ(responses[0].GetError(), Base::Error(409, "Connection was cancelled"));
  EXPECT_EQ(responses[1].GetStatusCode(), 400);

  halfDone->Cancel();
  unsent->Cancel();
  world.RunFrame();
  EXPECT_EQ(responses.size(), 2u);
}

TEST_F(HttpClientTest, MayBeDisposedByACallback) {
  const LoopbackServer server(EchoTarget);
  client.Send(HttpRequest(server.GetUrl()), {this, [this](const HttpResponse&) { client.Dispose(); }});
  const auto waiting = client.Send(HttpRequest(server.GetUrl()), Record());
  client.Send(HttpRequest(server.GetUrl()), Record());
  ASSERT_TRUE(RunUntil([this] { return !responses.empty(); }));
  ASSERT_EQ(responses.size(), 2u);
  EXPECT_EQ(responses[1].GetErrorCode(), 409);
  waiting->Cancel();
  EXPECT_THROW(client.Send(HttpRequest(server.GetUrl())), Engine::NullReferenceError);
}

TEST_F(HttpClientTest, FinishesInTheBackgroundWhatWasSentJustBefore) {
  auto* events = Engine::Create("events")->Add<AppEvents::EmptyAppEvents>();
  client.SetAppEvents(events);
  const LoopbackServer server(LoopbackServer::Answer(200));
  HttpRequest request(server.GetUrl(), Method::POST);
  request.SetBody(std::string(300000, 'a'));
  client.Send(request, Record());
  events->TriggerWillGoBackground();
  EXPECT_TRUE(Testing::PollUntil([] {}, [&] { return !server.GetRequests().empty(); }));

  // Nothing wakes the phone then, until something else is sent.
  const auto isAtRest = [] {
    const long before = CountWaits();
    std::this_thread::sleep_for(200ms);
    return CountWaits() < before + 5;
  };
  EXPECT_TRUE(Testing::PollUntil([] {}, isAtRest));
  client.Send(request, Record());
  EXPECT_TRUE(Testing::PollUntil([] {}, [&] { return server.GetRequests().size() == 2; }));

  clock.Advance(3600);
  events->TriggerWasOnBackground();
  ASSERT_TRUE(RunUntil([this] { return responses.size() == 2; }));
  EXPECT_EQ(responses[0].GetStatusCode(), 200);
}

TEST_F(HttpClientTest, StreamsMessagesBothWaysUntilOneSideEnds) {
  const LoopbackServer server([](const auto& request) -> Reply {
    if (request.Body.empty())
      return {"HTTP/1.1 200 OK\r\nConnection: close\r\nTransfer-Encoding: chunked\r\n\r\n"};
    return {request.Body == "end" ? "0\r\n\r\n" : "3\r\n" + request.Body + "\r\n"};
  });
  CurlHttpStreamClient streams(runner, nullptr);
  const auto stream = streams.Connect(HttpRequest(server.GetUrl(), Method::POST), Record());
  std::string heard;
  stream->DataReceived.Add({this, [&](const std::string& message) { heard = message; }});
  for (const std::string message : {"one", "two"}) {
    stream->SendData(message);
    ASSERT_TRUE(RunUntil([&] { return heard == message; }));
  }
  EXPECT_FALSE(Engine::Transfers::IsAnyUnderWay());
  stream->SendData("end");
  ASSERT_TRUE(RunUntil([&] { return !stream->IsActive(); }));
  EXPECT_EQ(responses.at(0).GetStatusCode(), 200);

  streams.Connect(HttpRequest(server.GetUrl(), Method::POST), Record());
  streams.Dispose();
  EXPECT_EQ(responses.at(1).GetErrorCode(), 409);
}

TEST_F(HttpClientTest, WebRequestsFollowThePlatformsRules) {
  const LoopbackServer server(Reply{"HTTP/1.1 404 Not Found\r\nContent-Length: 1\r\n\r\na"});
  WebRequestHttpClient polled(runner);
  ImmediateWebRequestHttpClient immediate;
  for (IHttpClient* sender : std::initializer_list<IHttpClient*>{&polled, &immediate}) {
    HttpRequest request(server.GetUrl());
    request.AddHeader("Range", "bytes=1-");
    request.AddHeader("Own", "1");
    EXPECT_EQ(Exchange(*sender, request).GetError(), Base::Error(404, "Not Found"));
    const auto seen = server.GetRequests().back();
    EXPECT_EQ(seen.GetHeader("Range") + seen.GetHeader("Own"), "1");
    EXPECT_EQ(seen.GetHeader("Content-Type"), HttpRequest::ContentTypeUrlencoded);
  }

  HttpRequest refused(LoopbackServer::kRefusingUrl);
  EXPECT_EQ(Exchange(immediate, refused).GetStatusCode(), 500);
  EXPECT_EQ(Exchange(polled, refused).GetStatusCode(), 600);
  refused.SetBody("a");
  EXPECT_EQ(Exchange(polled, refused).GetStatusCode(), 475);
}

TEST_F(HttpClientTest, RetriesFourTimesInAllWithABodyThatIsEncodedOnce) {
  const LoopbackServer server(
      [](const auto& request) { return LoopbackServer::Answer(request.Target == "/missing" ? 404 : 503); });
  RetryHttpClient retrying(client);
  int failures = 0;
  retrying.RetryFailed = {this, [&](const HttpRequest&, const HttpResponse&) { failures++; }};
  HttpRequest request(server.GetUrl(), Method::POST);
  request.SetBody("packet");
  request.SetCompressBody(true);
  EXPECT_EQ(Exchange(retrying, request).GetStatusCode(), 503);
  ASSERT_EQ(server.GetRequests().size(), 4u);
  EXPECT_EQ(HttpEncoding::Decode(server.GetRequests()[3].Body, "gzip"), "packet");

  Exchange(retrying, HttpRequest(server.GetUrl("missing")));
  EXPECT_EQ(server.GetRequests().size(), 5u);
  EXPECT_EQ(failures, 1);
}

TEST(UnmanagedMarshaledObject, OwnsItsCopiesAndTellsAbsentFromEmpty) {
  Base::UnmanagedMarshaledObject<Curl::RequestStruct> record({.Url = "http://höst", .Body = ""});
  const Engine::HttpTransport::Request* native = record;
  EXPECT_STREQ(native->Url, "http://höst");
  EXPECT_EQ(native->Proxy, nullptr);
  EXPECT_STREQ(native->Body, "");
  record.Dispose();
  record.Dispose();
  EXPECT_FALSE(record);
}

}  // namespace
}  // namespace Quarrow::Network

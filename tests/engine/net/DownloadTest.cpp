#include "engine/core/Text.h"
#include "engine/net/Download.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/core/Files.h"
#include "engine/net/Compression.h"
#include "engine/scene/World.h"
#include "tests/support/Line.h"
#include "tests/support/LoopbackServer.h"

namespace Engine {
namespace {

TEST(Download, GivesTheContentOrAnError) {
  const std::filesystem::path file =
      std::filesystem::temp_directory_path() / ("engine download " + std::to_string(getpid()) + ".txt");
  ASSERT_TRUE(WriteFile(file, "content"));
  const Download good("file://" + file.parent_path().string() + "/" + EscapeUrl(file.filename().string()));
  while (!good.IsDone()) {
  }
  EXPECT_EQ(good.GetError(), "");
  EXPECT_EQ(good.GetContent(), "content");
  std::filesystem::remove(file);

  for (const char* url :
       {"file:///nowhere/at/all", "http://127.0.0.1:1/x", "gopher://localhost/", "no address"}) {
    const Download bad(url);
    bad.Finish();
    EXPECT_NE(bad.GetError(), "") << url;
    EXPECT_EQ(bad.GetContent(), "");
  }
}

TEST(Download, GoesOnWhereTheLastOneBrokeOff) {
  using Testing::LoopbackServer;
  const std::string head = "HTTP/1.1 200 OK\r\nETag: \"1\"\r\nContent-Length: 10\r\n\r\n";
  for (const bool hasChanged : {false, true}) {
    int attempts = 0;
    const LoopbackServer server([&](const LoopbackServer::Request& request) {
      if (attempts++ == 0) return LoopbackServer::Reply{head + "01234", true};
      // The line is still dead, and then strangers answer.
      if (attempts == 2) return LoopbackServer::Reply{"", true};
      if (attempts == 3) return LoopbackServer::Answer(403, "<html>");
      if (attempts == 4) return LoopbackServer::Answer(200, "<html>");
      if (attempts == 5) return LoopbackServer::Answer(200);
      EXPECT_NE(request.GetHeader("User-Agent"), "");
      EXPECT_EQ(request.GetHeader("Range"), "bytes=5-");
      EXPECT_EQ(request.GetHeader("If-Range"), "\"1\"");
      return hasChanged ? LoopbackServer::Answer(200, "another")
                        : LoopbackServer::Answer(206, "56789", "Content-Range: bytes 5-9/10\r\n");
    });
    for (const auto& [content, hasFailed] :
         {std::pair("", true), {"", true}, {"", true}, {"<html>", false}, {"", false}}) {
      const Download broken(server.GetUrl("a"));
      broken.Finish();
      EXPECT_EQ(broken.GetContent(), content);
      EXPECT_EQ(!broken.GetError().empty(), hasFailed);
    }
    const Download whole(server.GetUrl("a"));
    whole.Finish();
    EXPECT_EQ(whole.GetError(), "");
    EXPECT_EQ(whole.GetContent(), hasChanged ? "another" : "0123456789");
  }
}

TEST(Download, BeginsAnewWhereNothingButTheEndOfTheAnswerWasMissing) {
  using Testing::LoopbackServer;
  int attempts = 0;
  const LoopbackServer server([&](const LoopbackServer::Request& request) {
    if (attempts++ == 0) {
      return LoopbackServer::Reply{
          "HTTP/1.1 200 OK\r\nETag: \"1\"\r\nTransfer-Encoding: chunked\r\n\r\n5\r\nwhole\r\n", true};
    }
    return request.GetHeader("Range").empty() ? LoopbackServer::Answer(200, "whole")
                                              : LoopbackServer::Answer(416, "");
  });
  for (const bool isWhole : {false, false, true}) {
    const Download download(server.GetUrl("a"));
    download.Finish();
    EXPECT_EQ(download.GetContent(), isWhole ? "whole" : "") << download.GetError();
  }
}

TEST(Download, AFewPackedBytesDontFillTheMemory) {
  using Testing::LoopbackServer;
  const std::string packed = Compress(std::string(80u << 20, '\0'), Compression::Gzip);
  const LoopbackServer server(LoopbackServer::Answer(200, packed, "Content-Encoding: gzip\r\n"));
  const Download download(server.GetUrl());
  download.Finish();
  EXPECT_NE(download.GetError(), "");
}

TEST(Download, MayTakeLongButNotStandStill) {
  using Testing::LoopbackServer;
  const std::string content(10000, 'a');
  const LoopbackServer server(LoopbackServer::Answer(200, content));
  const std::string url = server.GetUrl();
  const std::string port = url.substr(url.rfind(':') + 1);
  for (const bool isDead : {false, true}) {
    ManualClock clock;
    World world{clock};
    Testing::Line line(std::stoi(port), 0);
    line.Is.Down = 250;
    const Download download("http://" + line.GetHost() + ":" + port, Download::Timing::World);
    // All of it waits in the line before time passes, so that it doesn't matter how quick the server is.
    std::size_t come = 0;
    const auto poll = [&] { line.Poll(0), download.IsDone(), come += line.TakeTraffic().Down; };
    ASSERT_TRUE(Testing::PollUntil(poll, [&] { return come > content.size(); }));
    if (isDead) line.SetIsDeadUntil(100);
    for (int second = 1; second < 60 && !download.IsDone(); second++) {
      clock.Advance(1);
      line.Poll(second);
    }
    EXPECT_TRUE(download.GetContent() == (isDead ? "" : content));
    EXPECT_EQ(download.GetError(), isDead ? "Nothing has come for too long" : "");
  }
}

}  // namespace
}  // namespace Engine

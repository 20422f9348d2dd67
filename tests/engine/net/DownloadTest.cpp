#include "engine/core/Text.h"
#include "engine/net/Download.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/core/Files.h"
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
      EXPECT_EQ(request.GetHeader("Range"), "bytes=5-");
      EXPECT_EQ(request.GetHeader("If-Range"), "\"1\"");
      return hasChanged ? LoopbackServer::Answer(200, "another")
                        : LoopbackServer::Answer(206, "56789", "Content-Range: bytes 5-9/10\r\n");
    });
    for (const char* content : {"", "", "", "<html>"}) {
      const Download broken(server.GetUrl("a"));
      broken.Finish();
      EXPECT_EQ(broken.GetContent(), content);
      EXPECT_EQ(broken.GetError().empty(), *content != 0);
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

}  // namespace
}  // namespace Engine

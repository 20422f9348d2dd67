#include "engine/core/EscapeUrl.h"
#include "engine/net/Download.h"

#include <gtest/gtest.h>

#include "engine/core/Files.h"

namespace Engine {
namespace {

TEST(Download, GivesTheContentOrAnError) {
  const std::filesystem::path file = std::filesystem::temp_directory_path() / "engine download.txt";
  ASSERT_TRUE(WriteFile(file, "content"));
  const Download good("file://" + file.parent_path().string() + "/" + EscapeUrl(file.filename().string()));
  while (!good.IsDone()) {
  }
  EXPECT_EQ(good.GetError(), "");
  EXPECT_EQ(good.GetContent(), "content");
  std::filesystem::remove(file);

  for (const char* url :
       {"file:///nowhere/at/all", "http://127.0.0.1:1/x", "gopher://localhost/", "no address"}) {
    const Download bad(url, 5);
    bad.Finish();
    EXPECT_NE(bad.GetError(), "") << url;
    EXPECT_EQ(bad.GetContent(), "");
  }
}

}  // namespace
}  // namespace Engine

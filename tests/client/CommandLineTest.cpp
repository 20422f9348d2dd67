#include <gtest/gtest.h>

#include "client/Options.h"

namespace {

TEST(CommandLine, ABackendNeedsAnAddressThatCanExist) {
  EXPECT_EQ(Options::Parse({"--backend", "http://127.0.0.1:7340/"}).Game.BackendUrl,
            "http://127.0.0.1:7340/");
  for (const char* address :
       {"http://127.0.0.1:99999/", "http://127.0.0.1:abc/", "http://", "127.0.0.1:7340"})
    EXPECT_THROW(Options::Parse({"--backend", address}), std::invalid_argument) << address;
}

}  // namespace

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <deque>

#include "engine/net/PeerAccounts.h"

namespace Engine {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

class PeerAccountsTest : public testing::Test {
 protected:
  PeerAccounts Accounts{{.Connections = 900, .Bytes = 3'000'000}};

  PeerAccounts::Peer& Add(const std::string& address, const std::string& name = "") {
    return _peers.emplace_back(Accounts, address,
                               [this, name = name.empty() ? address : name] { _gone.push_back(name); });
  }
  std::vector<std::string> Balance() {
    Accounts.Balance();
    return std::exchange(_gone, {});
  }

 private:
  std::deque<PeerAccounts::Peer> _peers;
  std::vector<std::string> _gone;
};

TEST_F(PeerAccountsTest, WhoeverHasTheMostConnectionsMakesPlaceAndTheIdleGoFirst) {
  PeerAccounts::Peer& first = Add("crowd", "first");
  Add("crowd", "second");
  for (int i = 0; i < 450; ++i) Add("school").SetIsPlayer(true);
  for (int i = 0; i < 448; ++i) Add("crowd");
  EXPECT_THAT(Balance(), IsEmpty()) << "there is place for all";

  first.NoteLife();
  Add("newcomer");
  EXPECT_THAT(Balance(), ElementsAre("second"));
  Add("school");
  EXPECT_THAT(Balance(), ElementsAre("crowd"));
}

TEST_F(PeerAccountsTest, AmongManyWhoHaveLittleTheSilentGo) {
  for (int i = 0; i < 898; ++i) Add("stranger " + std::to_string(i));
  Add("player").SetIsPlayer(true);
  Add("player");
  Add("player");
  EXPECT_THAT(Balance(), ElementsAre("stranger 0"));
}

TEST_F(PeerAccountsTest, PlayersAtAFewAddressesMakePlaceForANewcomer) {
  for (int i = 0; i < 900; ++i) Add("crowd " + std::to_string(i % 25)).SetIsPlayer(true);
  Add("newcomer");
  EXPECT_THAT(Balance(), ElementsAre("crowd 0"));
}

TEST_F(PeerAccountsTest, PlayersWithAnAddressEachStay) {
  for (int i = 0; i < 900; ++i) Add("player " + std::to_string(i)).SetIsPlayer(true);
  Add("newcomer");
  EXPECT_THAT(Balance(), ElementsAre("newcomer"));
}

TEST_F(PeerAccountsTest, WhatAPlayerOpensAgainWithoutNoticingMakesPlaceForANewcomer) {
  for (int i = 0; i < 450; ++i) {
    Add("school").SetIsPlayer(true);
    Add("school", "spare").SetIsPlayer(true, true);
  }
  Add("school", "newcomer");
  EXPECT_THAT(Balance(), ElementsAre("spare"));
}

TEST(RestingPeers, MakePlaceForAClassThatStartsBehindOneAddress) {
  PeerAccounts accounts({.Connections = 900, .Rest = 0ms});
  std::deque<PeerAccounts::Peer> peers;
  std::map<std::string, int> gone;
  const auto add = [&](const std::string& address, const std::string& name) -> PeerAccounts::Peer& {
    return peers.emplace_back(accounts, address, [&gone, name] { ++gone[name]; });
  };
  for (int i = 0; i < 450; ++i) {
    const std::string address = "player " + std::to_string(i);
    add(address, "in use").SetIsPlayer(true);
    add(address, "spare").SetIsPlayer(true, true);
  }
  for (int i = 0; i < 90; ++i) add("school", "newcomer");
  accounts.Balance();
  EXPECT_THAT(gone, ElementsAre(std::pair("spare", 90)));
}

TEST_F(PeerAccountsTest, WhoeverLetsTheMostBytesWaitGoes) {
  Add("slow").SetBytes(900'000);
  for (int i = 0; i < 4; ++i) Add("greedy", std::to_string(i)).SetBytes(500'000);
  EXPECT_THAT(Balance(), IsEmpty());
  Add("slow").SetBytes(300'000);
  EXPECT_THAT(Balance(), ElementsAre("0"));
}

TEST_F(PeerAccountsTest, WhoeverAsksForTooMuchWorkWaitsAndAStrangerSooner) {
  PeerAccounts::Peer& stranger = Add("stranger");
  PeerAccounts::Peer& player = Add("player");
  player.SetIsPlayer(true);
  for (PeerAccounts::Peer* peer : {&stranger, &player}) peer->Charge(500ms);
  const auto now = PeerAccounts::Clock::now();
  EXPECT_GT(Add("stranger").GetOverdraft(now), 0) << "a new connection doesn't help";
  EXPECT_EQ(player.GetOverdraft(now), 0);
  EXPECT_EQ(stranger.GetOverdraft(now + 1min), 0);
  player.Charge(5s);
  EXPECT_GT(player.GetOverdraft(now), 0);
}

}  // namespace
}  // namespace Engine

#include <gmock/gmock.h>

#include "framework/social/alliances/Alliance.h"
#include "game/social/tabs/AllianceList.h"
#include "game/social/tabs/search/AllianceFilters.h"

namespace KT::BuildMap::UI::Alliance {
namespace {

using Kind = AllianceFilters::Kind;

TEST(AllianceFilters, TypesAndMembersStartOverAndTheOthersStopAtZero) {
  struct {
    Kind What;
    int Start, Down, Up;
  } const cases[] = {{Kind::Type, 0, 3, 1},
                     {Kind::MinMembers, 0, 10, 1},
                     {Kind::MaxMembers, 10, 9, 0},
                     {Kind::MinTrophies, 0, 0, 100},
                     {Kind::MinLevel, 0, 0, 1}};
  for (const auto& [kind, start, down, up] : cases) {
    AllianceFilters lowered(10);
    EXPECT_EQ(lowered.Get(kind), start);
    lowered.Step(kind, -1);
    EXPECT_EQ(lowered.Get(kind), down);
    AllianceFilters raised(10);
    raised.Step(kind, 1);
    EXPECT_EQ(raised.Get(kind), up);
  }
}

TEST(AllianceList, MembersStandByTrophiesThenByLevelAndThenByTheirIdsAsText) {
  Quarrow::Social::Alliance alliance;
  const auto add = [&](const char* id, int score, int level) {
    const auto data = std::make_shared<Quarrow::Social::SocialPlayer::BasicData>();
    data->Uid = id;
    data->Score = score;
    data->Level = level;
    const auto player = std::make_shared<Quarrow::Social::SocialPlayer>();
    player->AddComponent(data);
    alliance.AddMember(player);
  };
  add("999", 50, 2);
  add("1000", 50, 2);
  add("7", 50, 3);
  add("8", 400, 1);
  std::vector<std::string> ids;
  for (const auto& member : RankMembers(alliance)) ids.push_back(member->GetUid());
  EXPECT_THAT(ids, testing::ElementsAre("8", "7", "1000", "999"));
}

}  // namespace
}  // namespace KT::BuildMap::UI::Alliance

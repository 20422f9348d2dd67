#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/TextInput.h"
#include "engine/ui/text/Label.h"
#include "framework/social/alliances/AlliancePlayer.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/cards/UnitBaseModel.h"
#include "game/model/season/SeasonModel.h"
#include "game/player/UserData.h"
#include "game/player/city/City.h"
#include "game/player/city/ResourceChecker.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceUtils.h"
#include "game/social/gifts/AllianceMessage.h"
#include "game/social/gifts/AlliancesMessageCenter.h"
#include "game/social/model/AllianceTournamentData.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/model/MemberProfile.h"
#include "game/social/service/SocialService.h"
#include "game/social/tabs/lobby/AllianceViewLobbyPresenter.h"
#include "game/social/tabs/members/TooltipMemberController.h"
#include "game/social/tabs/profile/PopupMemberStatsPresenter.h"
#include "game/social/tabs/tournament/AllianceViewTournamentPresenter.h"
#include "game/ui/cards/UnitCardViewPresenter.h"
#include "tests/client/RunningClient.h"

namespace KT {
namespace {

using testing::ElementsAre;

class AllianceTabs : public RunningClient {
 protected:
  AllianceTabs() {
    Start(Server::Progress::Veteran);
    See("ZIZButton", 60);
    PlayUntil([] { return Social().HaveAllianceLoaded() && Social().HaveAllianceChestLoaded(); });
  }

  static SocialService& Social() { return *ServiceLocator::GetSocialService(); }
  static KTAlliance& Own() { return *Social().GetAllianceData(); }
  static std::string Me() { return AllianceUtils::GetUserId(); }

  std::vector<std::string> ReadAll(const std::string& target) {
    std::vector<std::string> texts;
    for (const Label* label : Get(target).FindAllBelow<Label>()) texts.push_back(label->GetText());
    return texts;
  }
};

TEST_F(AllianceTabs, ATooltipOffersWhatThePlayersRankMayDo) {
  std::vector<std::string> mates;
  for (const auto& member : Own().GetMembers()) {
    if (member->GetUid() != Me()) mates.push_back(member->GetUid());
  }
  struct {
    int Own, Mate, OtherColeaders;
    std::vector<std::string> Options;
  } const cases[] = {{0, 1, 1, {"Profile", "Promote", "Leader", "Demote", "Elder", "Remove"}},
                     {0, 2, 1, {"Profile", "Promote", "Co-leader", "Demote", "Member", "Remove"}},
                     {0, 2, 2, {"Profile", "Demote", "Member", "Remove"}},
                     {0, 3, 2, {"Profile", "Promote", "Elder", "Remove"}},
                     {1, 2, 0, {"Profile", "Demote", "Member", "Remove"}},
                     {1, 3, 0, {"Profile", "Promote", "Elder", "Remove"}},
                     {1, 1, 0, {"Profile"}},
                     {2, 3, 0, {"Profile"}}};
  for (const auto& [own, rank, coleaders, options] : cases) {
    Own().SetMemberRank(Me(), own);
    Own().SetMemberRank(mates.at(0), rank);
    for (int i = 1; i < std::ssize(mates); i++) Own().SetMemberRank(mates[i], i <= coleaders ? 1 : 3);
    const auto tooltip = Make<TooltipMemberController>(
        TooltipMemberTarget{.MemberId = mates[0], .NameMember = "Mate", .AllianceId = Own().Id});
    tooltip->ShowView();
    EXPECT_EQ(ReadAll("KTTooltipAlliance/grid"), options) << own << " " << rank << " " << coleaders;
    tooltip->HideView();
    Play(0.1);
  }
}

TEST_F(AllianceTabs, TheChestFillsLevelByLevelWithWhatThePlayerHasNotSeen) {
  int& seen = ServiceLocator::GetUserData()->CurrentAllianceChestContributions;
  const auto getFlags = [](int level) {
    const auto& alliances = ServiceLocator::GetGameData()->GetAllianceGameData();
    return Engine::Require(alliances.GetAllianceChestLevelByRealLevel(level))->Contributions;
  };
  const int first = getFlags(1), second = getFlags(2);
  Own().TotalDailyContributions = second + 10;
  seen = first / 2;
  auto& lobby =
      Views::GetPresenter<AllianceViewLobbyPresenter>(Views::Create("BuildMap/GUI/Alliance/LobbyTab"));
  lobby.InitTournament(true);
  std::vector<std::string> levels;
  PlayUntil([&] {
    if (const std::string level = Read("lobby/levelLabel"); levels.empty() || levels.back() != level)
      levels.push_back(level);
    return seen == second + 10;
  });
  Play(0.1);
  EXPECT_THAT(levels, ElementsAre("Level 0/10", "Level 1/10", "Level 2/10"));
  EXPECT_EQ(Read("lobby/chestProgressBar"), "10/" + std::to_string(getFlags(3) - second));
  EXPECT_EQ(Read("lobby/flagsSpentLabel"),
            "Level 2 reached, thanks to " + std::to_string(second) + " flags!");

  // Fewer than the player has seen are shown at once.
  Own().TotalDailyContributions = first - 1;
  lobby.InitTournament(true);
  EXPECT_EQ(Read("lobby/levelLabel"), "Level 0/10");
  EXPECT_EQ(Read("lobby/chestProgressBar"), std::to_string(first - 1) + "/" + std::to_string(first));
  EXPECT_EQ(Read("lobby/flagsSpentLabel"), "");
  EXPECT_EQ(seen, first - 1);

  Own().TotalDailyContributions = 7000;
  lobby.InitTournament(true);
  PlayUntil([&] { return seen == 7000; });
  Play(0.1);
  EXPECT_EQ(Read("lobby/levelLabel"), "Level 10/10");
  EXPECT_FALSE(Sees("lobby/chestProgressBar"));
}

TEST_F(AllianceTabs, TheTournamentCountsTheTrophiesUpToTheMilestonesThatTheyPass) {
  auto& tab = Views::GetPresenter<AllianceViewTournamentPresenter>(
      Views::Create("BuildMap/GUI/Alliance/TournamentTab"));
  const auto data = std::make_shared<Model::Game::AllianceTournamentData::AllianceTournamentData>();
  data->AllianceSeason.SeasonName = "SEASON_NAME_KEY";
  data->AllianceSeason.SeasonPosition = 2;
  data->AllianceMilestones.MaxTrophiesWon = 300;
  data->AlliancePlayerTournament.AlliancePlayersList = {{.GemsReward = 5, .TrophiesWonSeason = 120}};
  // The configuration may count a reward that it lacks.
  for (auto& milestone : ServiceLocator::GetGameData()->GetSeasons().Milestones) milestone.NumRewards++;
  // A mate may receive a card before the season has been loaded.
  tab.ShowMemberListInGrid(Own());
  tab.InitTournament(data);
  tab.ShowWithoutTransition();
  Play(0.5);
  EXPECT_TRUE(Sees("tournament/second"));
  EXPECT_FALSE(Sees("tournament/first") || Sees("tournament/positionLabel"));
  EXPECT_EQ(Read("tournament/milestoneProgressBar"), "300/700");
  EXPECT_EQ(Read("tournament/won"), "+ 120");

  int& seen = ServiceLocator::GetUserData()->AllianceMilestoneSeasonTrophiesWon;
  seen = 50;
  tab.InitTrophiesMilestoneAnimation();
  EXPECT_EQ(Read("tournament/milestoneProgressBar"), "50/100");
  PlayUntil([&] { return seen == 300; });
  Play(0.1);
  EXPECT_EQ(Read("tournament/milestoneProgressBar"), "300/700");
}

TEST_F(AllianceTabs, AProfileShowsWhatItsCardsCostAndLeavesOutWhatItCannotShow) {
  const auto findCardOf = [](int cost) {
    for (int id = 1;; ++id) {
      const auto* card = ServiceLocator::GetGameData()->FindUnitById(id);
      if (card && card->ManaCost == cost) return id;
    }
  };
  MemberProfile profile{.UserId = "77"};
  profile.DefensesMemberStats = {.DefenseLevel = 3, .Defenses = {{"Moat", 1}, {"Cannon", 1}}};
  struct {
    std::vector<int> Costs;
    const char* Average;
    int Cards;
  } const cases[] = {{{}, "0", 0}, {{3, 4, 4}, "3.6", 3}, {{2, 2, 2, 2, 4, 4, 4, 4, 5, 5}, "3", 8}};
  for (const auto& [costs, average, cards] : cases) {
    profile.TeamMemberStats.Team = {{-5, 1}};
    for (const int cost : costs) profile.TeamMemberStats.Team.push_back({findCardOf(cost), 1});
    auto& view = Views::Create("BuildMap/GUI/Alliance/PopupAllianceProfile");
    Views::GetPresenter<PopupMemberStatsPresenter>(view).InitMemberStats(profile);
    EXPECT_EQ(Read("averageCost"), average);
    EXPECT_EQ(view.FindAllBelow<UnitCardViewPresenter>().size(), cards + 1);
    Engine::Destroy(&view);
    Play(0.1);
  }
}

TEST_F(AllianceTabs, TheLongestTextsCanBeRead) {
  constexpr float kSmallestFont = 18;
  Own().Description =
      "We fight every evening and fill the chest by midnight. Ask for cards, give what you can, and don't "
      "stay away for more than three days, ok?!";
  Press("AllianceButton");
  Press("Great!");
  Press("allianceMember");
  See("groupLocation");
  EXPECT_GE(Get("descriptionAlliance").Get<Label>()->GetShownFontSize(), kSmallestFont);
  Press("giftsTab");
  See("giftMessage/A gift from *");
  Label& title = *Get("giftMessage/titleLbl").Get<Label>();
  title.SetText("A gift from Hamish MacGregor");
  EXPECT_GE(title.GetShownFontSize(), kSmallestFont);
}

TEST_F(AllianceTabs, APrizeWaitsForItsAnswerAndMayBeClaimedAgainAfterAFailure) {
  Press("AllianceButton");
  Press("Great!");
  Press("giftsTab");
  See("milestoneReward");
  auto& inbox = Social().GetAllianceMessageCenter();
  const auto gifts = inbox.GetGifts();
  const GiftPtr prize = *std::ranges::find(gifts, AllianceMessage::MessageGift::MilestoneReward,
                                           [](const GiftPtr& gift) { return gift->GetMessageGift(); });
  IsBackendStalled = true;
  Press("milestoneReward/button");
  Play(1);
  EXPECT_TRUE(prize->IsClaimed() && Sees("milestoneReward/loadingSpinner"));
  inbox.DeleteAllianceMessages({{prize}, Quarrow::Base::Error("The books are closed")});
  EXPECT_FALSE(prize->IsClaimed() || Sees("milestoneReward/loadingSpinner"));
}

TEST_F(AllianceTabs, TheShopShowsThePurseThatTheScreenHides) {
  Press("AllianceButton");
  Press("PopupUpgradeAlliance/Continue");
  EXPECT_FALSE(Sees("purse/gems"));
  ServiceLocator::GetUserData()->GetCity().GetResourceChecker().OpenShopTreasure({}, 1);
  See("purse/gems");
  Press("KTShopView/Close");
  See("infoPanel");
  EXPECT_FALSE(Sees("purse/gems"));
}

TEST_F(AllianceTabs, WhatIsOpenStaysInSightWhenItsTabIsPressedAgain) {
  Press("AllianceButton");
  Press("Great!");
  for (const auto& [tab, content] : {std::pair("allianceMember", "members"), {"searchTab", "searchPanel"}}) {
    Press(tab);
    Play(0.5);
    Press(tab);
    EXPECT_EQ(Get(content).Get<Engine::Area>()->GetAlpha(), 1) << tab;
  }
  // A panel that comes back brings its buttons in their own colours.
  Press("allianceMember");
  EXPECT_EQ(Get("buttonLeave").Get<Engine::Button>()->GetState(), Engine::ButtonState::Normal);
  Press("searchTab");
  Get("searchPanel/field").FindBelow<Engine::TextInput>()->SetValue("of the");
  Press("searchPanel/Search");
  See("Keepers of the Nest");
  IsBackendStalled = true;
  Press("searchTab");
  EXPECT_TRUE(Sees("Keepers of the Nest"));
  IsBackendStalled = false;
  Play(0.5);
  Press("Keepers of the Nest");
  See("Tsukikage");
  IsBackendStalled = true;
  Press("searchTab");
  Play(0.5);
  EXPECT_FALSE(Sees("Tsukikage")) << "a member isn't what the search has found";
  IsBackendStalled = false;
  Press("giftsTab");
  See("A gift from *");
  IsBackendStalled = true;
  Press("giftsTab");
  EXPECT_TRUE(Sees("A gift from *"));
}

}  // namespace
}  // namespace KT

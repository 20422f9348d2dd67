#include "engine/ui/widgets/Area.h"
#include "game/events/ProgressEvents.h"
#include "game/goals/achievements/PopupAchievementsRowViewPresenter.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/player/UserData.h"
#include "game/popups/league/PopupLeagueUnlockedController.h"
#include "game/popups/lists/PopupScrollListViewPresenter.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/root/GUIController.h"
#include "tests/client/RunningClient.h"

namespace KT {
namespace {

using Row = PopupAchievementsRowViewPresenter;

class Popups : public RunningClient {
 protected:
  Popups() {
    Start(Server::Progress::Veteran);
    See("ZIZButton", 60);
  }

  /// A list of three achievements, whose ids are their places.
  PopupScrollListViewPresenter& ShowAchievements() {
    auto& list =
        Views::GetPresenter<PopupScrollListViewPresenter>(Views::Create("Common/Popups/PopupScrollListView"));
    for (int id = 0; const auto claim :
                     {Row::EClaimState::Claim, Row::EClaimState::OnProgress, Row::EClaimState::Finished}) {
      Row& row = Views::GetPresenter<Row>(Views::Create("Common/Popups/PopupAchievementsRow"));
      row.SetId(id++);
      row.SetData({row.GetId(), "wins", id, "Champion", "Win 10 battles", 4, 10, claim, 5});
      row.SetView();
      list.AddRow(row);
    }
    list.RepositionItems();
    list.Show();
    Play(1);
    return list;
  }
};

TEST_F(Popups, ANewLeagueListsItsCardsAndOnlyItsMainButtonTellsTheTutorials) {
  const auto& player = *ServiceLocator::GetUserData();
  const auto& seen = Record<Events::OnLeagueUnlockedViewShown>();
  Model::User::UserData::CardDataList cards;
  player.GetCardsByLeague(cards, false);
  cards.resize(25, cards.front());
  for (const auto& [button, events] : {std::pair{"Close", 0u}, {"Continue", 1u}}) {
    const auto popup = Make<PopupLeagueUnlockedController>(cards);
    popup->ShowView();
    bool isLaidOut = false;
    popup->GetPopupLeagueUnlockedViewPresenter()->OnRepositionUnits.Add({this, [&] { isLaidOut = true; }});
    Play(1);
    EXPECT_TRUE(isLaidOut);
    EXPECT_EQ(Get("LeagueUnlocked/cards").GetChildCount(), std::ssize(cards));
    EXPECT_LE(
        Engine::GetBounds(Get("LeagueUnlocked/cards"), Get("LeagueUnlocked/window").GetTransform()).Width,
        1200);
    EXPECT_EQ(Read("trophiesGrp"), std::to_string(player.GetCurrentLeague()->PromotionTrophies) + "+");
    EXPECT_EQ(popup->GetViewElement(UIElementType::VuzazozuzarButton, nullptr),
              &Get("LeagueUnlocked/Continue"));
    Press(std::string("LeagueUnlocked/") + button);
    Play(1);
    EXPECT_EQ(seen.size(), events);
    EXPECT_FALSE(ServiceLocator::GetGUIController()->IsAnyViewOpen());
  }
}

TEST_F(Popups, AnAchievementIsClaimedOnceAndComesBackWithItsNextTier) {
  Row& row = static_cast<Row&>(*ShowAchievements().FindRowByPresenterId(0));
  row.SetData({.Stars = 2, .Claim = Row::EClaimState::Claim});
  std::vector<int> tiers;
  row.OnHandleButtonClaimClicked.Add(
      {this, [&](ButtonViewPresenter&, const auto& claim) { tiers.push_back(claim.AchievementTier); }});
  Press("Achievement/Claim");
  Get("Achievement/Claim").Get<ButtonViewPresenter>()->ButtonClicked();
  EXPECT_EQ(tiers, std::vector{2});

  row.SetData({.Stars = 3, .Value = 10, .ValueMax = 50});
  row.DelayedShow();
  Play(1);
  EXPECT_TRUE(row.IsShown());
  EXPECT_EQ(Read("Achievement/achievementBar"), "10 / 50");
  EXPECT_FALSE(Sees("Achievement/Claim"));
}

TEST_F(Popups, RowsSlideUpIntoTheGapOfOneThatIsRemoved) {
  PopupScrollListViewPresenter& list = ShowAchievements();
  const auto getHeightOf = [&](int id) {
    return list.FindRowByPresenterId(id)->GetTransform().GetLocalPosition().Y;
  };
  const std::array heights{getHeightOf(0), getHeightOf(1)};
  EXPECT_FALSE(list.RemoveRowByPresenterId(9));
  bool isFinished = false;
  EXPECT_TRUE(list.RemoveRowByPresenterId(0, {this, [&] { isFinished = true; }}));
  Play(1);
  EXPECT_TRUE(isFinished);
  EXPECT_EQ((std::array{getHeightOf(1), getHeightOf(2)}), heights);
}

}  // namespace
}  // namespace KT

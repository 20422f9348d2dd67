#include "engine/core/Base64.h"
#include "game/battle/driver/BattleController.h"
#include "game/goals/replays/PopupDovuzoVAViewController.h"
#include "game/model/cards/UnitBaseModel.h"
#include "tests/game/goals/BoardsFixture.h"

namespace KT {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class ReplaysPopup : public BoardsFixture {
 protected:
  ReplaysPopup() {
    Popup->ShowView();
    Pass(0.5);
  }

  /// Battles of players with these names, the first ones with a deck and mana of their mates.
  static std::string List(const std::vector<std::string>& names) {
    std::string entries;
    for (const std::string& name : names) {
      entries += (entries.empty() ? "" : ", ") + std::string("{'match_id': 'match of ") + name +
                 "', 'time': 1699999990, 'left_player': {'id': 5, 'name': '" + name +
                 "', 'flags_won': 2, 'extra_mana': 3, 'deck': {'cards': [{'id': 1101, 'level': 2}, {'id': "
                 "99, 'level': 1}]}}, "
                 "'right_player': {'id': 6, 'name': 'Rival', 'rank': 3}}";
    }
    return "{'has_min_version': true, 'list': [" + entries + "]}";
  }
  std::string GetChannel() const {
    return Http.Requests.back().GetQueryParams()->Get<std::string>("channel");
  }

  std::shared_ptr<PopupDovuzoVAViewController> Popup = Make<PopupDovuzoVAViewController>();
};

TEST_F(ReplaysPopup, OnlyTheLeagueOnTheScreenFillsTheList) {
  EXPECT_EQ(GetChannel(), "league_02");
  Press("Next");
  Press("Next");
  Press("Previous");
  EXPECT_EQ(GetChannel(), "league_03");
  Answer(List({"Early"}), 2);
  EXPECT_THAT(Read("playerName"), IsEmpty());
  Answer(List({"Ann"}), 2);
  EXPECT_THAT(Read("playerName"), ElementsAre("Ann", "Rival"));
  Answer(List({"Late"}));
  Http.Answer(500);
  EXPECT_THAT(Read("playerName"), ElementsAre("Ann", "Rival"));
  // The list goes only once the wheel is due.
  Press("Previous");
  Press("Previous");
  EXPECT_TRUE(Sees("playerName"));
  Pass(0.5);
  EXPECT_FALSE(Sees("playerName"));
  EXPECT_EQ(GetChannel(), "league_01");
  EXPECT_FALSE(Sees("Previous"));
}

TEST_F(ReplaysPopup, HasTabsForWhoeverListensToTheSecondOne) {
  auto& view = *Engine::FindObject("PopupDovuzoVAView(Clone)")
                    ->Get<BuildMap::UI::DovuzoVA::PopupDovuzoVAViewPresenter>();
  EXPECT_FALSE(Sees("Battles"));
  bool isPressed = false;
  view.BattlesButtonTouch.Add({&view, [&] { isPressed = true; }});
  Press("Next");
  Press("Battles");
  EXPECT_TRUE(isPressed);
}

TEST_F(ReplaysPopup, ABattleThatCantBePlayedFreesTheList) {
  Answer(List({"Ann"}));
  const std::string cut = Engine::ToBase64(std::string("\5\0\0\0\1\1", 6));
  const std::string beforeItsBegin = Engine::ToBase64(std::string("\xff\xff\xff\xff\0", 5));
  for (const std::string& blob : {std::string(), std::string("no base64!"), cut, beforeItsBegin}) {
    Press("buttonWatch");
    EXPECT_TRUE(Sees("topBlocker"));
    Queue.Answer(Queue.Commands.size() - 1, "{\"blob\": \"" + blob + "\"}");
    EXPECT_FALSE(Sees("topBlocker")) << blob;
    EXPECT_TRUE(Sees("buttonWatch"));
    EXPECT_TRUE(Sees("PopupErrorView"));
    Engine::Destroy(Engine::FindObject("PopupErrorView(Clone)"));
  }
  Press("buttonWatch");
  Queue.Answer(Queue.Commands.size() - 1, "", Quarrow::Base::Error("refused"));
  EXPECT_FALSE(Sees("topBlocker"));
  EXPECT_FALSE(BattleController::IsReplayMatch());
  EXPECT_THAT(Player->DovuzoVABattlesViewed, IsEmpty());
}

TEST_F(ReplaysPopup, ClosingTheListGivesTheReplayUp) {
  Answer(List({"Ann"}));
  Press("buttonWatch");
  EXPECT_THAT(Queue.Describe(), ElementsAre(R"(match_replays.tv.view_replay {"match_id":"match of Ann"})"));
  Popup->HideView();
  Queue.Answer(0, "{}");
  Pass(0.5);
  EXPECT_FALSE(Sees("PopupErrorView") || Sees("PopupDovuzoVAView"));
}

TEST_F(ReplaysPopup, ARowThatIsUsedAgainShowsNothingOfItsLastBattle) {
  Answer(List({"Ann"}));
  const std::string card = Config.FindUnitById(1101)->Type;
  EXPECT_TRUE(Sees(card) && Sees("extraManaGrp"));
  Player->DovuzoVABattlesViewed = {"match of Ben"};
  Press("Next");
  Answer("{'has_min_version': true, 'list': [{'match_id': 'match of Ben'}]}");
  EXPECT_THAT(Read("playerName"), ElementsAre("", ""));
  EXPECT_FALSE(Sees(card) || Sees("rank") || Sees("extraManaGrp"));
  EXPECT_THAT(Read("labelResult"), ElementsAre("0 - 0"));

  Press("Next");
  Answer("{'has_min_version': true, 'list': [3, {}, null]}");
  EXPECT_TRUE(Sees("noMatchesSp"));
  Press("Next");
  Answer("{}");
  EXPECT_TRUE(Sees("upgradeSp"));
  EXPECT_FALSE(Sees("Next"));
}

}  // namespace
}  // namespace KT

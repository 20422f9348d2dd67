#include "framework/attributes/MakeDic.h"
#include "game/model/GameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/chests/ChestUtils.h"
#include "game/model/player/UserData.h"
#include "game/model/player/city/City.h"
#include "game/rewards/screen/CardRewardsViewController.h"
#include "game/services/ServiceLocator.h"
#include "tests/client/RunningClient.h"

namespace KT {
namespace {

using Common::UI::Cards::Controllers::CardRewardsViewController;

TEST_F(RunningClient, TheRewardsOfAChestCanBeShownOnceMoreAndLeftByTheRetryBar) {
  Start(Server::Progress::Veteran);
  See("ZIZButton", 60);
  const auto& gameData = *ServiceLocator::GetGameData();
  const auto screen = Make<CardRewardsViewController>(gameData.GetChests().GetByNameId("chest_silver"));
  const auto rewards = Model::Chests::ChestUtils::ParseRewards(
      gameData, *Quarrow::Attributes::MakeDic({{"gold", 30}, {"gems", 2}}));
  int endings = 0;
  screen->InitChest(true);
  screen->ShowCards(rewards, {this, [&](const auto&) { endings++; }});
  // At full speed: the finger comes down again as soon as it is up.
  while (endings == 0) Press("colliderButton");

  screen->ShowView();
  screen->ShowRetryButtons(false);
  See("twoButtonsGrp/Gems");
  EXPECT_EQ(Read("gemsPointsGrp"), std::to_string(ServiceLocator::GetUserData()->GetCity().GetGems()));
  Press("twoButtonsGrp/Gems");
  Press("KTShopView/header/Close");
  Press("twoButtonsGrp/Back");
  Play(1);
  EXPECT_FALSE(screen->IsShown());
  See("ZIZButton");
}

}  // namespace
}  // namespace KT

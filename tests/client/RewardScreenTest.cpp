#include "framework/attributes/MakeDic.h"
#include "game/model/GameData.h"
#include "game/model/cards/UnitBaseModel.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/chests/ChestUtils.h"
#include "game/player/UserData.h"
#include "game/player/cards/UnitCardData.h"
#include "game/player/city/City.h"
#include "game/rewards/screen/CardRewardsViewController.h"
#include "game/services/ServiceLocator.h"
#include "tests/client/RunningClient.h"

namespace KT {
namespace {

using Common::UI::Cards::Controllers::CardRewardsViewController;

class RewardScreen : public RunningClient {
 protected:
  void SetUp() override {
    Start(Server::Progress::Veteran);
    See("ZIZButton", 60);
  }

  static Model::User::UserData& Player() { return *ServiceLocator::GetUserData(); }

  auto Open(const Model::Chests::ChestModel& chest,
            const std::shared_ptr<Quarrow::Attributes::AttrDic>& rewards) {
    const auto screen = Make<CardRewardsViewController>(chest);
    screen->InitChest(true);
    screen->ShowCards(Model::Chests::ChestUtils::ParseRewards(*ServiceLocator::GetGameData(), *rewards), {});
    return screen;
  }
  /// At full speed: the finger comes down again as soon as it is up.
  void TapThrough() {
    See("colliderButton");
    PressUntil("colliderButton", [] { return !Sees("colliderButton"); });
  }

  const std::shared_ptr<Quarrow::Attributes::AttrDic> Gold =
      Quarrow::Attributes::MakeDic({{"gold", 30}, {"gems", 2}});
};

TEST_F(RewardScreen, ShowsTheRewardsOnceMoreAndIsLeftByTheRetryBar) {
  const auto screen = Open(ServiceLocator::GetGameData()->GetChests().GetByNameId("chest_silver"), Gold);
  TapThrough();
  EXPECT_FALSE(screen->IsShown());

  screen->ShowView();
  screen->ShowRetryButtons(false);
  See("twoButtonsGrp/Gems");
  EXPECT_EQ(Read("gemsPointsGrp"), std::to_string(Player().GetCity().GetGems()));
  Press("twoButtonsGrp/Gems");
  Press("KTShopView/header/Close");
  Press("twoButtonsGrp/Back");
  Play(1);
  EXPECT_FALSE(screen->IsShown());
  See("ZIZButton");
}

TEST_F(RewardScreen, GoesOnWithoutAChestThatCantBeDownloadedAndClosesWithoutCards) {
  Findings.Allow("nowhere");
  Model::Chests::ChestModel chest;
  chest.PrefabName = "nowhere";
  const auto screen = Open(chest, Gold);
  See("chestGrp");
  TapThrough();
  EXPECT_FALSE(screen->IsShown());
  const auto empty = Open(chest, Quarrow::Attributes::MakeDic());
  PlayUntil([&] { return !empty->IsShown(); });
}

TEST_F(RewardScreen, LeavesTheChestsInTheirSlotsAfterOneFromTheShop) {
  Model::User::UserData::CardDataList cards;
  Player().GetUnitsCardData(cards, {});
  for (const auto& card : cards) Player().AddUnitCards(card->UnitModel->Type, 1, {});
  Press("ShopButton");
  Press("categoriesContainer/Chests");
  Press("items/Item/buyButton");
  Press("ChestPopup/Buy");
  TapThrough();
  Press("KTShopView/header/Close");
  See("Slot1/Chest/ready");
}

}  // namespace
}  // namespace KT

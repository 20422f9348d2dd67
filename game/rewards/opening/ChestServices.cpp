#include "game/rewards/opening/ChestServices.h"

#include "game/player/UserData.h"
#include "game/rewards/opening/ChestOpening.h"
#include "game/rewards/screen/CardRewardsViewController.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/root/GUIController.h"

namespace KT {

using ChestUtils::OpenedFrom;

void ChestServices::CheckChestStatus() {
  // The login reads the chests before the player's state is anybody's service.
  ServiceLocator::GetInstance()->CallMethodNextUpdate([] {
    if (ServiceLocator::GetUserData()) ChestUtils::CheckChestStatus();
  });
}

void ChestServices::SaveRewards(std::vector<Model::User::RewardModel>& rewards, Chest chest, bool sync) {
  ChestUtils::SaveRewards(*ServiceLocator::GetUserData(), rewards, chest, sync);
}

void ChestServices::OpenLeagueRankChestFromLogin(Chest chest) {
  ChestUtils::OpenLeagueRankChestFromLogin(chest);
}

bool ChestServices::IsChestOpen() const {
  return ServiceLocator::GetGUIController()
      ->IsOpen<Common::UI::Cards::Controllers::CardRewardsViewController>();
}

void ChestServices::OpenPendingShopChest(Chest chest, Engine::Callback<void()> finished) {
  ChestUtils::OpenShopChest(chest, {}, OpenedFrom::BUILDMAP, std::move(finished));
}

}  // namespace KT

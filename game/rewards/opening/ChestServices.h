#pragma once

#include "game/hud/HudServices.h"
#include "game/player/PlayerServices.h"
#include "game/utils/Service.h"

namespace KT::Model::Chests {
class ChestOpener;
}

namespace KT {

/// Opens chests for the player's state and the HUD, which know no reward screen.
class ChestServices final : public Model::User::IChestOpenings, public HUD::IHudChests {
 public:
  void CheckChestStatus() override;
  void SaveRewards(std::vector<Model::User::RewardModel>& rewards, Chest chest, bool sync) override;
  void OpenLeagueRankChestFromLogin(Chest chest) override;

  bool IsChestOpen() const override;
  void OpenPendingShopChest(Chest chest, Engine::Callback<void()> finished) override;

  /// Of the player's own chests. Each lives for as long as it has something to wait for.
  std::vector<std::weak_ptr<Model::Chests::ChestOpener>> Openers;

 private:
  Provided<ChestServices> _itself{this};
  Provided<IChestOpenings> _forTheState{this};
  Provided<IHudChests> _forTheHud{this};
};

}  // namespace KT

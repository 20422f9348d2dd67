#include "game/rewards/bar/BattleChestViewPresenter.h"

#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "game/assets/AssetManager.h"
#include "game/model/GameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/services/ServiceLocator.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Leagues {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<BattleChestViewPresenter>("KT.BuildMap.UI.Leagues.BattleChestViewPresenter");
});

/// By which the backgrounds rise to make room for the titles.
constexpr float kOffsetSize = 58;
constexpr int kDepthOnMap = 10;
constexpr int kDepthOverLeagues = 110;

}  // namespace

void BattleChestViewPresenter::UpdateChestsVisibility(bool trainingLeagueFinished, bool isOnMap) {
  SetLayer(isOnMap ? "UI 2D Back" : "UI 2D Middle");
  SetBaseViewDepth(isOnMap ? kDepthOnMap : kDepthOverLeagues);
  _milestoneChest->SetIsActive(!isOnMap && trainingLeagueFinished && ShowMilestoneChest());
  for (const auto& title : _titles) title->SetIsActive(!isOnMap);
  for (const auto& background : _containersBackground) {
    background->GetTransform().SetLocalPosition({0, isOnMap ? 0 : kOffsetSize, 0});
  }
  for (const auto& slot : _chestSlotList) {
    slot->FindBelow("textSlot")
        ->Get<Label>()
        ->SetText(Localize(isOnMap ? "HUD_CHEST_SLOT_KEY" : "HUD_CHEST_SLOT_LOBBY_KEY"));
  }
  _treasureChestGrp->GetTransform().SetLocalPosition(
      trainingLeagueFinished ? _treasureChestGrpOriginalPosition : _treasureChestGrpCenteredPosition);
  _specialTreasureChestGrp->SetIsActive(trainingLeagueFinished);
}

bool BattleChestViewPresenter::ShowMilestoneChest() {
  const auto& gameData = *ServiceLocator::GetGameData();
  const auto* step = gameData.GetLeagues().GetNextHighestRankingEver();
  if (!step) return false;
  const auto* chest = gameData.GetChests().FindByNameId(step->RewardName);
  const auto* league = gameData.GetLeagues().FindByNameID(step->LeagueID);
  AssetManager::GetInstance().DownloadThumbnail(
      _textureChest.Get(), chest ? chest->ThumbName : Engine::Require(league)->LeagueLogoBundle, {}, true);
  _labelReward->SetText(chest ? Localize("HUD_LEAGUES_RIBBON_NEXT_FREE_CHEST_KEY", chest->GetName())
                              : Localize("HUD_LEAGUES_NEXT_STEP_KEY"));
  _labelTrophiesAmount->SetText(std::to_string(step->Trophies));
  return true;
}

SceneObject* BattleChestViewPresenter::FindSlot(int slotId) const {
  return slotId >= 1 && slotId <= std::ssize(_chestSlotList) ? Engine::At(_chestSlotList, slotId - 1).Get()
                                                             : nullptr;
}

}  // namespace KT::BuildMap::UI::Leagues

#include "game/tutorials/missions/PopupStarterMissionsViewPresenter.h"

#include "engine/ui/layout/Grid.h"
#include "engine/ui/widgets/Picture.h"
#include "framework/core/Log.h"
#include "game/assets/AssetManager.h"
#include "game/events/AudioEvents.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/chests/ChestModel.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/player/UserData.h"
#include "game/player/progress/MissionsManager.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Missions::Presenters {
namespace {

using ActionType = Model::Game::Missions::StarterMissionActionTypes;

ENGINE_REGISTER([] {
  Engine::Register<StarterMissionRow>("KT.BuildMap.UI.Missions.Presenters.StarterMissionRow");
  Engine::Register<PopupStarterMissionsViewPresenter>(
      "KT.BuildMap.UI.Missions.Presenters.PopupStarterMissionsViewPresenter");
});

int GetProgress(const Model::Game::Missions::Missions& missions, ActionType type) {
  // clang-format off
  switch (type) {
    case ActionType::PlayBattle: return missions.NumPlayedBattles;
    case ActionType::OpenChest: return missions.NumChestsOpened;
    case ActionType::UpgradeHabitat: return missions.NumHabitatUpgraded;
    case ActionType::UpgradeDragon: return missions.NumCardsUpgraded;
  }
  // clang-format on
  return 0;
}

}  // namespace

void StarterMissionRow::Show(const Model::User::UserData& player) {
  const auto* mission = player.GetGameDataRef().GetMissions().FindStarterMissionByActionType(_actionType);
  if (!mission) {
    LOG_E("The configuration lacks the starter mission of " + _titleKey);
    return GetObject()->SetIsActive(false);
  }
  const int required = mission->ActionAmount;
  const int current = GetProgress(player.Missions, _actionType);
  AssetManager::GetInstance().DownloadThumbnail(_picture.Get(), _thumbnail);
  _title->SetText(Localize(_titleKey, required));
  _bar->SetBar(static_cast<float>(current), static_cast<float>(required),
               Quarrow::Utils::Format("{0}/{1}", current, required));
  _tick->SetIsActive(current >= required);
}

void PopupStarterMissionsViewPresenter::Init(const Model::User::UserData& player,
                                             const Model::Game::Missions::MissionsManager& missions) {
  for (const auto& row : _rows) row->Show(player);
  const auto* chest = missions.GetFinalChestRewardModel();
  _reward->SetIsActive(chest != nullptr);
  if (chest) LoadChestInfo(*chest, player);
  _battleButton->SetIsActive(!missions.HasCompletedAllStarterMissions());
  _claimButton->SetIsActive(missions.HasCompletedAllStarterMissions());
}

void PopupStarterMissionsViewPresenter::LoadChestInfo(const Model::Chests::ChestModel& chest,
                                                      const Model::User::UserData& player) {
  AssetManager::GetInstance().DownloadThumbnail(_chestToWin.Get(), chest.ThumbName);
  _numCardsInChest->SetText("x" + std::to_string(chest.CommonCardsAmount()));

  const bool goesByLeague = chest.TypeProgression == Model::Chests::TypeProgression::LEAGUE;
  const std::string league = goesByLeague ? Engine::Require(player.GetCurrentLeague())->LeagueID : "";
  int shown = 0;
  const auto fill = [&](int row, int amount, const char* sprite, const char* key, const char* color) {
    ShowItemCellRewardPresenter& cell = *Engine::At(_cellRewards, row);
    cell.GetObject()->SetIsActive(amount >= 1);
    if (amount < 1) return;
    const std::string number =
        row == 0 ? Model::Game::Resource::ConvertQuantityWithSpaces(amount) : std::to_string(amount);
    cell.SetReward(sprite, Localize(key, color, number, "[-]"));
    shown++;
  };
  fill(0, chest.MinGold(league), "ic-gold", "SHOP_CARD_GOLD_KEY", "[F1D839FF]");
  fill(1, chest.RareCardsAmount(league), "ic-card", "SHOP_CARD_RARES_KEY", "[FFC55FFF]");
  fill(2, chest.EpicCardsAmount(league), "ic-card", "SHOP_CARD_EPICS_KEY", "[FFBBFEFF]");
  _gridRewards->Get<Engine::Grid>()->Reposition();
  _backgroundRewards->SetHeight(_backgroundRewards->GetHeight() * shown);
}

void PopupStarterMissionsViewPresenter::OnGoToBattleButtonClicked() {
  Raise(KT::Common::Services::ButtonClickedEvent());
  GoToBattleButtonClicked();
}

void PopupStarterMissionsViewPresenter::OnCollectRewardButtonClicked() {
  Raise(KT::Common::Services::ButtonClickedEvent());
  CollectRewardButtonClicked();
}

void PopupStarterMissionsViewPresenter::OnTooltipClicked(SceneObject* button) {
  const StarterMissionRow* asked = button->FindAbove<StarterMissionRow>();
  for (const auto& row : _rows) {
    TooltipViewPresenter& tooltip = row->GetTooltip();
    if (row.Get() == asked && tooltip.IsHidden()) {
      tooltip.Show();
    } else {
      tooltip.Hide();
    }
  }
}

}  // namespace KT::BuildMap::UI::Missions::Presenters

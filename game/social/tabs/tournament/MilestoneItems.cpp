#include "game/social/tabs/tournament/MilestoneItems.h"

#include "engine/ui/UIRoot.h"
#include "engine/ui/layout/Grid.h"
#include "game/assets/AssetManager.h"
#include "game/model/chests/ChestModel.h"
#include "game/model/season/SeasonModel.h"
#include "game/ui/views/Views.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Alliance::Presenters {
namespace {

using Model::Game::Resource;

constexpr char kpathMilestoneItem[] = "BuildMap/GUI/Alliance/MilestoneItem";
constexpr char kpathMilestoneRewardItem[] = "BuildMap/GUI/Alliance/MilestoneRewardItem";

ENGINE_REGISTER([] {
  const std::string space = "KT.BuildMap.UI.Alliance.Presenters.";
  Engine::Register<MilestoneRewardItemViewPresenter>(space + "MilestoneRewardItemViewPresenter");
  Engine::Register<MilestonesitemViewPresenter>(space + "MilestonesitemViewPresenter");
});

}  // namespace

void MilestoneRewardItemViewPresenter::Init(const Model::Game::Season::MilestoneReward& milestoneReward,
                                            int trophiesMilestone, int maxTrophiesWon) {
  const auto show = [this](const std::string& icon, std::string text) {
    AssetManager::GetInstance().DownloadThumbnail(_rewardIcon.Get(), icon, {}, true);
    _descriptionLabel->SetText(std::move(text));
  };
  if (const auto& resource = milestoneReward.Resource) {
    show(Resource::GetResourceTypeTesture(resource->ResourceType), resource->Describe());
  } else if (const auto* chest = milestoneReward.ChestModelReward) {
    show(chest->ThumbName, Localize(chest->NameKey));
  }
  _checkSprite->SetIsActive(maxTrophiesWon >= trophiesMilestone);
}

MilestonesitemViewPresenter& MilestonesitemViewPresenter::Create(
    SceneObject& parent, const Model::Game::Season::SeasonMilestonesModel& milestone, int maxTrophiesWon,
    bool showsTrophies) {
  auto& item = Views::GetPresenter<MilestonesitemViewPresenter>(
      *Engine::AddChild(parent, Views::LoadTemplate(kpathMilestoneItem)));
  item.Init(milestone, maxTrophiesWon, showsTrophies);
  item.ShowWithoutTransition();
  return item;
}

void MilestonesitemViewPresenter::Init(const Model::Game::Season::SeasonMilestonesModel& milestone,
                                       int maxTrophiesWon, bool showsTrophies) {
  AssetManager::GetInstance().DownloadThumbnail(_tournamentIcon.Get(), kallianceTournamentTexture, {}, true);
  _trophiesGroup->SetIsActive(showsTrophies);
  _trophiesNeededLabel->SetText(std::to_string(milestone.Trophies));
  // The configuration counts the rewards in a column of its own, which may say more than there are.
  const int rewards = std::min(milestone.NumRewards, static_cast<int>(milestone.Rewards.size()));
  _plus->SetIsActive(rewards > 1);

  const SceneObject& rewardTemplate = Views::LoadTemplate(kpathMilestoneRewardItem);
  for (int index = 0; index < rewards; index++) {
    auto& reward =
        Views::GetPresenter<MilestoneRewardItemViewPresenter>(*Engine::AddChild(*_grid, rewardTemplate));
    reward.Init(Engine::At(milestone.Rewards, index), milestone.Trophies, maxTrophiesWon);
    reward.ShowWithoutTransition();
  }
  Engine::LayOut(*_grid);
}

}  // namespace KT::BuildMap::UI::Alliance::Presenters

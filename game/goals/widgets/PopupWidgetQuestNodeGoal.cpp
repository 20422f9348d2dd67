#include "game/goals/widgets/PopupWidgetQuestNodeGoal.h"

#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/assets/AssetManager.h"
#include "game/model/GameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/models/DragonUIUtils.h"

namespace KT::Common::UI::Popups::Presenters {
namespace {

const Color kOpenNode{202 / 255.f, 185 / 255.f, 143 / 255.f, 1};

ENGINE_REGISTER([] {
  Engine::Register<QuestNodeReward>("KT.Common.UI.Popups.Presenters.QuestNodeReward");
  Engine::Register<PopupWidgetQuestNodeGoal>("KT.Common.UI.Popups.Presenters.PopupWidgetQuestNodeGoal");
});

}  // namespace

void QuestNodeReward::Show(const Model::Game::Resource& reward, bool activeDummy) {
  _resourceLabel->SetText("x" + std::to_string(reward.Amount));
  if (reward.ResourceType != Model::Game::Resource::Type::CHEST)
    return AssetManager::GetInstance().DownloadThumbnail(
        _resourceTexture.Get(), reward.GetCardThumbnailName(reward.ResourceType), {}, true);
  const auto& chest = ServiceLocator::GetGameData()->GetChests().GetByNameId(reward.ChestName);
  _model3DObject = DragonUIUtils::GetChestPrefab(*this, chest.PrefabName, true, *_chest3DDummy);
  _chest3DDummy->SetIsActive(activeDummy);
}

void QuestNodeReward::ShowRarity(Rarity rarity) {
  _dragonStars->GetObject()->SetIsActive(true);
  _dragonStars->ApplyGoldRarity(rarity);
}

void PopupWidgetQuestNodeGoal::SetIsGoalEnabled(bool isEnabled) {
  _lockSprite->SetIsActive(!isEnabled);
}

void PopupWidgetQuestNodeGoal::SetTick(bool active) {
  _tickSprite->SetIsActive(active);
}

void PopupWidgetQuestNodeGoal::SetIsCurrent(bool isCurrent) {
  _glowSprite->SetIsActive(isCurrent);
  if (isCurrent) _background->SetColor(Color::White());
}

void PopupWidgetQuestNodeGoal::SetIsCompleted(bool isCompleted) {
  SetTick(isCompleted);
  _background->SetColor(isCompleted ? Color::White() : kOpenNode);
  _starSprite->SetSprite(isCompleted ? "ic-achievement" : "ic-achievement_bg");
}

void PopupWidgetQuestNodeGoal::SetGoal(const Model::Game::Resource* reward,
                                       const Model::Game::Resource* reward2, bool activeDummy) {
  if (reward) _reward->Show(*reward, activeDummy);
  if (reward2) _reward2->Show(*reward2, activeDummy);
}

}  // namespace KT::Common::UI::Popups::Presenters

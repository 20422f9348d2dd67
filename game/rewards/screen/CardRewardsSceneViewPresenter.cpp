#include "game/rewards/screen/CardRewardsSceneViewPresenter.h"

#include "engine/render/Camera.h"
#include "engine/tween/Tween.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/assets/AssetManager.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/cards/UnitBaseModel.h"
#include "game/model/cards/UnitUtils.h"
#include "game/model/rewards/RewardModel.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/bars/ValueIncreasers.h"
#include "game/ui/cards/DragonCardColorStorage.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Cards::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<CardRewardsSceneViewPresenter>(
      "KT.Common.UI.Cards.Presenters.CardRewardsSceneViewPresenter");
});

const char* LocalizedChestUnit(const Model::User::UnitBaseModel& unit) {
  using Model::Game::Rewards::RewardType;
  const RewardType type = Model::Game::Rewards::RewardUtils::GetRewardByUnit(&unit);
  if (type == RewardType::Dragon) return "HUD_CHEST_CARD_DRAGON_RARITY_KEY";
  return type == RewardType::Spell ? "HUD_CHEST_CARD_SPELL_RARITY_KEY" : "HUD_CHEST_CARD_DEFENSE_RARITY_KEY";
}

}  // namespace

// ---- counters ----

void CardRewardsSceneViewPresenter::Init(int gems, int gold) {
  _gemsLabelIncreaser->Init(gems);
  _goldLabelIncreaser->Init(gold);
}

void CardRewardsSceneViewPresenter::Add(Destination counter, int amount) {
  Counter& label = counter == Destination::Gems ? *_gemsLabelIncreaser : *_goldLabelIncreaser;
  label.SetValue(label.GetValue() + amount);
}

SceneObject& CardRewardsSceneViewPresenter::GetGroup(Destination destination) const {
  return *Engine::At(std::array{_vuzazozuzarGrp, _gemsPointsGrp, _goldGrp, _inventoryGroup}, destination);
}

Vector2 CardRewardsSceneViewPresenter::GetViewportPosition(Destination destination) const {
  const Engine::Camera& camera = *Engine::Require(GUIController::GetCameraForUIElement(*GetObject()));
  return camera.WorldToView(GetGroup(destination).GetTransform().GetPosition()).Flat();
}

Routine CardRewardsSceneViewPresenter::DoPlayCollect(Destination destination, Callback<void()> finished) {
  const float half = _vuzazozuzarAnimationTime / 2;
  Tween::Scale(GetGroup(destination), Engine::Between(Vector3::One(), Vector3::One() * 1.3f),
               {.Seconds = half, .Ease = Engine::Ease::InOutSine, .Times = 2, .Swings = true});
  co_yield Seconds{half + _vuzazozuzarAnimationTime * 1.1f};
  if (destination != Destination::Collection) ShowDestination(destination, false);
  finished();
}

void CardRewardsSceneViewPresenter::ShowHUD(bool show) {
  for (const auto& group : {_gemsPointsGrp, _goldGrp, _inventoryGroup, _buttonsGrp}) group->SetIsActive(show);
}

void CardRewardsSceneViewPresenter::ShowRetryButtons(bool showOnlyOneButton) {
  HideChestGroup();
  ShowHUD(true);
  _oneButtonGrp->SetIsActive(showOnlyOneButton);
  _twoButtonsGrp->SetIsActive(!showOnlyOneButton);
}

// ---- the chest ----

void CardRewardsSceneViewPresenter::ShowChestGroup(const std::string& thumbnail, int cards,
                                                   bool withAllianceInfo) {
  _chestGrp->SetIsActive(true);
  _allianceChestLiteGrp->SetIsActive(withAllianceInfo);
  AssetManager::GetInstance().DownloadThumbnail(_chestTexture.Get(), thumbnail);
  _cardsInChestLabel->SetText(std::to_string(_cardsNumber = cards));
}

void CardRewardsSceneViewPresenter::RemoveOneChestRewardNumber() {
  _cardsInChestLabel->SetText(std::to_string(--_cardsNumber));
}

void CardRewardsSceneViewPresenter::ShowExtraInfo(const AllianceChestInfo& info) {
  _allianceChestGrp->SetIsActive(true);
  for (const auto& label : _allianceChestLevelLabels) {
    label->SetText(Localize("HUD_ALLIANCE_CHEST_OPEN_CHEST_LEVEL_KEY", info.Level, info.MaxLevel));
  }
  for (const auto& label : _allianceChestExtraCardsLabels) {
    label->GetObject()->SetIsActive(info.ExtraCards > 0);
    label->SetText(Localize("HUD_ALLIANCE_CHEST_OPEN_EXTRA_CARDS_KEY", std::lrint(info.ExtraCards * 100)));
  }
  _labelAllianceChestRank->SetText(std::to_string(info.Rank));
  const auto* place =
      ServiceLocator::GetGameData()->GetAllianceGameData().GetChestLeaderBoardByRanking(info.Rank);
  if (!place) return;
  const std::optional<Color> medal = Color::Parse(place->SpriteColor);
  _spriteAllianceChestRank->SetIsEnabled(medal.has_value());
  if (medal) _spriteAllianceChestRank->SetColor(*medal);
}

// ---- the card ----

void CardRewardsSceneViewPresenter::ShowCardName(const Model::User::UnitBaseModel& unit, bool isDiscovered) {
  _unitNameLabel->SetText(Localize(unit.FriendlyName));
  _cardRarityLabel->SetText(
      Localize(LocalizedChestUnit(unit), Model::Game::User::UnitUtils::GetRarityText(unit.Rarity)));
  if (const auto* colors = DragonCardColorStorage::GetInstance())
    _cardRarityLabel->SetColor(colors->GetUnitColorsByRarity(unit).TextColor);
  _cardNameGrp->SetIsActive(true);
  _newCardDiscoveredGrp->SetIsActive(isDiscovered);
}

void CardRewardsSceneViewPresenter::HideCardName() {
  _cardNameGrp->SetIsActive(false);
  _newCardDiscoveredGrp->SetIsActive(false);
}

}  // namespace KT::Common::UI::Cards::Presenters

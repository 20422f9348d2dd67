#include "game/rewards/screen/Card2DViewPresenter.h"

#include "engine/render/Renderer.h"
#include "engine/tween/Tween.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/assets/AssetManager.h"
#include "game/model/cards/UnitBaseModel.h"
#include "game/model/rewards/RewardModel.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/bars/ProgressBar.h"
#include "game/ui/cards/DragonCardColorStorage.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/helpers/FrameTime.h"
#include "game/ui/root/GUIController.h"

namespace KT::Common::UI::Cards::Presenters {
namespace {

using Model::Game::Dragons::DragonTypes::Rarity;
using Model::Game::Rewards::RewardType;

/// Turns its object in steps, as a spinner does.
class AnimatedSpriteRotateDegrees final : public Component {
 public:
  void OnEnable() override { _frameTime = 0; }
  void OnFrame() override {
    if ((_frameTime += GetFrameTime()) <= _timePerFrame) return;
    _frameTime = 0;
    GetTransform().SetLocalEuler(GetTransform().GetLocalEuler() - Vector3(0, 0, _degreesToRotate));
  }

 private:
  float _timePerFrame = 0.05f;
  float _degreesToRotate = 22.5f;
  float _frameTime = 0;
  BOOST_DESCRIBE_CLASS(AnimatedSpriteRotateDegrees, (), (), (), (_timePerFrame, _degreesToRotate))
};

ENGINE_REGISTER([] {
  Engine::Register<Card2DViewPresenter>("KT.Common.UI.Cards.Presenters.Card2DViewPresenter");
  Engine::Register<AnimatedSpriteRotateDegrees>("KT.AnimatedSpriteRotateDegrees");
});

constexpr float kThresholdRoundError = 0.1f;
constexpr float kCardScaleFactor = 0.1f;
constexpr float kCardsScaleAnimationTimeInterval = 0.2f;
constexpr float kCardsAnimationTime = 2;
constexpr int kMaxRenderQueueValue = 5000;
constexpr char kCounting[] = "counting";

}  // namespace

void Card2DViewPresenter::Init(const Model::User::UnitBaseModel* unit, int rarity, bool isDiscovered,
                               std::string particleDiscoverCard) {
  _unitModel = unit;
  _isDiscovered = isDiscovered;
  _particleDiscoverCard = std::move(particleDiscoverCard);
  if (isDiscovered) ParticleUtils::DownloadParticle(_particleDiscoverCard);

  constexpr std::array kLooks{"common", "rare", "epic", "legendary"};
  const std::string look = Engine::At(kLooks, std::clamp(rarity, 1, 4) - 1);
  _back->SetSprite("card_back_" + look);
  _frame->SetSprite("card_frame_" + look);
  const bool isDefense = Model::Game::Rewards::RewardUtils::GetRewardByUnit(unit) == RewardType::Defense;
  _containerDefenseCard->SetIsActive(isDefense);
  _containerLegendaryCard->SetIsActive(!isDefense && rarity == static_cast<int>(Rarity::Legendary));
  _resourceContainer->SetIsActive(!unit);
  _thumbTexture->GetObject()->SetIsActive(unit != nullptr);
}

void Card2DViewPresenter::OnLateFrame() {
  _face->SetIsActive(GetTransform().GetForward().Z > 0);
}

void Card2DViewPresenter::ShowThumbnail(const std::string& name) {
  AssetManager::GetInstance().DownloadThumbnail((_unitModel ? _thumbTexture : _resourceTexture).Get(), name);
}

void Card2DViewPresenter::SetAmountText(std::string text) {
  _amountLabel->SetText(std::move(text));
}

void Card2DViewPresenter::SetResourceAmountText(std::string text) {
  _resourceAmountLabel->SetText(std::move(text));
}

void Card2DViewPresenter::EnableResourceAmountLabel(bool isEnabled) {
  _resourceAmountLabel->GetObject()->SetIsActive(isEnabled);
}

void Card2DViewPresenter::ShowCreatureInfo() {
  ShowProgressBar(_maxCards > 0);
  _amountLabel->GetObject()->SetIsActive(true);
}

void Card2DViewPresenter::HideCreatureInfo() {
  ShowProgressBar(false);
  _amountLabel->GetObject()->SetIsActive(false);
  if (_particleNewCardDiscovered) _particleNewCardDiscovered->SetIsActive(false);
}

void Card2DViewPresenter::ShowProgressBar(bool isShown) {
  _cardsBar->GetObject()->SetIsActive(isShown);
}

void Card2DViewPresenter::SetDragonProgressBarPosition(const Vector3& localPosition, bool overridePosition) {
  const Vector3 old = _cardsBar->GetTransform().GetLocalPosition();
  const auto choose = [overridePosition](float given, float present) {
    return overridePosition || given != 0 ? given : present;
  };
  _cardsBar->GetTransform().SetLocalPosition(
      {choose(localPosition.X, old.X), choose(localPosition.Y, old.Y), choose(localPosition.Z, old.Z)});
}

// ---- counting ----

void Card2DViewPresenter::SetCurrentandMaxCards(float current, float max, float earned) {
  _currentCards = current;
  _maxCards = max;
  _earnedCards = _cardsToAdd = earned;
  _previousCards = static_cast<int>(std::ceil(current));
  _cardsBar->InitIncreasers(kCardsAnimationTime, 0, 1);
  UpdateCardProgressionValues();
  _readyLabel->SetIsActive(false);
}

void Card2DViewPresenter::UpdateCardProgressionValues() {
  const float counted = _currentCards + kThresholdRoundError;
  const bool isFull = counted >= _maxCards;
  _barFillFull->SetIsActive(isFull);
  _arrowSprite->SetIsActive(isFull);
  if (!isFull) _cardsBar->SetProgress(counted / _maxCards, true);
  const int whole = static_cast<int>(std::ceil(_currentCards));
  if (std::exchange(_previousCards, whole) != whole) RaiseSound("CardIncreaseNumber");
  _currentCardsLabel->SetText(std::to_string(std::lrint(_currentCards)) + "/" +
                              std::to_string(std::lrint(_maxCards)));
}

void Card2DViewPresenter::UpdateCurrentMaxCards() {
  StopRoutines(kCounting);
  Tween::Scale(*_cardsBar->GetObject(),
               Engine::Between(Vector3::One(), Vector3::One() * (1 + kCardScaleFactor)),
               {.Seconds = kCardsScaleAnimationTimeInterval, .Times = 0, .Swings = true, .Name = kCounting});
  Run(CountCards(), kCounting);
}

Routine Card2DViewPresenter::CountCards() {
  while (_cardsToAdd > 0.8f) {
    const float step = std::min(GetFrameTime() / kCardsAnimationTime * _earnedCards, _cardsToAdd);
    _cardsToAdd -= step;
    _currentCards += step;
    UpdateCardProgressionValues();
    co_yield NextFrame{};
  }
  StopUpdateCardsAnimation();
}

void Card2DViewPresenter::StopUpdateCardsAnimation() {
  StopRoutines(kCounting);
  Tween::StopAll(*_cardsBar->GetObject(), kCounting);
  _cardsBar->GetTransform().SetLocalScale(Vector3::One());
  _currentCards = std::round(_currentCards + std::exchange(_cardsToAdd, 0.f));
  _readyLabel->SetIsActive(_currentCards >= _maxCards && !_isDiscovered);
  UpdateCardProgressionValues();
}

// ---- looks ----

void Card2DViewPresenter::SetRarityGlowActive(bool active) {
  const auto* storage = DragonCardColorStorage::GetInstance();
  if (!_unitModel || !storage) return;
  const auto& colors = storage->GetUnitColorsByRarity(*_unitModel);
  _rarityGlow->GetObject()->SetIsActive(active);
  _overlayColor->GetObject()->SetIsActive(active);
  _rarityGlow->SetColor(colors.GlowColor);
  _overlayColor->SetColor(colors.OverlayColor.WithAlpha(_overlayColor->GetAlpha()));
}

void Card2DViewPresenter::SetDiscoverUnit() {
  static int sortingOrder = 1;
  RaiseSound("DiscoverCardFX");
  _particleNewCardDiscovered = ParticleUtils::LoadParticleBundle(
      _particleDiscoverCard, *GetObject()->GetParent(), Vector3::One(), {}, GetObject()->GetLayer());
  if (!_particleNewCardDiscovered) return;
  for (auto* renderer : _particleNewCardDiscovered->FindAllBelow<Engine::Renderer>()) {
    renderer->GetMaterial().SetQueue(kMaxRenderQueueValue);
    renderer->SetOrder(sortingOrder);
  }
  sortingOrder++;
}

void Card2DViewPresenter::DisableCardColor(bool isGrey) {
  GUIController::ChangeShaderFloatProperty(*_thumbTexture, "_Greyscale", isGrey ? 1 : 0);
  ServiceLocator::GetGUIController()->ChangeAtlas(*GetObject(), isGrey);
}

}  // namespace KT::Common::UI::Cards::Presenters

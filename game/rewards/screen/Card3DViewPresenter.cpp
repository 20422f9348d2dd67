#include "game/rewards/screen/Card3DViewPresenter.h"

#include "engine/animation/Animator.h"
#include "engine/tween/Tween.h"
#include "engine/ui/UIRoot.h"
#include "game/model/GameData.h"
#include "game/model/cards/DragonCardModel.h"
#include "game/model/chests/ChestModelList.h"
#include "game/player/UserData.h"
#include "game/player/cards/UnitBaseInstance.h"
#include "game/rewards/screen/Card2DViewPresenter.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/helpers/Extensions.h"
#include "game/ui/helpers/FrameTime.h"
#include "game/ui/views/Views.h"

namespace KT::Common::UI::Cards::Presenters {

using Model::Game::Dragons::DragonTypes::Rarity;

Card3DViewPresenter* Card3DViewPresenter::Create(RewardModel reward, int layer) {
  const auto& gameData = *ServiceLocator::GetGameData();
  const auto& looks = gameData.GetChests().RaritiesConfig;
  const SceneObject* frontTemplate = ParticleUtils::LoadBundle(reward.GetCardFrontPrefabName(looks));
  const SceneObject* backTemplate = ParticleUtils::LoadBundle(reward.GetCardBackPrefabName(looks));
  if (!frontTemplate || !backTemplate) return nullptr;

  SceneObject* root = Engine::Create("CardParent_" + frontTemplate->GetName());
  SceneObject& front = *Engine::AddChild(*root, *frontTemplate);
  Engine::AddChild(front, *backTemplate);
  auto* card = root->Add<Card3DViewPresenter>();
  card->_uiElements = &AddCardUIElementsToObject(front);
  root->SetLayerBelow(layer);

  card->SetUp(*Engine::Require(front.FindBelow<Engine::Animator>()), {110, 110, 1});
  card->_particlesAwake = front.FindBelow("PFX_Card_01");
  SetActiveIfThere(card->_particlesAwake, false);
  card->_unitModel = gameData.FindUnitByNameId(reward.EntityId);
  card->_uiElements->Init(card->_unitModel,
                          card->_unitModel ? static_cast<int>(card->_unitModel->Rarity) : reward.Rarity,
                          reward.IsDiscovered, reward.GetParticleDiscoverCardName(looks));
  card->_reward = std::move(reward);
  return card;
}

Card2DViewPresenter& Card3DViewPresenter::AddCardUIElementsToObject(SceneObject& parent,
                                                                    const std::string& path) {
  // The copy keeps the turn and the scale by which its template fits a card.
  SceneObject* face = Engine::Copy(Views::LoadTemplate(path), &parent);
  face->SetName("UIElements (" + parent.GetName() + ")");
  return Views::GetPresenter<Card2DViewPresenter>(*face);
}

// ---- contents ----

void Card3DViewPresenter::ShowReward(bool showInitialParticles) {
  if (!_unitModel) {
    _uiElements->ShowThumbnail(_reward.GetCardThumbnailName());
    _uiElements->SetResourceAmountText(
        Quarrow::Utils::Format(_reward.GetDescription(), _reward.GetAmountText()));
    _uiElements->HideCreatureInfo();
    return _uiElements->ShowWithoutTransition();
  }
  // At its last level a card has nothing to count towards, and no bar.
  const auto* owned = ServiceLocator::GetUserData()->FindUnitByModelId(_unitModel->Id);
  if (owned && !owned->IsMaxLevel()) {
    // The reward has been given already.
    _uiElements->SetCurrentandMaxCards(static_cast<float>(std::max(0, owned->NumCards - _reward.CardsAmount)),
                                       static_cast<float>(owned->GetCardsForNextLevel()),
                                       static_cast<float>(_reward.CardsAmount));
  }
  SetUnit(*_unitModel);
  _uiElements->SetAmountText("x" + std::to_string(_reward.CardsAmount));
  SetActiveIfThere(_particlesAwake, showInitialParticles && ShowsParticles());
}

void Card3DViewPresenter::SetUnit(const Model::User::UnitBaseModel& unit) {
  _unitModel = &unit;
  _uiElements->SetAmountText({});
  _uiElements->SetRarityGlowActive(false);
  _uiElements->ShowThumbnail(unit.GetThumbnailName());
  _uiElements->HideCreatureInfo();
  _uiElements->ShowWithoutTransition();
}

void Card3DViewPresenter::TryRemoveCard() {
  if (!std::exchange(_hasLeftThePile, true)) LeftThePile();
}

// ---- coming ----

void Card3DViewPresenter::ShowFaceDown(float duration, const Vector3& position,
                                       const Engine::Quaternion& rotation, bool canBeSkipped,
                                       Callback<void()> finished) {
  TryRemoveCard();
  if (canBeSkipped && _skipPhase == SkipPhase::NONE) _skipPhase = SkipPhase::APPEARING;
  Tween::Rotate(*GetObject(), rotation, {.Seconds = duration, .Ease = Engine::Ease::Linear});
  Run(MoveTo(duration, position, std::move(finished)));
  _animator->SetTrigger("Start");
}

Routine Card3DViewPresenter::MoveTo(float duration, Vector3 position, Callback<void()> finished) {
  const Vector3 start = GetTransform().GetPosition();
  for (float elapsed = GetFrameTime(); elapsed < duration && !_wasSkipped; elapsed += GetFrameTime()) {
    GetTransform().SetPosition(Engine::Lerp(start, position, elapsed / duration));
    co_yield NextFrame{};
  }
  GetTransform().SetPosition(position);
  finished();
}

void Card3DViewPresenter::FlipCard(float duration, Callback<void()> finished) {
  if (_isFlipped) return;
  if (_skipPhase == SkipPhase::NONE) _skipPhase = SkipPhase::APPEARING;
  _animator->SetTrigger("Flip");
  TryRemoveCard();
  PlayFlipSound();
  const auto arrive = [this, finished] {
    if (_isFlipped) return;
    _skipPhase = SkipPhase::FLIPPED;
    ShowFace();
    if (_reward.IsDiscovered) {
      _uiElements->SetDiscoverUnit();
      _areTouchesBlocked = true;
      ExecuteAfterDelay(*this, kTimeWaitingDiscoveringCard, {this, [this] { _areTouchesBlocked = false; }});
    }
    finished();
  };
  WaitFor("PRP_Card_01_flip_END", duration, {this, arrive});
}

void Card3DViewPresenter::SkipAppearance(Callback<void()> finished) {
  if (_skipPhase != SkipPhase::APPEARING || _isFlipped) return;
  _wasSkipped = true;
  _animator->SetTrigger("Skip");
  ExecuteAfterDelay(*this, 0.3f, {this, [this] {
                                    if (_skipPhase == SkipPhase::APPEARING) _skipPhase = SkipPhase::FLIPPED;
                                  }});
  PlayFlipSound();
  ShowFace();
  finished();
}

void Card3DViewPresenter::PlayFlipSound() const {
  RaiseSound(Model::Game::Dragons::DragonModelUtils::CardRarityFlipSound(_unitModel ? _unitModel->Rarity
                                                                                    : Rarity::Common));
}

void Card3DViewPresenter::ShowFace() {
  _isFlipped = true;
  if (!_unitModel) return;
  _uiElements->SetRarityGlowActive(_unitModel->Rarity != Rarity::Common);
  _uiElements->ShowCreatureInfo();
  _uiElements->UpdateCurrentMaxCards();
}

// ---- going ----

void Card3DViewPresenter::Leave(const char* trigger, float duration, Callback<void()> finished) {
  TryRemoveCard();
  _skipPhase = SkipPhase::DISAPPEARING;
  if (!_wasSkipped) {
    _animator->SetTrigger(trigger);
    WaitFor("PRP_Card_01_exit_01_END", duration, std::move(finished));
  }
  Run(Shrink(duration));
}

Routine Card3DViewPresenter::Shrink(float duration) {
  _uiElements->StopUpdateCardsAnimation();
  _uiElements->HideCreatureInfo();
  _uiElements->SetRarityGlowActive(false);
  SetActiveIfThere(_particlesAwake, false);
  Tween::Scale(*GetObject(), Vector3(), {.Seconds = duration, .Ease = Engine::Ease::Linear});
  co_yield Seconds{duration};
  _skipPhase = SkipPhase::FINISH;
  OnCardSkipped();
}

}  // namespace KT::Common::UI::Cards::Presenters

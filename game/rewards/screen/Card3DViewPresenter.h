#pragma once

#include "engine/core/math/Quaternion.h"
#include "game/model/rewards/RewardModel.h"
#include "game/player/Forward.h"
#include "game/rewards/screen/RewardProp.h"

namespace KT::Common::UI::Cards::Presenters {

class Card2DViewPresenter;
using Model::Game::Rewards::RewardModel;

/// One reward as a card: it comes face down, is turned over, and shrinks away. Its phase says whether a tap
/// clicks it or cuts its animation short.
class Card3DViewPresenter final : public RewardProp {
 public:
  /// In time, `FLIPPED` comes before `DISAPPEARING`.
  enum class SkipPhase : int { NONE, APPEARING, DISAPPEARING, FLIPPED, FINISH };
  static constexpr float kTimeWaitingDiscoveringCard = 2;

  /// Once, as soon as anything moves it from its place among the others.
  Event<> LeftThePile;
  /// It has shrunk away.
  Event<> OnCardSkipped;

  /// From the templates that the reward names, below no parent. Null where one hasn't been downloaded.
  static Card3DViewPresenter* Create(RewardModel reward, int layer);
  /// A face for another object: the plain one, or "Card_UIElements_Badge".
  static Card2DViewPresenter& AddCardUIElementsToObject(SceneObject& parent,
                                                        const std::string& path = "Card_UIElements");

  /// Shows its reward: a unit with the player's copies of it, or a resource.
  void ShowReward(bool showInitialParticles);
  /// Shows a unit without an amount or a count.
  void SetUnit(const Model::User::UnitBaseModel& unit);

  const RewardModel& GetReward() const { return _reward; }
  /// Null for gold and gems.
  const Model::User::UnitBaseModel* GetUnitModel() const { return _unitModel; }
  Card2DViewPresenter& GetUIElements() const { return *_uiElements; }
  SkipPhase GetPhase() const { return _skipPhase; }
  bool IsFlipped() const { return _isFlipped; }
  bool TakesClicks() const { return _skipPhase == SkipPhase::NONE || _skipPhase == SkipPhase::FLIPPED; }

  /// The first card of a chest waits for a click there, so its way can't be skipped.
  void ShowFaceDown(float duration, const Vector3& position, const Engine::Quaternion& rotation,
                    bool canBeSkipped, Callback<void()> finished);
  /// Nothing happens to a card that is face up. The duration is the longest wait for its clip.
  void FlipCard(float duration, Callback<void()> finished);
  /// A card whose turning was skipped never calls back.
  void HideToLeft(float duration, Callback<void()> finished) {
    Leave("ToInbox", duration, std::move(finished));
  }
  void HideToRight(float duration, Callback<void()> finished) {
    Leave("ToCenter", duration, std::move(finished));
  }
  /// Turns a card that is appearing face up at once, and calls back.
  void SkipAppearance(Callback<void()> finished);

 private:
  void TryRemoveCard();
  void PlayFlipSound() const;
  void ShowFace();
  void Leave(const char* trigger, float duration, Callback<void()> finished);
  Routine MoveTo(float duration, Vector3 position, Callback<void()> finished);
  Routine Shrink(float duration);

  RewardModel _reward;
  const Model::User::UnitBaseModel* _unitModel = nullptr;
  Ref<Card2DViewPresenter> _uiElements;
  Ref<SceneObject> _particlesAwake;
  SkipPhase _skipPhase = SkipPhase::NONE;
  bool _hasLeftThePile = false;
  bool _isFlipped = false;
  bool _wasSkipped = false;
};

}  // namespace KT::Common::UI::Cards::Presenters

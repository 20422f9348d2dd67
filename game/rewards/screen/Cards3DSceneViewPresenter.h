#pragma once

#include "game/rewards/screen/Card3DViewPresenter.h"

namespace Engine {
class Camera;
}
namespace KT::Model::Chests {
struct ChestModel;
}

namespace KT::Common::UI::Cards::Presenters {

using Chests::Presenters::Chest3DViewPresenter;

/// The small scene of the reward screen, with a camera of its own. It makes the chest and the cards, moves
/// them between their places, and reads the taps for all of them.
class Cards3DSceneViewPresenter final : public Component {
 public:
  /// Anywhere, and before the two below, so that the tap which starts an animation can't also skip it.
  Event<> Tapped;
  Event<> ChestClicked;
  Event<Card3DViewPresenter&> CardClicked;

  /// Null where its bundle hasn't been downloaded.
  Chest3DViewPresenter* CreateChestPresenter(const Model::Chests::ChestModel& chest);
  /// In a pile that isn't seen yet. Rewards whose templates are missing get no card.
  const std::vector<Ref<Card3DViewPresenter>>& CreateCardPresenters(const std::vector<RewardModel>& rewards);
  /// One that takes no taps, on its way to the centre. Null without its templates.
  Card3DViewPresenter* CreateCardPresenter(const RewardModel& reward);
  /// One that lies face up, for another screen.
  static Card3DViewPresenter* CreateCardPresenter(const RewardModel& reward, int layer, bool showProgressBar);

  /// Fans the pile out; a tap finishes that.
  void ShowCardsFaceDown(Callback<void()> finished) { Run(FanOut(std::move(finished))); }
  void ShowCardFaceDown(Card3DViewPresenter& card, bool canBeSkipped, Callback<void()> finished = {});
  void FlipCard(Card3DViewPresenter& card, Callback<void()> finished) {
    card.FlipCard(_flipCardSeconds, std::move(finished));
  }
  // Towards a point of the view, from 0 to 1 across it.
  void DismissCardToInbox(Card3DViewPresenter& card, Vector2 viewPoint, Callback<void()> finished);
  void DismissCardToGems(Card3DViewPresenter& card, Vector2 viewPoint, Callback<void()> finished);
  float GetNextCardToCenterDelaySeconds() const { return _nextCardToCenterDelaySeconds; }

  void OnFrame() override;

 private:
  Routine FanOut(Callback<void()> finished);
  void PlaceInFan(float progress);
  void MoveToViewPoint(Card3DViewPresenter& card, Vector2 viewPoint);

  Ref<Engine::Camera> _cardsCamera;
  Ref<SceneObject> _origin, _unflippedCards, _chestPlace;
  /// The ends of the fan.
  Ref<SceneObject> _firstPoint, _lastPoint;
  float _cardsFanLayoutSeconds = 0.6f;
  float _nextCardToCenterDelaySeconds = 0.2f;
  float _moveCardToCenterSeconds = 0.4f;
  float _flipCardSeconds = 0.4f;
  float _dismissCardSeconds = 0.4f;
  float _zSeparationBetweenCards = 20;

  Ref<Chest3DViewPresenter> _chest;
  std::vector<Ref<Card3DViewPresenter>> _cards;
  float _fanTimeLeft = 0;

  BOOST_DESCRIBE_CLASS(Cards3DSceneViewPresenter, (), (), (),
                       (_cardsCamera, _origin, _unflippedCards, _chestPlace, _firstPoint, _lastPoint,
                        _cardsFanLayoutSeconds, _nextCardToCenterDelaySeconds, _moveCardToCenterSeconds,
                        _flipCardSeconds, _dismissCardSeconds, _zSeparationBetweenCards))
};

}  // namespace KT::Common::UI::Cards::Presenters

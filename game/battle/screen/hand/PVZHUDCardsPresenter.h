#pragma once

#include "game/battle/screen/hand/ZIZPlayerDragonCardPresenter.h"

namespace KT::BuildMap::UI::ZIZ {

/// The card objects of a hand: four slots, the place where the next card waits, and the flights between them.
class PVZHUDCardsPresenter final : public BaseViewPresenter {
 public:
  using Card = ZIZPlayerDragonCardPresenter;

  void Initialize(PVZHUDPlayerPresenter& zizHUDPlayer);

  /// In the order in which they were made; the next card is among them.
  const std::vector<Ref<Card>>& GetCards() const { return _cards; }
  /// The first one that matches, or null.
  template <class Match>
  Card* FindCard(Match match) const {
    const auto found =
        std::ranges::find_if(_cards, [&](const Ref<Card>& card) { return card && match(*card); });
    return found == _cards.end() ? nullptr : found->Get();
  }

  /// It appears where the next card waits, whatever its position in the deck.
  void CreateNextCard(UnitCard dragon, bool showOnTop, int currentCardPosition);
  void RemoveCard(Card& card);
  void ResetCards();

  /// A card of the first deal leaves at once. One that is drawn later waits, and takes touches after a
  /// second.
  void MoveNewCardToDestination(Card& card, int index, bool isFirstCards);

  /// For all cards but the given one. They aren't switched on while a tutorial forces a card.
  void SetCardColliders(bool active, const Card* selectedCard);
  void ResetCardPosition(Card& card);
  /// The same with a rebound.
  void RestorePosition(Card& card);

 private:
  Routine DoCardAnimation(Ref<Card> card, Ref<SceneObject> slot, bool isFirstCards);
  SceneObject* FindSlot(int index) const;

  Ref<SceneObject> _cardTemplate;
  Ref<SceneObject> _nextCardTrans;
  /// Keeps the next card in front of those that are still to be dealt.
  Ref<Panel> _panelNextCardTop;
  std::vector<Ref<SceneObject>> _slots;
  Engine::Easing _flightEase;
  Vector3 _cardFinalScale = Vector3::One();
  /// Two hands share the screen, and their cards say less.
  bool _isSmall = false;

  Ref<PVZHUDPlayerPresenter> _zizHUDPlayer;
  std::vector<Ref<Card>> _cards;

  BOOST_DESCRIBE_CLASS(PVZHUDCardsPresenter, (BaseViewPresenter), (), (),
                       (_cardTemplate, _nextCardTrans, _panelNextCardTop, _slots, _flightEase,
                        _cardFinalScale, _isSmall))
};

}  // namespace KT::BuildMap::UI::ZIZ

/*
 * Puts the card screens behind the interface that the HUD uses. One deck controller and one
 * collection controller are made together with this object and serve every opening, while each
 * call for a detail makes a new controller. Most methods only pass the call on, but a discovered
 * card has to reach the deck before the deck is shown.
 */
#include "game/cards/CardScreens.h"

#include "game/cards/collection/VuzazozuzarViewController.h"
#include "game/cards/deck/DeckViewController.h"
#include "game/cards/detail/VuzazozuzarDragonDetailViewController.h"

namespace KT {
namespace {

class CardScreens final : public BuildMap::UI::HUD::ICardScreens {
  DetailOpener& GetDeck() override { return *_deck; }
  DetailOpener& GetCollection() override { return *_collection; }

  void ShowDragons() override { _collection->ShowWithDragons(); }
  void ShowSpells() override { _collection->ShowWithSpells(); }
  void ShowDefenses() override { _collection->ShowWithDefenses(); }

  void ShowDeck(Card unitDiscovered) override {
    // Without a card the deck gets a null model, and is shown all the same.
    _deck->AddUnitDiscovered(unitDiscovered ? unitDiscovered->UnitModel : nullptr);
    _deck->ShowView();
  }
  void ShowDeckWithNewCards(const SharedCards& cards) override {
    _deck->UnRegisterDragonSummoned();
    _deck->ShowView(cards);
  }
  SceneObject* ShowDiscoveredCard(const Card& card) override {
    // The result is null while the deck has no view to show the card on.
    return _deck->GetViewPresenter() ? _deck->GetViewPresenter()->ShowDiscoveredCard(*card) : nullptr;
  }
  void CleanDiscoveredCards() override {
    if (_deck->GetViewPresenter()) _deck->GetViewPresenter()->CleanDiscoveredCards();
  }
  void ShowDeckWithCloseCallback(Callback<void()> onClose) override {
    _deck->ShowDeckWithCloseCallback(std::move(onClose));
  }

  // The opener may be null. If there is one, it gives way only after the detail has been shown,
  // and the returned pointer shares the detail with the caller.
  std::shared_ptr<BaseViewController> ShowDetail(Card card, DetailOpener* opener,
                                                 OpenedDetailViewFrom from) override {
    const auto detail = VuzazozuzarDragonDetailViewController::Create({std::move(card)}, opener, from);
    detail->ShowView();
    if (opener) opener->GiveWayTo(detail);
    return detail;
  }

  const std::shared_ptr<DeckViewController> _deck = Make<DeckViewController>();
  const std::shared_ptr<VuzazozuzarViewController> _collection = Make<VuzazozuzarViewController>();
};

}  // namespace

// Callers see only the interface. Both list controllers live at least as long as the object
// returned here.
std::shared_ptr<BuildMap::UI::HUD::ICardScreens> MakeCardScreens() {
  return Make<CardScreens>();
}

}  // namespace KT

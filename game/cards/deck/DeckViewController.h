#pragma once

#include "game/cards/CardListScreen.h"
#include "game/cards/deck/DeckViewPresenter.h"

namespace KT::BuildMap::UI::Leagues {
class OpponentSearch;
}

namespace KT::BuildMap::UI::Vuzazozuzar::Controllers {

/// The deck editor. It changes the player's deck, which travels to the backend with the next save.
class DeckViewController final : public CardListScreen {
 public:
  DeckViewController() : CardListScreen(OpenedDetailViewFrom::DECK) {}

  void ShowView() override;
  /// It can't be closed until the presenter has been told that all these are revealed.
  void ShowView(SharedCards unitsDiscovered);
  /// Whoever gives a callback brings the map back, too.
  void ShowDeckWithCloseCallback(Callback<void()> onCloseCallback);
  void HideView() override;
  void OnBackButton();

  /// Before an opening: the card that it is for.
  void AddUnitDiscovered(const Model::User::UnitBaseModel* unitBaseModel) {
    _cardDiscoveredModel = unitBaseModel;
  }
  void UnRegisterDragonSummoned();
  void ClearCardOnUse();

  DeckViewPresenter* GetViewPresenter() const { return _viewPresenter.Get(); }
  SceneObject* GetViewElement(UIElementType type, const Quarrow::Attributes::AttrDic* data) override;

 private:
  SceneObject* GetViewObject() const override {
    return _viewPresenter ? _viewPresenter->GetObject() : nullptr;
  }
  void InitViewData() override;
  void RegisterListeners(Watched& guard) override;
  void UpdateCards() override { _viewPresenter->UpdateCardsInfo(); }
  void OnViewDestroyRequested() override;

  bool IsRevealingCards() const { return _viewPresenter && _viewPresenter->IsRevealingCards(); }
  void OnCollectionCardTouch(const Events::CardSelected& e);
  void OnCardInfoTouch(const Events::CardInfoTouch& e);
  void OnFilterTouch();
  void OnTrainingCampTouch();
  void StartTrainingBattle();

  Ref<DeckViewPresenter> _viewPresenter;
  /// For the training camp.
  std::shared_ptr<Leagues::OpponentSearch> _search;
  SharedCards _cardDiscovered;
  const Model::User::UnitBaseModel* _cardDiscoveredModel = nullptr;
};

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Controllers

namespace KT {
using BuildMap::UI::Vuzazozuzar::Controllers::DeckViewController;
}

#pragma once

#include "game/cards/CardListScreen.h"
#include "game/cards/collection/VuzazozuzarViewPresenter.h"

namespace KT::BuildMap::UI::Vuzazozuzar::Controllers {

/// The collection: every dragon, spell and tower of the game, whether the player has it or not.
class VuzazozuzarViewController final : public CardListScreen {
 public:
  VuzazozuzarViewController() : CardListScreen(OpenedDetailViewFrom::VUZAZOZUZAR) {}

  void ShowWithDragons() { ShowWith(ShowType::Deck); }
  void ShowWithSpells() { ShowWith(ShowType::Spells); }
  void ShowWithDefenses() { ShowWith(ShowType::Defenses); }
  // These three leave the back key alone. A closed collection opens on the dragons.
  void ShowNormal();
  void ShowWithDragonUnlock();
  void ShowView() override;
  void HideView() override;
  void CloseButton();

  /// Changes the category.
  void ShowVuzazozuzar(ShowType atype);
  /// Closing then leaves the HUD hidden.
  void SetFromSummon(bool isFromSummon) { _isFromSummon = isFromSummon; }

  Presenters::VuzazozuzarViewPresenter* GetViewPresenter() const { return _viewPresenter.Get(); }
  SceneObject* GetViewElement(UIElementType type, const Quarrow::Attributes::AttrDic* data) override;

 private:
  enum class Exit { ToMap, ToDeck, ToDiscovery };

  SceneObject* GetViewObject() const override {
    return _viewPresenter ? _viewPresenter->GetObject() : nullptr;
  }
  void InitViewData() override;
  void RegisterListeners(Watched& guard) override;
  void UpdateCards() override { _viewPresenter->UpdateDragonLevels(); }
  /// New cards are about to be shown on the map.
  void OnViewDestroyRequested() override { Close(Exit::ToDiscovery); }

  void ShowWith(ShowType category);
  void AnnounceCategory() const;
  SharedCards ListCards() const;
  void OnShown();
  void Close(Exit exit);
  void OnEquip();

  Ref<Presenters::VuzazozuzarViewPresenter> _viewPresenter;
  ShowType _showType = ShowType::Deck;
  bool _isFromSummon = false;
};

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Controllers

namespace KT {
using BuildMap::UI::Vuzazozuzar::Controllers::VuzazozuzarViewController;
}

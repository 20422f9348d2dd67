#pragma once

#include "game/ui/cards/CardNames.h"
#include "game/ui/common/root/MapCover.h"
#include "game/ui/common/views/BackAction.h"
#include "game/ui/common/views/BaseViewController.h"
#include "game/ui/hud/Forward.h"

namespace KT::BuildMap::UI::Vuzazozuzar::Controllers {

/// What the deck editor and the collection share: they cover the map, are shown many times with a new view
/// each, and give way to the details of a card until those close.
class CardListScreen : public BaseViewController {
 public:
  /// Only once the main tutorial is over.
  void GoToDetail(const UnitCardData& unit);
  /// To details that have just been opened over it, until they call `Recover`.
  void GiveWayTo(std::shared_ptr<BaseViewController> detail);
  void Recover(bool updateElements, bool hideAllViews) override;
  bool IsBlocking3dView() const override { return true; }

 protected:
  explicit CardListScreen(OpenedDetailViewFrom origin) : _origin(origin) {}

  /// Null while there is no view.
  virtual SceneObject* GetViewObject() const = 0;
  /// Adds the listeners that rest while a card's details are open.
  virtual void RegisterListeners(Watched& guard) = 0;
  /// The levels and copies of cards may have changed.
  virtual void UpdateCards() = 0;
  /// A chest's rewards lead away from the screen.
  virtual void OnViewDestroyRequested() = 0;

  void InitViewData() override;
  void CleanViewData() override;
  void CloseDetail();

  MapCover _map;
  BackAction _backAction;
  /// Runs once, at the next close.
  Callback<void()> _onCloseCallback;

 private:
  void StartListening();

  OpenedDetailViewFrom _origin;
  std::shared_ptr<BaseViewController> _detailController;
  // Guards of listeners. The second one rests while a card's details are open.
  std::unique_ptr<Watched> _whileOpen;
  std::unique_ptr<Watched> _whileInFront;
};

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Controllers

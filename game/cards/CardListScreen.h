#pragma once

#include "game/hud/DetailOpener.h"
#include "game/hud/Forward.h"
#include "game/hud/MapCover.h"
#include "game/ui/cards/CardNames.h"
#include "game/ui/views/BackAction.h"

namespace KT::BuildMap::UI::Vuzazozuzar::Controllers {

/// What the deck editor and the collection share: they cover the map, and are shown many times with a new
/// view each.
class CardListScreen : public DetailOpener {
 public:
  /// Only once the main tutorial is over.
  void GoToDetail(const UnitCardData& unit);
  void Recover(bool updateElements, bool hideAllViews) override;
  bool IsBlocking3dView() const override { return true; }

 protected:
  explicit CardListScreen(OpenedDetailViewFrom origin) : _origin(origin) {}

  /// A chest's rewards lead away from the screen.
  virtual void OnViewDestroyRequested() = 0;

  void InitViewData() override;
  void CleanViewData() override;
  void RegisterListeners(Watched& guard) override;

  MapCover _map;
  BackAction _backAction;
  /// Runs once, at the next close.
  Callback<void()> _onCloseCallback;

 private:
  OpenedDetailViewFrom _origin;
  /// Guards listeners.
  std::unique_ptr<Watched> _whileOpen;
};

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Controllers

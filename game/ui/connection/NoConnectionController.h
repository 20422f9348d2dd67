#pragma once

#include "game/services/Forward.h"
#include "game/ui/views/BaseViewController.h"

namespace KT::BuildMap::UI::NoConnection::Presenters {
class NoConnectionPresenter;
}

namespace KT::BuildMap::UI::NoConnection::Controllers {

/// Shows whether the game reaches its servers. On the map it follows the command queue, and a connection that
/// stays lost ends in the popup that offers a restart. In a battle the battle's network tells it what to
/// show.
class NoConnectionController final : public BaseViewController {
 public:
  explicit NoConnectionController(Quarrow::ServerSync::ICommandQueue& commandQueue);
  ~NoConnectionController() override;

  /// Does nothing without an interface root.
  void CreateNoConnectionViewPresenterIfNeeded();
  bool HasViewPresenter() const { return static_cast<bool>(_presenter); }
  bool IsShown() const override;

  /// For two seconds.
  void ShowConnectedIcon();
  void ShowNotConnectedIcon(bool showErrorMessageIfTimesOut);
  void HideNotConnected();

 private:
  void InitViewData() override {}
  void CleanViewData() override {}
  void OnSyncChange();
  /// In place of the wait that runs.
  void Wait(Routine wait);
  Routine HideConnectedLater();
  Routine GiveUpLater();

  Quarrow::ServerSync::ICommandQueue& _commandQueue;
  Ref<Presenters::NoConnectionPresenter> _presenter;
  std::shared_ptr<RunningRoutine> _wait;
};

}  // namespace KT::BuildMap::UI::NoConnection::Controllers

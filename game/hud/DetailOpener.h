#pragma once

#include "game/ui/views/BaseViewController.h"

namespace KT::BuildMap::UI::Vuzazozuzar::Controllers {

/// A screen whose cards open their details over it. It rests until those close.
class DetailOpener : public BaseViewController {
 public:
  /// To details that have just been opened over it, until they call `Recover`.
  void GiveWayTo(std::shared_ptr<BaseViewController> detail);
  void Recover(bool updateElements, bool hideAllViews) override;
  /// Also while something that has been opened over it hides it.
  bool HasView() const { return GetViewObject() != nullptr; }

 protected:
  /// Null while there is no view.
  virtual SceneObject* GetViewObject() const = 0;
  virtual void SetIsInSight(bool isInSight) { GetViewObject()->SetIsActive(isInSight); }
  /// Adds the listeners that rest while a card's details are open.
  virtual void RegisterListeners(Watched& guard) = 0;
  /// The levels and copies of cards may have changed.
  virtual void UpdateCards() = 0;

  void CleanViewData() override { _whileInFront = nullptr; }
  /// It is in front again, or for the first time.
  void StartListening();
  bool HasDetail() const { return _detailController != nullptr; }
  void CloseDetail();

 private:
  std::shared_ptr<BaseViewController> _detailController;
  /// The guard of the listeners.
  std::unique_ptr<Watched> _whileInFront;
};

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Controllers

namespace KT {
using BuildMap::UI::Vuzazozuzar::Controllers::DetailOpener;
}

#pragma once

#include "game/social/screen/Forward.h"
#include "game/utils/EngineNames.h"

namespace KT::BuildMap::UI::Alliance::Controllers {

/// The deciding half of a tab of the alliances' screen, which makes one for each tab whenever it opens and
/// gives them up when its view goes. Always made with `Make`.
class AllianceContentController : public Watched {
 public:
  AllianceContentController(AllianceViewController& screen, AllianceViewContentPresenter& presenter);

  /// Shows the tab, or fills it anew.
  virtual void ReloadData();
  virtual void HideContent();

  virtual void RegisterListeners() {}
  /// Also called for a tab that was never shown, and more than once.
  virtual void UnregisterListeners() {}

 protected:
  /// While its view is there.
  AllianceViewController& GetScreen() const { return *_screen; }
  /// The screen's frame: its column titles, its panels and its spinners.
  AllianceViewPresenter& GetFrame() const;

  Ref<AllianceViewContentPresenter> _viewPresenter;

 private:
  Ref<AllianceViewController> _screen;
};

}  // namespace KT::BuildMap::UI::Alliance::Controllers

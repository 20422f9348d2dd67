#pragma once

#include "game/ui/common/views/BaseViewController.h"

namespace KT::Common::Services {
struct ArenaId;
}
namespace KT::BuildMap::UI::LoadingScreen::Presenters {
class LoadingScreenViewPresenter;
}

namespace KT::BuildMap::UI::LoadingScreen::Controllers {

/// The loading screen between two scenes. It counts as an open view, so the map takes no touches below it.
class LoadingScreenViewController final : public BaseViewController {
 public:
  void ShowView() override { ShowView(nullptr); }
  // What is being loaded. The screen looks the same for all of it.
  LoadingScreenViewController& SetIsLoadingArena(bool /*isArena*/) { return *this; }
  LoadingScreenViewController& SetArenaIdData(const KT::Common::Services::ArenaId& /*arenaId*/) {
    return *this;
  }
  LoadingScreenViewController& SetCastleLevel(int /*level*/) { return *this; }

  /// The callback runs when the screen covers everything, unless it is hidden before that.
  void ShowView(Callback<void()> onFinished);
  /// Raises `LoadingScreenEndEvent` when the view has gone.
  void HideView() override;
  /// Whether a show has come to its end.
  bool IsCovering() const;

  /// Makes the view where there is none, without showing it.
  void UpdateProgress(std::string message, float percent);

 private:
  void InitViewData() override;
  void CleanViewData() override;

  /// Forgotten as soon as its hide begins.
  Ref<Presenters::LoadingScreenViewPresenter> _presenter;
  Ref<SceneObject> _leavingView;
};

}  // namespace KT::BuildMap::UI::LoadingScreen::Controllers

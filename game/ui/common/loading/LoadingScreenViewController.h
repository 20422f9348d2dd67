#pragma once

#include "game/ui/common/views/BaseViewController.h"

namespace KT::BuildMap::UI::LoadingScreen::Presenters {
class LoadingScreenViewPresenter;
}

namespace KT::BuildMap::UI::LoadingScreen::Controllers {

/// The loading screen between two scenes. It counts as an open view, so the map takes no touches below it.
class LoadingScreenViewController final : public BaseViewController {
 public:
  void ShowView() override { ShowView(nullptr); }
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

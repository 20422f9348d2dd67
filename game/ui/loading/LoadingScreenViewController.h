#pragma once

#include <optional>

#include "game/model/hints/ArenaId.h"
#include "game/ui/views/BaseViewController.h"

namespace KT::BuildMap::UI::LoadingScreen::Presenters {
class LoadingScreenViewPresenter;
}

namespace KT::BuildMap::UI::LoadingScreen::Controllers {

/// The loading screen between two scenes. It counts as an open view, so the map takes no touches below it.
class LoadingScreenViewController final : public BaseViewController {
 public:
  // These choose the hint that the next show picks.
  LoadingScreenViewController& SetIsLoadingArena(bool isArena) {
    _isLoadingArena = isArena;
    return *this;
  }
  LoadingScreenViewController& SetArenaIdData(KT::Common::Services::ArenaId arenaId) {
    _arenaId = arenaId;
    return *this;
  }
  LoadingScreenViewController& SetCastleLevel(int level) {
    _castleLevel = level;
    return *this;
  }

  void ShowView() override { ShowView(nullptr); }
  /// Begins with an empty bar, whatever was told before. The callback runs when the screen covers everything,
  /// unless it is hidden before that.
  void ShowView(Callback<void()> onFinished);
  /// The view goes at once, and `LoadingScreenEndEvent` is raised.
  void HideView() override;
  /// Whether a show has come to its end.
  bool IsCovering() const;

  /// Makes the view where there is none, without showing it. The bar never goes back.
  void UpdateProgress(std::string message, float percent);
  void UpdateProgress(float percent);

 private:
  void InitViewData() override;
  void CleanViewData() override;

  void ShowHint();

  Ref<Presenters::LoadingScreenViewPresenter> _presenter;
  bool _isLoadingArena = false;
  std::optional<KT::Common::Services::ArenaId> _arenaId;
  int _castleLevel = 1;
};

}  // namespace KT::BuildMap::UI::LoadingScreen::Controllers

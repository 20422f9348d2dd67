#pragma once

#include "game/services/Forward.h"
#include "game/ui/popups/PopupViewPresenter.h"
#include "game/ui/views/BaseViewController.h"

namespace KT::Common::UI::Popups::Controllers {

/// The controller of a popup. Each showing makes a new view from the template, and each hide destroys it.
///
/// A popup without transitions is gone when `HideView` returns: look at the presenter before using it again.
class PopupViewController : public BaseViewController {
 public:
  static constexpr const char* kPopupsPath = "Common/Popups/";

  /// The path is the template's whole one.
  explicit PopupViewController(std::string path, std::string title = {});

  void ShowView() override;
  void HideView() override;
  bool IsShown() const override { return _popupViewPresenter && _popupViewPresenter->IsShown(); }
  bool IsBlocking3dView() const override { return true; }

  /// Runs when the close button is pressed, before the popup hides.
  void SetExitCallback(Callback<void()> callback) { _exitCallback = std::move(callback); }
  virtual void HandleExitButtonClicked();

  PopupViewPresenter* GetPopupViewPresenter() const { return _popupViewPresenter.Get(); }
  SceneObject* GetPopupViewInstance() const { return _popupViewInstance.Get(); }

 protected:
  /// Overrides call this first, and then fill their presenter.
  void InitViewData() override;
  void CleanViewData() override;

  /// The presenter as the class that the template gives it; throws when there is no view.
  template <class Presenter>
  Presenter& GetPresenter() const {
    return Views::GetPresenter<Presenter>(*_popupViewInstance);
  }
  /// Puts a copy of the template of this name, from the popups' folder, at a widget.
  BaseViewPresenter& LoadPopupWidget(const std::string& name, const Widget& attachTo);

  // As they were when the controller was made; null before the login.
  Model::User::UserData* _userData;
  Model::Game::GameData* _gameData;
  std::string _title;
  Callback<void()> _exitCallback;

 private:
  void FinishHiding();

  std::string _viewTemplatePath;
  Ref<SceneObject> _popupViewInstance;
  Ref<PopupViewPresenter> _popupViewPresenter;
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupViewController;
}

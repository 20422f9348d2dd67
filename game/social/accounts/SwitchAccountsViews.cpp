#include "game/social/accounts/SwitchAccountsViews.h"

namespace KT::Common::UI::Popups::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<SavedGamePresenter>("KT.Common.UI.Popups.Presenters.SavedGamePresenter");
  Engine::Register<PopupSwitchAccountsViewPresenter>(
      "KT.Common.UI.Popups.Presenters.PopupSwitchAccountsViewPresenter");
  Engine::Register<PopupSwitchAccountsConfirmViewPresenter>(
      "KT.Common.UI.Popups.Presenters.PopupSwitchAccountsConfirmViewPresenter");
});

}  // namespace

void SavedGamePresenter::Show(const InfoUserSaved& info) {
  _nameUser->SetText(info.NameUser);
  _numDragons->SetText(std::to_string(info.CardsAmount));
  _numTHLevel->SetText(std::to_string(info.Level));
}

void PopupSwitchAccountsViewPresenter::Init(const InfoUserSaved& cloud, const InfoUserSaved& game,
                                            bool isInfoLocalLower) {
  _cloud->Show(cloud);
  _local->Show(game);
  (isInfoLocalLower ? _notRecommendedLocal : _notRecommendedCloud)->SetIsActive(true);
}

void PopupSwitchAccountsViewPresenter::Show(Callback<void()> endAnimationCallback) {
  PopupViewPresenter::Show(std::move(endAnimationCallback));
  _chooseOnthisDeviceSave->Show();
  _chooseOnTheCloudSave->Show();
}

void PopupSwitchAccountsConfirmViewPresenter::Show(Callback<void()> endAnimationCallback) {
  PopupViewPresenter::Show(std::move(endAnimationCallback));
  _yesLoadIsland->Show();
  _noLoadIsland->Show();
}

}  // namespace KT::Common::UI::Popups::Presenters

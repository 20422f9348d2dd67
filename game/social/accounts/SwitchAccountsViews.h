#pragma once

#include "game/ui/buttons/ButtonViewPresenter.h"
#include "game/ui/popups/PopupViewPresenter.h"

namespace KT::Common::UI::Popups {

namespace Controllers {

/// What a saved game has come to.
struct InfoUserSaved {
  int CardsAmount = 0;
  int Level = 0;
  std::string NameUser;
};

}  // namespace Controllers

namespace Presenters {

using Controllers::InfoUserSaved;

/// One saved game, as both popups show it.
class SavedGamePresenter final : public Component {
 public:
  void Show(const InfoUserSaved& info);

 private:
  Ref<Label> _nameUser;
  Ref<Label> _numDragons;
  Ref<Label> _numTHLevel;

  BOOST_DESCRIBE_CLASS(SavedGamePresenter, (), (), (), (_nameUser, _numDragons, _numTHLevel))
};

/// Two saved games side by side, each with the button that takes it.
class PopupSwitchAccountsViewPresenter final : public PopupViewPresenter {
 public:
  ButtonViewPresenter& GetChooseOnTheCloudSave() const { return *_chooseOnTheCloudSave; }
  ButtonViewPresenter& GetChooseOnthisDeviceSave() const { return *_chooseOnthisDeviceSave; }

  /// Advises against the smaller one.
  void Init(const InfoUserSaved& cloud, const InfoUserSaved& game, bool isInfoLocalLower);
  void ShowExitButton() { _exitButton->SetIsActive(true); }
  void Show(Callback<void()> endAnimationCallback = {}) override;

 private:
  Ref<SceneObject> _exitButton;
  Ref<ButtonViewPresenter> _chooseOnthisDeviceSave;
  Ref<ButtonViewPresenter> _chooseOnTheCloudSave;
  Ref<SavedGamePresenter> _local;
  Ref<SavedGamePresenter> _cloud;
  Ref<SceneObject> _notRecommendedLocal;
  Ref<SceneObject> _notRecommendedCloud;

  BOOST_DESCRIBE_CLASS(PopupSwitchAccountsViewPresenter, (PopupViewPresenter), (), (),
                       (_exitButton, _chooseOnthisDeviceSave, _chooseOnTheCloudSave, _local, _cloud,
                        _notRecommendedLocal, _notRecommendedCloud))
};

/// The smaller saved game, and whether the player means it.
class PopupSwitchAccountsConfirmViewPresenter final : public PopupViewPresenter {
 public:
  ButtonViewPresenter& GetYesLoadIsland() const { return *_yesLoadIsland; }
  ButtonViewPresenter& GetNoLoadIsland() const { return *_noLoadIsland; }

  void Init(const InfoUserSaved& info) { _savedGame->Show(info); }
  void Show(Callback<void()> endAnimationCallback = {}) override;

 private:
  Ref<ButtonViewPresenter> _yesLoadIsland;
  Ref<ButtonViewPresenter> _noLoadIsland;
  Ref<SavedGamePresenter> _savedGame;

  BOOST_DESCRIBE_CLASS(PopupSwitchAccountsConfirmViewPresenter, (PopupViewPresenter), (), (),
                       (_yesLoadIsland, _noLoadIsland, _savedGame))
};

}  // namespace Presenters
}  // namespace KT::Common::UI::Popups

namespace KT {
using Common::UI::Popups::Controllers::InfoUserSaved;
using Common::UI::Popups::Presenters::PopupSwitchAccountsConfirmViewPresenter;
using Common::UI::Popups::Presenters::PopupSwitchAccountsViewPresenter;
}  // namespace KT

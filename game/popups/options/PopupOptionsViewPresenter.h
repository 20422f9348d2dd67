#pragma once

#include "engine/ui/layout/Grid.h"
#include "game/ui/buttons/BadgeButtons.h"
#include "game/ui/popups/PopupViewPresenter.h"

namespace KT::Common::UI::Popups::Presenters {

/// The options: switches for music and sounds, and the ways to the store, to support, to the achievements and
/// to the player's accounts. Its controller writes the texts, and does what the buttons say.
class PopupOptionsViewPresenter final : public PopupViewPresenter {
 public:
  /// Which switches are on, and which of the other buttons there are.
  struct Buttons {
    bool IsSoundOn = true;
    bool IsMusicOn = true;
    bool HasGooglePlay = false;
    bool HasRate = false;
    bool HasHelp = false;
    bool HasFacebook = false;
    bool HasAchievements = false;
  };

  // The first of each pair was pressed while the switch was on, and so turns it off.
  Event<> MusicOnButtonClicked;
  Event<> MusicOffButtonClicked;
  Event<> SoundEffectsOnButtonClicked;
  Event<> SoundEffectsOffButtonClicked;
  Event<> RateButtonClicked;
  Event<> HelpButtonClicked;
  Event<> AchievementsButtonClicked;
  Event<> FacebookConnectButtonClicked;
  Event<> GooglePlayButtonClicked;

  /// Once, after the show.
  void SetButtons(const Buttons& buttons);

  void SetUserNameText(std::string text) { _nameLabel->SetText(std::move(text)); }
  void SetVersionIDText(std::string text) { _versionID->SetText(std::move(text)); }
  void SetUserIDText(std::string text) { _userID->SetText(std::move(text)); }
  void SetFacebookButtonText(std::string text) { _facebookConnectButton->SetText(std::move(text)); }
  void SetGooglePlayButton(std::string text, const std::string& sprite);
  void SetHelpBadge(bool isShown) { _helpBadge->SetIsActive(isShown); }
  void SetAchievementsBadge(int number) { _achievementsBtn->SetNumber(number); }

 private:
  using Button = ButtonViewPresenter;

  /// Two buttons in one place, of which the one for the present state is seen.
  void ShowSwitch(Button& on, Button& off, bool isOn, const Event<>& onClicked, const Event<>& offClicked);
  void ShowButton(Button& button, bool isThere, const Event<>& clicked);

  Ref<Label> _nameLabel;
  Ref<Label> _versionID;
  Ref<Label> _userID;
  Ref<ButtonViewPresenter> _musicButtonOn;
  Ref<ButtonViewPresenter> _musicButtonOff;
  Ref<ButtonViewPresenter> _soundEffectsButtonOn;
  Ref<ButtonViewPresenter> _soundEffectsButtonOff;
  Ref<ButtonViewPresenter> _rateButton;
  Ref<ButtonViewPresenter> _helpButton;
  Ref<ButtonBadgeViewPresenter> _achievementsBtn;
  Ref<ButtonViewPresenter> _facebookConnectButton;
  Ref<ButtonViewPresenter> _googlePlayButton;
  Ref<SceneObject> _helpBadge;
  /// Those that are there close up.
  Ref<Engine::Grid> _buttons;

  BOOST_DESCRIBE_CLASS(PopupOptionsViewPresenter, (PopupViewPresenter), (), (),
                       (_nameLabel, _versionID, _userID, _musicButtonOn, _musicButtonOff,
                        _soundEffectsButtonOn, _soundEffectsButtonOff, _rateButton, _helpButton,
                        _achievementsBtn, _facebookConnectButton, _googlePlayButton, _helpBadge, _buttons))
};

}  // namespace KT::Common::UI::Popups::Presenters

namespace KT {
using Common::UI::Popups::Presenters::PopupOptionsViewPresenter;
}

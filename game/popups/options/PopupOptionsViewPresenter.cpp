#include "game/popups/options/PopupOptionsViewPresenter.h"

#include "engine/ui/widgets/Sprite.h"

namespace KT::Common::UI::Popups::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<PopupOptionsViewPresenter>("KT.Common.UI.Popups.Presenters.PopupOptionsViewPresenter");
});

}  // namespace

void PopupOptionsViewPresenter::SetButtons(const Buttons& buttons) {
  ShowSwitch(*_musicButtonOn, *_musicButtonOff, buttons.IsMusicOn, MusicOnButtonClicked,
             MusicOffButtonClicked);
  ShowSwitch(*_soundEffectsButtonOn, *_soundEffectsButtonOff, buttons.IsSoundOn, SoundEffectsOnButtonClicked,
             SoundEffectsOffButtonClicked);
  ShowButton(*_achievementsBtn, buttons.HasAchievements, AchievementsButtonClicked);
  ShowButton(*_helpButton, buttons.HasHelp, HelpButtonClicked);
  ShowButton(*_rateButton, buttons.HasRate, RateButtonClicked);
  ShowButton(*_facebookConnectButton, buttons.HasFacebook, FacebookConnectButtonClicked);
  ShowButton(*_googlePlayButton, buttons.HasGooglePlay, GooglePlayButtonClicked);
  _buttons->Reposition();
}

void PopupOptionsViewPresenter::ShowSwitch(Button& on, Button& off, bool isOn, const Event<>& onClicked,
                                           const Event<>& offClicked) {
  const auto connect = [this](Button& pressed, Button& next, const Event<>& clicked) {
    pressed.ButtonClicked.Add({this, [&] {
                                 pressed.Hide();
                                 next.Show();
                                 clicked();
                               }});
  };
  connect(on, off, onClicked);
  connect(off, on, offClicked);
  (isOn ? on : off).ShowWithoutTransition();
}

void PopupOptionsViewPresenter::ShowButton(Button& button, bool isThere, const Event<>& clicked) {
  button.GetObject()->SetIsActive(isThere);
  if (!isThere) return;
  button.ShowWithoutTransition();
  button.ButtonClicked.Add({this, [&clicked] { clicked(); }});
}

void PopupOptionsViewPresenter::SetGooglePlayButton(std::string text, const std::string& sprite) {
  _googlePlayButton->SetText(std::move(text));
  _googlePlayButton->Get<Sprite>()->SetSprite(sprite);
}

}  // namespace KT::Common::UI::Popups::Presenters

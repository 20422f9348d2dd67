#include "game/ui/splash/SplashScreenViewPresenter.h"

#include <cmath>

#include "engine/scene/World.h"
#include "game/ui/loading/LoadingScreenViewPresenter.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::SplashScreen::Presenters {
namespace {

constexpr double kDotSeconds = 0.5;
constexpr double kBarSeconds = 0.6;
constexpr float kHideSeconds = 0.5f;
constexpr float kPopupSeconds = 0.2f;

double GetNow() {
  return Engine::World::Get().GetTime().GetNow();
}

ENGINE_REGISTER([] {
  Engine::Register<SplashScreenViewPresenter>(
      "KT.BuildMap.UI.SplashScreen.Presenters.SplashScreenViewPresenter");
});

}  // namespace

void SplashScreenViewPresenter::AwakeEngineMsg() {
  SetLoadingLabelText(LocalizeOr("HUD_SPLASH_LOADING_DATA_KEY", "Loading game data"));
  ShowLoadingScreen();
}

void SplashScreenViewPresenter::OnDestroyEngineMsg() {
  // They may stand on the loading screen.
  if (_notices) Engine::Destroy(_notices->GetObject());
}

float SplashScreenViewPresenter::PlayShowTransition() {
  SetAlpha(1);
  return _showTransitionTimeSecs;
}

float SplashScreenViewPresenter::PlayHideTransition() {
  Tween::Fade(*GetViewRoot(), 0.f, {.Seconds = kHideSeconds, .IgnoresTimeScale = true});
  return kHideSeconds;
}

void SplashScreenViewPresenter::SetVersionText(const std::string& version) {
  _versionLabel->SetText(Localize("HUD_SPLASH_VERSION_1ARG_KEY", version));
}

void SplashScreenViewPresenter::SetServerUrl(const std::string& url) {
  _serverUrlLabel->GetObject()->SetIsActive(!url.empty());
  _serverUrlLabel->SetText("Server: " + url);
}

void SplashScreenViewPresenter::ShowFace(const Widget& face) {
  for (const Ref<Widget>& one : {_barFillContainerWidget, _connectionErrorPopup, _contactUsPopup})
    one->GetObject()->SetIsActive(one.Get() == &face);
  // They may have been hidden when the show switched the buttons on.
  ActivateButtons();
}

void SplashScreenViewPresenter::ShowNotice(const Widget& notice) {
  ShowFace(notice);
  auto* loadingScreen = Engine::Find<LoadingScreen::Presenters::LoadingScreenViewPresenter>();
  if (loadingScreen && loadingScreen->IsShown()) loadingScreen->Carry(*_notices->GetObject());
}

void SplashScreenViewPresenter::ShowLoadingScreen() {
  _progressBarFill->SetWidth(_progressBarFill->GetSmallestWidth());
  ShowFace(*_barFillContainerWidget);
}

void SplashScreenViewPresenter::SetLoadingLabelText(std::string text) {
  _loadingText = std::move(text);
  _nextDotTime = GetNow() + kDotSeconds;
  _dots = 0;
  _loadingLabel->SetText(_loadingText);
}

void SplashScreenViewPresenter::UpdateBar(float perc) {
  _targetWidth = GetBarWidth(perc);
  _barStartTime = GetNow();
}

int SplashScreenViewPresenter::GetBarWidth(float perc) const {
  return static_cast<int>(std::nearbyint(static_cast<float>(_backProgressBarFill->GetWidth() - 2) * perc));
}

void SplashScreenViewPresenter::OnFrame() {
  if (!IsShown()) return;
  const double now = GetNow();
  if (now >= _nextDotTime && !_loadingText.empty()) {
    _nextDotTime += kDotSeconds;
    _dots = (_dots + 1) % 4;
    _loadingLabel->SetText(_loadingText + std::string(_dots, '.'));
  }
  if (_barStartTime && now <= *_barStartTime + kBarSeconds) {
    const float share =
        Engine::Apply(Engine::Ease::OutSine, static_cast<float>((now - *_barStartTime) / kBarSeconds));
    _progressBarFill->SetWidth(static_cast<int>(std::lerp(static_cast<float>(_progressBarFill->GetWidth()),
                                                          static_cast<float>(_targetWidth), share)));
  }
}

void SplashScreenViewPresenter::ShowLoginFailedPopup(std::string title, std::string message,
                                                     std::string buttonText, const std::string& signature) {
  SceneObject& popup = *_connectionErrorPopup->GetObject();
  const bool wasThere = popup.IsActive();
  ShowNotice(*_connectionErrorPopup);
  _titleLabel->SetText(std::move(title));
  _messageLabel->SetText(std::move(message));
  _buttonTextLabel->SetText(std::move(buttonText));
  _signatureLabel->SetText(signature.empty() ? signature
                                             : Localize("HUD_SPLASH_ERROR_CODE_1ARG_KEY", signature));
  // Where one failure follows another, only the texts change.
  if (wasThere) return;
  Tween::Scale(popup, Engine::Between(Vector3(), Vector3::One()),
               {.Seconds = kPopupSeconds, .Ease = Engine::Ease::OutElastic, .IgnoresTimeScale = true});
}

void SplashScreenViewPresenter::ShowContactUsPopup(bool hasSupport) {
  ShowNotice(*_contactUsPopup);
  _contactUs->SetIsActive(hasSupport);
  _answers->Reposition();
}

}  // namespace KT::BuildMap::UI::SplashScreen::Presenters

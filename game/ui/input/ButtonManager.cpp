#include "game/ui/input/ButtonManager.h"

#include "engine/input/Input.h"
#include "framework/events/EventDispatcher.h"
#include "framework/services/appevents/IAppEvents.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/question/QuestionDialogViewController.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::Services {

void ButtonManager::Init() {
  using Quarrow::ScriptEvents::AddListener;
  _isBackButtonLocked = false;
  _listening = std::make_unique<Watched>();
  Watched* guard = _listening.get();
  AddListener<Events::OpenScreenEvent>(_eventDispatcher,
                                       {guard, [this](const auto& e) { _openScreens.push_back(e); }});
  AddListener<Events::CloseScreenEvent>(
      _eventDispatcher,
      {guard, [this](const auto& e) { e.RemoveAll ? CleanBackButtonStack() : RemoveCallback(e.Screen); }});
  AddListener<Events::LockBackButton>(_eventDispatcher,
                                      {guard, [this](const auto&) { _isBackButtonLocked = true; }});
  AddListener<Events::UnlockBackButton>(_eventDispatcher,
                                        {guard, [this](const auto&) { _isBackButtonLocked = false; }});
  Quarrow::Utils::UpdateSchedulerExtension::Add(_updateRunner, this);
}

void ButtonManager::Destroy() {
  CleanBackButtonStack();
  _listening = nullptr;
  _updateRunner.Remove(this);
}

void ButtonManager::RemoveCallback(const void* screen) {
  const auto found = std::find_if(_openScreens.rbegin(), _openScreens.rend(),
                                  [screen](const auto& opened) { return opened.Screen == screen; });
  if (found != _openScreens.rend()) _openScreens.erase(std::next(found).base());
}

void ButtonManager::Update() {
  if (Engine::Input::Get().WentDown(Engine::Key::Back)) ExecuteCallback();
}

void ButtonManager::ExecuteCallback() {
  if (_isBackButtonLocked) return;
  // Where the screen has a sound of its own for it, that takes this one's place.
  RaiseButtonSound("Exit");
  const bool isGuided =
      !ServiceLocator::GetUserData()->IsMainTutorialCompleted() || IsAllianceTutorialRunning();
  // A popup that asks for a restart has no action, and keeps the key from every screen, also from one that
  // has opened behind it since.
  const bool isHeld = std::ranges::any_of(
      _openScreens, [](const Events::OpenScreenEvent& screen) { return !screen.CallbackBackButton; });
  if (isGuided || isHeld || _openScreens.empty()) return ToggleCloseAppQuestion();
  const Callback<void()> action = _openScreens.back().CallbackBackButton;
  action();
}

void ButtonManager::ToggleCloseAppQuestion() {
  if (_question) return HidePopupQuestion();
  const auto question = Make<QuestionDialogViewController>();
  _question = question;
  question
      ->Init(Localize("HUD_TITLE_CLOSE_APP_TITLE"), Localize("HUD_DESCRIPTION_CLOSE_APP"),
             Localize("HUD_BUTTON_OK_KEY"), Localize("HUD_BUTTON_CANCEL_KEY"))
      .OnOkButtonClicked({this, &ButtonManager::OnCloseApp})
      .OnCancelButtonClicked({this, &ButtonManager::HidePopupQuestion})
      .ShowView();
  question->PutToTopDepth();
}

void ButtonManager::OnCloseApp() {
  KillGame(*ServiceLocator::GetAppEvents());
}

void ButtonManager::HidePopupQuestion() {
  if (const auto question = std::exchange(_question, nullptr)) question->HideView();
}

}  // namespace KT::Common::Services

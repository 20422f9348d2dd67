#include "framework/services/loading/GameLoadingController.h"

#include <algorithm>

#include "engine/platform/Platform.h"
#include "engine/scene/World.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/services/crash/ICrashReporter.h"
#include "framework/services/loading/GameErrorHandler.h"
#include "framework/services/locale/Localization.h"

namespace Quarrow::GameLoading {

using Base::Error;
using Quarrow::Login::ErrorType;
using Quarrow::Login::GenericData;

ENGINE_REGISTER([] {
  Engine::Register<GameLoadingBarController>("Quarrow.GameLoading.GameLoadingBarController");
  Engine::Register<GameLoadingController>("Quarrow.GameLoading.GameLoadingController");
});

namespace {

bool IsFinished(const ILoadingOperation& operation) {
  return operation.GetProgress() == 1;
}

}  // namespace

void GameLoadingBarController::SetPercent(float percent) {
  if (_slider) _slider->SetValue(percent);
}

void GameLoadingBarController::SetMessage(const std::string& message) {
  if (_log) _log->SetText(message);
}

// ---- the view

void GameLoadingController::OnLoad() {
  UIViewController::OnLoad();
  using Action = LoadingOperation::Action;
  if (!Localization) Localization = &Locale::Localization::GetDefault();
  if (CrashReporter) {
    _sendCrashesBeforeLoginOperation = std::make_shared<LoadingOperation>(
        FakeLoginDuration, Action(this, &GameLoadingController::SendCrashes));
    RegisterOperation(_sendCrashesBeforeLoginOperation);
  }
  if (Login) {
    Login->ErrorEvent.Add({this, &GameLoadingController::OnLoginError});
    _loginOperation =
        std::make_shared<LoadingOperation>(FakeLoginDuration, Action(this, &GameLoadingController::LogIn));
    RegisterOperation(_loginOperation);
  }
  if (!ErrorHandler) ErrorHandler = Engine::Make<GameErrorHandler>();
}

void GameLoadingController::OnAppearing() {
  UIViewController::OnAppearing();
  Restart();
}

void GameLoadingController::OnDisappearing() {
  if (Login) Login->ErrorEvent.Remove({this, &GameLoadingController::OnLoginError});
  OnAllOperationsLoaded();
  UIViewController::OnDisappearing();
}

void GameLoadingController::OnFrame() {
  if (_currentOperationIndex < 0 || HasFinishedCurrentOperation()) StartNextOperation();
  if (!_loadingBar) return;
  _currentOperationDuration += Engine::World::Get().GetTime().GetSmoothDelta();

  const float progress = GetProgress();
  _loadingBar->SetPercent(progress);
  if (const std::string message = GetMessage(); message != _loadingBar->GetMessage()) {
    _loadingBar->SetMessage(message);
    if (ILoadingOperation* current = GetCurrentOperation()) OnOperationChange(*current);
  }
  // A question to the player takes no share of the bar, and is waited for all the same.
  if (!Paused && progress == 1 && AreAllOperationsLoaded()) {
    Paused = true;
    OnAllOperationsLoaded();
  }
}

void GameLoadingController::OnAllOperationsLoaded() {
  if (AppEvents) AppEvents->TriggerGameWasLoaded();
}

// ---- the operations

void GameLoadingController::RegisterOperation(std::shared_ptr<ILoadingOperation> operation) {
  const auto place =
      GetCurrentOperation() ? _operations.begin() + _currentOperationIndex + 1 : _operations.end();
  const bool isPastTheLast = _currentOperationIndex >= std::ssize(_operations);
  _operations.insert(place, std::move(Engine::Require(operation)));
  // It stands where the index points, and nothing else would start it.
  if (isPastTheLast) OnOperationStart(*_operations.back());
}

void GameLoadingController::StartNextOperation() {
  if (ILoadingOperation* ended = GetCurrentOperation()) OnOperationEnd(*ended);
  _currentOperationIndex++;
  _currentOperationDuration = 0;
  if (ILoadingOperation* next = GetCurrentOperation()) OnOperationStart(*next);
}

ILoadingOperation* GameLoadingController::GetCurrentOperation() const {
  const bool isWithin = _currentOperationIndex >= 0 && _currentOperationIndex < std::ssize(_operations);
  return isWithin ? _operations[_currentOperationIndex].get() : nullptr;
}

bool GameLoadingController::HasFinishedCurrentOperation() const {
  return GetCurrentOperation() && IsFinished(*GetCurrentOperation());
}

bool GameLoadingController::AreAllOperationsLoaded() const {
  return std::ranges::all_of(_operations, [](const auto& operation) { return IsFinished(*operation); });
}

float GameLoadingController::GetCurrentOperationProgress() const {
  const ILoadingOperation* current = GetCurrentOperation();
  if (!current) return 0;
  const float expected = current->GetExpectedDuration();
  if (expected <= 0 || IsFinished(*current)) return current->GetProgress();
  return std::min(_currentOperationDuration, expected) / expected;
}

float GameLoadingController::GetProgress() const {
  if (_operations.empty()) return 1;
  const bool isWeighted =
      std::ranges::all_of(_operations, &ILoadingOperation::HasExpectedDuration) &&
      std::ranges::any_of(_operations, [](const auto& one) { return one->GetExpectedDuration() > 0; });
  float done = 0, total = 0;
  for (int i = 0; i < std::ssize(_operations); i++) {
    const float weight = isWeighted ? _operations[i]->GetExpectedDuration() : 1;
    total += weight;
    if (i <= _currentOperationIndex)
      done += i < _currentOperationIndex ? weight : weight * GetCurrentOperationProgress();
  }
  return done / total;
}

std::string GameLoadingController::GetMessage() const {
  const ILoadingOperation* current = GetCurrentOperation();
  const std::string own = current && ErrorHandler && ErrorHandler->IsDebug() ? current->GetMessage() : "";
  return own.empty() ? GetReleaseMessage() : own;
}

std::string GameLoadingController::GetReleaseMessage() const {
  if (_releaseMessageAmount < 1) return {};
  const std::string key = Utils::Format(
      ReleaseMessageKey, static_cast<int>(static_cast<float>(_releaseMessageAmount) * GetProgress()));
  return Localization ? Localization->Get(key) : key;
}

// ---- crash reports and the login

void GameLoadingController::Announce(LoadingOperation& operation, std::string message) {
  operation.SetMessage(std::move(message));
  if (_progressContainer) _progressContainer->SetIsActive(true);
}

void GameLoadingController::SendCrashes() {
  Announce(*_sendCrashesBeforeLoginOperation, "sending crashes before login...");
  CrashReporter->SendCrashesBeforeLogin({this, [this] { _sendCrashesBeforeLoginOperation->Finish(); }});
}

void GameLoadingController::LogIn() {
  Announce(*_loginOperation, "logging in...");
  Login->Login({this, &GameLoadingController::OnLoginEnd});
}

std::shared_ptr<LoadingOperation> GameLoadingController::HoldFor(std::string message) {
  const auto operation = std::make_shared<LoadingOperation>(0.f);
  operation->SetMessage(std::move(message));
  RegisterOperation(operation);
  return operation;
}

void GameLoadingController::OnLoginEnd(const Error& error) {
  const std::shared_ptr<const GenericData> data = Login->GetData();
  if (data && data->Upgrade.Type != Quarrow::Login::UpgradeType::None) {
    const auto onAnswer = [data, question = HoldFor("suggesting upgrade...")](bool upgrades) {
      if (upgrades) Engine::OpenUrl(data->StoreUrl);
      question->Finish();
    };
    ErrorHandler->ShowUpgrade(data->Upgrade, {this, onAnswer});
  } else if (data && data->Maintenance) {
    const auto notice = HoldFor("showing maintenance message...");
    ErrorHandler->ShowMaintenance(*data->Maintenance, {this, [notice] { notice->Finish(); }});
  }
  _loginOperation->Finish(error.HasError() ? "login finished with error" : "login finished sucessfully");
}

void GameLoadingController::OnLoginError(ErrorType type, const Error& error,
                                         const std::shared_ptr<Attributes::Attr>& data) {
  if (data) ErrorHandler->SetSignature(data->AsDic()->Get<std::string>("signature"));
  const GenericData generic = Login->GetData() ? *Login->GetData() : GenericData();
  const IGameErrorHandler::Action restart(this, &GameLoadingController::Restart);
  switch (type) {
    case ErrorType::Upgrade:
      return ErrorHandler->ShowUpgrade(generic.Upgrade,
                                       {this, [url = generic.StoreUrl](bool) { Engine::OpenUrl(url); }});
    case ErrorType::MaintenanceMode:
      return ErrorHandler->ShowMaintenance(generic.Maintenance.value_or(Quarrow::Login::MaintenanceData()),
                                           restart);
    case ErrorType::InvalidSecurityToken:
      return ErrorHandler->ShowInvalidSecurityToken(restart);
    case ErrorType::Connection:
      return ErrorHandler->ShowConnection(error, restart);
    default:
      return ErrorHandler->ShowLogin(error, restart);
  }
}

}  // namespace Quarrow::GameLoading

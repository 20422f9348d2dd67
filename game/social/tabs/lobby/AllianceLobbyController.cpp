#include "game/social/tabs/lobby/AllianceLobbyController.h"

#include "game/social/AllianceUtils.h"
#include "game/social/screen/AllianceViewController.h"
#include "game/social/screen/AllianceViewPresenter.h"
#include "game/social/service/SocialService.h"
#include "game/social/tabs/lobby/AllianceViewLobbyPresenter.h"

namespace KT::BuildMap::UI::Alliance::Controllers {
namespace {

using AllianceUtils::GetSocial;

bool IsChestRunning() {
  return AllianceUtils::GetFinalChestTime() > 0;
}

}  // namespace

AllianceLobbyController::AllianceLobbyController(AllianceViewController& screen,
                                                 AllianceViewLobbyPresenter& presenter)
    : AllianceContentController(screen, presenter), _presenter(presenter) {
  presenter.ReloadNeeded.Add({this, [this] {
                                // Not while the screen fades out.
                                if (GetScreen().IsShown()) ReloadData();
                              }});
}

void AllianceLobbyController::HideContent() {
  GetFrame().EnableLoadingBackgroundDown(false);
  AllianceContentController::HideContent();
}

void AllianceLobbyController::Reload(bool isReloadAfterEmptyChest) {
  HideContent();
  _presenter.GetObject()->SetIsActive(true);
  const bool isRunning = IsChestRunning();
  _presenter.InitTournament(isRunning);
  AllianceContentController::ReloadData();
  if (isRunning || isReloadAfterEmptyChest) return;
  GetFrame().EnableLoadingBackgroundDown(true);
  GetSocial().EventAllianceChestReloadEvent.Add({this, &AllianceLobbyController::OnReloadAfterEmptyChest});
  GetSocial().RefreshChestLobby({this, [this] {
                                   // Another tab may be loading by now.
                                   if (_presenter.IsShown()) GetFrame().EnableLoadingBackgroundDown(false);
                                 }});
}

void AllianceLobbyController::RegisterListeners() {
  GetSocial().EventAllianceChestReloadEvent.Add({this, &AllianceLobbyController::ReloadLobbyScreen});
  GetSocial().EventRefreshAlliance.Add({this, &AllianceLobbyController::ReloadScreen});
}

void AllianceLobbyController::UnregisterListeners() {
  GetSocial().EventAllianceChestReloadEvent.Remove({this, &AllianceLobbyController::ReloadLobbyScreen});
  GetSocial().EventAllianceChestReloadEvent.Remove({this, &AllianceLobbyController::OnReloadAfterEmptyChest});
  GetSocial().EventRefreshAlliance.Remove({this, &AllianceLobbyController::ReloadScreen});
}

void AllianceLobbyController::OnReloadAfterEmptyChest(const Error& error) {
  if (!error.HasError()) return Reload(true);
  GetFrame().EnableLoadingBackgroundDown(false);
  AllianceUtils::ThrowGenericErrorMessage();
}

void AllianceLobbyController::ReloadLobbyScreen(const Error& error) {
  if (!error.HasError()) ReloadScreen();
}

void AllianceLobbyController::ReloadScreen() {
  if (_presenter.IsShown()) _presenter.InitTournament(IsChestRunning());
}

void AllianceLobbyController::ReloadContributions() {
  _presenter.ShowMemberContributions();
}

}  // namespace KT::BuildMap::UI::Alliance::Controllers

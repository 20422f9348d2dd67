#include "game/social/tabs/tournament/AllianceTournamentController.h"

#include "engine/scene/Routines.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceUtils.h"
#include "game/social/model/AllianceTournamentData.h"
#include "game/social/screen/AllianceViewPresenter.h"
#include "game/social/service/SocialService.h"
#include "game/social/tabs/tournament/AllianceViewTournamentPresenter.h"
#include "game/social/tabs/tournament/PopupMilestonesController.h"
#include "game/ui/helpers/Extensions.h"

namespace KT::BuildMap::UI::Alliance::Controllers {
namespace {

/// The backend's books need a moment.
constexpr float kwaitToUpdateForceSeason = 0.5f;
/// Mates may win all the time.
constexpr float kSecondsBetweenUpdates = 30;

}  // namespace

AllianceTournamentController::AllianceTournamentController(AllianceViewController& screen,
                                                           AllianceViewTournamentPresenter& presenter)
    : AllianceMemberController(screen, presenter), _presenter(presenter) {
  presenter.OnForceSeasonEndEvent.Add({this, &AllianceTournamentController::OnForceSeasonEnd});
  presenter.OnShowMilestonesPopupEvent.Add({this, &AllianceTournamentController::OnShowMilestonesPopup});
}

void AllianceTournamentController::Init(const TournamentPtr& data) {
  Show(data);
  // It may have been asked for before the latest news.
  UpdateSoon();
}

void AllianceTournamentController::Show(const TournamentPtr& data) {
  _data = data;
  _presenter.InitTournament(data);
  // This answer may have taken the place of the one that the screen waits for.
  if (_listening) GetFrame().DisableLoadingBackground();
}

void AllianceTournamentController::RegisterListeners() {
  AllianceMemberController::RegisterListeners();
  _listening = std::make_unique<Watched>();
  SocialService& social = *ServiceLocator::GetSocialService();
  social.EventRefreshAlliance.Add({_listening.get(), [this] { UpdateSoon(); }});
  social.EventChangeAllianceMember.Add({_listening.get(), [this](const auto&) { UpdateSoon(); }});
}

void AllianceTournamentController::UnregisterListeners() {
  AllianceMemberController::UnregisterListeners();
  _listening = nullptr;
  if (const auto update = std::exchange(_update, nullptr)) update->Stop();
}

void AllianceTournamentController::UpdateSoon() {
  if (_update && !_update->IsDone()) return;
  const auto update = [this] {
    AllianceUtils::RequestAlliancesTournament(
        {_listening.get(), [this](const TournamentPtr& data) { Show(data); }}, true);
  };
  _update = ExecuteAfterDelay(_presenter, kSecondsBetweenUpdates, {_listening.get(), update});
}

void AllianceTournamentController::OnForceSeasonEnd() {
  const auto update = [this](const auto&, const Quarrow::Base::Error& error) {
    if (error.HasError()) return;
    ExecuteAfterDelay(_presenter, kwaitToUpdateForceSeason,
                      {this, &AllianceTournamentController::OnForceSeasonUpdate});
  };
  AllianceUtils::RequestForceEndSeasonCommand(_data->AllianceSeason.SeasonID, {&_presenter, update});
}

void AllianceTournamentController::OnForceSeasonUpdate() {
  // The tab may have closed by then.
  AllianceUtils::RequestAlliancesTournament({&_presenter, [this](const TournamentPtr& data) { Show(data); }},
                                            true);
  SocialService& social = *ServiceLocator::GetSocialService();
  social.LoadAlliance(social.GetAllianceId());
}

void AllianceTournamentController::OnShowMilestonesPopup() const {
  if (_data) Make<PopupMilestonesController>(_data)->ShowView();
}

}  // namespace KT::BuildMap::UI::Alliance::Controllers

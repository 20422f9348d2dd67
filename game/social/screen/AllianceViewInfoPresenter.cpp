#include "game/social/screen/AllianceViewInfoPresenter.h"

#include <algorithm>

#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/ProgressBar.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "framework/social/alliances/AlliancePlayer.h"
#include "game/events/Dispatch.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceUtils.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/model/KTAllianceMember.h"
#include "game/social/service/SocialService.h"
#include "game/tutorials/view/TutorialArrowView.h"
#include "game/ui/cards/AlliancePictures.h"
#include "game/ui/root/GUIController.h"
#include "game/ui/tooltips/TooltipRequests.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Alliance::Presenters {
namespace {

using AllianceUtils::GetRules;

ENGINE_REGISTER([] {
  Engine::Register<AllianceViewInfoPresenter>("KT.BuildMap.UI.Alliance.Presenters.AllianceViewInfoPresenter");
});

constexpr float kSpikeDisplacement = 86;

int CountWeeklyDonations(const KTAlliance& alliance) {
  int donations = 0;
  for (const auto& member : alliance.GetMembers()) {
    if (const auto* data = member->GetComponent<KTAllianceMemberBasicData>())
      donations += data->WeeklyCardDonations;
  }
  return donations;
}

/// Whether the player is a member whose rank may edit the alliance.
bool CanEdit(const KTAlliance& alliance, const std::string& userId) {
  const auto member = alliance.GetMember(userId);
  const auto* membership = member ? member->GetComponent<Quarrow::Social::AlliancePlayerBasic>() : nullptr;
  return membership && GetRules().HasEditAlliancePermission(membership->Rank);
}

}  // namespace

void AllianceViewInfoPresenter::ShowInfoAlliance(const KTAlliance& alliance, const std::string& userId,
                                                 bool showReduced) {
  const auto& settings = GetRules();
  _nameAlliance->SetText(alliance.Name);
  _descriptionAlliance->SetText(alliance.Description);
  _levelAlliance->SetText(std::to_string(alliance.Level));
  ReloadAllianceScore(alliance);
  ReloadInfoAlliance(alliance);
  AlliancePictures::ShowBadge(*_iconAlliance, alliance.Avatar);
  AlliancePictures::ShowFlag(*_allianceFlag, alliance.CountryCode);
  for (const auto& group : {_groupDonations, _groupType, _groupRequiredTrophies, _groupLocation, _groupTag})
    group->SetIsActive(!showReduced);
  _chatHint->SetIsActive(showReduced);
  ShowButtonAlliance(alliance, userId, showReduced);
  if (showReduced) return;
  _locationAlliance->SetText(Localize(settings.GetCountryNameByCode(alliance.CountryCode)));
  _requiredTrophiesAlliance->SetText(std::to_string(alliance.Requirement));
  _typeAlliance->SetText(Localize(settings.GetKeyAllianceType(alliance.AccessType)));
  // The one that the lesson makes up has none.
  _tagAlliance->SetText(alliance.Tag.empty() ? "" : "#" + alliance.Tag);
}

void AllianceViewInfoPresenter::ReloadInfoAlliance(const KTAlliance& alliance) {
  _membersAlliance->SetText(
      Localize("HUD_ALLIANCES_MEMBERS_2ARGS_KEY", alliance.GetMembers().size(), GetRules().GetMaxMembers()));
}

void AllianceViewInfoPresenter::ReloadAllianceScore(const KTAlliance& alliance) {
  const int next = GetRules().GetScoreforLevel(alliance.Level + 1);
  const bool isHighest = next < 0;
  _scoreAlliance->SetText(isHighest
                              ? Localize("HUD_ALLIANCE_MAX_LEVEL_KEY")
                              : std::to_string(alliance.ScorePonderated) + " / " + std::to_string(next));
  _allianceLevelProgressBar->SetValue(
      isHighest || next == 0
          ? 1
          : std::clamp(static_cast<float>(alliance.ScorePonderated) / static_cast<float>(next), 0.f, 1.f));
  _donationsWeekAlliance->SetText(std::to_string(CountWeeklyDonations(alliance)));
}

// ---- buttons ----

void AllianceViewInfoPresenter::SetButtonsActive(bool isActive) {
  for (Button* button : GetObject()->FindAllBelow<Button>(Engine::Search::Everything))
    button->SetIsEnabled(isActive);
}

void AllianceViewInfoPresenter::ShowButtonAlliance(const KTAlliance& alliance, const std::string& userId,
                                                   bool showReduced) {
  const bool isOwn = alliance.Id == ServiceLocator::GetSocialService()->GetAllianceId();
  _buttonEdit->SetIsActive(isOwn && !showReduced && CanEdit(alliance, userId));
  _buttonLeave->SetIsActive(isOwn && !showReduced);
  _buttonJoin->SetIsActive(!isOwn && !showReduced);
  if (_buttonJoin->IsActive()) DressJoinButton(alliance.AccessType);

  const bool showsArrow =
      _buttonJoin->IsActive() && !ServiceLocator::GetUserData()->IsAllianceTutorialCompleted();
  _tutorialArrow->GetObject()->SetIsActive(showsArrow);
  _tutorialArrow->SetIsVisible(showsArrow);
}

/// A closed alliance's button can be pressed too, and does nothing.
void AllianceViewInfoPresenter::DressJoinButton(int accessType) {
  const bool isOpen = accessType == KTAlliance::kOpenAccessType;
  const bool isClosed = !isOpen && accessType != KTAlliance::kRequestAccessType;
  GUIController::EnableButtonColor(*_buttonJoin, !isClosed);
  ServiceLocator::GetGUIController()->ChangeAtlas(*_buttonJoin, isClosed);
  _joinLabel->SetText(Localize(isOpen     ? "HUD_ALLIANCE_JOIN_BUTTON_KEY"
                               : isClosed ? "HUD_ALLIANCE_TYPE_CLOSED_KEY"
                                          : "HUD_ALLIANCE_TITLE_TYPE_REQUEST_KEY"));
}

void AllianceViewInfoPresenter::ReloadEditButton() {
  _buttonEdit->SetIsActive(
      GetRules().HasEditAlliancePermission(ServiceLocator::GetSocialService()->GetPlayerRank()));
}

void AllianceViewInfoPresenter::OnJoinButtonTouch() {
  EventJoinButtonTouch();
  _tutorialArrow->GetObject()->SetIsActive(false);
}

void AllianceViewInfoPresenter::OnInfoButtonTouch() {
  ShowTooltipBasic request;
  request.Text = Localize("HUD_ALLIANCE_LOBBY_TOOLTIP_ALLIANCE_SCORE_KEY");
  request.SpikeDisplacement = {kSpikeDisplacement, 0, 0};
  request.ParentTransform = _buttonInfo;
  request.IsInverse = true;
  Raise(request);
}

}  // namespace KT::BuildMap::UI::Alliance::Presenters

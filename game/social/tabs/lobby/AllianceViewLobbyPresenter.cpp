#include "game/social/tabs/lobby/AllianceViewLobbyPresenter.h"

#include "framework/core/TimeUtils.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceUtils.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/service/SocialService.h"

namespace KT::BuildMap::UI::Alliance::Presenters {
namespace {

/// How long the tab waits for the next chest before it asks again, in seconds.
constexpr std::int64_t kReloadTime = 300;

ENGINE_REGISTER([] {
  Engine::Register<AllianceViewLobbyPresenter>(
      "KT.BuildMap.UI.Alliance.Presenters.AllianceViewLobbyPresenter");
});

std::int64_t GetNow() {
  return Quarrow::Utils::TimeUtils::GetTimestamp();
}

}  // namespace

void AllianceViewLobbyPresenter::InitTournament(bool timeIsValid) {
  // While another alliance is joined, there is none for a moment.
  timeIsValid = timeIsValid && ServiceLocator::GetSocialService()->HaveAllianceLoaded();
  _chestGroup->SetIsActive(timeIsValid);
  _noChestGroup->SetIsActive(!timeIsValid);
  _timeLeft.reset();
  _finishReloadTime.reset();
  if (!timeIsValid) {
    _finishReloadTime = GetNow() + kReloadTime;
    return;
  }
  _chest->Init();
  ShowMemberContributions();
  _tiers->Init(ServiceLocator::GetSocialService()->GetAllianceData()->Level);
  _totalContributed->SetText(std::to_string(AllianceUtils::GetTotalChestContributionsForAlliance()));
  _timeLeft = 0;
}

void AllianceViewLobbyPresenter::ShowMemberContributions() {
  const SceneObject& rowTemplate = Views::LoadTemplate("MemberContributionItem");
  const std::vector<MemberItem> members = AllianceUtils::GetAllianceChestMembers();
  const auto place = _contributorsGrid->GetPlace();
  _contributorsGrid->Clear();
  _ownRow = nullptr;
  for (const MemberItem& member : members) {
    auto& row = _contributorsGrid->Add<MemberContributionPresenter>(rowTemplate);
    row.ShowWithoutTransition();
    row.Initialize(member);
    if (member.IsYou) _ownRow = row.Get<Widget>();
  }
  _contributorsGrid->Settle();
  _contributorsGrid->ReturnTo(place);

  const auto me = std::ranges::find(members, true, &MemberItem::IsYou);
  _myContribution->GetObject()->SetIsActive(me != members.end());
  if (me == members.end()) return;
  _myContribution->ShowWithoutTransition();
  _myContribution->Initialize(*me);
}

void AllianceViewLobbyPresenter::OnFrame() {
  const auto* list = _contributorsGrid->GetObject()->FindBelow<Engine::ScrollView>();
  if (list && _ownRow)
    _myContribution->GetObject()->SetIsActive(list->GetPanel().GetVisibleShare(*_ownRow) < 1);
  if (_timeLeft) {
    const std::int64_t now = AllianceUtils::GetFinalChestTime();
    if (now != std::exchange(_timeLeft, now)) _chest->UpdateTimeLeft();
    if (now > 0) return;
    _timeLeft.reset();
    ReloadNeeded();
  } else if (_finishReloadTime && GetNow() >= *_finishReloadTime) {
    _finishReloadTime.reset();
    ReloadNeeded();
  }
}

}  // namespace KT::BuildMap::UI::Alliance::Presenters

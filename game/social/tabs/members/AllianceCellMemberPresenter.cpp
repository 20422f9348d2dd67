#include "game/social/tabs/members/AllianceCellMemberPresenter.h"

#include "framework/social/alliances/AlliancePlayer.h"
#include "game/social/AllianceUtils.h"
#include "game/social/model/AllianceTournamentData.h"
#include "game/social/model/KTAllianceMember.h"
#include "game/ui/cards/AlliancePictures.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Alliance::Presenters {
namespace {

constexpr std::array kMedals{"gr-frame-gold", "gr-frame-silver", "gr-frame-bronze"};
constexpr char kBackgroundBlueKey[] = "gr-row-blue";

ENGINE_REGISTER([] {
  Engine::Register<AllianceCellMemberPresenter>(
      "KT.BuildMap.UI.Alliance.Presenters.AllianceCellMemberPresenter");
});

void ShowNumber(const Ref<Label>& label, int number) {
  label->SetText(std::to_string(number));
}

}  // namespace

void AllianceCellMemberPresenter::Init(std::string allianceId, Quarrow::Social::PlayerPtr member,
                                       int position, bool isMyAlliance, CallbackOnPressMember pressed) {
  _allianceId = std::move(allianceId);
  _memberAlliance = std::move(member);
  _callbackOnPressMember = std::move(pressed);

  const bool isMe = GetMemberId() == AllianceUtils::GetUserId();
  const std::string& name = _memberAlliance->GetName();
  ShowPosition(position);
  if (isMe && isMyAlliance) _backgroundMember->SetSprite(kBackgroundBlueKey);
  ShowNumber(_levelMember, _memberAlliance->GetLevel());
  ShowNumber(_numberTrophies, _memberAlliance->GetScore());
  _nameMember->SetText(!name.empty() ? name
                       : isMe        ? Localize(Keys::ALLIANCE_CELL_MEMBER_YOU_KEY)
                                     : GetMemberId());
  const auto* membership = _memberAlliance->GetComponent<Quarrow::Social::AlliancePlayerBasic>();
  _typeMember->SetText(AllianceUtils::GetLocalizedMemberRank(membership->Rank));
  ShowFigures(isMyAlliance);
  Show();
}

void AllianceCellMemberPresenter::ShowPosition(int position) {
  const bool hasMedal = position < std::ssize(kMedals);
  if (hasMedal) _spritePosition->SetSprite(Engine::At(kMedals, position));
  _spritePosition->GetObject()->SetIsActive(hasMedal);
  _positionNumberPremiumMembers->GetObject()->SetIsActive(hasMedal);
  _positionNumberDefaultMembers->GetObject()->SetIsActive(!hasMedal);
  ShowNumber(hasMedal ? _positionNumberPremiumMembers : _positionNumberDefaultMembers, position + 1);
}

void AllianceCellMemberPresenter::ShowFigures(bool isMyAlliance) {
  const auto& data = *_memberAlliance->GetComponent<Social::Alliances::KTAllianceMemberBasicData>();
  ShowNumber(_numberContribution, data.WeeklyChestContributions);
  ShowNumber(_numberDonation, data.WeeklyCardDonations);
  _contributionWidget->SetIsActive(isMyAlliance);
  _donatedWidget->SetIsActive(isMyAlliance);
  _rewardsWidget->SetIsActive(false);
  AlliancePictures::ShowFlag(*_countryFlag, data.Country);
}

void AllianceCellMemberPresenter::InitTournament(
    const Model::Game::AllianceTournamentData::PlayerData& data) {
  _contributionWidget->SetIsActive(false);
  _donatedWidget->SetIsActive(false);
  _rewardsWidget->SetIsActive(data.GemsReward > 0);
  ShowNumber(_numberRewards, data.GemsReward);
  _trophiesWidget->SetIsActive(false);
  _wonTrophiesWidget->SetIsActive(true);
  const int won = data.TrophiesWonSeason;
  _numberTrophiesWon->SetText((won > 0 ? "+ " : "") + std::to_string(won));
}

void AllianceCellMemberPresenter::OnPressMember() {
  _callbackOnPressMember({.MemberId = GetMemberId(),
                          .NameMember = _nameMember->GetText(),
                          .AllianceId = _allianceId,
                          .Position = GetTransform().GetPosition()});
}

}  // namespace KT::BuildMap::UI::Alliance::Presenters

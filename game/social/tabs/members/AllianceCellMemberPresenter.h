#pragma once

#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "engine/ui/widgets/Sprite.h"
#include "framework/social/players/SocialPlayer.h"
#include "game/social/tabs/members/TooltipMemberController.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::Model::Game::AllianceTournamentData {
struct PlayerData;
}

namespace KT::BuildMap::UI::Alliance::Presenters {

/// A member's row in the lists of the alliances' screen. Which figures it shows depends on the list.
class AllianceCellMemberPresenter final : public BaseViewPresenter {
 public:
  using CallbackOnPressMember = Callback<void(TooltipMemberTarget)>;

  /// `position` counts from 0.
  void Init(std::string allianceId, Quarrow::Social::PlayerPtr member, int position, bool isMyAlliance,
            CallbackOnPressMember pressed);
  void InitTournament(const Model::Game::AllianceTournamentData::PlayerData& data);
  const std::string& GetMemberId() const { return _memberAlliance->GetUid(); }

 private:
  void ShowPosition(int position);
  void ShowFigures(bool isMyAlliance);
  void OnPressMember();

  Ref<SceneObject> _donatedWidget, _contributionWidget, _rewardsWidget, _trophiesWidget, _wonTrophiesWidget;
  Ref<Label> _positionNumberPremiumMembers, _positionNumberDefaultMembers;
  Ref<Sprite> _spritePosition;
  Ref<Label> _levelMember, _nameMember;
  Ref<Picture> _countryFlag;
  Ref<Label> _typeMember;
  Ref<Sprite> _backgroundMember;
  Ref<Label> _numberContribution, _numberDonation, _numberTrophies, _numberRewards, _numberTrophiesWon;

  std::string _allianceId;
  Quarrow::Social::PlayerPtr _memberAlliance;
  CallbackOnPressMember _callbackOnPressMember;

  BOOST_DESCRIBE_CLASS(AllianceCellMemberPresenter, (BaseViewPresenter), (), (),
                       (_donatedWidget, _contributionWidget, _rewardsWidget, _trophiesWidget,
                        _wonTrophiesWidget, _positionNumberPremiumMembers, _positionNumberDefaultMembers,
                        _spritePosition, _levelMember, _nameMember, _countryFlag, _typeMember,
                        _backgroundMember, _numberContribution, _numberDonation, _numberTrophies,
                        _numberRewards, _numberTrophiesWon, OnPressMember))
};

}  // namespace KT::BuildMap::UI::Alliance::Presenters

namespace KT {
using BuildMap::UI::Alliance::Presenters::AllianceCellMemberPresenter;
}

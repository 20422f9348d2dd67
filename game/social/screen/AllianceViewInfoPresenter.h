#pragma once

#include "engine/ui/controls/ProgressBar.h"
#include "game/social/screen/Forward.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::Tutorial::Presenters {
class TutorialArrowView;
}

namespace KT::BuildMap::UI::Alliance::Presenters {

/// Describes an alliance: the player's own, or one that was found. Reduced, it leaves out what only matters
/// to who wants to join, leave or edit.
class AllianceViewInfoPresenter final : public BaseViewPresenter {
 public:
  Event<> EventLeaveButtonTouch;
  Event<> EventJoinButtonTouch;
  Event<> EventEditButtonTouch;

  void ShowInfoAlliance(const KTAlliance& alliance, const std::string& userId, bool showReduced);
  void ReloadInfoAlliance(const KTAlliance& alliance);
  void ReloadAllianceScore(const KTAlliance& alliance);
  /// After a change of the player's rank.
  void ReloadEditButton();

  SceneObject* GetJoinButton() const { return _buttonJoin.Get(); }
  /// Also of those that the next tab brings back while the panel stays.
  void SetButtonsActive(bool isActive) override;

 private:
  void ShowButtonAlliance(const KTAlliance& alliance, const std::string& userId, bool showReduced);
  void DressJoinButton(int accessType);

  void OnJoinButtonTouch();
  void OnLeaveButtonTouch() { EventLeaveButtonTouch(); }
  void OnEditButtonTouch() { EventEditButtonTouch(); }
  void OnInfoButtonTouch();

  Ref<Picture> _iconAlliance, _allianceFlag;
  Ref<Label> _nameAlliance, _descriptionAlliance, _levelAlliance, _scoreAlliance, _membersAlliance;
  Ref<Label> _donationsWeekAlliance, _typeAlliance, _requiredTrophiesAlliance, _locationAlliance;
  Ref<Label> _tagAlliance, _joinLabel;
  Ref<Engine::ProgressBar> _allianceLevelProgressBar;
  /// The rows of the full form.
  Ref<SceneObject> _groupDonations, _groupType, _groupRequiredTrophies, _groupLocation, _groupTag;
  /// Newcomers look here for what the chat offers.
  Ref<SceneObject> _chatHint;
  Ref<SceneObject> _buttonEdit, _buttonJoin, _buttonLeave, _buttonInfo;
  Ref<Tutorial::Presenters::TutorialArrowView> _tutorialArrow;

  BOOST_DESCRIBE_CLASS(AllianceViewInfoPresenter, (BaseViewPresenter), (), (),
                       (_iconAlliance, _allianceFlag, _nameAlliance, _descriptionAlliance, _levelAlliance,
                        _scoreAlliance, _membersAlliance, _donationsWeekAlliance, _typeAlliance,
                        _requiredTrophiesAlliance, _locationAlliance, _tagAlliance, _joinLabel,
                        _allianceLevelProgressBar, _groupDonations, _groupType, _groupRequiredTrophies,
                        _groupLocation, _groupTag, _buttonEdit, _buttonJoin, _buttonLeave, _buttonInfo,
                        _chatHint, _tutorialArrow, OnJoinButtonTouch, OnLeaveButtonTouch, OnEditButtonTouch,
                        OnInfoButtonTouch))
};

}  // namespace KT::BuildMap::UI::Alliance::Presenters

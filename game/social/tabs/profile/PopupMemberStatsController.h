#pragma once

#include "game/social/Forward.h"
#include "game/social/popups/AlliancePopupController.h"

namespace KT::Common::UI::Popups::Controllers {

/// A player's public profile. It opens when that has been loaded, and not at all if that fails.
class PopupMemberStatsController final : public AlliancePopupController {
 public:
  /// `closed` may be empty.
  explicit PopupMemberStatsController(std::string memberId, Callback<void()> closed = {});

  /// Whether there is a profile: raised when the backend has answered, before the popup opens.
  Event<bool> Answered;

  void ShowView() override;
  void HideView() override;

 private:
  void InitViewData() override;
  void OpenAlliance();
  void Invite() const;

  std::string _idMember;
  Callback<void()> _callbackClose;
  std::shared_ptr<const MemberProfile> _member;
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupMemberStatsController;
}

#pragma once

#include "game/social/screen/AllianceContentController.h"

namespace KT::BuildMap::UI::Alliance::Presenters {
class AllianceViewMemberPresenter;
}

namespace KT::BuildMap::UI::Alliance::Controllers {

/// The tab with the members of the player's own alliance.
class AllianceMemberController : public AllianceContentController {
 public:
  AllianceMemberController(AllianceViewController& screen,
                           Presenters::AllianceViewMemberPresenter& presenter);

  void RegisterListeners() override;
  void UnregisterListeners() override;

 private:
  void ReloadAllianceMembers(const AlliancePtr& alliance, bool needReload);
  void ReloadFlags();

  Presenters::AllianceViewMemberPresenter& GetPresenter() const;
};

}  // namespace KT::BuildMap::UI::Alliance::Controllers

namespace KT {
using BuildMap::UI::Alliance::Controllers::AllianceMemberController;
}

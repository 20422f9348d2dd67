#pragma once

#include "game/social/Forward.h"
#include "game/social/screen/AllianceViewContentPresenter.h"
#include "game/social/tabs/AllianceList.h"
#include "game/social/tabs/members/AllianceCellMemberPresenter.h"

namespace KT::BuildMap::UI::Alliance::Presenters {

/// The members of the player's own alliance. The tournament's tab derives from it.
class AllianceViewMemberPresenter : public AllianceViewContentPresenter {
 public:
  void Init(const AlliancePtr& alliance) override;
  void ShowMemberListInGrid(const KTAlliance& alliance);
  void HideContentPresenter() override { _gridMemberList->Clear(); }

 protected:
  /// Adds to a row what the list is about.
  virtual void UpdateMember(AllianceCellMemberPresenter& /*row*/, int /*index*/) {}

 private:
  Ref<AllianceList> _gridMemberList;
  Ref<SceneObject> _allianceCellMemberPresenter;

  BOOST_DESCRIBE_CLASS(AllianceViewMemberPresenter, (AllianceViewContentPresenter), (), (),
                       (_gridMemberList, _allianceCellMemberPresenter))
};

}  // namespace KT::BuildMap::UI::Alliance::Presenters

namespace KT {
using BuildMap::UI::Alliance::Presenters::AllianceViewMemberPresenter;
}

#pragma once

#include <optional>

#include "game/ui/views/BackAction.h"
#include "game/ui/views/BaseViewController.h"

namespace KT::BuildMap::UI::Alliance {

namespace Presenters {
class TooltipMemberPresenter;
}

/// Whom a member's tooltip is about, and where it opens. All places are in the world.
struct TooltipMemberTarget {
  std::string MemberId;
  /// As the row shows it.
  std::string NameMember;
  /// The member's alliance, or nothing.
  std::string AllianceId;
  Vector3 Position;
  // The ends of the list: the tooltip stays between them.
  Vector3 MinPosition;
  Vector3 MaxPosition;
  /// Offers no change of rank, whoever it is.
  bool IsForViewProfile = false;
  // In place of the template's own.
  std::string Layer;
  std::optional<int> Depth;
};

namespace Controllers {

/// The menu that opens beside a player's name: the profile, and what the local player may do with the other.
///
///     Make<TooltipMemberController>(TooltipMemberTarget{…})->ShowView();
class TooltipMemberController final : public BaseViewController {
 public:
  explicit TooltipMemberController(TooltipMemberTarget target);

  /// Harmless when it is closed.
  void HideView() override;

 private:
  void InitViewData() override;
  void CleanViewData() override {}
  /// The ranks of the player and of the other one, on which the options depend.
  std::pair<int, int> FindStanding() const;

  TooltipMemberTarget _target;
  Ref<Presenters::TooltipMemberPresenter> _tooltipMemberPresenter;
  BackAction _backAction;
};

}  // namespace Controllers
}  // namespace KT::BuildMap::UI::Alliance

namespace KT {
using BuildMap::UI::Alliance::TooltipMemberTarget;
using BuildMap::UI::Alliance::Controllers::TooltipMemberController;
}  // namespace KT

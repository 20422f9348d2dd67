#pragma once

#include <optional>

#include "engine/ui/UIRoot.h"
#include "engine/ui/layout/ScrollView.h"
#include "framework/social/players/SocialPlayer.h"
#include "game/social/tabs/members/TooltipMemberController.h"
#include "game/ui/views/Views.h"

namespace Quarrow::Social {
class Alliance;
}

namespace KT::BuildMap::UI::Alliance {

/// The list of a tab, on the kit's `ui/list`. It is never changed row by row: whoever shows something else
/// clears it and adds all rows anew.
class AllianceList final : public Component {
 public:
  void Clear();
  template <class Row>
  Row& Add(const SceneObject& rowTemplate) {
    return Views::GetPresenter<Row>(*Engine::AddChild(*_items, rowTemplate));
  }
  /// Begins at the top, after the last row. A short list can't be dragged where it fits.
  void Settle();
  /// Where the player is reading, for `ReturnTo` after the rows were made anew; nothing in an empty list.
  std::optional<Vector3> GetPlace() const;
  void ReturnTo(const std::optional<Vector3>& place);
  /// Opens the menu of a member beside the row that was tapped, and within the list.
  void ShowTooltip(TooltipMemberTarget target) const;

 private:
  Ref<Engine::ScrollView> _view;
  Ref<SceneObject> _items;

  BOOST_DESCRIBE_CLASS(AllianceList, (), (), (), (_view, _items))
};

/// Best first: by trophies, then by level, then by id, which is compared byte by byte.
std::vector<Quarrow::Social::PlayerPtr> RankMembers(const Quarrow::Social::Alliance& alliance);

}  // namespace KT::BuildMap::UI::Alliance

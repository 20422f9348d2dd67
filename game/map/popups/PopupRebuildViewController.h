#pragma once

#include "game/player/Forward.h"
#include "game/ui/views/BackAction.h"
#include "game/ui/views/BaseViewController.h"

namespace KT::Common::UI::Popups::Presenters {
class PopupRebuildViewPresenter;
}

namespace KT::Common::UI::Popups::Controllers {

/// Offers to mend a building of level 0, or tells the castle level that this takes. The opener does the
/// mending.
class PopupRebuildViewController final : public BaseViewController {
 public:
  Event<> RebuildWithGemsButtonClicked;
  Event<> RebuildWithResourceButtonClicked;

  /// Without a building it throws.
  PopupRebuildViewController(std::shared_ptr<const Model::User::Buildings::BuildingInstance> buildingInstance,
                             const Model::User::UserData& userData);

  bool IsUnlocked() const;
  bool IsRebuilt() const;
  /// Does nothing for a building at its last level.
  void ShowView() override;
  void HideView() override;
  SceneObject* GetViewElement(UIElementType type, const Quarrow::Attributes::AttrDic* data) override;

 private:
  void InitViewData() override;
  void CleanViewData() override;
  void ShowPrices(const Model::User::BuildingModel& next);
  void Rebuild(const Event<>& chosen);
  void Close();

  std::shared_ptr<const Model::User::Buildings::BuildingInstance> _buildingInstance;
  const Model::User::UserData& _userData;
  Ref<Presenters::PopupRebuildViewPresenter> _view;
  BackAction _backKey;
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupRebuildViewController;
}

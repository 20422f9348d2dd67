#pragma once

#include "game/player/Forward.h"
#include "game/ui/popups/PopupViewController.h"
#include "game/ui/views/BackAction.h"

namespace KT::BuildMap::UI {
class ProgressBar;
}
namespace KT::Common::UI::Popups::Presenters {
class PopupWidgetBars;
class PopupWidgetButtonsUpgrade;
class PopupWidgetThumbDescription;
}  // namespace KT::Common::UI::Popups::Presenters

namespace KT::Common::UI::Popups::Controllers {

/// A building's picture and description, with what it makes and holds. In the upgrade layout it shows the
/// next level, its price, and the buttons that buy it or the reason why they don't. The opener does the
/// upgrading.
class PopupInfoUpgradeViewController : public PopupViewController {
 public:
  using Building = std::shared_ptr<const Model::User::Buildings::BuildingInstance>;

  /// They run when the popup has begun to close.
  struct Choices {
    Callback<void()> Upgrade;
    Callback<void()> UpgradeWithGems;
    Callback<void()> UpgradeTownhall;
  };

  /// The upgrade layout without bars. A building at its last level gets the info layout.
  explicit PopupInfoUpgradeViewController(Building building, Choices choices = {})
      : PopupInfoUpgradeViewController(std::move(building), std::move(choices), true, false) {}

  void ShowView() override;
  void HideView() override;
  SceneObject* GetViewElement(UIElementType type, const Quarrow::Attributes::AttrDic* data) override;

  std::string GetTitleForThisBuilding() const;
  bool IsBuildingAllowedToUpgrade() const;
  bool HasEnoughMaxResourcesToUpgrade() const;
  virtual bool HasRequiredDragons() const { return true; }
  bool CanPayTheUpgradeWithCurrentResources() const;
  bool CanBuyAnotherStorage() const;
  int GetRemainingDragonsToUpgrade() const;
  int ComputeCostForUpgradingWithGems() const;
  /// Tells the player which level the castle needs next.
  void OnUpgradeHeadquarterButtonClicked() const;
  /// A small share is drawn a little larger, so that it can be seen.
  static void SetUpgradeProgressBarsValues(BuildMap::UI::ProgressBar& progressBar, float current,
                                           float upgraded, float most);

 protected:
  PopupInfoUpgradeViewController(Building building, Choices choices, bool isUpgrade, bool hasBars);
  void InitViewData() override;
  virtual const char* GetThumbWidgetName() const { return "PopupWidgetThumbDescription"; }

  // These show what the next level costs, in its resource and in gems.
  /// Neither button does anything yet.
  void ShowLayoutResourcesUpgradeStorage();
  /// The one for gems buys the level.
  void ShowLayoutResourcesWithCurrentStorage();

 private:
  using BuildingModel = Model::User::BuildingModel;

  const BuildingModel& GetModel() const;
  const BuildingModel& GetNextModel() const;
  void ShowUpgradeButtons();
  void Choose(Callback<void()> choice, bool isUpgrade);
  void ShowBars();
  /// A value of the building against that of its last level. In the upgrade layout, with what the next adds.
  template <class Value>
  void AddStatBar(const std::string& title, Value value);
  void AddBar(std::string title, float first, float second);
  void AppendToDescription(const std::string& text);

  Building _buildingInstance;
  Choices _choices;
  bool _isShowingAnUpgradePopup;
  bool _hasBars;
  Ref<Presenters::PopupWidgetThumbDescription> _thumb;
  Ref<Presenters::PopupWidgetButtonsUpgrade> _buttons;
  Ref<Presenters::PopupWidgetBars> _bars;
  BackAction _backKey;
};

class PopupUpgradeViewController final : public PopupInfoUpgradeViewController {
 public:
  PopupUpgradeViewController(Building building, Choices choices)
      : PopupInfoUpgradeViewController(std::move(building), std::move(choices), true, true) {}
};

class PopupInfoViewController final : public PopupInfoUpgradeViewController {
 public:
  explicit PopupInfoViewController(Building building)
      : PopupInfoUpgradeViewController(std::move(building), {}, false, true) {}
};

/// What a building's info button opens.
class PopupInfoNoBarsViewController final : public PopupInfoUpgradeViewController {
 public:
  explicit PopupInfoNoBarsViewController(Building building)
      : PopupInfoUpgradeViewController(std::move(building), {}, false, false) {}

 private:
  void InitViewData() override;
  const char* GetThumbWidgetName() const override { return "PopupWidgetThumbHorizontalDescription"; }
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupInfoNoBarsViewController;
using Common::UI::Popups::Controllers::PopupInfoUpgradeViewController;
using Common::UI::Popups::Controllers::PopupInfoViewController;
using Common::UI::Popups::Controllers::PopupUpgradeViewController;
}  // namespace KT

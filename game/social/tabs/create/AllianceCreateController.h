#pragma once

#include "game/player/city/CityServices.h"
#include "game/social/screen/AllianceContentController.h"

namespace KT::BuildMap::UI::Alliance::Presenters {
class AllianceViewCreatePresenter;
}

namespace KT::BuildMap::UI::Alliance::Controllers {

/// The tab in which a player founds an alliance, for gold, or changes the own one.
class AllianceCreateController final : public AllianceContentController {
 public:
  AllianceCreateController(AllianceViewController& screen,
                           Presenters::AllianceViewCreatePresenter& allianceViewPresenter);

  void ReloadData() override;

 private:
  void StepType(int direction);
  void StepMinTrophies(int direction);
  void OnOpenNationalitiesPopUp();
  void OnOpenBadgePopup();
  void OnPressedCreateAlliance();
  void OnPressedEditAlliance();
  void CreateAlliance(bool isOK);
  /// The choices with the texts of the form.
  AlliancePtr MakeAlliance() const;

  Presenters::AllianceViewCreatePresenter& _form;
  /// What the player has chosen, apart from the texts.
  AlliancePtr _choices;
  /// The own alliance as the form showed it first; null for a new one.
  AlliancePtr _edited;
  int _numberGoldToCreateAlliance;
  Ref<PopupOutOfResourcesViewController> _popupOutResources;
};

}  // namespace KT::BuildMap::UI::Alliance::Controllers

namespace KT {
using BuildMap::UI::Alliance::Controllers::AllianceCreateController;
}

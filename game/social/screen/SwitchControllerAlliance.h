#pragma once

#include "engine/ui/layout/Grid.h"
#include "engine/ui/text/Label.h"
#include "game/social/screen/Forward.h"
#include "game/utils/EngineNames.h"

namespace KT::BuildMap::UI::Alliance::Presenters {

/// The tab buttons of the alliances' screen.
class SwitchControllerAlliance final : public Component {
 public:
  Event<ScreenAlliance> Pressed;

  /// While the player is joining or founding an alliance, only the own alliance's tab can be pressed.
  bool IsLocked() const { return _lockButtons; }
  void SetLockButtons(bool isLocked) { _lockButtons = isLocked; }

  /// Marks the tab as selected.
  void EnableButton(ScreenAlliance tab);
  /// A player with an alliance sees it where others found one. Members and tournament are grey for others,
  /// and there is a tournament only while a season runs.
  void ShowButtons(bool hasAlliance);
  /// Below 1 there is no badge.
  void SetGiftsNumber(int number);

  // The two looks of the back button: a step back within a tab, and the way out.
  void ShowBackMemoryButton() { ShowBackButton(true); }
  void ShowDefaultBackButton() { ShowBackButton(false); }

 private:
  void OnSearchAlliance() { Press(ScreenAlliance::SEARCH_ALLIANCE); }
  void OnShowAlliance() { Press(ScreenAlliance::ALLIANCE_INFO); }
  void OnShowMembersAlliance() { Press(ScreenAlliance::MEMBERS); }
  void OnCreateAlliance() { Press(ScreenAlliance::CREATE_ALLIANCE); }
  void OnOpenAllianceGifts() { Press(ScreenAlliance::GIFTS); }
  void OnShowTournamentAlliance() { Press(ScreenAlliance::TOURNAMENT); }
  void Press(ScreenAlliance tab);
  void ShowBackButton(bool isMemory) const;

  Ref<Engine::Grid> _gridAlliance;
  Ref<SceneObject> _createAlliance, _allianceInfo, _allianceMember, _allianceTournament;
  Ref<SceneObject> _giftsBadge;
  Ref<Label> _giftsNumber;
  /// What marks a tab as not selected, by tab.
  std::vector<Ref<SceneObject>> _disabledButtons;
  Ref<SceneObject> _buttonBackDefault, _buttonBackMemory;
  bool _lockButtons = false;

  BOOST_DESCRIBE_CLASS(SwitchControllerAlliance, (), (), (),
                       (_gridAlliance, _createAlliance, _allianceInfo, _allianceMember, _allianceTournament,
                        _giftsBadge, _giftsNumber, _disabledButtons, _buttonBackDefault, _buttonBackMemory,
                        OnSearchAlliance, OnShowAlliance, OnShowMembersAlliance, OnCreateAlliance,
                        OnOpenAllianceGifts, OnShowTournamentAlliance))
};

}  // namespace KT::BuildMap::UI::Alliance::Presenters

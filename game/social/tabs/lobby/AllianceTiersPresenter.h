#pragma once

#include "engine/ui/layout/ScrollView.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::Alliance::Presenters {

/// The towers that one tier of alliances unlocks.
class AllianceDefensesListPresenter final : public BaseViewPresenter {
 public:
  void Initialize(int allianceTier);

 private:
  Ref<SceneObject> _gridCards;

  BOOST_DESCRIBE_CLASS(AllianceDefensesListPresenter, (BaseViewPresenter), (), (), (_gridCards))
};

/// The tiers that an alliance goes through, one at a time, with the towers that each unlocks.
class AllianceTiersPresenter final : public Component {
 public:
  void OnWake() override;
  void OnFrame() override;
  /// Shows the alliance's own tier, unless the player is looking at another already.
  void Init(int allianceTier);

 private:
  void ShowDefenses();
  void FillTier();
  /// The first time it jumps there, and glides afterwards.
  void RepositionDefenses(bool isFirstTime);
  void ShowIsLocked(bool isLocked);
  void OnPressNextAllianceTier() { Browse(1); }
  void OnPressPreviousAllianceTier() { Browse(-1); }
  void Browse(int direction);

  Ref<Engine::ScrollView> _tiersScroll;
  Ref<SceneObject> _tiersGrid;
  Ref<SceneObject> _previousTier, _nextTier;
  Ref<SceneObject> _tierGroup, _trainingTierGroup, _tierInfo;
  Ref<Label> _tierNumber, _tierScore, _tierUnlock;
  Ref<Sprite> _tierFlag;

  int _ourAllianceTier = 0;
  int _currentAllianceTier = 0;
  Color _labelTiersUnlockColor;
  /// Their rows get their cards one after the other, a row in each frame; the last one comes first.
  std::vector<int> _emptyTiers;

  BOOST_DESCRIBE_CLASS(AllianceTiersPresenter, (), (), (),
                       (_tiersScroll, _tiersGrid, _previousTier, _nextTier, _tierGroup, _trainingTierGroup,
                        _tierInfo, _tierNumber, _tierScore, _tierUnlock, _tierFlag, OnPressNextAllianceTier,
                        OnPressPreviousAllianceTier))
};

}  // namespace KT::BuildMap::UI::Alliance::Presenters

namespace KT {
using BuildMap::UI::Alliance::Presenters::AllianceDefensesListPresenter;
using BuildMap::UI::Alliance::Presenters::AllianceTiersPresenter;
}  // namespace KT

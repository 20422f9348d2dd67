#pragma once

#include "game/ui/bars/ProgressBar.h"

namespace KT::BuildMap::UI {

/// The health bar over a dragon or a stone. At full health it shows only the unit's level, centred; once the
/// unit is hurt, the bar with the level beside it. While the unit has armour, both look like steel and the
/// bar shows the armour.
class BattleProgressBar final : public ProgressBar {
 public:
  float GetBattleScale() const { return _battleScale; }
  int GetLevel() const { return _level; }
  void SetLevel(int level);

  /// Where the fills begin.
  void SetValues(float progress);
  // Shares from 0 to 1, shown from the next frame on.
  void SetLifeProgress(float value) { _newValue = value; }
  void SetArmorProgress(float value) { _newArmoredValue = value; }
  bool IsArmored() const { return _isArmored; }
  void SetArmor(bool active);
  /// Divides the armour bar into so many equal parts.
  void SetStacksNumber(int stacksNumber);

  void OnFrame() override;

 private:
  void UpdateBar(float value);

  Ref<SceneObject> _progressBarObj;
  Ref<SceneObject> _armorProgressBarObj;
  Ref<SceneObject> _armorStackObj;
  Ref<Label> _levelLabel;
  Ref<Label> _centeredLevelLabel;
  Ref<Label> _armorLevelLabel;
  Ref<Label> _armorCenteredLevelLabel;
  Ref<UIProgressBarValueIncreaser> _armorValueIncreaser;
  /// As wide as full armour.
  Ref<Widget> _armorBarSprite;
  float _battleScale = 0.35f;

  int _level = 1;
  bool _isArmored = false;
  float _newValue = 1;
  float _newArmoredValue = 1;
  std::optional<float> _currentValue;

  BOOST_DESCRIBE_CLASS(BattleProgressBar, (ProgressBar), (), (),
                       (_progressBarObj, _armorProgressBarObj, _armorStackObj, _levelLabel,
                        _centeredLevelLabel, _armorLevelLabel, _armorCenteredLevelLabel, _armorValueIncreaser,
                        _armorBarSprite, _battleScale))
};

}  // namespace KT::BuildMap::UI

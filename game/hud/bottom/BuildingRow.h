#pragma once

#include "game/hud/bottom/BottomPanelButtons.h"
#include "game/ui/bars/ProgressBar.h"

namespace KT::BuildMap::UI::HUD::Presenters {

/// What the bottom bar shows of a selected building: its name, a bar for what it is working on, and its
/// buttons.
class BuildingRow final : public Component {
 public:
  /// In place of the row before. A visitor gets no times.
  void Show(const ButtonDataList& buttons, SelectedBuilding building,
            std::optional<BuildingProgress> progress, bool isVisiting);
  /// The buttons sink, and are destroyed half a second later.
  void Hide();
  void UpdateProgress(std::int64_t startTS, float startProgress, std::int64_t endTS);
  /// The first that fits a tutorial's description, or null.
  SceneObject* FindButton(const Quarrow::Attributes::AttrDic* data) const;

  void OnWake() override;
  void OnFrame() override;

 private:
  Routine RaiseOneByOne();
  void FadeCaptions(float alpha);
  std::string GetProgressText(float secondsLeft) const;

  Ref<Label> _buildingDescriptionLabel;
  Ref<ProgressBar> _buildingProgressBar;
  Ref<SceneObject> _buttonContainer;
  float _buttonWidth = 120;
  float _buttonHiddenY = -200;
  float _buttonVisibleY = 0;

  /// Where the name stands while there is a bar under it.
  Vector3 _initPos;
  std::vector<Ref<BottomPanelButtonViewPresenter>> _buttons;
  SelectedBuilding _building;
  std::optional<BuildingProgress> _progress;

  BOOST_DESCRIBE_CLASS(BuildingRow, (), (), (),
                       (_buildingDescriptionLabel, _buildingProgressBar, _buttonContainer, _buttonWidth,
                        _buttonHiddenY, _buttonVisibleY))
};

}  // namespace KT::BuildMap::UI::HUD::Presenters

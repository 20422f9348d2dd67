#pragma once

#include "game/hud/bottom/ButtonData.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::HUD::Presenters {

/// A button of the selected building. It rises from below the screen, and sinks back.
class BottomPanelButtonViewPresenter : public BaseViewPresenter {
 public:
  /// Copies the template of the record's kind. Null for a kind that has none.
  static BottomPanelButtonViewPresenter* Create(std::shared_ptr<const ButtonData> data, SceneObject& parent);
  /// A free place among dragons. Whatever kind the record is of, only its callback and sound count.
  static BottomPanelButtonViewPresenter& CreateDragonEmpty(std::shared_ptr<const ButtonData> data,
                                                           SceneObject& parent);

  /// Puts it at its hidden place.
  void Place(float x, float hiddenY, float visibleY);
  bool MatchesWithData(const Quarrow::Attributes::AttrDic* data) const {
    return _data->MatchesWithData(data);
  }
  /// For a tutorial's copy of a dragon's button, whose card wakes hidden as every presenter does.
  void ShowChildCardCopy();
  void OnButtonClicked();

 protected:
  /// Shows the record.
  virtual void Fill() {}
  template <class Data>
  const Data& GetData() const {
    return dynamic_cast<const Data&>(*_data);
  }
  /// A copy of a button has none.
  bool HasData() const { return _data != nullptr; }

  float PlayShowTransition() override;
  float PlayHideTransition() override;

 private:
  static BottomPanelButtonViewPresenter& Create(const char* templateName,
                                                std::shared_ptr<const ButtonData> data, SceneObject& parent);
  float Slide(float y, float seconds, Engine::Ease ease);

  std::shared_ptr<const ButtonData> _data;
  std::string _soundName = "Bottom";
  float _visibleY = 0;
  float _hiddenY = 0;

  BOOST_DESCRIBE_CLASS(BottomPanelButtonViewPresenter, (BaseViewPresenter), (OnButtonClicked), (),
                       (_soundName))
};

}  // namespace KT::BuildMap::UI::HUD::Presenters

namespace KT {
using BuildMap::UI::HUD::Presenters::BottomPanelButtonViewPresenter;
}

#pragma once

#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::ZIZ {

/// The mentor with a few words, over the battle.
class ZIZTutorialViewPresenter final : public BaseViewPresenter {
 public:
  /// Not during a transition.
  Event<> CloseTouch;

  void SetTitle(std::string title);
  const std::string& GetText() const;
  void SetText(std::string text);
  void OnCloseTouch();

 private:
  void AwakeEngineMsg() override;
  float PlayShowTransition() override;
  float PlayHideTransition() override;

  /// Comes from the origin of its parent.
  Ref<Widget> _mentor;
  Ref<Label> _titleLabel;
  Ref<Label> _textLabel;
  Vector3 _mentorPlace;

  BOOST_DESCRIBE_CLASS(ZIZTutorialViewPresenter, (BaseViewPresenter), (OnCloseTouch), (),
                       (_mentor, _titleLabel, _textLabel))
};

/// Shows the mentor's view, which stays until its opener takes it away.
class ZIZTutorialViewController final : public Watched {
 public:
  Event<> ViewClicked;

  void InitView(std::string title) { _title = std::move(title); }
  void ShowView();
  void HideAndDestroy();
  bool IsShown() const { return GetPresenter() != nullptr; }
  ZIZTutorialViewPresenter* GetPresenter() const { return _viewPresenter.Get(); }

 private:
  std::string _title;
  Ref<ZIZTutorialViewPresenter> _viewPresenter;
};

}  // namespace KT::BuildMap::UI::ZIZ

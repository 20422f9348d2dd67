#pragma once

#include "engine/ui/widgets/Picture.h"
#include "game/ui/popups/PopupViewPresenter.h"

namespace KT::Common::UI::Popups::Presenters {

/// Pages through pictures with a caption each, round and round: "Common/Popups/PopupInfoView". It needs no
/// controller, and destroys itself when it is closed.
class PopupInfoViewPresenter final : public PopupViewPresenter {
 public:
  struct Hint {
    std::string CaptionKey;
    std::string Thumbnail;
  };

  using PopupViewPresenter::Show;
  /// With at least one hint.
  void Show(const std::string& titleKey, std::vector<Hint> info, Callback<void()> endAnimationCallback = {});
  void OnLeftButtonTouched() { ShowHint(_currentHint + _hints.size() - 1); }
  void OnRightButtonTouched() { ShowHint(_currentHint + 1); }

 private:
  void AwakeEngineMsg() override;
  void OnViewWillHide() override;
  void ShowHint(std::size_t index);
  void Close();

  Ref<Picture> _hintTex;
  Ref<Label> _hintLbl;
  Ref<Label> _paginationLbl;
  std::vector<Hint> _hints;
  std::size_t _currentHint = 0;

  BOOST_DESCRIBE_CLASS(PopupInfoViewPresenter, (PopupViewPresenter),
                       (OnLeftButtonTouched, OnRightButtonTouched), (), (_hintTex, _hintLbl, _paginationLbl))
};

}  // namespace KT::Common::UI::Popups::Presenters

#pragma once

#include "game/ui/buttons/ButtonViewPresenter.h"
#include "game/ui/popups/PopupViewPresenter.h"

namespace KT::Common::UI::Popups::Presenters {

/// What the rate popups have in common: their buttons come with them.
class RatePopupViewPresenter : public PopupViewPresenter {
 public:
  void Show(Callback<void()> endAnimationCallback = {}) override;

 protected:
  /// The event is one of this view.
  void Connect(ButtonViewPresenter& button, const Event<>& event);

  BOOST_DESCRIBE_CLASS(RatePopupViewPresenter, (PopupViewPresenter), (), (), ())
};

/// Rate the game, tell support what is wrong with it, or neither.
class PopupRateViewQueryPresenter : public RatePopupViewPresenter {
 public:
  Event<> RateButtonClicked;
  Event<> CustomButtonClicked;
  Event<> CloseButtonClicked;

  /// Once for each view. Without support there is no button for it.
  void SetEventsButtons(bool hasSupport);

 private:
  Ref<ButtonViewPresenter> _rateButtonOn;
  Ref<ButtonViewPresenter> _supportButtonOn;
  Ref<ButtonViewPresenter> _closeButton;

  BOOST_DESCRIBE_CLASS(PopupRateViewQueryPresenter, (RatePopupViewPresenter), (), (),
                       (_rateButtonOn, _supportButtonOn, _closeButton))
};

/// The same buttons for the question whether the game may send notifications. No template uses it.
class PopupActivePushNotificationsViewPresenter final : public PopupRateViewQueryPresenter {
 public:
  void SetTexts(std::string title, std::string description);

 private:
  Ref<Label> _title;
  Ref<Label> _description;

  BOOST_DESCRIBE_CLASS(PopupActivePushNotificationsViewPresenter, (PopupRateViewQueryPresenter), (), (),
                       (_title, _description))
};

/// Rate the game.
class PopupRateViewRatePresenter final : public RatePopupViewPresenter {
 public:
  Event<> RateUsButtonClicked;
  void SetEventsButtons() { Connect(*_rateUsButtonOn, RateUsButtonClicked); }

 private:
  Ref<ButtonViewPresenter> _rateUsButtonOn;

  BOOST_DESCRIBE_CLASS(PopupRateViewRatePresenter, (RatePopupViewPresenter), (), (), (_rateUsButtonOn))
};

/// Talk to support.
class PopupRateViewContactPresenter final : public RatePopupViewPresenter {
 public:
  Event<> ContactButtonClicked;
  void SetEventsButtons() { Connect(*_contactButtonOn, ContactButtonClicked); }

 private:
  Ref<ButtonViewPresenter> _contactButtonOn;

  BOOST_DESCRIBE_CLASS(PopupRateViewContactPresenter, (RatePopupViewPresenter), (), (), (_contactButtonOn))
};

}  // namespace KT::Common::UI::Popups::Presenters

namespace KT {
using Common::UI::Popups::Presenters::PopupActivePushNotificationsViewPresenter;
using Common::UI::Popups::Presenters::PopupRateViewContactPresenter;
using Common::UI::Popups::Presenters::PopupRateViewQueryPresenter;
using Common::UI::Popups::Presenters::PopupRateViewRatePresenter;
}  // namespace KT

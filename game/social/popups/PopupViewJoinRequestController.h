#pragma once

#include "engine/ui/controls/TextInput.h"
#include "game/social/Forward.h"
#include "game/social/popups/AlliancePopupController.h"

namespace KT::Common::UI::Popups::Presenters {

class PopupViewJoinRequestPresenter final : public PopupViewPresenter {
 public:
  Event<> EventSendButton;

  /// What the player has written, or else the words that stand there.
  std::string GetInputMessageText() const;

 private:
  void OnSendButton() { EventSendButton(); }

  Ref<Engine::TextInput> _inputMessage;

  BOOST_DESCRIBE_CLASS(PopupViewJoinRequestPresenter, (PopupViewPresenter), (), (),
                       (_inputMessage, OnSendButton))
};

}  // namespace KT::Common::UI::Popups::Presenters

namespace KT::Common::UI::Popups::Controllers {

/// Asks an alliance that chooses its members to take the player, with a few words to those who decide.
class PopupViewJoinRequestController final : public AlliancePopupController {
 public:
  /// The callback hears that the request was sent.
  PopupViewJoinRequestController(Callback<void()> callbackSendRequest, AlliancePtr alliance);

 private:
  void InitViewData() override;
  bool HasSentRequestPreviosly() const;
  void OnSendButtonPressed();

  Callback<void()> _callbackSendRequest;
  AlliancePtr _allianceData;
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupViewJoinRequestController;
}

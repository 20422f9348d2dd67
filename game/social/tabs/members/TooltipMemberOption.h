#pragma once

#include "engine/ui/text/Label.h"
#include "framework/core/Error.h"
#include "game/utils/EngineNames.h"

namespace KT::BuildMap::UI::Alliance::Presenters {

/// What a member's tooltip can offer.
enum class TooltipButtonMemberType : int { PROFILE, PROMOTE, DEMOTE, KICK, INVITE };

class TooltipMemberAllianceOptionBase;

/// A button of the tooltip. What it does is another component, which `Init` adds.
class TooltipMemberOptionPresenter final : public Component {
 public:
  /// Whom the option is about. `Rank` is the one that it gives, if any.
  struct Subject {
    std::string UserId;
    std::string Name;
    std::string AllianceId;
    int Rank = 0;
  };

  void Init(TooltipButtonMemberType type, Subject subject, Callback<void()> closeTooltip);
  /// Announces that it is done, and closes the tooltip.
  void ActionsAfterPressButton();
  /// At once.
  void Close();
  /// Shows that an answer is on its way. False if it has been for some time.
  bool StartWaiting();
  void StopWaiting();
  /// The further taps of an impatient finger end in the menu, however many they are, and not in the row below
  /// it: that would open its own menu below the finger.
  static Routine AwaitRest();
  const Subject& GetSubject() const { return _subject; }

 private:
  void OnPressButton();
  Routine CloseSoon();

  Ref<Label> _nameButton;
  /// The one that it gives. Only some have it.
  OptionalRef<Label> _rank;
  Ref<SceneObject> _spinner;
  Subject _subject;
  Ref<TooltipMemberAllianceOptionBase> _tooltipMemberAllianceOptionBase;
  Callback<void()> _callbackPressButton;
  bool _isDone = false;

  BOOST_DESCRIBE_CLASS(TooltipMemberOptionPresenter, (), (), (),
                       (_nameButton, _rank, _spinner, OnPressButton))
};

}  // namespace KT::BuildMap::UI::Alliance::Presenters

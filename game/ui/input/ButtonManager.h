#pragma once

#include "framework/core/scheduling/IUpdateScheduler.h"
#include "game/events/ScreenEvents.h"
#include "game/services/Forward.h"
#include "game/utils/EngineNames.h"

namespace KT::BuildMap::UI::QuestionDialog::Controllers {
class QuestionDialogViewController;
}

namespace KT::Common::Services {

/// The back key, while the home map or a replay is up. Each open screen has put its action on a stack, with
/// `OpenScreenEvent`; where none applies, the key asks whether to close the game.
class ButtonManager final : public Quarrow::Utils::IUpdateable, public Watched {
 public:
  ButtonManager(Quarrow::ScriptEvents::EventDispatcher& eventDispatcher,
                Quarrow::Utils::IUpdateScheduler& updateRunner)
      : _eventDispatcher(eventDispatcher), _updateRunner(updateRunner) {}

  void Init();
  void Destroy();

  bool IsBackButtonLocked() const { return _isBackButtonLocked; }
  /// The latest of this screen, wherever it is on the stack.
  void RemoveCallback(const void* screen);
  void CleanBackButtonStack() { _openScreens.clear(); }

  /// What a press of the key does. The action stays on the stack: its screen takes it off as it closes.
  void ExecuteCallback();
  /// While it says so, the key closes no screen, as during the main tutorial.
  Callback<bool()> IsAllianceTutorialRunning;

  void Update() override;

 private:
  void ToggleCloseAppQuestion();
  void OnCloseApp();
  void HidePopupQuestion();

  Quarrow::ScriptEvents::EventDispatcher& _eventDispatcher;
  Quarrow::Utils::IUpdateScheduler& _updateRunner;
  /// Guards the listeners, from `Init` to `Destroy`.
  std::unique_ptr<Watched> _listening;
  bool _isBackButtonLocked = false;
  std::vector<Events::OpenScreenEvent> _openScreens;
  Ref<BuildMap::UI::QuestionDialog::Controllers::QuestionDialogViewController> _question;
};

}  // namespace KT::Common::Services

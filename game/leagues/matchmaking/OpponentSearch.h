#pragma once

#include "game/utils/EngineNames.h"

namespace KT::BuildMap::UI::Leagues {

class SearchOpponentViewController;

/// The way from the battle button to the arena: the search for another player behind its own view, the
/// computer in their place where the matchmaker says so, and the question whether to try again. The training
/// camp's opponent is awaited behind the same view.
class OpponentSearch final : public Watched {
 public:
  /// The search, or a battle of the training or its camp, takes the place of the screen that started it.
  Event<> Leaving;
  /// The search has ended without a battle.
  Event<> Returning;

  /// Whether the matchmaker can be reached.
  static bool IsConnected();
  static void NotifyNotConnected();

  /// During the training the next of its battles starts at once.
  void Start();
  void StartTrainingCamp();

 private:
  void ShowView();
  void OnEstimate(int seconds);
  void OnMatchFound();
  void OnTimeout(bool isAI);
  void OnStopped(bool successful);
  void OnCancelClicked();
  void TryAgain();
  void GiveUp();

  std::shared_ptr<SearchOpponentViewController> _view;
  /// Guards the wait for the computer's deck, while there is one.
  std::unique_ptr<Watched> _computer;
  bool _isCanceling = false;
  bool _hasEstimate = false;
};

}  // namespace KT::BuildMap::UI::Leagues

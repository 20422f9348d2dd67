#pragma once

#include "engine/core/Event.h"

namespace Quarrow::Rating {

enum class RateRequestResult : int { Decline = 0, Accept = 1, Delay = 2 };
using GetUserLevelDelegate = Engine::Callback<int()>;

/// Decides when the player is asked to rate the app.
class IAppRater {
 public:
  virtual ~IAppRater() = default;

  /// Asks now, whatever the rules say.
  virtual void ShowRateView() = 0;
  // These count, and then ask if they may and the rules allow it.
  virtual void IncrementUsesCounts(bool canPromptForRating) = 0;
  virtual void IncrementEventCounts(bool canPromptForRating) = 0;
  virtual void ResetStatistics() = 0;
  /// Takes the player's answer.
  virtual void OnRequestResult(RateRequestResult result) = 0;

  /// Without it the player's level doesn't count.
  GetUserLevelDelegate GetUserLevel;
  /// After every answer.
  Engine::Event<> OnRequestResultAction;
};

/// Draws the question, and gives the answer to its rater.
class IAppRaterGUI {
 public:
  virtual ~IAppRaterGUI() = default;
  /// Whether it was shown.
  virtual bool Show(bool showLaterButton) = 0;
  virtual void SetAppRater(IAppRater* appRater) = 0;
};

}  // namespace Quarrow::Rating

#pragma once

#include "engine/scene/SceneObject.h"
#include "game/battle/ai/LaneThreats.h"
#include "game/utils/EngineNames.h"

namespace Game::ZIZ::AI {

class DebugLanesThreadScore;

/// Shows a developer what the computer thinks of each lane.
class DebugLanesThreadController final : public Engine::Component {
 public:
  /// Puts one over the battle; null where there is no interface.
  static DebugLanesThreadController* Create();

  void InitThreadLanes(int numLanes);
  /// The lane counts from 0; one without a row is ignored.
  void SetFeedbackInLane(int numLane, float percentage, LaneBetterFeedback betterFeedback,
                         LaneFeedback feedback);

 private:
  std::vector<Engine::Ref<DebugLanesThreadScore>> _lanesThreadScore;

  BOOST_DESCRIBE_CLASS(DebugLanesThreadController, (), (), (), (_lanesThreadScore))
};

/// One lane's row.
class DebugLanesThreadScore final : public Engine::Component {
 public:
  void Show(const std::string& feedbackText, std::string_view betterFeedbackText, LaneFeedback feedback);

 private:
  Engine::Ref<Engine::Label> _labelFeedback;
  Engine::Ref<Engine::Label> _labelBetterFeedback;
  Engine::Ref<Engine::SceneObject> _okSprite;
  Engine::Ref<Engine::SceneObject> _koSprite;
  Engine::Ref<Engine::SceneObject> _neutralSprite;

  BOOST_DESCRIBE_CLASS(DebugLanesThreadScore, (), (), (),
                       (_labelFeedback, _labelBetterFeedback, _okSprite, _koSprite, _neutralSprite))
};

}  // namespace Game::ZIZ::AI

#include "game/battle/ai/DebugLanesThreadController.h"

#include "engine/core/Enums.h"
#include "engine/ui/text/Label.h"
#include "framework/core/text/Format.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/root/GUIController.h"

namespace Game::ZIZ::AI {
namespace {

using Quarrow::Utils::Format;

ENGINE_REGISTER([] {
  Engine::Register<DebugLanesThreadController>("Game.ZIZ.AI.DebugLanesThreadController");
  Engine::Register<DebugLanesThreadScore>("Game.ZIZ.AI.DebugLanesThreadScore");
});

}  // namespace

DebugLanesThreadController* DebugLanesThreadController::Create() {
  const Engine::SceneObject* panel = KT::ServiceLocator::GetGUIController()->CreateNewPanel(
      "ZIZ/DebugLanesThread", KT::GUIController::RETAINED_PARENT::NONE);
  return panel ? panel->Get<DebugLanesThreadController>() : nullptr;
}

void DebugLanesThreadController::InitThreadLanes(int numLanes) {
  if (numLanes < 1) return;
  int number = 0;
  for (const auto& row : _lanesThreadScore) {
    row->GetObject()->SetIsActive(++number <= numLanes);
    row->Show(Format("Lane {0}: ", number), {}, LaneFeedback::Neutral);
  }
}

void DebugLanesThreadController::SetFeedbackInLane(int numLane, float percentage,
                                                   LaneBetterFeedback betterFeedback, LaneFeedback feedback) {
  if (numLane < 0 || numLane >= std::ssize(_lanesThreadScore)) return;
  Engine::At(_lanesThreadScore, numLane)
      ->Show(Format("Lane {0}: {1}", numLane + 1, percentage), Engine::GetEnumName(betterFeedback), feedback);
}

void DebugLanesThreadScore::Show(const std::string& feedbackText, std::string_view betterFeedbackText,
                                 LaneFeedback feedback) {
  _labelFeedback->SetText(feedbackText);
  _labelBetterFeedback->SetText(std::string(betterFeedbackText));
  _okSprite->SetIsActive(feedback == LaneFeedback::Winning);
  _koSprite->SetIsActive(feedback == LaneFeedback::Losing);
  _neutralSprite->SetIsActive(feedback == LaneFeedback::Neutral);
}

}  // namespace Game::ZIZ::AI

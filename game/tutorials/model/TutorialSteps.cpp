/*
 * Creates the steps of a tutorial by type, copies them and gives out their texts and analytics
 * names. A copy starts as a member-wise one of the concrete kind, then Detach separates its data
 * and conditions, and the text step finally drops what was forced on the original.
 */
#include "game/tutorials/model/TutorialSteps.h"

#include <boost/describe/enum_to_string.hpp>

#include "framework/attributes/AttrDic.h"
#include "game/utils/texts/Localize.h"

namespace KT::Model::Game::Tutorials {

std::shared_ptr<TutorialStep> TutorialStep::CreateTutorialStepByType(TutorialStepType type) {
  // clang-format off
  switch (type) {
    case TutorialStepType::ShowText: return std::make_shared<TutorialStepShowText>();
    case TutorialStepType::SelectBuilding: return std::make_shared<TutorialStepSelectBuilding>();
    case TutorialStepType::UIArrow: return std::make_shared<TutorialStepUIArrow>();
    case TutorialStepType::CameraTransition: return std::make_shared<TutorialStepCameraTransition>();
    case TutorialStepType::RaiseEvent: return std::make_shared<TutorialStepRaiseEvent>();
    case TutorialStepType::QuestElementArrow: return std::make_shared<TutorialStepQuestElementArrow>();
    case TutorialStepType::Wait: return std::make_shared<TutorialStepWait>();
    case TutorialStepType::WaitWithBlock: return std::make_shared<TutorialStepWaitWithBlock>();
  }
  // clang-format on
  return nullptr;
}

std::string TutorialStep::GetAnalyticsType() const {
  // The name comes from the BOOST_DESCRIBE_ENUM list, so a type that isn't entered there yields an
  // empty string.
  return CompleteConditions.empty() ? boost::describe::enum_to_string(Type, "")
                                    : CompleteConditions.front()->EventName;
}

void TutorialStep::Detach() {
  if (Data) Data = Data->Clone();
  for (auto& condition : CompleteConditions) condition = condition->Clone();
  CanBeRepeated = false;
}

std::shared_ptr<TutorialStep> TutorialStepShowText::Clone() const {
  // The qualified call bypasses virtual dispatch; a plain Clone() would call this method again
  // without end. The base makes a TutorialStepShowText, which is why the static cast holds.
  const auto clone = std::static_pointer_cast<TutorialStepShowText>(TutorialStepOf::Clone());
  clone->ForcedWidthLabel = 0;
  clone->ForcedText.reset();
  clone->Keep = false;
  return clone;
}

std::string TutorialStepShowText::GetTitle() const {
  return TitleKey.empty() ? std::string() : LocalizeOr(TitleKey, "");
}

std::string TutorialStepShowText::GetText() const {
  // The optional is tested, not its content, so a forced empty string still replaces the key's
  // text.
  return ForcedText ? *ForcedText : LocalizeOr(TextKey, "");
}

}  // namespace KT::Model::Game::Tutorials

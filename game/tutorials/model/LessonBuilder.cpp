#include "game/tutorials/model/LessonBuilder.h"

#include "framework/attributes/MakeDic.h"
#include "game/tutorials/model/StartConditions.h"
#include "game/tutorials/model/TutorialObjectives.h"

namespace KT::Model::Game::Tutorials {

using Quarrow::Attributes::MakeDic;

LessonBuilder::LessonBuilder(int id) {
  _tutorial->Id = id;
  _tutorial->StartCondition = std::make_shared<AlwaysTutorialStartCondition>();
  _tutorial->TutorialObjective = std::make_shared<DoOnceTutorialObjective>();
  _tutorial->TutorialObjective->Id = id;
}

template <class Step>
Step& LessonBuilder::Add(std::string id, std::string until, Data data) {
  const auto step = std::make_shared<Step>();
  step->Id = std::move(id);
  if (!until.empty()) step->CompleteConditions = {Make<EventCondition>(std::move(until), std::move(data))};
  _tutorial->TutorialObjective->Steps.push_back(step);
  return *step;
}

TutorialStepShowText& LessonBuilder::Text(std::string id, std::string key) {
  return Text(std::move(id), std::move(key), Look());
}

TutorialStepShowText& LessonBuilder::Text(std::string id, std::string key, const Look& look) {
  auto& step = Add<TutorialStepShowText>(std::move(id));
  step.TextKey = std::move(key);
  step.TutorialViewOffsetX = look.OffsetX;
  step.ForcedWidthLabel = look.Width;
  step.IsCharacterInTheLeftSide = look.IsLeft;
  step.IsBackgroundVisible = look.Dims;
  step.Keep = look.Keep;
  return step;
}

TutorialStepUIArrow& LessonBuilder::Arrow(std::string id, UIElementType target, float rotation,
                                          Vector2 offset, std::string until) {
  auto& step = Add<TutorialStepUIArrow>(std::move(id), std::move(until));
  step.UIElementType = target;
  step.Rotation = rotation;
  step.ArrowOffset = offset;
  return step;
}

void LessonBuilder::Wait(std::string id, std::string until, Data data) {
  Add<TutorialStepWait>(std::move(id), std::move(until), std::move(data));
}

void LessonBuilder::Block(std::string id, std::string until, Data data) {
  Add<TutorialStepWaitWithBlock>(std::move(id), std::move(until), std::move(data));
}

TutorialStepRaiseEvent& LessonBuilder::Raise(std::string event, Data data) {
  auto& step = Add<TutorialStepRaiseEvent>({});
  step.EventName = std::move(event);
  step.Data = data ? std::move(data) : MakeDic();
  return step;
}

void LessonBuilder::Visit(std::string id, int buildingId) {
  auto& flight = Add<TutorialStepCameraTransition>({});
  flight.BuildingId = buildingId;
  flight.CameraZoom = Tutorial::kZoom2;
  flight.Blocking = true;

  auto& selection = Add<TutorialStepSelectBuilding>(std::move(id), "BuildingSelectedGameEvent");
  selection.BuildingId = buildingId;
  // Just over a habitat, of which the close-up shows little more.
  selection.Offset = {0, 1.5f, 0};
}

TutorialStepRaiseEvent& LessonBuilder::Complete() {
  return Raise("CompleteTutorialActionEvent", MakeDic({{"TutorialId", _tutorial->Id}}));
}

}  // namespace KT::Model::Game::Tutorials

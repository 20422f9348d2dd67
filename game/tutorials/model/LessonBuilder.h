#pragma once

#include "game/tutorials/model/Tutorial.h"
#include "game/tutorials/model/TutorialSteps.h"

namespace KT::Model::Game::Tutorials {

/// Writes down a tutorial that may always start and runs once, a step to a line. Each step's first argument
/// is its id for analytics.
class LessonBuilder {
 public:
  using Data = std::shared_ptr<AttrDic>;

  /// Where the mentor stands, and how her text looks.
  struct Look {
    float OffsetX = 0;
    int Width = 0;
    bool IsLeft = true;
    bool Dims = true;
    bool Keep = false;
  };

  explicit LessonBuilder(int id);

  TutorialStepShowText& Text(std::string id, std::string key);
  TutorialStepShowText& Text(std::string id, std::string key, const Look& look);
  TutorialStepUIArrow& Arrow(std::string id, UIElementType target, float rotation, Vector2 offset,
                             std::string until);
  void Wait(std::string id, std::string until, Data data = nullptr);
  void Block(std::string id, std::string until, Data data = nullptr);
  TutorialStepRaiseEvent& Raise(std::string event, Data data = nullptr);
  /// Flies to the building, and has the player select it.
  void Visit(std::string id, int buildingId);
  /// From here on the lesson counts as done, and the player is saved; later steps still run.
  TutorialStepRaiseEvent& Complete();

  std::shared_ptr<Tutorial> Build() const { return _tutorial; }

 private:
  template <class Step>
  Step& Add(std::string id, std::string until = {}, Data data = nullptr);

  std::shared_ptr<Tutorial> _tutorial = Make<Tutorial>();
};

}  // namespace KT::Model::Game::Tutorials

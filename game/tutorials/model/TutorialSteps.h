#pragma once

#include "game/tutorials/model/EventCondition.h"
#include "game/ui/views/UIElementType.h"

namespace KT::Model::Game::Tutorials {

// clang-format off
enum class TutorialStepType : int {
  ShowText, SelectBuilding, UIArrow, CameraTransition, RaiseEvent, QuestElementArrow, Wait, WaitWithBlock
};
BOOST_DESCRIBE_ENUM(TutorialStepType,
  ShowText, SelectBuilding, UIArrow, CameraTransition, RaiseEvent, QuestElementArrow, Wait, WaitWithBlock)
// clang-format on

/// One thing that a tutorial shows, does or waits for. It is only data: a step controller carries it out.
struct TutorialStep {
  virtual ~TutorialStep() = default;
  /// Null for a value that names no kind.
  static std::shared_ptr<TutorialStep> CreateTutorialStepByType(TutorialStepType type);

  /// With data and conditions of its own. A clone can't be repeated.
  virtual std::shared_ptr<TutorialStep> Clone() const = 0;
  /// The first event that it waits for, or else the name of its type.
  std::string GetAnalyticsType() const;

  /// For analytics and the configurator. It may be empty, and needn't be unique.
  std::string Id;
  TutorialStepType Type = TutorialStepType::ShowText;
  /// Any one of them completes the step.
  EventConditions CompleteConditions;
  /// It is passed over as soon as it is available.
  bool AutoCompleteOnAvailable = false;
  /// While it is unavailable it is passed over, provided that it is optional or completed.
  bool CanBeSkipped = false;
  bool IsOptional = false;
  /// May be null.
  std::shared_ptr<AttrDic> Data;
  bool ShowArrow = true;
  bool CanBeRepeated = false;

 protected:
  /// Ends a copy's sharing with its original.
  void Detach();
};

template <class Kind, TutorialStepType kType>
struct TutorialStepOf : TutorialStep {
  TutorialStepOf() { Type = kType; }

  std::shared_ptr<TutorialStep> Clone() const override {
    auto clone = std::make_shared<Kind>(static_cast<const Kind&>(*this));
    clone->Detach();
    return clone;
  }
};

struct TutorialStepShowText final : TutorialStepOf<TutorialStepShowText, TutorialStepType::ShowText> {
  /// The forced width, the forced text and `Keep` stay behind.
  std::shared_ptr<TutorialStep> Clone() const override;
  std::string GetTitle() const;
  std::string GetText() const;

  std::string IconTexturePath;
  bool IsCharacterInTheLeftSide = false;
  float TutorialViewOffsetX = 0;
  /// 0 leaves the width as it is.
  int ForcedWidthLabel = 0;
  std::string TitleKey;
  /// Shown as it stands, in place of the key's text.
  std::optional<std::string> ForcedText;
  std::string TextKey;
  bool IsBackgroundVisible = false;
  /// The text stays on the screen while the following steps run.
  bool Keep = false;
};

struct TutorialStepSelectBuilding final
    : TutorialStepOf<TutorialStepSelectBuilding, TutorialStepType::SelectBuilding> {
  std::string BuildingName;
  int BuildingId = 0;
  int Level = 0;
  Vector3 Offset;
  float Rotation = 0;
};

struct TutorialStepUIArrow final : TutorialStepOf<TutorialStepUIArrow, TutorialStepType::UIArrow> {
  KT::UIElementType UIElementType = KT::UIElementType::Manual;
  Vector2 ArrowOffset;
  bool IsStablePositionNeeded = false;
  /// Degrees; at 0 the arrow points down.
  float Rotation = 0;
  /// Whatever surrounds the element grows dark.
  bool Dims = true;
};

struct TutorialStepCameraTransition final
    : TutorialStepOf<TutorialStepCameraTransition, TutorialStepType::CameraTransition> {
  float CameraZoom = 0;
  int BuildingId = 0;
  std::string BuildingName;
  /// The step lasts until the camera has arrived.
  bool Blocking = false;
  bool IsFollowCamera = false;
  Vector3 Offset;
};

struct TutorialStepRaiseEvent final : TutorialStepOf<TutorialStepRaiseEvent, TutorialStepType::RaiseEvent> {
  std::string EventName;
};

struct TutorialStepQuestElementArrow final
    : TutorialStepOf<TutorialStepQuestElementArrow, TutorialStepType::QuestElementArrow> {
  /// The name or path of a scene object.
  std::string ElementName;
  Vector3 Offset;
};

struct TutorialStepWait final : TutorialStepOf<TutorialStepWait, TutorialStepType::Wait> {};

/// Meanwhile no button can be pressed.
struct TutorialStepWaitWithBlock final
    : TutorialStepOf<TutorialStepWaitWithBlock, TutorialStepType::WaitWithBlock> {};

}  // namespace KT::Model::Game::Tutorials

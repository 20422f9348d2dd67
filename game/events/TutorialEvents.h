#pragma once

#include <memory>

#include "game/events/GameEvent.h"

namespace KT::Model::Game::Dragons {
struct DragonModel;
}

namespace KT::Common::Events {

struct MainTutorialFinishedEvent : GameEvent {};
struct StartNameTutorialEvent : GameEvent {};

/// A step of a tutorial was completed.
struct StepCompletedEvent : GameEvent {
  std::string Step;
  std::string Type;
  bool Autocompleted = false;
  std::string TutorialAnalyticsId;
  std::string TutorialOrder;
};

/// Something that a tutorial makes the game do.
struct ActionEvent : GameEvent {
  /// The data of the tutorial's step.
  std::shared_ptr<AttrDic> ActionData;
};
struct UnselectBuildingActionEvent : ActionEvent {};
struct SelectBuildingActionEvent : ActionEvent {};
struct ScrollToShopItemActionEvent : ActionEvent {};
struct ShowCollectBubbleActionEvent : ActionEvent {};
struct CloseFeedViewActionEvent : ActionEvent {};
struct CloseHatchViewActionEvent : ActionEvent {};
struct ShopHiddenActionEvent : ActionEvent {};
struct ScrollToVuzazozuzarElementActionEvent : ActionEvent {};
struct CompleteTutorialActionEvent : ActionEvent {};
struct OpenDragonInVuzazozuzarEvent : ActionEvent {
  const Model::Game::Dragons::DragonModel* dragonToShow = nullptr;
};

}  // namespace KT::Common::Events

#pragma once

#include <memory>

#include "engine/core/math/Vector.h"
#include "game/events/GameEvent.h"

namespace KT::Model::User::Buildings {
class BuildingInstance;
}
namespace KT::Model::User::Dragons {
class DragonInstance;
}

/// The home map with its buildings, and the dragons that live there.
namespace KT::Common::Events {

struct MapStartPreloadAssetsEvent : GameEvent {};
struct MapLoadedEvent : GameEvent {};
struct ExitFeedScreenEvent : GameEvent {};
struct ExitFeedEvent : GameEvent {};
struct CloseFeedViewEvent : GameEvent {};
struct LevelUPAnimationEnded : GameEvent {};
struct LevelUPEnded : GameEvent {};
struct UpdrageTownhallTutorialFinishedEvent : GameEvent {};

// Tutorials can't wait for these two: they aren't game events.
struct BuyTapOnTileMapEvent : Quarrow::ScriptEvents::EventObject {};
struct IdleExtraFeedEvent : Quarrow::ScriptEvents::EventObject {};

/// Lets the map take touches or not. Raise one of the two instances.
struct ChangeBuildmapInputStateEvent : GameEvent {
  static const ChangeBuildmapInputStateEvent DisableBuildmapInput;
  static const ChangeBuildmapInputStateEvent EnableBuildmapInput;

  explicit ChangeBuildmapInputStateEvent(bool shouldIgnoreInput = false)
      : ShouldIgnoreInput(shouldIgnoreInput) {}
  bool ShouldIgnoreInput;
};
struct MapZoomStateEvent : GameEvent {
  bool Enter = false;
};

struct BuildingSelectedGameEvent : GameEvent {
  std::string BuildingName;
  bool selected = false;
};
struct BuildingTouchedGameEvent : GameEvent {
  std::string BuildingName;
};
struct BuildingUpgradeEvent : GameEvent {
  bool MatchesWithData(const AttrDic* data) const override {
    return IsMatching(data, "BuildingId", BuildingId);
  }
  int BuildingId = 0;
  std::string BuildingName;
  std::string BuildingType;
  int BuildingLevel = 0;
};
struct UpgradeStartedEvent : GameEvent {
  int BuildingInstanceId = 0;
  int BuildingModelId = 0;
  std::string BuildingName;
  int BuildingLevel = 0;
  std::string Origin;
};
struct BuyBuildingEvent : GameEvent {
  int BuildingId = 0;
  int BuildingUId = 0;
  std::string BuildingName;
  std::string BuildingType;
  std::string Origin;
};
struct BuildingWorkUpdateEvent : GameEvent {
  bool Start = false;
};
struct BuildingRemovedEvent : GameEvent {
  explicit BuildingRemovedEvent(int buildingModelId = 0) : BuildingModelId(buildingModelId) {}
  int BuildingModelId;
};
struct RemoveBuildingStartedEvent : BuildingRemovedEvent {
  using BuildingRemovedEvent::BuildingRemovedEvent;
};
struct UpgradeButtonClickedEvent : GameEvent {
  bool MatchesWithData(const AttrDic* data) const override {
    return IsMatching(data, "BuildingName", BuildingName);
  }
  std::string BuildingName;
};
struct OpenUpgradePopupEvent : GameEvent {
  bool MatchesWithData(const AttrDic* data) const override {
    return IsMatching(data, "BuildingName", BuildingName);
  }
  std::string BuildingName;
};

struct CollectEvent : GameEvent {
  explicit CollectEvent(std::shared_ptr<Model::User::Buildings::BuildingInstance> buildingInstance = nullptr,
                        int amount = 0)
      : Amount(amount), BuildingInstanceRef(std::move(buildingInstance)) {}
  int Amount;
  std::shared_ptr<Model::User::Buildings::BuildingInstance> BuildingInstanceRef;
  Engine::Vector3 ScreenPosition;
};
struct CollectGoldEvent : GameEvent {
  int Amount = 0;
};
struct CollectGemsEvent : GameEvent {
  int Amount = 0;
};

struct DragonRenamedEvent : GameEvent {
  explicit DragonRenamedEvent(std::string newName = {}, std::string oldName = {})
      : OldName(std::move(oldName)), NewName(std::move(newName)) {}
  std::string OldName;
  std::string NewName;
};
struct EggToHabitat : GameEvent {
  std::shared_ptr<Model::User::Dragons::DragonInstance> DragonInstance;
  int BuildingInstanceId = 0;
};
struct OpenHatchPopupEvent : GameEvent {
  bool MatchesWithData(const AttrDic* data) const override {
    return IsMatching(data, "DragonType", DragonType) && IsMatching(data, "IsOwnedDragon", IsOwnedDragon);
  }
  std::string DragonType;
  bool IsOwnedDragon = false;
};
struct NewDragonAnimationFinishedEvent : GameEvent {
  std::shared_ptr<Model::User::Dragons::DragonInstance> Dragon;
  std::string ObtainType;
  std::string Subtype;
  bool Free = false;
};
struct OpenFeedScreenEvent : GameEvent {
  bool MatchesWithData(const AttrDic* data) const override {
    return IsMatching(data, "DragonInstanceId", DragonInstanceId);
  }
  int DragonInstanceId = 0;
};

}  // namespace KT::Common::Events

namespace KT::BuildMap::States {
struct IntroAnimationStartEvent : KT::Common::Events::GameEvent {};
}  // namespace KT::BuildMap::States

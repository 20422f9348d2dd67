#pragma once

#include <memory>

#include "engine/core/Callback.h"
#include "engine/core/Ref.h"
#include "game/events/GameEvent.h"

namespace Engine {
class SceneObject;
}
namespace KT::BuildMap::UI {
namespace DragonCard::Presenters {
class UnitCardViewPresenter;
}
namespace Vuzazozuzar::Controllers {
class UnitCardData;
enum class DeckSlotType : int;
enum class TypeCard : int;
}  // namespace Vuzazozuzar::Controllers
}  // namespace KT::BuildMap::UI

/// The collection of cards, the deck, and the Vuzazozuzar, where all dragons can be looked up.
namespace KT::Common::Events {

struct CardDiscoveredEvent : GameEvent {};
struct OnCardDisoveredShown : GameEvent {};
struct DiscoverUnitAnimationFinishEvent : GameEvent {};
struct ShowNextCard : GameEvent {};
struct DeckCardSelectedEvent : GameEvent {};
struct DeckSlotSelectedEvent : GameEvent {};
struct DeckTapDragon : GameEvent {};
struct DeckTapTowerDefense : GameEvent {};
struct DeckTapUse : GameEvent {};
struct DeckWaitAnimation : GameEvent {};
struct RefreshDragonCardEvent : GameEvent {};
struct OpenVuzazozuzarEvent : GameEvent {};
struct CloseVuzazozuzarDragonViewEvent : GameEvent {};
struct StableVuzazozuzarViewEvent : GameEvent {};
struct GoToVuzazozuzarDragonButtonClickedEvent : GameEvent {};
struct ReloadVuzazozuzar : GameEvent {};
struct FinishAnimationVuzazozuzar : GameEvent {};

using CardView = Engine::Ref<BuildMap::UI::DragonCard::Presenters::UnitCardViewPresenter>;
struct CardDragStart : GameEvent {
  CardView UnitCardViewPresenter;
  bool UseClone = false;
};
struct CardDragOverContainer : GameEvent {
  Engine::Ref<Engine::SceneObject> Container;
};
struct CardDragEnd : GameEvent {
  Engine::Ref<Engine::SceneObject> Container;
};
struct CardSelected : GameEvent {
  int Index = 0;
  BuildMap::UI::Vuzazozuzar::Controllers::TypeCard TypeCard{};
  BuildMap::UI::Vuzazozuzar::Controllers::DeckSlotType DeckSlotType{};
  CardView UnitCardViewPresenter;
};
struct CardInfoTouch : GameEvent {
  std::shared_ptr<BuildMap::UI::Vuzazozuzar::Controllers::UnitCardData> UnitCardData;
};
struct OpenDeckEvent : GameEvent {
  Engine::Callback<void()> OnCloseCallback;
};
struct UnclaimedCardClickedEvent : GameEvent {
  bool MatchesWithData(const AttrDic* data) const override { return IsMatching(data, "Number", Number); }
  int Number = 0;
};

struct LevelUpCardEvent : GameEvent {
  std::string CardName;
  int CardId = 0;
  std::string CardType;
  std::string CardRarityName;
  int CardRarityId = 0;
  int CardLevel = 0;
};
/// Cards came into the collection or left it.
struct CardsUpdateEvent : GameEvent {
  std::string CardName;
  int CardId = 0;
  std::string CardTypeName;
  std::string CardRarityName;
  int CardRarityId = 0;
  std::string OperationCategory;
  std::string OperationSubcategory;
  std::string OperationItemId;
  int OperationAmount = 0;
  bool IsDiscover = false;
};
struct DiscoverUnitEvent : GameEvent {
  int BuildingId = 0;
  int UnitId = 0;
};

struct CloseVuzazozuzarEvent : GameEvent {
  bool MatchesWithData(const AttrDic* data) const override {
    return IsMatching(data, "LaunchFireworks", DragonHatched);
  }
  bool DragonHatched = false;
};
struct OpenVuzazozuzarDragonViewEvent : GameEvent {
  bool MatchesWithData(const AttrDic* data) const override {
    return IsMatching(data, "DragonCreatureType", DragonCreatureType);
  }
  std::string DragonCreatureType;
};

}  // namespace KT::Common::Events

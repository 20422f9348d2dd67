/*
 * Builds events that their senders don't fill field by field: two constant instances, two
 * factories and a constructor that stores a rarity by its name. Each factory refills one static
 * object and returns a reference to it, so the values last only until the next call of the same
 * factory. A listener that needs them later must copy them.
 */
#include "engine/core/Enums.h"
#include "game/events/BattleEvents.h"
#include "game/events/MapEvents.h"
#include "game/events/ScreenEvents.h"
#include "game/events/ShopEvents.h"
#include "game/model/cards/DragonTypes.h"

namespace KT::Common::Events {

const ChangeBuildmapInputStateEvent ChangeBuildmapInputStateEvent::DisableBuildmapInput(true);
const ChangeBuildmapInputStateEvent ChangeBuildmapInputStateEvent::EnableBuildmapInput(false);

const NotificationEvent& NotificationEvent::Create(std::string message) {
  static NotificationEvent shared;
  shared.Message = std::move(message);
  return shared;
}

const BattleNotificationEvent& BattleNotificationEvent::Create(ETeamType teamType, std::string title,
                                                               std::string message) {
  static BattleNotificationEvent shared;
  shared.TeamType = teamType;
  shared.Title = std::move(title);
  shared.Message = std::move(message);
  return shared;
}

// GetEnumName needs the complete enum, which the header only forward-declares.
ShopCardOpenedEvent::ShopCardOpenedEvent(OpenSource source, int cardId,
                                         Model::Game::Dragons::DragonTypes::Rarity rarity, int amount,
                                         std::string category)
    : ShopOpenedEvent(source),
      CardId(cardId),
      RarityName(Engine::GetEnumName(rarity)),
      Amount(amount),
      Category(std::move(category)) {}

}  // namespace KT::Common::Events

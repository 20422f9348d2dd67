/*
 * Sets up the social services for a player who logs in, and takes them down again. The constructor
 * makes the chat rooms, gives the managers their ranks and factories, and builds SocialService
 * with AllianceAnswers on top of it. The connection is opened only after that, when all who listen
 * to it are in place. Dispose ends the work while the objects still exist.
 */
#include "game/social/service/AllianceServices.h"

#include "framework/attributes/MakeDic.h"
#include "framework/core/dependency/DependencyContainer.h"
#include "framework/realtime/connection/ConnectionManager.h"
#include "framework/realtime/connection/NotificationType.h"
#include "framework/services/locale/Localization.h"
#include "framework/social/alliances/AlliancesManager.h"
#include "framework/social/chat/ChatManager.h"
#include "framework/social/chat/ChatRoom.h"
#include "framework/social/players/SocialManager.h"
#include "game/model/alliances/KTRankManager.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceUtils.h"
#include "game/social/donations/DonationsController.h"
#include "game/social/gifts/AlliancesMessageCenter.h"
#include "game/social/model/KTAllianceChatMessage.h"
#include "game/social/model/KTAllianceDataFactory.h"
#include "game/social/model/KTAllianceMember.h"
#include "game/social/service/AllianceAnswers.h"
#include "game/social/service/SocialService.h"

namespace KT::Common::Services {
namespace {

using namespace ::KT::Social::Alliances;
using Quarrow::Dependency::Resolve;
using Quarrow::Social::ChatManager;

}  // namespace

AllianceServices::AllianceServices(Quarrow::Dependency::DependencyContainer& container,
                                   const Model::Game::GameData& gameData, Model::User::UserData& userData,
                                   const Dictionary& allianceAttr, const Dictionary& cardsInBox,
                                   int extraMana)
    : _localization(Resolve<Quarrow::Locale::Localization>(container)),
      _chat(*Engine::Require(Resolve<ChatManager>(container))) {
  auto& connection = *ServiceLocator::GetConnectionManager();
  auto& alliances = *Engine::Require(Resolve<Quarrow::Social::AlliancesManager>(container));
  auto& players = *Engine::Require(Resolve<Quarrow::Social::SocialManager>(container));

  // The rooms, the factory and the manager share this one object, so they all judge by the same
  // ranks.
  const auto ranks = std::make_shared<KTRankManager>();
  // The chat manager comes from the container and may still hold the rooms of an earlier login.
  _chat.UnregisterAll();
  _publicRoom = MakeRoom("public", ranks);
  _allianceRoom = MakeRoom(ChatManager::AllianceRoomType, ranks);

  const auto factory = std::make_shared<KTAllianceDataFactory>();
  factory->SetRanks(ranks);
  alliances.SetRanks(ranks);
  alliances.SetAccessTypes(std::make_shared<KTAccesTypeManager>());
  alliances.SetFactory(factory);
  // An earlier login may have added it.
  auto& makePlayers = *players.GetPlayerFactory();
  // A player made from an empty dictionary shows whether the component is already supplied;
  // without this test each login would add another factory.
  if (!makePlayers.CreateSocialPlayer(*Quarrow::Attributes::MakeDic())
           ->HasComponent<KTAllianceMemberBasicData>())
    makePlayers.AddFactory(std::make_shared<KTAllianceMemberBasicFactory>());
  const auto player = Quarrow::Attributes::MakeDic();
  // Without an alliance the key is left out, rather than set to an empty value.
  if (allianceAttr) player->Set("alliance", allianceAttr);
  players.SetLocalPlayerData(*player, userData);

  // The service takes the alliance's room by reference, so the rooms had to be made before.
  SocialService& service = _service.Make(gameData, userData, *ServiceLocator::GetAppEvents(), players,
                                         alliances, *_allianceRoom, connection);
  // The answers subscribe to the service in their constructor, so making them before Init lets
  // them hear what it raises.
  _answers = Make<AllianceAnswers>(service);
  service.Init(extraMana);
  if (cardsInBox) service.GetDonationsController().ParseDonationsInfo(*cardsInBox);
  // Both parsers are set before Connect, so that the first messages to arrive already find them.
  _allianceRoom->SetParseExtraInfo({&service, &SocialService::ParseAllianceChatExtraInfo});
  _allianceRoom->SetParseUnknownNotifications({&service, &SocialService::ParseAllianceUnknownChatMessage});
  // The notice that follows a room's history.
  _allianceRoom->GetFilteredMessageTypes().insert(Quarrow::Connection::NotificationType::ChatWarning);

  // The connection has to know its player before it is opened.
  connection.SetPlayerData(&userData);
  connection.Connect();
  // What an earlier login was told may be another player's.
  if (ServiceLocator::GetSeasonWatcher()) AllianceUtils::RequestAlliancesTournament({}, true);
}

// Defined here, where the types of the members are complete, as their deletion requires.
AllianceServices::~AllianceServices() = default;

std::shared_ptr<AllianceServices::Room> AllianceServices::MakeRoom(
    const char* type, const std::shared_ptr<const Quarrow::Social::IRankManager>& ranks) const {
  auto room = Make<Room>(type);
  room->SetLocalization(_localization);
  room->SetChatManager(&_chat);
  room->SetRankManager(ranks);
  // Registered last, so the chat manager gets a room that is fully set up.
  _chat.Register(*room);
  return room;
}

void AllianceServices::Update() {
  _service->FollowChest();
}

// Nothing is deleted here, so an answer that comes later still meets a message center, now marked
// as gone.
void AllianceServices::Dispose() {
  _service->Uninitialize();
  // A gift that is still on its way would be paid to a player who is no longer saved.
  _service->GetAllianceMessageCenter().MarkGone();
  _chat.UnregisterAll();
}

}  // namespace KT::Common::Services

#pragma once

#include <memory>

#include "game/services/Forward.h"
#include "game/social/Forward.h"
#include "game/utils/Service.h"

namespace Quarrow::Attributes {
class AttrDic;
}
namespace Quarrow::Locale {
class Localization;
}
namespace Quarrow::Social {
class ChatManager;
struct IRankManager;
}  // namespace Quarrow::Social

namespace KT::Common::Services {

class AllianceAnswers;

/// The player's alliance from one reading of the game's state to the next: its service, the chat rooms, and
/// the answers to the rest of the game.
class AllianceServices final {
 public:
  using Dictionary = std::shared_ptr<Quarrow::Attributes::AttrDic>;

  /// The container and the state outlive it. The documents are the login's about the alliance and about
  /// donations; each may be null.
  AllianceServices(Quarrow::Dependency::DependencyContainer& container, const Model::Game::GameData& gameData,
                   Model::User::UserData& userData, const Dictionary& allianceAttr,
                   const Dictionary& cardsInBox, int extraMana);
  ~AllianceServices();

  /// In each frame.
  void Update();
  /// Ends its work. Screens that are still there find it as it was.
  void Dispose();

 private:
  using Room = Quarrow::Social::ChatRoom<KTAllianceChatMessage>;

  std::shared_ptr<Room> MakeRoom(const char* type,
                                 const std::shared_ptr<const Quarrow::Social::IRankManager>& ranks) const;

  Quarrow::Locale::Localization* _localization;
  Quarrow::Social::ChatManager& _chat;
  std::shared_ptr<Room> _publicRoom;
  std::shared_ptr<Room> _allianceRoom;
  Owned<SocialService> _service;
  std::shared_ptr<AllianceAnswers> _answers;
};

}  // namespace KT::Common::Services

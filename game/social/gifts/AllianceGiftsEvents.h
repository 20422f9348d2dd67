#pragma once

#include "game/events/AllianceGiftEvents.h"
#include "game/model/alliances/AllianceGifts.h"
#include "game/services/Forward.h"
#include "game/utils/EngineNames.h"

namespace KT::Model::Game::AllianceGiftsEvents {

/// Tells the backend of progress at home for which the alliance's members get gifts, as long as the player is
/// in an alliance. The configuration says which kinds of progress count.
class AllianceGiftsEvents final : public Watched {
 public:
  using GiftType = AllianceGifts::EInboxAllianceGiftElementType;

  /// Both outlive it.
  AllianceGiftsEvents(const Common::Services::SocialService& socialService, const GameData& gameData);

  /// Acts as if the player had made progress of the kind, to try gifts with.
  void SendFakeGiftCommand(GiftType type) const { Tell(type, {"fake", 2}); }

 private:
  void OnUpgradeHabitat(const AllianceGift_HabitatUpgrade& e) { Tell(GiftType::habitat_upgrade, e); }
  void OnEvolveDragon(const AllianceGift_DragonEvolve& e) { Tell(GiftType::dragon_evolve, e); }
  void OnUpgradeDefense(const AllianceGift_DefenseEvolve& e) { Tell(GiftType::defense_upgrade, e); }
  void OnUpgradeSpell(const AllianceGift_SpellEvolve& e) { Tell(GiftType::spell_upgrade, e); }
  void OnUpgradeCastle(const AllianceGift_CastleUpgrade& e) { Tell(GiftType::castle_upgrade, {{}, e.Level}); }

  void Tell(GiftType type, const AllianceGift_Upgrade& progress) const;

  const Common::Services::SocialService& _socialService;
};

}  // namespace KT::Model::Game::AllianceGiftsEvents

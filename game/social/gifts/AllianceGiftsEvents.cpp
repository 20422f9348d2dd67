#include "game/social/gifts/AllianceGiftsEvents.h"

#include "framework/attributes/MakeDic.h"
#include "game/commands/SendNow.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/services/ServiceLocator.h"
#include "game/social/service/SocialService.h"

namespace KT::Model::Game::AllianceGiftsEvents {
namespace {

struct Report {
  AllianceGifts::EInboxAllianceGiftElementType Type;
  const char* Command;
  /// The argument that says what has reached the level.
  const char* NameKey;
};

constexpr Report kReports[] = {
    {AllianceGiftsEvents::GiftType::habitat_upgrade, "habitat.upgrade", "habitat_name"},
    {AllianceGiftsEvents::GiftType::dragon_evolve, "dragon.evolve", "dragon_name"},
    {AllianceGiftsEvents::GiftType::defense_upgrade, "defense.upgrade", "defense_name"},
    {AllianceGiftsEvents::GiftType::spell_upgrade, "spell.upgrade", "spell_name"},
    {AllianceGiftsEvents::GiftType::castle_upgrade, "castle.upgrade", nullptr},
};

}  // namespace

AllianceGiftsEvents::AllianceGiftsEvents(const SocialService& socialService, const GameData& gameData)
    : _socialService(socialService) {
  for (const auto& gift : gameData.GetAllianceGameData().AllianceGifts) {
    switch (gift.GifType) {
      case GiftType::habitat_upgrade:
        Listen<AllianceGift_HabitatUpgrade>({this, &AllianceGiftsEvents::OnUpgradeHabitat});
        break;
      case GiftType::dragon_evolve:
        Listen<AllianceGift_DragonEvolve>({this, &AllianceGiftsEvents::OnEvolveDragon});
        break;
      case GiftType::defense_upgrade:
        Listen<AllianceGift_DefenseEvolve>({this, &AllianceGiftsEvents::OnUpgradeDefense});
        break;
      case GiftType::spell_upgrade:
        Listen<AllianceGift_SpellEvolve>({this, &AllianceGiftsEvents::OnUpgradeSpell});
        break;
      case GiftType::castle_upgrade:
        Listen<AllianceGift_CastleUpgrade>({this, &AllianceGiftsEvents::OnUpgradeCastle});
        break;
      default:
        break;
    }
  }
}

void AllianceGiftsEvents::Tell(GiftType type, const AllianceGift_Upgrade& progress) const {
  const Report* report = std::ranges::find(kReports, type, &Report::Type);
  if (report == std::end(kReports) || !_socialService.HaveAlliance()) return;
  const auto arguments = Quarrow::Attributes::MakeDic({{"level", progress.Level}});
  if (report->NameKey) arguments->SetValue(report->NameKey, progress.Name);
  const Quarrow::ServerSync::Command command(report->Command, arguments, false, false);
  // Later, since the player's state is sent along, and the experience for this progress is only booked after
  // the event.
  ServiceLocator::GetInstance()->CallMethodNextUpdate({this, [command] { Commands::SendNow(command); }});
}

}  // namespace KT::Model::Game::AllianceGiftsEvents

/*
 * Runs the life of a chest by a single time stamp, OpensAtTS: -1 is locked, a future time is a
 * countdown, and anything else is ready. UnlockChest sets it from the local estimate and queues a
 * command, and the reply then replaces the estimate with the backend's times. The collection's
 * queries derive from these states and mostly look at treasure chests outside the shop slot.
 */
#include "game/player/chests/ChestInstance.h"

#include "framework/attributes/AttrList.h"
#include "framework/attributes/MakeDic.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/math/RandomUtils.h"
#include "framework/sync/ICommandQueue.h"
#include "game/commands/ChestCommands.h"
#include "game/model/GameData.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/utils/Service.h"

namespace KT::Model::User::Chests {

namespace TimeUtils = Quarrow::Utils::TimeUtils;
using ChestType = ChestModel::ChestModelType;

namespace {

// Bought treasure chests carry kSlotForShop, so they neither use up a battle slot nor vanish in
// ClearTreasureChests.
bool IsWonInBattle(const std::shared_ptr<ChestInstance>& chest) {
  return chest->GetChestModelRef()->ChestType == ChestType::Treasure &&
         chest->SlotId != ChestInstance::kSlotForShop;
}

std::shared_ptr<ChestInstance> FindFirst(const ChestInstances& chests, ChestType type) {
  for (const auto& chest : chests) {
    if (chest->GetChestModelRef()->ChestType == type) return chest;
  }
  return nullptr;
}

}  // namespace

ChestInstance::ChestInstance(const ChestModel* chestModelRef, int slot, std::string leagueId)
    : Id(Quarrow::Utils::RandomUtils::GetUuid()),
      SlotId(slot),
      ObtainedLeagueId(std::move(leagueId)),
      _model(chestModelRef) {
  // Later methods dereference the model without a check, so a null must stop the construction
  // here.
  if (!chestModelRef) throw Engine::ArgumentError("chestModelRef");
  AnalyticsName = chestModelRef->NameId;
}

ChestInstance::ChestInstance(const ChestModel* chestModelRef, std::string leagueId)
    : ChestInstance(chestModelRef, -1, std::move(leagueId)) {}

const LeagueModel* ChestInstance::GetObtainedLeague() const {
  return Service<GameData>()->GetLeagues().FindByNameID(ObtainedLeagueId);
}

// A stored length of 0 means that none was given. The longer of the two configured times then
// counts: with OpenTime 0 and CoolDown 14400 the result is 14400.
std::int64_t ChestInstance::GetOpenTime() const {
  return _openTime > 0 ? _openTime : std::max(_model->OpenTime, _model->CoolDown);
}

// The lock is tested first, so even a first mystery chest gives -1 until OpensAtTS is set. A
// LastChestOpenedTS of 0 means never opened, unlike the default of -1, which gets no such
// exemption.
std::int64_t ChestInstance::GetSecondsUntilUnlockChest() const {
  if (IsLocked()) return -1;
  // A player's first mystery chest needs no waiting.
  if (_model->ChestType == ChestType::Mystery && LastChestOpenedTS == 0) return 0;
  const std::int64_t now = TimeUtils::GetTimestamp();
  return OpensAtTS > now ? OpensAtTS - now : 0;
}

bool ChestInstance::HasStackedChest() const {
  if (LastChestOpenedTS <= 0) return false;
  // While OpensAtTS lies after the last opening, the first cool-down only yields this chest, so a
  // second one needs two. Opened at 1000 with a cool-down of 100 and OpensAtTS 1100, a chest is
  // stacked from 1200 on; with OpensAtTS 1000 or less, from 1100 on.
  const std::int64_t coolDowns = LastChestOpenedTS < OpensAtTS ? 2 : 1;
  return TimeUtils::GetTimestamp() - LastChestOpenedTS >= coolDowns * _model->CoolDown;
}

// Does nothing for a chest that isn't locked or still waits for a reply, so repeated taps queue
// one command. OpensAtTS is set before the command is queued, which lets the countdown show
// without waiting for the backend.
void ChestInstance::UnlockChest(Engine::Callback<void(const std::shared_ptr<ChestInstance>&)> callback) {
  if (_isAwaitingUnlock || !IsLocked()) return;
  auto& queue = *Service<Quarrow::ServerSync::ICommandQueue>();
  OpensAtTS = TimeUtils::GetTimestamp() + GetOpenTime();

  if (TutorialChestId >= 0) {
    queue.Add(Commands::UnlockTutorialChestCommand(SlotId, TutorialChestId));
  } else {
    _isAwaitingUnlock = true;
    queue.Add(Commands::UnlockTreasureChestCommand(SlotId),
              {this, [this, callback](const std::shared_ptr<Attr>& reply, const Quarrow::Base::Error& error) {
                 // A refusal needs no undoing: every error of a command reloads the game.
                 if (error.HasError() || !reply) return;
                 // The reply is read before the callback runs, so the callback sees the backend's
                 // times and not the estimate.
                 ReadUnlockReply(*reply->AsDic());
                 callback(shared_from_this());
               }});
  }
  queue.Flush();
  queue.Send();
}

// Only ready_ts is expected in each reply; the other two keep their old values when absent.
void ChestInstance::ReadUnlockReply(const AttrDic& reply) {
  _isAwaitingUnlock = false;
  OpensAtTS = reply.Get<std::int64_t>("ready_ts");
  if (reply.Has("last_open_time")) LastChestOpenedTS = reply.Get<std::int64_t>("last_open_time");
  if (reply.Has("open_time")) _openTime = reply.Get<int>("open_time");
}

// Caps the points at the requirement: with 50 required, 70 is stored as 50. A locked chest reports
// -1 seconds and so still accepts points; only a running countdown blocks them.
void ChestInstance::SetDragonPoints(int points) {
  if (GetSecondsUntilUnlockChest() <= 0) _dragonPoints = std::min(std::max(RequiredDragonPoints, 0), points);
}

std::shared_ptr<AttrDic> ChestInstance::ToAttr() const {
  return Quarrow::Attributes::MakeDic({{"id", Id},
                                       {"ChestId", _model->NameId},
                                       {"Slot", SlotId},
                                       {"unlock_finished_at", OpensAtTS},
                                       {"leagueId", ObtainedLeagueId}});
}

std::shared_ptr<ChestInstance> ChestInstances::GetMysteryChest() const {
  return FindFirst(*this, ChestType::Mystery);
}

std::shared_ptr<ChestInstance> ChestInstances::GetDragonChest() const {
  return FindFirst(*this, ChestType::Dragon);
}

std::vector<std::shared_ptr<ChestInstance>> ChestInstances::GetTreasureChests() const {
  std::vector<std::shared_ptr<ChestInstance>> treasures;
  std::ranges::copy_if(*this, std::back_inserter(treasures), IsWonInBattle);
  return treasures;
}

// Counts by kind and slot, whatever state the chests are in, so a chest that is ready still
// occupies its slot until it is removed.
bool ChestInstances::HasFreeSlot() const {
  constexpr int kSlots = 4;
  return std::ranges::count_if(*this, IsWonInBattle) < kSlots;
}

bool ChestInstances::AnyInProgress() const {
  return std::ranges::any_of(*this,
                             [](const auto& chest) { return IsWonInBattle(chest) && chest->IsInProgress(); });
}

// Ready is what remains when a chest is neither locked nor counting down, so an OpensAtTS of 0
// counts as ready too.
bool ChestInstances::AnyInReadyToBeOpen() const {
  return std::ranges::any_of(*this, [](const auto& chest) {
    return IsWonInBattle(chest) && !chest->IsLocked() && !chest->IsInProgress();
  });
}

void ChestInstances::ClearTreasureChests() {
  std::erase_if(*this, IsWonInBattle);
}

std::shared_ptr<AttrList> ChestInstances::ToAttr() const {
  const auto list = Engine::Make<AttrList>();
  for (const auto& chest : *this) list->Add(chest->ToAttr());
  return list;
}

}  // namespace KT::Model::User::Chests

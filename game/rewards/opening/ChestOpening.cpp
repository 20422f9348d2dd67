#include "game/rewards/opening/ChestOpening.h"

#include "engine/core/Enums.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/MakeDic.h"
#include "framework/core/TimeUtils.h"
#include "game/events/Dispatch.h"
#include "game/events/ScreenEvents.h"
#include "game/model/GameData.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/player/UserData.h"
#include "game/player/chests/ChestInstance.h"
#include "game/rewards/opening/ChestOpener.h"
#include "game/rewards/opening/ChestServices.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/services/backend/BackendQuery.h"

namespace KT::Model::Chests::ChestUtils {
namespace {

using Game::Resource;
using Game::Dragons::DragonTypes::Rarity;
using Model::User::UserData;
using Model::User::Chests::ChestInstance;
using Quarrow::Attributes::AttrDic;
using Source = ChestOpener::Source;

std::shared_ptr<ChestOpener> Start(const Chest& chest, ChestOpener::Order order) {
  const auto opener = Engine::Make<ChestOpener>(chest, std::move(order));
  opener->Start();
  return opener;
}

/// The answer is read only if it is a dictionary, and only while the same player is there.
void Query(std::string_view path, void (*read)(UserData&, const AttrDic&)) {
  UserData* player = ServiceLocator::GetUserData();
  const auto onResponse = [player, read](const Quarrow::Network::HttpResponse& response) {
    // Both queries only refine what the client knows.
    const auto answer = BackendQuery::Read(response);
    if (answer && answer->IsDic()) read(*player, *answer->AsDic());
  };
  ServiceLocator::GetHttpClient()->Send(BackendQuery::Make(path), {player, onResponse});
}

}  // namespace

void OpenChest(const Chest& chest, OpenedFrom openedFrom, int withGems, Action callback) {
  auto& openers = Service<ChestServices>()->Openers;
  std::erase_if(openers, [](const auto& opener) { return opener.expired(); });
  if (std::ranges::any_of(openers, [&](const auto& opener) { return opener.lock()->IsOpening(*chest); }))
    return;

  if (openedFrom == OpenedFrom::NONE || openedFrom == OpenedFrom::BUILDMAP) Raise(Events::HideBuildmapView());
  openers.push_back(Start(
      chest, {Source::Own, openedFrom, std::move(callback), {withGems, Shop::EShopResourceType::Gems}}));
}

std::shared_ptr<ChestOpener> OpenShopChest(const Chest& chest, Shop::Price cost, OpenedFrom openedFrom,
                                           Action callback) {
  UserData& player = *ServiceLocator::GetUserData();
  auto& pending = player.GetChestsPendingShop();
  chest->TryingOpenShopChest = true;
  if (chest->SlotId == ChestInstance::kSlotForShop && std::ranges::find(pending, chest) == pending.end() &&
      player.GetGameDataRef().GetShopData().ShopGlobalsModel.GetBool("RecoverPendingChestShop", true)) {
    pending.push_back(chest);
    ChestOpener::Pay(player, std::exchange(cost, {}), *chest, "Chest");
    player.SaveState();
  }
  return Start(chest, {Source::Shop, openedFrom, std::move(callback), cost});
}

void KeepUntilOpened(UserData& player, const Chest& chest) {
  chest->SlotId = ChestInstance::kSlotForShop;
  chest->TryingOpenShopChest = true;
  player.GetChestsPendingShop().push_back(chest);
  player.SaveState();
}

std::shared_ptr<ChestOpener> OpenMilestoneChest(const Chest& chest, OpenedFrom openedFrom, Action callback) {
  return Start(chest, {Source::Milestone, openedFrom, std::move(callback)});
}

std::shared_ptr<ChestOpener> OpenMissionChest(const Chest& chest, OpenedFrom openedFrom, Action callback) {
  return Start(chest, {Source::Mission, openedFrom, std::move(callback)});
}

void OpenAllianceChest(const Chest& chest, OpenedFrom openedFrom, std::shared_ptr<AttrDic> attr,
                       Action callback) {
  Start(chest, {Source::Alliance, openedFrom, std::move(callback), {}, std::move(attr)});
}

void OpenLeagueRankChest(const Chest& chest, OpenedFrom openedFrom, Action callback) {
  Start(chest, {Source::LeagueRanking, openedFrom, std::move(callback)});
}

void OpenLeagueRankChestFromLogin(const Chest& chest) {
  Engine::Make<ChestOpener>(chest, ChestOpener::Order{Source::LeagueRanking, OpenedFrom::LOGIN})
      ->StartUnseen();
}

// ---- the free chests ----

void OpenMysteryChest(const Chest& chest, UserData& userData) {
  PrepareNewSpecialChest(chest, userData);
}

void OpenDragonChest(const Chest& chest, UserData& userData) {
  const Chest next = PrepareNewSpecialChest(chest, userData);
  RequestNewDragonFlags();
  next->SetDragonPoints(0);
}

Chest PrepareNewSpecialChest(const Chest& chest, UserData& userData) {
  const std::int64_t now = Quarrow::Utils::TimeUtils::GetTimestamp();
  const std::int64_t ready = chest->OpensAtTS;
  const std::int64_t last = chest->LastChestOpenedTS;
  const std::int64_t coolDown = chest->GetChestModelRef()->CoolDown;
  const auto next = Engine::Make<ChestInstance>(chest->GetChestModelRef(),
                                                Engine::Require(userData.GetCurrentLeague())->LeagueID);
  next->RequiredDragonPoints = chest->RequiredDragonPoints;
  const auto set = [&next](std::int64_t opensAt, std::int64_t lastOpened, std::int64_t openTime) {
    next->OpensAtTS = opensAt;
    next->LastChestOpenedTS = lastOpened;
    next->SetOpenTime(openTime);
  };
  if (last <= 0) {
    set(now + coolDown, now, coolDown);
  } else if (now < ready) {
    set(ready, last, 0);
  } else if (chest->HasStackedChest()) {
    set(ready, now, 0);
  } else if (last < ready) {
    set(ready + coolDown, now, now - ready);
  } else {
    set(now + coolDown - now % last, now, coolDown - now % last);
  }
  std::erase(userData.GetChests(), Chest(chest));
  userData.GetChests().push_back(next);
  return next;
}

void RequestNewDragonFlags() {
  Query("query/chest.get_flag_chest_amount", [](UserData& player, const AttrDic& answer) {
    const int amount = answer.Get<int>("amount");
    const Chest chest = player.GetChests().GetDragonChest();
    if (chest && amount > 0) chest->RequiredDragonPoints = amount;
  });
}

// ---- rewards ----

Contents GetContents(const ChestInstance& chest, const std::string& progressId) {
  const ChestModel& model = *chest.GetChestModelRef();
  const Rewards* training = ChestOpener::FindTrainingRewards(chest);
  if (!training) {
    return {.Commons = model.CommonCardsAmount(progressId),
            .Rares = model.RareCardsAmount(progressId),
            .Epics = model.EpicCardsAmount(progressId),
            .Legendaries = model.LegendaryCardsAmount(progressId),
            .Gold = model.MinGold(progressId)};
  }
  Contents contents;
  if (ChestOpener::HoldsEggCard(chest)) contents.Epics = 1;
  for (const Game::Rewards::RewardModel& reward : *training) {
    if (const Resource* resource = reward.GetFirstResource()) {
      contents.Gold += resource->GetResourceAmountByType(Resource::Type::GOLD);
      continue;
    }
    const auto rarity = static_cast<Rarity>(reward.Rarity);
    if (rarity == Rarity::Common) contents.Commons += reward.CardsAmount;
    if (rarity == Rarity::Rare) contents.Rares += reward.CardsAmount;
    if (rarity == Rarity::Epic) contents.Epics += reward.CardsAmount;
    if (rarity == Rarity::Legendary) contents.Legendaries += reward.CardsAmount;
  }
  return contents;
}

std::shared_ptr<AttrDic> RewardsToAttr(const Game::GameData& gameData, const Rewards& rewards) {
  int gold = 0, gems = 0;
  std::shared_ptr<AttrDic> cards;
  for (const auto& reward : rewards) {
    if (Game::Rewards::RewardUtils::IsUnitReward(reward.RewardType)) {
      if (!cards) cards = Quarrow::Attributes::MakeDic();
      if (const auto* unit = gameData.FindUnitByNameId(reward.EntityId))
        cards->SetValue(std::to_string(unit->Id), reward.CardsAmount);
    } else if (reward.Resources) {
      gold += reward.Resources->GetResourceAmountByType(Resource::Type::GOLD);
      gems += reward.Resources->GetResourceAmountByType(Resource::Type::GEMS);
    }
  }
  const auto attr = Quarrow::Attributes::MakeDic();
  if (gems > 0) attr->SetValue("gems", gems);
  if (gold > 0) attr->SetValue("gold", gold);
  if (cards) attr->Set("cards", cards);
  return attr;
}

Rewards BookAllianceChest(UserData& player, const Chest& chest, const AttrDic& contents) {
  Rewards rewards = ParseRewards(player.GetGameDataRef(), contents);
  player.ConsumeChest(chest, "BuyChest");
  player.ChangeAtOnce([&] {
    player.ReceivedGifts.push_back(chest->Id);
    SaveRewards(player, rewards, chest, true);
  });
  return rewards;
}

void SaveRewards(UserData& player, Rewards& rewards, const Chest& chest, bool sync) {
  const std::string id = chest ? chest->Id : "";
  const Common::Services::AudioManager::Silence untilTheyAreSeen;
  player.ChangeAtOnce([&] {
    for (auto& reward : rewards) {
      if (Game::Rewards::RewardUtils::IsUnitReward(reward.RewardType)) {
        reward.IsDiscovered = player.AddUnitCards(reward.EntityId, reward.CardsAmount,
                                                  {"Chest", chest ? chest->AnalyticsName : "Training", id});
        if (reward.IsDiscovered) player.DiscoveredUnitsInLeagueChestReward++;
      } else if (const Resource* resource = reward.GetFirstResource()) {
        player.AddResource(*resource, {"Chest", chest ? chest->AnalyticsName : "", id});
      }
    }
    if (sync) player.SaveState();
  });
}

void CheckChestStatus() {
  const auto chests = ServiceLocator::GetUserData()->GetChests().GetTreasureChests();
  const bool hasConflict = std::ranges::any_of(chests, [&chests](const Chest& one) {
    return std::ranges::any_of(chests, [&one](const Chest& other) {
      return one->SlotId == other->SlotId && !Engine::EqualIgnoringCase(one->Id, other->Id);
    });
  });
  if (!hasConflict) return;
  Query("query/treasure_chests_position", [](UserData& player, const AttrDic& answer) {
    for (const auto& [id, slot] : answer.ToDictionary<int>()) {
      for (const Chest& chest : player.GetChests().GetTreasureChests()) {
        if (Engine::EqualIgnoringCase(chest->Id, id)) chest->SlotId = slot;
      }
    }
  });
}

}  // namespace KT::Model::Chests::ChestUtils

// Resources, experience, chests and rewards.

#include "framework/events/EventDispatcher.h"
#include "game/events/AudioEvents.h"
#include "game/events/ChestEvents.h"
#include "game/events/ProgressEvents.h"
#include "game/events/ScreenEvents.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/levels/XPModel.h"
#include "game/model/shop/ShopJsonsData.h"
#include "game/persistence/common/CommonParsers.h"
#include "game/player/PlayerServices.h"
#include "game/player/UserData.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/city/City.h"
#include "game/player/city/Stats.h"
#include "game/player/inbox/InboxItemCollection.h"
#include "game/player/shop/ShopModel.h"
#include "game/utils/LocalizationUtils.h"

namespace KT::Model::User {

namespace Events = Common::Events;
using Game::Rewards::RewardType;
using Type = Resource::Type;

namespace {

bool IsGranted(const Resource& resource) {
  const Type type = resource.ResourceType;
  return type == Type::GOLD || type == Type::GEMS || type == Type::XP;
}

void Notify(EventDispatcher& dispatcher, const std::string& textKey, const Resource& resource) {
  dispatcher.Raise(
      Events::NotificationEvent::Create(Quarrow::Locale::LocalizationUtils::GetLocalizationWithParams(
          textKey, {std::to_string(resource.Amount), resource.GetLocalizedResourceType()})));
}

}  // namespace

// ---- Resources

void UserData::AddResources(const ResourceList& resources, const Reason& reason) {
  for (const Resource& resource : resources) AddResource(resource, reason);
}

void UserData::AddResource(const Resource& resource, const Reason& reason) {
  if (resource.ResourceType == Type::XP) {
    AddExp(resource.Amount, reason, true);
  } else if (IsGranted(resource)) {
    _city->AddResources(resource.ResourceType, resource.Amount, reason);
  }
}

bool UserData::DoIHaveEnoughResources(const Resource& resourceNeeded) const {
  const Type type = resourceNeeded.ResourceType;
  if (type == Type::GOLD || type == Type::HAMMER)
    return _city->CanPayResourcePrice(type, resourceNeeded.Amount);
  return (type == Type::CASTLE ? _level : 0) >= resourceNeeded.Amount;
}

void UserData::PayByDonateMana(int amount, const std::string& requestId) {
  _city->PayEconomicResource(Type::GOLD, amount, {"Donation", requestId});
  SaveState();
}

void UserData::CreateAlliance() {
  if (!IsAllianceTutorialCompleted()) return;
  const auto& alliances = _gameData.GetAllianceGameData();
  const Service<IAllianceMembership> membership;
  _city->PayEconomicResource(Type::GOLD, alliances.Globals.GetInt(alliances.kGoldToCreateAlliance, 5000),
                             {"CreateAlliance", membership ? membership->GetAllianceId() : std::string()});
}

// ---- Experience

bool UserData::IsAtLastLevel() const {
  return _gameData.GetXPModel().XPLevels.IsLastLevel(_level);
}

bool UserData::AddExp(int exp, const Reason& reason, bool needCheckLevelUp) {
  _dispatcher.Raise(Common::Services::AudioSoundEvent("CollectXP"));
  // As with all resources, a reward below zero takes nothing away.
  exp = std::max(exp, 0);
  const Game::XPCollection& levels = _gameData.GetXPModel().XPLevels;
  if (!IsAtLastLevel()) {
    _totalExperience = Amounts::Add(_totalExperience, exp);
    return AddCurrentExp(exp, reason, needCheckLevelUp, true);
  }

  Events::XPUpdateEvent update;
  update.Exp = update.LevelExp = levels.GetExperienceToNextLevel(_level);
  update.MaxLevel = true;
  update.Category = reason.Category;
  update.Subcategory = reason.Subcategory;
  _dispatcher.Raise(update);
  _totalExperience = levels.GetExperienceByLevel(_level);
  return false;
}

bool UserData::AddCurrentExp(int exp, const Reason& reason, bool needCheckLevelUp, bool isNewExperienceLoop) {
  Events::XPUpdateEvent update;
  update.Exp = _experience;
  update.LevelExp = _gameData.GetXPModel().XPLevels.GetExperienceToNextLevel(_level);
  update.IncrementExp = exp;
  _experience = Amounts::Add(_experience, exp);
  if (needCheckLevelUp && CheckLevelUp()) return true;
  _dispatcher.Raise(update);

  if (isNewExperienceLoop) {
    Events::ResourcesEvent gain;
    gain.ResourceType = Type::XP;
    gain.Amount = exp;
    gain.Category = reason.Category;
    gain.Subcategory = reason.Subcategory;
    _dispatcher.Raise(gain);
  }
  return false;
}

bool UserData::CheckLevelUp() {
  const Game::XPCollection& levels = _gameData.GetXPModel().XPLevels;
  const int excess = Amounts::Subtract(_experience, levels.GetExperienceToNextLevel(_level));
  if (excess < 0 || IsAtLastLevel()) return false;
  LevelUp();
  if (!IsAtLastLevel()) AddCurrentExp(excess, {}, false, false);
  // This saves the player as well, to whom the excess belongs.
  SendPlayerBattleData();
  return true;
}

void UserData::LevelUp() {
  _level++;
  _experience = 0;
  _needShowCinematicNewLevel = true;

  Events::LevelUpEvent event;
  event.Level = _level;
  event.LevelInfo = _gameData.GetXPModel().XPLevels.GetXPDataByLevel(_level);
  _dispatcher.Raise(event);
}

// ---- Chests

void UserData::ConsumeChest(const std::shared_ptr<Chests::ChestInstance>& chest,
                            const std::string& category) {
  _city->GetStats().OnChestCollected(Engine::Require(chest)->GetChestModelRef()->NameId);
  Events::ChestConsumptionStartedEvent event;
  event.ChestInstance = chest;
  event.Category = category;
  _dispatcher.Raise(event);
}

void UserData::UpdateChestModel() {
  for (Shop::Persistence::ShopItemJsonModel& row : _gameData.GetShopData().ShopItemsData) {
    if (row.ItemType != Shop::EShopItemType::Chest) continue;
    const ChestModel* chest = _gameData.GetChests().FindByNameId(row.EntityId);
    const int gems = chest ? chest->GemsCost(chest->GetProgressId(*this)) : -1;
    // Without a price for this player the row keeps its own: at -1 the shop would pay for the chest.
    if (gems >= 0) row.ShopPrice = row.Price = gems;
  }
  _shop->UpdateItems();
}

int UserData::GetDragonPoints() const {
  const auto chest = _chests->GetDragonChest();
  return chest ? chest->GetDragonPoints() : 0;
}

void UserData::SetDragonPoints(int points) {
  const auto chest = _chests->GetDragonChest();
  if (!chest) return;
  const int before = chest->GetDragonPoints();
  chest->SetDragonPoints(points);
  PendingDragonPoints =
      Amounts::Add(PendingDragonPoints, std::max(Amounts::Subtract(chest->GetDragonPoints(), before), 0));
}

// ---- Rewards and offers

void UserData::ClaimRewards(std::string_view globalKeyRewards, const std::string& category, bool inbox) {
  const auto rewards = _gameData.GetGlobals().GetAttr(globalKeyRewards)->AsDic();
  for (const Resource& resource : Persistence::Parsers::CommonParsers::ResourceListParser::Parse(*rewards)) {
    if (inbox && resource.ResourceType != Type::NONE) {
      Notify(_dispatcher, "NOT_RESOURCE_ADDED_TO_INBOX", resource);
      RewardModel reward;
      reward.RewardType = RewardType::Resource;
      reward.Resources = ResourceList({resource});
      _city->GetInboxItems().AddEntryToInbox(reward, {category});
    } else if (IsGranted(resource)) {
      Notify(_dispatcher, "NOT_RESOURCE_ADDED", resource);
      AddResource(resource, {category});
    }
  }
}

void UserData::ConsumeReward(const RewardModel& reward, const Reason& reason) {
  const int gems = reward.GetFirstResource() ? reward.Resources->GetGemsAmount() : 0;
  if (gems > 0) {
    _city->AddResources(Type::GEMS, gems, reason);
  } else {
    _city->GetInboxItems().AddEntryToInbox(reward, reason);
  }
}

std::vector<RewardModel>& UserData::RemoveIrrelevantRewards(std::vector<RewardModel>& rewards) {
  std::erase_if(rewards, [](const RewardModel& reward) {
    return reward.Resources && reward.Resources->GetCount() == 0;
  });
  return rewards;
}

void UserData::RecoverLostDragon(const std::string& dragonType) {
  RewardModel reward;
  reward.RewardType = RewardType::Dragon;
  reward.EntityId = dragonType;
  _city->GetInboxItems().AddEntryToInbox(reward, {"Lost_dragon"});
}

void UserData::BuyOfferPack(const std::string& uidPackModel) {
  _shop->BuyOfferPack(uidPackModel);
}

void UserData::OfferPackExpired(const std::string& uidPackModel) {
  _shop->OfferPackExpired(uidPackModel);
}

}  // namespace KT::Model::User

// The deck, the collection of cards, and what screens and opponents are told of them.

#include "engine/core/Console.h"
#include "framework/sync/ICommandQueue.h"
#include "game/commands/PlayerCommands.h"
#include "game/model/GameData.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/player/PlayerServices.h"
#include "game/player/UserData.h"
#include "game/player/cards/BattleTowerInstance.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/cards/SpellInstance.h"
#include "game/player/cards/UnitCardData.h"
#include "game/player/cards/Vuzazozuzar.h"
#include "game/player/city/City.h"
#include "game/player/city/MapBuildings.h"
#include "game/utils/Service.h"

namespace KT::Model::User {

namespace UnitCardUtils = BuildMap::UI::Vuzazozuzar::Controllers::UnitCardUtils;
using Buildings::BuildingInstance;

namespace {

bool IsDefense(const UnitBaseModel& unit) {
  return dynamic_cast<const BattleTowerModel*>(&unit) != nullptr;
}

void PutInDeck(std::vector<std::string>& deck, int limit, int index, std::string type) {
  if (std::ssize(deck) < limit) {
    deck.push_back(std::move(type));
  } else {
    Engine::At(deck, index) = std::move(type);
  }
}

template <class Repository>
auto ListAll(Repository& repository) {
  return repository.FilterBy([](const auto&) { return true; });
}

/// The dragons, then the defences, then the spells.
template <class Visitor>
void ForEachOwnedCard(const UserData& player, Visitor visit) {
  for (const UnitBaseInstance& card : player.GetDragonDictionary()) visit(card);
  for (const UnitBaseInstance& card : player.GetTowerDefensesDictionary()) visit(card);
  for (const UnitBaseInstance& card : player.GetSpellDictionary()) visit(card);
}

template <class CardModel>
void AppendCardData(const UserData& player, UserData::CardDataList& list,
                    const std::vector<const CardModel*>& units, UserData::CardFilter filter) {
  for (const CardModel* unit : units) {
    if (auto card = player.GetUnitCardDataFromUnit(unit, filter)) list.push_back(std::move(card));
  }
}

bool Passes(bool value, bool wantsTrue, bool wantsFalse) {
  return wantsTrue ? value : !wantsFalse || !value;
}

Commands::SyncBattlePlayerCommand DescribeForBattle(const UserData& player) {
  std::vector<std::pair<int, int>> cardLevels;
  const auto addCard = [&cardLevels](const UnitBaseInstance* card) {
    if (!card || std::ranges::count(cardLevels, card->BaseModelRef->Id, &std::pair<int, int>::first) > 0)
      return;
    cardLevels.emplace_back(card->BaseModelRef->Id, card->Level);
  };
  for (const std::string& type : player.Deck) {
    addCard(player.GetDragonDictionary().FindFirstByType(type));
    addCard(player.GetSpellDictionary().FindByModelType(type));
  }

  std::vector<std::pair<std::string, int>> towerLevels;
  for (const std::string& type : player.TowerDefensesDeck) {
    if (const auto* tower = player.GetTowerDefensesDictionary().FindByModelType(type)) {
      towerLevels.emplace_back(type, tower->Level);
    }
  }

  const int defenses = static_cast<int>(player.GetVuzazozuzar().OwnedTowers.size());
  return Commands::SyncBattlePlayerCommand(player.GetName(), cardLevels, towerLevels, defenses,
                                           player.GetTotalNumerOfUnitsDiscovered(), player.GetFavoriteCard(),
                                           player.GetLevel());
}

}  // namespace

// ---- The deck

bool UserData::SetDeck(std::vector<std::string> deck, std::optional<std::vector<std::string>> towers) {
  Deck = std::move(deck);
  if (!towers) return true;

  const auto& models = _gameData.GetBattleTowers();
  TowerDefensesDeck = std::move(*towers);
  std::erase_if(TowerDefensesDeck,
                [&models](const std::string& type) { return !models.FindByTowerID(type); });
  for (auto type = TowerDefensesDeck.rbegin(); type != TowerDefensesDeck.rend(); ++type) {
    const BattleTowerModel* model = models.FindByTowerID(*type);
    if (!_towers->FindByModelType(model->Type)) {
      const auto tower = Engine::Make<Towers::BattleTowerInstance>(model);
      _towers->Add(tower->Id, tower);
    }
    _towers->FindByModelType(model->Type)->IsNew = false;
  }
  return true;
}

void UserData::SetCardInDeck(int index, std::string typeDragon) {
  PutInDeck(Deck, mDeckLimit, index, std::move(typeDragon));
}

void UserData::SetTowerDefenseInDeck(int index, std::string typeTowerDefense) {
  PutInDeck(TowerDefensesDeck, mTowersLimit, index, std::move(typeTowerDefense));
}

bool UserData::UnitIsInDeck(const UnitBaseModel& unit) const {
  return std::ranges::count(IsDefense(unit) ? TowerDefensesDeck : Deck, unit.Type) > 0;
}

float UserData::GetAverageCostDeck() const {
  if (Deck.empty()) return 0;
  float mana = 0;
  for (const std::string& type : Deck) {
    if (const UnitBaseModel* unit = _gameData.FindUnitByNameId(type))
      mana += static_cast<float>(unit->ManaCost);
  }
  return mana / static_cast<float>(Deck.size());
}

// ---- The collection

void UserData::RegisterOwnedUnits() {
  _vuzazozuzar->CleanOwnedUnits();
  _dragons->RemoveDuplicatedInstances();
  _towers->RemoveDuplicatedInstances();
  _spells->RemoveDuplicatedInstances();
  for (const auto& dragon : *_dragons) _vuzazozuzar->AddDragonsToOwned(*dragon.GetModelRef());
  for (const auto& tower : *_towers) _vuzazozuzar->AddTowersToOwned(*tower.GetModelRef());
  for (const auto& spell : *_spells) _vuzazozuzar->AddSpellsToOwned(*spell.GetModelRef());
}

void UserData::InitDragonIdSequential() {
  int last = std::max(_lastDragonSequentialId, 0);
  ForEachOwnedCard(*this, [&last](const UnitBaseInstance& card) { last = std::max(last, card.Id); });
  UnitBaseInstance::SetStartingIdSequentialValue(Amounts::Add(last, 1));
}

void UserData::RefreshLastDragonSequentialId() {
  _lastDragonSequentialId = UnitBaseInstance::GetIdSequentialValue() - 1;
}

UnitBaseInstance* UserData::FindUnitByModelId(int unitId) const {
  if (UnitBaseInstance* dragon = _dragons->FindByModelId(unitId)) return dragon;
  if (UnitBaseInstance* tower = _towers->FindByModelId(unitId)) return tower;
  return _spells->FindByModelId(unitId);
}

bool UserData::IsUnitOwned(const UnitBaseModel& model) const {
  return FindUnitByModelId(model.Id) != nullptr;
}

std::vector<Dragons::DragonInstance*> UserData::GetInitialDragonInstances() const {
  return ListAll(*_dragons);
}

std::vector<Spells::SpellInstance*> UserData::GetInitialSpellInstances() const {
  return ListAll(*_spells);
}

std::vector<Towers::BattleTowerInstance*> UserData::GetInitialDefenseInstances() const {
  return ListAll(*_towers);
}

int UserData::GetTotalNumerOfUnitsDiscovered() const {
  return _dragons->GetCount() + _spells->GetCount() + _towers->GetCount();
}

int UserData::GetTotalNumerOfUnits() const {
  return _gameData.GetDragons().GetTotalNumber() + _gameData.GetSpells().GetTotalNumber() +
         _gameData.GetBattleTowers().GetTotalNumber();
}

Engine::Vector2 UserData::GetNewAndCanUpgradeUnits() const {
  Engine::Vector2 counts;
  ForEachOwnedCard(*this, [&counts](const UnitBaseInstance& card) {
    if (card.IsNew) counts.X++;
    if (card.CanUpgrade()) counts.Y++;
  });
  return counts;
}

// ---- The cards' buildings

void UserData::CheckIfUserHasAllBuildings() {
  std::vector<std::shared_ptr<BuildingInstance>> missing;
  const auto findMissing = [&](const auto& units) {
    for (const UnitBaseModel& unit : units) {
      if (unit.IsComingSoon || !unit.ShowUnit) continue;
      if (auto building = AddBuildingToCity(unit, missing)) missing.push_back(std::move(building));
    }
  };
  findMissing(_gameData.GetBattleTowers());
  findMissing(_gameData.GetSpells());
  findMissing(_gameData.GetDragons());
  for (const auto& building : missing) _city->GetBuildings().Add(building);
}

std::shared_ptr<BuildingInstance> UserData::AddBuildingToCity(
    const UnitBaseModel& unit,
    const std::vector<std::shared_ptr<BuildingInstance>>& currentBuildingsToAdd) const {
  const bool isListed = std::ranges::any_of(
      currentBuildingsToAdd, [&unit](const auto& building) { return building->Id == unit.BuildingId; });
  if (isListed || _city->GetBuildings().FindById(unit.BuildingId) || unit.BuildingModelId <= 0)
    return nullptr;
  const BuildingModel* model = _gameData.GetBuildings().FindById(unit.BuildingModelId);
  return model ? Engine::Make<BuildingInstance>(model, unit.BuildingId) : nullptr;
}

bool UserData::CheckOwnedBuilding(const BuildingModel* building) const {
  for (const BuildingModel* level = building; level; level = level->UpgradesTo) {
    if (!_city->GetBuildings().FindByModel(level).empty()) return true;
  }
  return false;
}

// ---- Cards as the screens show them

void UserData::GetUnitsCardData(CardDataList& unitsCardData, CardFilter filter) const {
  const GameData& gameData = _gameData;
  GetDragonsCardData(unitsCardData, ListAll(gameData.GetDragons()), filter);
  GetSpellsCardData(unitsCardData, ListAll(gameData.GetSpells()), filter);
  GetDefensesCardData(unitsCardData, ListAll(gameData.GetBattleTowers()), filter);
}

void UserData::GetDragonsCardData(CardDataList& unitsCardData, const std::vector<const DragonModel*>& units,
                                  CardFilter filter) const {
  AppendCardData(*this, unitsCardData, units, filter);
}

void UserData::GetSpellsCardData(CardDataList& unitsCardData, const std::vector<const SpellModel*>& units,
                                 CardFilter filter) const {
  AppendCardData(*this, unitsCardData, units, filter);
}

void UserData::GetDefensesCardData(CardDataList& unitsCardData,
                                   const std::vector<const BattleTowerModel*>& units,
                                   CardFilter filter) const {
  AppendCardData(*this, unitsCardData, units, filter);
}

std::shared_ptr<UnitCardData> UserData::GetUnitCardDataFromUnit(const UnitBaseModel* unit,
                                                                CardFilter filter) const {
  const bool isWanted = unit && unit->ShowUnit &&
                        Passes(_vuzazozuzar->IsUnitOwned(*unit), filter.GetOwned, filter.GetNotOwned) &&
                        Passes(UnitIsInDeck(*unit), filter.GetInDeck, filter.GetNotInDeck);
  return isWanted ? GetUnitCardData(*unit) : nullptr;
}

std::shared_ptr<UnitCardData> UserData::GetUnitCardData(const UnitBaseModel& unitModel, bool forceNew,
                                                        int level) const {
  const auto card = Engine::Make<UnitCardData>();
  if (UnitBaseInstance* owned = FindUnitByModelId(unitModel.Id)) {
    if (forceNew) owned->IsNew = true;
    card->UnitInstance = owned->shared_from_this();
  }
  card->UnitModel = &unitModel;
  card->State = GetUnitState(unitModel);
  card->Level = level == kOwnedLevel ? GetUnitLevel(&unitModel) : level;
  card->TypeCard = UnitCardUtils::GetTypeCardByModel(&unitModel);
  return card;
}

UserData::ElementState UserData::GetUnitState(const UnitBaseModel& unitModel) const {
  if (IsUnitOwned(unitModel)) return ElementState::Owned;
  const bool canBeFound = IsDefense(unitModel)
                              ? GetLoadedAllianceLevel().value_or(0) >= unitModel.AllianceTier
                              : Engine::Require(GetCurrentLeague())->LeagueIndex >= unitModel.LeagueIndex;
  return canBeFound ? ElementState::NotDiscovered : ElementState::Locked;
}

int UserData::GetUnitLevel(const UnitBaseModel* unit) const {
  const UnitBaseInstance* owned =
      unit && _vuzazozuzar->IsUnitOwned(*unit) ? FindUnitByModelId(unit->Id) : nullptr;
  return owned ? owned->Level : 1;
}

void UserData::GetCardsByLeague(CardDataList& cardList, bool getComingSoon,
                                const LeagueModel* desiredLeague) const {
  const LeagueModel* league = desiredLeague ? desiredLeague : GetCurrentLeague();
  if (!league) return;
  cardList.clear();
  GetDragonsCardData(cardList, _gameData.GetDragons().FindByLeague(league->LeagueIndex, getComingSoon), {});
  GetSpellsCardData(cardList, _gameData.GetSpells().FindByLeague(league->LeagueIndex, getComingSoon), {});
}

void UserData::GetCardsByAllianceTier(CardDataList& cardList, int minAllianceTier, int maxAllianceTier,
                                      bool getComingSoon) const {
  const auto& towers = _gameData.GetBattleTowers();
  cardList.clear();
  GetDefensesCardData(
      cardList,
      minAllianceTier == maxAllianceTier
          ? towers.FindByAllianceTierId(minAllianceTier, getComingSoon)
          : towers.FindByAllianceTierIdMinAndMax(minAllianceTier, maxAllianceTier, getComingSoon),
      {});
}

// ---- The profile that opponents meet

void UserData::AddFavoriteCard(int unitId) {
  int& uses = CardsDeployed[unitId];
  uses = Amounts::Add(uses, 1);
}

int UserData::GetFavoriteCard() const {
  const auto favorite = std::max_element(CardsDeployed.begin(), CardsDeployed.end(),
                                         [](const auto& a, const auto& b) { return a.second < b.second; });
  return favorite == CardsDeployed.end() ? Commands::SyncBattlePlayerCommand::kInvalidId : favorite->first;
}

void UserData::SendPlayerBattleData(Action finishedCallback) {
  if (!IsBattleTrainingFinished()) {
    finishedCallback();
    return;
  }
  auto& queue = *Service<Quarrow::ServerSync::ICommandQueue>();
  queue.Add(DescribeForBattle(*this),
            {this, [finishedCallback](const std::shared_ptr<Attr>&, const Quarrow::Base::Error& error) {
               if (!error.HasError()) Engine::Guarded("SendPlayerBattleData", finishedCallback);
             }});
  queue.Flush();
  queue.Send();
}

}  // namespace KT::Model::User

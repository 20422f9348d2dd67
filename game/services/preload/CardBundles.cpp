/*
 * Turns cards into lists of bundle names, either for an early download or for one battle with its
 * pools. Both lists walk a card in much the same way: its own assets, its effects, and the dragons
 * it brings along, which go through the same Add again. The early list drops repeated names as
 * they come in. The battle list keeps them, because each entry also carries a number of copies for
 * the pool, and drops them only when asked for the names to download.
 */
#include "game/services/preload/CardBundles.h"

#include "game/model/GameData.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"

namespace KT::Common::Services {

using Model::User::BattleTowerModel;
using Model::User::DragonModel;
using Model::User::GameData;
using Model::User::SpellModel;

namespace {

using Names = std::vector<std::string>;

// Applies to each tower added, whatever number of copies the tower itself asks for.
constexpr int kProjectilesPerTower = 3;

const Names kEffectsOfEveryBattle = {"PFX_BuildingDamageLoop_01",   "PRP_DeployArea_castle_01",
                                     "PRP_SpellArea_castle_01",     "PFX_CastleDamageSmoke_01",
                                     "PFX_CastleDamageSmoke_02",    "PFX_FireExplosion_6x6_01",
                                     "PFX_DefenseCard_Battle_01",   "PFX_UI_Combat_FlagScore_BLUE",
                                     "PFX_UI_Combat_FlagScore_RED", "PFX_UI_DefenseCardTrail_BLUE",
                                     "PFX_UI_DefenseCardTrail_RED", "PFX_UI_Combat_FlagScore_PUNCH",
                                     "PFX_CastleBurn_01",           "PFX_CastleBurn_03",
                                     "PRP_StoneArea_2x1",           "PFX_EarthHeal_01",
                                     "PFX_FireExplosion_Square_3x4"};

Names Joined(std::initializer_list<Names> lists) {
  Names all;
  for (const Names& list : lists) all.insert(all.end(), list.begin(), list.end());
  return all;
}

// The search is linear, which keeps the names in the order of their first use.
void AddOnce(Names& names, const std::string& name) {
  if (!name.empty() && std::ranges::count(names, name) == 0) names.push_back(name);
}

// Names of effects may be empty.

Names GetEffects(const DragonModel& dragon) {
  const auto& set = dragon.GetBehaviorSetModel();
  return Joined({{set.FXAttack, set.FXCharge, set.FXChargeUp, set.FXDie, set.FXSpawn, set.FXFirstHit,
                  set.FXImpact, set.FXCastleImpact, set.FXDeploy},
                 set.FXSpecials,
                 set.FXSpecialImpacts});
}

Names GetEffects(const BattleTowerModel& tower) {
  const auto& set = tower.GetBehaviorSetModel();
  return Joined({{set.FXAttack, set.FXCharge, set.FXImpact}, set.FXSpecials});
}

const DragonModel* FindDragon(const GameData& gameData, const std::string& type) {
  return type.empty() ? nullptr : gameData.GetDragons().FindByCreatureType(type);
}

/// Adds the dragons that this one brings into battle. They may name each other, so `expanding` holds those
/// that led here.
template <class List>
void AddCompanions(List& list, const GameData& gameData, const DragonModel& dragon,
                   std::vector<const DragonModel*>& expanding) {
  // Pushed before the loop, so that a dragon that names itself is skipped as well. If A names B
  // and B names A, adding A leads to B with A and B on the stack; there A is found and the
  // recursion ends. The comparison is by address, so it relies on the lookup returning the same
  // model object each time.
  expanding.push_back(&dragon);
  for (const std::string& type : dragon.GetBehaviorSetModel().FxLoadDragons) {
    const DragonModel* companion = FindDragon(gameData, type);
    if (companion && std::ranges::count(expanding, companion) == 0) list.Add(*companion);
  }
  // The stack holds only the path down to the present dragon, not all that were ever added. After
  // this, another card can bring the same dragon again, and the battle list then counts its copies
  // once more.
  expanding.pop_back();
}

}  // namespace

// ---- long before a battle ----

void PreDownloadList::Add(const DragonModel& dragon) {
  // Without a figure only the thumbnail can be added; companions and effects are left out. A
  // dragon that isn't shown but has a figure still gets everything except the thumbnail.
  const bool hasFigure = !dragon.GetDragonBundle().empty();
  if (hasFigure) AddNames({dragon.GetAnimationsBundle(), dragon.GetDragonBundle()});
  if (dragon.ShowUnit) AddNames({dragon.GetThumbnailName()});
  if (!hasFigure) return;
  AddCompanions(*this, _gameData, dragon, _expanding);
  AddNames(GetEffects(dragon));
}

void PreDownloadList::Add(const SpellModel& spell) {
  const auto& set = spell.GetBehaviorSetModel();
  // The spawned dragon goes in whole, with its own companions and effects, ahead of the spell's
  // effects.
  if (const DragonModel* spawned = FindDragon(_gameData, set.DragonSpawned)) Add(*spawned);
  AddNames(Joined({set.FXAttack,
                   {set.FXImpact},
                   set.FXDeployArea,
                   set.FXSpecials,
                   set.FXSpellArea,
                   {set.FXGround, set.FXGroundCastle}}));
}

void PreDownloadList::Add(const BattleTowerModel& tower) {
  AddNames({tower.AssetProjectileName, tower.AssetTowerName});
  AddNames(GetEffects(tower));
}

void PreDownloadList::AddNames(const Names& names) {
  for (const std::string& name : names) AddOnce(_names, name);
}

// ---- for one battle ----

BattleDownloadList::BattleDownloadList(const GameData& gameData) : _gameData(gameData) {
  // Done in the constructor, so these effects are listed even for a battle without any cards.
  AddPooled(ObjectType::FX, kEffectsOfEveryBattle, 1);
}

void BattleDownloadList::Add(const DragonModel& dragon) {
  if (dragon.GetDragonBundle().empty()) {
    // A party has a card, and no figure of its own.
    if (!dragon.GetPartyGroup().empty()) AddUnpooled(ObjectType::THUMB, dragon.GetThumbnailName());
    return;
  }
  // Stricter than the early list: a dragon that isn't shown adds nothing here, not even its
  // companions.
  if (!dragon.ShowUnit) return;
  const int quantity = dragon.GetNumberOfDragonsToInstantiate();
  AddUnpooled(ObjectType::THUMB, dragon.GetThumbnailName());
  AddUnpooled(ObjectType::ANIMATOR, dragon.GetAnimationsBundle());
  AddPooled(ObjectType::DRAGON, {dragon.GetDragonBundle()}, quantity);
  // Companions are pooled by their own numbers, not multiplied by this dragon's. If this one asks
  // for 3 copies and its companion for 2, the entries say 3 and 2, not 3 and 6.
  AddCompanions(*this, _gameData, dragon, _expanding);
  AddPooled(ObjectType::FX, GetEffects(dragon), quantity);
}

void BattleDownloadList::Add(const SpellModel& spell) {
  const auto& set = spell.GetBehaviorSetModel();
  AddUnpooled(ObjectType::THUMB, spell.GetThumbnailName());
  if (const DragonModel* spawned = FindDragon(_gameData, set.DragonSpawned)) Add(*spawned);
  // For these two sets the impact effect is pooled in the configured number of arrows and spikes,
  // while the spell's other effects get a single copy each.
  const bool isVolley = set.BehaviorSet == "Arrows" || set.BehaviorSet == "EarthSpikes";
  AddPooled(ObjectType::FX, set.FXAttack, 1);
  AddPooled(ObjectType::FX, {set.FXImpact},
            isVolley ? _gameData.GetZIZCombat().ZIZConstants.ArrowsAndSpikesNumber : 1);
  AddPooled(ObjectType::FX,
            Joined({set.FXDeployArea, set.FXSpellArea, {set.FXGround, set.FXGroundCastle}, set.FXSpecials}),
            1);
}

void BattleDownloadList::Add(const BattleTowerModel& tower) {
  const int quantity = tower.GetNumberOfDragonsToInstantiate();
  AddPooled(ObjectType::FX, {tower.AssetProjectileName}, kProjectilesPerTower);
  AddPooled(ObjectType::DEFENSE, {tower.AssetTowerName}, quantity);
  AddPooled(ObjectType::FX, GetEffects(tower), quantity);
}

// Downloading needs a name once, pooling needs every entry. If two cards want the same effect with
// 2 and 3 copies, this returns one name, while the entries still hold both numbers and the pool is
// filled from each of them.
Names BattleDownloadList::GetNames() const {
  Names names;
  for (const DownloadClass& entry : _entries) AddOnce(names, entry.ObjectName);
  return names;
}

// Such an entry is only downloaded: the flag keeps it out of the pool, so its quantity of 0 is
// never used.
void BattleDownloadList::AddUnpooled(ObjectType type, const std::string& name) {
  if (!name.empty()) _entries.push_back({type, name, false, 0});
}

void BattleDownloadList::AddPooled(ObjectType type, const Names& names, int quantity) {
  for (const std::string& name : names) {
    if (!name.empty()) _entries.push_back({type, name, true, quantity});
  }
}

}  // namespace KT::Common::Services

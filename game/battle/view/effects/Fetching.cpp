#include "game/battle/view/effects/Fetching.h"

#include "game/creatures/stage/Effect.h"
#include "game/model/GameData.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"

namespace Game::DeterministicBattle::View {
namespace {

using namespace KT::Model::User;

const std::vector<std::string> kEffectsOfTheViews = {
    "PFX_BuildingDamage_01", "PFX_BuildingDamageLoop_01", "PFX_EarthHeal_01", "PFX_FireBall_01",
    "PFX_FreezingCastle_01", "PFX_SCN_CharDie_02",        "PRP_CrossHair_01", "PRP_DeployArea_castle_01",
    "PRP_SpellArea_1x1_01",  "PRP_SpellArea_castle_01",   "PRP_StoneArea_2x1"};

template <class Card>
void Fetch(const GameData& gameData, const Card& card) {
  KT::Common::Services::PreDownloadList list(gameData);
  list.Add(card);
  const std::string& summoned = card.GetBehaviorSetModel().DragonSpawned;
  if (const DragonModel* dragon =
          summoned.empty() ? nullptr : gameData.GetDragons().FindByCreatureType(summoned))
    list.Add(*dragon);
  std::ranges::for_each(kEffectsOfTheViews, FetchBundle);
  std::ranges::for_each(list.GetNames(), FetchBundle);
}

}  // namespace

void FetchBundlesOf(const GameData& gameData, const DragonModel& dragon) {
  Fetch(gameData, dragon);
}

void FetchBundlesOf(const GameData& gameData, const SpellModel& spell) {
  Fetch(gameData, spell);
}

void FetchBundlesOf(const GameData& gameData, const BattleTowerModel& tower) {
  Fetch(gameData, tower);
}

}  // namespace Game::DeterministicBattle::View

#include "game/player/cards/DragonInstance.h"

#include "framework/core/Log.h"
#include "framework/core/text/Format.h"
#include "game/model/dragons/DragonGoldCost.h"

namespace KT::Model::User::Dragons {

using Quarrow::Utils::Format;

int DragonInstance::GetStartLevel() const {
  const auto& behavior = Engine::Require(GetModelRef())->GetBehaviorSetModel();
  if (&behavior != &Game::ZIZCombat::kNeutralBehaviorSet) return behavior.StartLevel;
  LOG_E("UserData", "the dragon " + BaseModelRef->Type + " has no behaviour, and starts at level 1");
  return 1;
}

DragonInstance& DragonInstancesDictionary::GetByName(std::string_view dragonName) {
  if (DragonInstance* dragon = FindByName(dragonName)) return *dragon;
  throw Engine::KeyNotFoundError(Format("Could not find a dragon with name {0}", dragonName));
}

DragonInstance* DragonInstancesDictionary::FindByLeagueId(std::string_view id) {
  return Find([id](const DragonInstance& dragon) { return dragon.GetModelRef()->LeagueID == id; });
}

DragonInstance* DragonInstancesDictionary::FindByPathFile(std::string_view pathFile) {
  return Find(
      [pathFile](const DragonInstance& dragon) { return dragon.GetModelRef()->PathFile == pathFile; });
}

DragonInstancesDictionary::List DragonInstancesDictionary::FindByType(std::string_view type) {
  return FilterBy([type](const DragonInstance& dragon) { return dragon.BaseModelRef->Type == type; });
}

DragonInstancesDictionary::List DragonInstancesDictionary::FindByRarity(Rarity rarity) {
  return FilterBy([rarity](const DragonInstance& dragon) { return dragon.BaseModelRef->Rarity == rarity; });
}

DragonInstancesDictionary::List DragonInstancesDictionary::FindByMinRarity(Rarity rarity) {
  return FilterBy([rarity](const DragonInstance& dragon) { return dragon.BaseModelRef->Rarity <= rarity; });
}

DragonInstance* DragonInstancesDictionary::GetRandomDragon(const List& excludeDragons) {
  const List candidates = FilterBy([&excludeDragons](const DragonInstance& dragon) {
    return std::ranges::none_of(excludeDragons, [&dragon](const DragonInstance* excluded) {
      return excluded && excluded->Equals(dragon);
    });
  });
  if (candidates.empty()) return nullptr;
  return Engine::At(candidates, Model::Base::DrawIndex(static_cast<int>(candidates.size())));
}

bool EggInstance::Equals(const BaseInstance& other) const {
  const auto* egg = dynamic_cast<const EggInstance*>(&other);
  if (!egg) return BaseInstance::Equals(other);
  return DragonInstanceRef && egg->DragonInstanceRef && DragonInstanceRef->Equals(*egg->DragonInstanceRef);
}

std::string EggInstance::ToString() const {
  return Format("{0}, DragonType: {1}", "KT.Model.User.Dragons.EggInstance",
                Engine::Require(DragonInstanceRef)->BaseModelRef->Type);
}

}  // namespace KT::Model::User::Dragons

namespace KT::Model::Game::Dragons {

float DragonGoldCost::GetGoldCost(const Model::User::Dragons::DragonInstance& dragonInstance) const {
  return GetGoldCost(dragonInstance.Level, Engine::Require(dragonInstance.BaseModelRef)->Rarity);
}

}  // namespace KT::Model::Game::Dragons

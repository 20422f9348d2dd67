#include "game/model/levels/XPModel.h"

namespace KT::Model::Game {

using Rarity = XPRewardData::Rarity;

XPRewardData::XPRewardData(int level, int xpCommon, int xpRare, int xpEpic, int xpLegendary)
    : Level(level),
      UnitXPByRarity{{Rarity::Common, xpCommon},
                     {Rarity::Rare, xpRare},
                     {Rarity::Epic, xpEpic},
                     {Rarity::Legendary, xpLegendary}} {}

Rarity XPRewardData::GetRarity(std::string_view nameRarity) {
  if (nameRarity == kRareKey) return Rarity::Rare;
  if (nameRarity == kEpicKey) return Rarity::Epic;
  if (nameRarity == kLegendaryKey) return Rarity::Legendary;
  return Rarity::Common;
}

int XPRewardDataCollection::GetXPByRarity(int level, Rarity rarity) const {
  const XPRewardData* row = GetXPByLevel(level);
  if (!row) return 0;
  const auto found = row->UnitXPByRarity.find(rarity);
  return found == row->UnitXPByRarity.end() ? 0 : found->second;
}

int XPModel::GetXPRewardForCards(int level, Rarity rarity) const {
  return XPCards.GetXPByRarity(level, rarity);
}

int XPModel::GetXPRewardForHabitat(int level) const {
  return XPRewardHabitats.GetXPByRarity(level, Rarity::Common);
}

}  // namespace KT::Model::Game

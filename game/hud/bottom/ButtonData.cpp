/*
 * Decides whether a button fits a tutorial's description, and how full a building's bar is. Each
 * override adds its own keys and then defers to the base, which compares the type's name.
 */
#include "game/hud/bottom/ButtonData.h"

#include "framework/attributes/AttrDic.h"
#include "game/model/dragons/DragonModel.h"
#include "game/player/cards/DragonInstance.h"

namespace KT::BuildMap::UI::HUD::Controllers {
namespace {

using Quarrow::Attributes::AttrDic;

bool Names(const AttrDic* data, const char* key) {
  return data && data->ContainsKey(key);
}

/// What the description doesn't name may be anything.
bool Allows(const AttrDic* data, const char* key, std::string_view value) {
  return !Names(data, key) || data->GetValue(key)->ToString() == value;
}

}  // namespace

bool ButtonData::MatchesWithData(const AttrDic* data) const {
  return Allows(data, "Type", Engine::GetEnumName(ButtonType));
}

bool NamedButtonData::MatchesWithData(const AttrDic* data) const {
  // Allows alone would accept a description without an `ActionId`, so the key is also required
  // here.
  return Names(data, "ActionId") && Allows(data, "ActionId", ActionId) && ButtonData::MatchesWithData(data);
}

bool DragonButtonData::MatchesWithData(const AttrDic* data) const {
  if (Names(data, "DragonInstanceId") && data->GetValue("DragonInstanceId")->ToInt() != DragonInstance->Id)
    return false;
  return Allows(data, "DragonCreatureType", DragonInstance->BaseModelRef->Type) &&
         ButtonData::MatchesWithData(data);
}

bool EggButtonData::MatchesWithData(const AttrDic* data) const {
  return Allows(data, "DragonType", DragonModel->Type) && ButtonData::MatchesWithData(data);
}

float BuildingProgress::GetShare(double now) const {
  // Guards the division below against a zero or negative span.
  if (EndTS <= StartTS) return 0;
  const double left = std::max(0.0, static_cast<double>(EndTS) - now) / static_cast<double>(EndTS - StartTS);
  // From 100 to 200 with a start share of 0.2, at 150 half the time is left: 0.2 + 0.8 * 0.5 =
  // 0.6. After the end it stays at 1.
  return StartProgress + (1 - StartProgress) * static_cast<float>(1 - left);
}

}  // namespace KT::BuildMap::UI::HUD::Controllers

#include "game/ui/cards/VuzazozuzarDetailStatPresenter.h"

#include "framework/core/Log.h"
#include "framework/core/text/ColorExtension.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/cards/UnitUtils.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/player/cards/UnitBaseInstance.h"
#include "game/player/cards/UnitCardData.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/helpers/Extensions.h"
#include "game/ui/tooltips/TooltipRequests.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Vuzazozuzar::Presenters {
namespace {

namespace UnitUtils = Model::Game::User::UnitUtils;
using Model::Game::Dragons::DragonAbilitiesModel;
using Model::User::DragonModel;
using Stat = VuzazozuzarDetailStatPresenter::EUnitStatType;

ENGINE_REGISTER([] {
  Engine::Register<VuzazozuzarDetailStatPresenter>(
      "KT.BuildMap.UI.Vuzazozuzar.Presenters.VuzazozuzarDetailStatPresenter");
});

bool IsOneOf(Stat stat, std::initializer_list<Stat> stats) {
  return std::ranges::find(stats, stat) != stats.end();
}

bool NamesOtherDragons(Stat stat) {
  return IsOneOf(stat, {Stat::StartLevel, Stat::PartyDragonSpawned, Stat::DragonSpawned});
}

const DragonAbilitiesModel* FindEntry(Stat stat) {
  const auto& entries = ServiceLocator::GetGameData()->GetZIZCombat().ZIZDetailStatsIcons;
  const auto found =
      std::ranges::find(entries, Engine::GetEnumName(stat), &DragonAbilitiesModel::BehaviourKey);
  return found == entries.end() ? nullptr : &*found;
}

}  // namespace

bool VuzazozuzarDetailStatPresenter::IsTime() const {
  using enum EUnitStatType;
  return IsOneOf(_stat, {HealTime, ChargeTime, FreezeTime, SpawnTime, StunTime, Duration, ExitTime, LifeCycle,
                         RechargeTime, RechargeDelay, ProductionTime, SpellDuration, SpellDurationCastle});
}

std::size_t VuzazozuzarDetailStatPresenter::ShowStats(std::span<VuzazozuzarDetailStatPresenter* const> rows,
                                                      std::span<const std::string> names, const Card& unit,
                                                      int unitLevel, bool showIncrement,
                                                      const std::vector<Card>& childrenUnit) {
  std::size_t filled = 0;
  int partyIndex = 0;
  for (const std::string& name : names) {
    if (filled == rows.size()) break;
    const auto stat = Engine::FindEnum<Stat>(name);
    if (!stat) {
      LOG_E("There is no stat \"" + name + "\"");
      continue;
    }
    rows[filled]->_partyGroupIndex = partyIndex;
    rows[filled++]->ShowStatInfo(*stat, unit, unitLevel, showIncrement, childrenUnit);
    if (*stat == Stat::PartyDragonSpawned) partyIndex++;
  }
  return filled;
}

void VuzazozuzarDetailStatPresenter::ShowStatInfo(EUnitStatType stat, Card baseUnit, int unitLevel,
                                                  bool showIncrement, const std::vector<Card>& childrenUnit) {
  _stat = stat;
  _level = unitLevel;
  _showsIncrement = showIncrement;
  _parentUnit = Engine::Require(baseUnit);
  if (!childrenUnit.empty()) {
    _childrenUnit = childrenUnit;
    const auto* child = dynamic_cast<const DragonModel*>(childrenUnit.front()->UnitModel);
    if (child && NamesOtherDragons(stat)) _level = unitLevel + child->GetBehaviorSetModel().StartLevel - 1;
  }
  const DragonAbilitiesModel* entry = FindEntry(stat);
  if (!entry) return;

  const Model::User::UnitBaseModel& model = *Engine::Require(baseUnit->UnitModel);
  std::string value;
  if (stat == Stat::PartyGroup || stat == Stat::PartyDragonSpawned) {
    ShowPartyMember(*entry);
    value =
        UnitUtils::GetPartyStatStr(stat, dynamic_cast<const DragonModel&>(model), _partyGroupIndex, _level);
  } else {
    if (_title) _title->SetText(UnitUtils::GetBaseStatName(*entry));
    value = UnitUtils::GetStatStr(stat, model, _level);
  }
  const bool isAtMax = baseUnit->UnitInstance && baseUnit->UnitInstance->IsMaxLevel();
  const std::string increase = showIncrement && !isAtMax ? MeasureIncrease() : std::string();
  if (_value) _value->SetText(increase.empty() ? value : value + "  [00FF06FF]" + increase + "[-]");
  SetActiveIfThere(_readyToUpgrade, !increase.empty());
  ShowSkillInfo(*entry);
  SetActiveIfThere(_infoBtn, NamesOtherDragons(stat));
}

void VuzazozuzarDetailStatPresenter::ShowPartyMember(const DragonAbilitiesModel& entry) {
  if (!_title) return;
  const auto& party = dynamic_cast<const DragonModel&>(*_parentUnit->UnitModel);
  const DragonModel* member = ServiceLocator::GetGameData()->GetDragons().FindByCreatureType(
      party.GetDragonBehaviorParty(_partyGroupIndex));
  if (!member) return;
  const Card card = Make<Model::User::UnitCardData>();
  card->UnitModel = member;
  card->Level = _level;
  _childrenUnit = {card};
  _title->SetText(UnitUtils::GetPartyBaseStatName(entry, *member));
}

std::string VuzazozuzarDetailStatPresenter::MeasureIncrease() {
  const auto measure = [this](Stat stat, int level) {
    const Fix64 value = UnitUtils::GetStat(stat, *_parentUnit->UnitModel, level);
    return IsTime() ? UnitUtils::RoundSeconds(value) : Fix64::Round(value);
  };
  StatValue = measure(_stat, _level);
  IncrementStat = measure(_stat, _level + 1) - StatValue;
  StatValue2 = IncrementStat2 = 0;
  if (IncrementStat == 0) return {};
  if (_stat == Stat::DPS && measure(Stat::DPSMax, _level) > 0) {
    StatValue2 = measure(Stat::DPSMax, _level);
    IncrementStat2 = measure(Stat::DPSMax, _level + 1) - StatValue2;
  }

  std::string text = IncrementStat > 0 ? "+" : "";
  text += IsTime()
              ? Localize("HUD_VUZAZOZUZAR_UNIT_ATTACK_SPEED_S_KEY",
                         LocalizeDecimals(Quarrow::Utils::ToText(static_cast<float>(IncrementStat), "0.#")))
              : std::to_string(static_cast<int>(IncrementStat));
  return IncrementStat2 > 0 ? text + "-" + std::to_string(static_cast<int>(IncrementStat2)) : text;
}

void VuzazozuzarDetailStatPresenter::ShowSkillInfo(const DragonAbilitiesModel& dragonAbility) {
  if (_spriteSkill) _spriteSkill->SetSprite(dragonAbility.Icon);
  if (_spriteSkillBackground)
    _spriteSkillBackground->SetColor(
        Quarrow::Render::ColorExtension::HexToColor(dragonAbility.ColorBackground));
}

void VuzazozuzarDetailStatPresenter::ShowStatInfoForced(const std::string& key) {
  if (_title) _title->SetText(Localize(key));
  if (_value) _value->SetText({});
}

void VuzazozuzarDetailStatPresenter::OnInfoButtonTouch() {
  if (_childrenUnit.empty()) return;
  ShowTooltipUnitStats request;
  request.ParentDragonCardData = _parentUnit;
  request.DragonCardData = _childrenUnit;
  request.Level = _level;
  request.ShowsIncrement = _showsIncrement;
  request.ParentTransform = _infoBtn;
  Raise(request);
}

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Presenters

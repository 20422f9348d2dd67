/*
 * Chooses what a cast spell does. AddEffect takes a card, looks its row's behaviour set up in
 * kEffects and calls the entry's Add, which attaches one behaviour to the spell. The numbers for
 * it come from the card's level, its row, the shared constants and the spell's model, gathered by
 * small helpers so that similar spells read them alike. GetSpellEffects exposes the names in the
 * same table.
 */
#include "game/battle/units/CardTables.h"
#include "game/battle/units/spells/EarthSpikes.h"
#include "game/battle/units/spells/SpellAreas.h"
#include "game/battle/units/spells/ThrownSpells.h"

namespace Game::DeterministicBattle::Controller {

namespace {

// One row of the table. Add is a plain function pointer, so a lambda placed here must capture
// nothing; whatever it needs has to come through the card.
struct Effect {
  std::string_view BehaviorSet;
  void (*Add)(const SpellCard& card);
};

// Choose takes the value against a castle first and the one against the board second; swapping
// them would still compile.
Fix64 GetDamage(const SpellCard& card) {
  return card.Choose(card.Level.SpellAttackCastle, card.Level.SpellAttack);
}

// The offset widens the configured range by a constant of the spell's kind. Callers that want the
// bare range pass 0.
int GetRange(const SpellCard& card, int offset) {
  return card.Spell->GetModel()->GetRange() + offset;
}

int GetRangeY(const SpellCard& card) {
  return card.Spell->GetModel()->GetRangeY();
}

// Delay stays at its default here; a spell that starts late sets it on its own copy, as Zap does.
SpellArea GetArea(const SpellCard& card) {
  return {.Range = GetRange(card, card.Constants.SpellOffset),
          .RangeY = GetRangeY(card),
          .Duration = card.Choose(card.Level.SpellDurationCastle, card.Level.SpellDuration)};
}

SpellFlight GetFlight(const SpellCard& card, const Fix64Vector& playerPosition,
                      const Fix64Vector& enemyPosition, int firingAngle) {
  // The start depends on the side of the caster: the player position serves the left side, the
  // enemy position the other. The firing angle is handed on even for straight flights, where Throw
  // does not read it.
  const BattleSpellModel& model = *card.Spell->GetModel();
  return {.Start = model.GetTeam()->IsLeftsidePlayer() ? playerPosition : enemyPosition,
          .Speed = int(model.GetSpeed()),
          .IsLinear = card.Row.LinearBehaviour,
          .FiringAngle = firingAngle};
}

void AddFireball(const SpellCard& card) {
  const ZIZConstantsModel& constants = card.Constants;
  card.Add<FireballSpellBehaviourController>(
      GetDamage(card), GetRange(card, constants.SpellOffset), GetRangeY(card),
      GetFlight(card, constants.FireballPlayerPosition, constants.FireballEnemyPosition,
                constants.FireballFiringAngle));
}

void AddArrows(const SpellCard& card) {
  const ZIZConstantsModel& constants = card.Constants;
  // The damage is cut to a whole number here, unlike that of a fireball. ArrowsAndSpikesNumber
  // ends up as the lanes covered in a volley at a castle, ArrowsAndSpikesPerTile as the arrows for
  // each tile.
  card.Add<ArrowsSpellBehaviourController>(
      int(GetDamage(card)), GetRange(card, constants.SpellOffset), GetRangeY(card),
      GetFlight(card, constants.ArrowsPlayerPosition, constants.ArrowsEnemyPosition,
                constants.ArrowsFiringAngle),
      constants.ArrowsAndSpikesNumber, constants.ArrowsAndSpikesPerTile);
}

/// What carries out the spells of a behaviour set. All others are fireballs.
constexpr Effect kEffects[] = {
    // ---- thrown ----
    {"Arrows", AddArrows},
    {"EarthSpikesArrows", AddArrows},
    {"FreeSpawn",
     [](const SpellCard& card) {
       const ZIZConstantsModel& constants = card.Constants;
       const GameData& data = card.Spell->GetMap().GetGameData();
       // The level of the spell's card decides the level of the spawned unit, through StartLevel.
       card.Add<FreeSpawnSpellBehaviourController>(
           GetRange(card, 0),
           GetFlight(card, constants.FreeSpawnPlayerPosition, constants.FreeSpawnEnemyPosition,
                     constants.FreeSpawnFiringAngle),
           FindDragonCard(data, card.Row.DragonSpawned), card.Level.StartLevel);
     }},
    {"Stone",
     [](const SpellCard& card) {
       // Without a duration the spell gets no behaviour at all, not even the fireball, because the
       // entry was found. It has no use for GetFlight either, as a stone starts above its own
       // target.
       if (card.Level.SpellDuration <= 0) return;
       card.Add<StoneSpellBehaviourController>(
           GetRange(card, card.Constants.SpellStoneOffset), GetRangeY(card),
           StoneSpellBehaviourController::Stone{.Speed = int(card.Spell->GetModel()->GetSpeed()),
                                                .PushTime = card.Row.Time1,
                                                .PushDistance = card.Row.Distance,
                                                .Health = card.Level.HP,
                                                .Duration = card.Level.SpellDuration});
     }},

    // ---- on the board for a while ----
    {"EarthSpikes",
     [](const SpellCard& card) {
       // The damage is read straight from the level, so a castle target makes no difference to it
       // here.
       card.Add<EarthSpikesSpellBehaviourController>(EarthSpikesSpellBehaviourController::Spikes{
           .Damage = card.Level.SpellAttack,
           .Range = GetRange(card, card.Constants.SpellOffset),
           .Amount = card.Row.Group,
           .DelayTime = card.Row.Time1,
           .AnimationTimeUp = card.Constants.EarthSpikesTimeUp,
           .AnimationTimeDown = card.Constants.EarthSpikesTimeDown,
           .SlowFactor = card.Row.BoostFactor});
     }},
    {"Rage",
     [](const SpellCard& card) {
       card.Add<RageSpellBehaviourController>(GetArea(card), card.Row.BoostFactor, card.Row.BoostFactor,
                                              card.Row.ExitTime);
     }},
    {"Rejuvenation",
     [](const SpellCard& card) {
       // As with the stone, no duration means no behaviour.
       if (card.Level.SpellDuration <= 0) return;
       card.Add<RejuvenationSpellBehaviourController>(
           SpellArea{.Range = GetRange(card, 0), .Duration = card.Level.SpellDuration}, card.Row.Distance,
           card.Level.HP);
     }},
    {"Tornado",
     [](const SpellCard& card) {
       // Built by hand instead of with GetArea, since the tornado has an offset of its own and one
       // duration for both kinds of target.
       const SpellArea area{.Range = GetRange(card, card.Constants.TornadoOffset),
                            .RangeY = GetRangeY(card),
                            .Duration = card.Level.SpellDuration};
       card.Add<TornadoSpellBehaviourController>(area, card.Level.SpellAttack, card.Row.Time1,
                                                 card.Constants.TornadoInitialSpeed,
                                                 card.Constants.TornadoAccelerationSpeed);
     }},
    {"Venom",
     [](const SpellCard& card) {
       card.Add<VenomSpellBehaviourController>(GetArea(card), GetDamage(card), card.Row.Time1,
                                               card.Row.ExitTime);
     }},
    {"Zap",
     [](const SpellCard& card) {
       SpellArea area = GetArea(card);
       // Against a castle the zap strikes without delay.
       area.Delay = card.Choose(0, card.Constants.ZapDelayTime);
       card.Add<ZapSpellBehaviourController>(area, GetDamage(card));
     }},
};

}  // namespace

void AddEffect(const SpellCard& card) {
  // The name must match exactly, case included, and the first match wins. A misspelt set in the
  // configuration therefore raises no error but turns into a fireball.
  const auto found = std::find_if(std::begin(kEffects), std::end(kEffects), [&card](const Effect& effect) {
    return effect.BehaviorSet == card.Row.BehaviorSet;
  });
  (found != std::end(kEffects) ? found->Add : AddFireball)(card);
}

// The views point to string literals, so they outlive the returned vector. The fallback has no
// name of its own and is not listed.
std::vector<std::string_view> GetSpellEffects() {
  std::vector<std::string_view> names;
  for (const auto& entry : kEffects) names.push_back(entry.BehaviorSet);
  return names;
}

}  // namespace Game::DeterministicBattle::Controller

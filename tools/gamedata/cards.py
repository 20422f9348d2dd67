"""Makes the sheets of the battle from the tables of cards, one row a card."""

from tables import by_name, check_names, key, settings

RARITIES = ("Common", "Rare", "Epic", "Legendary")
ELEMENTS = ("Fire", "Ice", "Water", "Earth", "Storm", "Moon")

# These abilities measure from centre to centre where the dragon itself stops by the edges. A body below 0 makes
# it step close enough.
MEASURED_FROM_CENTRES = {"Electrode", "Fugu", "Healer", "Stalker", "Tesla"}
WIDEST_BODY = 22

# What a card's screen shows besides the stats that all cards have, in the order of their worth.
ABILITY_STATS = (
    "DragonSpawned", "HealAmount", "DeathDamage", "ExplosionDamage", "RollingDamage", "DamageCap", "HP2", "Damage",
    "FreezeFactor", "FreezeTime", "StunTime", "HealTime", "ChargeTime", "PullRange", "Pushback",
    "SpellDuration", "BoostFactor", "ShieldHP", "RechargeAmount", "RechargeTime", "ProductionTime", "SpawnTime")

# These are shown in whole tiles, so a shorter one would read as none.
DISTANCES = ("PullRange", "Pushback")
TILE = 100
LONGEST_BITE = 40


def asset(kind, card):
    """Towers are drawn under their type, dragons and spells under their name."""
    return f"{kind}_{card['Type' if kind == 'TWR' else 'Name'].replace(' ', '')}_01"


# Weapons that go on until they are stopped. Their sounds loop.
STEADY_WEAPONS = {"MachineGun": "SteadyShots", "Inferno": "SteadyRay", "Helishark": "SteadyRay", "Pyro": "SteadyFlame"}

# Spells whose sounds have their names, and not those of their elements.
SPELLS_WITH_SOUNDS = {"EmberRain", "FallingMenhir", "Thunderclap"}


def sounds(kind, card):
    sound = card["Type" if card["Type"] in SPELLS_WITH_SOUNDS else "Element"]
    return {"Attack_sound": STEADY_WEAPONS.get(card.get("Behaviour"), f"{sound}Attack"), "Attack_impact_sound": f"{sound}Impact",
            "Spawn_sound": f"{kind}Spawn"}


def dragon_sounds(card):
    """Small, middle and large dragons have voices of their own, which are heard when they come and when they bite."""
    size = (card["Size"] >= 0.9) + (card["Size"] >= 1.3)
    found = sounds("Dragon", card) | {"Spawn_sound": ("SmallDragonSpawn", "DragonSpawn", "LargeDragonSpawn")[size]}
    if card["Range"] <= LONGEST_BITE and "ExplodeType" not in card.get("Ability", ""):
        found["Attack_sound"] = ("BiteAttack", "ClawAttack", "PawAttack")[size]
    return found


class Cards:
    def __init__(self, dragons, spells, towers, traits, effects, sheets):
        self.dragons, self.spells, self.towers = dragons, spells, towers
        self.traits = by_name(traits, "Trait")
        self.effects = {row.pop("Of"): row for row in effects}
        self.growth = by_name(sheets["combat"]["progression_stats"], "Rarity")
        levels = sheets["cards"]["levelup_cards"]
        # The last level is the one after which a level-up costs nothing.
        self.last_level = {rarity: max(i for i, row in enumerate(levels) if row[rarity.lower()]) + 1
                           for rarity in RARITIES}
        self.leagues = [league["league_id"] for league in sheets["leagues"]["leagues"]]
        self.arenas = [league["battle_scene_asset_bundle"] for league in sheets["leagues"]["leagues"]]
        for cards in (dragons, spells, towers):
            check_names(cards, "Rarity", RARITIES)
            check_names(cards, "Element", ELEMENTS)
            check_names(cards, "League", range(1, len(self.leagues) + 1))
        check_names(towers, "Tier", [level["AllianceLevel"] for level in sheets["alliances"]["alliance_level"]])
        check_names(dragons, "Lanes", range(1, 5))
        check_names(dragons, "Moves", ("Ground", "Flying"))
        check_names(dragons, "Targets", ("Ground", "Flying", "All", "Castle"))
        check_names(dragons, "Traits", self.traits)
        for dragon in dragons:
            if 0 in (dragon["Health"], dragon["Every"]):
                raise SystemExit(f"{dragon.place}: neither Health nor Every can be 0")
            # Those without an ability have their type in its place, so no test would miss this one in the game.
            if dragon.get("Behaviour") == dragon["Type"]:
                raise SystemExit(f"{dragon.place}: Behaviour can't be the Type, too. Give the ability another name, or "
                                 "leave it empty for a dragon that has none")
        self.detail_stats = []

    def sheet(self):
        """The tables of the battle that follow from the cards."""
        return {
            "DragonsCombat": [self.dragon(card, number) for number, card in enumerate(self.dragons, 1)],
            "DragonBehaviourMatrix": [self.dragon_behaviour(card) for card in self.dragons],
            "SpellCombat": [self.spell(card, number) for number, card in enumerate(self.spells, 1)],
            "SpellBehaviourMatrix": [self.spell_behaviour(card) for card in self.spells],
            "SpellsLevel": [row for card in self.spells for row in self.spell_levels(card)],
            "DefensesCombat": [self.tower(card, number) for number, card in enumerate(self.towers, 1)],
            "DefensesBehaviourMatrix": [self.tower_behaviour(card) for card in self.towers],
            "DefensesLevel": [row for card in self.towers for row in self.tower_levels(card)],
            "combat_detail_stats": self.detail_stats,
        }

    def decks(self, rows):
        """The computer's decks, and the arenas in which it plays them."""
        leagues = {card["Type"]: card["League"] for card in [*self.dragons, *self.spells] if "League" in card}
        decks = {}
        for row in rows:
            deck = [row[f"Card{number}"] for number in range(1, 9)]
            for card in deck:
                if leagues.get(card, len(self.leagues) + 1) > row["From"]:
                    raise SystemExit(f"{row.place}: no card '{card}' is found up to island {row['From']}")
            if decks.setdefault(row["Deck"], deck) is not deck:
                raise SystemExit(f"{row.place}: another deck has the name {row['Deck']}")
        return {"forced_deck": [dict(zip(decks, places)) for places in zip(*decks.values())],
                "decks_params": [{"deck": row["Deck"], "scene": arena}
                                 for row in rows for arena in self.arenas[row["From"] - 1:row["To"]]]}

    def max_levels(self):
        return [{"Key": f"{rarity}CardMaxLevel", "Value": level} for rarity, level in self.last_level.items()]

    def name(self, kind, card):
        """The keys of a card's name and description."""
        return key(card["Name"], kind, card["Type"], "NAME"), key(card["Does"], kind, card["Type"], "DESCRIPTION")

    def league(self, card):
        return self.leagues[card.get("League", 1) - 1]

    def grown(self, card, first, level):
        return round(first * (self.growth[card["Rarity"]]["AttackFactor"] / 100) ** (level - 1))

    def show(self, card, stats, row):
        shown = stats + [stat for stat in ABILITY_STATS
                         if stat in row and stat not in stats and not (stat in DISTANCES and row[stat] < TILE)]
        self.detail_stats.append({"ID": card["Type"], "StatsShown": ",".join(shown[:10])})

    def effects_of(self, card, *names):
        """The effects of all that these names stand for, in the look of the card's element."""
        found = {}
        for name in names:
            found |= self.effects.get(name, {})

        def effect(word):
            return word if "_" in word else f"PFX_{card['Element']}{word}_01"

        return {column: ",".join(map(effect, words.split(","))) for column, words in found.items()}

    # ---- dragons ----

    def traits_of(self, card):
        count = card.get("Count", 1) * card.get("Lanes", 1)
        found = [card["Moves"], "Ranged" if card.get("Ranged") else "Melee"]
        found += [trait for trait, holds in (("Swarm", count >= 3), ("Tank", card["Health"] >= 1000 and count == 1),
                                             ("Siege", card["Targets"] == "Castle")) if holds]
        return found + [trait for trait in card.get("Traits", "").split(",") if trait]

    def against(self, traits, grade):
        """The traits that a dragon answers that well."""
        return ",".join(trait for trait, row in self.traits.items()
                        if set(row.get(grade, "").split(",")) & set(traits))

    def dragon(self, card, number):
        traits = self.traits_of(card)
        roles = dict.fromkeys(self.traits[trait]["Role"] for trait in traits if "Role" in self.traits[trait])
        partners = dict.fromkeys(word for trait in traits for word in self.traits[trait].get("Partners", "").split(",")
                                 if word)
        threat = (card["Cost"] + 1) // 2
        size = card["Size"]
        # Figures stand larger than life, the small ones most, so that a phone shows what they are. In a battle they
        # are largest, and at home those that share a nest leave each other room.
        battle_scale = round(1.55 + 0.42 * size, 2)
        is_crowd = card.get("Count", 1) * card.get("Lanes", 1) > 2
        home_scale = round((1.1 + 0.32 * size) * (0.82 if is_crowd else 1), 2)
        # The views divide it by the figure's size.
        shadow = round(1.3 * size * home_scale * home_scale, 2)
        body = -WIDEST_BODY if card.get("Behaviour") in MEASURED_FROM_CENTRES else round(12 * size)
        return {
            "Id": card["Id"], "DragonID": card["Type"], "League": self.league(card),
            "ShowUnit": "League" in card, "Rarity": card["Rarity"], "Number": number,
            "IsRanged": "Ranged" in card, "Radius": 25 * body + (body < 0), "Weight": round(10 * size * size) + 1,
            "ManaCost": card["Cost"], "FirstAttackSpeed": card["Windup"],
            "Behavior": card.get("Behaviour", card["Type"]), "Role": ",".join(roles), "Properties": ",".join(traits),
            "GreatAgainst": self.against(traits, "Great"), "GoodAgainst": self.against(traits, "Good"),
            "OKAgainst": self.against(traits, "OK"),
            # The kinds of dragons that make a poor answer to this one: those that it answers best itself.
            "PoorAgainst": self.against(traits, "Great"),
            "ThreatSolo": threat, "ThreatGroup": threat + 1,
            "MultiLaneThreat": threat if card.get("Lanes", 1) > 1 else 0, "Combos": ",".join(partners),
            "HealthbarOffsetX": 0, "HealthbarOffsetY": 8, "HealthSize": 1 + (size >= 0.8) + (size >= 1.3),
            "BattleFlyingHeight": 2.0 if card["Moves"] == "Flying" else 0, "ShadowSize": f"{shadow},{shadow}",
            "BattleSize": battle_scale, "HabitatSize": home_scale, "BattleOffsetX": "", "BattleOffsetY": ""}

    def dragon_behaviour(self, card):
        row = {
            "Behavior": card.get("Behaviour", card["Type"]), "Group": card.get("Count", 1),
            "VerticalGroupDragons": card.get("Lanes", 1), "StartLevel": 1, "Movement": card["Moves"],
            "Targeting": card["Targets"], "Damaging": "All" if card["Targets"] == "Castle" else card["Targets"],
            "DeployTime": 1000, "HP": card["Health"], "Attack": card["Hit"], "AttackCastle": card["Castle"],
            "Speed": card["Speed"], "AttackSpeed": card["Every"], "Range": card["Range"],
            "DPS": str(round(card["Hit"] * 1000 / card["Every"])), "LevelMP": self.growth[card["Rarity"]]["AttackFactor"],
            "TypeLoc": f"TYPE_{card['Element']}_DRAGON_KEY".upper(),
            "MovementLoc": f"MOVES_{card['Moves']}_KEY".upper(),
            "TargetingLoc": f"TARGETS_{card['Targets']}_KEY".upper(),
            "RangeLoc": str(round(card["Range"] / 100, 1)) if "Ranged" in card else "MELEE_NAME_KEY"}
        row |= settings(card, "Ability")
        row |= self.effects_of(card, "Dragon", "Dragon Ranged" if "Ranged" in card else "", f"Dragon {row['Behavior']}")
        if "HitSegment" in row:
            row["AreaSizeLoc"] = str(round(row["HitSegment"] / 50, 1))
        stats = ["HP", "DPS", "AttackSpeed", "TargetingLoc", "MovementLoc", "RangeLoc"]
        if "PartyBehavior" in row:
            # Each pair of rows tells of the next member of the party.
            members = len(row["PartyBehavior"].split(","))
            stats = ["PartyGroup", "PartyDragonSpawned"] * members + ["TargetingLoc", "MovementLoc"]
        elif row["Group"] * row["VerticalGroupDragons"] > 1 and "League" in card:
            # How many come of those that are no card is told by the card that brings them.
            stats.append("Group")
        if row["Behavior"] == "Healer":
            # What it does to its friends is no damage.
            stats = ["HP", "HealAmount", "TargetingLoc", "MovementLoc", "RangeLoc"]
        if "OnCastleContact" in row or "TargetType" in row:
            # Its blast there is what it is played for.
            stats.append("CastleDamage")
        if "DragonSpawned" in row:
            # The card's screen finds the followers among the dragons that are loaded with it.
            row.setdefault("FxLoadDragon", row["DragonSpawned"])
        self.show(card, stats, row)
        return row

    def shown_dragon(self, card):
        """What the map and the card screens need of a dragon."""
        name, description = self.name("DRAGON", card)
        return {"Id": card["Id"], "FriendlyNameKey": name, "TrackingName": card["Type"],
                "Pathfile": asset("DRG", card), "DragonDescription": description, "BuildingType": "Habitat",
                "Charge_sound": "DragonCharge"} | dragon_sounds(card)

    # ---- spells ----

    def spell(self, card, number):
        name, description = self.name("SPELL", card)
        return {
            "Id": card["Id"], "SpellID": card["Type"], "Rarity": card["Rarity"], "ShowUnit": True,
            "League": self.league(card), "Level": 1, "SpellNameKey": name, "SpellDescriptionKey": description,
            "ScaleUnitBuildmap": 0.7, "AssetSpellBuildmapName": asset("SPL", card) + "_view", "Number": number,
            "Behavior": card["Behaviour"], "ManaCost": card["Cost"], "AI_Number_Condition": card["Crowd"],
            "AI_Value_Condition_Min": card["LeastValue"], "AI_Value_Condition_Max": card["MostValue"],
            "SpellName": card["Type"]} | sounds("Spell", card)

    def spell_behaviour(self, card):
        area = f"{card['Tiles']}x{card['Lanes']}"
        # A whirlwind looks different on the outer lanes.
        looks = ("", "_Edge") if card["Behaviour"] == "Tornado" else ("",)

        def each_look(name):
            return ",".join(name + look for look in looks)

        row = {
            "Behavior": card["Behaviour"], "ProjectileSpeed": card["Speed"], "Targeting": card["Targets"],
            "TargetingCastle": card["Castle"], "HitSegment": 50 * card["Tiles"], "HitSegmentY": 50 * card["Lanes"],
            "DeployTime": 500, "AttackFX": each_look(asset("SPL", card)),
            "SpellAreaFX": each_look(f"PRP_SpellArea_{area}_01"),
            "DeployAreaFX": each_look(f"PRP_DeployArea_{area}_01"), "AreaSizeLoc": area,
            "TargetingLoc": f"TARGETS_{card['Targets']}_KEY".upper(),
            "TypeLoc": f"TYPE_{card['Element']}_SPELL_KEY".upper(),
            "CastleEffectLoc": f"CASTLE_SPELL_{card['Castle']}_KEY".upper()}
        row |= settings(card, "Ability") | self.effects_of(card, "Spell", f"Spell {card['Behaviour']}")
        columns = (("Attack", "SpellAttack"), ("CastleAttack", "SpellAttackCastle"), ("Health", "HP"),
                   ("Duration", "SpellDuration"), ("CastleDuration", "SpellDurationCastle"))
        stats = [stat for column, stat in columns if column in card]
        stats += ["StartLevel"] * (card["Behaviour"] == "FreeSpawn")
        self.show(card, (list(RARITIES) if card["Behaviour"] == "Mirror" else stats) + ["TargetingLoc", "AreaSizeLoc"],
                  {"BoostFactor": None} if card["Behaviour"] == "Rage" else {})
        return row

    def spell_levels(self, card):
        # A spell that neither hurts nor heals grows by lasting longer.
        is_lasting = not card.get("Attack") and "Health" not in card
        for level in range(1, self.last_level[card["Rarity"]] + 1):
            row = {"Behavior": card["Behaviour"], "Level": level, "StartLevel": level}
            for column, name in (("Attack", "SpellAttack"), ("CastleAttack", "SpellAttackCastle"), ("Health", "HP")):
                if column in card:
                    row[name] = self.grown(card, card[column], level)
            for column, name in (("Duration", "SpellDuration"), ("CastleDuration", "SpellDurationCastle")):
                if column in card:
                    row[name] = card[column] + (card[column] * (level - 1) // 20 if is_lasting else 0)
            yield row

    # ---- towers ----

    def tower(self, card, number):
        name, description = self.name("TOWER", card)
        return {
            "Id": card["Id"], "TowerID": card["Type"], "Rarity": card["Rarity"], "ShowUnit": True,
            "League": self.league(card), "AllianceTier": card["Tier"], "Level": 1, "TowerNameKey": name,
            "TowerDescriptionKey": description, "FirstAttackSpeed": card.get("Windup", 0),
            "ProjectileSpeed": card.get("Projectile", 0), "FiringAngle": card.get("Angle", 0), "Number": number,
            "Behavior": card["Behaviour"], "AssetTowerName": asset("TWR", card),
            "AssetTowerBuildmapName": asset("TWR", card), "AssetProjectileName": asset("TWR", card) + "_projectile",
            "ScaleUnitBuildmap": 0.5, "ManaCost": card["Cost"], "DefenseName": card["Type"]} | sounds("Tower", card)

    def tower_behaviour(self, card):
        row = {
            "Behavior": card["Behaviour"], "DeployTime": 1000, "AttackSpeed": card["Every"],
            "AttackDistanceMin": card["Nearest"], "AttackDistanceMax": card["Farthest"],
            "MinTiles": card["Nearest"] // 100, "MaxTiles": card["Farthest"] // 100, "Targeting": card["Targets"],
            "TypeLoc": f"TYPE_{card['Element']}_TOWER_KEY".upper(),
            "TargetingLoc": f"TARGETS_{card['Targets']}_KEY".upper(), "RangeLoc": str(round(card["Farthest"] / 100, 1))}
        row |= settings(card, "Ability") | self.effects_of(card, "Tower", f"Tower {card['Behaviour']}")
        stats = ["DPS", "AttackSpeed", "TargetingLoc", "RangeLoc"] if "Damage" in card else []
        self.show(card, stats, row | settings(card, "Level"))
        return row

    def tower_levels(self, card):
        first = settings(card, "Level")
        for level in range(1, self.last_level[card["Rarity"]] + 1):
            row = {"Behavior": card["Type"], "Level": level, "UnitLevel": level}
            for name, amount in first.items():
                if name == "ProductionTime":
                    row[name] = round(amount * 0.97 ** (level - 1))
                elif name.endswith("Time") or name == "ProductionAmount":
                    row[name] = amount
                else:
                    row[name] = self.grown(card, amount, level)
            if "Damage" in card:
                damage = self.grown(card, 100 * card["Damage"], level)
                every = card["Every"] if "Windup" in card else 1000
                # The battle counts a tower's damage in hundredths.
                row |= {"Attack": damage, "DPS": str(round(damage * 10 / every))}
                if card["Behaviour"] == "Inferno":
                    # From its first hit to its hottest.
                    ability = settings(card, "Ability")
                    row["DPS"] += f",{round(damage * ability['MP1'] * (ability['Amount'] + 1) / 10000)}"
            yield row

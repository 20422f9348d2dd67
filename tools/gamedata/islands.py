"""Makes the sheets of the home map and of the chests: what grows with a level or from island to island."""

import math

from tables import by_name, key

def place(island, number):
    """A spot on the island; the spots fill it from the middle, like the seeds of a sunflower."""
    angle, distance = number * math.radians(137.5), 5 + 2 * math.sqrt(number)
    return {"PositionX": round(island["x_position"] + distance * math.cos(angle), 1),
            "PositionY": float(island["y_position"]),
            "PositionZ": round(island["z_position"] + distance * math.sin(angle), 1)}


class Islands:
    """Every card of the collection lives in a building with the card's own id."""

    def __init__(self, cards, homes, habitats, castle, islands):
        """The clouds that hide the islands stand over their middles."""
        self.homes = by_name(homes, "Rarity")
        self.habitats, self.castle = habitats, castle
        self.places = {}
        inhabitants = [0] * len(islands)
        for card in [*cards.dragons, *cards.spells, *cards.towers]:
            if "League" in card or "Tier" in card:
                number = card["League"] - 1 if "League" in card else card["Tier"]
                inhabitants[number] += 1
                self.places[card["Id"]] = place(islands[number], inhabitants[number]) | {"IslandId": number + 1}

    def home_of_dragon(self, card):
        if card["Id"] not in self.places:
            return {}
        home = self.homes[card["Rarity"]]
        position = {name: at for name, at in self.places[card["Id"]].items() if name != "IslandId"}
        return {"HabitatID": card["Id"], "BuildingModelID": 100 * home["Id"] + 1, **position,
                "AssetName": f"hab_{home['Name']}_01", "AssetNameLock": f"hab_{home['Name']}_locked"}

    def home_of_card(self, card):
        return {"BuildingID": card["Id"], "BuildingModelID": 10000 + card["Id"]}

    def buildings(self, cards):
        rows = [{
            "Id": 100 + level["Level"], "Name": "townhall", "Level": level["Level"], "Type": "HeadQuarter",
            "ShopNameKey": key("Castle", "BUILDING", "townhall", "NAME"),
            "DescriptionKey": key("The heart of your islands. It grows with you.",
                                  "BUILDING", "townhall", "DESCRIPTION"),
            "Thumb": f"bui_townhall_{level['Level']:02}_thumb", "Width": 5, "Height": 5,
            "PositionX": 0.0, "PositionY": 0.0, "PositionZ": 0.0, "IslandId": 1,
            "HQLevel": level["Level"],
            "ColorBackground": "#6B4B2AFF", "ColorMain": "#F2C14EFF"} for level in self.castle]
        for kind, inhabitants in (("Spell", cards.spells), ("Defense", cards.towers)):
            for card in inhabitants:
                name, description = cards.name("TOWER" if kind == "Defense" else "SPELL", card)
                asset = f"bui_{kind.lower()}_{card['Rarity'].lower()}"
                rows.append({
                    "Id": 10000 + card["Id"], "Name": f"home_of_{card['Type']}", "Level": 1, "Type": kind,
                    "AssetName": asset, "AssetNameLocked": f"{asset}_locked", "ShopNameKey": name,
                    "DescriptionKey": description, "Width": 2, "Height": 2, "HQLevel": 1, **self.places[card["Id"]]})
        return rows

    def habitat_levels(self):
        for home in self.homes.values():
            for level in self.habitats:
                gold = {name: round(level[name] * home["Gold"] / 100) for name in ("GoldPerHour", "GoldCapacity")}
                yield {
                    "Id": 100 * home["Id"] + level["Level"], "Name": home["Name"], "Level": level["Level"],
                    "Type": "Habitat", "ShopNameKey": key(home["Text"], "BUILDING", home["Name"], "NAME"),
                    "DescriptionKey": key(home["Does"], "BUILDING", home["Name"], "DESCRIPTION"),
                    "AssetName": f"hab_{home['Name']}_01",
                    "AssetNameLocked": f"hab_{home['Name']}_locked", "Thumb": f"hab_{home['Name']}_thumb", "Width": 3,
                    "Height": 3, "HQLevel": 1, "Experience": level["Xp"],
                    "BuildTime": level["BuildTime"],
                    **({"HammersCost": level["Hammers"]} if level["Hammers"] else {}), **gold,
                    "GoldProductionRate": round(gold["GoldPerHour"] / 3600, 6), "DragonAmount": 1,
                    "ColorBackground": home["Colour"], "ColorMain": home["Colour"]}

    def experience(self):
        total = 0
        rows = []
        for level in self.castle:
            total += level["Xp"]
            rows.append({"Level": level["Level"], "Xp": level["Xp"], "TotalXp": total,
                         "CastleHealth": level["CastleHealth"]})
        return {"xp": rows, "xp_habitats": [{"Level": row["Level"], "habitat": row["Xp"]} for row in self.habitats]}


CHEST_CONTENTS = {
    "gems_cost": "Gems", "min_gems": "LeastGems", "max_gems": "MostGems",
    "min_gold": "LeastGold", "max_gold": "MostGold",
    "amount_cards": "Common", "amount_rare_cards": "Rare", "amount_epic_cards": "Epic",
    "amount_legendary_cards": "Legendary"}


def chests(rows, leagues, tiers, towers):
    """The chests, and for each a table of what it holds in each league or alliance tier."""
    sheet = {"chests": [{
        "id": row["Id"], "name_id": row["NameId"], "name_key": key(row["Name"], row["NameId"], "NAME"),
        "type": row["Type"], "type_progression": row["GrowsBy"],
        "reward_types": row["Kinds"].split(","), "thumb_name": f"{row['NameId']}_thumb",
        "prefab_name": f"PRP_{row['NameId']}", "cooldown": row["Cooldown"], "open_time": row["OpenTime"],
        "spawn_sound": row["Sound"]}
        for row in rows]}
    for row in rows:
        if row["Type"] == "Alliance":
            # Alliances fill theirs level by level.
            sheet[row["NameId"]] = [
                {"alliance_tier": tier, "chest_level": level,
                 "amount_cards": round(row["Common"] * (1 + row["Growth"] / 100 * tier) * level / 3)}
                for tier in tiers for level in range(11)]
        elif row["GrowsBy"] == "ALLIANCE_TIER":
            sheet[row["NameId"]] = [{"tier_id": str(tier), **contents(row, tier)} for tier in tiers]
            # Nobody finds a legendary tower in it before the tier that unlocks the first one.
            for tier, step in zip(tiers, sheet[row["NameId"]]):
                if not any(tower["Rarity"] == "Legendary" and tower["Tier"] <= tier for tower in towers):
                    step["amount_legendary_cards"] = 0
        else:
            # New players in the training league find what the first island gives, but no rare cards.
            sheet[row["NameId"]] = [
                {"league_id": league, **contents(row, max(number - 1, 0))} for number, league in enumerate(leagues)]
            sheet[row["NameId"]][0]["amount_rare_cards"] = 0
    return sheet


def contents(row, steps):
    growth = 1 + row["Growth"] / 100 * steps
    return {name: row[column] if "gems" in name else round(row[column] * growth)
            for name, column in CHEST_CONTENTS.items()}

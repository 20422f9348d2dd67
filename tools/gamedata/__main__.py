"""Writes the practice configuration from its tables, and all texts that players read. The build runs it.

    python3 tools/gamedata ASSETS     writes practice/gamedata.json, practice/backend.json and texts/*.json

ASSETS are the built assets, whose bundles the configuration lists.
"""

import json
import sys
from pathlib import Path

import tables
from cards import RARITIES, Cards
from islands import Islands, chests

SOURCES = Path(__file__).resolve().parents[2] / "assets"
PRACTICE = SOURCES / "practice"

# Readers of later sheets look things up in earlier ones.
SHEETS = ("globals", "combat", "cards", "dragons_v2", "leagues", "matchmaking", "chests_v2", "season", "shop",
          "buildings_v2", "xp_v2", "volume_discount", "achievements", "alliances", "chat", "hints", "inbox_v2",
          "tutorials", "asset_versioning_v3")


def read_sheet(name):
    folder = PRACTICE / "tables" / name
    sheet = tables.Row(folder)
    sheet.update((path.stem, tables.read(path)) for path in sorted(folder.glob("*.csv")))
    return sheet


def bundle_versions(built_assets):
    """A row for each bundle that the build has packed."""
    shipped = json.loads((built_assets / "json" / "localBundlesJsonKiva.json").read_text())["bundles"]
    return [{"name": row["bundleName"], "version": row["bundleVersion"], "client": row["bundleClient"], "isLocal": True}
            for row in shipped]


def make_document(built_assets):
    def table(name):
        return tables.read(PRACTICE / "tables" / f"{name}.csv")

    # The folders hold tables as the document has them; those beside the folders stand for several of its tables.
    sheets = {sheet: read_sheet(sheet) for sheet in SHEETS}
    for row in table("texts"):
        tables.texts[row["Key"]] = row["Text"]

    cards = Cards(*map(table, ("dragons", "spells", "towers", "traits", "effects")), sheets)
    islands = Islands(cards, table("homes"), table("habitats"), table("castle"), sheets["leagues"]["clouds"])
    sheets["combat"]["CombatGlobals"] += cards.max_levels()
    sheets["combat"] |= cards.sheet() | cards.decks(table("decks"))
    for name, inhabitants in (("SpellCombat", cards.spells), ("DefensesCombat", cards.towers)):
        for row, card in zip(sheets["combat"][name], inhabitants):
            row |= islands.home_of_card(card)
    sheets["dragons_v2"]["dragons"] = [cards.shown_dragon(dragon) | islands.home_of_dragon(dragon)
                                       for dragon in cards.dragons]
    sheets["buildings_v2"]["buildings"] += islands.buildings(cards)
    sheets["buildings_v2"]["habitats"] = list(islands.habitat_levels())
    sheets["xp_v2"] |= islands.experience()
    sheets["chests_v2"] |= chests(
        table("chests"), [sheets["leagues"]["training_league"][0]["league_id"], *cards.leagues],
        [level["AllianceLevel"] for level in sheets["alliances"]["alliance_level"]], cards.towers)
    sheets["asset_versioning_v3"]["asset_versioning"] = bundle_versions(built_assets)
    return sheets


def make_backend(document):
    sheet = read_sheet("backend")
    chests = [chest["name_id"] for chest in document["chests_v2"]["chests"]]
    tables.check_names(sheet["won_chests"], "Chest", chests)
    tables.check_names(sheet["offers"], "Chest", chests)
    tables.check_names(sheet["offers"], "CardRarity", RARITIES)
    tables.check_names(sheet["offers"], "ShopItem", [item["Id"] for item in document["shop"]["shop_items"]])
    return {"backend": sheet}


def read_texts(path):
    try:
        return json.loads(path.read_text(encoding="utf-8-sig"))
    except json.JSONDecodeError as error:
        raise SystemExit(f"{path}:{error.lineno}: a quote or a comma is missing or too many here ({error.msg})")
    except UnicodeDecodeError:
        raise SystemExit(f"{path}: save this file in Unicode (UTF-8)")


def all_texts():
    """By language. Translations are whole; the tables bring the English names and lessons."""
    texts = {path.stem: read_texts(path) for path in (SOURCES / "localization").glob("*.json")}
    texts["en"] |= tables.texts
    return texts


def main():
    assets = Path(sys.argv[1])
    document = make_document(assets)
    files = {"practice/gamedata.json": tables.write(document),
             "practice/backend.json": tables.write(make_backend(document))}
    for language, texts in all_texts().items():
        files[f"texts/{language}.json"] = json.dumps(texts, ensure_ascii=False, indent=1) + "\n"
    for path in (assets / "texts").glob("*.json"):
        # A language that has gone or got another name must not go on.
        if f"texts/{path.name}" not in files:
            path.unlink()
    for name, content in files.items():
        target = assets / name
        target.parent.mkdir(parents=True, exist_ok=True)
        target.write_text(content, encoding="utf-8")


main()

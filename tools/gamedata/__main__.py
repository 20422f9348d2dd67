"""Writes assets/practice/gamedata.json from the tables beside it.

    python3 tools/gamedata            writes it
    python3 tools/gamedata --check    only tells whether it is what the tables give
"""

import sys
from pathlib import Path

import tables
from cards import Cards

PRACTICE = Path(__file__).resolve().parents[2] / "assets" / "practice"

# Readers of later sheets look things up in earlier ones.
SHEETS = ("combat", "cards", "dragons_v2")


def make_document():
    folder = PRACTICE / "tables"
    sheets = {sheet: {path.stem: tables.read(path) for path in sorted((folder / sheet).glob("*.csv"))}
              for sheet in SHEETS}
    cards = Cards(*(tables.read(folder / f"{name}.csv") for name in ("dragons", "spells", "towers", "traits")), sheets)
    sheets["combat"]["CombatGlobals"] += cards.max_levels()
    sheets["combat"] |= cards.sheet()
    sheets["dragons_v2"]["dragons"] = [cards.shown_dragon(card) for card in cards.dragons]
    return sheets


def main():
    target = PRACTICE / "gamedata.json"
    document = tables.write(make_document())
    if "--check" not in sys.argv:
        target.write_text(document, encoding="utf-8")
    elif not target.exists() or target.read_text(encoding="utf-8") != document:
        raise SystemExit(f"{target.name} is older than its tables: run python3 tools/gamedata")


main()

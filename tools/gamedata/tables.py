"""Reads the tables: CSV files whose first row names the columns."""

import csv
import io
import json
import re

# Only these columns may have fractions. The game takes 39.6 for 0 where it counts in whole numbers.
FRACTIONS = r"Value|Size|Price|Growth|Position[XYZ]|delay|qty_increase|.*(seconds|decrease|countdown).*"

# Only these may be below 0. Whoever paid a price of -5 would get money for it.
NEGATIVES = r"Value|Lose|Amount|.*[Pp]osition.*"

# What players read, by the keys that the document holds in place of it.
texts = {}


class Row(dict):
    """A row without the cells that are left empty, or rows or tables by their names. Whoever needs what isn't there
    stops the build."""

    def __init__(self, place):
        super().__init__()
        self.place = place

    def __missing__(self, name):
        raise SystemExit(f"{self.place}: {name} is missing here")


def by_name(rows, column):
    table = Row(rows[0].place.rpartition(":")[0])
    table.update((row[column], row) for row in rows)
    return table


def read(path):
    """The rows of a table, without the cells that are left empty and the columns named "#…" (notes).

    A column whose name ends with "*" holds what players read; the row gets a key for it.
    """
    content = path.read_bytes() if path.exists() else b""
    if not content.strip():
        raise SystemExit(f"{path}: this table is empty or missing")
    try:
        text = content.decode("utf-8-sig")
    except UnicodeDecodeError:
        text = None
    if text is None or re.match(r"[^,\n]*[;\t]", text):
        raise SystemExit(f"{path}: save this table as CSV in Unicode (UTF-8), with commas between its cells")
    lines = csv.DictReader(io.StringIO(text, newline=""), strict=True)
    try:
        # A row whose cells have all been emptied has gone.
        rows = [read_row(f"{path}:{lines.line_num}", path.stem, line) for line in lines if any(line.values())]
    except csv.Error:
        raise SystemExit(f'{path}:{lines.line_num}: quotes within a text are doubled: "He said ""yes"" to me"')
    check_columns(rows)
    return rows


def check_columns(rows):
    """Names no row twice, and no text among numbers, which the game would take for 0."""
    for column in dict.fromkeys(name for row in rows for name in row):
        # What has no price would be free.
        cells = [(row.place, row[column]) for row in rows if column in row or column == "Price"]
        words = [(place, cell) for place, cell in cells if isinstance(cell, str)]
        others = [cell for _, cell in cells if not isinstance(cell, str)]
        if column != "Value" and 0 < len(words) <= len(others):
            raise SystemExit(f"{words[0][0]}: {column} can't be '{words[0][1]}'. Other rows have {json.dumps(others[0])}")
        if column.lower() in ("id", "key"):
            known = {}
            for place, cell in cells:
                if known.setdefault(cell, place) != place:
                    raise SystemExit(f"{place}: another row has the {column} {cell}, too")


def read_row(place, table, cells):
    if None in cells or None in cells.values():
        raise SystemExit(f"{place}: this row has not as many cells as the first one")
    cells = {name.strip(): text.strip() for name, text in cells.items()}
    first = next(iter(cells.values()))
    if not first:
        raise SystemExit(f"{place}: the first cell of a row can't be empty")
    row = Row(place)
    for name, text in cells.items():
        if text and name.endswith("*"):
            row[name[:-1]] = key(text, table, first, name[:-1])
        elif text and name and not name.startswith("#"):
            row[name] = value(text, row, name)
    return row


def check_names(rows, column, known):
    """Stops the build at a row that names what there isn't."""
    for row in rows:
        for name in str(row.get(column, "")).split(","):
            if name and name not in map(str, known):
                raise SystemExit(f"{row.place}: {column} can't be '{name}', only {', '.join(map(str, known))}")


def value(text, row, column):
    """A cell as the document needs it: a number, true or false, a list or object in JSON, or else the text.

    Spreadsheets write TRUE, and some of them 1,5 or a date for 1.5.
    """
    # A text may begin with a place like {0}, or be nothing but a number.
    if column == "Text" or re.match(r"\{\d", text):
        return text
    if text.lower() in ("true", "false"):
        return text.lower() == "true"
    # A colour may have no letters, such as #808080.
    if not re.fullmatch(r"[\[{].*|(?!#)[\W\d]*\d[\W\d]*", text):
        return text
    try:
        cell = json.loads(text)
    except json.JSONDecodeError:
        hint = ('lists like [1, 2] or ["one", "two"]' if text[0] in "[{" else
                "numbers like 1500 or 0.5, and set your spreadsheet to English")
        raise SystemExit(f"{row.place}: {column} can't be '{text}'. Write {hint}")
    if isinstance(cell, float) and not re.fullmatch(FRACTIONS, column):
        raise SystemExit(f"{row.place}: {column} has to be a whole number, not {text}")
    # Many languages write thousands like this.
    if re.fullmatch(r"-?[1-9]\d{0,2}\.\d{3}", text):
        raise SystemExit(f"{row.place}: {column} can't be '{text}'. Write {text.replace('.', '')} or {text}0")
    if text.startswith("-") and not re.fullmatch(NEGATIVES, column):
        raise SystemExit(f"{row.place}: {column} can't be below 0")
    return cell


def key(text, *names):
    """Keeps a text that players read under a key of these names, such as DRAGON_OLD_MOUNTAIN_NAME_KEY."""
    words = "_".join(re.sub(r"(?<=[a-z])(?=[A-Z])|[^A-Za-z0-9]+", "_", name) for name in names).upper()
    words = words.removesuffix("_KEY") + "_KEY"
    if texts.setdefault(words, text) != text:
        raise SystemExit(f"Both of these would be {words}, so they must be the same: '{texts[words]}' and '{text}'")
    return words


def settings(row, column):
    """What a cell like "Time1=500 OnContact=true PartyGroup=3,1" stands for."""
    found = {}
    for part in str(row.get(column, "")).split():
        if not re.fullmatch(r"\w+=(-?[\d,]+|[A-Za-z]\S*)", part):
            raise SystemExit(f"{row.place}: {column} can't have '{part}'. Write it like this: Time1=500 Amount=2")
        name, text = part.split("=")
        found[name] = text if "," in text else value(text, row, name)
    return found


def write(document):
    """JSON with one row on each line, so that a changed number is a changed line. Players load it at their first
    start, so the rows hold no blanks."""
    sheets = []
    for sheet, tables in document.items():
        parts = []
        for name, rows in tables.items():
            lines = ",\n".join("    " + json.dumps(row, ensure_ascii=False, separators=(",", ":")) for row in rows)
            parts.append(f"  {json.dumps(name)}: [\n{lines}]" if rows else f"  {json.dumps(name)}: []")
        sheets.append(f"{json.dumps(sheet)}: {{\n" + ",\n".join(parts) + "}")
    return "{" + ",\n".join(sheets) + "}\n"

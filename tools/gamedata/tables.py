"""Reads the tables: CSV files whose first row names the columns."""

import csv
import json
import re

# What players read, by the keys that the document holds in place of it.
texts = {}


class Row(dict):
    """A row without the cells that are left empty. Whoever needs one of those stops the build."""

    def __init__(self, place):
        super().__init__()
        self.place = place

    def __missing__(self, column):
        raise SystemExit(f"{self.place}: this row needs a value for {column}")


def read(path):
    """The rows of a table, without the cells that are left empty and the columns named "#…" (notes).

    A column whose name ends with "*" holds what players read; the row gets a key for it.
    """
    with open(path, encoding="utf-8", newline="") as file:
        lines = csv.DictReader(file, strict=True)
        rows = []
        for line in lines:
            if None in line or None in line.values():
                raise SystemExit(f"{path}:{lines.line_num}: this row has not as many cells as the first one")
            row = Row(f"{path}:{lines.line_num}")
            for name, text in line.items():
                if text and name.endswith("*"):
                    row[name[:-1]] = key(text, path.stem, next(iter(line.values())), name[:-1])
                elif text and not name.startswith("#"):
                    row[name] = value(text)
            rows.append(row)
        return rows


def value(text):
    """A cell as the document needs it: a number, true or false, a list or object in JSON, or else the text.

    A text may begin with a place like {0}.
    """
    if re.fullmatch(r"-?\d+|-?\d+\.\d+|true|false|(?!\{\d)[\[{\"].*", text):
        return json.loads(text)
    return text


def key(text, *names):
    """Keeps a text that players read under a key of these names, such as DRAGON_OLD_MOUNTAIN_NAME_KEY."""
    words = "_".join(re.sub(r"(?<=[a-z])(?=[A-Z])|[^A-Za-z0-9]+", "_", name) for name in names).upper()
    words = words.removesuffix("_KEY") + "_KEY"
    if texts.setdefault(words, text) != text:
        raise SystemExit(f"Two texts want the key {words}: '{texts[words]}' and '{text}'")
    return words


def settings(text):
    """What "Time1=500 OnContact=true" stands for."""
    return {name: value(setting) for name, setting in (part.split("=") for part in str(text).split())}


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

"""Reads the tables: CSV files whose first row names the columns."""

import csv
import json
import re


def read(path):
    """The rows of a table, without the cells that are left empty and the columns named "#…" (notes)."""
    with open(path, encoding="utf-8", newline="") as file:
        lines = csv.DictReader(file, strict=True)
        rows = []
        for line in lines:
            if None in line or None in line.values():
                raise SystemExit(f"{path}:{lines.line_num}: this row has not as many cells as the first one")
            rows.append({name: value(text) for name, text in line.items() if text and not name.startswith("#")})
        return rows


def value(text):
    """A cell as the document needs it: a number, true or false, a list or object in JSON, or else the text."""
    if re.fullmatch(r"-?\d+|-?\d+\.\d+|true|false|[\[{\"].*", text):
        return json.loads(text)
    return text


def settings(text):
    """What "Time1=500 OnContact=true" stands for."""
    return {name: value(setting) for name, setting in (part.split("=") for part in str(text).split())}


def write(document):
    """JSON with one row on each line, so that a changed number is a changed line."""
    sheets = []
    for sheet, tables in document.items():
        parts = []
        for name, rows in tables.items():
            lines = ",\n".join("    " + json.dumps(row, ensure_ascii=False) for row in rows)
            parts.append(f"  {json.dumps(name)}: [\n{lines}]" if rows else f"  {json.dumps(name)}: []")
        sheets.append(f"{json.dumps(sheet)}: {{\n" + ",\n".join(parts) + "}")
    return "{" + ",\n".join(sheets) + "}\n"

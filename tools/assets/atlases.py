"""Every folder of assets/pictures becomes one atlas of the pictures in and below it."""

import json
import re
import sys

import drawings

GAP = 4
WIDTH = 1024


def pack(pictures):
    """Puts them in rows, the highest first, and gives each with its place."""
    x = y = GAP
    row = 0
    for picture in sorted(pictures, key=lambda one: (-one.height, one.names)):
        if x + picture.width + GAP > WIDTH:
            x, y, row = GAP, y + row + GAP, 0
        yield x, y, picture
        x += picture.width + GAP
        row = max(row, picture.height)


def make_atlas(folder):
    """Its record and its texture, by their paths."""
    pictures = [picture for file in sorted(folder.rglob("*.svg")) for picture in drawings.read(file, file.read_bytes())]
    names = [name for picture in pictures for name in picture.names]
    if twice := {name for name in names if names.count(name) > 1}:
        sys.exit(f"{folder}: more than one picture is named {', '.join(sorted(twice))}")
    entries, drawn, bottom = [], [], 0
    for number, (x, y, (names, width, height, edges, bleed, drawing)) in enumerate(pack(pictures)):
        # Names within one drawing must not meet those of another.
        drawing = re.sub(r'(\bid="|url\(#|href="#)', rf"\g<1>p{number}-", drawing)
        drawn.append(f'<svg x="{x}" y="{y}" width="{width}" height="{height}">{drawing}</svg>')
        area = [x + bleed, y + bleed, width - 2 * bleed, height - 2 * bleed]
        entries += [{"name": name, "area": area, "edges": edges} for name in names]
        bottom = max(bottom, y + height + GAP)
    path = f"atlases/{folder.name}"
    lines = ",\n  ".join(json.dumps(entry) for entry in sorted(entries, key=lambda one: one["name"]))
    record = f'{{"type": "Atlas", "texture": "{path}_sheet", "density": {drawings.DENSITY}, "entries": [\n  {lines}]}}\n'
    return {f"{path}.json": record.encode(),
            f"{path}_sheet.png": drawings.render_once(folder, drawings.wrap("".join(drawn), WIDTH, bottom))}

"""Contact sheets: pictures of assets side by side, each with its name."""

import argparse
import base64
import fnmatch
import json
import math
import struct
import subprocess
import sys
from html import escape
from pathlib import Path

import bundles
import drawings
import files
import portraits
from make import make

GAP = 6
CAPTION = 22
WIDEST = 1900
USUAL_VIEW = {"size": [300, 300], "background": ["#CFEBFA", "#93C4E4"], "line": 2}
# How a figure stands in a battle: turned towards the viewer, and leaning back.
BATTLE = {"turn": 55, "pitch": 20}
# In colour, from the side, from behind, and as a battle shows it.
ANGLES = [{}, {"turn": 90, "pitch": 0}, {"turn": 205}, BATTLE | {"zoom": 0.35, "line": 2.4}]

LOOK = """Shows what is drawn now, in a second or two and without compiling anything.

  tools/look DRG_Emberling_01                         a bundle, from four sides
  tools/look 'DRG_*' 'flag-*'                         many, side by side
  tools/look models/dragons/parts/wing                a shipped part, model, template or scene
  tools/look DRG_Emberling_01 state=Walk,Attack time=0,0.2,0.4,0.6 turn=90      a row for each state
  tools/look PFX_FireBurst_01 time=0.1,0.3,0.6 height=8
  tools/look ENV_Arena_01 with='["DRG_Emberling_01"]' size=[1280,720] height=40 turn=180 pitch=40

FIELD=VALUE sets a field of a portrait (assets/README.md); several values give a picture for each."""


def place(picture, x, y, width, height):
    """A PNG file as a part of an SVG file."""
    return (f'<image x="{x}" y="{y}" width="{width}" height="{height}" '
            f'href="data:image/png;base64,{base64.b64encode(picture).decode()}"/>')


def compose(cells, columns, height=None):
    """One PNG file from pairs of a caption and a PNG file, all of them scaled to the height if there is one."""
    sizes = [struct.unpack(">II", picture[16:24]) for _, picture in cells]
    if height:
        sizes = [(round(size[0] * height / size[1]), height) for size in sizes]
    height = max(size[1] for size in sizes)
    columns = min(columns or math.ceil(math.sqrt(len(cells) * 2)), len(cells))
    while True:
        widths = [max(150, *(size[0] for size in sizes[column::columns])) for column in range(columns)]
        lefts = [GAP + sum(widths[:column]) + GAP * column for column in range(columns + 1)]
        if lefts[-1] <= WIDEST or columns == 1:
            break
        columns -= 1
    drawn = []
    for number, ((caption, picture), size) in enumerate(zip(cells, sizes)):
        middle = lefts[number % columns] + widths[number % columns] / 2
        y = GAP + number // columns * (height + CAPTION + GAP)
        drawn.append(place(picture, middle - size[0] / 2, y + height - size[1], *size) +
                     f'<text x="{middle}" y="{y + height + 16}">{escape(caption)}</text>')
    rows = math.ceil(len(cells) / columns)
    return drawings.render(
        f'<svg xmlns="http://www.w3.org/2000/svg" width="{lefts[-1]}" '
        f'height="{GAP + rows * (height + CAPTION + GAP)}" font-family="Noto Sans" font-size="13" text-anchor="middle">'
        f'<rect width="100%" height="100%" fill="#E9E4F0"/>{"".join(drawn)}</svg>'.encode())


class Viewer:
    def __init__(self, build):
        program = build / "studio"
        if not program.exists() or any(path.stat().st_mtime > program.stat().st_mtime for path in portraits.DRAWING_CODE):
            subprocess.run([files.ROOT / "tools/build", build.name, "studio"], check=True)
        make(build)
        self.build = build
        self.bundles = bundles.find()
        self.studio = portraits.Studio(build, self.bundles)

    def find_picture(self, name):
        """The PNG file of a bundle that is a picture, or the spectrogram of a sound; None for anything else."""
        if name.endswith((".sound", ".abc")):
            made = [*self.build.glob(f"assets/audio/*/{Path(name).stem}.*")] or sys.exit(f"There is no {name}")
            return subprocess.run(["sox", made[0], "-n", "remix", "-", "rate", "24k", "spectrogram", "-x", "450", "-y", "129",
                                   "-z", "80", "-o", "-"], check=True, stdout=subprocess.PIPE).stdout
        if name not in self.bundles:
            return None
        index, _, content = (self.build / "assets" / bundles.PLATFORM / f"{name}.assetBundle").read_bytes().partition(b"\n")
        return content if list(json.loads(index)) == [f"{name}.png"] else None

    def can_show(self, bundle):
        """Machines and materials have no looks of their own."""
        main = bundle.contents.get(f"{bundle.name}.json")
        return self.find_picture(bundle.name) or (main and "type" not in files.parse(main, bundle.name))

    def write(self, file, wanted, columns=None):
        """A sheet from triples of a name, a caption and the fields of its shot."""
        ready = {name: self.find_picture(name) for name, _, _ in wanted}
        taken = iter(self.studio.take([
            USUAL_VIEW | (self.bundles[name].view if name in self.bundles else {}) | fields | {"of": name}
            for name, _, fields in wanted if not ready[name]]))
        files.write(file, compose([(caption, ready[name] or next(taken)) for name, caption, _ in wanted], columns))
        print(file)


def read_values(text):
    for candidate in (text, ",".join(map(json.dumps, text.split(",")))):
        try:
            return json.loads(f"[{candidate}]")
        except ValueError:
            continue


def look(build, arguments):
    parser = argparse.ArgumentParser("tools/look", description=LOOK, formatter_class=argparse.RawTextHelpFormatter)
    parser.add_argument("words", nargs="+", metavar="NAME | FIELD=VALUE")
    parser.add_argument("-o", dest="file", type=Path, default=build.parent / "look.png", help="build/look.png if left out")
    options = parser.parse_intermixed_args(arguments)
    viewer = Viewer(build)
    names, variants, columns = [], [("", {})], None
    for word in options.words:
        field, is_field, text = word.partition("=")
        if not is_field:
            matches = [name for name in fnmatch.filter(viewer.bundles, word) if viewer.can_show(viewer.bundles[name])]
            names += matches or [word]
            continue
        values = read_values(text)
        columns = len(values) if len(values) > 1 else columns
        variants = [(f"{caption} {value}" if len(values) > 1 else caption, fields | {field: value})
                    for caption, fields in variants for value in values]
    if not names:
        parser.error("name something to look at")
    if len(options.words) == len(names) == 1 and not viewer.find_picture(names[0]):
        variants, columns = [("", angle | {"size": [450, 450]}) for angle in ANGLES], len(ANGLES)
        view = viewer.bundles[names[0]].view if names[0] in viewer.bundles else {}
        if "size" in view or names[0].startswith("scenes/"):
            variants = [("", {"size": [1280, 720], "line": 1})]
    viewer.write(options.file, [(name, Path(name).name + caption, fields) for name in names for caption, fields in variants], columns)


def art(build, arguments):
    parser = argparse.ArgumentParser("tools/pictures art", description="Writes contact sheets to build/pictures.")
    parser.add_argument("shelves", nargs="*", metavar="SHELF", help="folders of assets/bundles; all if none is named")
    shelves = parser.parse_args(arguments).shelves
    viewer = Viewer(build)
    sheets = {}
    for bundle in filter(viewer.can_show, viewer.bundles.values()):
        shelf = bundle.shelf.partition("/")[0]
        # What a pattern gives to all alike, such as an egg, would fill a sheet with copies.
        is_copy = bundle.is_derived and not any(bundle.name.rpartition("_")[0].encode() in content for content in bundle.contents.values())
        if (shelf in shelves or not shelves) and not is_copy:
            title = f"{shelf}_pictures" if viewer.find_picture(bundle.name) else shelf
            sheets.setdefault(title, []).append((bundle.name, bundle.name, {}))
    if not sheets:
        sys.exit("There is nothing to show")
    if "dragons" in sheets:
        black = BATTLE | {"silhouette": True, "size": [150, 110], "background": ["white"]}
        sheets["dragons_silhouettes"] = [(name, name, black) for name, _, _ in sheets["dragons"]]
    for title, wanted in sheets.items():
        viewer.write(build.parent / "pictures" / f"{title}.png", wanted)

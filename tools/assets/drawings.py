"""Reads and renders the SVG files that become sprites and textures.

A picture is drawn in units of the interface and named as its file.
Fills and strokes may name a colour of the palette, fill="leaf-dark"; fill="@leaf" shades from leaf-light at the
top to leaf. The first tag may say more:

    data-edges="28 28 30 34"     left, right, bottom and top edges that keep their size when it is stretched
    data-outline="4"             an ink line of this width around all that is drawn; leave room for it
    data-colors="green leaf-light leaf; red ember-light ember"
                                 one picture for each part, NAME_green and so on, with $1 and $2 in the drawing;
                                 a part that begins with "-" gives NAME-left
    data-also="ic-gems"          further names; "blue:bt-blue" is one for that colour alone
    data-bleed="2"               so much around the picture is drawn but not shown, which keeps its edges hard

An <image> may name an SVG file that a package has installed below /usr/share, as the flags do.
"""

import base64
import math
import os
import re
import subprocess
import sys
from pathlib import Path
from typing import NamedTuple

import files

DENSITY = 2  # pixels for one unit, so that large screens show sharp edges
PALETTE = files.parse((files.SOURCES / "palette.json").read_bytes(), "palette.json")["colors"]


class Picture(NamedTuple):
    names: list
    width: int
    height: int
    edges: list
    bleed: int
    drawing: str


def paint(drawing):
    """Puts the palette's colours and shadings in the place of their names."""
    for name in sorted(set(re.findall(r'="@([\w-]+)"', drawing))):
        drawing = drawing.replace(f'"@{name}"', f'"url(#shade-{name})"') + (
            f'<linearGradient id="shade-{name}" x2="0" y2="1"><stop stop-color="{name}-light"/>'
            f'<stop offset="0.9" stop-color="{name}"/></linearGradient>')
    return re.sub(r'((?:fill|stroke|-color)=")([a-z-]+)"', lambda m: f'{m[1]}{PALETTE.get(m[2], m[2])}"', drawing)


def embed(file, drawing):
    """Puts installed pictures into the drawing, since the renderer opens no files."""
    def load(match):
        if not Path(match[1]).exists():
            sys.exit(f"{file}: there is no {match[1]}; tools/packages installs it")
        return f'href="data:image/svg+xml;base64,{base64.b64encode(Path(match[1]).read_bytes()).decode()}"'

    return re.sub(r'href="(/usr/share/[^"]+\.svg)"', load, drawing)


def outline(drawing, line, width, height):
    """The drawing over its own silhouette, moved in all directions and a little further downwards."""
    moves = [(line * math.cos(i * math.pi / 10), line * math.sin(i * math.pi / 10)) for i in range(20)]
    moves = [(x, y * 1.4 if y > 0 else y) for x, y in moves]
    offsets = "".join(f'<feOffset in="SourceAlpha" dx="{x:.2f}" dy="{y:.2f}" result="m{i}"/>'
                      for i, (x, y) in enumerate(moves))
    merged = "".join(f'<feMergeNode in="m{i}"/>' for i in range(len(moves)))
    return (f'<filter id="line" filterUnits="userSpaceOnUse" x="0" y="0" width="{width}" height="{height}" '
            f'color-interpolation-filters="sRGB">{offsets}<feMerge result="all">{merged}</feMerge>'
            f'<feFlood flood-color="ink"/><feComposite in2="all" operator="in"/>'
            f'<feMerge><feMergeNode/><feMergeNode in="SourceGraphic"/></feMerge></filter>'
            f'<g filter="url(#line)" stroke-linecap="round" stroke-linejoin="round">{drawing}</g>')


def read(file, content):
    """The pictures of one file."""
    match = re.search(r"<svg\b([^>]*)>(.*)</svg>", content.decode(), re.S)
    if not match:
        sys.exit(f"{file}: there is no <svg> in it")
    attributes = dict(re.findall(r'([\w:-]+)="([^"]*)"', match[1]))
    try:
        width, height = (int(attributes[side]) for side in ("width", "height"))
    except (KeyError, ValueError):
        sys.exit(f"{file}: it needs a width and a height in whole units")
    edges = [int(edge) for edge in attributes.get("data-edges", "0 0 0 0").split()]
    variants = [line.split() for line in attributes.get("data-colors", "").split(";") if line.strip()]
    for variant, *values in variants or [[""]]:
        drawing = match[2]
        for number, value in enumerate(values, 1):
            drawing = drawing.replace(f"${number}", value)
        drawing = embed(file, drawing)
        if "data-outline" in attributes:
            drawing = outline(drawing, float(attributes["data-outline"]), width, height)
        ending = "_" + variant if variant[:1].isalnum() else variant
        further = [name.rpartition(":") for name in attributes.get("data-also", "").split()]
        names = [Path(file).stem + ending]
        names += [name if only else name + ending for only, _, name in further if only in ("", ending[1:])]
        yield Picture(names, width, height, edges, int(attributes.get("data-bleed", 0)), paint(drawing))


def render(document, zoom=1):
    """A PNG file from an SVG file."""
    return subprocess.run(["rsvg-convert", "--unlimited", "--zoom", str(zoom)], input=document, check=True,
                          stdout=subprocess.PIPE).stdout


def render_once(name, document):
    try:
        return files.cached(lambda: render(document, DENSITY), document, DENSITY)
    except subprocess.CalledProcessError:
        sys.exit(f"{name} can't be drawn")


def wrap(drawing, width, height):
    return (f'<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="{width}" '
            f'height="{height}">{drawing}</svg>').encode()


def split(name, content):
    """A plain SVG file for each picture of a file, by the picture's name."""
    return {own: wrap(picture.drawing, picture.width, picture.height)
            for picture in read(name, content) for own in picture.names}


def make_textures(name, content):
    return {os.path.join(os.path.dirname(name), f"{own}.png"): render_once(name, document)
            for own, document in split(name, content).items()}

"""Finds the bundles below assets/bundles, and packs them."""

import json
import re
import sys
import zlib
from dataclasses import dataclass

import drawings
import files

FOLDER = files.SOURCES / "bundles"
PLATFORM = "android_etc"
CLIENT = "1.0"


@dataclass
class Bundle:
    name: str
    shelf: str
    contents: dict  # by the names of its files
    view: dict  # how contact sheets show it
    is_derived: bool = False  # made from a pattern in "each"


def is_shelf(path):
    return path.is_dir() and re.fullmatch("[a-z]+", path.name)


def read(paths):
    """The names and files of the bundles that folders and single files stand for."""
    for path in paths:
        if path.is_dir():
            yield path.name, {name: file.read_bytes() for name, file in files.below(path).items()}
        elif path.suffix == ".svg":
            for name, drawing in drawings.split(path, path.read_bytes()).items():
                yield name, {f"{name}.svg": drawing}
        else:
            yield path.stem, {path.name: path.read_bytes()}


def fill(pattern, name):
    return pattern.replace("NAME", name).replace("SHORT", name.partition("_")[2].lower())


def find_on(shelf, patterns, view):
    """The bundles of a shelf and of those within it, which take over its patterns and its view."""
    if (shelf / "view.json").exists():
        view = view | files.parse((shelf / "view.json").read_bytes(), shelf / "view.json")
    patterns = patterns | dict(read(sorted(shelf.glob("each/*"))))
    paths = [path for path in sorted(shelf.iterdir()) if path.name not in ("each", "view.json")]
    title = str(shelf.relative_to(FOLDER))
    own = list(read(path for path in paths if not is_shelf(path)))
    names = [name for name, _ in own]
    for name, contents in own:
        yield Bundle(name, title, contents, view)
        if any(name.startswith(other + "_") for other in names):
            continue  # it belongs to another one, as a tower's projectile does
        for pattern, pattern_files in patterns.items():
            if fill(pattern, name) not in names:
                filled = {fill(file, name): fill(text.decode(), name).encode() for file, text in pattern_files.items()}
                yield Bundle(fill(pattern, name), title, filled, view, is_derived=True)
    for path in filter(is_shelf, paths):
        yield from find_on(path, patterns, view)


def find():
    """All of them, by name."""
    found = {}
    for bundle in find_on(FOLDER, {}, {}):
        if found.setdefault(bundle.name, bundle) is not bundle:
            sys.exit(f"There are two bundles {bundle.name}: in {found[bundle.name].shelf} and in {bundle.shelf}")
    return found


def pack(contents):
    """One line of JSON with the names and sizes of the files, then the files: what Engine::OpenArchive reads."""
    index = json.dumps({name: len(content) for name, content in contents.items()})
    return index.encode() + b"\n" + b"".join(contents.values())


def describe(archives):
    """The two files that tell the client which bundles it has with it."""
    rows = []
    for name, archive in sorted(archives.items()):
        checksum = zlib.crc32(archive)
        # The client keeps copies of bundles by their versions, so other content needs another number.
        rows.append(json.dumps({"bundleName": name, "bundleVersion": checksum % 999_999_999 + 1,
                                "bundleCRC": checksum, "bundleClient": CLIENT}))
    return {"json/localBundlesJsonKiva.json": ('{"bundles": [\n' + ",\n".join(rows) + "]}\n").encode(),
            "json/kivaData.json": json.dumps({"client": CLIENT, "project": "four-lanes"}).encode()}

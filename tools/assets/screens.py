"""Pictures of every screen and popup, which the walks in tests/walks take wherever they say `picture`."""

import argparse
import os
import shutil
import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

import drawings
import files
import sheets

SIZES = ["1280x720", "1024x768", "1600x720"]
# The pictures that the README shows, by their names there: a walk, and the name of the picture that it takes.
README = {"battle": ("battle/spells", "ember_rain"), "island": ("hud/hud", "veteran"),
          "card": ("cards/level_up", "details"), "leagues": ("leagues/unlock", "first_league")}
README_SIZE = 800, 450
WALKS = files.ROOT / "tests/walks"
HEIGHT = 330  # of a picture on a sheet
ROWS = 5  # of a sheet

HELP = """Plays the walks at 16:9, 4:3 and 20:9, and writes what they take pictures of to build/pictures/screens.
Each folder of walks gets contact sheets with the three sizes side by side.

  tools/pictures screens                    all of them, and which screens none of them shows
  tools/pictures screens shop leagues/ladder"""


def find_pictures(walk):
    """The names of a walk's pictures in their order, each with the file whose line takes it."""
    for line in walk.read_text().splitlines():
        verb, _, name = line.partition("#")[0].strip().partition(" ")
        if verb == "include":
            yield from find_pictures(walk.parent / name)
        elif verb == "picture":
            yield name, walk


def play(program, walk, size, folder):
    """Whether the walk went well; if not, it says why."""
    shutil.rmtree(folder, ignore_errors=True)
    played = subprocess.run([program, walk, "--size", size, "--pictures", folder], cwd=files.ROOT, text=True,
                            stdout=subprocess.PIPE, stderr=subprocess.STDOUT)
    if played.returncode:
        print(f"\n{walk.relative_to(files.ROOT)} fails at {size}:\n" + "\n".join(played.stdout.splitlines()[:4]), flush=True)
    return played.returncode == 0


def find_views():
    """The templates of screens, popups and all else that has a panel and a presenter at its top. By path, the name
    of that object and the classes of its components."""
    records = {}
    for file, path in files.below(files.SOURCES).items():
        if file.endswith(".json") and not file.startswith(("bundles/", "gallery", "scenes/", "practice/")):
            record = files.parse(path.read_bytes(), file)
            records[file[:-5].lower()] = (file[:-5], record if isinstance(record, dict) else {})

    def merge(path):
        record = records[path.lower()][1]
        included = merge(record["template"]) if "template" in record else {}
        return included | record | (record["components"] if isinstance(record.get("components"), dict) else {})

    views = {}
    for path, record in records.values():
        merged = {} if path.startswith("ui/") else merge(path)
        classes = {key.rpartition(".")[2] for key in merged if key[0].isupper()}
        if "Panel" in classes and len(classes) > 1:
            views[path] = (merged.get("name"), classes)
    return views


def find_missing(folder):
    shown = set()
    for file in folder.glob("**/*.txt"):
        shown.update(file.read_text().splitlines())
    shown = [(name, set(classes)) for name, *classes in (line.split("\t") for line in shown)]
    views = find_views()
    kinds = [classes for _, classes in views.values()]
    # Whoever includes a template may rename it, so the name only tells apart those with the same classes.
    return [path for path, (name, classes) in views.items()
            if not any(classes <= present and (name == other or kinds.count(classes) == 1) for other, present in shown)]


def screens(build, arguments):
    parser = argparse.ArgumentParser("tools/pictures screens", description=HELP,
                                     formatter_class=argparse.RawTextHelpFormatter)
    parser.add_argument("names", nargs="*", metavar="NAME", help="folders of tests/walks, or walks in them")
    names = parser.parse_args(arguments).names
    walks = [walk for walk in sorted(WALKS.glob("**/*.walk")) if not names
             or any(f"{walk.relative_to(WALKS).with_suffix('')}/".startswith(f"{name}/") for name in names)]
    walks = {walk: list(find_pictures(walk)) for walk in walks}
    walks = {walk: pictures for walk, pictures in walks.items() if pictures}
    if not walks:
        sys.exit("No walk of this name takes a picture. A name is that of a folder of tests/walks, or FOLDER/WALK.")
    folder = build.parent / "pictures/screens"

    def place(walk, size):
        return folder / walk.relative_to(WALKS).with_suffix("") / size

    subprocess.run([files.ROOT / "tools/build", build.name, "walk"], check=True)
    if not names:
        shutil.rmtree(folder, ignore_errors=True)
    with ThreadPoolExecutor(len(os.sched_getaffinity(0))) as pool:
        played = [pool.submit(play, build / "walk", walk, size, place(walk, size)) for walk in walks for size in SIZES]
    failed = sum(not one.result() for one in played)

    # What several walks include is shown once.
    shown, rows = set(), {}
    for walk, pictures in walks.items():
        for name, source in pictures:
            if (name, source) not in shown:
                shown.add((name, source))
                rows.setdefault(walk.parent.name, []).append((walk, name))
    # Stands where a walk didn't get as far as its picture.
    nothing = drawings.render(b'<svg xmlns="http://www.w3.org/2000/svg" width="128" height="72"/>')
    for title, pictures in rows.items():
        for start in range(0, len(pictures), ROWS):
            cells = [(f"{walk.stem}  {name}  {size}", place(walk, size) / f"{name}.png")
                     for walk, name in pictures[start:start + ROWS] for size in SIZES]
            sheet = folder / f"{title}_{start // ROWS + 1}.png"
            files.write(sheet, sheets.compose([(caption, file.read_bytes() if file.exists() else nothing)
                                               for caption, file in cells], len(SIZES), HEIGHT))
            print(sheet)
    print(f"{len(shown)} pictures in {len(SIZES)} sizes; {failed} walks failed")
    small = {line for file in folder.glob("**/*.small") for line in file.read_text().splitlines()}
    if small:
        print("No phone can show this writing, unless it was still popping up:", *sorted(small), sep="\n  ")
    missing = [] if names else find_missing(folder)
    if missing:
        print("No picture shows these, some of which no player gets to see:", *missing, sep="\n  ")
    sys.exit(1 if failed else 0)


def readme(build, _):
    """Draws the README's pictures anew, which are kept with the sources."""
    subprocess.run([files.ROOT / "tools/build", build.name, "walk"], check=True)
    for title, (walk, name) in README.items():
        folder = build.parent / "pictures/readme" / title
        if not play(build / "walk", WALKS / f"{walk}.walk", SIZES[0], folder):
            sys.exit(1)
        picture = sheets.place((folder / f"{name}.png").read_bytes(), 0, 0, *README_SIZE)
        files.write(files.ROOT / f"docs/pictures/{title}.png", drawings.render(drawings.wrap(picture, *README_SIZE)))

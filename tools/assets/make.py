"""Fills the directory "assets" of a build: links to the files that are loaded as they are, and all that is made."""

import json
import os
from concurrent.futures import ThreadPoolExecutor

import atlases
import bundles
import drawings
import files
import portraits
import sounds


def convert(contents):
    """Files as the programs read them."""
    converted = {}
    for name, content in contents.items():
        converted |= drawings.make_textures(name, content) if name.endswith(".svg") else {name: content}
    return converted


def link(sources, target):
    """An edited file then needs no build."""
    for name, path in files.below(target).items():
        if path.is_symlink() and path.readlink() != sources.get(name):
            path.unlink()
    for name, source in sources.items():
        if not os.path.lexists(target / name):
            (target / name).parent.mkdir(parents=True, exist_ok=True)
            (target / name).symlink_to(source)


def make_bundles(build, found, studio, pool, keep):
    def pack(name):
        archives[name] = bundles.pack(contents[name])
        keep({f"{bundles.PLATFORM}/{name}.assetBundle": archives[name]})

    archives = {}
    contents = dict(zip(found, pool.map(convert, (bundle.contents for bundle in found.values()))))
    wanted = {(name, file): portraits.read(file, content) for name in found for file, content in contents[name].items()
                 if portraits.is_portrait(file, content)}
    waiting = {name for name, _ in wanted}
    # The studio draws from the packed bundles.
    for name in found.keys() - waiting:
        pack(name)
    for (name, file), picture in zip(wanted, studio.take(list(wanted.values()))):
        del contents[name][file]
        contents[name][file.removesuffix(".json") + ".png"] = picture
    for name in waiting:
        pack(name)
    keep(bundles.describe(archives))


def make(build):
    target, record = build / "assets", build / "made_assets.json"
    sources = files.below(files.SOURCES)
    inputs = [*sources.values(), *sorted(files.ROOT.glob("tools/assets/*.py")), *portraits.DRAWING_CODE]
    state = files.digest([(str(path), path.stat().st_mtime_ns) for path in inputs])
    before = json.loads(record.read_text()) if record.exists() else {"state": None, "made": []}
    if before["state"] == state and all(os.path.exists(f"{target}/{name}") for name in before["made"]):
        return

    made = set()

    def keep(contents):
        made.update(contents)
        for name, content in contents.items():
            files.write(target / name, content)

    shipped = {name: path for name, path in sources.items() if not name.startswith(("bundles/", "pictures/", "sounds/", "music/"))}
    drawn = {name: shipped.pop(name).read_bytes() for name in list(shipped) if name.endswith(".svg")}
    backdrops = {name: shipped.pop(name).read_bytes() for name in list(shipped) if name.startswith("backdrops/")}
    link(shipped, target)
    with ThreadPoolExecutor(os.cpu_count()) as pool:
        jobs = [pool.submit(atlases.make_atlas, folder) for folder in files.SOURCES.glob("pictures/*/")]
        jobs += [pool.submit(drawings.make_textures, name, content) for name, content in drawn.items()]
        keep(sounds.make_all(pool))
        for job in jobs:
            keep(job.result())
        found = bundles.find()
        studio = portraits.Studio(build, found)
        make_bundles(build, found, studio, pool, keep)
        keep(portraits.make_backdrops(studio, backdrops))
    for name in set(before["made"]) - made:
        if not (target / name).is_symlink():
            (target / name).unlink(missing_ok=True)
    files.write(record, json.dumps({"state": state, "made": sorted(made)}).encode())
    files.sweep_cache()

"""Lets the studio draw portraits from the models."""

import base64
import functools
import json
import os
import re
import subprocess
import sys
import tempfile

import drawings
import files

# What decides how a portrait looks, beside the assets. No other change of the code draws them again.
DRAWING_CODE = [*sorted(files.ROOT.glob("tools/studio/*")), *sorted(files.ROOT.glob("engine/render/models/*")),
                files.ROOT / "engine/window/scene/FigureShaders.cpp"]
SHOTS_FOR_ONE_STUDIO = 12


def is_portrait(name, content):
    return name.endswith(".json") and re.search(rb'"type"\s*:\s*"Portrait"', content)


def read(name, content):
    """What the studio is told to draw."""
    return {key: value for key, value in files.parse(content, name).items() if key != "type"}


def make_backdrops(studio, contents):
    """Portraits that ship beside the templates, softened so that what stands before them is read first."""
    shots = [read(name, content) for name, content in contents.items()]
    return {name.removesuffix(".json") + ".png": soften(name, picture, *shot["size"])
            for name, shot, picture in zip(contents, shots, studio.take(shots))}


def soften(name, picture, width, height):
    width, height = width / drawings.DENSITY, height / drawings.DENSITY
    # The picture is a little larger than the drawing, since the blur fades its edges.
    drawing = (f'<filter id="soft"><feGaussianBlur stdDeviation="0.85"/></filter>'
               f'<image x="-4" y="-4" width="{width + 8}" height="{height + 8}" preserveAspectRatio="none" '
               f'filter="url(#soft)" href="data:image/png;base64,{base64.b64encode(picture).decode()}"/>')
    return drawings.render_once(name, drawings.wrap(drawing, width, height))


class Studio:
    """Draws shots with the engine, unless one was drawn before from the same files."""

    def __init__(self, build, bundles):
        self.program = build / "studio"
        self.bundles = {name.lower(): bundle for name, bundle in bundles.items()}
        self.shipped = {os.path.splitext(name)[0].lower(): path for name, path in files.below(files.SOURCES).items()}
        self.common = files.digest(drawings.PALETTE, *(path.read_bytes() for path in DRAWING_CODE),
                                   self.shipped["shaders"].read_bytes(), self.shipped["models/figure"].read_bytes())

    def take(self, shots):
        """A PNG file for each of them. The bundles that they show must be packed."""
        places = [files.place_in_cache(self.common, shot, *self.find_inputs(json.dumps(shot).encode()))
                  for shot in shots]
        missing = [shot | {"file": str(place)} for place, shot in dict(zip(places, shots)).items() if not place.exists()]
        count = min(os.cpu_count(), -(-len(missing) // SHOTS_FOR_ONE_STUDIO))
        with tempfile.TemporaryDirectory() as folder:
            running = [self.start(missing[number::count], f"{folder}/{number}.json") for number in range(count)]
            if any([studio.wait() for studio in running]):
                sys.exit("Not all pictures could be drawn")
        return [place.read_bytes() for place in places]

    def start(self, shots, file):
        with open(file, "w") as listed:
            json.dump(shots, listed)
        # The graphics driver keeps its memory to the end, which a sanitized build would report.
        return subprocess.Popen([self.program, file], env=os.environ | {"ASAN_OPTIONS": "detect_leaks=0"})

    def find_inputs(self, content):
        """A file and all that it leads to: any text in it may be the name of a bundle or the path of an asset."""
        inputs, seen = [content], set()
        for content in inputs:
            for name in sorted(self.find_names(content) - seen):
                seen.add(name)
                if name in self.bundles:
                    inputs += self.bundles[name].contents.values()
                if name in self.shipped:
                    inputs.append(self.shipped[name].read_bytes())
        return inputs

    @functools.cache
    def find_names(self, content):
        texts = {text.decode().lower() for text in re.findall(rb'"([\w/ .-]+)"', content)}
        return {text for text in texts if text in self.bundles or text in self.shipped}

"""Makes sound effects with sox and music from ABC notation, and the bank that lists them for the engine."""

import json
import re
import struct
import subprocess
import sys
import tempfile
from pathlib import Path

import files

RATE = "44100"
SOUND_FONT = "/usr/share/sounds/sf3/MuseScore_General_Lite.sf3"
# A hall that rings for more than a second, as wide as it can be.
HALL = ["-o", "synth.reverb.room-size=0.3", "-o", "synth.reverb.damp=0.2", "-o", "synth.reverb.width=1",
        "-o", "synth.reverb.level=1"]
# In decibels below full scale: the loudest fifth of a second, and the highest peak.
LOUDNESS, PEAK = -17, -3
SETTINGS = {"volume": 1, "most": 3, "vary": 0, "loops": False}
# Seconds at the end of a looping effect that lie over its beginning.
SEAM = 0.05
CODE = Path(__file__).read_bytes()


class Workshop:
    """Runs tools in a temporary folder, and names the source file when one fails."""

    def __init__(self, source, folder):
        self.source, self.folder = source, Path(folder)

    def run(self, *command):
        done = subprocess.run(command, cwd=self.folder, stdin=subprocess.DEVNULL, capture_output=True, text=True)
        said = done.stdout + done.stderr
        if done.returncode or "Error in line" in said:
            sys.exit(f"{self.source}: {' '.join(command)}\n{said}")
        return said

    def sox(self, inputs, output, *effects):
        # Noise is the same in every run, and dither is left out for that reason too.
        self.run("sox", "-R", "-D", *(["-m"] if len(inputs) > 1 else []), *inputs, output, *effects)
        return output

    def synthesize(self, lines):
        layers, afterwards = [], []
        for first, *effects in lines:
            if first == "then":
                afterwards += effects
            elif re.fullmatch(r"[\d.]+", first) and effects[:1] == ["synth"]:
                sweep = re.match(r"synth \S+ (?!sine)\w+ ([\d.]+)/([\d.]+)", " ".join(effects))
                if sweep and float(sweep[1]) > float(sweep[2]):
                    sys.exit(f"{self.source}: only a sine may fall by \"/\", sox is silent for other waves; write \"-\"")
                # The room below full scale keeps filters and echoes from clipping.
                layers.append(f"{len(layers)}.wav")
                self.run("sox", "-R", "-r", RATE, "-n", "-c", "1", "-b", "32", layers[-1], *effects, "vol", "0.25",
                         "pad", first)
            else:
                sys.exit(f"{self.source}: a line is a setting, a start time followed by \"synth\", or begins with "
                         f"\"then\", not with \"{first}\"")
        if not layers:
            sys.exit(f"{self.source}: there is nothing to hear")
        return self.sox(layers, "mixed.wav", *afterwards)

    def join_ends(self, file):
        """A loop whose last moment fades into its first, so that no seam is heard. It is shorter by that moment."""
        end = float(self.run("soxi", "-D", file)) - SEAM
        parts = [self.sox([file], "body.wav", "trim", "0", f"{end}", "fade", "t", f"{SEAM}"),
                 self.sox([file], "tail.wav", "trim", f"{end}", "fade", "t", "0", "-0", f"{SEAM}")]
        return self.sox(parts, "joined.wav")

    def play(self, notation, loops):
        (self.folder / "tune.abc").write_bytes(notation)
        self.run("abc2midi", "tune.abc", "-o", "tune.mid")
        # "-C 0" leaves out the synthesizer's chorus, which inverts strings on the right. A phone with one speaker adds up
        # both sides, and would play next to nothing of them.
        self.run("fluidsynth", "-niq", "-C", "0", *HALL, "-o", "synth.dynamic-sample-loading=1", "-r", RATE, "-g", "0.3",
                 "-O", "s32", "-F", "played.wav", SOUND_FONT, "tune.mid")
        if not loops:
            return self.sox(["played.wav"], "mixed.wav", "reverse", "silence", "1", "0.01", "-66d", "reverse")
        # What still sounds after the last bar goes under the first one, so that the tune joins itself.
        end = str(measure_midi((self.folder / "tune.mid").read_bytes()))
        parts = [self.sox(["played.wav"], "bars.wav", "trim", "0", end), self.sox(["played.wav"], "rest.wav", "trim", end)]
        return self.sox(parts, "mixed.wav")

    def level(self, file, output, ends):
        """The finished file, after a line with its length in seconds."""
        # sox looks for the loudest moment only after the first second, so most short effects rise until PEAK stops them.
        stats = self.run("sox", file, "-n", "pad", "0", "0.5", "stats", "-w", "0.2")
        heard, peak = (float(re.search(rf"{name} dB\s+(\S+)", stats)[1]) for name in ("RMS Pk", "Pk lev"))
        if peak < -90:
            sys.exit(f"{self.source}: there is nothing to hear")
        self.run("sox", "-R", "-D", file, *(["-b", "16"] if output.endswith(".wav") else []), output,
                 "gain", f"{min(LOUDNESS - heard, PEAK - peak):.2f}", *(["fade", "t", "0", "-0", "0.005"] if ends else []))
        return self.run("soxi", "-D", output).encode() + (self.folder / output).read_bytes()


def measure_midi(midi):
    """Seconds up to the end of the beat in which the last note ends."""
    ticks_in_beat, = struct.unpack(">H", midi[12:14])
    place, tempos, last = 14, {0: 500000}, 0

    def read_number():
        nonlocal place
        number = 0
        while True:
            number, place = number << 7 | midi[place] & 127, place + 1
            if midi[place - 1] < 128:
                return number

    while place < len(midi):
        place, end, tick = place + 8, place + 8 + int.from_bytes(midi[place + 4:place + 8], "big"), 0
        while place < end:  # abc2midi writes the status of every event
            tick += read_number()
            status, kind = midi[place:place + 2]
            if status == 0xFF:
                place += 2
                length = read_number()
                if kind == 0x51:
                    tempos[tick] = int.from_bytes(midi[place:place + 3], "big")
                place += length
            else:
                place += 2 if status >> 4 in (0xC, 0xD) else 3
                last = max(last, tick) if status >> 4 == 0x8 else last
    last = -(-(last - 2) // ticks_in_beat) * ticks_in_beat
    changes = sorted(tick for tick in tempos if tick < last) + [last]
    return sum((end - begin) * tempos[begin] for begin, end in zip(changes, changes[1:])) / ticks_in_beat / 1e6


def read(path, sources):
    """The settings and the other lines of a file, with those of the sound that it is like before its own."""
    settings, lines = dict(SETTINGS), []
    for line in path.read_text().splitlines():
        if path.suffix == ".abc":
            line = line[1:] if re.match(rf"% *({'|'.join(SETTINGS)})\b[ \d.]*$", line) else ""
        first, *rest = re.sub(r"(^|\s)#.*", "", line).split() or [None]
        if first in SETTINGS:
            settings[first] = float(rest[0]) if rest else True
        elif first == "like":
            if rest[0] not in sources or sources[rest[0]].suffix != ".sound":
                sys.exit(f"{path}: there is no {rest[0]}.sound")
            settings, lines = read(sources[rest[0]], {name: one for name, one in sources.items() if one != path})
        elif first:
            lines.append([first, *rest])
    return settings, lines


def make_one(path, sources, is_music):
    """Its entry in the bank, the path of its file, and that file."""
    settings, lines = read(path, sources)
    notation = path.read_bytes() if path.suffix == ".abc" else None
    made = f"music/{path.stem}" if is_music else f"sounds/{path.stem}"
    extension = ".ogg" if is_music else ".wav"
    # The tunes of a folder are one playlist.
    is_in_folder = is_music and path.parent != files.SOURCES / "music"
    is_alone = not is_in_folder or sum(other.parent == path.parent for other in sources.values()) == 1
    loops = is_alone if is_music else settings["loops"]

    def produce():
        with tempfile.TemporaryDirectory() as folder:
            workshop = Workshop(path, folder)
            mixed = workshop.play(notation, loops) if notation else workshop.synthesize(lines)
            if loops and not notation:
                mixed = workshop.join_ends(mixed)
            return workshop.level(mixed, "done" + extension, not loops)

    seconds, _, content = files.cached(produce, CODE, lines, notation, is_music, loops).partition(b"\n")
    pitches = [1, 1 + settings["vary"], 1 - settings["vary"]] if settings["vary"] else [1]
    entry = {"name": path.parent.name if is_in_folder else path.stem,
             "clips": [{"name": path.stem, "file": f"audio/{made}", "seconds": float(seconds), "volume": settings["volume"],
                        "pitch": pitch} for pitch in pitches]}
    if not is_music:
        entry |= {"loops": loops, "most": int(settings["most"])}
    return entry, f"audio/{made}{extension}", content


def make_all(pool):
    """The files of all sounds and tunes, and the bank, by their paths."""
    made, bank = {}, {"type": "SoundBank"}
    for key, folder in (("groups", "sounds"), ("playlists", "music")):
        sources = {}
        for path in files.below(files.SOURCES / folder).values():
            if sources.setdefault(path.stem, path) != path:
                sys.exit(f"{path} and {sources[path.stem]} have the same name")
        results = list(pool.map(lambda path: make_one(path, sources, folder == "music"), sources.values()))
        entries = {}
        for entry, _, _ in results:
            entries.setdefault(entry["name"], entry | {"clips": []})["clips"] += entry["clips"]
        bank[key] = list(entries.values())
        made |= {name: content for _, name, content in results}
    return made | {"audio/bank.json": json.dumps(bank).encode()}

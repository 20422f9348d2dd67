"""Where files are, and how they are read, written and kept for other builds."""

import hashlib
import json
import os
import re
import sys
import tempfile
import time
from pathlib import Path

ROOT = Path(__file__).resolve().parents[2]
SOURCES = ROOT / "assets"
CACHE = Path(os.environ.get("XDG_CACHE_HOME") or Path.home() / ".cache") / "four-lanes-build"
CACHE_SECONDS = 30 * 24 * 3600


def below(folder):
    """All files in and below a folder, in a fixed order, by their paths from there."""
    found = {}
    for directory, _, names in os.walk(folder):
        start = directory[len(str(folder)) + 1:]
        found |= {os.path.join(start, name): Path(directory, name) for name in names}
    return dict(sorted(found.items()))


def parse(content, name):
    """JSON as the engine reads it: with comments."""
    plain = re.sub(rb'("(?:[^"\\]|\\.)*")|//[^\n]*|/\*.*?\*/', lambda match: match[1] or b"", content, flags=re.S)
    try:
        return json.loads(plain)
    except ValueError as error:
        sys.exit(f"{name}: {error}")


def write(path, content):
    """Leaves a file alone that has this content. Whoever reads it meanwhile finds the old one or the new, whole."""
    if path.is_file() and path.read_bytes() == content:
        return
    path.parent.mkdir(parents=True, exist_ok=True)
    with tempfile.NamedTemporaryFile(dir=path.parent, delete=False) as file:
        file.write(content)
    os.chmod(file.name, 0o644)
    os.replace(file.name, path)


def digest(*parts):
    hashed = hashlib.sha256()
    for part in parts:
        hashed.update(hashlib.sha256(part if isinstance(part, bytes) else str(part).encode()).digest())
    return hashed.hexdigest()


def place_in_cache(*inputs):
    """The file for what is made from these inputs. All builds of one user share it."""
    CACHE.mkdir(parents=True, exist_ok=True)
    path = CACHE / digest(*inputs)
    if path.exists():
        path.touch()
    return path


def cached(produce, *inputs):
    """What `produce` gave when it last ran for these inputs, or gives now."""
    path = place_in_cache(*inputs)
    if not path.exists():
        write(path, produce())
    return path.read_bytes()


def sweep_cache():
    for path in CACHE.glob("*"):
        try:
            if path.stat().st_mtime < time.time() - CACHE_SECONDS:
                path.unlink()
        except FileNotFoundError:
            pass  # another build was first

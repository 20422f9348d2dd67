"""Makes what the programs load from the files below assets/. assets/README.md tells the formats.

    python3 tools/assets make BUILD      fills BUILD/assets; every build runs it
    python3 tools/assets look BUILD …    see tools/look --help
    python3 tools/assets art BUILD …     see tools/pictures
    python3 tools/assets screens BUILD …
    python3 tools/assets readme BUILD
"""

import sys
from pathlib import Path

from make import make

if len(sys.argv) < 3 or sys.argv[1] not in ("make", "look", "art", "screens", "readme"):
    sys.exit(__doc__)
command, build, arguments = sys.argv[1], Path(sys.argv[2]).resolve(), sys.argv[3:]
if command == "make":
    make(build)
else:
    import screens
    import sheets

    {"look": sheets.look, "art": sheets.art, "screens": screens.screens, "readme": screens.readme}[command](build, arguments)

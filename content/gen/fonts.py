"""The client's three fonts: DejaVu Sans, which has all letters and signs of the game, under the names it asks for."""

import subprocess
from pathlib import Path

from gen.kit.source import ContentError

CUTS = {"VERDANA": "Book", "VERDANAB": "Bold", "VERDANAI": "Oblique"}


def make(out):
    for name, cut in CUTS.items():
        command = ["fc-match", "-f", "%{file}", f"DejaVu Sans:style={cut}"]
        file = subprocess.run(command, capture_output=True, text=True, check=True).stdout
        if "DejaVuSans" not in file:
            raise ContentError("gen/fonts.py", "the packages fonts-dejavu-core and fonts-dejavu-extra are missing")
        out.app(f"Fonts/{name}.ttf", Path(file).read_bytes())

#!/usr/bin/python3
"""Puts the screenshots of a folder side by side into one: contact_sheet.py FOLDER"""

import math
import sys
from pathlib import Path

import cairo

WIDTH, GAP, CAPTION, SHEET = 640, 16, 26, "contact_sheet.png"


def main(folder):
    files = sorted(file for file in folder.glob("*.png") if file.name != SHEET)
    if not files:
        sys.exit(f"There are no screenshots in {folder}")
    screenshots = [cairo.ImageSurface.create_from_png(str(file)) for file in files]
    columns = min(len(files), max(2, math.isqrt(len(files))))
    height = max(screenshot.get_height() * WIDTH // screenshot.get_width() for screenshot in screenshots)
    rows = math.ceil(len(files) / columns)
    sheet = cairo.ImageSurface(cairo.FORMAT_RGB24, GAP + columns * (WIDTH + GAP), GAP + rows * (height + CAPTION + GAP))
    context = cairo.Context(sheet)
    context.set_font_size(16)
    for number, (file, screenshot) in enumerate(zip(files, screenshots)):
        context.save()
        context.translate(GAP + number % columns * (WIDTH + GAP), GAP + number // columns * (height + CAPTION + GAP))
        context.set_source_rgb(0.93, 0.88, 0.72)
        context.move_to(0, height + CAPTION - 8)
        context.show_text(file.stem)
        scale = WIDTH / screenshot.get_width()
        context.scale(scale, scale)
        context.set_source_surface(screenshot)
        context.get_source().set_filter(cairo.FILTER_BEST)
        context.paint()
        context.restore()
    sheet.write_to_png(str(folder / SHEET))
    print(folder / SHEET)


if __name__ == "__main__":
    main(Path(sys.argv[1]))

#!/usr/bin/python3
"""Puts screenshots side by side: contact_sheet.py FOLDER

Those in the folder itself make the sheet "tour", and those below each of its folders a sheet of that name. The sheets
go to FOLDER/sheets.
"""

import math
import shutil
import sys
from pathlib import Path

import cairo

WIDTH, HEIGHT, GAP, CAPTION = 640, 360, 16, 26
MOST_COLUMNS = 4


def draw(context, file, caption):
    screenshot = cairo.ImageSurface.create_from_png(str(file))
    context.set_source_rgb(0.93, 0.88, 0.72)
    context.move_to(0, HEIGHT + CAPTION - 8)
    context.show_text(caption)
    scale = min(WIDTH / screenshot.get_width(), HEIGHT / screenshot.get_height())
    context.scale(scale, scale)
    context.set_source_surface(screenshot)
    context.get_source().set_filter(cairo.FILTER_GOOD)
    context.paint()


def write_sheet(path, files, folder):
    """The captions are the files' paths below the folder."""
    columns = min(math.ceil(math.sqrt(len(files))), MOST_COLUMNS)
    rows = math.ceil(len(files) / columns)
    cell_width, cell_height = WIDTH + GAP, HEIGHT + CAPTION + GAP
    sheet = cairo.ImageSurface(cairo.FORMAT_RGB24, GAP + columns * cell_width, GAP + rows * cell_height)
    for number, file in enumerate(files):
        context = cairo.Context(sheet)
        context.set_font_size(16)
        context.translate(GAP + number % columns * cell_width, GAP + number // columns * cell_height)
        draw(context, file, str(file.relative_to(folder).with_suffix("")))
    sheet.write_to_png(str(path))
    print(path)


def main(folder):
    sheets = folder / "sheets"
    shutil.rmtree(sheets, ignore_errors=True)
    groups = {"tour": (sorted(folder.glob("*.png")), folder)}
    groups |= {below.name: (sorted(below.rglob("*.png")), below) for below in sorted(folder.iterdir())
               if below.is_dir()}
    if not any(files for files, _ in groups.values()):
        sys.exit(f"There are no screenshots in {folder}")
    sheets.mkdir()
    for name, (files, root) in groups.items():
        if files:
            write_sheet(sheets / f"{name}.png", files, root)


if __name__ == "__main__":
    main(Path(sys.argv[1]))

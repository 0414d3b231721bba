"""The kit atlas: every part of the interface in one picture, with a side file that names the parts."""

import numpy as np

from gen import controls, frames, paint, style

PATH = "UI/Login/textures/kit"
WIDTH, GAP = 2048, 3

# A layout stretches whole pictures, so its buttons come in these sizes only.
BUTTONS = {
    "button": [(84, 32), (110, 36), (150, 42), (200, 46), (260, 54)],
    "main": [(110, 36), (150, 42), (200, 46), (260, 54)],
    "row": [(190, 30), (260, 36)],
}
KNOBS = {"close": (32,), "left": (36, 56), "right": (36, 56), "up": (28,), "down": (28,), "plus": (36,), "minus": (36,)}


def parts():
    """Name, picture, and the border in units that keeps its size when the picture is stretched."""
    window = frames.window(124, 150)
    yield "window", window, 62
    yield "plate", frames.plate(60, 80), 16
    yield "tooltip", frames.plate(40, 60, notch=4, rim=(0.8, 2.2), alpha=0.97), 12
    yield "inset", frames.inset(48, 48), 14
    yield "field", frames.inset(40, 40, rim=style.GOLD, bright=0.8), 12
    yield "field_on", frames.inset(40, 40, rim=style.GOLD, bright=1.2, glow=style.BRIGHT), 12
    yield "slot", frames.inset(44, 44, rim=style.GOLD), 12
    yield "slot_worn", frames.inset(44, 44, colour="#1A0C22", rim=style.GOLD, glow=style.EQUIPMENT), 12
    yield "glow", frames.glow(52, 52), 16
    yield "title", frames.title(150, 38), (50, 4, 50, 4)
    yield "trough", frames.inset(32, 18, notch=3), 8
    yield "gem", controls.gem(22, 26), 0
    yield "thumb", controls.gem(14, 40), (5, 16, 5, 16)
    yield "coin", controls.coin(20), 0
    yield "rule", controls.rule(200), 0
    yield "knot", controls.knot(), 0
    yield "watermark", controls.watermark(200), 0
    for name, colour in (("hp", style.HP), ("mp", style.MP), ("exp", style.EXPERIENCE), ("good", style.GOOD)):
        yield f"bar_{name}", controls.liquid(14, colour), 0
    yield "clear", paint.blank(8, 8), 0
    for state in controls.STATES:
        yield f"check_{state}", controls.check(28, state), 0
        yield f"tab_{state}", controls.tab(100, 34, state), (14, 4, 14, 12)
        for kind, sizes in BUTTONS.items():
            yield f"{kind}_{state}", controls.button(48, 40, kind, state), 14
            for width, height in sizes:
                yield f"{kind}{width}x{height}_{state}", controls.button(width, height, kind, state), 14
        for sign, sizes in KNOBS.items():
            for size in sizes:
                yield f"{sign}{size}_{state}", controls.knob(size, sign, state), 0


def pack(pictures):
    """Places the pictures in rows, the highest first: upper left corners by name, and the height needed."""
    places, x, y, row = {}, GAP, GAP, 0
    for name, picture in sorted(pictures.items(), key=lambda item: (-item[1].shape[0], item[0])):
        height, width = picture.shape[:2]
        if x + width + GAP > WIDTH:
            x, y, row = GAP, y + row + GAP, 0
        places[name], row = (x, y), max(row, height)
        x += width + GAP
    return places, -(-(y + row + GAP) // 4) * 4


def sheet():
    """The atlas and its sprites: rectangles in pixels from the lower left, as the client counts."""
    drawn = list(parts())
    pictures = {name: picture for name, picture, _ in drawn}
    places, height = pack(pictures)
    atlas, sprites = paint.blank(WIDTH, height), []
    for name, picture, border in drawn:
        x, y = places[name]
        paint.place(atlas, np.pad(picture, ((1, 1), (1, 1), (0, 0)), mode="edge"), x - 1, y - 1)
        sprite = {"name": name, "rect": [x, height - y - picture.shape[0], picture.shape[1], picture.shape[0]]}
        if border:
            sides = border if isinstance(border, tuple) else (border,) * 4
            sprite["border"] = [side * style.PIXELS for side in sides]
        sprites.append(sprite)
    return atlas, sprites


def make(out):
    atlas, sprites = sheet()
    out.app(PATH + ".png", paint.png(atlas))
    out.app(PATH + ".sprites.json", {"pixelsPerUnit": style.PIXELS, "sprites": sorted(sprites, key=lambda s: s["name"])})

"""The kit atlas: every part of the interface in one image, with a side file that names the parts."""

import functools
import json
import re

import numpy as np

from gen import icons
from gen.drawing import controls, frames, paint, style
from gen.kit.packs import APP
from gen.kit.source import ROOT, ContentError
from gen.kit.sprites import OUTSETS

INPUTS = ["../src/ui/core/kit/look.h"]

PATH = "UI/Login/textures/kit"
WIDTH, GAP, BIG = 2048, 3, 1.25

# A layout stretches whole images, so its buttons come in these sizes only.
BUTTONS = {
    "button": [(84, 32), (110, 36), (150, 42), (200, 46), (260, 54)],
    "main": [(110, 36), (150, 42), (200, 46), (260, 54)],
    "row": [(190, 30), (260, 36)],
}
INNER = {"window": "panel", "title": "caption"}  # the same without its shadow
FIELDS = [(200, 44), (320, 44)]
KNOBS = {"close": (32,), "left": (36, 56), "right": (36, 56), "up": (28,), "down": (28,), "plus": (36,), "minus": (36,),
         "resize": (36,), "play": (36,), "stop": (36,), "options": (36,)}
CLASSES = {"warrior": ("blade", "steel"), "rogue": ("bow", "ash"), "mage": ("flame", "fire"), "priest": ("sun", "gold")}


def parts():
    """Name, image, and the border in units that keeps its size when the image is stretched."""
    yield from panels()
    yield from ornaments()
    yield from grounds()
    for state in controls.STATES:
        yield from buttons(state)


def panels():
    yield "window", frames.window(124, 150), 62
    yield "frame", frames.window(60, 80, margin=1, ornate=False), 18
    yield "plate", frames.plate(60, 80), 16
    yield "tooltip", frames.plate(40, 60, notch=4, rim=(0.8, 2.2), alpha=0.97), 12
    yield "face", frames.face(48, 48), 14
    yield "rim", frames.rim(48, 48), 14
    yield "inset", frames.inset(48, 48), 14
    yield "field", frames.inset(40, 40, rim=style.GOLD, bright=0.8), 12
    for width, height in FIELDS:
        yield f"field{width}x{height}", frames.inset(width, height, rim=style.GOLD, bright=0.8), 0
    yield "field_on", frames.inset(40, 40, rim=style.GOLD, bright=1.2, glow=style.BRIGHT), 12
    yield "slot", frames.inset(44, 44, rim=style.GOLD), 12
    yield "slot_worn", frames.inset(44, 44, colour="#1A0C22", rim=style.GOLD, glow=style.EQUIPMENT), 12
    yield "glow", frames.glow(52, 52), 16
    yield "picture", frames.picture_frame(60, 60), 20
    yield "title", frames.title(150, 38), (50, 4, 50, 4)
    yield "trough", frames.inset(32, 18, notch=3), 8


def ornaments():
    yield "gem", controls.gem(22, 26), 0
    yield "thumb", controls.gem(14, 40), (5, 16, 5, 16)
    yield "coin", controls.coin(20), 0
    yield "rule", controls.rule(200), 0
    yield "knot", controls.knot(), 0
    yield "watermark", controls.watermark(200), 0
    yield "crest1", crest(80, "red", "flame"), 0
    yield "crest2", crest(80, "blue", "tower"), 0


def grounds():
    """What fills bars, darkens what lies below, or lies under a window's pages."""
    for name, colour in (("hp", style.HP), ("mp", style.MP), ("exp", style.EXPERIENCE), ("good", style.GOOD)):
        yield f"bar_{name}", controls.liquid(14, colour), 0
    yield "bar_plain", controls.liquid(14, "#D8D8D8"), 0  # for the client to tint
    yield "clear", paint.blank(8, 8), 0
    shade = paint.blank(8, 8)
    paint.over(shade, style.INK, 0.55)
    yield "shade", shade, 0
    fade = paint.blank(8, 64)
    paint.over(fade, style.INK, np.linspace(0, 1, 64)[:, None] ** 1.4 * 0.85)
    yield "fade", fade, 0
    leather = style.Piece(8, 64)
    leather.fill(paint.ramp(leather.v, (0, "#2A1D13"), (0.25, style.INNER), (1, style.PANEL)), 0.98)
    yield "leather", leather.done(), 0  # the ground of a window whose pages lie under its rim


def buttons(state):
    card = {"down": frames.glow(112, 140, "#A8642C"), "on": frames.glow(112, 140)}.get(state, paint.blank(8, 8))
    yield f"card_{state}", card, 0
    yield f"check_{state}", controls.check(28, state), 0
    yield f"tab_{state}", controls.tab(100, 34, state), (14, 4, 14, 12)
    for kind, sizes in BUTTONS.items():
        yield f"{kind}_{state}", controls.button(48, 40, kind, state), 14
        for width, height in sizes:
            yield f"{kind}{width}x{height}_{state}", controls.button(width, height, kind, state), 14
    # Of several choices the chosen one is shown held down, so that image has to stand out.
    choice = ("main", "on") if state == "down" else ("button", state)
    yield f"choice_{state}", controls.button(260, 54, *choice), 14
    for job, (glyph, tint) in CLASSES.items():
        sign = functools.partial(icons.sign, glyph=glyph, tint="slate" if state == "off" else tint, size=66)
        yield f"class_{job}_{state}", controls.button(66, 66, *choice, sign=sign), 0
    for sign, sizes in KNOBS.items():
        for size in sizes:
            yield f"{sign}{size}_{state}", controls.knob(size, sign, state), 0


def crest(size, colour, glyph):
    """A nation's arms: its sign on a shield."""
    piece = style.Piece(size, size)
    icons.sign(piece, "arms", colour, size * 1.15)
    icons.sign(piece, glyph, "white", size * 0.56)
    return piece.done()


def pack(images):
    """Places the images in rows, the highest first: upper left corners by name, and the height needed."""
    places, x, y, row = {}, GAP, GAP, 0
    for name, image in sorted(images.items(), key=lambda item: (-item[1].shape[0], item[0])):
        height, width = image.shape[:2]
        if x + width + GAP > WIDTH:
            x, y, row = GAP, y + row + GAP, 0
        places[name], row = (x, y), max(row, height)
        x += width + GAP
    return places, -(-(y + row + GAP) // 4) * 4


def entries(name, rect, border):
    """A part as the client knows it. What stretches has a "big_" twin for canvases that are 1080 units high, not 768;
    what has a shadow also goes without it, for images that can't reach beyond their element."""
    sprite = {"name": name, "rect": rect}
    if not border:
        return [sprite]
    sprite["border"] = [side * style.PIXELS for side in (border if isinstance(border, tuple) else (border,) * 4)]
    if name not in INNER:
        return [sprite, {**sprite, "name": "big_" + name, "pixelsPerUnit": BIG}]
    x, y, width, height = rect
    cut = OUTSETS[name] * style.PIXELS
    border = tuple(side / style.PIXELS - OUTSETS[name] for side in sprite["border"])
    return [sprite, *entries(INNER[name], [x + cut, y + cut, width - 2 * cut, height - 2 * cut], border)]


def sheet():
    """The atlas and its sprites: rectangles in pixels from the lower left, as the client counts."""
    drawn = list(parts())
    places, height = pack({name: image for name, image, _ in drawn})
    atlas, sprites = paint.blank(WIDTH, height), []
    for name, image, border in drawn:
        x, y = places[name]
        paint.place(atlas, np.pad(image, ((1, 1), (1, 1), (0, 0)), mode="edge"), x - 1, y - 1)
        sprites += entries(name, [x, height - y - image.shape[0], image.shape[1], image.shape[0]], border)
    return atlas, sorted(sprites, key=lambda sprite: sprite["name"])


def make(out):
    atlas, sprites = sheet()
    out.app(PATH + ".png", paint.png(atlas))
    out.app(PATH + ".sprites.json", {"pixelsPerUnit": style.PIXELS, "sprites": sprites})


def finish(out, world):
    """The client's own windows name parts of the kit: each must be there."""
    names = {sprite["name"] for sprite in json.loads(world.files[APP, PATH + ".sprites.json"])["sprites"]}
    source = INPUTS[0]
    for number, line in enumerate((ROOT / source).read_text("utf-8").splitlines(), 1):
        for name in re.findall(r'\b(?:sprite|rim|pressed) = "(\w+)"', line):
            if name not in names:
                raise ContentError(f"{source}:{number}", f"the kit has no part '{name}'")

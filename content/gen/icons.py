"""Icons of items and skills: a sign in its materials on a dark plate, whose rim tells how rare the thing is."""

import functools
import math

import numpy as np

from gen.drawing import paint, style
from gen.drawing.glyphs import GLYPHS, draw
from gen.drawing.style import Piece, between, plaque
from gen.kit import names
from gen.kit.source import ContentError

SIZE = 96

TINTS = {
    "ash": "#B99A6B",
    "blue": "#3F7FD0",
    "bone": "#D9CDB0",
    "cloud": "#9FB0BC",
    "copper": "#C0713A",
    "fire": "#E2622A",
    "gold": "#D9A63C",
    "green": "#5FA046",
    "oak": "#8A5A30",
    "red": "#B5382E",
    "sand": "#C9AE7C",
    "slate": "#66727E",
    "steel": "#98A4AF",
    "violet": "#8B52B8",
    "white": "#E4E2D8",
    "willow": "#9B8A56",
}
MATERIALS = {
    "leather": "#5A3A22",
    "wood": "#7A5630",
    "cord": "#C9BD9A",
    "paper": "#D8C394",
    "ink": "#4A3420",
    "dark": "#17110D",
    "glass": "#7E98A2",
}


def metal(colour):
    """A scale from shadow to gleam around a colour; shadows turn to brown, lights to cream."""
    def mix(other, amount):
        mixed = paint.rgb(colour) * (1 - amount) + paint.rgb(other) * amount
        return "#" + "".join(f"{round(255 * part):02X}" for part in mixed)

    return [(0, mix("#0A0503", 0.9)), (0.2, mix("#1A0E08", 0.62)), (0.43, colour),
            (0.68, mix("#FFF2D0", 0.34)), (1, mix("#FFFCF0", 0.85))]


def sign(piece, glyph, tint, size=SIZE):
    """Draws the sign into the middle of the piece."""
    turn, shapes = GLYPHS[glyph]
    scale = size / SIZE * (0.96 if turn == 45 else 0.8)
    covers = []
    for material, roundness, path in shapes:
        def turned(context):
            context.translate(piece.size[0] / 2 - piece.margin, piece.size[1] / 2 - piece.margin)
            context.rotate(math.radians(turn))
            context.scale(scale, scale)
            context.translate(-48, -48)
            draw(context, path)
        covers.append((material, roundness * scale, piece.mask(turned)))
    piece.shadow(np.max([cover for material, _, cover in covers if material != "glow"], 0), 5, 0.85)
    for material, roundness, cover in covers:
        colour = TINTS[tint] if material == "tint" else MATERIALS.get(material) or TINTS.get(material)
        area = paint.bounds(cover, 40)
        if material == "glow":
            paint.over(piece.image[area], TINTS[tint], np.clip(paint.blur(cover[area], 22) * 0.9, 0, 1) * 0.55)
        elif material == "shade":
            paint.over(piece.image[area], "#0A0604", cover[area] * 0.5)
        else:
            paint.over(piece.image[area], "#080402", np.clip(paint.blur(cover[area], 2) * 2.2, 0, 1) * 0.8)
            piece.emboss(cover, roundness * 0.9, metal(colour), steep=0.9)


@functools.cache
def plate(tint, rarity):
    piece = Piece(SIZE, SIZE)
    edge = piece.edge(lambda context: plaque(context, 0, 0, SIZE, SIZE, 7), 14)
    far = np.hypot(piece.u - 0.5, piece.v - 0.46) * 2
    warm = paint.rgb(TINTS[tint]) * 0.22 + paint.rgb("#2A2018") * 0.78
    piece.fill(style.INK, 1)
    piece.fill(warm * (1 - 0.72 * paint.smooth(0, 1.25, far))[..., None] * 1.25, between(edge, 1))
    piece.fill("#000000", np.clip(1 - (edge - 3) / 10, 0, 1) ** 2 * 0.6 * between(edge, 3))
    piece.bar(edge, 1, 4, metal(style.RARITY[rarity]) if rarity else style.BRONZE, 1.1 if rarity else 0.9)
    return piece.image


def icon(glyph, tint, rarity=""):
    """An icon as a PNG file. Rarity: magic, unique, upgraded, reverse or nothing."""
    piece = Piece(SIZE, SIZE)
    piece.image[:] = plate(tint, rarity)
    sign(piece, glyph, tint)
    return paint.png(piece.done(1))


def make(out):
    for wanted in names.icons():
        if wanted.glyph not in GLYPHS or wanted.tint not in TINTS:
            raise ContentError(wanted.where, f"there is no sign '{wanted.glyph}' in '{wanted.tint}'")
        out.asset(f"Icons/{wanted.name}.png", icon(wanted.glyph, wanted.tint, wanted.rarity))

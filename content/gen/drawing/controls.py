"""Controls in their states: buttons, tabs, switches, bars, and the signs on small round buttons."""

import math

import numpy as np

from gen.drawing import paint
from gen.drawing.style import BRIGHT, BRONZE, GOLD, INK, Piece, between, diamond, plaque, stroked

STATES = ("normal", "down", "on", "off")
BRIGHTNESS = {"normal": 1.0, "down": 0.75, "on": 1.15, "off": 0.5}

BODIES = {  # how each kind of button is coloured from top to bottom, by state
    "button": {"normal": ("#5E4427", "#3A2815", "#2B1C0E"), "down": ("#1A1008", "#2A1B0D", "#432D17"),
               "on": ("#8E6630", "#6B491F", "#7F5823"), "off": ("#35302B", "#28241F", "#1D1A17")},
    "main": {"normal": ("#B4562C", "#80321A", "#5C1E0E"), "down": ("#3A1308", "#58210F", "#7F361B"),
             "on": ("#D06C34", "#A2441D", "#B55528"), "off": ("#35302B", "#28241F", "#1D1A17")},
    "row": {"normal": ("#2C2016", "#241A11", "#1D140D"), "down": ("#150D07", "#20150B", "#33230F"),
            "on": ("#7A5727", "#5C4019", "#6B4A1D"), "off": ("#1F1B17", "#1A1714", "#171411")},
}
OPEN_TAB = ("#7C3418", "#4E1D0D", "#3A150A")  # told from the others by its hue, and dark enough for a light caption


def button(width, height, kind, state, notch=6, sign=None):
    piece = Piece(width, height)
    edge = piece.edge(lambda context: plaque(context, 0, 0, width, height, notch), 14)
    top, middle, bottom = BODIES[kind][state]
    inside = between(edge, 1)
    piece.fill(INK, between(edge, 0))
    piece.fill(paint.ramp(piece.v, (0, top), (0.55, middle), (1, bottom)), inside)
    if state == "down":
        piece.fill("#000000", np.clip(1 - (edge - 2.6) / 7, 0, 1) ** 2 * np.clip(1.3 - piece.v, 0, 1) * 0.7 * inside)
    else:
        piece.fill("#000000", np.clip(1 - (edge - 2.6) / 8, 0, 1) ** 2 * 0.35 * inside)
        piece.light("#FFE2A8", between(edge, 3.2, 4.1) * np.clip(1 - piece.v * 2.5, 0, 1) * 0.22)
    if state == "on":
        piece.light("#FFC45C", np.exp(-((piece.u - 0.5) / 0.4) ** 2 - ((piece.v - 1) / 0.5) ** 2) * 0.4 * inside)
    thin = kind == "row"
    bright = BRIGHTNESS[state] * (0.6 if thin and state != "on" else 1)
    piece.bar(edge, 1, 2.4 if thin else 3.2, BRONZE if state == "off" else GOLD, bright)
    if sign:
        sign(piece)
    return piece.done()


def _solid(*corners):
    def draw(context):
        for point in corners:
            context.line_to(*point)
        context.fill()
    return draw


SIGNS = {  # drawn between -1 and 1
    "close": stroked(0.3, [(-0.5, -0.5), (0.5, 0.5)], [(0.5, -0.5), (-0.5, 0.5)]),
    "left": stroked(0.3, [(0.22, -0.55), (-0.33, 0), (0.22, 0.55)]),
    "right": stroked(0.3, [(-0.22, -0.55), (0.33, 0), (-0.22, 0.55)]),
    "up": stroked(0.3, [(-0.55, 0.22), (0, -0.33), (0.55, 0.22)]),
    "down": stroked(0.3, [(-0.55, -0.22), (0, 0.33), (0.55, -0.22)]),
    "resize": stroked(0.3, [(-0.42, 0.42), (0.42, -0.42)], [(-0.02, -0.45), (0.45, -0.45), (0.45, 0.02)],
                      [(0.02, 0.45), (-0.45, 0.45), (-0.45, -0.02)]),
    "plus": stroked(0.3, [(-0.5, 0), (0.5, 0)], [(0, -0.5), (0, 0.5)]),
    "minus": stroked(0.3, [(-0.5, 0), (0.5, 0)]),
    "play": _solid((-0.38, -0.6), (0.64, 0), (-0.38, 0.6)),
    "stop": _solid((-0.45, -0.45), (0.45, -0.45), (0.45, 0.45), (-0.45, 0.45)),
    "options": stroked(0.22, *([(-0.5, y), (0.5, y)] for y in (-0.42, 0, 0.42))),
}


def knob(size, sign, state):
    """A round button with a sign."""
    piece, middle = Piece(size, size), size / 2
    edge = middle - 0.5 - np.hypot(piece.x - middle, piece.y - middle)
    top, centre, bottom = BODIES["button"][state]
    piece.fill(INK, between(edge, 0))
    piece.fill(paint.ramp(piece.v, (0, top), (0.55, centre), (1, bottom)), between(edge, 1))
    piece.fill("#000000", np.clip(1 - (edge - 2.6) / 6, 0, 1) ** 2 * (0.7 if state == "down" else 0.4) * between(edge, 2.6))
    piece.bar(edge, 1, 3.4, BRONZE if state == "off" else GOLD, BRIGHTNESS[state])

    def draw(context):
        context.translate(middle, middle + (0.6 if state == "down" else 0))
        context.scale(middle * 0.78, middle * 0.78)
        SIGNS[sign](context)

    cover = piece.mask(draw)
    piece.shadow(cover, 1.5, 0.9)
    piece.emboss(cover, 1.4, BRONZE if state == "off" else GOLD, steep=1, bright=BRIGHTNESS[state] * 1.25)
    return piece.done()


def check(size, state):
    """A box to tick: "on" is ticked, "down" is held."""
    piece = Piece(size, size)
    edge = piece.edge(lambda context: plaque(context, 0, 0, size, size, 4), 10)
    piece.fill(INK, between(edge, 0))
    piece.fill("#2A1B0D" if state == "down" else "#0B0805", between(edge, 1))
    piece.fill("#000000", np.clip(1 - (edge - 2) / 6, 0, 1) * np.clip(1.2 - piece.v * 1.2, 0, 1) * 0.7 * between(edge, 2))
    piece.bar(edge, 1, 3, BRONZE if state == "off" else GOLD, 0.85)
    if state == "on":
        points = [(size * x, size * y) for x, y in ((0.26, 0.5), (0.44, 0.7), (0.78, 0.26))]
        tick = piece.mask(stroked(size * 0.13, points))
        piece.light(BRIGHT, paint.blur(tick, 8) * 0.8)
        piece.emboss(tick, 1.6, steep=1, bright=1.3)
    return piece.done()


def tab(width, height, state):
    """Stands on the upper edge of a panel; "on" is the open one."""
    piece = Piece(width, height)
    edge = piece.edge(lambda context: plaque(context, 0, 0, width, height * 2, 7), 12)
    top, middle, bottom = OPEN_TAB if state == "on" else BODIES["row"][state]
    piece.fill(INK, between(edge, 0))
    piece.fill(paint.ramp(piece.v, (0, top), (0.6, middle), (1, bottom)), between(edge, 1))
    piece.fill("#000000", np.clip(1 - (edge - 2.6) / 8, 0, 1) ** 2 * 0.35 * between(edge, 2.6))
    piece.bar(edge, 1, 3.2 if state == "on" else 2.4, GOLD, BRIGHTNESS[state] * (1 if state == "on" else 0.65))
    return piece.done()


def liquid(height, colour):
    """The filling of a bar: light above, dark below, a gleam across."""
    piece = Piece(8, height)
    tone = paint.rgb(colour)
    shades = np.interp(piece.v, [0, 0.18, 0.5, 0.55, 1], [1.15, 1.45, 1.0, 0.8, 0.5])
    piece.fill(np.clip(shades[..., None] * tone, 0, 1), 1)
    return piece.done()


def gem(width, height):
    """The handle of sliders and scroll bars: a faceted stud."""
    piece = Piece(width, height)
    edge = piece.edge(lambda context: plaque(context, 0, 0, width, height, 4), 12)
    piece.fill(INK, between(edge, 0))
    piece.fill(paint.ramp(piece.v, (0, "#8A6430"), (0.5, "#5E4020"), (1, "#3A2612")), between(edge, 1))
    piece.bar(edge, 1, 3.2)
    size = min(width, height) * 0.42
    piece.emboss(piece.mask(lambda context: diamond(context, width / 2, height / 2, size, size)), 2, steep=0.8)
    return piece.done()


def coin(size):
    piece, middle = Piece(size, size), size / 2
    edge = middle - 0.5 - np.hypot(piece.x - middle, piece.y - middle)
    piece.fill(INK, between(edge, 0))
    piece.fill(paint.ramp(piece.u * 0.4 + piece.v * 0.6, (0, "#F6DC8E"), (0.5, "#C99A3F"), (1, "#80541C")), between(edge, 0.7))
    piece.bar(edge, 0.7, 3, bright=1.1)
    star = piece.mask(lambda context: compass(context, middle, middle, middle * 0.62))
    piece.shadow(star, 1, 0.6)
    piece.emboss(star, 2, steep=0.9, bright=1.15)
    return piece.done()


def compass(context, x, y, radius):
    """The sign of the game: a star with four long and four short points."""
    for step in range(16):
        reach = radius * (0.24 if step % 2 else 0.55 if step % 4 else 1)
        angle = step * math.pi / 8
        context.line_to(x + reach * math.sin(angle), y - reach * math.cos(angle))
    context.fill()


def rule(width):
    """A line that fades out on both sides."""
    piece = Piece(width, 3)
    fade = np.clip(1 - np.abs(piece.u * 2 - 1), 0, 1) ** 0.7
    piece.fill(INK, fade * 0.7)
    piece.fill(BRIGHT, between(1.5 - np.abs(piece.y - 1.5), 0.8) * fade)
    return piece.done()


def knot():
    """Sits in the middle of a line."""
    piece = Piece(26, 12)

    def diamonds(context):
        diamond(context, 13, 6, 10, 10)
        diamond(context, 3.5, 6, 5, 4)
        diamond(context, 22.5, 6, 5, 4)

    cover = piece.mask(diamonds)
    piece.fill(INK, np.clip(paint.blur(cover, 3) * 1.6, 0, 1))
    piece.emboss(cover, 2.5, steep=0.8)
    return piece.done()


def watermark(size):
    """The game's sign, engraved faintly into an empty panel."""
    piece, middle = Piece(size, size), size / 2
    far = np.hypot(piece.x - middle, piece.y - middle) / middle
    rings = sum(np.exp(-((far - place) * middle / 0.7) ** 2) for place in (0.97, 0.9, 0.52))
    turn = np.arctan2(piece.y - middle, piece.x - middle)
    marks = (np.abs((turn * 16 / math.pi) % 1 - 0.5) > 0.46) * between((far - 0.9) * middle, 0, 0.07 * middle)
    star = piece.mask(lambda context: compass(context, middle, middle, middle * 0.84))
    half = ((turn * 8 / math.pi) % 2 < 1) * 0.6 + 0.4
    piece.fill(BRIGHT, np.clip(rings + marks + star * half, 0, 1) * 0.13)
    return piece.done()

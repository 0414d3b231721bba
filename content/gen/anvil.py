"""The anvil's window: the forge behind its slots, the iron covers, and the bars that tell success from failure."""

import math

import numpy as np

from gen import icons
from gen.drawing import paint
from gen.drawing.style import BRONZE, GOLD, Piece, diamond, plaque, stroked

ART = "UI/QelmExport/MagicAnvilNpc/art/"
WIDTH, COVER = 328, 78  # of the forge; each cover shuts half of its height
FRAMES = 10
IRON = icons.metal("#4A4C52")


def _anvil(context, x, y, size):
    """Its outline, about the middle of its face."""
    context.save()
    context.translate(x, y)
    context.scale(size / 100, size / 100)
    context.move_to(-52, 2)
    for point in ((-24, 2), (-24, -2), (46, -2), (46, 10)):
        context.line_to(*point)
    context.curve_to(26, 14, 20, 20, 22, 30)
    for point in ((36, 38), (36, 44), (-24, 44), (-24, 38), (-10, 30)):
        context.line_to(*point)
    context.curve_to(-8, 16, -36, 20, -52, 2)
    context.fill()
    context.restore()


def forge():
    """Embers below, and arrows that lead from the item over its materials to what comes of it."""
    piece = Piece(WIDTH, 2 * COVER)
    piece.fill(paint.ramp(piece.v, (0, "#0C0806"), (1, "#22120A")), 1)
    piece.light("#E2622A", np.exp(-((piece.u - 0.5) / 0.42) ** 2) * piece.v ** 2.5 * 0.42)
    for x in (86, WIDTH - 86):
        piece.raised(stroked(2.4, [(x - 3, COVER - 7), (x + 3, COVER), (x - 3, COVER + 7)]))
    return piece.done()


def emblem():
    """Stands where the preview will."""
    piece = Piece(56, 56)
    piece.raised(lambda context: _anvil(context, 29, 19, 44), BRONZE)
    return piece.done(4) * 0.7


def cover(upper):
    """Riveted iron. The two meet in a gold seam, over a boss of which each carries half."""
    piece = Piece(WIDTH, COVER)
    seam = COVER if upper else 0
    edge = piece.edge(lambda context: plaque(context, 0, 0, WIDTH, COVER, 1), 16)
    brushed = paint.blur(np.random.default_rng(upper).random(edge.shape).astype(np.float32), 2)
    piece.fill(paint.ramp(0.3 - 0.14 * piece.v + (brushed - 0.5) * 0.25, *IRON), 1)
    piece.fill("#000000", np.clip(1 - (edge - 3) / 12, 0, 1) ** 2 * 0.6)
    piece.bar(edge, 0.4, 3.4, GOLD)

    def rivets(context):
        for x in np.linspace(16, WIDTH - 16, 9):
            context.arc(x, 13 if upper else COVER - 13, 3, 0, 2 * math.pi)
            context.fill()
    piece.raised(rivets, BRONZE)
    piece.raised(lambda context: diamond(context, WIDTH / 2, seam, 130, 104), BRONZE)
    piece.fill("#1A120C", piece.mask(lambda context: diamond(context, WIDTH / 2, seam, 114, 90)))
    piece.raised(lambda context: _anvil(context, WIDTH / 2, seam - 12, 60))
    return piece.done()


def bar(frame, glow, core):
    """Light breaks through the seam, and spreads with each frame."""
    piece = Piece(WIDTH, 2 * COVER)
    heat = (frame + 1) / FRAMES
    x, y = piece.x - WIDTH / 2, piece.y - COVER
    radius, angle = np.hypot(x, y), np.arctan2(y, x)
    along = np.exp(-(np.abs(x) / (20 + 150 * heat)) ** 4)
    rays = (0.5 + 0.5 * np.cos(14 * angle + frame * 0.5)) ** 3 * np.exp(-(radius / (15 + 85 * heat)) ** 2)
    piece.fill(glow, np.clip(along * np.exp(-(y / (4 + 16 * heat)) ** 2) * 0.8 + rays * heat * 0.8, 0, 1))
    piece.fill(core, np.clip(along * np.exp(-(y / (1 + 2.5 * heat)) ** 2) + np.exp(-(radius / (22 * heat)) ** 2) * heat, 0, 1))
    dice = np.random.default_rng(7)

    def sparks(context):
        for turn, speed in zip(dice.uniform(0, 2 * math.pi, 40), dice.uniform(0.3, 1, 40)):
            x = WIDTH / 2 + math.cos(turn) * speed * heat * 150
            y = COVER + math.sin(turn) * speed * heat * 70
            context.arc(x, y, 1.3, 0, 2 * math.pi)
            context.fill()
    piece.fill(core, piece.mask(sparks))
    return piece.done(1)


def make(out):
    images = {"forge": forge(), "emblem": emblem(), "cover_upper": cover(True), "cover_lower": cover(False)}
    for frame in range(FRAMES):
        images[f"item_loadbar{frame:04}"] = bar(frame, "#FFC850", "#FFFBE8")
        images[f"item_failbar{frame:04}"] = bar(frame, "#D8241A", "#FF9A48")
    for name, image in images.items():
        out.asset(f"{ART}{name}.png", paint.png(image))

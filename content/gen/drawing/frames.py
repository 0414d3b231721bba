"""Frames: windows, panels, sunk fields, slots and title plates. All of them stretch between their corners."""

import numpy as np

from gen.drawing import paint
from gen.drawing.style import BRONZE, GOLD, INK, INNER, PANEL, Piece, between, diamond, mirrored, plaque, scrollwork


def _stud(context):
    """In the notch of an upper left corner."""
    context.arc(4.6, 4.6, 4, 0, 7)
    context.fill()


def window(width, height, margin=10, ornate=True):
    """The frame of a window: gold rim, scrollwork in the corners, a stud in each notch, and its shadow."""
    piece = Piece(width, height, margin)
    outline = lambda context: plaque(context, 0, 0, width, height, 10)
    edge = piece.edge(outline, 14)
    piece.shadow(piece.mask(outline), margin / 2, 0.8)
    piece.fill(INK, between(edge, 0))
    piece.fill(paint.ramp(piece.v, (0, "#2A1D13"), (0.25, INNER), (1, PANEL)), between(edge, 1) * 0.965)
    piece.fill("#000000", np.clip(1 - (edge - 4) / 9, 0, 1) ** 2 * 0.6 * between(edge, 4))
    piece.bar(edge, 1, 4.2)
    piece.fill(INK, between(edge, 4.2, 5) * 0.8)
    piece.bar(edge, 7.6, 8.6, alpha=0.5)
    if ornate:
        curls = piece.mask(lambda context: mirrored(context, width, height, scrollwork))
        piece.shadow(curls, 1.5, 0.9)
        piece.emboss(curls, 1.1)
    studs = piece.mask(lambda context: mirrored(context, width, height, _stud))
    piece.fill(INK, np.clip(paint.blur(studs, 3) * 1.8, 0, 1))
    piece.emboss(studs, 4, steep=1)
    return piece.done()


def plate(width, height, notch=6, top="#241A11", bottom=PANEL, rim=(1, 3), metal=GOLD, bright=1.0, alpha=0.96):
    """A plain panel: what windows are divided into, and what small ones are made of."""
    piece = Piece(width, height)
    edge = piece.edge(lambda context: plaque(context, 0, 0, width, height, notch), 12)
    piece.fill(INK, between(edge, 0))
    piece.fill(paint.ramp(piece.v, (0, top), (1, bottom)), between(edge, 1) * alpha)
    piece.fill("#000000", np.clip(1 - (edge - rim[1]) / 6, 0, 1) ** 2 * 0.5 * between(edge, rim[1]))
    piece.bar(edge, *rim, metal, bright)
    return piece.done()


def face(width, height, notch=6):
    """The body of a panel or button in white: the client colours it."""
    piece = Piece(width, height)
    edge = piece.edge(lambda context: plaque(context, 0, 0, width, height, notch), 12)
    piece.fill(paint.ramp(piece.v, (0, "#FFFFFF"), (1, "#D8D4CE")), between(edge, 1))
    piece.fill("#000000", np.clip(1 - (edge - 3) / 6, 0, 1) ** 2 * 0.4 * between(edge, 1))
    return piece.done()


def rim(width, height, notch=6):
    """What goes round such a body."""
    piece = Piece(width, height)
    edge = piece.edge(lambda context: plaque(context, 0, 0, width, height, notch), 12)
    piece.fill(INK, between(edge, 0, 1.5))
    piece.bar(edge, 1, 2.6)
    return piece.done()


def inset(width, height, notch=4, colour="#0B0805", rim=BRONZE, bright=0.8, glow=None):
    """Sunk into the panel: fields, lists and slots. Light falls on the lower edge."""
    piece = Piece(width, height)
    edge = piece.edge(lambda context: plaque(context, 0, 0, width, height, notch), 12)
    piece.fill("#000000", between(edge, 0) * 0.7)
    piece.fill(colour, between(edge, 1) * 0.92)
    piece.fill("#000000", np.clip(1 - (edge - 2) / 7, 0, 1) * np.clip(1.2 - piece.v * 1.2, 0, 1) * 0.7 * between(edge, 2))
    if glow:
        piece.fill(glow, np.clip(1 - (edge - 2) / 8, 0, 1) ** 2 * 0.4 * between(edge, 2))
    piece.bar(edge, 0.8, 2.3, rim, bright)
    return piece.done()


def title(width, height):
    """The plate that carries a window's name and sits on its upper edge."""
    piece = Piece(width, height, 4)

    def outline(context):
        plaque(context, 16, 0, width - 32, height, 7)

    def studs(context):
        for x in (12, width - 12):
            diamond(context, x, height / 2, 15, 15)

    edge = piece.edge(outline, 12)
    ends = piece.mask(studs)
    piece.shadow(piece.mask(outline) + ends, 3, 0.7)
    piece.fill(INK, np.clip(paint.blur(ends, 3) * 2, 0, 1))
    piece.emboss(ends, 4, steep=0.8)
    piece.fill(INK, between(edge, 0))
    piece.fill(paint.ramp(piece.v, (0, "#5A3F22"), (0.5, "#38260F"), (1, "#261909")), between(edge, 1))
    piece.fill("#000000", np.clip(1 - (edge - 3) / 8, 0, 1) ** 2 * 0.45 * between(edge, 3))
    piece.bar(edge, 1, 3.6)
    piece.bar(edge, 5.4, 6.1, alpha=0.45)
    return piece.done()


def glow(width, height, colour="#FFC860"):
    """Light round a chosen thing, to be laid over its frame."""
    piece = Piece(width, height)
    edge = piece.edge(lambda context: plaque(context, 5, 5, width - 10, height - 10, 5), 10)
    piece.fill(colour, np.exp(-(np.abs(edge) / 2.4) ** 1.3) * 0.9)
    return piece.done()


def picture_frame(width, height):
    """Open in the middle, to be laid over a painting."""
    piece = Piece(width, height)
    edge = piece.edge(lambda context: plaque(context, 0, 0, width, height, 8), 14)
    piece.fill(INK, between(edge, 0, 11))
    piece.fill("#2E2013", between(edge, 4, 9))
    piece.bar(edge, 1, 4.6)
    piece.bar(edge, 8.6, 10.2, bright=0.9)
    piece.fill("#000000", np.clip(1 - (edge - 10.2) / 4, 0, 1) ** 2 * 0.6 * between(edge, 10.2))
    return piece.done()

"""The name of the game in letters of its own."""

import cairo
import numpy as np

from gen.drawing import paint
from gen.drawing.controls import compass
from gen.drawing.glyphs import trace
from gen.drawing.style import DETAIL, GOLD, Piece

LETTERS = {  # width, and the outline between 0 (top) and 100 (foot)
    "Q": (100, "M50,-2 C78,-2 97,19 97,50 C97,74 86,92 68,99 C78,106 90,111 104,107 L106,110 C97,122 76,122 60,112 C54,108 49,104 "
               "44,102 C20,99 3,78 3,50 C3,19 22,-2 50,-2 Z M50,5 C31,5 19,22 19,50 C19,78 31,95 50,95 C69,95 81,78 81,50 C81,22 69,5 "
               "50,5 Z"),
    "E": (66, "M4,0 L58,0 60,20 56,20 C55,11 50,7 44,7 L25,7 25,46 42,46 C47,46 49,43 50,38 L53,38 53,62 50,62 C49,56 47,53 42,53 "
              "L25,53 25,93 46,93 C54,93 58,88 61,78 L65,78 61,100 4,100 4,97 C9,97 11,95 11,90 L11,10 C11,5 9,3 4,3 Z"),
    "L": (64, "M4,0 L33,0 33,3 C28,3 25,5 25,10 L25,93 44,93 C52,93 57,87 60,76 L64,76 60,100 4,100 4,97 C9,97 11,95 11,90 L11,10 "
              "C11,5 9,3 4,3 Z"),
    "M": (109, "M10,0 L30,0 57,72 84,0 100,0 100,3 C95,3 93.5,5 94,10 L100,90 C100.5,95 102,97 107,97 L107,100 78,100 78,97 C84,97 "
               "86,95 85.5,90 L81,26 54,99 50,99 21,28 16,90 C15.6,95 18,97 24,97 L24,100 2,100 2,97 C7,97 9,95 9.6,90 L16,10 C16.3,5 "
               "15,3 10,3 Z"),
    "A": (98, "M45,-2 L54,-2 88,88 C90,94 93,97 97,97 L97,100 64,100 64,97 C70,97 72,94 70.5,90 L62,66 30,66 22,88 C20,94 22,97 29,97 "
              "L29,100 2,100 2,97 C8,97 11,94 13,89 L44,8 Z M46,20 L32.5,59 59.5,59 Z"),
    "R": (90, "M4,0 L42,0 C62,0 72,10 72,27 C72,40 64,49 50,52 L78,88 C82,93 86,97 93,97 L93,100 70,100 36,54 25,54 25,90 C25,95 27,97 "
              "32,97 L32,100 4,100 4,97 C9,97 11,95 11,90 L11,10 C11,5 9,3 4,3 Z M25,7 L25,47 38,47 C51,47 57,40 57,27 C57,13 50,7 "
              "39,7 Z"),
    "C": (87, "M80,6 L83,28 79,28 C75,14 66,5 52,5 C32,5 20,22 20,49 C20,77 33,94 54,94 C66,94 76,88 83,76 L86,78 C79,93 67,102 51,102 "
              "C23,102 4,81 4,50 C4,20 24,-2 52,-2 C62,-2 70,0 76,4 L79,2 Z"),
    "H": (86, "M4,0 L32,0 32,3 C27,3 25,5 25,10 L25,46 61,46 61,10 C61,5 59,3 54,3 L54,0 82,0 82,3 C77,3 75,5 75,10 L75,90 C75,95 "
              "77,97 82,97 L82,100 54,100 54,97 C59,97 61,95 61,90 L61,53 25,53 25,90 C25,95 27,97 32,97 L32,100 4,100 4,97 C9,97 "
              "11,95 11,90 L11,10 C11,5 9,3 4,3 Z"),
}
NAME, SPACE = "QELMARCH", 13
WIDTH = sum(LETTERS[letter][0] + SPACE for letter in NAME) - SPACE


def name(context):
    """The letters, side by side, 100 high."""
    context.set_fill_rule(cairo.FILL_RULE_EVEN_ODD)
    for letter in NAME:
        width, outline = LETTERS[letter]
        trace(context, outline)
        context.translate(width + SPACE, 0)


def logo(width, height, pixels=2):
    """Golden letters over a thin line with the game's star."""
    piece = Piece(width, height)
    scale = (width - 40) / WIDTH
    top, foot = height * 0.12, height * 0.12 + 100 * scale

    def letters(context):
        context.translate(20, top)
        context.scale(scale, scale)
        name(context)

    def line(context):
        middle, low = width / 2, foot + height * 0.2
        for side in (-1, 1):
            for x, y in ((side * 20, -1.3), (side * width * 0.4, 0), (side * 20, 1.3)):
                context.line_to(middle + x, low + y)
            context.fill()
        compass(context, middle, low, 13)

    cover = np.maximum(piece.mask(letters), piece.mask(line))
    piece.fill("#050302", np.clip(paint.blur(cover, 7 * DETAIL) * 1.3, 0, 0.75))
    piece.fill("#120A04", np.clip(paint.blur(cover, 1.6 * DETAIL / 2) * 3, 0, 1))
    piece.emboss(cover, 3.2, GOLD, steep=1.2, bright=1.12)
    warm = np.clip((piece.y - top) / (foot - top), 0, 1) * np.ones_like(piece.x)
    piece.fill(paint.ramp(warm, (0, "#FFF6D8"), (0.45, "#E9BE62"), (0.55, "#B87D2E"), (1, "#F4CE7C")), cover * 0.38)
    return piece.done(pixels)

"""The two buttons of the character hall that carry their words in the image, each in three states."""

import cairo
import numpy as np

from gen.drawing import controls, paint, style

PATH = "PatcherUI/Vorneth/GUI/buttonset"
WIDTH, HEIGHT = 218, 60
FACES = (("Create", {"normal": 0, "on": 2, "down": 3}), ("Start", {"normal": 1, "on": 6, "down": 10}))  # sprite numbers


def word(text, state):
    def draw(piece):
        def letters(context):
            context.select_font_face("DejaVu Sans", cairo.FONT_SLANT_NORMAL, cairo.FONT_WEIGHT_BOLD)
            context.set_font_size(20)
            extents = context.text_extents(text)
            context.move_to((WIDTH - extents.width) / 2 - extents.x_bearing, HEIGHT / 2 + 8 + (state == "down"))
            context.show_text(text)

        cover = piece.mask(letters)
        piece.shadow(cover, 2, 0.9)
        piece.fill(style.CAPTION if state == "on" else style.TEXT, cover)
    return draw


def make(out):
    rows, sprites = [], []
    for text, faces in FACES:
        column = len(rows) * WIDTH * style.PIXELS
        rows.append(np.vstack([controls.button(WIDTH, HEIGHT, "main", state, 8, word(text, state)) for state in faces]))
        for row, number in enumerate(reversed(faces.values())):
            rect = [column, row * HEIGHT * style.PIXELS, WIDTH * style.PIXELS, HEIGHT * style.PIXELS]
            sprites.append({"name": f"buttonset_{number}", "rect": rect})
    out.asset(PATH + ".png", paint.png(np.hstack(rows)))
    out.asset(PATH + ".sprites.json", {"pixelsPerUnit": style.PIXELS, "sprites": sprites})

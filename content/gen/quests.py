"""The pictures of the talk and quest windows: portraits of the townspeople, and two signs."""

from typing import NamedTuple

import cairo

from gen import icons
from gen.drawing import paint
from gen.drawing.glyphs import trace
from gen.drawing.style import Piece

FIELD, PIXELS = 96, 256


class Sitter(NamedTuple):
    skin: str
    hair: str
    cloth: str
    ground: str
    wears: tuple


HOSTESS = Sitter("#E2B294", "#7A4226", "#C9963E", "#5A3442", ("long hair",))
SCHOLAR = Sitter("#E2B294", "#C9C4BA", "#2E6660", "#4A4636", ("long hair",))
PORTRAITS = {  # by the name without its title; "kron" stands in for everybody else
    "kron": Sitter("#D9A47C", "#4A3020", "#5E6E4A", "#4A5A66", ("short hair",)),
    "hepa": Sitter("#C48A62", "#22180F", "#6A4428", "#7A3E22", ("beard",)),
    "bilbor": Sitter("#E0B08A", "#9A5A26", "#7A3050", "#3E5A4A", ("short hair", "beard")),
    "captain_ysolt": Sitter("#E2B28E", "#A2482A", "#2F5684", "#34506A", ("long hair", "armour")),
    "old_bram": Sitter("#D2A07A", "#D8D4C8", "#3A4E5E", "#6A5630", ("beard", "cap")),
    "sella": HOSTESS,
    "maud": HOSTESS,
    "sage_tamsel": SCHOLAR,
    "registrar_hulda": SCHOLAR,
}

# Left halves, which are mirrored.
LONG_HAIR = "M 49 12 C 32 11 26 26 27 42 C 27 56 22 66 28 78 L 49 78"
NECK = "M 49 56 L 40 56 L 39 74 L 49 84"
SHOULDERS = "M 49 82 C 43 80 40 75 39 70 C 30 76 10 75 7 97 L 49 97"
PAULDRON = "M 31 74 C 18 72 7 80 5 97 L 24 97 C 25 88 30 82 31 74"
EAR = "M 33 38 C 27 34 28 48 34 50"
FACE = "M 49 18 C 36 18 31 28 32 41 C 32 54 39 65 49 65"
FRINGE = "M 49 13 C 33 12 27 26 31 42 C 34 32 40 31 49 22"
SHORT_HAIR = "M 49 13 C 33 12 28 24 31 40 L 35 28 C 40 28 44 25 49 27"
BEARD = "M 49 51 C 42 50 38 56 32 44 C 31 60 38 74 49 77"
CAP = "M 49 10 C 34 10 29 20 29 31 C 35 28 42 27 49 27"


def _fill(context, colour, path):
    """Both halves of a shape, lit from the upper left."""
    tone = paint.rgb(colour)
    light = cairo.LinearGradient(24, 20, 74, 70)
    light.add_color_stop_rgb(0, *(tone * 1.15).clip(0, 1))
    light.add_color_stop_rgb(1, *(tone * 0.62))
    for mirrored in (False, True):
        context.save()
        context.set_source(light)
        if mirrored:
            context.transform(cairo.Matrix(-1, 0, 0, 1, FIELD, 0))
        trace(context, path)
        context.restore()


def _features(context, sitter):
    _fill(context, "#FFFFFF", "M 36.5 41 C 39 38 43 38 44.5 41.5 C 42 43 39 43 36.5 41")
    _fill(context, "#2A2622", "O 41 40.7 1.9")
    _fill(context, sitter.hair, "S 1.8 M 36 36.5 C 38 34.5 42 34.5 45 36.2")
    _fill(context, "#A8704E", "S 1 M 46.5 43 C 46 46 44 49 48 50")
    _fill(context, "#9A5444", "S 1.5 M 43 55.5 C 45 56.6 47 56.6 48 56.6")


def portrait(sitter):
    surface = cairo.ImageSurface(cairo.FORMAT_ARGB32, PIXELS, PIXELS)
    context = cairo.Context(surface)
    context.scale(PIXELS / FIELD, PIXELS / FIELD)
    glow = cairo.RadialGradient(44, 38, 6, 48, 48, 72)
    glow.add_color_stop_rgb(0, *(paint.rgb(sitter.ground) * 1.3).clip(0, 1))
    glow.add_color_stop_rgb(1, *(paint.rgb(sitter.ground) * 0.2))
    context.set_source(glow)
    context.paint()
    layers = [("long hair", sitter.hair, LONG_HAIR), ("", "#B98862", NECK), ("", sitter.cloth, SHOULDERS),
              ("armour", "#A9B4BE", PAULDRON), ("", sitter.skin, EAR), ("", sitter.skin, FACE),
              ("long hair", sitter.hair, FRINGE), ("short hair", sitter.hair, SHORT_HAIR), ("beard", sitter.hair, BEARD),
              ("cap", sitter.cloth, CAP)]
    for feature, colour, path in layers:
        if not feature or feature in sitter.wears:
            _fill(context, colour, path)
    _features(context, sitter)
    return paint.from_cairo(surface)


def sign(glyph, tint):
    piece = Piece(icons.SIZE, icons.SIZE)
    icons.sign(piece, glyph, tint)
    return paint.shrink(piece.image, piece.image.shape[0] // icons.SIZE)


def make(out):
    for name, sitter in PORTRAITS.items():
        out.asset(f"NpcImg/{name}.png", paint.png(portrait(sitter)))
    out.asset("UI/QelmExport/NpcQuestOnlyLook/textures/sign_monster.png", paint.png(sign("fang", "bone")))
    out.asset("UI/QelmExport/QuestCount/textures/sign_quest.png", paint.png(sign("scroll", "red")))

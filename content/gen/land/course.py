"""The watch's drill ground east of the town: one of each obstacle that walking has a rule for.

Its lanes run north from z = 336. Scripts walk them by these numbers.
"""

import math

from gen.land import props
from gen.land.ground import EARTH, LEVEL, rectangle
from gen.land.masonry import BLUE, DARK_STONE, DARK_WOOD, PALE_STONE, STONE, WOOD
from gen.land.model import SOLID, Model

AREA = rectangle(404, 333, 448, 363)
FRONT = 340
STEPS = {408: 0.2, 413: 0.35, 418: 0.6}  # x: height
SLOPES = {424: 30, 429: 45, 434: 60}  # x: degrees
LOW_ARCH, ONE_WAY = 440, 445
ROOF = 2.5
CELLAR = (416, 356)
CELLAR_DEPTH = 2
HUT_FLOOR = 1  # above the ground: a hero in the cellar would be lifted on to a floor less than 2.5 m over him


def shape(ground):
    ground.level(AREA)
    x, z = CELLAR
    stairs = LEVEL - CELLAR_DEPTH * ((x + 10 - ground.x) / 6).clip(0, 1)
    ground.level(rectangle(x - 2, z - 2, x + 10, z + 2), stairs, bank=0.1)


def _ramp(degrees):
    """Leads on to the flat roof of a shed, which ends in a drop."""
    made, run = Model(), ROOF / math.tan(math.radians(degrees))
    sides = [[(1.5, 0, run), (1.5, 0, 0), (1.5, ROOF, run), (1.5, ROOF, run)],
             [(-1.5, 0, 0), (-1.5, 0, run), (-1.5, ROOF, run), (-1.5, ROOF, run)]]
    slope = [(1.5, 0, 0), (-1.5, 0, 0), (-1.5, ROOF, run), (1.5, ROOF, run)]
    made.quads("timber", slope, WOOD)
    made.quads("stone", sides, STONE)
    made.quads(SOLID, [slope, *sides])
    made.box("stone", (0, 0, run + 1.5), (3, ROOF, 3), STONE, solid=True)
    return made


def _low_arch():
    made = Model()
    for x in (-1.4, 1.4):
        made.box("stone", (x, 0, 0), (0.7, 1.4, 1), STONE, solid=True)
    made.box("stone", (0, 1.4, 0), (3.8, 0.6, 1.2), PALE_STONE, solid=True, underside=True)
    return made


def _one_way():
    """A curtain that stops those who go north."""
    made = Model()
    sheet = [(1.5, 0, 0), (-1.5, 0, 0), (-1.5, 2.4, 0), (1.5, 2.4, 0)]
    made.quads(SOLID, sheet)
    made.quads("cloth", sheet, "#B8432E")
    for start, end in zip(sheet[1:], sheet[2:] + sheet[:1]):
        made.beam("timber", start, end, 0.18, DARK_WOOD)
    return made


def _hut():
    """An open hut over the cellar. Steps lead up from the south, and a ramp down from the east."""
    made = Model()
    for at, size in (((3, -3), (14, 2)), ((3, 3), (14, 2)), ((-3, 0), (2, 4))):
        made.box("stone", (at[0], -CELLAR_DEPTH, at[1]), (size[0], CELLAR_DEPTH + 0.15, size[1]), DARK_STONE,
                 solid=True)
    for z in (-2.7, 2.7):
        made.box("stone", (-0.7, 0, z), (5.6, HUT_FLOOR - 0.1, 1.4), STONE, solid=True)
    made.box("timber", (-0.7, HUT_FLOOR - 0.1, 0), (5.6, 0.1, 6.8), WOOD, solid=True, underside=True)
    for step in range(1, 4):
        made.box("stone", (-0.7, 0, step * 0.6 - 5.5), (2.4, HUT_FLOOR * step / 4, 0.6), STONE, solid=True)
    made.box("timber", (-3.4, 0.15, 0), (0.2, 3.6, 6.8), WOOD, solid=True)
    for x in (-3.4, 2):
        for z in (-3.4, 3.4):
            made.beam("timber", (x, 0, z), (x, 3.8, z), 0.25, DARK_WOOD)
    made.quads("tiles", [[(-4, 3.6, 4), (2.6, 3.6, 4), (2.6, 5.4, 0), (-4, 5.4, 0)],
                         [(2.6, 3.6, -4), (-4, 3.6, -4), (-4, 5.4, 0), (2.6, 5.4, 0)]], "#9A6A48")
    return made


def build(site):
    site.ground.paint(EARTH, 0.9 * site.ground.cover(AREA, 2.5, 2))
    for x, high in STEPS.items():
        step = Model()
        step.box("stone", (0, 0, 2), (3, high, 4), STONE, solid=True)
        site.put_named("Step", step, x, FRONT)
    for x, degrees in SLOPES.items():
        site.put_named("Ramp", _ramp(degrees), x, FRONT)
    site.put(_low_arch(), LOW_ARCH, FRONT + 0.6)
    site.put(_one_way(), ONE_WAY, FRONT)
    for x in (405, 421, 437, 448):
        site.put(props.standard(BLUE), x, 349, 180)
    for model, x, z in ((props.tent(BLUE), 436, 359), (props.tent(BLUE), 443, 357), (props.cargo(), 431, 362),
                        (props.campfire(), 439, 354), (props.fence(40), 427, 364), (props.haystack(), 406, 361)):
        site.put(model, x, z, 180)
    site.put(_hut(), *CELLAR, y=LEVEL)

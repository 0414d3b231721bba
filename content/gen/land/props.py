"""The small things of a place where people live and work."""

import numpy as np

from gen.land.masonry import BLUE, CREAM, DARK_STONE, DARK_WOOD, GOLD, IRON, RED, WOOD, banner, light_box
from gen.land.model import SOLID, Model, as_colour, turned
from gen.land.plants import STONES


def lantern():
    made = Model()
    light_box(made, (0, 0, 0), 0.26)
    made.lathe("cloth", (0, 0.33, 0), [(0.25, 0), (0.05, 0.16), (0, 0.3)], IRON, 4)
    made.box("cloth", (0, -0.05, 0), (0.3, 0.05, 0.3), IRON)
    return made


def street_light():
    made = Model()
    made.lathe("stone", (0, 0, 0), [(0.28, 0), (0.2, 0.55), (0, 0.6)], DARK_STONE, 6)
    made.beam("timber", (0, 0.5, 0), (0, 3.5, 0), 0.14, DARK_WOOD)
    made.beam("timber", (-0.75, 3.3, 0), (0.75, 3.3, 0), 0.1, DARK_WOOD)
    for x in (-0.6, 0.6):
        made.add(lantern(), (x, 2.55, 0), scale=1.2)
    return made


def shop_sign(colour):
    made = Model()
    made.beam("timber", (0, 0, 0), (0, 0, 1.3), 0.09, IRON)
    made.box("timber", (0, -0.85, 0.75), (0.07, 0.75, 0.85), colour, shade=(1, 1))
    made.box("cloth", (0, -0.64, 0.75), (0.1, 0.34, 0.34), GOLD, shade=(1, 1))
    return made


def barrel():
    made = Model()
    made.lathe("timber", (0, 0, 0), [(0.34, 0), (0.44, 0.5), (0.35, 1), (0.3, 0.95), (0, 0.95)], WOOD, 8)
    for y in (0.2, 0.72):
        made.lathe("timber", (0, y, 0), [(0.415, 0), (0.415, 0.07)], IRON, 8)
    return made


def crate(size=0.9):
    made, side = Model(), Model()
    made.box("timber", (0, 0, 0), (size,) * 3, "#C49A62")
    half = size / 2
    for start, end in (((half, 0), (half, size)), ((-half, size), (half, size)), ((-half, 0.05), (half, size - 0.05))):
        side.beam("timber", (*start, half - 0.02), (*end, half - 0.02), 0.1, "#8A6238")
    for yaw in range(0, 360, 90):
        made.add(side, yaw=yaw)
    return made


def sack(colour="#D0BA8C"):
    made = Model()
    made.lathe("plaster", (0, 0, 0), [(0.26, 0), (0.37, 0.22), (0.28, 0.55), (0.07, 0.68), (0.15, 0.8)], colour, 7)
    return made


def cargo():
    made = Model().add(crate(1.1)).add(crate(0.75), (0.1, 1.1, 0), 25).add(crate(), (1.15, 0, 0.2), 12)
    made.add(barrel(), (-1.1, 0, 0.2)).add(sack(), (0.3, 0, 1)).add(sack(), (-0.4, 0, 0.95), scale=0.85)
    made.obstacle((0, 0, 0.1), (3, 1.4, 1.3))
    return made


def barrels():
    made = Model().add(barrel(), (-0.45, 0, 0)).add(barrel(), (0.45, 0, 0.1)).add(barrel(), (0, 0, 0.8), scale=0.8)
    made.obstacle((0, 0, 0.2), (1.6, 1.1, 1.3))
    return made


def stall(colour, wares):
    made = Model()
    for x in (-1.6, 1.6):
        for z, high in ((-0.9, 2.8), (0.9, 2.3)):
            made.beam("timber", (x, 0, z), (x, high, z), 0.11, DARK_WOOD)
    section = ((1.32, 1.98), (1.3, 2.25), (0.1, 2.5), (-1.1, 2.9))
    for number, x in enumerate(np.arange(-1.8, 1.7, 0.4)):
        made.surface("cloth", [[(x, y, z), (x + 0.4, y, z)] for z, y in section], (colour, CREAM)[number % 2])
    made.box("timber", (0, 0, 0.7), (3.1, 0.85, 1), WOOD, solid=True)
    for x, ware in zip((-1, 0, 1), wares):
        made.box("timber", (x, 0.85, 0.85), (0.85, 0.1, 0.7), DARK_WOOD)
        for across, along in np.ndindex(3, 2):
            at = (x - 0.26 + across * 0.26, 0.94, 0.7 + along * 0.3)
            made.lathe("cloth", at, [(0.1, 0), (0.14, 0.1), (0, 0.24)], ware, 5)
    return made.add(sack(), (2, 0, 0.7)).add(barrel(), (-2.1, 0, 0))


def bench():
    made = Model()
    made.box("timber", (0, 0.42, 0), (2, 0.08, 0.5), WOOD)
    made.box("timber", (0, 0.65, -0.26), (2, 0.3, 0.06), WOOD)
    for x in (-0.8, 0.8):
        made.box("timber", (x, 0, 0), (0.1, 0.42, 0.45), DARK_WOOD)
        made.beam("timber", (x, 0, -0.3), (x, 0.95, -0.3), 0.08, DARK_WOOD)
    return made


def planter():
    made = Model()
    made.lathe("stone", (0, 0, 0), [(1.6, 0), (1.6, 0.4), (1.3, 0.42), (1.3, 0.3)], DARK_STONE, 8)
    made.lathe("rock", (0, 0.32, 0), [(1.3, 0), (0, 0.1)], "#5A6A38", 8)
    return made


def fence(long):
    made = Model()
    for x in np.linspace(-long / 2, long / 2, int(long / 2) + 1):
        made.beam("timber", (x, -0.6, 0), (x + 0.04 * np.sin(x * 5), 1.15, 0), 0.14, "#86684A")
    for y in (0.45, 0.9):
        made.beam("timber", (-long / 2, y, 0.08), (long / 2, y, 0.08), 0.09, WOOD)
    return made


def cart():
    made = Model()
    made.box("timber", (0, 0.6, 0), (1.4, 0.5, 2.3), WOOD)
    made.obstacle((0, 0, 0), (1.6, 1.2, 2.3))
    for x in (-0.8, 0.8):
        made.beam("timber", (x * 0.7, 0.7, 1), (x * 0.6, 0.1, 2.9), 0.09, DARK_WOOD)
        rim = [(x, 0.6 + 0.56 * np.cos(angle), 0.56 * np.sin(angle)) for angle in np.linspace(0, 2 * np.pi, 11)]
        for number in range(10):
            made.beam("timber", rim[number], rim[number + 1], 0.1, DARK_WOOD)
        for number in range(5):
            made.beam("timber", rim[number], rim[number + 5], 0.05, WOOD)
    return made.add(sack(), (0.2, 1, 0.5)).add(sack(), (-0.3, 1, -0.1)).add(sack("#B89A6A"), (0.25, 1, -0.6))


def haystack():
    made = Model()
    made.lathe("timber", (0, 0, 0), [(1.3, -0.2), (1.45, 0.8), (0.9, 1.9), (0, 2.5)], "#F0CE6E", 9, solid=True)
    return made


def anvil():
    made = Model()
    made.lathe("stone", (0, 0, 0), [(1.25, 0), (1.15, 0.3), (0.8, 0.32), (0.7, 0.6), (0, 0.6)], DARK_STONE, 8)
    made.lathe("shimmer", (0, 0.34, 0), [(1.12, 0), (0.85, 0)], "#FF9A3C", 16)
    for y, size in ((0.6, (1, 0.16, 0.6)), (0.76, (0.5, 0.34, 0.34)), (1.1, (1.3, 0.3, 0.52))):
        made.box("plaster", (0, y, 0), size, "#6A7282", shade=(0.55, 1))
    base = np.array([(0.65, 1.1, 0.2), (0.65, 1.1, -0.2), (0.65, 1.4, -0.24), (0.65, 1.4, 0.24)])
    tip = np.tile((1.35, 1.38, 0), (4, 1))
    made.quads("plaster", np.stack([base, np.roll(base, -1, 0), tip, tip], 1), "#6A7282")
    made.box("cloth", (0, 1.4, 0), (0.7, 0.04, 0.12), "#FFB050")
    return made


def brazier():
    made = Model()
    bowl = [(0.4, 0), (0.16, 0.25), (0.16, 0.85), (0.55, 1.25), (0.45, 1.22), (0, 1.1)]
    made.lathe("plaster", (0, 0, 0), bowl, "#4E4844", 7)
    made.emit("flames", (0, 1.3, 0))
    return made


def campfire():
    made = Model()
    for yaw in range(0, 360, 45):
        made.add(STONES[yaw % 2], turned((0, 0, 0.8), yaw), yaw, 0.7, (0.62, 0.56, 0.6))
        made.beam("timber", turned((0, 0, 0.5), yaw), (0, 0.45, 0), 0.1, "#33261E")
    made.emit("flames", (0, 0.4, 0))
    made.emit("chimney", (0, 1.2, 0))
    return made


def tent(colour):
    made = Model()
    for number in range(10):
        panel = [[turned((0, y, radius), yaw) for yaw in (number * 36 + 18, number * 36 + 54)]
                 for radius, y in ((2.3, -0.2), (2.1, 1.6), (0.9, 2.5), (0, 3.6))]
        door = np.array([[0.15], [0.3], [1], [1]]) if number == 9 else 1
        made.surface("cloth", panel, (colour, CREAM)[number % 2], door)
    made.lathe(SOLID, (0, 0, 0), [(2.2, 0), (2.1, 2)], sides=6)
    made.beam("timber", (0, 3.4, 0), (0, 4.2, 0), 0.08, DARK_WOOD)
    return made


def standard(colour):
    made = Model()
    made.beam("timber", (0, -0.5, 0), (0, 5, 0), 0.14, DARK_WOOD)
    return made.add(banner(colour), (0, 4.6, 0.1))


def palisade(long):
    made = Model()
    for x in np.arange(0.25 - long / 2, long / 2, 0.5):
        high = 3 + 0.3 * np.sin(x * 7)
        made.lathe("rock", (x, 0, 0), [(0.28, -1), (0.26, high), (0, high + 0.6)], "#9A744C", 5, (0.55, 1))
    made.obstacle((0, -1, 0), (long, 4, 0.5))
    return made


def bunting(long):
    made = Model()
    line = [np.array((x, 0.8 * ((2 * x / long) ** 2 - 1), 0))
            for x in np.linspace(-long / 2, long / 2, int(long * 1.6))]
    for number, (start, end) in enumerate(zip(line, line[1:])):
        tip = (start + end) / 2 - (0, 0.55, 0.1)
        made.quads("cloth", [start, end, tip, tip], (RED, GOLD, BLUE, CREAM)[number % 4])
    return made


def boat(long, colour, sail=None):
    """Its bow points along +z; its origin is at the waterline."""
    made, wide, high = Model(), long * 0.17, 0.35 + long * 0.07
    along = np.linspace(-1, 1, 9)
    beam = wide * np.sqrt(1 - np.abs(along) ** 2.4) + 0.03
    rail = high * (1 + 0.5 * along ** 2)

    def line(side, out, y):
        return np.stack([side * beam * out, y + 0 * along, along * long / 2 * (0.8 + 0.2 * out)], -1)[::-side]

    for side in (-1, 1):
        made.surface("timber", [line(side, 0.55, -0.3), line(side, 0.95, rail * 0.6)], "#7A5634",
                     np.array([[0.5], [1]]))
        made.surface("timber", [line(side, 0.95, rail * 0.6), line(side, 1, rail)], colour)
        made.surface("timber", [line(side, 1, rail), line(side, 0.88, rail), line(side, 0.8, high * 0.5)], "#8E6840")
        made.surface("timber", [line(side, 0.8, high * 0.5), line(side, 0, high * 0.5)], "#C8A26C")
    for z in (-0.2 * long, 0.15 * long):
        made.box("timber", (0, high * 0.75, z), (wide * 1.7, 0.07, 0.35), WOOD)
    return made.add(_rigging(long, high, sail)) if sail else made


def _rigging(long, deck, colour):
    made, top, half = Model(), long * 0.8, long * 0.24
    made.beam("timber", (0, 0, 0), (0, top, 0), 0.2, DARK_WOOD)
    for x, z in ((0, long / 2), (0, -long / 2), (long * 0.16, -1), (-long * 0.16, -1)):
        made.beam("timber", (x, deck * 1.2, z), (0, top * 0.95, 0), 0.04, "#3A3028")
    sail = Model()
    sail.beam("timber", (-half - 0.3, top * 0.88, 0.15), (half + 0.3, top * 0.88, 0.15), 0.13, DARK_WOOD)
    grid = [[(x * half, top * (0.3 + 0.58 * y), 0.2 + np.sin(0.5 + 2.6 * y) * (1.1 - 0.6 * x * x))
             for x in np.linspace(-1, 1, 8)] for y in np.linspace(0, 1, 6)]
    for column in range(7):
        sail.surface("cloth", np.array(grid)[:, column:column + 2], as_colour((CREAM, colour)[column % 2]))
    return made.add(sail, yaw=50)


def pier(long, wide=3.6):
    """From its origin along +z."""
    made = Model()
    made.box("timber", (0, -0.15, long / 2), (wide, 0.2, long), "#B08E64", solid=True)
    for z in np.linspace(1, long - 0.2, int(long / 3)):
        for x in (-wide / 2, wide / 2):
            made.lathe("rock", (x, 0, z), [(0.19, -3.5), (0.18, 0.7), (0, 0.75)], "#7A5C40", 6, (0.3, 1))
    return made


def signpost():
    made = Model()
    made.beam("timber", (0, -0.3, 0), (0, 2.4, 0), 0.15, DARK_WOOD)
    for y, yaw in ((2, 20), (1.6, 130)):
        made.box("timber", turned((0.4, y, 0), yaw), (1.1, 0.26, 0.06), "#D2B078", yaw)
    return made

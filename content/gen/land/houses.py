"""Houses: a ground floor of stone, timber-framed storeys that jut out over it, and a tiled roof."""

from dataclasses import dataclass

import numpy as np

from gen.land import masonry, props
from gen.land.masonry import CREAM, DARK_STONE, DARK_WOOD, GOLD, PALE_STONE, STONE, WOOD
from gen.land.model import WHOLE_IMAGE, Model, as_colour
from gen.land.plants import ROSES

GROUND_FLOOR, STOREY, JETTY = 2.9, 2.4, 0.3


@dataclass
class House:
    wide: float = 8
    deep: float = 7
    storeys: int = 1  # above the ground floor
    plaster: str = CREAM
    roof: str = "#C4623E"
    shutters: str = "#4A7A6A"
    gable_in_front: bool = False
    sign: str = ""  # the colour of a shop's sign


def _board(model, material, x, y, wide, high, ahead, colour, **more):
    corners = [(x - wide / 2, y, ahead), (x + wide / 2, y, ahead), (x + wide / 2, y + high, ahead),
               (x - wide / 2, y + high, ahead)]
    model.quads(material, corners, colour, **more)


def _strut(wall, start, end, thick=0.18):
    """A flat timber on a wall."""
    start, end = np.array([*start, 0.03]), np.array([*end, 0.03])
    side = np.cross((0, 0, 1), end - start) / np.linalg.norm(end - start) * thick / 2
    wall.quads("timber", [start - side, end - side, end + side, start + side], DARK_WOOD)


def _window(wall, x, y, shutters, flowers=False):
    _board(wall, "timber", x, y - 0.08, 0.96, 1.21, 0.05, DARK_WOOD)
    _board(wall, "glow", x, y, 0.78, 1.05, 0.07, "#FFFFFF", uvs=WHOLE_IMAGE)
    for side in (-0.68, 0.68):
        _board(wall, "timber", x + side, y - 0.03, 0.38, 1.1, 0.08, shutters)
    wall.box("timber", (x, y - 0.26, 0.12), (1.1, 0.2, 0.26), WOOD)
    if flowers:
        for side in (-0.27, 0.27):
            wall.add(ROSES[int(abs(x) * 3 + y) % 3], (x + side, y - 0.15, 0.2), scale=0.34)


def _door(wall, x, colour):
    wall.add(masonry.arch(1.3, 1.65, 0.24, 0.24), (x, 0, 0.04))
    _board(wall, "timber", x, 0, 1.4, 2.32, 0.04, colour, shade=(0.9, 0.9, 0.55, 0.55))
    wall.box("cloth", (x + 0.4, 1, 0.06), (0.1, 0.1, 0.1), GOLD)
    wall.box("stone", (x, 0, 0.4), (1.9, 0.12, 0.8), DARK_STONE)
    wall.add(props.lantern(), (x + 1.15, 1.9, 0.25))


def _bays(long):
    """The middles of the equal parts of a wall, and their width."""
    count = max(round(long / 2.3), 1)
    return (np.arange(count) + 0.5) * long / count - long / 2, long / count


def _lower_wall(house, long, front):
    wall = Model()
    middles, _ = _bays(long)
    for number, x in enumerate(middles):
        if front and number == len(middles) // 2:
            _door(wall, x, house.shutters)
        elif front or number % 2:
            _window(wall, x, 1.1, house.shutters, front)
    if front and house.sign:
        wall.add(props.shop_sign(house.sign), (0.4 - long / 2, 3.1, JETTY))
    return wall


def _framed_wall(house, long, front):
    wall = Model()
    middles, bay = _bays(long)
    for y in (0.1, STOREY - 0.1):
        wall.beam("timber", (-long / 2, y, 0), (long / 2, y, 0), 0.22, DARK_WOOD)
    for x in np.linspace(0.09 - long / 2, long / 2 - 0.09, len(middles) + 1):
        _strut(wall, (x, 0), (x, STOREY))
    for number, x in enumerate(middles):
        if (number % 2 == 0) == front:
            _window(wall, x, 0.85, house.shutters, front)
        else:
            _strut(wall, (x - bay / 2, 0.1), (x + bay / 2, STOREY - 0.1))
            _strut(wall, (x + bay / 2, 0.1), (x - bay / 2, STOREY - 0.1))
    return wall


def _around(model, wide, deep, y, make_wall):
    for yaw, long, at in ((0, wide, (0, y, deep / 2)), (90, deep, (wide / 2, y, 0)), (180, wide, (0, y, -deep / 2)),
                          (270, deep, (-wide / 2, y, 0))):
        model.add(make_wall(long, yaw == 0), at, yaw)


def roof(long, span, colour, plaster):
    """Its ridge runs along x; it sags a little and flares at the eaves."""
    half, gable, made = Model(), Model(), Model()
    rise, reach = span * 0.46, long / 2 + 0.5
    section = ((span / 2 + 0.6, -0.3), (span * 0.3, rise * 0.42), (0, rise + 0.12))
    grid = np.array([[(x * reach, y - 0.14 * (1 - x * x) * (y > 0), z) for x in (-1, -0.4, 0.4, 1)]
                     for z, y in section])
    half.surface("tiles", grid, colour, np.array([[0.84], [0.96], [1]]))
    half.surface("timber", grid[:, ::-1] - (0, 0.06, 0), DARK_WOOD)
    for edge in (grid[:, 0], grid[:, -1], grid[0, ::3]):
        for start, end in zip(edge, edge[1:]):
            half.beam("timber", start - (0, 0.05, 0), end - (0, 0.05, 0), 0.2, DARK_WOOD)
    for start, end in zip(grid[-1], grid[-1, 1:]):
        made.beam("plaster", start, end, 0.24, as_colour(colour) * 0.7)
    gable.quads("plaster", [(-span / 2, 0, 0), (span / 2, 0, 0), (0, rise, 0), (0, rise, 0)], plaster, (1, 1, 0.6, 0.6))
    _strut(gable, (-span * 0.27, rise * 0.45), (span * 0.27, rise * 0.45))
    for x in (-span / 4, 0, span / 4):
        _strut(gable, (x, 0), (0, rise * (0.45 if x else 0.95)))
    for yaw, x in ((0, 1), (180, -1)):
        made.add(half, yaw=yaw)
        made.add(gable, (x * long / 2, 0, 0), yaw + 90)
    return made


def _dormer(house):
    made = Model()
    made.box("plaster", (0, 0, 0), (1.8, 1.6, 2.4), house.plaster, shade=(1, 0.8))
    made.add(roof(2.4, 1.9, house.roof, house.plaster), (0, 1.6, 0.1), 90)
    wall = Model()
    _window(wall, 0, 0.45, house.shutters)
    return made.add(wall, (0, 0, 1.2))


def build(house):
    made = Model()
    made.box("stone", (0, -0.6, 0), (house.wide + 0.16, 1.2, house.deep + 0.16), DARK_STONE, shade=(0.5, 1))
    made.box("stone", (0, 0, 0), (house.wide, GROUND_FLOOR, house.deep), PALE_STONE, shade=(1, 0.7))
    _around(made, house.wide, house.deep, 0, lambda long, front: _lower_wall(house, long, front))
    wide, deep, y = house.wide, house.deep, GROUND_FLOOR
    for _ in range(house.storeys):
        wide, deep = wide + 2 * JETTY, deep + 2 * JETTY
        made.box("plaster", (0, y, 0), (wide, STOREY, deep), house.plaster, shade=(1, 0.78), underside=True)
        _around(made, wide, deep, y, lambda long, front: _framed_wall(house, long, front))
        y += STOREY
        made.box("timber", (0, y, 0), (wide - 0.3, 0.03, deep - 0.3), WOOD)  # seen where the roof gives way to the hero
    long, span = (deep, wide) if house.gable_in_front else (wide, deep)
    top = roof(long, span, house.roof, house.plaster)
    top.add(_dormer(house), (-long * 0.15, 0.5, span / 2 - 1.7))
    top.box("stone", (long * 0.3, 1, -0.9), (0.9, span * 0.46, 0.9), STONE)
    top.box("stone", (long * 0.3, 1 + span * 0.46, -0.9), (1.1, 0.2, 1.1), "#5A5450")
    if house.sign:
        top.emit("chimney", (long * 0.3, 1.3 + span * 0.46, -0.9))
    made.obstacle((0, -1, 0), (house.wide + 0.3, y + 2, house.deep + 0.3))
    return made.add(top, (0, y, 0), 90 * house.gable_in_front)


def mill():
    made = Model()
    made.lathe("stone", (0, 0, 0), [(3.6, -1), (3.2, 2.6)], STONE, 10, solid=True)
    made.lathe("plaster", (0, 0, 0), [(3.15, 2.6), (2.3, 8)], "#C8BCA4", 10, (1, 0.8))
    made.lathe("tiles", (0, 7.9, 0), [(2.9, 0), (1.9, 1.6), (0, 3)], "#9A6A48")
    wall = Model()
    _door(wall, 0, WOOD)
    made.add(wall, (0, 0, 3.45))
    hub = np.array((0, 7.6, 3.3))
    made.beam("timber", (0, 7.6, 2), hub + (0, 0, 0.3), 0.4, DARK_WOOD)
    for angle in np.radians((35, 125, 215, 305)):
        out, side = np.array((np.cos(angle), np.sin(angle), 0)), np.array((np.sin(angle), -np.cos(angle), 0))
        made.beam("timber", hub, hub + 6 * out, 0.2, DARK_WOOD)
        made.quads("cloth", hub + np.array([1.3 * out, 1.3 * out + 1.3 * side, 6 * out + 1.5 * side, 6 * out]), CREAM)
        for far in (1.3, 2.5, 3.7, 4.9, 6):
            made.beam("timber", hub + far * out, hub + far * out + 1.5 * side, 0.08, WOOD)
    return made

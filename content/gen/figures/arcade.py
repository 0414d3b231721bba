"""A round hall open to the harbour: columns and arches, lanterns and banners, and a chair on a stone for each hero."""

from dataclasses import dataclass

import numpy as np

from gen.drawing.paint import smooth
from gen.figures.room import Room, spread
from gen.figures.rotations import unit

CENTRE, RADIUS, VIEW = np.array([0, 0, 2.7]), 8.4, 15.0
OPEN, BAYS = 236.0, 9  # degrees of the wall that are built, and arches in them
WOOD, FRIEZE, METAL, CLOTH = (0, 0, 0.5), (0, 0.51, 0.6, 0.16), (0, 0.69, 0.6, 0.12), (0.1, 0.91, 0.08)  # bands of the trims


@dataclass(frozen=True)
class Hall:
    seats: tuple  # (x, y, z, yaw)
    parts: dict  # the meshes' names, by what they are made of: the client finds their textures by these names
    pointed: float  # arches: 0 round
    daylight: tuple  # light of the sky, light of the sun, where it stands
    lamp: tuple  # its light
    glass: tuple  # its own colour
    lights: tuple  # on the heroes' faces, (turn, colour, power); the client adds one from behind
    rug: tuple = CLOTH

    @property
    def floor(self):
        return self.seats[0][1] - 0.3


def place(angle, radius, height):
    """Round the middle of the hall: 0 degrees are behind the seats, positive ones to the left of the image."""
    turn = np.radians(angle)
    return spread(CENTRE[0] + radius * np.sin(turn), height, CENTRE[2] - radius * np.cos(turn))


def inwards(angles, rings):
    turn = np.radians(angles)
    return np.broadcast_to(np.stack([-np.sin(turn), 0 * turn, np.cos(turn)], -1), (rings, len(angles), 3))


def build(hall):
    columns = np.linspace(OPEN / 2, -OPEN / 2, BAYS + 1)
    lamps = [(place(angle, RADIUS - 0.9, hall.floor + 2.9), hall.lamp, 1.6) for angle in columns[2:-2]]
    shadows = [(x, z, 1.0) for x, _, z, _ in hall.seats] + [(*place(angle, RADIUS, 0)[[0, 2]], 0.5) for angle in columns]
    room = Room(hall.floor, (*hall.daylight, lambda points: _sunlit(points, hall)), lamps, shadows)
    _ground(room, hall)
    _view(room)
    for angle in columns:
        _column(room, hall, angle)
        _lantern(room, hall, angle)
    for number, (left, right) in enumerate(zip(columns, columns[1:])):
        _arch(room, hall, np.linspace(left, right, 13))
        if number % 2 == 1:
            _banner(room, hall, (left + right) / 2)
    for x, y, z, yaw in hall.seats:
        _stone(room, hall, np.array([x, y, z]))
        _chair(room, hall, np.array([x, y, z]), yaw)
    return room


def _sunlit(points, hall):
    """How far a point sees the sun through the arches: the columns throw long shadows."""
    way = unit(np.array(hall.daylight[2], float))
    start, ahead = points[:, [0, 2]] - CENTRE[[0, 2]], way[[0, 2]]
    half, rest = start @ ahead / (ahead @ ahead), ((start ** 2).sum(1) - RADIUS ** 2) / (ahead @ ahead)
    far = np.sqrt(np.maximum(half * half - rest, 0)) - half
    x, z = (start + far[:, None] * ahead).T
    across = np.abs((np.degrees(np.arctan2(x, -z)) / OPEN + 0.5) * BAYS % 1 - 0.5) * 2
    height = points[:, 1] + far * way[1] - hall.floor
    top = 3.2 + 1.45 * np.sqrt(np.clip(1 - across ** 2, 0, 1)) * (1 + 0.4 * hall.pointed)
    return smooth(0.93, 0.75, across) * smooth(0.8, 1.3, height) * smooth(top + 0.2, top - 0.3, height)


def _ground(room, hall):
    line = np.linspace(-RADIUS - 0.6, RADIUS + 0.6, 61)
    points = spread(line[None], hall.floor, line[:, None]) + CENTRE
    room.add("floor", points, points[..., [0, 2]] * 0.32, (0, 1, 0))
    edge = [*((far, 0.14) for far in np.linspace(0, 3.45, 11)), (3.5, 0.1), (3.5, 0)]
    room.turned("step", (0, hall.floor, 2.0), edge, 64, (0, 0, 0.4))


def _view(room):
    """The harbour beyond the arches."""
    turn, down = np.linspace(95, -95, 33)[None], np.linspace(0, 1, 5)[:, None]
    points = place(turn, VIEW, 6.0 - 9.4 * down)
    uvs = spread((95 - turn) / 190.4 + 0.001, down * 0.996 + 0.002)
    room.add("view", points, uvs, (CENTRE - points) * (1, 0, 1), glow=(1, 1, 1))


def _column(room, hall, angle):
    foot, thick = place(angle, RADIUS, hall.floor), 0.3 - 0.07 * hall.pointed
    swell = [(0.02, 3), (0.1, 2.95), (0.02, 2.88), (-0.02, 2.6), (0, 1.6), (0.02, 0.7), (0.12, 0.56), (0.16, 0.45), (0.12, 0.34)]
    room.turned("column", foot, [(thick + out, height) for out, height in swell], 12, (0, 0, 0.6))
    room.box("plinth", foot, (0.95, 0.34, 0.95), angle, (0, 0, 0.6))
    room.box("plinth", foot + (0, 3.0, 0), (0.86, 0.22, 0.86), angle, (0, 0, 0.6))


def _lantern(room, hall, angle):
    foot = place(angle, RADIUS - 0.62, hall.floor + 2.2)
    room.turned("lamp", foot, [(0.02, 0.66), (0.15, 0.52), (0.17, 0.48)], 8, METAL)
    room.turned("lamp", foot, [(0.12, 0.48), (0.15, 0.3), (0.1, 0.12)], 8, (0.3, 0.7, 0.01), glow=hall.glass)
    room.turned("lamp", foot, [(0.13, 0.12), (0.12, 0.06), (0, 0)], 8, METAL)
    room.box("lamp", place(angle, RADIUS - 0.44, hall.floor + 2.84), (0.04, 0.05, 0.5), angle, METAL)


def _arch(room, hall, angles):
    """An arch with a carved rim, the wall above it and a sill below."""
    share, near, far = np.linspace(0, 1, len(angles)), RADIUS - 0.35, RADIUS + 0.35
    half = RADIUS * np.radians(angles[0] - angles[-1]) / 2 - 0.34
    rise = np.sqrt(np.clip(1 - np.abs(2 * share - 1) ** (2 - 0.75 * hall.pointed), 0, 1)) * (0.82 + 0.5 * hall.pointed)
    arch, top = hall.floor + 3.2 + rise * half, hall.floor + 6.6
    high = top + (arch - top) * np.linspace(0, 1, 5)[:, None]
    room.add("wall", place(angles, near, high), spread(share * half * 0.9, -high * 0.45), inwards(angles, 5))
    vault = np.stack([place(angles, radius, arch) for radius in (near, far)])
    room.add("arch", vault, spread(share * 2.4, np.array([[0], [0.35]])), unit(CENTRE + (0, 1, 0) - vault) * (0.3, 1, 0.3))
    rim = np.stack([place(angles, near - out, arch + up) for out, up in ((0, 0.3), (0.07, 0.28), (0.07, 0.03), (0, 0))])
    room.add("beam", rim, spread(share * 3, np.array([[0.51], [0.52], [0.66], [0.67]])), inwards(angles, 4))
    edge = ((near, 0), (near, 0.82), (near - 0.1, 0.84), (near - 0.1, 0.96), (far, 0.96))
    sill = np.stack([place(angles, radius, hall.floor + height) for radius, height in edge])
    looks = inwards(angles, 5).copy()
    looks[4] = (0, 1, 0)
    room.add("sill", sill, spread(share * 2.6, np.array([[0.5], [0.1], [0.08], [0.04], [-0.2]])), looks)


def _banner(room, hall, middle):
    wide, drop, top = np.linspace(-0.5, 0.5, 7), np.linspace(0, 1, 7)[:, None], hall.floor + 5.45
    angles, point = middle + wide * 7.5, 0.26 * (1 - 2 * np.abs(wide)) * drop ** 8
    points = place(angles, RADIUS - 0.65 + 0.05 * np.sin(wide * 9 + 1) * drop, top - 2.3 * drop - point)
    room.add("banner", points, spread(wide + 0.5, drop * 0.999), inwards(angles, 7))
    room.box("beam", place(middle, RADIUS - 0.65, top - 0.02), (1.25, 0.07, 0.07), -middle, WOOD)


def _stone(room, hall, spot):
    """Round, with a rug."""
    high = spot[1] - hall.floor
    edge = [(0, high), (0.5, high), (0.88, high), (0.92, high - 0.03), (0.92, high - 0.09), (0.86, high - 0.11), (0.86, 0)]
    room.turned("seat", (spot[0], hall.floor, spot[2]), edge, 28, (0, 0, 0.6))
    room.disc("rug", spot + (0, 0.012, 0), 0.74, uv=hall.rug)


def _chair(room, hall, spot, yaw):
    turn = np.radians(yaw)
    ahead, side = np.array([np.sin(turn), 0, np.cos(turn)]), np.array([np.cos(turn), 0, -np.sin(turn)])
    middle = spot - ahead * 0.62
    board = [(0.02, 2.02), (0.12, 1.98), (0.24, 1.86), (0.33, 1.68), (0.34, 1.4), (0.32, 0.9), (0.32, 0.3)]
    room.sheet("chair", board, middle - ahead * 0.2, yaw, 0.09, WOOD)
    cushion = [(0.02, 1.84), (0.14, 1.78), (0.22, 1.66), (0.25, 1.4), (0.24, 0.62)]
    room.sheet("chair", cushion, middle - ahead * 0.17, yaw, 0.07, (0, 0.84, 0.08))
    room.box("chair", middle + (0, 0.32, 0), (0.66, 0.12, 0.5), yaw, FRIEZE)
    room.box("rug", middle + (0, 0.44, 0), (0.56, 0.06, 0.46), yaw, hall.rug)
    leg = [(0.035, 0.72), (0.045, 0.6), (0.03, 0.5), (0.05, 0.34), (0.05, 0.2), (0.03, 0.14), (0.055, 0.05), (0.05, 0)]
    post = [(0, 1.78), (0.05, 1.72), (0.06, 1.66), (0.03, 1.6), (0.045, 1.56), (0.045, 0)]
    for hand in (0.31, -0.31):
        room.turned("chair", middle + side * hand + ahead * 0.2, leg, 8, WOOD)
        room.turned("lamp", middle + side * hand - ahead * 0.2, post, 8, METAL)
        room.box("chair", middle + side * hand + ahead * 0.02 + (0, 0.7, 0), (0.09, 0.05, 0.52), yaw, WOOD)

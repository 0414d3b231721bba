"""The two halls in which heroes wait: a round arcade above the harbour, once of warm stone and wood, once of cool marble.

The client stands three seats in front of it (SEATS) and films them from +z, turning 41 degrees to each side.
"""

import json
from dataclasses import dataclass

import numpy as np

from gen import glyphs, harbour, paint, scenery
from gen.figures import walls
from gen.figures.room import Room
from gen.figures.turns import unit
from gen.glb import Glb
from gen.paint import smooth
from gen.paintings import stands, together
from gen.scenery import Scene

INPUTS = ["things/signs.txt"]
CENTRE, RADIUS, SKY = np.array([0, 0, 2.7]), 8.4, 15.0


@dataclass(frozen=True)
class Hall:
    seats: tuple  # (x, y, z, yaw)
    parts: dict  # what a thing is made of -> its mesh; the client finds textures by the meshes' names
    pointed: float  # arches: 0 round
    bays: int
    daylight: tuple  # light of the sky, light of the sun, where it stands
    lamp: tuple
    glass: tuple  # colour of the lamps themselves
    lights: tuple  # on the heroes' faces; the client adds one from behind: (turn, colour, power)


KA = Hall(((0, -1.16, 2.72, 0), (1.86, -1.16, 2.1, 42), (-1.9, -1.16, 2.1, -42)),
          {"wall": "part_0", "banner": "part_1", "floor": "part_2", "column": "part_3", "beam": "part_4", "view": "part_5", "chair": "part_6",
           "lamp": "part_7", "rug": "part_8", "seat": "part_9", "step": "part_10", "arch": "part_11", "sill": "part_12", "plinth": "part_13"},
          0.0, 9, ((0.5, 0.42, 0.42), (2.2, 1.15, 0.5), (0.12, 0.27, -1)), (1.0, 0.55, 0.25), (1, 0.86, 0.5),
          (((32, 205, 0), (1, 0.86, 0.68), 1.0), ((12, 140, 0), (1, 0.6, 0.4), 0.3)))
EL = Hall(((0, -1.2, 2.74, 0), (1.86, -1.2, 2.0, 42), (-1.9, -1.2, 2.0, -46)),
          {"column": "part_0", "seat": "part_0", "step": "part_0", "plinth": "part_0", "view": "part_1", "banner": "part_2", "wall": "part_3", "arch": "part_3",
           "sill": "part_3", "floor": "part_4", "beam": "part_5", "chair": "part_5", "lamp": "part_5", "rug": "part_5"},
          0.55, 9, ((0.46, 0.52, 0.62), (0.7, 1.1, 1.6), (-0.1, 0.4, -1)), (0.8, 0.62, 0.4), (1, 0.94, 0.74),
          (((32, 205, 0), (0.86, 0.94, 1), 0.95), ((12, 140, 0), (0.5, 0.66, 1), 0.35)))
WOOD, FRIEZE, METAL = (0, 0, 0.5), (0, 0.51, 0.6, 0.16), (0, 0.69, 0.6, 0.12)  # bands of the trims


def round_about(angle, radius, height):
    """A place round the middle of the hall: 0 degrees behind the seats, positive to the left of the picture."""
    turn = np.radians(angle)
    return np.stack(np.broadcast_arrays(CENTRE[0] + radius * np.sin(turn), height, CENTRE[2] - radius * np.cos(turn)), -1)


def build(hall):
    floor = hall.seats[0][1] - 0.3
    edge, bay = 118.0, 236.0 / hall.bays
    places = [edge - bay * i for i in range(hall.bays + 1)]
    lamps = [(round_about(angle, RADIUS - 0.9, floor + 2.9), hall.lamp, 1.6) for angle in places[2:-2]]
    room = Room(floor, (*hall.daylight, lambda points: _sunlit(points, hall, floor)), lamps, [(x, z, 1.0) for x, _, z, _ in hall.seats] + [(*round_about(a, RADIUS, 0)[[0, 2]], 0.5) for a in places])
    part = hall.parts
    _ground(room, part, floor)
    _view(room, part)
    for angle in places:
        _column(room, part, angle, floor, hall)
    for first in places[:-1]:
        _bay(room, part, first, first - bay, floor, hall)
    for seat in hall.seats:
        _seat(room, part, seat, floor)
    return room


def _sunlit(points, hall, floor):
    """How far a point sees the sun through the arches: the columns throw long shadows."""
    way = unit(np.array(hall.daylight[2], float))
    start, ahead = points[:, [0, 2]] - CENTRE[[0, 2]], way[[0, 2]]
    b, c = start @ ahead / (ahead @ ahead), ((start ** 2).sum(1) - RADIUS ** 2) / (ahead @ ahead)
    far = -b + np.sqrt(np.maximum(b * b - c, 0))
    x, z = (start + far[:, None] * ahead).T
    share = (np.degrees(np.arctan2(x, -z)) + 118) * hall.bays / 236 % 1
    across, height = np.abs(share - 0.5) * 2, points[:, 1] + far * way[1] - floor
    top = 3.2 + 1.45 * np.sqrt(np.clip(1 - across ** 2, 0, 1)) * (1 + 0.4 * hall.pointed)
    return smooth(0.93, 0.75, across) * smooth(0.8, 1.3, height) * smooth(top + 0.2, top - 0.3, height)


def _ground(room, part, floor):
    line = np.linspace(-RADIUS - 0.6, RADIUS + 0.6, 61)
    across, ahead = np.meshgrid(line, line)
    points = np.stack([across, np.full_like(across, floor), ahead], -1) + CENTRE
    room.add(part["floor"], points, points[..., [0, 2]] * 0.32, (0, 1, 0))
    profile = [*((far, 0.14) for far in np.linspace(0, 3.45, 11)), (3.5, 0.1), (3.5, 0)]
    room.turned(part["step"], (0, floor, 2.0), profile, 64, (0, 0, 0.4))


def _view(room, part):
    """The harbour beyond the arches, on a screen that looks lit all round."""
    turn, down = np.linspace(95, -95, 33)[None], np.linspace(0, 1, 5)[:, None]
    points = round_about(turn, SKY, 6.0 - 9.4 * down)
    room.add(part["view"], points, np.stack(np.broadcast_arrays((95 - turn) / 190 * 0.998 + 0.001, down * 0.996 + 0.002), -1), -(points - CENTRE) * (1, 0, 1), glow=(1, 1, 1))


def _column(room, part, angle, floor, hall):
    place = round_about(angle, RADIUS, floor)
    thick = 0.3 - 0.07 * hall.pointed
    room.box(part["plinth"], place, (0.95, 0.34, 0.95), angle, (0, 0, 0.6))
    shaft = [(thick + 0.02, 3.0), (thick + 0.1, 2.95), (thick + 0.02, 2.88), (thick - 0.02, 2.6), (thick, 1.6), (thick + 0.02, 0.7), (thick + 0.12, 0.56),
             (thick + 0.16, 0.45), (thick + 0.12, 0.34)]
    room.turned(part["column"], place, shaft, 12, (0, 0, 0.6))
    room.box(part["plinth"], place + (0, 3.0, 0), (0.86, 0.22, 0.86), angle, (0, 0, 0.6))
    inner = round_about(angle, RADIUS - 0.62, floor)
    room.turned(part["lamp"], inner + (0, 2.2, 0), [(0.02, 0.66), (0.15, 0.52), (0.17, 0.48)], 8, METAL)
    room.turned(part["lamp"], inner + (0, 2.2, 0), [(0.12, 0.48), (0.15, 0.3), (0.1, 0.12)], 8, (0.3, 0.7, 0.01), glow=hall.glass)
    room.turned(part["lamp"], inner + (0, 2.2, 0), [(0.13, 0.12), (0.12, 0.06), (0.0, 0.0)], 8, METAL)
    room.box(part["lamp"], round_about(angle, RADIUS - 0.44, floor + 2.84), (0.04, 0.05, 0.5), angle, METAL)


def _bay(room, part, left, right, floor, hall):
    """An arch with a sill below and a wall above; in every other one hangs a banner."""
    share = np.linspace(0, 1, 13)
    angles = left + (right - left) * share
    half, across = RADIUS * np.radians(left - right) / 2 - 0.34, 2 * share - 1
    reach = np.sqrt(np.clip(1 - np.abs(across) ** (2 - 0.75 * hall.pointed), 0, 1))
    spring, top = floor + 3.2, floor + 6.6
    arch = spring + reach * half * (0.82 + 0.5 * hall.pointed)
    near, far = RADIUS - 0.35, RADIUS + 0.35
    up = np.linspace(0, 1, 5)[:, None]
    high = top + (arch[None] - top) * up
    points = round_about(angles[None], near, high)
    room.add(part["wall"], points, np.stack([np.broadcast_to(share * half * 0.9, high.shape), -high * 0.45], -1), _inwards(angles, high.shape))
    edge = np.stack([round_about(angles, radius, arch) for radius in (near, far)])
    room.add(part["arch"], edge, np.stack(np.broadcast_arrays(share * 2.4, np.array([[0], [0.35]])), -1), _downwards(edge))
    rim = np.stack([round_about(angles, near - out, arch + lift) for out, lift in ((0.0, 0.3), (0.07, 0.28), (0.07, 0.03), (0, 0.0))])
    room.add(part["beam"], rim, np.stack(np.broadcast_arrays(share * 3, np.array([[0.51], [0.52], [0.66], [0.67]])), -1), _inwards(angles, rim.shape[:2]))
    sill = [(near, 0), (near, 0.82), (near - 0.1, 0.84), (near - 0.1, 0.96), (far, 0.96)]
    wall = np.stack([round_about(angles, radius, floor + height) for radius, height in sill])
    room.add(part["sill"], wall, np.stack(np.broadcast_arrays(share * 2.6, np.array([[0.5], [0.1], [0.08], [0.04], [-0.2]])), -1),
             np.stack([_inwards(angles, (1, 13))[0]] * 4 + [np.broadcast_to((0.0, 1.0, 0.0), (13, 3))]))
    if round((left + 118) / (left - right)) % 2 == 0:
        middle, wide = (left + right) / 2, np.linspace(-0.5, 0.5, 7)[None]
        drop = np.linspace(0, 1, 7)[:, None]
        sway = 0.05 * np.sin(wide * 9 + 1) * drop
        cut = 0.26 * (0.5 - np.abs(wide)) * 2 * drop ** 8
        points = round_about(middle + wide * 7.5, near - 0.3 + sway, top - 1.15 - 2.3 * drop - cut)
        room.add(part["banner"], points, np.stack(np.broadcast_arrays(wide + 0.5, drop * 0.999), -1), _inwards(middle + wide[0] * 7.5, points.shape[:2]))
        ends = [round_about(middle + turn, near - 0.3, top - 1.17) for turn in (4.6, -4.6)]
        room.box(part["beam"], (ends[0] + ends[1]) / 2, (np.linalg.norm(ends[0] - ends[1]), 0.07, 0.07), -middle, WOOD)


def _inwards(angles, shape):
    turn = np.radians(angles)
    return np.broadcast_to(np.stack([-np.sin(turn), 0 * turn, np.cos(turn)], -1), (*shape, 3))


def _downwards(points):
    return unit(np.array([*(CENTRE + (0, 1.0, 0))]) - points) * (0.3, 1, 0.3)


def _seat(room, part, seat, floor):
    """A round stone with a rug for the hero, and the chair behind him."""
    x, y, z, yaw = seat
    turn = np.radians(yaw)
    ahead = np.array([np.sin(turn), 0, np.cos(turn)])
    place = np.array([x, y, z])
    room.turned(part["seat"], (x, floor, z), [(0.0, y - floor), (0.5, y - floor), (0.88, y - floor), (0.92, y - floor - 0.03), (0.92, y - floor - 0.09),
                                              (0.86, y - floor - 0.11), (0.86, 0.0)], 28, (0, 0, 0.6))
    rug = (0.1, 0.91, 0.08) if part["rug"] == "part_5" else (0, 0, 0.7)  # a piece of the trims' cloth, or a pelt
    room.disc(part["rug"], (x, y + 0.012, z), 0.74, uv=rug)
    back = place - ahead * 0.62
    board = [(0.02, 2.02), (0.12, 1.98), (0.24, 1.86), (0.33, 1.68), (0.34, 1.4), (0.32, 0.9), (0.32, 0.3)]
    room.sheet(part["chair"], board, back - ahead * 0.2, yaw, 0.09, WOOD)
    inset = [(0.02, 1.84), (0.14, 1.78), (0.22, 1.66), (0.25, 1.4), (0.24, 0.62)]
    room.sheet(part["chair"], inset, back - ahead * 0.17, yaw, 0.07, (0, 0.84, 0.08))
    room.box(part["chair"], back + (0, 0.32, 0), (0.66, 0.12, 0.5), yaw, FRIEZE)
    room.box(part["rug"], back + (0, 0.44, 0), (0.56, 0.06, 0.46), yaw, rug)
    side = np.array([np.cos(turn), 0, -np.sin(turn)])
    for hand in (1, -1):
        post = back + side * 0.31 * hand
        room.turned(part["chair"], post + ahead * 0.2, [(0.035, 0.72), (0.045, 0.6), (0.03, 0.5), (0.05, 0.34), (0.05, 0.2), (0.03, 0.14), (0.055, 0.05), (0.05, 0)], 8, WOOD)
        room.box(part["chair"], post + ahead * 0.02 + (0, 0.7, 0), (0.09, 0.05, 0.52), yaw, WOOD)
        tall = post - ahead * 0.2
        room.turned(part["lamp"], tall, [(0.0, 1.78), (0.05, 1.72), (0.06, 1.66), (0.03, 1.6), (0.045, 1.56), (0.045, 0)], 8, METAL)


# ---- Textures

def panorama(mood):
    """Half a turn of the harbour, the sun or the moon in the middle."""
    ember = mood == "ember"
    scene = Scene(384, mood, 5.2, (2.55, 0.5 if ember else 0.3))
    tint = np.array((1.25, 0.78, 0.6, 1) if ember else (0.8, 0.95, 1.15, 1), np.float32)  # the harbour is painted for the morning
    crag, wall, roof = ("#2A1216", "#331A1C", "#52221C") if ember else ("#16294A", "#3D6288", "#1D3A62")

    def town(context):
        context.translate(0.75, 0)
        harbour.town(context)
        context.translate(-1.0, 0)
        context.scale(-1, 1)
        harbour.town(context)

    def keep(context):
        harbour.crag(context, crag, (3.7, 0.72), (3.85, 0.62), (3.95, 0.555), (4.6, 0.555), (4.75, 0.64), (5.0, 0.72))
        towers = ((0.02, 0.1, 0.4), (0.22, 0.13, 0.6), (0.5, 0.17, 0.85), (0.76, 0.12, 0.7), (0.98, 0.1, 0.42))
        harbour.citadel(context, 4.28, 0.58, 0.5, towers, wall, roof, 1.4)

    ships = ("#755458", "#F2AD78") if ember else ("#3F6288", "#DCEFF6")
    hills = ("#4A2E38", "#C4663E") if ember else ("#34587E", "#8DB8CC")
    return together([
        scenery.sky(scene), scenery.clouds(scene), scenery.mountains(scene, 41, 0.2, 2.4, *hills), scenery.sea(scene),
        stands(scene, town, 0.655, 0.25, air=0.12) * tint, stands(scene, keep, 0.72, 0.3, air=0.08),
        stands(scene, lambda context: harbour.lighthouse(context, 1.95, 0.645, 0.26), 0.655, 0.3) * tint,
        stands(scene, lambda context: harbour.ship(context, 3.1, 0.7, 0.2, *ships), 0.706),
        stands(scene, lambda context: harbour.ship(context, 2.3, 0.64, 0.09, *ships), 0.642)])


def arms(sign):
    """One of the icons' signs in the middle of a banner."""
    def draw(context):
        context.translate(0.5, 0.42)
        context.scale(0.56 / 96, 0.4 / 96)
        context.translate(-48, -48)
        for shape in glyphs.GLYPHS[sign][1]:
            if shape.material == "tint":
                glyphs.draw(context, shape.path)
    return draw


def make(out):
    ka = {
        "rock22l": walls.blocks("#A58E72", 8, 4, 11, 0.006, 0.5), "flag": walls.banner("#8E2A1C", "#D9A94E", arms("flame")), "rock21l": walls.blocks("#6A6462", 6, 6, 12, 0.004, 0.35, spread=0.26),
        "rock16l": walls.blocks("#B8A184", 4, 2, 13, 0.003, 0.3, spread=0.08), "bbline": walls.trims("#6E4526", "#C08E3E", "#8E2F20"), "bb": panorama("ember"),
        "fur": walls.pelt("#6A5142", "#D9C4A0")}
    el = {
        "c": walls.blocks("#B4BCC4", 4, 2, 21, 0.005, 0.4, spread=0.1), "back05m": panorama("moon"), "wee": walls.banner("#234E86", "#C9D8E4", arms("tower")),
        "wall25m": walls.blocks("#8C98A6", 8, 4, 22, 0.005, 0.45), "b": walls.blocks("#66747F", 6, 6, 23, 0.004, 0.3, False, 0.3), "sil": walls.trims("#4E5866", "#BCC6CE", "#2C4A78")}
    for name, hall, pictures in (("ka_chairs", KA, ka), ("el_chairs", EL, el)):
        for picture, pixels in pictures.items():
            out.asset(f"Assets/Nodes/ChrSelect/Chairs/{picture}.png", paint.png(pixels, 6))
        glb = Glb()
        for part, mesh in build(hall).meshes():
            glb.node(part, mesh=glb.mesh(part, mesh))
        out.asset(f"ChrSelect/Chairs/{name[:2]}_room.glb", glb.bytes())
        lights = [{"name": "Light", "rot": turn, "components": [{"type": "Light", "color": colour, "intensity": power}]} for turn, colour, power in hall.lights]
        out.asset(f"ChrSelect/Chairs/{name}.prefab", {"name": name, "children": [{"template": f"ChrSelect/Chairs/{name[:2]}_room"}, *lights]})

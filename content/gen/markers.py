"""What marks things in the world: the rings under a target, the pointer at the player's feet, and the loot chest."""

import math

import numpy as np

from gen.drawing import paint, style
from gen.kit.glb import Glb

MISC = "Assets/Nodes/Misc/"
RINGS = {  # colour, and the number of points around the ring
    "hunt_targetsymbol": ("#9BE070", 0),
    "targetsymbol_2": ("#FF5A32", 4),
    "targetsymbol_3": ("#5BB0FF", 6),
    "targetsymbol_4": ("#FFA93A", 3),
}
WOOD, DARK_WOOD, IRON = "#8A5630", "#5E381E", "#2A2018"


class Shape:
    """Flat polygons with a colour at each corner."""

    def __init__(self):
        self.points, self.normals, self.colours, self.triangles = [], [], [], []

    def polygon(self, corners, colours, outward):
        corners = np.array(corners, float)
        colours = np.broadcast_to(colours, (len(corners), 4))
        normal = np.cross(corners[1] - corners[0], corners[2] - corners[0])
        if normal @ outward < 0:
            corners, colours, normal = corners[::-1], colours[::-1], -normal
        first = len(self.points)
        self.points += list(corners)
        self.colours += list(colours)
        self.normals += [normal / np.linalg.norm(normal)] * len(corners)
        self.triangles += [(first, first + i, first + i + 1) for i in range(1, len(corners) - 1)]

    def prism(self, outline, left, right, colour):
        """A convex outline of (y, z) points, drawn out along x."""
        colour = (*paint.rgb(colour), 1)
        middle = np.mean(outline, 0)
        for x, side in ((left, -1), (right, 1)):
            self.polygon([(x, *point) for point in outline], colour, (side, 0, 0))
        for a, b in zip(outline, [*outline[1:], outline[0]]):
            self.polygon([(left, *a), (left, *b), (right, *b), (right, *a)], colour, (0, *(np.add(a, b) / 2 - middle)))

    def box(self, x, y, z, colour):
        self.prism([(y[0], z[0]), (y[1], z[0]), (y[1], z[1]), (y[0], z[1])], *x, colour)

    def mesh(self):
        return {name: np.array(getattr(self, name)) for name in ("points", "normals", "colours", "triangles")}


# ---- Rings. The client adds their colour to the ground, after their alpha has darkened it.

def glow(colour, strength, cover):
    return (*paint.rgb(colour) * strength, cover)


def around(angle, radius, lift=0.03):
    return radius * math.sin(angle), lift, radius * math.cos(angle)


def ring(colour, points):
    shape = Shape()
    bands = [(0.30, glow(colour, 0, 0)), (0.56, glow(colour, 0.30, 0.25)), (0.585, glow(colour, 0.1, 0.6)),
             (0.60, glow(colour, 1, 1)), (0.625, glow("#FFF0C0", 1, 1)), (0.65, glow(colour, 1, 1)),
             (0.665, glow(colour, 0.15, 0.7)), (0.76, glow(colour, 0, 0))]
    angles = np.linspace(0, math.tau, 49)
    for (inner, inside), (outer, outside) in zip(bands, bands[1:]):
        for a, b in zip(angles, angles[1:]):
            corners = [around(a, inner), around(a, outer), around(b, outer), around(b, inner)]
            shape.polygon(corners, [inside, outside, outside, inside], (0, 1, 0))
    for angle in np.linspace(0, math.tau, points, endpoint=False) + math.pi / 4:
        for size, look in ((1.35, glow(colour, 0.1, 0.7)), (1, glow(colour, 1, 1))):
            kite = [(0, 0.64 + 0.2 * size), (0.11 * size, 0.64), (0, 0.64 - 0.11 * size), (-0.11 * size, 0.64)]
            shape.polygon([around(angle + turn, radius, 0.035) for turn, radius in kite], look, (0, 1, 0))
    return shape


def brackets(colour):
    """Two points to the left and right of the unit. The client turns them to the camera."""
    shape = Shape()
    for side in (-1, 1):
        for size, look in ((1.45, glow(colour, 0.1, 0.7)), (1, glow(colour, 1, 1))):
            for up in (-1, 1):
                wing = [(-0.09, 0), (0.06, 0.085 * up), (0.025, 0)]
                shape.polygon([(side * (0.82 + x * size), y * size, 0) for x, y in wing], look, (0, 0, -1))
    return shape


def target_symbol(colour, points):
    file = Glb()
    root = file.node("TargetSymbol")
    file.node("part_1", root, mesh=file.mesh("ring", ring(colour, points).mesh()))
    if points:
        file.node("part_0", root, np.array([0, 0.62, 0]), mesh=file.mesh("brackets", brackets(colour).mesh()))
    return file.bytes()


def pointer():
    """An arc with an arrowhead. The client turns it half round, so it points to the bottom."""
    piece = style.Piece(128, 128)

    def draw(context):
        for side in (-1, 1):
            steps = np.linspace(0.2, 1.15, 24)
            for radii, angles in ((45 + 8 * (1.15 - steps), steps), (np.full(24, 43.6), steps[::-1])):
                for radius, angle in zip(radii, angles):
                    context.line_to(64 + side * radius * math.sin(angle), 64 + radius * math.cos(angle))
            context.fill()
        for point in ((64, 126), (48, 96), (64, 103), (80, 96)):
            context.line_to(*point)
        context.fill()

    cover = piece.mask(draw)
    piece.fill(style.INK, np.clip(paint.blur(cover, 5) * 1.6, 0, 0.5))
    piece.fill(style.CAPTION, cover)
    return paint.png(piece.done())


def chest():
    shape = Shape()
    half, deep, rim = 0.28, 0.18, 0.22

    def lid(grow):
        angles = np.linspace(0, math.pi, 8)
        return [(rim + 0.012 + (0.14 + grow) * math.sin(a), (deep + grow) * math.cos(a)) for a in angles]

    shape.box((-half + 0.006, half - 0.006), (0, rim + 0.012), (-deep + 0.006, deep - 0.006), IRON)
    for plank, colour in enumerate((DARK_WOOD, "#754726", WOOD)):
        shape.box((-half, half), (0.072 * plank + 0.004, 0.072 * plank + 0.068), (-deep, deep), colour)
    arc = lid(0)
    for plank, (a, b) in enumerate(zip(arc, arc[1:])):
        shape.prism([(rim + 0.012, 0), a, b], -half, half, (WOOD, "#9C6538")[plank % 2])
    for x in (-half + 0.02, -0.11, 0.11, half - 0.02):
        width = 0.028 if abs(x) > 0.2 else 0.016
        shape.box((x - width, x + width), (0, rim), (-deep - 0.01, deep + 0.01), style.RIM)
        shape.prism(lid(0.01), x - width, x + width, style.BRIGHT)
    shape.box((-half - 0.012, half + 0.012), (rim - 0.022, rim), (-deep - 0.014, deep + 0.014), style.BRIGHT)
    for side in (-1, 1):  # the player may come from either side
        shape.box((-0.045, 0.045), (0.14, 0.27), sorted((side * deep * 0.9, side * (deep + 0.026))), style.CAPTION)
        shape.box((-0.01, 0.01), (0.17, 0.215), sorted((side * deep, side * (deep + 0.029))), IRON)
    file = Glb()
    file.node("ItemBox", mesh=file.mesh("ItemBox", shape.mesh()))
    return file.bytes()


def make(out):
    for name, (colour, points) in RINGS.items():
        out.asset(f"{MISC}TargetSymbol/{name}.glb", target_symbol(colour, points))
    out.asset(MISC + "itembox.glb", chest())
    out.asset("Fx/SelectTarget/SelectTarget.prefab", {"name": "SelectTarget", "children": [{"name": "LookAtTarget"}]})
    out.asset("Fx/SelectTarget/TARGET-UI.png", pointer())
    out.asset("Fx/SelectTarget/TargetLooker.mat",
              {"shader": "Sprites/Default", "values": {"_MainTex": "Fx/SelectTarget/TARGET-UI"}})

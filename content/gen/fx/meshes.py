"""The meshes of effects, about one metre in size. They are drawn unlit: their shading is in the vertex colours."""

import math

import numpy as np

from gen.drawing import paint
from gen.kit.glb import Glb, joined

LIGHT = np.array([-0.5, 0.75, -0.43])
ORBIT_FRAMES = 30


def sheet(columns, rows, vertex):
    """A bent grid. `vertex(u, v)` gives its point, its texture place and its alpha, for u and v from 0 to 1."""
    made = [vertex(u, v) for v in np.linspace(0, 1, rows + 1) for u in np.linspace(0, 1, columns + 1)]
    triangles = []
    for row in range(rows):
        for column in range(columns):
            corner = row * (columns + 1) + column
            above = corner + columns + 1
            triangles += [(corner, above, corner + 1), (corner + 1, above, above + 1)]
    return {"points": np.array([point for point, _, _ in made]), "uvs": np.array([uv for _, uv, _ in made]),
            "colours": np.array([(1, 1, 1, alpha) for _, _, alpha in made]), "triangles": np.array(triangles)}


def around(share, radius, height):
    return radius * math.sin(share * math.tau), height, radius * math.cos(share * math.tau)


def ground(cells):
    return sheet(cells, cells, lambda u, v: ((u - 0.5, 0, v - 0.5), (u, 1 - v), 1))


def column(flare=0.0):
    """Open at both ends, of radius and height 1. It fades towards the top."""
    def vertex(u, v):
        return around(u, 1 + flare * v * v, v), (2 * u, (1 - v) * 0.6), min(1, 0.3 + v * 8) * (1 - v) ** 1.3
    return sheet(20, 5, vertex)


def dome():
    def vertex(u, v):
        angle = (v * 0.8 - 0.3) * math.pi
        return around(u, math.cos(angle), math.sin(angle)), (2 * u, v), min(1, v * 4) * (1 - 0.5 * v)
    return sheet(20, 10, vertex)


def ribbons():
    """Two bands that wind upwards."""
    def band(start):
        def vertex(u, v):
            taper = math.sin(u * math.pi)
            point = around(start + u * 1.1, 1 - 0.25 * u, u + (v - 0.5) * 0.13 * taper)
            return point, (0.5 + (v - 0.5) * 0.9, 0.15 + 0.7 * u), taper
        return sheet(28, 2, vertex)
    return joined([band(0), band(0.5)])


def tail(width):
    """Two crossed fins that trail along -Z. A part is stretched along the world's axes, so each width needs its mesh."""
    def fin(axis):
        def vertex(u, v):
            side = (u - 0.5) * width * min(1, 0.45 + v * 5) * (1 - 0.8 * v)
            return (side * axis[0], side * axis[1], -v), (u, 0.5), (1 - v) ** 0.8
        return sheet(1, 6, vertex)
    return joined([fin((1, 0)), fin((0, 1))])


def spike(base, tip, radius, sides, foot, top):
    """A faceted point with shoulders, from the colour `foot` to `top`."""
    base, tip = np.array(base, float), np.array(tip, float)
    along = (tip - base) / np.linalg.norm(tip - base)
    side = np.cross(along, (0.3, 0.1, 0.9))
    side /= np.linalg.norm(side)
    spokes = [side * math.cos(a) + np.cross(along, side) * math.sin(a) for a in np.linspace(0, math.tau, sides + 1)]
    points, colours = [], []
    for a, b in zip(spokes, spokes[1:]):
        lit = 0.3 * (a + b) @ LIGHT / np.linalg.norm(a + b)
        corner = {(spoke, share): base + (tip - base) * share + (a, b)[spoke] * radius * width
                  for spoke in (0, 1) for share, width in ((0, 1), (0.65, 0.8), (1, 0))}
        for key in ((0, 0), (1, 0), (1, 0.65), (0, 0), (1, 0.65), (0, 0.65), (0, 0.65), (1, 0.65), (0, 1)):
            points.append(corner[key])
            colours.append((*paint.ramp(key[1] * 0.7 + 0.2 + lit * 1.6, (0, foot), (1, top)) * (1 + lit * 0.4), 1))
    return {"points": np.array(points), "uvs": np.zeros((len(points), 2)), "colours": np.array(colours),
            "triangles": np.arange(len(points)).reshape(-1, 3)}


def crown(count, girth, foot, top, seed):
    """A ring of points that lean outwards, of radius and height 1."""
    random = np.random.default_rng(seed)
    spikes = []
    for index in range(count):
        share, radius = (index + random.uniform(-0.3, 0.3)) / count, random.uniform(0.84, 0.96)
        height = random.uniform(0.7, 1) if index % 3 == 0 else random.uniform(0.3, 0.6)
        tip = around(share + random.uniform(-0.01, 0.01), radius + height * random.uniform(0.05, 0.2), height)
        spikes.append(spike(around(share, radius, -0.25), tip, girth * (0.5 + height), 4, foot, top))
    return joined(spikes)


def arrow():
    feathers = [spike((0, 0, -0.62), (0.07 * math.sin(a), 0.07 * math.cos(a), -0.88), 0.03, 3, "#B5382E", "#F2E6C8")
                for a in (0, 2.1, 4.2)]
    shaft = spike((0, 0, -0.85), (0, 0, 0.1), 0.018, 4, "#8A5630", "#B8874A")
    head = spike((0, 0, -0.06), (0, 0, 0.14), 0.04, 4, "#8894A0", "#FFFFFF")
    return joined([shaft, head, *feathers])


def gem():
    return joined([spike((0, 0, 0), (0, 1, 0), 0.45, 6, "#20E070", "#E8FFE0"),
                   spike((0, 0, 0), (0, -1.2, 0), 0.45, 6, "#0CA048", "#8CFFB0")])


MESHES = {
    "ground_small": lambda: ground(2),
    "ground_large": lambda: ground(8),
    "column": column,
    "funnel": lambda: column(0.7),
    "dome": dome,
    "ribbons": ribbons,
    "tail": lambda: tail(0.3),
    "thin_tail": lambda: tail(0.07),
    "arrow": arrow,
    "gem": gem,
    "ice": lambda: crown(42, 0.036, "#2C9CFF", "#E4FFFF", 1),
    "rocks": lambda: crown(21, 0.11, "#3E3026", "#B0946A", 2),
}


def glb(name):
    file = Glb()
    file.node(name, mesh=file.mesh(name, MESHES[name]()))
    return file.bytes()


def orbit():
    """A clip that carries the node "Point" once round a circle of radius 1."""
    file = Glb()
    shares = np.linspace(0, 1, ORBIT_FRAMES + 1)
    file.clip("orbit", shares, {}, {file.node("Point"): np.array([around(share, 1, 0) for share in shares])}, True)
    return file.bytes()

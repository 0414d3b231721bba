"""Things that stand on a map, put together from boxes, beams and turned shapes. Their fronts look along +z.

    well = Model()
    well.lathe("stone", (0, 0, 0), [(1, 0), (1, 0.8), (0.8, 0.8)], "#B9AE98")
    well.obstacle((0, 0, 0), (2, 1.5, 2))
    yard.add(well, (4, 0, 2), yaw=30)
"""

import numpy as np

from gen.drawing.paint import rgb
from gen.figures.rotations import unit
from gen.kit.glb import grid_triangles, joined

SOLID = "solid"  # the material of what is never drawn and stands in the way
METRES_A_REPEAT = {"stone": 3.0, "plaster": 3.0, "timber": 2.0, "tiles": 2.6, "rock": 4.0, "shimmer": 3.0}
WHOLE_IMAGE = np.array([(0, 1), (1, 1), (1, 0), (0, 0)], float)

_CORNERS = np.array([(x, y, z) for y in (0, 1) for x, z in ((-0.5, 0.5), (0.5, 0.5), (0.5, -0.5), (-0.5, -0.5))])
_SIDES = np.array([(0, 1, 5, 4), (1, 2, 6, 5), (2, 3, 7, 6), (3, 0, 4, 7)])
_TOP = (4, 5, 6, 7)
_BOTTOM = (3, 2, 1, 0)


def turned(points, yaw):
    sin, cos = np.sin(np.radians(yaw)), np.cos(np.radians(yaw))
    return np.asarray(points, float) @ np.array([(cos, 0, -sin), (0, 1, 0), (sin, 0, cos)])


def as_colour(colour):
    return np.asarray(rgb(colour) if isinstance(colour, str) else colour, float)


class Model:
    def __init__(self):
        self._meshes = {}  # by material
        self.emitters = []  # (kind, place)

    def meshes(self):
        """One for each material."""
        self._meshes = {name: [joined(parts)] if len(parts) > 1 else parts for name, parts in self._meshes.items()}
        return {name: parts[0] for name, parts in self._meshes.items()}

    def add(self, other, at=(0, 0, 0), yaw=0, scale=1, tint=1):
        for material, mesh in other.meshes().items():
            moved = {"points": turned(mesh["points"] * scale, yaw) + at, "normals": turned(mesh["normals"], yaw),
                     "colours": mesh["colours"] * tint}
            self._meshes.setdefault(material, []).append(mesh | moved)
        self.emitters += [(kind, turned(place * scale, yaw) + at) for kind, place in other.emitters]
        return self

    def emit(self, kind, at):
        self.emitters.append((kind, np.array(at, float)))

    def quads(self, material, corners, colour="#FFFFFF", shade=1, uvs=None, normals=None):
        """Flat faces; a triangle names its last corner twice. The texture runs along the first edge."""
        corners = np.array(corners, float).reshape(-1, 4, 3)
        along = unit(corners[:, 1] - corners[:, 0])
        facing = unit(np.cross(along, corners[:, 2] - corners[:, 0]))
        if uvs is None:
            axes = np.stack([along, np.cross(along, facing)], -1)
            uvs = corners @ axes / METRES_A_REPEAT.get(material, 1)
        first = np.arange(len(corners))[:, None] * 4
        has_four = np.abs(corners[:, 2] - corners[:, 3]).max(1) > 1e-6
        triangles = np.concatenate([first + (0, 1, 2), first[has_four] + (0, 2, 3)])
        colours = as_colour(colour) * np.asarray(shade, float)[..., None]
        self._put(material, corners, facing[:, None] if normals is None else normals, uvs, colours, triangles)

    def surface(self, material, grid, colour="#FFFFFF", shade=1, closed=False):
        """A smooth sheet through rows of points. With columns along +x and rows along +y it faces +z."""
        grid = np.array(grid, float)
        across = np.gradient(grid, axis=1)
        if closed:
            across[:, 0] = across[:, -1] = grid[:, 1] - grid[:, -2]
        normals = unit(np.cross(across, np.gradient(grid, axis=0)) + (0, 1e-7, 0))
        u = np.r_[0, np.linalg.norm(np.diff(grid, axis=1), axis=-1).max(0).cumsum()]
        v = np.r_[0, np.linalg.norm(np.diff(grid, axis=0), axis=-1).mean(1).cumsum()]
        uvs = np.stack(np.meshgrid(u, -v), -1) / METRES_A_REPEAT.get(material, 1)
        self._put(material, grid, normals, uvs, as_colour(colour) * np.asarray(shade, float)[..., None],
                  grid_triangles(*grid.shape[:2]))

    def box(self, material, at, size, colour="#FFFFFF", yaw=0, shade=(0.72, 1), solid=False, underside=False):
        """`at` is the middle of its bottom; `shade` the light at its foot and at its top."""
        corners = turned(_CORNERS * size, yaw) + at
        faces = np.array([*_SIDES, _TOP, *[_BOTTOM] * underside])
        self.quads(material, corners[faces], colour, np.repeat(shade, 4)[faces])
        if solid:
            self.quads(SOLID, corners[faces])

    def obstacle(self, at, size, yaw=0):
        self.box(SOLID, at, size, yaw=yaw)

    def beam(self, material, start, end, thick, colour):
        start, end = np.array(start, float), np.array(end, float)
        along = unit(end - start)
        side = unit(np.cross(along, (0, 0, 1) if abs(along[2]) < 0.9 else (1, 0, 0))) * thick / 2
        other = np.cross(along, side)
        ring = np.array([side + other, side - other, -side - other, other - side])
        following = np.roll(ring, -1, 0)
        self.quads(material, np.stack([start + ring, end + ring, end + following, start + following], 1), colour)
        self.quads(material, [start + ring, (end + ring)[::-1]], colour, 0.8)

    def lathe(self, material, at, profile, colour="#FFFFFF", sides=10, shade=(0.75, 1), solid=False):
        """Turns (radius, height) pairs about the upright; they go up the outside and then inwards."""
        radius, height = np.array(profile, float).T[..., None]
        angle = np.linspace(0, 2 * np.pi, sides + 1)
        grid = np.stack(np.broadcast_arrays(radius * np.sin(angle), height, radius * np.cos(angle)), -1) + at
        light = np.interp(height, (height.min(), height.max() + 1e-6), shade)
        self.surface(material, grid, colour, light, closed=True)
        if solid:
            self.surface(SOLID, grid)

    def _put(self, material, points, normals, uvs, colours, triangles):
        def each(values, width):
            return np.broadcast_to(values, (*points.shape[:2], width)).reshape(-1, width)

        mesh = {"points": each(points, 3), "normals": each(normals, 3), "uvs": each(uvs, 2),
                "colours": each(colours, 3), "triangles": triangles}
        self._meshes.setdefault(material, []).append(mesh)

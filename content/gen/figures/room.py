"""Rooms: grids of points in parts that share a texture, with the light of lamps baked into the colours of their points."""

import numpy as np

from gen.drawing.paint import smooth
from gen.figures.patch import Patch
from gen.figures.rotations import about, unit
from gen.kit.glb import joined

BRIGHT = unit(np.array([0.38, 0.9, -0.5]))  # what looks there gets all the light that the client gives


def spread(*values):
    """Numbers, rows and columns as one grid of points."""
    return np.stack(np.broadcast_arrays(*values), -1)


class Room:
    """`floor`: its height. `daylight`: colour of the sky, colour of the sun, the way to the sun, and a function that tells of
    points how much of the sun they see. Lamps are (place, colour, reach); `shadows` (x, z, radius) of what stands around."""

    def __init__(self, floor, daylight, lamps, shadows=()):
        self.floor, self.daylight, self.lamps, self.shadows = floor, daylight, lamps, shadows
        self.parts = {}  # what it is made of -> list of meshes

    def add(self, part, points, uvs, normals=None, closed=False, glow=None):
        """`uvs` are in images; `glow`: the colour of what shines by itself."""
        patch = Patch(np.array(points, float), None if normals is None else np.broadcast_to(normals, points.shape), closed)
        triangles, flat, turned = patch.triangles(), patch.points.reshape(-1, 3), patch.normals.reshape(-1, 3)
        colours = self._light(flat, turned)
        if glow is not None:
            colours, turned = np.broadcast_to(glow, flat.shape), np.broadcast_to(BRIGHT, flat.shape)
        uvs = np.array(np.broadcast_to(uvs, (*points.shape[:2], 2))).reshape(-1, 2)
        colours = np.hstack([colours, np.ones((len(flat), 1))])
        mesh = {"points": flat, "normals": turned, "uvs": uvs, "colours": colours, "triangles": triangles}
        self.parts.setdefault(part, []).append(mesh)

    def _light(self, points, normals):
        sky, sun, towards, seen = self.daylight
        shine = np.clip(normals @ unit(np.array(towards, float)), 0, 1) * seen(points)
        light = np.array(sky) * (0.78 + 0.22 * normals[:, 1:2]) + np.array(sun) * shine[:, None]
        for place, colour, reach in self.lamps:
            way = np.array(place) - points
            far = np.linalg.norm(way, axis=1)
            facing = np.clip((way * normals).sum(1) / far * 0.8 + 0.2, 0, 1)
            light = light + np.array(colour) * (facing / (1 + (far / reach) ** 2))[:, None]
        corner = 0.55 + 0.45 * smooth(0, 0.7, points[:, 1] - self.floor)
        light *= np.where(normals[:, 1] > 0.7, 1, corner)[:, None]
        for x, z, radius in self.shadows:
            far = np.hypot(points[:, 0] - x, points[:, 2] - z) - radius
            light *= np.where((normals[:, 1] > 0.7) & (points[:, 1] < self.floor + 0.02) & (far > -0.1),
                              0.5 + 0.5 * smooth(0, 0.5, far), 1)[:, None]
        return light / np.maximum(light.max(1, keepdims=True), 1)

    def meshes(self, names):
        """Each with its name; what shares a name becomes one."""
        for name in dict.fromkeys(names.values()):
            yield name, joined([mesh for part, own in names.items() if own == name for mesh in self.parts[part]])

    # ---- Shapes. `uv` = (left, top, images a metre), or a band of an image: (left, top, images a metre, height)

    def turned(self, part, place, profile, columns=16, uv=(0, 0, 0.5), **more):
        """A column, a bowl, a barrel: (radius, height) from the top, turned about its own axis."""
        radius, height = np.array(profile, float).T[:, :, None]
        angle = np.linspace(0, 2 * np.pi, columns + 1)
        points = spread(radius * np.sin(angle), height, radius * np.cos(angle)) + place
        down = np.concatenate([[0], np.cumsum(np.hypot(np.diff(radius[:, 0]), np.diff(height[:, 0])))])
        around = np.round(max(2 * np.pi * radius.max() * uv[2], 1)) * np.linspace(0, 1, columns + 1)
        self.add(part, points, _place(uv, around, down[:, None] * uv[2]), closed=True, **more)

    def disc(self, part, place, radius, rings=6, columns=24, uv=(0, 0, 0.5)):
        """Lies flat; the image too."""
        far, angle = np.linspace(0, radius, rings)[:, None], np.linspace(0, 2 * np.pi, columns + 1)
        across, ahead = far * np.sin(angle), far * np.cos(angle)
        self.add(part, spread(across, 0, ahead) + place, _place(uv, across * uv[2], ahead * uv[2]), (0, 1, 0))

    def box(self, part, place, size, yaw=0, uv=(0, 0, 0.5)):
        """By the middle of its foot, which isn't seen."""
        turn, half = about(1, yaw), np.array(size, float) / 2
        for axis, across, down in ((0, 2, 1), (1, 0, 2), (2, 0, 1)):
            a, b = (np.linspace(-half[i], half[i], 4 if size[i] > 0.6 else 2) for i in (across, down))
            face = np.zeros((len(b), len(a), 3))
            face[..., across], face[..., down] = a, -b[:, None]
            uvs = _place(uv, (a + half[across]) * uv[2], (b[:, None] + half[down]) * uv[2])
            for side in (1, -1)[:1 if axis == 1 else 2]:
                face[..., axis] = side * half[axis]
                self.add(part, (face + (0, half[1], 0)) @ turn.T + place, uvs, turn[:, axis] * side)

    def sheet(self, part, outline, place, yaw, depth, uv=(0, 0, 0.5)):
        """An upright board: `outline` gives (half width, height) from top to bottom."""
        (half, height), turn = np.array(outline, float).T[:, :, None], about(1, yaw)
        face = spread(half * np.linspace(-1, 1, 5), height, depth / 2)
        uvs = _place(uv, (face[..., 0] + half.max()) * uv[2], (height[0] - height) * uv[2])
        for side in (1, -1):
            self.add(part, (face * (1, 1, side)) @ turn.T + place, uvs, turn[:, 2] * side)
        rim = np.concatenate([face[::-1, 0], face[:, -1]])
        edge, down = np.stack([rim, rim * (1, 1, -1)], 1), np.linspace(0, 1, len(rim))[:, None]
        self.add(part, edge @ turn.T + place, _place(uv, np.array([0, depth]) * uv[2], down * uv[2]))


def _place(uv, across, down):
    left, top, _, *high = uv
    if high:  # stays within its band
        down = down / max(np.max(down), 1e-6) * high[0]
    return spread(left + across, top + down)

"""Rooms: grids of points in parts that share a texture, with the light of lamps baked into the colours of their points."""

import numpy as np

from gen.figures.patch import Patch
from gen.figures.turns import about, unit
from gen.paint import smooth

BRIGHT = unit(np.array([0.38, 0.9, -0.5]))  # what looks there gets all the light that the client gives


class Room:
    """`floor`: its height. `daylight`: colour of the sky, colour of the sun, the way to the sun, and a function that tells of
    points how much of the sun they see. Lamps are (place, colour, reach); `shadows` (x, z, radius) of what stands around."""

    def __init__(self, floor, daylight, lamps, shadows=()):
        self.floor, self.daylight, self.lamps, self.shadows = floor, daylight, lamps, shadows
        self.parts = {}  # name -> list of arrays

    def add(self, part, points, uvs, normals=None, closed=False, glow=None):
        """`uvs` are in pictures; `glow`: the colour of what shines by itself."""
        patch = Patch(np.array(points, float), None if normals is None else np.broadcast_to(normals, points.shape), closed)
        triangles, flat, turned = patch.triangles(), patch.points.reshape(-1, 3), patch.normals.reshape(-1, 3)
        colours = self._light(flat, turned)
        if glow is not None:
            colours, turned = np.broadcast_to(glow, flat.shape), np.broadcast_to(BRIGHT, flat.shape)
        uvs = np.array(np.broadcast_to(uvs, (*points.shape[:2], 2))).reshape(-1, 2)
        self.parts.setdefault(part, []).append((flat, turned, uvs, colours, triangles))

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
            light *= np.where((normals[:, 1] > 0.7) & (points[:, 1] < self.floor + 0.02) & (far > -0.1), 0.5 + 0.5 * smooth(0, 0.5, far), 1)[:, None]
        return light / np.maximum(light.max(1, keepdims=True), 1)

    def meshes(self):
        for name, rows in sorted(self.parts.items(), key=lambda part: int(part[0].split("_")[1])):
            firsts = np.cumsum([0, *(len(row[0]) for row in rows)])
            points, normals, uvs, colours = (np.concatenate([row[i] for row in rows]) for i in range(4))
            triangles = np.concatenate([row[4] + first for row, first in zip(rows, firsts)])
            yield name, dict(points=points, normals=normals, uvs=uvs, colours=np.hstack([colours, np.ones((len(points), 1))]),
                             triangles=triangles)

    # ---- Shapes. `uv` = (left, top, pictures a metre), or a band of a picture: (left, top, pictures a metre, height)

    def turned(self, part, place, profile, columns=16, uv=(0, 0, 0.5), **more):
        """A column, a bowl, a barrel: (radius, height) from the top, turned about its own axis."""
        profile = np.array(profile, float)
        angle = np.linspace(0, 2 * np.pi, columns + 1)
        points = np.stack([place[0] + profile[:, :1] * np.sin(angle), np.broadcast_to(place[1] + profile[:, 1:], (len(profile), columns + 1)),
                           place[2] + profile[:, :1] * np.cos(angle)], -1)
        down = np.concatenate([[0], np.cumsum(np.linalg.norm(np.diff(profile, axis=0), axis=1))])
        around = np.round(max(2 * np.pi * profile[:, 0].max() * uv[2], 1)) * np.linspace(0, 1, columns + 1)
        self.add(part, points, _place(uv, around[None], down[:, None] * uv[2]), closed=True, **more)

    def disc(self, part, place, radius, rings=6, columns=24, uv=(0, 0, 0.5), glow=None):
        """Lies flat; the picture too."""
        far, angle = np.linspace(0, radius, rings)[:, None], np.linspace(0, 2 * np.pi, columns + 1)
        flat = np.stack([far * np.sin(angle), 0 * far * angle, far * np.cos(angle)], -1)
        self.add(part, flat + place, _place(uv[:3], flat[..., 0] * uv[2], flat[..., 2] * uv[2]), (0, 1, 0), glow=glow)

    def box(self, part, place, size, yaw=0, uv=(0, 0, 0.5), **more):
        """By the middle of its foot."""
        turn, half = about(1, yaw), np.array(size, float) / 2
        for axis in range(3):
            for side in (1, -1):
                a, b = ((axis + 1) % 3, (axis + 2) % 3) if axis != 1 else (0, 2)
                if axis == 1 and side < 0:
                    continue
                if a == 1:
                    a, b = b, a
                steps = [np.linspace(-1, 1, 2 + int(size[i] > 0.6) * 2) for i in (a, b)]
                corner = np.zeros((len(steps[1]), len(steps[0]), 3))
                corner[..., axis], corner[..., a], corner[..., b] = side, steps[0][None], -steps[1][:, None]
                points = (corner * half + (0, half[1], 0)) @ turn.T + place
                across, down = (steps[0][None] + 1) * half[a], (steps[1][:, None] + 1) * half[b]
                self.add(part, points, _place(uv, across * uv[2], down * uv[2]), turn[:, axis] * side, **more)

    def sheet(self, part, outline, place, yaw, depth, uv=(0, 0, 0.5), **more):
        """An upright board: `outline` gives (half width, height) from top to bottom."""
        outline, turn = np.array(outline, float), about(1, yaw)
        across = np.linspace(-1, 1, 5)
        face = np.stack(np.broadcast_arrays(outline[:, :1] * across, outline[:, 1:], depth / 2), -1)
        for side in (1, -1):
            points = (face * (1, 1, side)) @ turn.T + place
            self.add(part, points, _place(uv, (face[..., 0] + outline[:, 0].max()) * uv[2], (outline[0, 1] - face[..., 1]) * uv[2]),
                     turn[:, 2] * side, **more)
        rim = np.concatenate([face[::-1, 0], face[:, -1]])
        edge = np.stack([rim, rim * (1, 1, -1)], 1) @ turn.T + place
        self.add(part, edge, _place(uv, np.array([[0, depth]]) * uv[2], np.linspace(0, 1, len(rim))[:, None] * uv[2]), **more)


def _place(uv, across, down):
    left, top, _, *high = uv
    across, down = np.broadcast_arrays(across, down)
    if high:  # stays within its band
        down = np.clip(down / max(down.max(), 1e-6), 0, 1) * high[0]
    return np.stack([left + across, top + down], -1)

"""Patches: skins of rings and columns, cast onto a solid from a line within it."""

from dataclasses import dataclass

import numpy as np

from gen.figures.rotations import unit


class Axis:
    """A line through a limb, with the way that counts as its front; `side` is -1 on the left of the body, so that what is
    outside there is the mirror image. Rings stand across the line, or where `fronts` are given, in their planes."""

    def __init__(self, *points, side=1, fronts=None):
        self.points, self.side = np.array(points, float), side
        self.fronts = None if fronts is None else unit(np.array(fronts, float))
        lengths = np.linalg.norm(np.diff(self.points, axis=0), axis=1)
        self.places = np.concatenate([[0], np.cumsum(lengths)]) / lengths.sum()

    def __call__(self, place):
        """Points, sides and fronts at places from 0 to 1, rounded where the line bends."""
        mix = lambda values, at: np.stack([np.interp(at, self.places, values[:, i]) for i in range(3)], -1)
        place = np.asarray(place, float)
        if self.fronts is not None:
            return mix(self.points, place), np.full(place.shape + (3,), (self.side, 0.0, 0.0)), unit(mix(self.fronts, place))
        soft = np.minimum(0.06, np.minimum(place, 1 - place))
        point = (mix(self.points, place - soft) + 2 * mix(self.points, place) + mix(self.points, place + soft)) / 4
        along = unit(mix(self.points, np.minimum(place + 0.06, 1)) - mix(self.points, np.maximum(place - 0.06, 0)))
        front = unit(np.array([0, 0, 1.0]) - along[..., 2:] * along)
        return point, np.cross(front, along) * self.side, front


@dataclass
class Patch:
    points: np.ndarray  # (rings, columns, 3)
    normals: np.ndarray = None
    closed: bool = True  # the last column is the first again
    joints: tuple = ()  # those that may move it; none: it hangs round the legs
    soft: float = 0.025  # how gently one joint's part passes into the next
    paint: object = None  # paint(Texels) -> colours; or another patch whose piece of the texture it shares
    detail: float = 1.0  # of its texture
    inner: int = 0  # how many of its last steps turn back inside
    festive: bool = False  # worn in the hall alone

    def __post_init__(self):
        if isinstance(self.paint, Patch) and isinstance(self.paint.paint, Patch):
            self.paint = self.paint.paint
        if self.normals is None:
            self.normals = self._slopes()
        steps = np.linalg.norm(np.diff(self.points, axis=0), axis=-1).mean(1)
        self.down = np.concatenate([[0], np.cumsum(steps + 0.15 * steps.mean())])
        self.down /= self.down[-1]

    def _slopes(self):
        p = self.points
        if self.closed:
            across = np.roll(p[:, :-1], -1, 1) - np.roll(p[:, :-1], 1, 1)
            across = np.concatenate([across, across[:, :1]], 1)
        else:
            across = np.gradient(p, axis=1)
        normal = np.cross(across, np.gradient(p, axis=0))
        for row, next_row in ((0, 1), (-1, -2)):  # a ring that is only a point
            if np.ptp(p[row], axis=0).max() < 1e-4:
                normal[row] = normal[next_row].mean(0)
        outward = (normal * (p - p.mean(1, keepdims=True))).sum()
        return unit(normal * (1 if outward >= 0 else -1))

    def size(self):
        """In metres: its width at each ring, and its length."""
        p = self.points
        return np.linalg.norm(np.diff(p, axis=1), axis=-1).sum(1), np.linalg.norm(np.diff(p, axis=0), axis=-1).mean(1).sum()

    def triangles(self):
        rings, columns = self.points.shape[:2]
        a = (np.arange(rings - 1)[:, None] * columns + np.arange(columns - 1)).ravel()
        made = np.concatenate([np.stack([a, a + 1, a + columns], -1), np.stack([a + 1, a + columns + 1, a + columns], -1)])
        corners = self.points.reshape(-1, 3)[made]
        face = np.cross(corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0])
        if (face * self.normals.reshape(-1, 3)[made[:, 0]]).sum() < 0:
            made = made[:, [0, 2, 1]]
        return made[np.linalg.norm(face, axis=-1) > 1e-8]


def wrap(solid, axis, rings, columns, start=-0.25, turn=1.0, out=None, smooth=None, farthest=0.6, spread=None, **more):
    """A skin around a limb. A ring is (place on the axis, distance from the solid, rise in degrees): rings that rise look
    back along the axis, up to its pole at 90. A distance of None closes the end.
    Columns begin at `start` of a whole turn from the front towards the side, and go round by `turn`.
    `out(place, share)` adds folds. `smooth`: a solid that tells how light falls where several skins should look like one."""
    places, distances, rises = (np.array([0 if v is None else v for v in column], float) for column in zip(*(
        (*ring, 0) if len(ring) == 2 else ring for ring in rings)))
    point, side, front = (v[:, None] for v in axis(places))
    share = np.linspace(0, 1, columns + 1)
    angle = 2 * np.pi * (start + turn * (spread(share) if spread else share))[None, :, None]
    rise = np.radians(rises)[:, None, None]
    back = np.cross(front, side) * axis.side
    away = (side * np.sin(angle) + front * np.cos(angle)) * np.cos(rise) + back * np.sin(rise)
    far = solid.cast(point, away, farthest) + distances[:, None]
    if out:
        far = far + out(places[:, None], share[None])
    far = np.where(np.array([ring[1] is None for ring in rings])[:, None], 0, far)
    points = point + away * far[..., None]
    return Patch(points, None if smooth is None else smooth.outward(points), closed=turn == 1, **more)


def tube(points, widths, columns=6, flat=1.0, side=(1, 0, 0), **more):
    """A tapering tube along a line: fingers, locks, straps. `flat` is its thickness as a part of its width."""
    points = np.array(points, float)
    widths = np.interp(np.linspace(0, 1, len(points)), np.linspace(0, 1, len(widths)), widths)
    along = unit(np.gradient(points, axis=0))
    across = unit(np.array(side, float) - (along * np.array(side, float)).sum(-1, keepdims=True) * along)
    angle = np.linspace(0, 2 * np.pi, columns + 1)[None, :, None]
    ring = across[:, None] * np.cos(angle) + np.cross(along, across)[:, None] * np.sin(angle) * flat
    return Patch(points[:, None] + ring * widths[:, None, None], **more)


def curve(points, count):
    """A smooth line through the points (Catmull-Rom)."""
    p = np.array(points, float)
    p = np.vstack([2 * p[0] - p[1], p, 2 * p[-1] - p[-2]])
    at = np.linspace(0, len(p) - 3 - 1e-9, count)
    i, t = at.astype(int), (at % 1)[:, None]
    a, b, c, d = p[i], p[i + 1], p[i + 2], p[i + 3]
    return b + (c - a) * 0.5 * t + (a * 2 - b * 5 + c * 4 - d) * 0.5 * t * t + (b * 3 - a - c * 3 + d) * 0.5 * t ** 3

"""Whatever is not a human body: creatures, weapons, wings. Lofted shapes on joints of their own, in centimetres.

    model = Sculpture("body - 0 40 0, head body 0 50 30, ear_r head 8 60 30")
    model.loft("0 40 -30 0 0, 0 40 0 20 15, 0 50 40 0 0", "body head", fur("#64574E"))

A joint is its name, its parent and its place. One that ends in _r gets its mirror image, and so do the shapes on it.
"""

import numpy as np

from gen.figures.patch import Patch, curve
from gen.figures.rotations import unit
from gen.figures.sdf import Solid
from gen.figures.texture import Skin

MIRROR = np.array([-1, 1, 1])
X, Y, Z = np.eye(3)


def left(name):
    return name[:-2] + "_l" if name.endswith("_r") else name


def numbers(rows):
    """Rows of centimetres, as text or as numbers, in metres."""
    if isinstance(rows, str):
        rows = [row.split() for row in rows.split(",")]
    return np.array(rows, float) / 100


class Sculpture:
    def __init__(self, joints="root - 0 0 0", detail=0.6, width=512):
        self.names, self.parents, self.places = [], [], []
        for name, parent, *place in (joint.split() for joint in joints.split(",")):
            self._joint(name, parent, numbers(place))
            if left(name) != name:
                self._joint(left(name), left(parent), numbers(place) * MIRROR)
        self.detail, self.skin = detail, Skin(width)
        self.bound = [np.eye(3)], [np.zeros(3)]  # the flesh only casts shade, so it needs no joints
        self.flesh = Solid(self, 0.01).limb(0, (0, -9, 0), (0, -9, 0), 0.01)

    def _joint(self, name, parent, place):
        self.names.append(name)
        self.parents.append(-1 if parent == "-" else self.names.index(parent))
        self.places.append(place)

    def loft(self, rows, joints, paint, columns=10, rings=0, side=X, both=False, rough=0.0, square=0.0, detail=1.0):
        """A skin through rows of x, y, z, half the width towards `side` and half the thickness; a row of four is round.
        `rings`: how many there are along a smooth line through the rows; 0 keeps the rows and their corners.
        `rough` dents it, `square` (0 to 1) fills its corners. Returns the patch, whose paint others can share."""
        rows = numbers(rows)
        rows = rows if rows.shape[1] == 5 else np.hstack([rows, rows[:, 3:]])
        self._shade(rows, both or "_r" in joints)
        rows = curve(rows, rings) if rings else rows
        line, radii = rows[:, :3], np.maximum(rows[:, 3:], 2e-5)
        along = unit(np.gradient(line, axis=0) + 1e-4 * (line[-1] - line[0]))
        across = unit(side - (along @ side)[:, None] * along)
        angle = np.linspace(0, 2 * np.pi, columns + 1)
        reach = 1 + square * (1 / np.maximum(np.abs(np.cos(angle)), np.abs(np.sin(angle))) - 1)
        dents = np.random.default_rng(len(self.skin.patches)).uniform(-rough, rough, (len(rows), columns))
        reach = reach * (1 + np.hstack([dents, dents[:, :1]]))
        wide = (radii[:, :1] * reach * np.cos(angle))[..., None] * across[:, None]
        thick = (radii[:, 1:] * reach * np.sin(angle))[..., None] * np.cross(along, across)[:, None]
        points = line[:, None] + wide + thick
        return self.add(points, joints, paint, both, detail)

    def lathe(self, profile, joints, paint, columns=12, at=(0, 0, 0), axis=Y, **more):
        """Turned round an axis through `at`: rows of the place along the axis and the radius."""
        rows = [(*(np.array(at) + unit(np.array(axis, float)) * place), radius)
                for place, radius in numbers(profile) * 100]
        return self.loft(rows, joints, paint, columns, side=X if abs(unit(np.array(axis, float))[0]) < 0.9 else Y,
                         **more)

    def ball(self, at, radius, joints, paint, axis=Z, columns=8, **more):
        """Its texture runs from the back (v = 0) to the pole that `axis` points at."""
        profile = [(-radius * np.cos(angle), radius * np.sin(angle))
                   for angle in np.linspace(0, np.pi, 3 + columns // 3)]
        return self.lathe(profile, joints, paint, columns, at, axis, **more)

    def spike(self, start, end, radius, joints, paint, bend=(0, 0, 0), flat=1.0, columns=5, **more):
        """A horn, a claw or a tuft."""
        start, end = np.array(start, float), np.array(end, float)
        rows = [(*start, radius, radius * flat), (*((start + end) / 2 + bend), 0.75 * radius, 0.75 * radius * flat),
                (*end, 0, 0)]
        return self.loft(rows, joints, paint, columns, **more)

    def add(self, points, joints, paint, both=False, detail=1.0, closed=True):
        """A patch of points in metres."""
        def put(points, names, paint):
            own = tuple(self.names.index(name) for name in names)
            return self.skin.add(Patch(points, closed=closed, joints=own, paint=paint, detail=self.detail * detail))

        made = put(points, joints.split(), paint)
        if both or "_r" in joints:
            put(points * MIRROR, map(left, joints.split()), made)
        return made

    def _shade(self, rows, both):
        for start, end in zip(rows, rows[1:]):
            if min(*start[3:], *end[3:]) > 0.04 and np.abs(end[:3] - start[:3]).max() > 0.5 * start[3:].min():
                for mirror in (1, MIRROR)[:1 + both]:
                    self.flesh.limb(0, start[:3] * mirror, end[:3] * mirror, 0.8 * start[3:].min(), 0.8 * end[3:].min())

    def finish(self, skinned=True):
        """The mesh and its texture."""
        mesh, _, texture = self.skin.finish(self)
        return {name: values for name, values in mesh.items() if skinned or name not in ("joints", "weights")}, texture

    # ---- What a Skin asks

    def ambient_occlusion(self, points, normals):
        return np.maximum(self.flesh.ambient_occlusion(points, normals), 0.35)

    def weights(self, points, joints, soft):
        near = np.full((len(points), 4), 9.0)
        for column, joint in enumerate(joints):
            start, way = self.places[joint], self._bone(joint)
            share = np.clip((points - start) @ way / max(way @ way, 1e-9), 0, 1)
            near[:, column] = np.linalg.norm(points - start - share[:, None] * way, axis=1)
        weights = np.exp(-(near - near.min(1, keepdims=True)) / soft)
        return np.tile((*joints, 0, 0, 0)[:4], (len(points), 1)), weights / weights.sum(1, keepdims=True)

    def _bone(self, joint):
        """To its first child; the last of a chain goes on as the chain went."""
        if joint in self.parents:
            return self.places[self.parents.index(joint)] - self.places[joint]
        return self.places[joint] - self.places[max(self.parents[joint], 0)]

"""Textures of patches. A painter knows of every pixel where on the body it lies, where it looks, how much light gets there."""

import numpy as np

from gen.drawing import paint, scenery
from gen.figures.patch import Patch
from gen.figures.sdf import hanging
from gen.kit.glb import joined

EDGE = 2  # pixels round each piece that only keep neighbours out of the filter
DENSITY = 420  # pixels a metre


def _between(places, knots):
    """Each place as shares of the two knots beside it: a (places, knots) matrix."""
    places = np.clip(places, knots[0], knots[-1])
    left = np.clip(np.searchsorted(knots, places, side="right") - 1, 0, len(knots) - 2)
    share = (places - knots[left]) / np.maximum(knots[left + 1] - knots[left], 1e-9)
    matrix, rows = np.zeros((len(places), len(knots)), np.float32), np.arange(len(places))
    matrix[rows, left], matrix[rows, left + 1] = 1 - share, share
    return matrix


class Texels:
    """The pixels of one patch: u runs round it, v down; across and down are the same in metres, from its middle and its
    upper edge. `long`: where its visible end is."""

    def __init__(self, patch, solid, width, height):
        self.width, self.height, self.closed, self.detail = width, height, patch.closed, patch.detail
        u, v = ((np.arange(size) + 0.5 - EDGE) / (size - 2 * EDGE) for size in (width, height))
        self._across = _between(u % 1 if patch.closed else u, np.linspace(0, 1, patch.points.shape[1]))
        self._down = _between(v, patch.down)
        self.u, self.v = u[None].astype(np.float32), v[:, None].astype(np.float32)
        self.point, self.normal = self.spread(patch.points), self.spread(patch.normals)
        self.x, self.y, self.z = (self.point[..., i] for i in range(3))
        self.open = self.spread(solid.ambient_occlusion(patch.points, patch.normals)[..., None])[..., 0]
        wide = patch.size()[0].astype(np.float32)
        far = np.concatenate([[0], np.cumsum(np.linalg.norm(np.diff(patch.points, axis=0), axis=-1).mean(1))]).astype(np.float32)
        self.long = far[len(far) - 1 - patch.inner]
        self._round = (self.u - 0.5) * wide.max()
        self.across, self.down = (self.u - 0.5) * (self._down @ wide[:, None]), self._down @ far[:, None]

    def spread(self, values):
        """Values of the patch's points, for every pixel."""
        rings, columns, kinds = values.shape
        wide = self._across @ values.astype(np.float32).transpose(1, 0, 2).reshape(columns, -1)
        wide = wide.reshape(self.width, rings, kinds).transpose(1, 0, 2).reshape(rings, -1)
        return (self._down @ wide).reshape(self.height, self.width, kinds)

    def noise(self, seed, wide, long, octaves=3, fade=0.5):
        """Soft spots of this size in metres, from 0 to 1, without a seam where a closed patch meets itself."""
        step = max(int(min(wide, long) / 2 ** (octaves - 1) * DENSITY / 5), 1)  # coarse spots need few points
        rows, columns = (np.r_[0:size - 1:step, size - 1] for size in (self.height, self.width))
        across, down = self._round[:, columns] / wide + 60, self.down[rows] / long + 60
        made = scenery.noise(seed, across, down, octaves, fade)
        if self.closed:
            late = columns > 0.8 * self.width
            shifted = across[:, late] - (across[:, -1:] - across[:, :1])
            again = scenery.noise(seed, shifted, down, octaves, fade)
            made[:, late] += (again - made[:, late]) * np.linspace(0, 1, late.sum(), dtype=np.float32)
        if step == 1:
            return made
        across, down = (_between(np.arange(size), knots) for size, knots in ((self.width, columns), (self.height, rows)))
        return down @ made @ across.T

    def cells(self, seed, size):
        """Splits the surface into cells about `size` metres wide. For each pixel: how far it is from the middle of its
        cell and from its border, and a number from 0 to 1 that the whole cell shares."""
        random, points = np.random.default_rng(seed), self.point.reshape(-1, 3)
        middles = points[:1]
        for point in points[random.integers(len(points), size=400)]:
            if np.linalg.norm(middles - point, axis=1).min() > 0.7 * size:
                middles = np.vstack([middles, point])
        middles = np.vstack([middles, middles[0] + 10 * size]).astype(np.float32)  # so that there is always a second
        squares = (points ** 2).sum(1)[:, None] - 2 * points @ middles.T + (middles ** 2).sum(1)
        first, second = np.sqrt(np.maximum(np.partition(squares, 1, axis=1)[:, :2], 0)).T
        shade = random.random(len(middles))[squares.argmin(1)]
        return (values.reshape(self.height, self.width) for values in (first, (second - first) / 2, shade))

    def light(self, depth=1.0):
        """As a painter sees it, from 0 to 1: bright above, dark where little light comes in; about 0.5 is the plain colour."""
        up, ahead = self.normal[..., 1], self.normal[..., 2]
        return np.clip(0.52 + 0.2 * up + 0.09 * ahead, 0, 1) * (1 - depth * 0.75 * (1 - self.open) ** 1.2)


def pixels(patch, most):
    wide, long = patch.size()
    return tuple(min(round(length * DENSITY * patch.detail) + 2 * EDGE, most) for length in (wide.max(), long))


def pack(sizes, width):
    """Places rectangles on shelves; returns their corners and the height that they need."""
    places, x, y, shelf = [None] * len(sizes), 0, 0, 0
    for i in sorted(range(len(sizes)), key=lambda i: -sizes[i][1]):
        if x + sizes[i][0] > width:
            x, y, shelf = 0, y + shelf, 0
        places[i], x, shelf = (x, y), x + sizes[i][0], max(shelf, sizes[i][1])
    return places, y + shelf


class Skin:
    """Patches that make one mesh and share one texture."""

    def __init__(self, width=512):
        self.width, self.patches = width, []

    def add(self, *patches):
        self.patches += patches
        return patches[0]

    def finish(self, solid):
        """The mesh for every day, the one for the hall, and their texture as a PNG."""
        painted = [patch for patch in self.patches if not isinstance(patch.paint, Patch)]
        sizes = [pixels(patch, self.width) for patch in painted]
        places, height = pack(sizes, self.width)
        image = np.full((-(-height // 4) * 4, self.width, 4), (0.3, 0.25, 0.22, 1), np.float32)
        pieces = {}
        for patch, (x, y), (wide, high) in zip(painted, places, sizes):
            pieces[id(patch)] = x, y, wide, high
            colours = patch.paint(Texels(patch, solid, wide, high))
            piece = image[y:y + high, x:x + wide]
            piece[..., 3] = colours[..., 3] if colours.shape[-1] == 4 else 1
            piece[..., :3] = np.clip(colours[..., :3], 0, 1) * piece[..., 3:]
        return *self._mesh(pieces, image.shape, solid), paint.png(image, 6)

    def _mesh(self, pieces, shape, solid):
        meshes = []
        for patch in sorted(self.patches, key=lambda patch: patch.festive):
            x, y, wide, high = pieces[id(patch.paint if isinstance(patch.paint, Patch) else patch)]
            u = (x + EDGE + np.linspace(0, 1, patch.points.shape[1]) * (wide - 2 * EDGE)) / shape[1]
            v = (y + EDGE + patch.down * (high - 2 * EDGE)) / shape[0]
            flat = patch.points.reshape(-1, 3)
            if patch.joints:
                joints, weights = solid.weights(flat, patch.joints, patch.soft)
            else:
                joints, weights = hanging(solid.skeleton, flat)
            uvs = np.stack(np.broadcast_arrays(u[None], v[:, None]), -1).reshape(-1, 2)
            meshes.append({"points": flat, "normals": patch.normals.reshape(-1, 3), "uvs": uvs, "joints": joints,
                           "weights": weights, "triangles": patch.triangles()})
        everyday = sum(not patch.festive for patch in self.patches)
        return [joined(meshes[:end]) for end in (everyday, None)]

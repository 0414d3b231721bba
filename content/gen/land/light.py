"""Bakes the sun's shadows and the occlusion of the sky into the ground."""

import numpy as np

from gen.drawing import paint
from gen.land.ground import PIXELS
from gen.land.model import SOLID

FINE = 4  # pixels a metre
SHADOW_RUN = np.array([-0.42, 0.73])  # x and z for each metre of height, under the client's sun
SAMPLES = 30  # a square metre
OPACITY = {"crowns": 0.3, "tufts": 0, "shimmer": 0, "sea": 0, SOLID: 0}


def _samples(meshes):
    """Points strewn over all that stands on the map."""
    dice, points = np.random.default_rng(1), [np.zeros((0, 3), "f")]
    for material, mesh in meshes.items():
        corners = mesh["points"][mesh["triangles"]].astype("f")
        edges = corners[:, 1:] - corners[:, :1]
        wanted = np.linalg.norm(np.cross(edges[:, 0], edges[:, 1]), axis=1) / 2 * SAMPLES * OPACITY.get(material, 1)
        chosen = np.repeat(np.arange(len(corners)), (wanted + dice.random(len(wanted))).astype(int))
        shares = dice.random((len(chosen), 2), "f")
        shares = np.where(shares.sum(1, keepdims=True) > 1, 1 - shares, shares)
        points.append(corners[chosen, 0] + edges[chosen, 0] * shares[:, :1] + edges[chosen, 1] * shares[:, 1:])
    return np.concatenate(points)


def _pixels(places, size, fine):
    column, row = np.clip(places * fine, 0, size * fine - 1).astype(int).T
    return row * size * fine + column


def _density(places, size, fine, weights=None):
    """How many surfaces lie over each pixel."""
    counts = np.bincount(_pixels(places, size, fine), weights, (size * fine) ** 2)
    return counts.reshape(size * fine, -1).astype("f") * (fine ** 2 / SAMPLES)


def _finer(grid):
    return grid.repeat(FINE // PIXELS, 0).repeat(FINE // PIXELS, 1)


def bake(ground, meshes):
    """The tint of the ground."""
    points = _samples(meshes)
    places = points[:, ::2]
    above = np.maximum(points[:, 1] - ground.height(*places.T), 0)
    raised = paint.smooth(0.1, 0.4, above)
    shadow = _density(places + above[:, None] * SHADOW_RUN, ground.size, FINE, raised)
    shadow = paint.blur(1 - np.exp(-3 * shadow), 1)
    shelter = _density(places, ground.size, PIXELS, raised * np.exp(-above / 3))
    shelter = paint.blur(1 - np.exp(-paint.blur(shelter, 1)), 1)
    sunlit = 1 - shadow[..., None] * np.float32((0.44, 0.4, 0.27))
    return _finer(ground.tint * (1 - 0.42 * shelter[..., None])) * sunlit

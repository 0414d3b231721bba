"""Two older ways to draw a terrain: one image of the whole of it, and square tiles that are put together."""

import numpy as np

from gen.drawing import paint
from gen.land.ground import PIXELS

TILE = 4  # metres
TILE_PIXELS = 128
TILES_ACROSS = 16  # of an atlas


def north_up(grid):
    """As an image without transparency."""
    grid = grid[::-1].clip(0, 1)
    return np.dstack([grid, np.ones(grid.shape[:2] + (4 - grid.shape[2],))])


def colour_map(ground, layers, tint):
    """The mean colours of the layers, under a tint of twice the resolution."""
    means = np.array([layer[..., :3].mean((0, 1)) for layer in layers])
    return north_up(np.tensordot(ground.weights, means, (0, 0)).repeat(2, 0).repeat(2, 1) * tint)


def tile_atlas(layers):
    atlas = np.zeros((TILES_ACROSS * TILE_PIXELS, TILES_ACROSS * TILE_PIXELS, 4))
    atlas[..., 3] = 1
    for number, layer in enumerate(layers):
        atlas[:TILE_PIXELS, number * TILE_PIXELS:][:, :TILE_PIXELS] = paint.shrink(layer, 4)
    return atlas


def tile_maps(ground):
    """For each square the tile below, and the tile on it with how much of it shows. Neighbours agree which is which."""
    cells = ground.size // TILE
    shares = ground.weights.reshape(5, cells, TILE * PIXELS, cells, TILE * PIXELS).mean((2, 4))
    beside = sum(np.roll(shares, (z, x), (1, 2)) for z in (-1, 0, 1) for x in (-1, 0, 1))
    below, above = np.sort(np.argsort(shares + 0.5 * beside, 0)[-2:], 0)
    low, high = (np.take_along_axis(shares, tiles[None], 0)[0] for tiles in (below, above))
    cover = high / np.maximum(low + high, 1e-6)
    return [north_up(np.dstack([tiles / 255, cover])) for tiles in (below, above)]

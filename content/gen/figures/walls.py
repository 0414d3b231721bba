"""Textures of rooms. They repeat without a seam, except the views from the windows."""

import numpy as np

from gen.drawing import paint, scenery
from gen.drawing.paint import smooth
from gen.figures.fabric import mix, tone

SIZE = 512


def _grid(size=SIZE):
    line = (np.arange(size, dtype=np.float32) + 0.5) / size
    return line[None], line[:, None]


def _noise(seed, across, down, octaves=4, fade=0.55):
    """Spots that meet themselves at the edges: `across` and `down` are whole numbers of them."""
    u, v = _grid()
    made = scenery.noise(seed, u * across, v * down, octaves, fade)
    for axis, place in ((1, u), (0, v)):
        late = smooth(0.82, 1.0, place)
        made = made * (1 - late) + (np.flip(made, axis)) * late  # what comes last is the mirror of what comes first
    return made


def _lit(height, strength):
    down, across = np.gradient(height)
    return np.clip((down + 0.6 * across) * strength, -0.4, 0.4)


def blocks(colour, rows, columns, seed, joint=0.012, bulge=1.0, shift=True, spread=0.16):
    """Hewn stones: each of its own shade, bright above, dark below."""
    u, v = _grid()
    row = np.floor(v * rows)
    place = (u * columns + (row % 2) * 0.5 * shift) % columns
    column = np.floor(place)
    dice = np.random.default_rng(seed)
    shade = dice.random((rows, columns))[row.astype(int) % rows, column.astype(int) % columns] - 0.5
    rough = _noise(seed, 9, 9, 5)
    wave = (_noise(seed + 1, 5, 5, 2) - 0.5) * 0.012
    edge = np.minimum(np.minimum(place % 1, 1 - place % 1) / columns, np.minimum(v * rows % 1, 1 - v * rows % 1) / rows) + wave
    height = smooth(0, 0.03, edge - joint * 0.4) * bulge + rough * 0.55
    light = 0.52 + spread * shade + _lit(height, 5) + 0.24 * (rough - 0.5)
    light = light * (0.35 + 0.65 * smooth(joint * 0.2, joint * 1.1, edge))
    return np.dstack([tone(light, colour, 0.2, 0.15), np.ones((SIZE, SIZE), np.float32)])


def planks(colour, light, boards=4, seed=7):
    """Wood that runs across; returns colours for a light."""
    u, v = _grid()
    grain = _noise(seed, 3, 46, 3) - 0.5
    knots = _noise(seed + 2, 4, 9, 3) - 0.5
    edge = np.minimum(v * boards % 1, 1 - v * boards % 1) / boards
    return tone(light + 0.4 * grain + 0.22 * knots - 0.32 * smooth(0.008, 0, edge), colour, 0.2, 0.2)


def trims(wood, metal, cloth):
    """A sheet of bands for furniture: wood in the upper half, then a carved frieze, plain metal, and cloth."""
    u, v = _grid()
    image = planks(wood, np.full((SIZE, SIZE), 0.52, np.float32))
    wave = np.abs(((u * 16) % 1) - 0.5) * 2
    band = (v - 0.5) / 0.18
    vine = smooth(0.13, 0.07, np.abs(band - 0.5 - 0.24 * np.sin(u * 2 * np.pi * 8)))
    vine = vine + smooth(0.16, 0.1, np.hypot((wave - 0.5) * 1.2, band - 0.5))
    rims = smooth(0.09, 0.05, np.abs(band - 0.08)) + smooth(0.09, 0.05, np.abs(band - 0.92))
    relief = paint.blur(np.clip(vine + rims, 0, 1).astype(np.float32), 1)
    gold = tone(0.4 + 0.16 * relief + _lit(relief, 0.9) + 0.1 * (_noise(5, 20, 20, 3) - 0.5), metal, 0.2, 0.5)
    smooth_metal = tone(0.55 + 0.25 * (_noise(6, 3, 60, 3) - 0.5) + 0.2 * np.cos((v - 0.74) * 40), metal, 0.2, 0.5)
    woven = tone(0.5 + 0.18 * (_noise(8, 60, 60, 2) - 0.5) + 0.16 * (_noise(9, 6, 6, 3) - 0.5), cloth)
    for top, piece in ((0.5, gold), (0.68, smooth_metal), (0.82, woven)):
        image = np.where((v > top)[..., None], piece, image)
    return np.dstack([image, np.ones((SIZE, SIZE), np.float32)])


def pelt(colour, tips):
    clumps, hairs = _noise(21, 14, 9, 2), _noise(22, 90, 22, 2)
    light = 0.5 + 0.55 * (clumps - 0.5) + 0.45 * (hairs - 0.5)
    made = mix(tone(light, colour), paint.rgb(tips), smooth(0.55, 0.85, light)[..., None] * 0.6)
    return np.dstack([made, np.ones((SIZE, SIZE), np.float32)])


def banner(ground, border, draw):
    """Cloth that hangs, with gold seams and an arms drawn on it in a square of 1."""
    u, v = _grid()
    fold = scenery.noise(31, u * 7, v * 1.2, 2)
    light = 0.5 + _lit(fold, 16) - 0.16 * v
    made = tone(light, ground)
    edge = np.minimum(np.minimum(u, 1 - u), np.minimum(v, 1 - v))
    gold = tone(light + 0.16, border, 0.2, 0.5)
    arms = paint.mask(1, 1, SIZE, draw)
    for cover in (smooth(0.035, 0.04, edge) * smooth(0.07, 0.065, edge), arms):
        made = made * (1 - 0.45 * np.clip(paint.blur(cover.astype(np.float32), 3) - cover, 0, 1))[..., None]
        made = mix(made, gold, cover[..., None])
    return np.dstack([made, np.ones((SIZE, SIZE), np.float32)])

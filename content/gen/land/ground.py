"""The terrain of a map while it is shaped and painted. All grids have their first row at z = 0."""

import numpy as np

from gen.drawing import scenery
from gen.drawing.paint import smooth
from gen.land.model import as_colour

LEVEL = 2.0  # of towns and other flat places: the servers' messages carry no heights below zero
WATER = 0.5
STEP = 2  # metres between the heights
PIXELS = 2  # a metre, of what is painted
GRASS, EARTH, PAVING, SAND, ROCK = range(5)


def circle(x, z, radius):
    """An area is a function that tells how far outside of it a place is."""
    return lambda px, pz: np.hypot(px - x, pz - z) - radius


def rectangle(west, south, east, north):
    return lambda x, z: np.maximum(np.maximum(west - x, x - east), np.maximum(south - z, z - north))


def outside(area):
    return lambda x, z: -area(x, z)


def trail(wide, *points):
    """Along the points, with its corners rounded."""
    line = np.array(points, np.float32)
    for _ in range(2):
        cuts = np.stack([0.75 * line[:-1] + 0.25 * line[1:], 0.25 * line[:-1] + 0.75 * line[1:]], 1)
        line = np.vstack([line[:1], cuts.reshape(-1, 2), line[-1:]])

    def distance(x, z):
        nearest = np.float32(1e9)
        for (start_x, start_z), (run_x, run_z) in zip(line, np.diff(line, axis=0)):
            along = np.clip(((x - start_x) * run_x + (z - start_z) * run_z) / (run_x ** 2 + run_z ** 2), 0, 1)
            nearest = np.minimum(nearest, (x - start_x - along * run_x) ** 2 + (z - start_z - along * run_z) ** 2)
        return np.sqrt(nearest) - wide / 2
    return distance


def spots(seed, x, z, metres, octaves=3):
    """From -1 to 1."""
    return scenery.noise(seed, x / metres, z / metres, octaves) * 2 - 1


class Ground:
    def __init__(self, size):
        self.size = size
        self.x = np.arange(0, size + 1, STEP, dtype=np.float32)[None]
        self.z = self.x.T
        self.heights = np.full((self.x.size, self.x.size), LEVEL)
        self.pixel_x = (np.arange(size * PIXELS, dtype=np.float32)[None] + 0.5) / PIXELS
        self.pixel_z = self.pixel_x.T
        self.weights = np.zeros((5, size * PIXELS, size * PIXELS), np.float32)
        self.weights[GRASS] = 1
        self.tint = np.ones((size * PIXELS, size * PIXELS, 3), np.float32)
        self._ragged = self.spots(7, 3)

    def spots(self, seed, metres):
        return spots(seed, self.pixel_x, self.pixel_z, metres)

    def height(self, x, z):
        """Quads are split as the client splits them."""
        x, z = (np.clip(np.asarray(value) / STEP, 0, self.x.size - 1.001) for value in (x, z))
        column, row = x.astype(int), z.astype(int)
        east, north = x - column, z - row
        first, last = self.heights[row, column], self.heights[row + 1, column + 1]
        between = np.where(east > north, self.heights[row, column + 1], self.heights[row + 1, column])
        return first + (between - first) * np.maximum(east, north) + (last - between) * np.minimum(east, north)

    def level(self, area, height=LEVEL, bank=8):
        self.heights += (height - self.heights) * smooth(bank, 0, area(self.x, self.z))

    def mountains(self, area, high, seed):
        inside = -area(self.x, self.z) + 5 * spots(seed, self.x, self.z, 22)
        ridges = 1 - np.abs(spots(seed + 1, self.x, self.z, 30, 4)) * 1.3
        self.heights += high * smooth(0, 30, inside) * ridges

    def cover(self, area, soft=1.5, ragged=1.0):
        """How much of each pixel lies in the area."""
        return smooth(soft, -soft, area(self.pixel_x, self.pixel_z) + ragged * self._ragged).astype(np.float32)

    def paint(self, layer, cover):
        self.weights *= 1 - cover
        self.weights[layer] += cover
        self.tint += (1 - self.tint) * cover[..., None]

    def stain(self, colour, cover):
        self.tint *= 1 + (as_colour(colour).astype(np.float32) - 1) * cover[..., None]

    def weather(self):
        """Lush and dry patches, bare rock on slopes, sand and mud by the water."""
        self.stain("#B8D6B4", smooth(-0.2, 0.5, self.spots(1, 17)))
        self.stain("#D4DCC8", smooth(0, 0.4, self.spots(12, 3.5)))
        self.stain((1.25, 1.04, 0.8), smooth(-0.1, 0.45, self.spots(2, 11)))
        self.paint(EARTH, 0.55 * smooth(0.3, 0.7, self.spots(3, 7)))
        heights = self.height(self.pixel_x, self.pixel_z).astype(np.float32)
        slope = np.hypot(*np.gradient(heights)) * PIXELS
        self.paint(ROCK, smooth(0.55, 0.85, slope + 0.2 * self._ragged))
        self.paint(SAND, smooth(WATER + 0.75, WATER + 0.2, heights + 0.4 * self._ragged))
        self.stain("#8FA596", smooth(WATER + 0.2, WATER - 0.5, heights))

    def share(self, layer, x, z):
        return self.weights[layer, (z * PIXELS).astype(int), (x * PIXELS).astype(int)]

"""The harbour at dawn, in layers from the sky to the quay. Lengths are parts of the image's height."""

import copy
import math

import cairo
import numpy as np

from gen.drawing import paint

HORIZON = 0.6
MOODS = {  # from the top of the sky to the horizon, from there to our feet; light, and the air before what is far away
    "dawn": {"sky": ("#16233D", "#263B58", "#4F6078", "#94808A", "#D99C78", "#F6C987"),
             "sea": ("#F0BE88", "#C9967C", "#7F7482", "#3F5068", "#16243A"),
             "glow": ("#F7A862", "#FFE3A0", "#FFF8E0"), "cloud": ("#3A4560", "#80707F", "#E89E72", "#FFE2A6"), "air": "#D9A184",
             "rim": "#FFBE78"},
    "ember": {"sky": ("#190D14", "#341520", "#5E2426", "#9A3F2A", "#D46A32", "#F7A850"),
              "sea": ("#F7A850", "#D86A30", "#94391F", "#4C1B18", "#1C0B10"),
              "glow": ("#F0702C", "#FFC060", "#FFEBB8"), "cloud": ("#2A1219", "#5C2424", "#C2512B", "#FFB060"), "air": "#B4502E",
              "rim": "#FF9A4A"},
    "moon": {"sky": ("#060C1C", "#0E1D3A", "#1B3560", "#2F5784", "#5385AA", "#93BFD2"),
             "sea": ("#93BFD2", "#5B8AAA", "#2F5878", "#17304E", "#081526"),
             "glow": ("#6FA6C8", "#C4E4EE", "#F6FFFF"), "cloud": ("#16284A", "#2F4F78", "#6C9ABA", "#D0EAF2"), "air": "#5F8FAE",
             "rim": "#BFE6F4"},
}


class Scene:
    """A painting of this height in pixels; its layers are `spare` wider than the image, so that they can drift."""

    def __init__(self, height, mood="dawn", aspect=16 / 9, sun=(1.3, 0.555), spare=0.0):
        self.height, self.width, self.spare = height, round(height * (aspect + spare)), spare
        self.mood, self.light = MOODS[mood], sun
        self.x = (np.arange(self.width, dtype=np.float32)[None] + 0.5) / height - spare / 2
        self.y = (np.arange(height, dtype=np.float32)[:, None] + 0.5) / height

    def part(self, area):
        """The same scene where only a part of the image is painted; `height` stays its measure."""
        part = copy.copy(self)
        part.y, part.x = self.y[area[0]], self.x[:, area[1]]
        part.width = part.x.shape[1]
        return part

    def ramp(self, colours, amount, *places):
        return paint.ramp(amount, *zip(places, self.mood[colours]))

    def blank(self):
        return paint.blank(self.width, self.height)

    def noise(self, seed, across, down, octaves=5, fade=0.5):
        """Soft clouds between 0 and 1; `across` and `down` are spots an image height."""
        return noise(seed, (self.x + 1) * across, (self.y + 1) * down, octaves, fade)

    def drawn(self, draw):
        """A layer made of vector shapes; `draw(context)` works in image heights."""
        surface = cairo.ImageSurface(cairo.FORMAT_ARGB32, self.width, self.height)
        context = cairo.Context(surface)
        context.scale(self.height, self.height)
        context.translate(self.spare / 2, 0)
        draw(context)
        return paint.from_cairo(surface).astype(np.float32)

    def sun(self, spread):
        return np.exp(-np.hypot((self.x - self.light[0]) * 0.8, self.y - self.light[1]) / spread)


def noise(seed, u, v, octaves=5, fade=0.5):
    total, weight, strength = np.float32(0), 0.0, 1.0
    for octave in range(octaves):
        grid = np.random.default_rng(seed * 31 + octave).random((256, 256), np.float32)
        i, j = np.floor(u).astype(np.int32), np.floor(v).astype(np.int32)
        s, t = paint.smooth(0, 1, u - i), paint.smooth(0, 1, v - j)
        i, j = i & 255, j & 255
        i2, j2 = (i + 1) & 255, (j + 1) & 255
        if np.ndim(u) == 2 and u.shape[0] == 1:  # upright spots: blend along the rows of the grid first
            rows = grid[:, i[0]] * (1 - s) + grid[:, i2[0]] * s
            spots = rows[j[:, 0]] * (1 - t) + rows[j2[:, 0]] * t
        else:
            spots = (grid[j, i] * (1 - s) + grid[j, i2] * s) * (1 - t) + (grid[j2, i] * (1 - s) + grid[j2, i2] * s) * t
        total = total + spots * np.float32(strength)
        weight, strength, u, v = weight + strength, strength * fade, u * 2, v * 2
    return total / np.float32(weight)


def band(top, bottom):
    """For layers that fill only these heights: the rest stays empty, and costs nothing."""
    def decorate(draw):
        def layer(scene, *details):
            whole, area = scene.blank(), (slice(int(top * scene.height), math.ceil(bottom * scene.height)), slice(None))
            draw(scene.part(area), whole[area], *details)
            return whole
        return layer
    return decorate


@band(0, HORIZON + 0.05)
def sky(scene, layer):
    wide, bright, disc = scene.mood["glow"]
    paint.over(layer, scene.ramp("sky", scene.y, 0, 0.16, 0.32, 0.44, 0.52, 0.6), 1)
    paint.over(layer, wide, np.clip(scene.sun(0.3) * 0.85, 0, 1))
    paint.over(layer, bright, np.clip(scene.sun(0.09) * 1.1, 0, 1))
    paint.over(layer, disc, paint.smooth(0.031, 0.027, np.hypot(scene.x - scene.light[0], scene.y - scene.light[1])))
    dice = np.random.default_rng(4)
    for across, up, size, bright in dice.random((300, 4)):
        x, y = int(across * scene.width), int(up ** 1.6 * 0.34 * scene.height)
        wide = 1 + (size > 0.9) * round(scene.height / 700)
        paint.over(layer[y:y + wide, x:x + wide], "#FFF5DC", bright ** 2 * (0.3 + 0.7 * size))


@band(0.03, 0.59)
def clouds(scene, layer):
    """Long banks, dark above and lit from below by the rising sun."""
    shape = scene.noise(7, 1.1, 5, 7, 0.56)
    high = paint.smooth(0.04, 0.2, scene.y) * (1 - paint.smooth(0.5, 0.585, scene.y))
    cover = paint.smooth(0.5, 0.72, shape + 0.06 * np.sin(scene.x * 3)) * high
    lower = np.roll(shape, -max(scene.height // 110, 1), 0)
    lit = np.clip((shape - lower) * 9 + 0.45, 0, 1) * np.clip(0.25 + 1.1 * scene.sun(0.55), 0, 1)
    paint.over(layer, scene.ramp("cloud", lit, 0, 0.3, 0.6, 1), cover * 0.85)


@band(0.1, HORIZON + 0.01)
def mountains(scene, layer, seed, high, spots, colour, lit):
    """A ridge whose flanks turn towards the sun or away from it, fading into the haze at its foot."""
    rough = noise(seed, (scene.x[0] + 1) * spots, 0.5, 7, 0.52)
    ridge = HORIZON - high * np.clip((rough - 0.28) * 2, 0, 1.3) ** 1.25
    depth = scene.y - ridge[None]
    slant = scene.noise(seed + 1, spots * 5, spots * 1.6, 5, 0.6)
    columns = np.arange(scene.width)[None] + (depth * 0.6 + (slant - 0.5) * 0.12) * scene.height
    slope = np.gradient(np.convolve(np.pad(ridge, 8, mode="edge"), np.ones(17) / 17, "valid")) * scene.height
    facing = paint.smooth(-0.35, 0.55, slope[np.clip(columns, 0, scene.width - 1).astype(int)] + (slant - 0.5) * 1.6)[..., None]
    haze = paint.smooth(0.0, high, depth)[..., None] * 0.8
    tone = (paint.rgb(colour) * (1 - facing) + paint.rgb(lit) * facing) * (1 - haze) + paint.rgb(scene.mood["air"]) * haze
    paint.over(layer, tone, np.clip(depth * scene.height + 0.5, 0, 1))


@band(HORIZON - 0.01, 1)
def sea(scene, layer, time=0.0):
    """Mirrors the sky, darker towards us, with the sun's road on the waves."""
    near = np.clip(scene.y - HORIZON, 0.0015, 1)
    tone = scene.ramp("sea", near, 0, 0.02, 0.08, 0.2, 0.4)
    waves = noise(3, scene.x * 1.1 / near ** 0.75 + 40, 13 / near ** 0.55 + time, 4, 0.6)
    tone = tone * (0.7 + 0.6 * waves[..., None])
    road = np.exp(-((scene.x - scene.light[0]) / (0.05 + near * 0.5)) ** 2)
    glitter = paint.smooth(0.62 - 0.14 * road, 0.74 - 0.14 * road, waves) * (0.12 + 0.88 * road)
    paint.over(layer, tone, np.clip((scene.y - HORIZON) * scene.height + 0.5, 0, 1))
    wide, bright, _ = scene.mood["glow"]
    paint.over(layer, paint.ramp(near, (0, bright), (0.3, wide)), np.clip(glitter, 0, 1) * layer[..., 3] * np.clip(1.1 - near * 1.5, 0, 1))


def rim_light(scene, layer, width, strength=0.8):
    """Edges that face the sun catch its light."""
    cover, step = layer[..., 3].copy(), max(width * scene.height, 1)
    towards = np.where(scene.x < scene.light[0], 1, -1)
    free = [1 - np.roll(cover, (round(down * step), round(across * step)), (0, 1)) for across, down in ((-1, 0), (-1, 1), (1, 0), (1, 1))]
    edge = np.where(towards > 0, (free[0] + free[1]) / 2, (free[2] + free[3]) / 2)
    paint.over(layer, scene.mood["rim"], np.clip(edge * cover, 0, 1) * strength * np.clip(scene.sun(0.9) * 1.4, 0, 1))


def haze(scene, layer, amount):
    """Air between us and what is far away."""
    layer[..., :3] += (paint.rgb(scene.mood["air"]) * layer[..., 3:] - layer[..., :3]) * amount


def grain(scene, layer, seed, strength=0.35, spots=30):
    """Breaks up flat shapes into stone and timber."""
    rough = scene.noise(seed, spots, spots * 1.6, 4, 0.6)
    layer[..., :3] = np.minimum(layer[..., :3] * np.clip(1 + (rough - 0.5) * 2 * strength, 0, 2)[..., None], layer[..., 3:])


def mirror(scene, layer, waterline, strength=0.5):
    """The layer's image in the water, torn by the waves."""
    near = np.clip(scene.y - waterline, 0, 1)
    waves = noise(5, scene.x * 5, 20 / np.maximum(near, 0.004) ** 0.5, 2)
    rows = np.clip(((2 * waterline - scene.y) * scene.height).astype(int), 0, scene.height - 1)
    columns = np.clip(np.arange(scene.width)[None] + ((waves - 0.5) * (0.004 + near * 0.1) * scene.height).astype(int), 0, scene.width - 1)
    return layer[rows, columns] * ((near > 0) * strength * np.clip(1 - near * 3.2, 0, 1))[..., None]

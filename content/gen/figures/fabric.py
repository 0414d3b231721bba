"""What figures are made of, painted: skin, cloth, leather, fur, metal. Each maker returns a painter for patches."""

import numpy as np

from gen.drawing.paint import rgb, smooth
from gen.figures.skeleton import CHEST

NIGHT, SUN = rgb("#1C1526"), rgb("#FFE2B0")


def mix(a, b, share):
    return a + (b - a) * share


def tone(light, colour, deep=0.30, bright=0.32):
    """A colour in shadow and in light: shadows turn to the night's violet, lights to the sun's gold."""
    colour = rgb(colour) if isinstance(colour, str) else colour
    stops = np.array([mix(colour * 0.24, NIGHT, 0.55), mix(colour * 0.62, NIGHT, deep * 0.8), colour,
                      mix(np.minimum(colour * 1.35, 1), SUN, bright)])
    return np.stack([np.interp(light, (0.05, 0.3, 0.55, 0.92), stops[:, i]) for i in range(3)], -1).astype(np.float32)


def relief(t, height, strength):
    """How a bumpy surface catches light from the upper left. Height and strength in metres of the cloth."""
    down, across = np.gradient(height)
    return np.clip((down + 0.6 * across) * strength * 420 * min(t.detail, 1), -0.3, 0.3)


def folds(t, seed, wide=0.07, long=0.5):
    """Cloth that hangs: long soft ridges."""
    return relief(t, t.noise(seed, wide, long, 2, 0.35), 0.034 * wide / 0.07)


def cloth(colour, seed=1, fold=1.0, wide=0.07, long=0.5):
    def paint(t):
        return tone(t.light() + fold * folds(t, seed, wide, long), colour)
    return paint


def leather(colour, seed=2, worn=1.0):
    def paint(t):
        grain = t.noise(seed, 0.0294, 0.0294, 4, 0.6) - 0.5
        edge = smooth(0.014, 0, np.minimum(t.down, t.long - t.down)) * 0.16
        return tone(t.light() * 0.95 + 0.24 * grain + worn * edge, colour, 0.25, 0.25)
    return paint


def fur(colour, seed=3, length=0.05, tips="#E9D6B4"):
    def paint(t):
        clumps = t.noise(seed, 0.02, length, 2)
        hairs = t.noise(seed + 1, 0.005, length * 0.8, 2)
        light = t.light() * 0.75 + 0.5 * (hairs - 0.5) + 0.55 * (clumps - 0.4)
        return mix(tone(light, colour), rgb(tips), smooth(0.62, 0.95, light)[..., None] * 0.55)
    return paint


def metal(colour="#7C828E", seed=4, dents=1.0):
    """Polished: the sky, a dark horizon and a bright ground mirror in it."""
    def paint(t):
        up = t.normal[..., 1] + 0.25 * t.normal[..., 0]
        mirror = np.interp(up, (-1, -0.35, 0.02, 0.3, 0.55, 0.75, 1), (0.02, 0.12, -0.16, -0.02, 0.3, 0.1, 0.16))
        scratches = t.noise(seed, 0.02, 0.006, 3, 0.6) - 0.5
        edge = smooth(0.008, 0.002, np.abs(t.long - t.down - 0.004)) * 0.2
        return tone(t.light() * 0.8 + mirror + edge + dents * 0.11 * scratches, colour, 0.35, 0.5)
    return paint


def mail(colour="#767C88", seed=5, ring=0.011):
    def paint(t):
        row = np.floor(t.down / (ring * 0.72))
        across, down = (t.across / ring + row / 2) % 1 - 0.5, t.down / (ring * 0.72) % 1 - 0.5
        links = smooth(0.2, 0.02, np.abs(np.hypot(across, down * 0.8) - 0.34))
        return tone(t.light() * 0.75 + 0.3 * links * t.open - 0.08 + folds(t, seed, 0.12, 0.2) * 0.5, colour, 0.4, 0.5)
    return paint


def skin(colour, seed=6, flush="#B4523E"):
    def paint(t):
        mottled = t.noise(seed, 0.0455, 0.0455, 3) - 0.5
        light = 0.14 + 0.78 * t.light(0.8) + 0.07 * mottled
        return mix(tone(light, colour, 0.12, 0.16), rgb(flush), (0.16 * (1 - t.open))[..., None])
    return paint


def muscles(figure, colour, flush="#B4523E"):
    """The skin of a bare trunk, with what is strong below it."""
    flesh, middle, cm, wide = skin(colour, flush=flush), figure.at(CHEST), 100 / figure.size, figure.skeleton.build.shoulders

    def paint(t):
        x, y = np.abs(t.x) * cm / wide, (t.y - middle[1]) * cm
        spots = lambda *rows: sum(strength * np.exp(-((x - across) / half) ** 2 - ((y - up) / high) ** 2)
                                  for strength, across, up, half, high in rows)
        below_chest = np.exp(-((y - 2.6 + 1.6 * np.exp(-((x - 8) / 5) ** 2)) / 0.9) ** 2) * smooth(16, 10, x) * smooth(0.5, 3, x)
        dark = 0.85 * below_chest + spots(
            (0.9, 0, 6, 0.9, 8), (0.6, 0, -9, 0.7, 9), (0.5, 6.2, -9, 0.9, 8), (0.7, 0, -16.5, 0.7, 0.8), (0.35, 5, 18.2, 6, 0.7),
            *((0.5, 0, line, 4, 0.6) for line in (-4.5, -9.5, -14.5)))
        bright = spots((0.5, 7.5, 8.5, 4.5, 3.2), (0.3, 6, 19.8, 6, 0.7), *((0.28, 2.7, up, 1.8, 1.7) for up in (-2, -7, -12)))
        front, back = smooth(0, 0.05, t.z), smooth(0, -0.05, t.z)
        shadow = dark * front + back * spots((0.7, 0, 2, 1.0, 18), (0.4, 9, 3, 3, 0.9))
        made = mix(flesh(t), tone(t.light() * 0.45 + 0.05, colour, 0.25), np.clip(shadow, 0, 0.62)[..., None])
        made = mix(made, np.minimum(made * 1.25, 1), np.clip(bright * front, 0, 1)[..., None])
        return mix(made, rgb(flush) * 0.8, (front * spots((0.55, 8.6, 5.4, 0.9, 0.9)))[..., None])
    return paint


def gold(t):
    shine = t.noise(9, 0.025, 0.125, 2) - 0.5
    return tone(t.light() + 0.2 + 0.35 * shine, "#C39A4A", 0.2, 0.6)


def plain(colour, lift=0.0):
    return lambda t: tone(t.light() + lift, colour)


# ---- Where one material lies on another


def layers(base, *tops):
    """Each top is (where, painter): `where(texels)` from 0 to 1. A top throws a small shadow."""
    def paint(t):
        colour = base(t)
        for where, top in tops:
            cover = np.broadcast_to(where(t), (t.height, t.width)).astype(np.float32)
            near = np.roll(cover, 2, 0) + np.roll(cover, -1, 0) + np.roll(cover, 2, 1) + np.roll(cover, -2, 1)
            colour = colour * (1 - 0.45 * np.clip(near / 2 - cover, 0, 1))[..., None]
            colour = mix(colour, top(t), cover[..., None])
        return colour
    return paint


def strips(base, count, long):
    """Cut from below into hanging strips of `long` metres."""
    def paint(t):
        place = np.abs((t.u * count) % 1 - 0.5) * 2
        low = smooth(long + 0.003, long - 0.003, t.long - t.down)
        return base(t) * (1 - low * (0.82 * smooth(0.8, 0.92, place) + 0.3 * smooth(0.4, 0.8, place)))[..., None]
    return paint


def between(values, low, high, soft=0.0022):
    return smooth(low - soft, low, values) * smooth(high + soft, high, values)


def hem(width, gap=0.0):
    """A band along the lower end; `collar` the same at the upper one."""
    return lambda t: between(t.long - t.down, gap if gap else -1, gap + width)


def collar(width, gap=0.0):
    return lambda t: between(t.down, gap if gap else -1, gap + width)


def strip(centre, width):
    """A band from top to bottom, by its place across in metres."""
    return lambda t: between(t.across, centre - width / 2, centre + width / 2)


def seam(centre, every=0.018):
    """Stitches along a line from top to bottom."""
    return lambda t: between(t.across, centre - 0.0022, centre + 0.0022) * smooth(0.3, 0.4, t.down / every % 1)

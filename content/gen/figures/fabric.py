"""What figures are made of, painted: skin, cloth, leather, fur, metal. Each maker returns a painter for patches."""

import numpy as np

from gen.paint import blur, rgb, smooth

NIGHT, SUN = rgb("#1C1526"), rgb("#FFE2B0")


def mix(a, b, share):
    return a + (b - a) * share


def tone(light, colour, deep=0.30, bright=0.32):
    """A colour in shadow and in light: shadows turn to the night's violet, lights to the sun's gold."""
    colour = rgb(colour) if isinstance(colour, str) else colour
    stops = np.array([mix(colour * 0.2, NIGHT, 0.6), mix(colour * 0.55, NIGHT, deep), colour, mix(np.minimum(colour * 1.35, 1), SUN, bright)])
    return np.stack([np.interp(light, (0.05, 0.3, 0.55, 0.92), stops[:, i]) for i in range(3)], -1).astype(np.float32)


def relief(t, height, strength):
    """How a bumpy surface catches light from the upper left. Height and strength in metres of the cloth."""
    down, across = np.gradient(height)
    return np.clip((down + 0.6 * across) * strength * 420, -0.3, 0.3)


def folds(t, seed, wide=0.07, long=0.5):
    """Cloth that hangs: long soft ridges."""
    return relief(t, t.noise(seed, wide, long, 2, 0.35), 0.045 * wide / 0.07)


def cloth(colour, seed=1, fold=1.0, wide=0.07, long=0.5):
    def paint(t):
        weave = t.noise(seed + 50, 0.00625, 0.00625, 2) - 0.5
        return tone(t.light() + fold * folds(t, seed, wide, long) + 0.05 * weave, colour)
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


def metal(colour="#8C929C", seed=4, dents=1.0):
    def paint(t):
        sky = t.normal[..., 1] * 0.6 + t.normal[..., 2] * 0.35 + 0.25 * t.normal[..., 0]
        gleam = np.exp(-((sky - 0.62) / 0.13) ** 2) * 0.42 + np.exp(-((sky + 0.1) / 0.2) ** 2) * 0.1
        scratches = t.noise(seed, 0.0333, 0.0167, 4, 0.6) - 0.5
        return tone(t.light() * 0.85 + gleam + dents * 0.16 * scratches, colour, 0.35, 0.65)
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
            colour = colour * (1 - 0.5 * np.clip(blur(cover, 2) - cover, 0, 1))[..., None]
            colour = mix(colour, top(t), cover[..., None])
        return colour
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

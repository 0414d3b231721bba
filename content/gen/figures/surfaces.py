"""Painters for what is not clothing: pelts, warts, horn, eyes, stone, wood, straw, light."""

import numpy as np

from gen.drawing.paint import ramp, rgb, smooth
from gen.figures.fabric import mix, relief, tone


def pelt(back, flank, belly, seed=1):
    """Dark above and pale below, in locks that run along the shape."""
    def paint(t):
        locks, hairs = t.noise(seed, 0.03, 0.13, 2), t.noise(seed + 1, 0.008, 0.07, 2)
        colour = ramp(t.normal[..., 1] + 0.9 * (locks - 0.5), (-0.65, belly), (-0.1, flank), (0.35, flank),
                      (0.85, back))
        light = 0.42 + 0.9 * t.light() + 0.45 * (hairs - 0.5) + 0.35 * (locks - 0.5) + relief(t, locks, 0.006)
        return colour * light[..., None]
    return paint


def warts(back, spots, belly, size=0.07):
    def paint(t):
        middle, _, shade = t.cells(3, size)
        above = smooth(-0.35, 0.05, t.normal[..., 1])
        wart = smooth(size * (0.16 + 0.2 * shade), 0, middle) * above
        light = t.light() + relief(t, wart, 0.003) + 0.14 * (t.noise(4, 0.03, 0.03) - 0.5)
        top = mix(tone(light, back), tone(light, spots), smooth(0.52, 0.6, t.noise(5, 0.16, 0.2))[..., None])
        top = mix(top, tone(light + 0.1, "#C9A348"), 0.8 * wart[..., None])
        return mix(tone(light + 0.2 + 0.04 * np.sin(t.down * 130), belly), top, above[..., None])
    return paint


def fading(root, tip):
    """Horns, claws, thorns and feathers: from one colour to another along the shape."""
    def paint(t):
        grain = t.noise(7, 0.006, 0.08, 2) - 0.5
        return ramp(t.v + 0.3 * grain, (0.1, root), (0.8, tip)) * (0.55 + 0.8 * t.light(0.5) + 0.25 * grain)[..., None]
    return paint


def eye(iris, pupil=0.9):
    """For a ball that looks along its axis."""
    def paint(t):
        colour = ramp(t.v + 0 * t.u, (0.5, "#16100C"), (0.6, iris), (pupil - 0.08, iris), (pupil - 0.04, "#0C0808"))
        return mix(colour, rgb("#FFFFFF"),
                   0.7 * smooth(0.78, 0.9, t.normal[..., 1])[..., None] * (t.v > 0.6)[..., None])
    return paint


def glow(rim, heart):
    def paint(t):
        return ramp(np.sin(np.pi * np.clip(t.v, 0, 1)) * 0.6 + 0.6 * t.noise(8, 0.06, 0.06), (0.3, rim), (0.95, heart))
    return paint


def cinder(seed, size=0.3, heat=1.0):
    """Slabs of burnt rock with fire in some of the cracks."""
    def paint(t):
        _, border, shade = t.cells(seed, size)
        grain = t.noise(seed, 0.06, 0.06, 4)
        border = border + 0.02 * (grain - 0.5)
        light = t.light() * (0.75 + 0.4 * shade) + 0.3 * (grain - 0.5) + relief(t, smooth(0, 0.05, border), 0.016)
        hot = heat * smooth(0.3, 0.62, t.noise(seed + 1, 0.4, 0.4, 2) + 0.3 * (1 - t.open))
        rock = tone(light, "#554C4E") * (0.35 + 0.65 * smooth(0, 0.02, border))[..., None]
        fire = hot * (0.65 * smooth(0.02, 0.002, border) + 0.4 * smooth(0.07, 0, border))
        return mix(rock, ramp(fire, (0.2, "#8A1E0C"), (0.6, "#FF6A14"), (1, "#FFD866")),
                   smooth(0, 0.55, fire)[..., None])
    return paint


def masonry(colour, around=12, high=0.3):
    def paint(t):
        row = np.floor(t.down / high)
        place = t.u * around + row / 2
        shade = np.sin(np.floor(place) % around * 12.9 + row * 78.2) * 437.5 % 1
        inside = smooth(0, 0.05, 0.5 - np.abs(place % 1 - 0.5)) * smooth(0, 0.09, 0.5 - np.abs(t.down / high % 1 - 0.5))
        grain = t.noise(11, 0.12, 0.09, 4)
        light = t.light() * (0.5 + 0.5 * inside) + 0.16 * (shade - 0.5) + 0.2 * (grain - 0.5) + relief(t, inside, 0.005)
        moss = smooth(0.55, 0.9, grain + 0.25 * smooth(1.2, 0, t.y))
        return mix(tone(light, colour), tone(light, "#5C6E3E"), 0.7 * moss[..., None])
    return paint


def wood(colour, seed=12):
    def paint(t):
        rings = np.sin(t.noise(seed, 0.03, 0.4, 2) * 34)
        return tone(t.light() + 0.06 * rings + 0.2 * (t.noise(seed + 1, 0.005, 0.15, 2) - 0.5), colour)
    return paint


def straw(colour="#C9A556", seed=14):
    def paint(t):
        stalks, bundles = t.noise(seed, 0.008, 0.25, 2), t.noise(seed + 1, 0.05, 0.1)
        return tone(t.light() + 0.7 * (stalks - 0.5) + 0.2 * (bundles - 0.5), colour)
    return paint


def wound(colour, every=0.014):
    """Rope, or the strap round a grip."""
    return lambda t: tone(t.light() + 0.3 * (np.abs(np.sin(np.pi * (t.down / every + t.u))) - 0.7), colour)

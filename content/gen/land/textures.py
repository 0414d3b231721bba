"""The maps' textures. They repeat without a seam; those of buildings are pale and are coloured per vertex."""

import math

import cairo
import numpy as np

from gen.drawing import paint
from gen.drawing.paint import ramp, smooth

SIZE = 512
U, V = np.meshgrid(*[(np.arange(SIZE) + 0.5) / SIZE] * 2)
CLUMP, NEEDLES, BLOSSOM, FROND = range(4)  # the quarters of "crowns"
GRASS, DAISIES, WHEAT, POPPIES = range(4)  # the quarters of "tufts"


def quarter(number):
    """The corners of a quarter of a texture, from its lower left."""
    return (np.array([(0.02, 0.98), (0.98, 0.98), (0.98, 0.02), (0.02, 0.02)]) + (number % 2, number // 2)) / 2


def noise(seed, across, down=None):
    """About so many spots each way, with finer ones on top; the mean is 0 and the deviation 1."""
    waves = np.fft.fftfreq(SIZE, 1 / SIZE)
    pitch = np.hypot(waves[None, :SIZE // 2 + 1] / across, waves[:, None] / (down or across))
    white = np.fft.rfft2(np.random.default_rng(seed).normal(size=(SIZE, SIZE)))
    made = np.fft.irfft2(white * np.minimum(pitch, 1) / (1 + pitch ** 2) ** 1.1)
    return made / made.std()


def _cells(seed, across, down, jitter):
    """Stones in staggered rows: each pixel's distance from the joint, in stones, and a number that its stone shares."""
    dice = np.random.default_rng(seed).random((down, across, 3))
    x, y = U * across, V * down
    distances, shades = [], []
    for row in (y.astype(int) + step for step in (-1, 0, 1)):
        for column in (x.astype(int) + step for step in (-2, -1, 0, 1)):
            stone = dice[row % down, column % across]
            middle_x = column + 0.5 + row % 2 * 0.5 + (stone[..., 0] - 0.5) * jitter
            distances.append(np.hypot(middle_x - x, row + 0.5 + (stone[..., 1] - 0.5) * jitter - y))
            shades.append(stone[..., 2])
    nearest = np.sort(distances, 0)
    return nearest[1] - nearest[0], np.take_along_axis(np.array(shades), np.argmin(distances, 0)[None], 0)[0]


def _courses(seed, rows, columns):
    """Bricks: the place within each, across and down from 0 to 1, and a number that the brick shares."""
    dice = np.random.default_rng(seed)
    row = (V * rows).astype(int)
    place = (U * columns + row % 2 * 0.5 + dice.random(rows)[row] * 0.25) % columns
    return place % 1, V * rows % 1, dice.random((rows, columns))[row, place.astype(int) % columns]


def _relief(height):
    return np.roll(height, -1, 0) - np.roll(height, 1, 0) + 0.5 * (np.roll(height, -1, 1) - np.roll(height, 1, 1))


def _opaque(colour):
    return np.dstack([np.clip(colour, 0, 1), np.ones(colour.shape[:2])])


def _pale(light, warmth=0.0):
    """Grey whose shadows are cool."""
    colour = ramp(light, (0, "#14141E"), (0.5, "#7E7C80"), (1, "#FFFDF6"))
    return _opaque(colour * (1 + np.multiply.outer(warmth, (1, 0.1, -1))))


def stone():
    across, down, shade = _courses(1, 8, 4)
    joint = np.minimum(np.minimum(across, 1 - across) * 2, np.minimum(down, 1 - down)) + 0.014 * noise(2, 14)
    height = smooth(0.01, 0.14, joint) + 0.07 * noise(3, 16)
    light = (0.72 + 0.22 * shade + 0.7 * _relief(height) + 0.03 * noise(4, 6)) * (0.55 + 0.45 * smooth(0, 0.06, joint))
    return _pale(light, 0.1 * (shade * 7 % 1 - 0.5))


def plaster():
    return _pale(0.92 + 0.025 * noise(5, 3) + 0.012 * noise(6, 24, 3) + 0.02 * _relief(noise(7, 30)))


def timber():
    _, down, shade = _courses(8, 8, 1)
    gap = smooth(0.08, 0.01, np.minimum(down, 1 - down))
    return _pale(0.74 + 0.18 * shade + 0.06 * noise(9, 2, 60) - 0.38 * gap, 0.08 * (shade * 5 % 1 - 0.5))


def tiles():
    across, down, shade = _courses(10, 8, 10)
    bulge = np.sin(across * np.pi)
    beyond = smooth(-0.03, 0.03, down - 0.76 - 0.22 * bulge ** 0.6)
    light = (0.5 + 0.34 * smooth(0, 0.7, down) + 0.22 * shade) * (0.62 + 0.38 * np.minimum(bulge * 2.5, 1))
    return _pale(light * (1 - 0.55 * beyond) + 0.03 * noise(11, 4), 0.14 * (shade * 9 % 1 - 0.5))


def _crag():
    joint, shade = _cells(12, 3, 6, 1.0)
    crack = smooth(0.05, 0, joint + 0.02 * noise(13, 12)) * smooth(-0.8, 0.6, noise(15, 4))
    return 0.74 + 0.13 * shade + 0.04 * noise(14, 5) + 0.11 * _relief(noise(16, 5, 9)) - 0.22 * crack


def rock():
    return _pale(_crag(), 0.025 * noise(17, 3))


def cloth():
    return _pale(0.94 + 0.02 * noise(18, 5))[::4, ::4]


def glow():
    """A leaded window with a light behind it."""
    lead = np.minimum(np.abs((U + V) * 3 % 1 - 0.5), np.abs((U - V) * 3 % 1 - 0.5))
    light = ramp(np.hypot(U - 0.5, V - 0.65), (0, "#FFF3C0"), (0.4, "#FFC562"), (0.8, "#C9742A"))
    return paint.shrink(_opaque(light * (0.5 + 0.5 * smooth(0.03, 0.07, lead))[..., None]), 4)


def swell():
    return _pale(0.88 + 0.06 * noise(30, 3, 5))[::4, ::4]


def puff():
    cover = smooth(0.5, 0.05, np.hypot(U - 0.5, V - 0.5))[::8, ::8]
    return np.dstack([cover] * 4)


def grain():
    """Around a middle grey, so that it changes only the light of what it lies on."""
    return _opaque(np.dstack([0.5 + 0.09 * noise(31, 60) + 0.05 * noise(32, 12)] * 3))


def shimmer():
    return np.dstack([np.clip(0.6 + 0.22 * noise(19, 5, 1.5), 0, 1)[::4, ::4]] * 4)


def _leaf(context, x, y, angle, long, wide, colour):
    context.save()
    context.translate(x, y)
    context.rotate(angle)
    context.move_to(0, 0)
    context.curve_to(wide, -long * 0.3, wide * 0.6, -long * 0.7, 0, -long)
    context.curve_to(-wide * 0.6, -long * 0.7, -wide, -long * 0.3, 0, 0)
    context.set_source_rgb(*colour)
    context.fill()
    context.restore()


def _quarters(*painters):
    surface = cairo.ImageSurface(cairo.FORMAT_ARGB32, SIZE, SIZE)
    for number, draw in enumerate(painters):
        context = cairo.Context(surface)
        context.scale(SIZE / 2, SIZE / 2)
        context.translate(number % 2, number // 2)
        draw(context, np.random.default_rng(number))
    return paint.from_cairo(surface)


def crowns():
    def clump(context, dice, long=0.095, count=210):
        for number in range(count):
            angle, far = dice.random() * math.tau, 0.4 * dice.random() ** 0.6
            light = 0.52 + 0.24 * number / count + 0.26 * dice.random()
            _leaf(context, 0.5 + far * math.sin(angle), 0.5 - far * math.cos(angle), angle + dice.normal() * 0.7, long,
                  long * 0.5, (light, light ** 1.15, light * 0.85))

    def bough(context, dice, count=260, wide=0.022):
        for number in range(count):
            along, light = number / count, 0.55 + 0.45 * dice.random()
            _leaf(context, 0.5, 0.2 + 0.78 * along, dice.uniform(-1.2, 1.2), 0.14 + 0.36 * math.sin(along * 2.2), wide,
                  (light, light, light))

    return _quarters(clump, bough, lambda context, dice: clump(context, dice, 0.2, 26),
                     lambda context, dice: bough(context, dice, 60, 0.05))


def tufts():
    def blades(dark, bright, head=None, count=34, heads=5):
        def draw(context, dice):
            for number in range(count):
                x, long = dice.uniform(0.25, 0.75), dice.uniform(0.4, 0.84)
                angle = (x - 0.5) * 0.8 + dice.normal() * 0.09
                colour = paint.rgb(dark) + (paint.rgb(bright) - paint.rgb(dark)) * dice.random()
                _leaf(context, x, 1, angle, long, 0.024, colour)
                if head and number > count - 1 - heads:
                    head(context, x + long * math.sin(angle), 1 - long * math.cos(angle), angle)
        return draw

    def petals(colour):
        def draw(context, x, y, angle):
            for petal in range(6):
                _leaf(context, x, y, angle + petal * math.tau / 6, 0.07, 0.045, paint.rgb(colour))
            _leaf(context, x, y + 0.025, 0, 0.05, 0.04, paint.rgb("#E8B838"))
        return draw

    def ear(context, x, y, angle):
        _leaf(context, x, y + 0.1, angle, 0.22, 0.05, paint.rgb("#F2D67E"))

    green = ("#5E7A34", "#A8B85A")
    return _quarters(blades(*green), blades(*green, petals("#FFF8E2")), blades("#B08C3C", "#E2C468", ear, 70, 14),
                     blades(*green, petals("#E2503A")))


def _three(light, dark, middle, bright):
    return ramp(light, (0, dark), (0.5, middle), (1, bright))


def cobbles():
    joint, shade = _cells(25, 12, 16, 0.62)
    dome = smooth(0.02, 0.26, joint + 0.015 * noise(26, 30))
    paving = ramp(shade, (0, "#968C7C"), (0.4, "#AC9C80"), (0.8, "#BAA584"), (1, "#A68A6C"))
    paving = paving * (0.9 + 0.1 * dome + 0.3 * _relief(dome) + 0.03 * noise(27, 30))[..., None]
    return paving + (paint.rgb("#6E6248") - paving) * smooth(0.3, 0, dome)[..., None]


def flagstones():
    """Large slabs that many feet have worn."""
    across, down, shade = _courses(33, 4, 3)
    joint = np.minimum(np.minimum(across, 1 - across) * 1.33, np.minimum(down, 1 - down)) + 0.012 * noise(34, 12)
    flat = smooth(0.008, 0.06, joint)
    light = 0.42 + 0.3 * shade + 0.05 * noise(35, 5) + 0.03 * noise(36, 60) + 0.25 * _relief(flat)
    return _three(light, "#7A6C5C", "#B29C80", "#DCCAA8") * (0.5 + 0.5 * flat)[..., None]


def ground_layers(grass=("#3E5A2E", "#82984A", "#C6CA74"), earth=("#54402C", "#97794F", "#C9B590"), paving=cobbles,
                  sand=("#98825A", "#C4AF80", "#E6D8AE"), furrows=0.0, cracks=0.0):
    """Grass, earth, paving, sand and rock, in this order. The colours are those of shadow, middle and light."""
    blades = noise(20, 90, 40)
    grass = _three(0.5 + 0.12 * blades + 0.08 * noise(21, 9) + 0.05 * _relief(blades), *grass)
    joint, shade = _cells(22, 30, 30, 1.0)
    pebbles = smooth(0.25, 0.5, joint) * (shade > 0.9)
    earth = _three(0.5 + 0.07 * noise(23, 8) + 0.05 * noise(24, 70) + 0.18 * pebbles + 0.3 * _relief(pebbles), *earth)
    if cracks:
        gap = smooth(0.09, 0.01, _cells(37, 7, 8, 1.0)[0] + 0.03 * noise(38, 14))
        earth = earth * (1 - cracks * gap + 0.4 * cracks * _relief(gap))[..., None]
    raked = furrows * np.sin(2 * np.pi * (14 * V + 0.12 * noise(39, 3)))
    sand = _three(0.5 + 0.07 * noise(28, 4, 14) + 0.06 * noise(29, 120) + raked, *sand)
    return [_opaque(layer) for layer in (grass, earth, paving(), sand, rock()[..., :3] * paint.rgb("#A29C90"))]

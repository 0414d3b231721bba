"""The images of effects. A shape says how hot each pixel is, from 0 to 1; an element turns that heat into colours,
from a deep edge to a white core, so that an effect can be read on bright sand as well as on dark grass."""

import functools
import math

import cairo
import numpy as np

from gen.drawing import paint

ELEMENTS = {  # edge, body, light, core
    "fire": ("#A81400", "#FF5A0A", "#FFB62E", "#FFF6D0"),
    "frost": ("#1648C8", "#35A4FF", "#9CE6FF", "#FFFFFF"),
    "storm": ("#3A1CD0", "#7A6BFF", "#C4D2FF", "#FFFFFF"),
    "dark": ("#14031F", "#5A1490", "#B347E8", "#F0C8FF"),
    "poison": ("#1C4A08", "#5FB414", "#C2F03C", "#F6FFD0"),
    "life": ("#078A3C", "#2FE070", "#B0FF9A", "#FFFFF0"),
    "holy": ("#D07A08", "#FFC02E", "#FFEC9A", "#FFFFFF"),
    "blood": ("#5A0408", "#D0141C", "#FF7A4A", "#FFF0DC"),
    "steel": ("#E0701C", "#FFD27A", "#FFF8E0", "#FFFFFF"),
    "arcane": ("#0A58B8", "#18C0E8", "#A0F8FF", "#FFFFFF"),
    "wind": ("#128A70", "#58E0B8", "#D0FFF0", "#FFFFFF"),
    "dust": ("#6A543A", "#947A56", "#B89E74", "#D8C49A"),
    "soot": ("#17120F", "#241D19", "#39302A", "#54483F"),
    "white": ("#B8C8E0", "#E0E8F8", "#FFFFFF", "#FFFFFF"),
}


def plane(size):
    """x to the right and y upwards, from -1 to 1; the distance from the middle; the angle."""
    x, y = np.meshgrid(np.linspace(-1, 1, size), np.linspace(1, -1, size))
    return x, y, np.hypot(x, y), np.arctan2(y, x)


def noise(size, seed, across, down=None):
    """Soft noise from 0 to 1 that repeats at the edges, with about so many blobs each way."""
    waves = np.fft.fftfreq(size, 1 / size)
    fall = np.hypot(waves[None] / across, waves[:, None] / (down or across))
    field = np.fft.ifft2(np.fft.fft2(np.random.default_rng(seed).normal(size=(size, size))) / (1 + fall ** 3.2)).real
    return np.clip(0.5 + (field - field.mean()) / field.std() / 5, 0, 1)


def drawn(size, draw, halo=0):
    """What `draw` strokes and fills between -1 and 1, y upwards, with a glow of so many pixels around it."""
    def centred(context):
        context.translate(1, 1)
        context.scale(1, -1)
        context.set_line_cap(cairo.LINE_CAP_ROUND)
        context.set_line_join(cairo.LINE_JOIN_ROUND)
        draw(context)
    cover = paint.mask(2, 2, size / 2, centred)
    return np.maximum(cover, np.minimum(paint.blur(cover, halo) * 1.3, 0.55)) if halo else cover


def line(context, points, width):
    for point in points:
        context.line_to(*point)
    context.set_line_width(width)
    context.stroke()


def polygon(context, points):
    for point in points:
        context.line_to(*point)
    context.fill()


def circle(context, radius, width, x=0, y=0):
    context.arc(x, y, radius, 0, math.tau)
    context.set_line_width(width)
    context.stroke()


def polar(radius, angle):
    return radius * math.cos(angle), radius * math.sin(angle)


def turns(context, count):
    """Repeats the body of a loop all round the middle."""
    for index in range(count):
        yield index
        context.rotate(math.tau / count)


def jagged(random, start, end, roughness, depth=4):
    points = np.array([start, end], float)
    for _ in range(depth):
        steps = np.diff(points, axis=0)
        middles = points[:-1] + steps / 2 + steps[:, ::-1] * (1, -1) * random.uniform(-roughness, roughness, (len(steps), 1))
        points = np.insert(points, range(1, len(points)), middles, axis=0)
    return points


# ---- Shapes

def glow():
    return np.clip(1 - plane(64)[2], 0, 1) ** 1.6


def spark():
    return np.clip(1.15 * (1 - plane(32)[2]), 0, 1) ** 1.3


def star():
    x, y, radius, _ = plane(128)

    def ray(along, across, reach):
        left = np.clip(1 - np.abs(along) / reach, 1e-3, 1)
        return left ** 0.7 * np.exp(-(across / (0.025 + 0.13 * left ** 3)) ** 2)
    rays = np.max([ray(x, y, 0.97), ray(y, x, 0.97), ray(x + y, x - y, 0.7), ray(x - y, x + y, 0.7)], 0)
    return rays * 0.9 + 0.5 * np.clip(1 - radius * 1.2, 0, 1) ** 2


def burst():
    random = np.random.default_rng(4)

    def draw(context):
        for index in turns(context, 14):
            reach, lean = random.uniform(0.75, 0.95) if index % 2 else random.uniform(0.4, 0.6), random.uniform(-0.08, 0.08)
            polygon(context, [(0, 0.085), (reach, lean), (0, -0.085)])
    return drawn(256, draw, 4) * (1.3 - plane(256)[2])


def ring():
    _, _, radius, angle = plane(256)
    streaks = np.interp(angle, np.linspace(-math.pi, math.pi, 256), noise(256, 2, 30)[0])
    wake = paint.smooth(0.35 + 0.45 * streaks, 0.92, radius) ** 2
    return (wake * 0.62 + 0.4 * np.exp(-((radius - 0.9) / 0.03) ** 2)) * paint.smooth(0.98, 0.91, radius)


def slash():
    x, y, radius, _ = plane(256)
    outer, inner = np.hypot(x, y + 0.85), np.hypot(x, y + 1.5)
    blade = paint.smooth(1.12, 1.09, outer) * paint.smooth(1.5, 1.7, inner) * paint.smooth(0.98, 0.7, radius)
    return np.maximum(blade * 1.15, paint.blur(blade, 5) * 0.7)


def flame(seed=1):
    x, y, _, _ = plane(64)
    x = x + (noise(64, seed, 2) - 0.5) * (y + 1) * 0.55
    width = np.clip(0.75 - 0.34 * (y + 0.45), 0.02, 0.75)
    body = 1 - np.hypot(x / width, np.where(y < -0.4, (y + 0.4) / 0.5, (y + 0.4) / 1.35))
    return (body * 1.35 + (noise(64, seed + 9, 7, 1.8) - 0.55) * (1.1 + y)) * paint.smooth(0, 0.3, body)


def cloud():
    billow = noise(128, 3, 4)
    return paint.smooth(0.95, 0.25, plane(128)[2] + (billow - 0.4) * 0.5) * (0.35 + 0.8 * billow)


def blaze():
    """A ball of fire."""
    billow = noise(128, 6, 5)
    body = paint.smooth(0.95, 0, plane(128)[2] + (0.55 - billow) * 0.45)
    return body * (0.72 + 0.6 * billow) * paint.smooth(1, 0.8, plane(128)[2])


def shard():
    left = drawn(64, lambda context: polygon(context, [(0.1, 0.85), (-0.33, 0), (-0.1, -0.85), (0.03, 0)]))
    return np.maximum(left, 0.62 * drawn(64, lambda c: polygon(c, [(0.1, 0.85), (0.33, 0), (-0.1, -0.85), (-0.1, 0)]), 2))


def pebble():
    outline = [polar(radius, index) for index, radius in enumerate((0.8, 0.6, 0.85, 0.7, 0.8, 0.55))]
    x, y, _, _ = plane(32)
    return drawn(32, lambda context: polygon(context, outline)) * np.where(y > x * 0.5, 0.9, 0.45)


def arcs(seed):
    random = np.random.default_rng(seed)

    def draw(context):
        for _ in turns(context, 5):
            path = jagged(random, (0, 0), polar(random.uniform(0.6, 0.88), random.uniform(-0.5, 0.5)), 0.28)
            line(context, path[:9], 0.032)
            line(context, path[8:], 0.018)
            line(context, jagged(random, path[7], path[7] * 1.3 + random.uniform(-0.25, 0.25, 2), 0.3, 3), 0.012)
    return drawn(256, draw, 4)


def lightning(seed):
    random = np.random.default_rng(seed)

    def draw(context):
        path = jagged(random, (random.uniform(-0.3, 0.3), 0.97), (0, -0.95), 0.3, 5)
        line(context, path, 0.05)
        for at in (7, 15, 21):
            line(context, jagged(random, path[at], path[at] + (random.uniform(-0.6, 0.6), -0.35), 0.3, 3), 0.018)
    return drawn(256, draw, 6) * paint.smooth(1, 0.5, plane(256)[1])


def runes():
    random = np.random.default_rng(7)

    def draw(context):
        for radius, width in ((0.93, 0.022), (0.885, 0.008), (0.71, 0.014), (0.34, 0.012)):
            circle(context, radius, width)
        for _ in turns(context, 24):
            line(context, [(0.75, 0), (0.845, 0)], 0.011)
            for _ in range(2):
                start = random.choice((0.75, 0.8, 0.845)), 0
                end = random.uniform(0.75, 0.845), random.choice((-0.04, 0.04))
                line(context, [start, end], 0.011)
        for _ in turns(context, 8):
            context.curve_to(0.34, 0, 0.42, 0.24, 0.56, 0.16)
            context.line_to(0.71, 0)
            context.curve_to(0.56, -0.16, 0.42, -0.24, 0.34, 0)
            line(context, [], 0.011)
            circle(context, 0.03, 0.01, *polar(0.62, math.pi / 8))
    radius = plane(512)[2]
    return np.maximum(drawn(512, draw, 5) * 0.92, 0.14 * paint.smooth(0.96, 0.92, radius) * (0.3 + radius))


def snowflake():
    def draw(context):
        for _ in turns(context, 6):
            line(context, [(0, 0), (0.86, 0)], 0.026)
            for at, reach in ((0.25, 0.13), (0.43, 0.21), (0.6, 0.16), (0.74, 0.08)):
                line(context, [(at + reach * 0.6, reach), (at, 0), (at + reach * 0.6, -reach)], 0.016)
    rime = paint.smooth(0.97, 0.8, plane(512)[2]) * (0.12 + 0.36 * noise(512, 5, 22))
    return np.maximum(drawn(512, draw, 6), rime)


def cracks():
    random = np.random.default_rng(11)

    def draw(context):
        for _ in turns(context, 9):
            path = jagged(random, (0, 0), polar(random.uniform(0.7, 0.92), random.uniform(-0.2, 0.2)), 0.2)
            for index in range(len(path) - 1):
                line(context, path[index:index + 2], 0.034 * (1.08 - index / len(path)))
            for at in (5, 9):
                line(context, jagged(random, path[at], path[at] + (0.16, random.choice((-0.2, 0.2))), 0.25, 3), 0.008)
    return drawn(512, draw, 5) * (1.1 - 0.6 * plane(512)[2])


def streaks():
    """For columns and trails: it repeats both ways."""
    return paint.smooth(0.25, 0.85, noise(128, 8, 12, 1.3)) * 0.9 + 0.06


def mesh_of_light():
    x, y, _, _ = plane(128)
    across, down = np.abs((x * 4 + y * 4) % 2 - 1), np.abs((x * 4 - y * 4) % 2 - 1)
    return 0.14 + 0.75 * paint.smooth(0.16, 0, np.minimum(across, down))


def cross():
    def draw(context):
        line(context, [(-0.52, 0), (0.52, 0)], 0.3)
        line(context, [(0, -0.52), (0, 0.52)], 0.3)
    return drawn(64, draw, 3) * (1.05 - 0.6 * plane(64)[2])


def chevron():
    outline = [(0, 0.7), (0.66, -0.05), (0.66, -0.55), (0, 0.15), (-0.66, -0.55), (-0.66, -0.05)]
    return drawn(64, lambda context: polygon(context, outline), 3) * (0.75 + 0.35 * plane(64)[1])


def feather():
    def draw(context):
        context.curve_to(-0.5, -0.7, -0.7, 0.1, -0.1, 0.6)
        context.line_to(0.6, 0.75)
        context.curve_to(0.55, 0.1, 0.2, -0.6, -0.5, -0.7)
        context.fill()
    return drawn(64, draw, 2) - 0.4 * drawn(64, lambda context: line(context, [(-0.5, -0.7), (0.3, 0.45)], 0.05))


def swirl():
    _, _, radius, angle = plane(128)
    arms = (0.5 + 0.5 * np.cos(3 * angle + 9 * radius)) ** 2
    return (arms * 0.95 + 0.12) * paint.smooth(1, 0.35, radius) * paint.smooth(0, 0.25, radius)


def blade_glow(seed):
    x, y, _, _ = plane(64)
    body = np.clip(1 - np.abs(x + (noise(64, seed, 1, 5) - 0.5) * 0.7 * (1 - np.abs(x))), 0, 1) ** 1.5
    return body * paint.smooth(1, 0.55, np.abs(y)) * (0.55 + 0.6 * noise(64, seed + 5, 3, 6))


SHAPES = {shape.__name__: shape for shape in (
    glow, spark, star, burst, ring, slash, flame, cloud, blaze, shard, pebble, runes, snowflake, cracks, streaks, mesh_of_light,
    cross, chevron, feather, swirl)}
FRAMES = 4
SHAPES |= {f"{shape.__name__}{frame}": functools.partial(shape, frame + 20)
           for shape in (arcs, lightning, flame, blade_glow) for frame in range(FRAMES)}


@functools.cache
def heat_of(shape):
    return np.clip(SHAPES[shape](), 0, 1)


def coloured(shape, element):
    heat = heat_of(shape)
    colour = paint.ramp(heat, *zip((0.05, 0.4, 0.72, 1), ELEMENTS[element]))
    alpha = np.clip(heat * 2.1, 0, 1)[..., None]
    return paint.png(np.dstack([colour * alpha, alpha]), effort=6)


# ---- The marks above people

INK = "#1A1008"


def exclamation(context):
    polygon(context, [(-0.19, 0.72), (0, 0.8), (0.19, 0.72), (0.09, -0.26), (-0.09, -0.26)])
    circle(context, 0.07, 0.19, 0, -0.6)


def question(context):
    context.arc_negative(0, 0.38, 0.3, math.pi, -0.7)
    context.curve_to(0.1, 0.08, 0, 0.02, 0, -0.2)
    line(context, [], 0.23)
    circle(context, 0.07, 0.17, 0, -0.62)


def sword(context):
    context.rotate(-math.pi / 4)
    polygon(context, [(0, 0.6), (0.1, 0.44), (0.085, -0.2), (-0.085, -0.2), (-0.1, 0.44)])
    line(context, [(-0.22, -0.24), (0.22, -0.24)], 0.09)
    line(context, [(0, -0.24), (0, -0.5)], 0.1)


def shield(context):
    polygon(context, [(0, 0.48), (0.38, 0.35), (0.36, -0.02), (0.22, -0.32),
                      (0, -0.5), (-0.22, -0.32), (-0.36, -0.02), (-0.38, 0.35)])


def flask(context):
    circle(context, 0.16, 0.34, 0, -0.15)
    polygon(context, [(-0.1, 0.36), (0.1, 0.36), (0.1, 0), (-0.1, 0)])
    line(context, [(-0.14, 0.42), (0.14, 0.42)], 0.1)


def scales(context):
    for points in ([(0, 0.44), (0, -0.4)], [(-0.2, -0.42), (0.2, -0.42)], [(-0.34, 0.3), (0.34, 0.3)]):
        line(context, points, 0.08)
    for x in (-0.34, 0.34):
        line(context, [(x, 0.3), (x, 0)], 0.04)
        context.arc(x, 0, 0.19, math.pi, math.tau)
        context.fill()


def jewel(context):
    circle(context, 0.28, 0.11, 0, -0.15)
    polygon(context, [(-0.11, 0.5), (0.11, 0.5), (0.21, 0.37), (0, 0.16), (-0.21, 0.37)])


def house(context):
    polygon(context, [(0, 0.5), (0.48, 0.04), (0.33, 0.04), (0.33, -0.38), (0.1, -0.38), (0.1, -0.06), (-0.1, -0.06),
                      (-0.1, -0.38), (-0.33, -0.38), (-0.33, 0.04), (-0.48, 0.04)])


def compass_star(context):
    for _ in turns(context, 4):
        polygon(context, [(0, 0), (0.13, 0.13), (0, 0.62), (-0.13, 0.13)])
    context.rotate(math.pi / 4)
    for _ in turns(context, 4):
        polygon(context, [(0, 0), (0.1, 0.1), (0, 0.4), (-0.1, 0.1)])


def _metal(image, cover, element):
    """Lays a bevelled shape with a dark outline onto the image."""
    soft = paint.blur(cover, 2)
    bevel = np.roll(soft, (-2, -1), (0, 1)) - soft
    light = np.clip(0.58 + 0.24 * plane(len(cover))[1] + 1.3 * bevel, 0, 1)
    for colour, alpha in ((paint.rgb(INK), np.clip(soft * 7, 0, 1)),
                          (paint.ramp(light, *zip((0.05, 0.45, 0.78, 1), ELEMENTS[element])), cover)):
        _lay(image, colour, alpha)


def _lay(image, colour, alpha):
    image *= 1 - alpha[..., None]
    image[..., :3] += colour * alpha[..., None]
    image[..., 3] += alpha


def mark(draw, element, field=None):
    """A sign of metal; with the colour of a field, on a round shield."""
    image = np.zeros((128, 128, 4), np.float32)
    if field:
        _, y, radius, _ = plane(128)
        _lay(image, paint.rgb(field) * (0.8 + 0.35 * y)[..., None], (radius < 0.8).astype(np.float32))
        _metal(image, drawn(128, lambda context: circle(context, 0.8, 0.11)), element)
    _metal(image, drawn(128, draw), element)
    return paint.png(image)

"""The look of the game: its colours, its gold, and the shapes that every part of the interface is made of."""

import math

import cairo
import numpy as np

from gen.drawing import paint

PANEL, INNER, INK = "#120E0A", "#1F1712", "#070402"
RIM, BRIGHT = "#B89447", "#DBB861"
TEXT, CAPTION = "#EDE0B8", "#F2DB8C"
EQUIPMENT = "#B861E6"
HP, MP, EXPERIENCE = "#B5382E", "#2F6FB3", "#C9982F"
GOOD = "#6FA84A"
RARITY = {"magic": "#5B9BE6", "unique": "#E6B84A", "upgraded": "#8FD14F", "reverse": "#B861E6"}

# Metals by the light they catch: 0 turned away, 0.43 flat, 1 facing the light.
GOLD = [(0, "#1C1006"), (0.18, "#4A2F10"), (0.43, RIM), (0.62, BRIGHT), (0.85, "#FFF0C0"), (1, "#FFFDF0")]
BRONZE = [(0, "#120A05"), (0.2, "#352111"), (0.43, "#7A5930"), (0.7, "#B48E52"), (1, "#EED9A6")]

DETAIL = 4  # pixels a unit while drawing
PIXELS = 2  # pixels a unit in the finished image


class Piece:
    """One part of the interface while it is drawn, in units, with a margin around for shadows."""

    def __init__(self, width, height, margin=0):
        self.size, self.margin = (width + 2 * margin, height + 2 * margin), margin
        self.image = paint.blank(self.size[0] * DETAIL, self.size[1] * DETAIL)
        rows, columns = (np.arange(count, dtype=np.float32) for count in self.image.shape[:2])
        self.x, self.y = (columns[None] + 0.5) / DETAIL - margin, (rows[:, None] + 0.5) / DETAIL - margin
        self.u, self.v = self.x / width, self.y / height  # across and down, 0 to 1

    def mask(self, draw):
        def moved(context):
            context.translate(self.margin, self.margin)
            draw(context)
        return paint.mask(*self.size, DETAIL, moved)

    def edge(self, draw, reach):
        """How far each pixel lies inside the shape."""
        return paint.distance(self.mask(draw), round(reach * DETAIL)) / DETAIL

    def fill(self, colour, alpha=1.0):
        paint.over(self.image, colour, alpha)

    def light(self, colour, amount):
        paint.add_light(self.image, colour, amount)

    def shadow(self, cover, radius, strength):
        """Falls to the lower right."""
        soft = paint.blur(cover, radius * DETAIL / 2)
        self.fill("#000000", np.roll(soft, (round(radius * 2), round(radius)), (0, 1)) * strength)

    def bar(self, edge, low, high, metal=GOLD, bright=1.0, alpha=1.0):
        """A half-round bar of metal that runs along the edge between two distances."""
        across = np.clip((2 * edge - low - high) / (high - low), -1, 1)
        light = paint.shade(np.sqrt(1 - 0.98 * across ** 2) * (high - low) / 2 * DETAIL)
        self.fill(paint.ramp(light * bright * (1.05 - 0.2 * np.clip(self.v, 0, 1)), *metal), between(edge, low, high) * alpha)

    def emboss(self, cover, round_off, metal=GOLD, steep=1.5, bright=1.0):
        """Raised metal in any shape; `round_off` is the width of its rounded edge."""
        area = paint.bounds(cover, 3)
        depth = np.clip(paint.distance(cover[area], math.ceil(round_off * DETAIL) + 2) / DETAIL / round_off, 0, 1)
        height = np.sqrt(1 - (1 - depth) ** 2) * round_off * DETAIL * steep
        paint.over(self.image[area], paint.ramp(paint.shade(paint.blur(height, 2)) * bright, *metal), cover[area])

    def raised(self, draw, metal=GOLD):
        """A small sign of metal with its shadow."""
        cover = self.mask(draw)
        self.shadow(cover, 1.5, 0.9)
        self.emboss(cover, 1.3, metal, steep=1, bright=1.2)

    def done(self, pixels=PIXELS):
        return paint.shrink(self.image, DETAIL // pixels)


def between(edge, low, high=1e9):
    """1 where the distance lies between the two, with soft borders."""
    return np.clip((edge - low) * DETAIL + 0.5, 0, 1) * np.clip((high - edge) * DETAIL + 0.5, 0, 1)


def stroked(width, *lines):
    """Draws lines with round ends, each given by its points."""
    def draw(context):
        context.set_line_width(width)
        context.set_line_cap(cairo.LINE_CAP_ROUND)
        context.set_line_join(cairo.LINE_JOIN_ROUND)
        for line in lines:
            for point in line:
                context.line_to(*point)
            context.stroke()
    return draw


def plaque(context, x, y, width, height, notch):
    """The shape of everything: a rectangle with a quarter circle taken out of each corner."""
    right, bottom, quarter = x + width, y + height, math.pi / 2
    context.new_path()
    context.arc_negative(right, y, notch, 2 * quarter, quarter)
    context.arc_negative(right, bottom, notch, 3 * quarter, 2 * quarter)
    context.arc_negative(x, bottom, notch, 0, -quarter)
    context.arc_negative(x, y, notch, quarter, 0)
    context.close_path()
    context.fill()


def brush(context, points, widths):
    """A stroke along a chain of curves that swells and thins."""
    points, parts = np.array(points, float), (len(points) - 1) // 3
    for step in np.linspace(0, parts, 60 * parts, endpoint=False):
        part, t = int(step), step % 1
        a, b, c, d = points[3 * part:3 * part + 4]
        x, y = a * (1 - t) ** 3 + 3 * b * t * (1 - t) ** 2 + 3 * c * t * t * (1 - t) + d * t ** 3
        context.arc(x, y, np.interp(step / parts, np.linspace(0, 1, len(widths)), widths) / 2, 0, 7)
        context.fill()


def diamond(context, x, y, width, height):
    for dx, dy in ((0, -height / 2), (width / 2, 0), (0, height / 2), (-width / 2, 0)):
        context.line_to(x + dx, y + dy)
    context.fill()


def mirrored(context, width, height, draw):
    """Draws the same in all four corners."""
    for right in (0, 1):
        for bottom in (0, 1):
            context.save()
            context.translate(width * right, height * bottom)
            context.scale(1 - 2 * right, 1 - 2 * bottom)
            draw(context)
            context.restore()


def scrollwork(context):
    """Tendrils for an upper left corner, the same on both sides of the diagonal."""
    for matrix in (cairo.Matrix(), cairo.Matrix(0, 1, 1, 0, 0, 0)):
        context.save()
        context.transform(matrix)
        brush(context, [(13, 13), (16, 10), (22, 9.5), (28, 11), (33, 12.5), (35, 17), (31, 18.5), (28.5, 19.2), (27, 16.8),
                        (28.8, 15.6)], [2.6, 2.2, 1.6, 1.2, 1.8])
        brush(context, [(20, 10), (25, 8.8), (34, 9.5), (43, 9.4)], [0.8, 2.0, 1.4, 0.3])
        brush(context, [(15, 12.5), (19, 13.5), (21, 16.5), (20.5, 19.5)], [2, 1.7, 0.4])
        context.restore()

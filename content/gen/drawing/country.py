"""What stands in the country: woods, old stones, a fire on the way."""

import random

from gen.drawing.harbour import colour, crag, light, shape


def pine(context, dice, x, y, height, code):
    colour(context, code)
    context.rectangle(x - height * 0.02, y - height * 0.25, height * 0.04, height * 0.28)
    context.fill()
    for layer in range(7):
        top, wide = y - height * (1 - layer * 0.11), height * (0.05 + layer * 0.032)
        lean = dice.uniform(-0.2, 0.2) * wide
        shape(context, (x, top - height * 0.08),
              (x + wide + lean, top + height * 0.13), (x + wide * 0.3, top + height * 0.1), (x, top + height * 0.14),
              (x - wide * 0.3, top + height * 0.1), (x - wide + lean, top + height * 0.13))


def wood(context, seed, start, end, ground, height, code):
    """Pines side by side; `ground(x)` is where they stand."""
    dice, x = random.Random(seed), start
    while x < end:
        pine(context, dice, x, ground(x) + 0.02, height * dice.uniform(0.6, 1.15), code)
        x += height * dice.uniform(0.12, 0.3)


def land(context, ground, code):
    """Everything below the line `ground(x)`."""
    colour(context, code)
    shape(context, (-0.5, 1.1), *((step / 50, ground(step / 50)) for step in range(-25, 115)), (2.3, 1.1))


def standing_stones(context, x, y, size):
    """A ring of old stones, some still bearing their lintels; the marks on them glow."""
    dice = random.Random(5)
    crag(context, "#101C33",
         (x - size * 1.7, y + size * 0.2), (x - size, y - size * 0.02), (x - size * 0.3, y - size * 0.12),
         (x + size * 0.4, y - size * 0.12), (x + size * 1.05, y - size * 0.02), (x + size * 1.7, y + size * 0.2),
         rough=0.03, seed=2)
    for place, depth, height in ((-0.95, 0.0, 0.5), (-0.62, -0.11, 0.58), (-0.28, -0.13, 0.56),
                                 (0.14, -0.13, 0.56), (0.5, -0.11, 0.58), (0.9, 0.0, 0.52)):
        left, foot, wide = x + place * size, y + depth * size, size * 0.13
        crag(context, "#0C1526" if depth > -0.05 else "#14233C",
             (left - wide / 2, foot + 0.03), (left - wide * 0.42, foot - height * size),
             (left + wide * 0.4, foot - height * size), (left + wide / 2, foot + 0.03),
             rough=0.03, seed=dice.randrange(99))
        glow = foot - height * size * 0.6
        context.set_source_rgba(0.6, 0.95, 1, 0.85)
        context.set_line_width(size * 0.008)
        for start, end in (((0, -0.05), (0, 0.05)), ((0, -0.05), (0.03, -0.02)), ((0, 0.0), (-0.03, 0.03))):
            context.move_to(left + start[0] * size, glow + start[1] * size)
            context.line_to(left + end[0] * size, glow + end[1] * size)
            context.stroke()
    for left, right, foot in ((-0.7, -0.2, -0.68), (0.06, 0.58, -0.68)):
        crag(context, "#14233C", (x + left * size, y + foot * size), (x + left * size, y + (foot - 0.1) * size),
             (x + right * size, y + (foot - 0.09) * size), (x + right * size, y + foot * size), rough=0.03, seed=3)


def campfire(context, x, y, size):
    light(context, x, y - size * 0.3, size * 5, 0.5)
    light(context, x, y - size * 0.3, size * 1.6, 0.8)
    for wide, high, code in ((0.5, 1.0, "#F08030"), (0.34, 0.72, "#FFC050"), (0.18, 0.4, "#FFF2B8")):
        colour(context, code)
        context.move_to(x, y - size * high)
        context.curve_to(x + size * wide, y - size * high * 0.45, x + size * wide * 0.9, y, x, y)
        context.curve_to(x - size * wide * 0.9, y, x - size * wide, y - size * high * 0.45, x, y - size * high)
        context.fill()
    colour(context, "#0A0D16")
    for turn in (-1, 1):
        shape(context, (x - turn * size * 0.7, y + size * 0.12), (x + turn * size * 0.6, y - size * 0.1),
              (x + turn * size * 0.66, y), (x - turn * size * 0.66, y + size * 0.2))

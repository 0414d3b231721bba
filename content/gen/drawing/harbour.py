"""What stands in the harbour: houses, towers, ships and the quay. Dark shapes against the morning, with lit windows."""

import math
import random

import cairo

from gen.drawing import paint


def colour(context, code, alpha=1.0):
    context.set_source_rgba(*paint.rgb(code), alpha)


def shape(context, *points):
    for point in points:
        context.line_to(*point)
    context.close_path()
    context.fill()


def crag(context, code, *points, rough=0.16, seed=1):
    """A rock: the outline breaks up between the points, except along its foot."""
    dice = random.Random(seed)

    def broken(start, end, depth):
        if not depth:
            return [end]
        (x, y), (x2, y2) = start, end
        bend = dice.uniform(-rough, rough)
        middle = ((x + x2) / 2 + (y2 - y) * bend, (y + y2) / 2 - (x2 - x) * bend)
        return broken(start, middle, depth - 1) + broken(middle, end, depth - 1)

    colour(context, code)
    outline = [points[0]]
    for start, end in zip(points, points[1:]):
        outline += broken(start, end, 5)
    shape(context, *outline)


def light(context, x, y, radius, strength=0.6):
    """A warm glow in the air."""
    glow = cairo.RadialGradient(x, y, 0, x, y, radius)
    glow.add_color_stop_rgba(0, 1, 0.78, 0.4, strength)
    glow.add_color_stop_rgba(0.45, 1, 0.68, 0.32, strength * 0.26)
    glow.add_color_stop_rgba(1, 1, 0.6, 0.25, 0)
    context.set_source(glow)
    context.arc(x, y, radius, 0, 7)
    context.fill()


def windows(context, dice, x, y, width, height, size):
    columns, rows = max(int(width / size / 2.6), 1), max(int(height / size / 2.8), 1)
    for row in range(rows):
        for column in range(columns):
            if dice.random() < 0.42:
                left, top = x + width * (column + 0.5) / columns - size / 2, y + height * (row + 0.45) / rows - size * 0.6
                context.set_source_rgba(1, 0.72 + dice.random() * 0.2, 0.36, 0.95)
                context.rectangle(left, top, size, size * 1.35)
                context.fill()


def house(context, dice, x, y, width, height, wall, roof):
    """Stands on (x, y), the middle of its foot."""
    left, eaves, pitch = x - width / 2, y - height, height * dice.uniform(0.45, 0.8)
    colour(context, wall)
    shape(context, (left, y + height * 0.5), (left, eaves), (left + width, eaves), (left + width, y + height * 0.5))
    colour(context, roof)
    over = width * 0.09
    if dice.random() < 0.55:
        shape(context, (left - over, eaves), (x, eaves - pitch), (left + width + over, eaves))
    else:
        shape(context, (left - over, eaves), (left + width * 0.14, eaves - pitch * 0.75), (left + width * 0.86, eaves - pitch * 0.75),
              (left + width + over, eaves))
    if dice.random() < 0.6:
        context.rectangle(left + width * dice.uniform(0.62, 0.78), eaves - pitch * 0.95, width * 0.1, pitch * 0.7)
        context.fill()
    windows(context, dice, left + width * 0.08, eaves + height * 0.08, width * 0.84, height * 0.92, min(width, height) * 0.11)


def tower(context, dice, x, y, width, height, wall, roof, cap=1.5):
    left = x - width / 2
    colour(context, wall)
    shape(context, (left, y), (left + width * 0.06, y - height), (left + width * 0.94, y - height), (left + width, y))
    context.rectangle(left - width * 0.1, y - height, width * 1.2, width * 0.28)
    context.fill()
    colour(context, roof)
    shape(context, (left - width * 0.16, y - height), (x, y - height - width * cap), (left + width * 1.16, y - height))
    windows(context, dice, left + width * 0.2, y - height * 0.92, width * 0.6, height * 0.8, width * 0.13)


def flag(context, x, y, size, code):
    colour(context, "#1B2230")
    context.rectangle(x - size * 0.03, y - size, size * 0.06, size)
    context.fill()
    colour(context, code)
    context.move_to(x, y - size)
    context.curve_to(x + size * 0.3, y - size * 1.12, x + size * 0.5, y - size * 0.8, x + size * 0.9, y - size * 0.95)
    context.curve_to(x + size * 0.7, y - size * 0.8, x + size * 0.4, y - size * 0.6, x, y - size * 0.62)
    context.fill()


def slope(x):
    """The hill that the town climbs, down to the water on the right."""
    return 0.34 + 0.3 * max(0, x) ** 0.75 / 0.72 ** 0.75 + 0.012 * math.sin(x * 23) if x < 0.72 else 0.64


def town(context):
    dice = random.Random(12)
    rows = (("#4A4A60", "#5C4E5E", 0.0), ("#3A3D54", "#4B4152", 0.045), ("#2C3147", "#3B3446", 0.095), ("#20273B", "#2D2A3B", 0.15),
            ("#1B2133", "#282636", 0.21), ("#171C2C", "#22202F", 0.26))
    for wall, roof, lower in rows:
        colour(context, wall)
        context.move_to(-0.5, 1)
        for step in range(-50, 79):
            context.line_to(step / 100, min(slope(step / 100) + lower, 0.64))
        context.line_to(0.8, 0.645)
        context.line_to(0.8, 0.66)
        context.line_to(-0.5, 0.66)
        context.fill()
        x = -0.48
        while x < 0.7:
            size = dice.uniform(0.03, 0.052) * (0.8 + lower * 3)
            ground = slope(x) + lower
            if ground < 0.632 and dice.random() < 0.93:
                if dice.random() < 0.12:
                    tower(context, dice, x, ground + 0.02, size * 0.6, size * 2.6, wall, roof, 1.9)
                else:
                    house(context, dice, x, ground + 0.005, size, size * dice.uniform(0.8, 1.35), wall, roof)
            x += size * dice.uniform(0.72, 1.0)
    tower(context, dice, 0.13, 0.44, 0.05, 0.2, "#3A3D54", "#5A4656", 1.9)
    flag(context, 0.13, 0.17, 0.05, "#B5532E")


def citadel(context, x, y, size, towers, wall, roof, cap=1.5):
    """A wall with towers: each a place along the wall, a width and a height, in parts of its length."""
    dice = random.Random(3)
    for place, width, height in towers:
        tower(context, dice, x + (place - 0.5) * size, y, width * size, height * size, wall, roof, cap)
    colour(context, wall)
    context.rectangle(x - size / 2, y - size * 0.16, size, size * 0.2)
    context.fill()
    for step in range(16):
        context.rectangle(x - size / 2 + step * size / 16, y - size * 0.195, size / 30, size * 0.04)
        context.fill()


def fortress(context):
    """On the cliff across the bay."""
    crag(context, "#555A70", (1.45, 0.61), (1.5, 0.555), (1.55, 0.47), (1.6, 0.435), (1.78, 0.43), (2.2, 0.4), (2.2, 0.61))
    towers = ((0, 0.09, 0.3), (0.19, 0.13, 0.5), (0.42, 0.11, 0.38), (0.65, 0.14, 0.64), (0.9, 0.11, 0.34))
    citadel(context, 1.705, 0.435, 0.24, towers, "#4B5067", "#5E5266")


def lighthouse(context, x, y, height):
    crag(context, "#1E2436", (x - height * 0.5, y + 0.012), (x - height * 0.1, y - 0.03), (x + height * 0.16, y - 0.024),
         (x + height * 0.42, y + 0.012), seed=4)
    colour(context, "#39405A")
    shape(context, (x - height * 0.085, y - 0.016), (x - height * 0.05, y - height * 0.8), (x + height * 0.05, y - height * 0.8),
          (x + height * 0.085, y - 0.016))
    colour(context, "#7A4A48")
    for low, high in ((0.2, 0.36), (0.52, 0.68)):
        wide, thin = 0.085 - 0.035 * low / 0.8, 0.085 - 0.035 * high / 0.8
        shape(context, (x - height * wide, y - height * low), (x - height * thin, y - height * high),
              (x + height * thin, y - height * high), (x + height * wide, y - height * low))
    colour(context, "#20263A")
    context.rectangle(x - height * 0.08, y - height * 0.82, height * 0.16, height * 0.03)
    context.fill()
    shape(context, (x - height * 0.07, y - height * 0.92), (x, y - height * 1.02), (x + height * 0.07, y - height * 0.92))
    context.set_source_rgb(1, 0.9, 0.6)
    context.rectangle(x - height * 0.04, y - height * 0.92, height * 0.08, height * 0.1)
    context.fill()


def ship(context, x, y, size, dark="#755458", bright="#F2AD78"):
    """Three masts, seen from the side; light falls through the sails."""
    context.save()
    context.translate(x, y)
    context.scale(size, size)
    colour(context, "#161C2B")
    context.move_to(-0.5, -0.13)
    context.curve_to(-0.47, 0.0, -0.4, 0.02, -0.36, 0.03)
    context.line_to(0.34, 0.03)
    context.curve_to(0.42, 0.0, 0.47, -0.06, 0.5, -0.1)
    context.line_to(0.36, -0.06)
    context.line_to(-0.28, -0.06)
    context.line_to(-0.3, -0.13)
    context.fill()
    context.set_line_width(0.012)
    for start, end in (((0.46, -0.09), (0.74, -0.2)), ((-0.3, -0.05), (-0.3, -0.62)), ((0.0, -0.05), (0.0, -0.78)),
                       ((0.26, -0.05), (0.26, -0.66))):
        context.move_to(*start)
        context.line_to(*end)
        context.stroke()
    context.set_line_width(0.004)
    for start, end in (((0.72, -0.2), (0.26, -0.66)), ((0.26, -0.66), (0.0, -0.78)), ((0.0, -0.78), (-0.3, -0.62)),
                       ((-0.3, -0.62), (-0.5, -0.13)), ((0.0, -0.78), (0.2, -0.06)), ((0.0, -0.78), (-0.2, -0.06))):
        context.move_to(*start)
        context.line_to(*end)
        context.stroke()
    for mast, top, wide in ((-0.3, -0.6, 0.2), (0.0, -0.75, 0.26), (0.26, -0.63, 0.22)):
        for part, (low, high) in enumerate(((0.14, 0.45), (0.48, 0.74), (0.77, 0.95))):
            bottom, roof, half, less = top * low, top * high, wide * (1 - 0.17 * part) / 2, wide * (0.86 - 0.17 * part) / 2
            cloth = cairo.LinearGradient(mast - half, 0, mast + half, 0)
            cloth.add_color_stop_rgb(0, *paint.rgb(dark))
            cloth.add_color_stop_rgb(1, *paint.rgb(bright))
            context.set_source(cloth)
            context.move_to(mast - less, roof)
            context.line_to(mast + less, roof)
            context.curve_to(mast + less + 0.05, (roof + bottom) / 2, mast + half + 0.03, bottom, mast + half, bottom)
            context.curve_to(mast, bottom - 0.035, mast, bottom - 0.035, mast - half, bottom)
            context.curve_to(mast - half + 0.05, bottom, mast - less + 0.05, (roof + bottom) / 2, mast - less, roof)
            context.fill()
    context.restore()


def crate(context, x, y, width, height):
    colour(context, "#0C111D")
    context.rectangle(x, y - height, width, height)
    context.fill()
    colour(context, "#1D2438")
    bar = height * 0.13
    for left, top, wide, high in ((0, 0, width, bar), (0, height - bar, width, bar), (0, 0, bar, height), (width - bar, 0, bar, height)):
        context.rectangle(x + left, y - height + top, wide, high)
        context.fill()
    shape(context, (x + bar, y - bar * 1.8), (x + width - bar * 1.8, y - height + bar), (x + width - bar, y - height + bar * 1.8),
          (x + bar * 1.8, y - bar))


def barrel(context, x, y, width, height):
    colour(context, "#0C111D")
    context.move_to(x - width * 0.38, y)
    context.curve_to(x - width * 0.54, y - height * 0.35, x - width * 0.54, y - height * 0.65, x - width * 0.38, y - height)
    context.line_to(x + width * 0.38, y - height)
    context.curve_to(x + width * 0.54, y - height * 0.65, x + width * 0.54, y - height * 0.35, x + width * 0.38, y)
    context.fill()
    colour(context, "#1D2438")
    for place, wide in ((0.08, 0.82), (0.3, 0.96), (0.64, 0.96), (0.86, 0.82)):
        context.rectangle(x - width * wide / 2, y - height * (place + 0.06), width * wide, height * 0.05)
        context.fill()


def quay(context):
    """Planks on the right and a stone mole on the left frame the view."""
    colour(context, "#0B0F18")
    shape(context, (1.22, 0.955), (2.2, 0.93), (2.2, 1.05), (1.16, 1.05))
    colour(context, "#151B29")
    shape(context, (1.22, 0.945), (2.2, 0.92), (2.2, 0.935), (1.22, 0.96))
    colour(context, "#0B0F18")
    for x in (1.25, 1.5, 1.76):
        context.rectangle(x, 0.905 - (x - 1.25) * 0.02, 0.022, 0.2)
        context.fill()
    context.set_line_width(0.004)
    for start, end in ((1.26, 1.51), (1.51, 1.77), (1.77, 2.1)):
        context.move_to(start, 0.918)
        context.curve_to(start + 0.08, 0.955, end - 0.08, 0.95, end, 0.913)
        context.stroke()
    shape(context, (-0.5, 0.885), (0.36, 0.905), (0.43, 0.93), (0.46, 1.05), (-0.5, 1.05))
    colour(context, "#161C2B")
    for row in range(4):
        for column in range(-8, 8):
            left = column * 0.068 + row % 2 * 0.034 - 0.02
            if left + 0.062 < 0.42 + row * 0.006:
                context.rectangle(left, 0.916 + row * 0.032 + min(left, 0) * 0.02, 0.062, 0.026)
                context.fill()
    for x, y, width, height in ((0.065, 0.899, 0.08, 0.075), (0.152, 0.901, 0.07, 0.066), (0.1, 0.826, 0.066, 0.06)):
        crate(context, x, y, width, height)
    for x, height in ((0.262, 0.084), (-0.01, 0.084), (-0.085, 0.09)):
        barrel(context, x, 0.902, 0.058, height)
    colour(context, "#0B0F18")
    context.rectangle(0.352, 0.65, 0.008, 0.27)
    context.fill()
    context.rectangle(0.346, 0.885, 0.02, 0.03)
    context.fill()
    context.set_line_width(0.005)
    context.move_to(0.356, 0.71)
    context.curve_to(0.36, 0.665, 0.385, 0.648, 0.395, 0.672)
    context.stroke()
    shape(context, (0.376, 0.692), (0.395, 0.674), (0.414, 0.692))
    shape(context, (0.38, 0.726), (0.395, 0.738), (0.41, 0.726))


def lantern(context):
    light(context, 0.395, 0.708, 0.16, 0.5)
    light(context, 0.395, 0.708, 0.04, 0.9)
    context.set_source_rgb(1, 0.88, 0.56)
    context.rectangle(0.382, 0.692, 0.026, 0.034)
    context.fill()
    colour(context, "#2A1B12")
    for x in (0.381, 0.3938, 0.4068):
        context.rectangle(x, 0.692, 0.0022, 0.035)
        context.fill()


def traveller(context, x, y, size):
    """Looks out over the water, cloak in the wind, a staff in hand."""
    context.save()
    context.translate(x, y)
    context.scale(size, size)
    colour(context, "#0D111C")
    for foot in (-0.07, 0.045):
        shape(context, (foot - 0.042, -0.3), (foot + 0.042, -0.3), (foot + 0.03, -0.04), (foot + 0.05, 0.005), (foot - 0.045, 0.005),
              (foot - 0.03, -0.06))
    colour(context, "#141A2A")
    context.move_to(-0.05, -0.855)
    context.curve_to(-0.11, -0.84, -0.15, -0.81, -0.155, -0.75)
    context.curve_to(-0.17, -0.55, -0.22, -0.4, -0.36, -0.22)
    context.curve_to(-0.33, -0.21, -0.3, -0.19, -0.28, -0.15)
    context.curve_to(-0.23, -0.2, -0.19, -0.13, -0.15, -0.1)
    context.curve_to(-0.1, -0.16, -0.06, -0.08, -0.01, -0.09)
    context.curve_to(0.04, -0.14, 0.08, -0.1, 0.12, -0.12)
    context.curve_to(0.15, -0.35, 0.14, -0.55, 0.15, -0.7)
    context.curve_to(0.15, -0.8, 0.11, -0.84, 0.05, -0.855)
    context.fill()
    context.move_to(0.1, -0.8)
    context.curve_to(0.18, -0.76, 0.2, -0.68, 0.25, -0.62)
    context.line_to(0.235, -0.57)
    context.curve_to(0.16, -0.62, 0.12, -0.66, 0.1, -0.7)
    context.fill()
    colour(context, "#28324C")
    for top, bend, foot, width in ((-0.09, -0.13, -0.27, 0.02), (-0.05, -0.07, -0.15, 0.026), (0.01, 0.0, -0.04, 0.022),
                                   (0.07, 0.08, 0.07, 0.018)):
        context.move_to(top, -0.68)
        context.curve_to(bend, -0.5, (bend + foot) / 2, -0.3, foot, -0.15)
        context.curve_to((bend + foot) / 2 + width * 2, -0.3, bend + width, -0.5, top, -0.68)
        context.fill()
    colour(context, "#0F1420")
    context.move_to(-0.045, -0.87)
    context.curve_to(-0.13, -0.84, -0.17, -0.78, -0.175, -0.7)
    context.curve_to(-0.1, -0.64, 0.08, -0.64, 0.16, -0.7)
    context.curve_to(0.155, -0.79, 0.11, -0.84, 0.05, -0.87)
    context.curve_to(0.1, -0.95, 0.06, -1.04, -0.02, -1.05)
    context.curve_to(-0.075, -1.03, -0.085, -0.93, -0.045, -0.87)
    context.fill()
    context.set_line_width(0.018)
    context.move_to(0.25, 0)
    context.line_to(0.245, -1.12)
    context.stroke()
    context.set_line_width(0.012)
    context.arc(0.245, -1.17, 0.048, 0.9, 5.2)
    context.stroke()
    glow = cairo.RadialGradient(0.245, -1.17, 0, 0.245, -1.17, 0.3)
    glow.add_color_stop_rgba(0, 0.62, 0.95, 1, 0.85)
    glow.add_color_stop_rgba(0.2, 0.35, 0.75, 0.95, 0.4)
    glow.add_color_stop_rgba(1, 0.2, 0.5, 0.8, 0)
    context.set_source(glow)
    context.arc(0.245, -1.17, 0.3, 0, 7)
    context.fill()
    context.set_source_rgb(0.9, 1, 1)
    shape(context, (0.245, -1.205), (0.262, -1.17), (0.245, -1.135), (0.228, -1.17))
    context.restore()

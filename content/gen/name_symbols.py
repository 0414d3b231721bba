"""The symbols beside names. They are shown 16 units high, so each is one bold shape with a dark rim."""

import io
import math

import cairo

from gen.drawing import paint

SIZE = 32
GLINT_FRAMES = 8
GOLD, SILVER, BRONZE, STEEL = "#F2C84B", "#D5DCE4", "#D0864A", "#8C9AA8"
NATIONS = {1: "#E0603A", 2: "#4C92DC"}
RANKS = [GOLD, SILVER, BRONZE, "#6FC0E8", "#7FC45A", STEEL, "#C078F0"]


def star(points, inner):
    """Points at a distance of 1, and as many between them at `inner`."""
    corners = [(i * math.pi / points, inner if i % 2 else 1) for i in range(2 * points)]
    return [(math.sin(angle) * radius, -math.cos(angle) * radius) for angle, radius in corners]


def mirrored(right):
    return right + [(-x, y) for x, y in reversed(right)]


# Outlines in a square from -1 to 1, y down.
SHIELD = mirrored([(0, -1), (.85, -.75), (.85, .1), (.55, .65), (0, 1)])
CROWN = mirrored([(0, -.9), (.38, -.05), (.95, -.6), (.75, .75), (0, .75)])
TOWER = mirrored([(0, -.95), (.18, -.95), (.18, -.6), (.45, -.6), (.45, -.95), (.8, -.95), (.8, -.25), (.55, -.05), (.65, .95),
                  (.2, .95), (.2, .45), (0, .3)])
FLAG = [(-.8, -.95), (-.5, -.95), (-.5, -.8), (.95, -.8), (.55, -.3), (.95, .2), (-.5, .2), (-.5, .95), (-.8, .95)]
SPROUT = mirrored([(0, -.1), (.3, -.7), (.98, -.85), (.8, -.1), (.16, .25), (.16, .95), (0, .95)])
WINGS = mirrored([(0, -.75), (.2, -.45), (.15, -.15), (.95, -.85), (.98, .2), (.65, 0), (.5, .4), (.22, .25), (0, 1)])
FLAME = [(0, -1), (.35, -.35), (.55, -.6), (.85, .2), (.6, .8), (0, 1), (-.6, .8), (-.85, .2), (-.5, -.35), (-.3, -.1)]
GEM = mirrored([(0, -.8), (.55, -.8), (.98, -.2), (0, .98)])


def draw(context, outline, colour, centre, radius, glint=None):
    """`glint`, from 0 to 1, is how far a streak of light has crossed the shape."""
    context.save()
    context.translate(*centre)
    context.scale(radius, radius)
    for point in outline:
        context.line_to(*point)
    context.close_path()
    context.set_line_join(cairo.LINE_JOIN_ROUND)
    context.set_line_width(.26)
    context.set_source_rgb(.07, .05, .04)
    context.stroke_preserve()
    context.clip()
    tone = [float(part) for part in paint.rgb(colour)[:3]]
    shade = cairo.LinearGradient(-.4, -1, .4, 1)
    shade.add_color_stop_rgb(0, *(part * .5 + .5 for part in tone))
    shade.add_color_stop_rgb(.45, *tone)
    shade.add_color_stop_rgb(1, *(part * .6 for part in tone))
    context.set_source(shade)
    context.paint()
    if glint is not None:
        at = glint * 3.2 - 1.6
        streak = cairo.LinearGradient(at - .3, at - .3, at + .3, at + .3)
        for offset, alpha in ((0, 0), (.5, .75), (1, 0)):
            streak.add_color_stop_rgba(offset, 1, 1, 1, alpha)
        context.set_source(streak)
        context.paint()
    context.restore()


def png(size, shapes):
    surface = cairo.ImageSurface(cairo.FORMAT_ARGB32, size, size)
    for shape in shapes:
        draw(cairo.Context(surface), *shape)
    file = io.BytesIO()
    surface.write_to_png(file)
    return file.getvalue()


def symbol(outline, colour, glint=None):
    return png(SIZE, [(outline, colour, (SIZE / 2, SIZE / 2), SIZE * .43, glint)])


def emblems():
    """A grid of 512: four frames of 128 x 160 for the first nation below three of 140 x 272 for the second."""
    scale = .25
    first = [(FLAME, NATIONS[1], ((64 + 128 * i) * scale, 352 * scale), 56 * scale, i / 4) for i in range(4)]
    second = [([(x, y * 1.9) for x, y in star(4, .55)], NATIONS[2], ((70 + 140 * i) * scale, 136 * scale), 60 * scale, i / 3)
              for i in range(3)]
    return png(round(512 * scale), first + second)


def make(out):
    still = {
        1: (CROWN, NATIONS[1]),
        2: (CROWN, NATIONS[2]),
        4: (SPROUT, "#8FD14F"),
        6: (WINGS, NATIONS[1]),
        7: (WINGS, NATIONS[2]),
    }
    glinting = {100: (GEM, RANKS[6]), 102: (TOWER, GOLD)}
    glinting.update({20 + i: (SHIELD, colour) for i, colour in enumerate(RANKS[:6])})
    glinting.update({30 + i: (star(5, .52), colour) for i, colour in enumerate(RANKS)})
    folder = "UI/NameSymbols"
    for number, shape in still.items():
        out.asset(f"{folder}/s_0_{number}_0.png", symbol(*shape))
    for number, shape in glinting.items():
        for frame in range(GLINT_FRAMES):
            out.asset(f"{folder}/s_0_{number}_{frame}.png", symbol(*shape, frame / GLINT_FRAMES))
    out.asset(f"{folder}/s_0_0_1.png", symbol(FLAG, GOLD))
    out.asset(f"{folder}/el_ka_symbol_us.png", emblems())
    out.asset(f"{folder}/symbol_aliases.json", {"map": [{"id": 101, "art": 100}]})

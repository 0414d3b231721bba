"""What one sees from afar and knows a place by."""

import numpy as np

from gen.land import masonry, plants, props
from gen.land.masonry import BLUE, DARK_STONE, PALE_STONE, RED, STONE, banner
from gen.land.model import SOLID, WHOLE_IMAGE, Model, turned

SPAN, DECK = 12, 13  # of the viaduct: from pier to pier, and how high one would walk


def hoop(radius, thick, colour, sides=28):
    """It stands upright, with its middle at the origin."""
    made = Model()
    angle = np.linspace(0, 2 * np.pi, sides + 1)
    grid = [[((radius + thick * np.cos(a)) * np.sin(b), (radius + thick * np.cos(a)) * np.cos(b), thick * np.sin(a))
             for b in angle] for a in np.linspace(0, 2 * np.pi, 7)]
    made.surface("plaster", grid, colour, np.array([[1], [0.95], [0.8], [0.6], [0.7], [0.9], [1]]), closed=True)
    return made


def star(rays, far, near, thick, bright, dark):
    """It stands upright, with a ridge along each ray."""
    made, half = Model(), np.pi / rays
    at = lambda angle, radius: (radius * np.sin(angle), radius * np.cos(angle), 0)
    for angle in 2 * half * np.arange(rays):
        tip, right, left = at(angle, far), at(angle + half, near), at(angle - half, near)
        for middle, order in (((0, 0, thick), 1), ((0, 0, -thick), -1)):
            made.quads("cloth", [middle, right, tip, tip] if order > 0 else [middle, tip, right, right], bright)
            made.quads("cloth", [middle, tip, left, left] if order > 0 else [middle, left, tip, tip], dark)
    return made


def inlay(bright, dark, floor, far=5):
    """A star in a round floor of stone."""
    made, half = Model(), np.pi / 8
    at = lambda angle, radius: (radius * np.sin(angle), 0.03, radius * np.cos(angle))
    for outer, inner, colour in ((far + 4, far + 3.5, dark), (far + 3.5, far + 0.5, floor), (far + 0.5, far, dark),
                                 (far, 0, floor)):
        made.lathe("stone", (0, 0.015, 0), [(outer, 0), (inner, 0)], colour, 40, (1, 1))
    for number, angle in enumerate(2 * half * np.arange(8)):
        tip = at(angle, far * (0.7 if number % 2 else 1))
        made.quads("plaster", [(0, 0.03, 0), tip, at(angle + half, 1), at(angle + half, 1)], bright)
        made.quads("plaster", [(0, 0.03, 0), at(angle - half, 1), tip, tip], dark)
    return made


def windows(model, high, out, count=4, size=1.0, start=0):
    """Lit ones round a tower."""
    pane = Model()
    pane.box("stone", (0, -0.15, 0), (size + 0.35, 0.2, 0.3), PALE_STONE)
    pane.quads("glow", [(-size / 2, 0, 0.06), (size / 2, 0, 0.06), (size / 2, size * 1.8, 0.06), (-size / 2, size * 1.8, 0.06)],
               uvs=WHOLE_IMAGE)
    for yaw in np.arange(count) * 360 / count + start:
        model.add(pane, turned((0, high, out), yaw), yaw)


def battlements(model, half, high, thick=0.5, colour=STONE):
    """Round a square roof."""
    for yaw in range(0, 360, 90):
        for x in np.linspace(-half, half, max(round(half), 3), endpoint=False):
            model.box("stone", turned((x, high, half - thick / 2), yaw), (half / 2.2, 0.9, thick), colour, yaw)


def great_ring():
    """The one that the Old Ring is named after. Its champions walked in through it."""
    made, middle = Model(), (0, 4.6, 0)
    made.add(hoop(5, 0.5, "#F0BC50"), middle).add(hoop(4.3, 0.16, "#A8742C"), middle)
    for number, angle in enumerate(np.radians(np.arange(-105, 106, 30))):
        out = np.array((np.sin(angle), np.cos(angle), 0))
        made.beam("plaster", out * 5.3 + middle, out * (6.6 if number % 2 else 6.1) + middle, 0.34, "#F2C45C")
    made.add(star(8, 1.3, 0.4, 0.25, "#FFD870", "#B07C30"), (0, 10.4, 0.1))
    for side in (-1, 1):
        x = side * 6.6
        made.box("stone", (x, -1, 0), (3.6, 2.4, 4.4), DARK_STONE, shade=(0.5, 1))
        made.box("stone", (x, 1.4, 0), (2.9, 5.4, 3.6), STONE, shade=(0.8, 1))
        made.box("stone", (x, 6.8, 0), (3.5, 0.5, 4.2), PALE_STONE, underside=True)
        made.obstacle((x, -1, 0), (3.6, 8, 4.4))
        made.add(props.brazier(), (x, 7.3, 0), scale=1.5)
        for yaw in (0, 180):
            made.add(banner((RED, BLUE)[side > 0], 1.7, 4), turned((x if yaw == 0 else -x, 6.5, 1.95), yaw), yaw)
    made.box("stone", (0, -0.6, 0), (10, 0.7, 3), DARK_STONE)
    return made


def keep():
    """A square tower with a beacon on its roof."""
    made, half = Model(), 4
    made.box("stone", (0, -2, 0), (9.6, 3.4, 9.6), "#8A6E58", shade=(0.4, 1), solid=True)
    made.box("stone", (0, 1.4, 0), (8, 12.6, 8), "#B89A78", shade=(0.75, 1), solid=True)
    for high in (5.6, 14):
        made.box("stone", (0, high, 0), (8.5 + (high > 9), 0.5, 8.5 + (high > 9)), PALE_STONE, underside=True)
    battlements(made, half + 0.75, 14.5, colour="#B89A78")
    for x, z in ((1, 1), (1, -1), (-1, 1), (-1, -1)):
        made.add(masonry.tower(1.25, 5.2, "#B0432C", RED), (x * half, 11.4, z * half))
    windows(made, 9.6, half + 0.02, 4)
    for yaw in range(0, 360, 90):
        for x in (-2.3, 2.3):
            made.add(banner(RED, 1.5, 5), turned((x, 13.4, half + 0.15), yaw), yaw)
    made.lathe("plaster", (0, 14.5, 0), [(0.6, 0), (0.4, 1.2), (1.7, 2.6), (1.5, 2.5), (0, 2.2)], "#4E4844", 8)
    for x, z in ((0, 0), (0.7, 0.4), (-0.6, 0.5), (0, -0.7)):
        made.emit("flames", (x, 17, z))
    made.emit("chimney", (0, 18, 0))
    return made


def spire():
    """A slender round tower with a gallery and a light."""
    made = Model()
    made.lathe("stone", (0, 0, 0), [(5, -2), (4.6, 1.2), (3.7, 1.8), (3.2, 11)], "#A8B0BC", 14, (0.5, 1), True)
    for high in (5, 8):
        made.lathe("stone", (0, high, 0), [(3.7, 0), (3.75, 0.35), (3.3, 0.4)], "#DCE2EA", 14)
    made.lathe("stone", (0, 11, 0), [(3.2, 0), (4.3, 0.9), (4.3, 1.8), (3.9, 1.8), (3.9, 1), (0, 1)], "#DCE2EA", 14)
    made.lathe("stone", (0, 12, 0), [(2.4, 0), (2.3, 4)], "#A8B0BC", 12)
    windows(made, 13, 2.36, 6, 0.9)
    windows(made, 8.8, 3.38, 4, 0.8, 45)
    made.lathe("tiles", (0, 15.8, 0), [(3.1, 0), (1.7, 2.2), (0.7, 5), (0.04, 8)], "#3E68A8", 12, (0.85, 1))
    made.add(star(8, 1, 0.3, 0.15, "#E8EEF4", "#8C98AC"), (0, 24.6, 0))
    for yaw in range(30, 390, 60):
        made.add(banner(BLUE, 1.5, 4.4), turned((0, 11.2, 4.35), yaw), yaw)
    return made


def viaduct_pier():
    made = Model()
    made.box("stone", (0, -6, 0), (3, 6 + DECK, 3.4), "#A8907C", shade=(0.5, 1), solid=True)
    made.box("stone", (0, -6, 0), (4, 7.2, 4.4), "#7E6C60", shade=(0.4, 0.9))
    made.box("stone", (0, DECK - 5.4, 0), (3.5, 0.5, 3.9), PALE_STONE)
    return made


def viaduct_span():
    """The arch between two piers, and the way on it."""
    made = Model().add(masonry.arcade(SPAN, 6.4, SPAN - 3, 0.4, 3, "#B49C84", solid=False), (0, DECK - 5, 0))
    for x in np.arange(1 - SPAN / 2, SPAN / 2, 2):
        for z in (-1.6, 1.6):
            made.box("stone", (x, DECK + 1.8, z), (1.1, 0.8, 0.4), "#B49C84")
    return made


def crystal(high, colour, seed=0):
    made, dice = Model(), np.random.default_rng(seed)
    for lean in dice.normal(0, 0.18, (4, 2)):
        tall = high * dice.uniform(0.45, 1)
        foot, tip = np.array([*lean * 3, -0.3])[[0, 2, 1]], np.array([*lean * tall * 2, tall])[[0, 2, 1]]
        ring = np.array([turned((tall * 0.13, 0, 0), yaw) for yaw in range(0, 360, 72)])
        low, middle = foot + ring * 0.7, foot + (tip - foot) * 0.7 + ring
        for one, other in ((low, middle), (middle, np.broadcast_to(tip, (5, 3)))):
            made.quads("cloth", np.stack([one, np.roll(one, -1, 0), np.roll(other, -1, 0), other], 1), colour,
                       np.linspace(0.7, 1.25, 5)[:, None])
    made.emit("motes", (0, 0.4, 0))
    return made


def mausoleum():
    """A dome on pillars, and a violet light below it."""
    made, dark, pale = Model(), "#6E688A", "#A29CBC"
    for radius, high in ((8.5, 0.4), (7.7, 0.8), (6.9, 1.2)):
        made.lathe("stone", (0, 0, 0), [(radius, -1), (radius, high), (0, high)], dark, 16, (0.6, 1))
    made.lathe(SOLID, (0, 0, 0), [(8, -1), (8, 6)], sides=12)
    for yaw in range(0, 360, 36):
        made.lathe("stone", turned((0, 1.2, 5.8), yaw), [(0.75, 0), (0.55, 0.5), (0.48, 5), (0.8, 5.6)], pale, 8)
    made.lathe("stone", (0, 6.8, 0), [(4.9, 0), (6.8, 0), (6.8, 0.9), (7.1, 1), (7.1, 1.4), (5.6, 1.5)], dark, 20)
    made.lathe("tiles", (0, 8.2, 0), [(5.7, 0), (5.3, 2), (4, 3.9), (2, 5.1), (0.5, 5.5)], "#5A5496", 20, (0.8, 1))
    made.lathe("stone", (0, 13.5, 0), [(0.9, 0), (0.7, 1.4), (1, 1.6), (0, 2.6)], pale, 8)
    made.add(star(8, 1.1, 0.3, 0.2, "#D8C8FF", "#8C74C8"), (0, 17, 0))
    made.add(crystal(4.6, "#B88CFF", 3), (0, 1.2, 0))
    made.lathe("shimmer", (0, 1.4, 0), [(4.6, 0), (0, 0)], "#6A48D0", 20)
    return made


def monolith():
    """Split from top to foot, and what it held back shines out."""
    made = Model()
    for x, seed, size in ((-2.9, 8, (2.9, 10.5, 2.3)), (2.9, 11, (2.7, 8.8, 2.4))):
        made.add(plants.boulder(seed, size, "#8C989A", "#8CB49C"), (x, -0.5, 0))
    made.quads("shimmer", [(-0.7, 0, 0), (0.7, 0, 0), (1.6, 8.6, 0), (-1.4, 8.6, 0)], "#58FFE0")
    for x, z, high in ((0, 1.6, 3.4), (-4.6, 2.6, 2.4), (5, 2.2, 3), (1.8, 3.4, 1.6)):
        made.add(crystal(high, "#5CE8D8", int(high * 5)), (x, 0, z))
    return made

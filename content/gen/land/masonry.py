"""What is built of stone: walls, towers, arches, bridges, portals."""

import numpy as np

from gen.land.export import PORTAL
from gen.land.model import SOLID, WHOLE_IMAGE, Model

STONE, PALE_STONE, DARK_STONE = "#C2B59C", "#E2D8C0", "#8E887E"
WOOD, DARK_WOOD, IRON, GOLD = "#A87C4E", "#5E4028", "#3C3C44", "#E2B24E"
RED, BLUE, CREAM = "#B8432E", "#3568A8", "#F2E6C8"


def wall(long, high=3.4, colour=STONE):
    """Along x, with battlements."""
    made = Model()
    made.box("stone", (0, -2, 0), (long, high + 2, 1.4), colour, shade=(0.45, 1), solid=True)
    made.box("stone", (0, high, 0), (long, 0.25, 1.7), PALE_STONE)
    for x in np.arange(0.9 - long / 2, long / 2, 1.8):
        made.box("stone", (x, high + 0.25, 0.55), (1, 0.7, 0.55), colour)
    return made


def banner(colour, wide=1.1, long=2.6):
    """Hangs from its origin."""
    made = Model()
    inner = wide / 2 - 0.09
    for half, shade, ahead in ((wide / 2, GOLD, 0), (inner, colour, 0.02), (inner, colour, -0.02)):
        tip = long - 4 * abs(ahead)
        made.quads("cloth", [[(0, -tip, ahead), (side, 0.4 - tip, ahead), (side, 0, ahead), (0, 0, ahead)][::order]
                             for side, order in ((half, 1), (-half, -1))], shade)
    made.quads("cloth", np.array([(0, -1.45, 0.04), (0.26, -1, 0.04), (0, -0.55, 0.04), (-0.26, -1, 0.04)]), GOLD)
    made.beam("timber", (-wide / 2 - 0.15, 0, 0), (wide / 2 + 0.15, 0, 0), 0.09, DARK_WOOD)
    return made


def tower(radius=2.4, high=6.5, roof="#B85A3C", colours=BLUE):
    made = Model()
    made.lathe("stone", (0, 0, 0), [(radius + 0.4, -2), (radius, 1.5), (radius, high - 1)], STONE, 12, (0.5, 1), True)
    made.lathe("stone", (0, high - 1, 0), [(radius, 0), (radius + 0.4, 0.4), (radius + 0.4, 1.4)], PALE_STONE, 12,
               (0.9, 0.7))
    made.lathe("tiles", (0, high + 0.3, 0), [(radius + 0.9, 0), (radius * 0.55, 1.5), (0.05, 4)], roof, 12, (0.85, 1))
    made.beam("timber", (0, high + 4, 0), (0, high + 5.8, 0), 0.08, IRON)
    made.quads("cloth", np.array([(0, 5.1, 0), (1.7, 5.4, 0.3), (0, 5.75, 0), (0, 5.75, 0)]) + (0, high, 0), colours)
    for yaw in (0, 180):
        made.add(Model().add(banner(colours), (0, high - 1.2, radius + 0.2)), yaw=yaw)
    return made


def arch(wide, spring, thick=0.7, deep=0.9, colour=PALE_STONE):
    """A round arch over a way along z; its curve begins at the height `spring`."""
    made = Model()
    for side in (-1, 1):
        made.box("stone", (side * (wide + thick) / 2, -0.5, 0), (thick, spring + 0.5, deep), colour)
        made.lathe(SOLID, (side * (wide + thick) / 2, -0.5, 0), [(thick * 0.7, 0), (thick * 0.7, spring)], sides=8)
        made.box("stone", (side * (wide + thick) / 2, spring - 0.2, 0), (thick + 0.16, 0.2, deep + 0.16), STONE)
    angle = np.linspace(0, np.pi, 10)
    curve = np.stack([np.cos(angle), np.sin(angle), 0 * angle], -1)
    inner, outer = wide / 2, wide / 2 + thick
    rims = [curve * radius + (0, spring, z * deep / 2)
            for radius, z in ((inner, 1), (outer, 1), (outer, -1), (inner, -1))]
    for one, other in zip(rims, rims[1:] + rims[:1]):
        made.quads("stone", np.stack([one[:-1], other[:-1], other[1:], one[1:]], 1), colour)
    return made


def arcade(bay, high, wide, spring, deep=1.1, colour=PALE_STONE, solid=True):
    """A wall along x with a round arch through it, and a cornice. Bays of this width stand side by side."""
    made, face = Model(), Model()
    pier = (bay - wide) / 2
    for side in (-1, 1):
        made.box("stone", (side * (wide + pier) / 2, 0, 0), (pier, high, deep), colour, shade=(0.7, 1), solid=solid)
        made.box("stone", (side * (wide + pier) / 2, spring - 0.3, 0), (pier + 0.16, 0.3, deep + 0.2), STONE)
    angle = np.linspace(np.pi, 0, 10)
    curve = np.stack([np.cos(angle) * wide / 2, spring + np.sin(angle) * wide / 2, 0 * angle + deep / 2], -1)
    top = np.stack([curve[:, 0], 0 * angle + high, curve[:, 2]], -1)
    face.quads("stone", np.stack([curve[:-1], curve[1:], top[1:], top[:-1]], 1), colour)
    made.add(face).add(face, yaw=180)
    back = curve * (1, 1, -1)
    made.quads("stone", np.stack([back[1:], curve[1:], curve[:-1], back[:-1]], 1), STONE, 0.8)
    made.box("stone", (0, high, 0), (bay, 0.4, deep + 0.5), STONE, underside=True)
    return made


def portal():
    made = arch(3.2, 2.8, 0.8, 1, "#B4BCC8")
    made.lathe("stone", (0, 0, 0), [(4, -0.1), (3.2, 0.08), (3, 0.1), (0, 0.1)], "#A2AAB8", 16, solid=True)
    made.lathe("shimmer", (0, 0.13, 0), [(2.7, 0), (2.5, 0)], "#4FB4FF", 20)
    made.lathe("cloth", (0, 5.1, 0), [(0, 0), (0.36, 0.5), (0, 1.3)], "#7FDCFF", 5)
    heights = np.array([0.1, 2.8, 3.4, 3.9, 4.25, 4.4])
    halves = np.sqrt(np.maximum(1.6 ** 2 - np.maximum(heights - 2.8, 0) ** 2, 0.01))
    veil = [[(x * half, y, 0) for x in (-1, -0.5, 0, 0.5, 1)] for half, y in zip(halves, heights)]
    made.surface("shimmer", veil, "#48A8FF", (1, 0.7, 0.55, 0.7, 1))
    made.emit("motes", (0, 0.2, 0))
    return made


def put_portals(site):
    for gate in site.gates:
        site.put_named(PORTAL, portal(), gate["x"], gate["z"], gate["facing"])


def bridge(long=18, wide=5, rise=0.9):
    """Along z; one can pass under its middle."""
    made = Model()
    z = np.linspace(-long / 2, long / 2, 13)
    deck = rise * np.cos(z / long * np.pi) - 0.02
    under = np.where(np.abs(z) < 4, deck - 0.4 - (z / 3) ** 2, -3)
    for material in ("stone", SOLID):
        made.surface(material, [[(wide / 2, y, at), (-wide / 2, y, at)] for y, at in zip(deck, z)], STONE)
    for side in (-1, 1):
        near, far = sorted((side * wide / 2, side * (wide / 2 + 0.45)))
        outline = ((far, under), (far, deck + 0.85), (near, deck + 0.85), (near, under))
        rims = [np.stack([np.full(len(z), x), y, z], -1) for x, y in outline]
        for one, other in zip(rims, rims[1:]):
            for material in ("stone", SOLID):
                made.quads(material, np.stack([one[1:], one[:-1], other[:-1], other[1:]], 1), PALE_STONE)
        for end in (-1, 1):
            made.box("stone", ((near + far) / 2, -1, end * long / 2), (0.8, 2.2, 0.8), STONE, solid=True)
    return made


def light_box(model, at, size):
    """Four lit panes."""
    half = size / 2
    pane = Model()
    pane.quads("glow", [(-half, 0, half), (half, 0, half), (half, size * 1.3, half), (-half, size * 1.3, half)],
               uvs=WHOLE_IMAGE * 0.4 + 0.3)
    for yaw in range(0, 360, 90):
        model.add(pane, at, yaw)


def lighthouse():
    made = Model()
    made.lathe("stone", (0, 0, 0), [(3.6, -3), (3.2, 1.4), (2.4, 1.5)], DARK_STONE, 12, solid=True)
    for band in range(4):
        profile = [(2.5 - 0.2 * step, 1.4 + 2.1 * step) for step in (band, band + 1)]
        made.lathe("plaster", (0, 0, 0), profile, (CREAM, RED)[band % 2], 12, (1, 1))
    made.lathe("stone", (0, 9.6, 0), [(1.7, 0), (2.5, 0.5), (2.5, 0.9), (0, 0.9)], DARK_STONE, 12)
    light_box(made, (0, 10.5, 0), 1.7)
    made.lathe("tiles", (0, 12.6, 0), [(2, 0), (0.8, 0.8), (0, 2)], RED, 8)
    return made


def fountain():
    made = Model()
    made.lathe("stone", (0, 0, 0), [(2.6, 0), (2.5, 0.6), (2.65, 0.75), (2.2, 0.8), (2.15, 0.3)], PALE_STONE, 12)
    made.lathe("cloth", (0, 0.55, 0), [(2.2, 0), (1.2, 0), (0, 0)], "#3A7C88", 12, (1, 1))
    made.lathe("shimmer", (0, 0.58, 0), [(2.2, 0), (0, 0)], "#24383C", 12)
    stem = [(0.6, 0.4), (0.3, 1), (0.3, 1.5), (1.1, 1.9), (1.1, 2), (0.2, 1.9), (0.15, 2.5), (0, 2.6)]
    made.lathe("plaster", (0, 0, 0), stem, STONE)
    made.lathe(SOLID, (0, 0, 0), [(2.6, 0), (2.6, 1.4)], sides=8)
    made.emit("spray", (0, 2.6, 0))
    return made


def compass():
    """Inlaid in a floor."""
    made = Model()
    for outer, inner, colour in ((4.6, 4.2, DARK_STONE), (4.2, 1, "#B4A68C"), (1, 0, "#B4A68C")):
        made.lathe("stone", (0, 0.015, 0), [(outer, 0), (inner, 0)], colour, 32, (1, 1))
    point = Model()
    point.quads("plaster", [(0, 0, 0), (0, 0, 4), (0.6, 0, 0.6), (0.6, 0, 0.6)], "#A07838")
    point.quads("plaster", [(0, 0, 0), (-0.6, 0, 0.6), (0, 0, 4), (0, 0, 4)], "#70492A")
    for yaw in range(0, 360, 90):
        made.add(point, (0, 0.035, 0), yaw).add(point, (0, 0.025, 0), yaw + 45, 0.66, (0.45, 0.72, 1.9))
    return made

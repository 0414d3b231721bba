"""Costumes that move by themselves. They hang from the chest's joint, and the client picks their clips by name."""

import numpy as np
from numpy import cos, sin

from gen.drawing.paint import ramp, smooth
from gen.figures.fabric import gold, metal, skin
from gen.figures.puppet import Move, cycle
from gen.figures.sculpture import Y, Sculpture
from gen.figures.surfaces import eye, fading, glow


def _feather(root, tip):
    def paint(t):
        side = np.abs(t.u % 0.5 - 0.25) * 4
        barbs = 0.06 * np.sin((t.down - 0.03 * side) * 260) - 0.2 * smooth(0.7, 1, side) - 0.12 * smooth(0.12, 0, side)
        return ramp(t.v + 0.06 * side, (0, "#C4CCD8"), (0.3, root), (0.66, root), (0.78, tip)) * (1 + barbs)[..., None]
    return paint


def gull_wings():
    m = Sculpture("back - 0 8 -13, arm_r back 6 10 -15, hand_r arm_r 38 44 -26", 0.7, 256)
    edge = np.array([(6, 10, -15), (20, 32, -21), (38, 46, -26), (62, 50, -30)], float)
    m.loft([(*point, wide, 0.5 * wide) for point, wide in zip(edge, (5, 6.5, 6, 1))], "arm_r hand_r",
           fading("#DCE2EA", "#FFFFFF"), 6, 7)
    layers = ((1.0, 0, 12, _feather("#F4F6F8", "#2E3440")), (0.58, 1.6, 10, _feather("#E4EAF0", "#9CAABC")),
              (0.3, 3, 9, _feather("#FFFFFF", "#FFFFFF")))
    for length, thick, count, paint in layers:
        for share in np.linspace(1, 0.08, count):
            root = np.array([np.interp(share * 3, range(4), column) for column in edge.T]) + (0, 0, share)
            angle = np.radians(-96 + 100 * share ** 1.7)
            way = np.array([cos(angle), sin(angle), -0.1]) * length * (42 + 26 * share)
            rows = [(*(root + way * along), wide, 0.4 + thick * (wide > 0))
                    for along, wide in ((0, 2.6), (0.4, 5), (0.82, 4.6))]
            paint = m.loft([*rows, (*(root + way), 0, 0)], "hand_r" if share > 0.6 else "arm_r", paint, 4,
                           side=np.array([-sin(angle), cos(angle), 0]))
    return m


def _beat(name, seconds, swept, wide):
    return cycle(name, seconds, lambda a: f"arm_s 0 {swept + wide * sin(a)} {0.5 * wide * cos(a) - 6}, "
                 f"hand_s 0 {wide * sin(a - 0.9)} {0.6 * wide * cos(a - 0.9) - 8}")


FOLDED = "arm_s 0 48 -14, hand_s 0 14 -44"
WING_MOVES = [_beat("breath", 3.2, 20, 7), _beat("walk", 1.5, 30, 10), _beat("run", 0.95, 46, 15),
              _beat("attack", 0.8, 10, 20), Move("wing_sit", 1, [(0, FOLDED), (1, FOLDED)]),
              Move("wing_die", 1, [(0, "arm_s 0 -14 -20"), (1, "arm_s 0 -14 -20")])]


def lantern_sprite():
    """A small round being with a leaf for a cap, that carries a lantern beside its owner's shoulder."""
    x, y, z = 52, 60, 6
    m = Sculpture(f"body - {x} {y} {z}, one body {x + 1} {y + 2} {z - 3}, other body {x - 1} {y + 2} {z - 3}, "
                  f"lantern body {x} {y} {z + 8}", 1.4, 256)
    m.lathe("5 0, 3 2.4, -2 3, -8 5.6, -8.5 0", "body", glow("#F0A030", "#FFF0B0"), 8, (x, y, z))
    m.ball((x, y + 8.5, z), 5, "body", skin("#FFE0B8"), axis=Y, columns=10)
    m.loft([(x, y + 10.5, z - 0.5, 5.8), (x, y + 14, z - 1.5, 4), (x, y + 17, z - 5, 1.8), (x, y + 16, z - 10, 0)],
           "body", fading("#4E8A3A", "#C8E060"), 8)
    for side, joint in ((1, "one"), (-1, "other")):
        m.ball((x + 2 * side, y + 8.4, z + 4), 1.1, "body", eye("#3A2A1A"), columns=6, detail=3)
        m.spike((x + 2.4 * side, y + 2, z), (x, y, z + 9), 1.1, "body", skin("#FFE0B8"), columns=4)
        for high, long in ((12, 16), (-6, 11)):
            rows = [(x + side * (1 + long * along), y + 2 + high * along, z - 3 - 3 * along, wide, 0.1)
                    for along, wide in ((0, 0.4), (0.55, 3.6), (0.85, 3), (1, 0))]
            m.loft(rows, joint, fading("#FFD070", "#E8FAFF"), 4, side=Y)
    m.lathe("0 0.3, -2 0.6, -3.5 3.2", "lantern", metal("#8A5A34"), 6, (x, y, z + 9))
    m.lathe("-3.5 2.6, -6.5 3.2, -9.5 2, -10 0", "lantern", glow("#FFB030", "#FFFFE0"), 6, (x, y, z + 9))
    return m


def _hover(name, lean, behind):
    flap = lambda a: 30 + 30 * sin(6 * a)
    return cycle(name, 1.6, lambda a: f"at {3 * cos(a)} {4 * sin(a)} {-behind}, body {lean} {12 * cos(a)}, "
                 f"one 0 {flap(a)}, other 0 {-flap(a)}, lantern {12 * sin(a - 1)}")


SPRITE_MOVES = [_hover("breath", 4, 0), _hover("walk", 14, 10), _hover("run", 26, 24)]


def tide_talisman():
    """A drop of the sea within a golden ring, on which three pearls travel. It floats beside the left shoulder."""
    x, y, z = -50, 50, 2
    m = Sculpture(f"drop - {x} {y} {z}, ring drop {x} {y} {z}", 1.6, 256)
    m.lathe("-9 0, -7 4, -3 5.4, 2 3.8, 7 1.4, 12 0", "drop", glow("#1A78C0", "#D8FAFF"), 8, (x, y, z))
    angles = np.linspace(0, 2 * np.pi, 21)
    m.loft([(x + 13 * sin(a), y, z + 13 * cos(a), 1.6, 0.8) for a in angles], "ring", gold, 4, side=Y)
    pearl = glow("#7AC8E8", "#FFFFFF")
    for a in angles[:18:7]:
        pearl = m.ball((x + 13 * sin(a), y, z + 13 * cos(a)), 2.8, "ring", pearl, columns=8)
    return m


def _turning(name, seconds, lean, behind):
    pose = lambda share: (f"at 0 {3 * sin(2 * np.pi * share)} {-behind}, drop {lean}, "
                          f"ring {18 * cos(2 * np.pi * share)} {360 * share} {18 * sin(2 * np.pi * share)}")
    return Move(name, seconds, [(share, pose(share)) for share in np.linspace(0, 1, 25)], loops=True, closes=False)


TALISMAN_MOVES = [_turning("breath", 5, 0, 0), _turning("walk", 3.5, 8, 6), _turning("run", 2, 18, 14)]

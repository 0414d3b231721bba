"""The dusk wolf: lean and maned. It prowls with its head low, springs, and sinks down after a last howl."""

import numpy as np
from numpy import cos, sin

from gen.figures.fabric import leather
from gen.figures.puppet import RUN_SPEED, WALK_SPEED, Move, cycle, gait
from gen.figures.sculpture import Sculpture
from gen.figures.surfaces import eye, fading, pelt

JOINTS = """body - 0 76 -36, chest body 0 78 6, neck chest 0 86 34, head neck 0 100 58, jaw head 0 93 68,
    tail body 0 82 -60, brush tail 0 68 -86, ear_r head 8 110 58,
    arm1_r chest 13 70 28, arm2_r arm1_r 14 40 16, arm3_r arm2_r 12 6 29,
    leg1_r body 11 72 -46, leg2_r leg1_r 14 44 -30, leg3_r leg2_r 13 6 -56"""


def build():
    m, coat = Sculpture(JOINTS, 0.5), pelt("#2C2C44", "#686C8C", "#CFCBD2")
    m.loft("0 78 -65 0 0, 0 77 -58 12 12, 0 77 -42 15 15, 0 78 -22 13.5 14, 0 74 2 18 22, 0 74 24 19 26, 0 78 42 10 16",
           "body chest", coat, 12, 13)
    m.loft("0 78 18 15 20, 0 85 36 20 24, 0 95 52 16 18, 0 101 62 10 11", "chest neck head", coat, 12, 7)
    _head(m)
    _mane(m)
    m.loft("12 92 28 0 0, 15 74 26 8 14, 14.5 54 20 6.5 9, 14 40 18 4.8 6, 12.5 22 23 3.6 4.2, 12 5 29 4 4.6",
           "chest arm1_r arm2_r arm3_r", coat, 8, 10)
    m.loft("9 90 -47 0 0, 12 74 -45 9 16, 14 55 -37 7.5 13, 14 42 -39 5 8, 13 27 -54 3.5 5, 13 5 -56 3.8 4.4",
           "body leg1_r leg2_r leg3_r", coat, 8, 11)
    claw = fading("#3A3438", "#141014")
    for x, z, joint in ((12, 29, "arm3_r"), (13, -56, "leg3_r")):
        m.loft([(x, 4, z - 6, 0, 0), (x, 4.4, z - 2, 4.6, 4.4), (x, 3.6, z + 6, 5.8, 3.6), (x, 2, z + 11, 0, 0)], joint,
               pelt("#A8A8BA", "#8A8CA4", "#585A70"), 7, 6)
        for toe in (-3, 0, 3):
            claw = m.spike((x + toe, 3, z + 7), (x + toe * 1.2, 0, z + 14), 1.3, joint, claw, columns=3)
    m.loft("0 83 -58 3.5, 0 78 -73 6, 0 66 -89 9.5, 0 53 -101 7.5, 0 43 -114 0", "tail brush",
           pelt("#24243A", "#585C7C", "#CFCBD2", 5), 8, 9, rough=0.15)
    return m


def _head(m):
    face = pelt("#3C3E58", "#8488A2", "#ECE8E6", 7)
    m.loft("0 101 48 0 0, 0 102 55 13 12, 0 102 66 13.5 12, 0 100 75 9 8, 0 97.5 83 5.6 4.8, "
           "0 96.5 94 4.2 3.8, 0 96.5 97 0 0", "head", face, 12, 11, detail=1.6)
    m.loft("0 92 62 8 5, 0 91 76 5.5 3, 0 91 90 3.4 2, 0 91.5 93 0 0", "jaw", pelt("#9A3A44", "#B8B4BC", "#ECE8E6"), 8)
    m.ball((0, 98, 95.5), 2.9, "head", leather("#1A161C"))
    m.ball((6.6, 104.4, 74.2), 2.1, "head", eye("#FFD23C", 0.96), axis=(0.5, 0.1, 0.8), both=True, detail=3)
    m.spike((3, 105.5, 78), (12, 110, 67), 1.8, "head", fading("#1C1C2C", "#2C2C44"), both=True)
    m.loft("7 108 59 5 3, 10 117 58 5 2.2, 12 129 58 0 0", "ear_r", fading("#9A8E9E", "#1E1E30"), 6)
    fang = fading("#D8CCB0", "#FFFFFF")
    for z, x, long in ((91, 3.2, 5.5), (86, 4, 3), (81, 4.8, 3)):
        fang = m.spike((x, 95, z), (x, 93.5 - long, z), 1, "head", fang, both=True, columns=3)
        m.spike((x - 1, 91, z - 2), (x - 1, 92 + long, z - 2), 0.9, "jaw", fang, both=True, columns=3)


def _mane(m):
    """Rings of locks that sweep back from the cheeks to the shoulders."""
    dark, pale = fading("#4A4C68", "#20203A"), fading("#8488A2", "#E4E0E4")
    for joint, y, z, radius in (("head", 100, 62, 11), ("neck", 93, 50, 15), ("neck", 85, 37, 18),
                                ("chest", 81, 21, 17)):
        for angle in np.radians((14, 48, 86, 124, 162))[:2 if joint == "chest" else 5]:
            out = np.array([sin(angle), 1.1 * cos(angle), -0.3 * cos(angle)])
            root = np.array([0, y, z]) + out * radius * 0.9
            lock = m.spike(root, root + out * 10 + (0, -7, -17), 6, joint, dark if angle < 1 else pale, out * 2,
                           both=True, columns=4)
            dark, pale = (lock, pale) if angle < 1 else (dark, lock)


SNARL = "jaw 34, ear_s -40"
# The dead lie back from where they stood: half a metre ahead of that appears their chest.
DOWN = ("at -10 -58 -78, body 0 0 76, chest 0 -8, neck 20 -6, head 6, jaw 12, limp 1, tail -10 20, "
        "arm_r@ -14 14 20, arm_l@ 0 8 -6, leg_r@ -14 10 -16, leg_l@ 0 14 8")
MOVES = [
    cycle("0_basic", 4.0, lambda a: f"at 0 {0.6 * sin(4 * a) - 1}, neck {6 + 3 * cos(a)} {12 * sin(a)}, "
          f"head -3 {14 * sin(a + 0.5)}, jaw {8 + 3 * sin(8 * a)}, tail 0 {10 * sin(2 * a)}, "
          f"brush 0 {14 * sin(2 * a - 1)}, ear_r 0 {20 * max(sin(3 * a), 0)}"),
    gait("1_walk", 0.72, WALK_SPEED, 0.56, 10, {"arm_r": 0, "leg_l": 0.12, "arm_l": 0.5, "leg_r": 0.62},
         lambda a: f"at 0 {-8 - sin(2 * a)}, body 0 {4 * cos(a)} {2 * sin(a)}, chest 2 {-7 * cos(a)}, "
         f"neck {24 + 2 * sin(2 * a)} {3 * cos(a)}, head -18, tail 8 {10 * sin(a)}, brush 0 {14 * sin(a - 1)}"),
    gait("2_run", 0.54, RUN_SPEED, 0.3, 22, {"arm_r": 0, "arm_l": 0.1, "leg_r": 0.46, "leg_l": 0.56},
         lambda a: f"at 0 {-8 - 3 * sin(2 * a)}, body {7 * sin(a - 0.6) - 3}, chest {6 + 9 * sin(a - 1.2)}, "
         f"neck {18 - 9 * sin(a - 1)}, head -18, jaw 14, ear_s -35, tail {30 + 10 * sin(a)}, brush {14 * sin(a - 1)}"),
    Move("4_attack0", 0.85, [(0, ""), (0.28, "at 0 -14 -14, neck 24, head -22, jaw 12, ear_s -40, tail 24"),
                             (0.44, f"at 0 -8 26, neck 26, head -36 0 16, {SNARL}, arm_r@ 0 8 40, tail 36"),
                             (0.52, "at 0 -10 30, neck 30, head -20 0 22, arm_r@ 0 0 44"),
                             (0.66, "at 0 -9 18, neck 24 -12, head -14 -16 -16, arm_r@ 0 0 44"), (1, "")]),
    Move("5_attack1", 1.1, [(0, ""), (0.26, "at 0 -22 -14, neck 18, head -20, ear_s -40"),
                            (0.45, f"at 0 2 22, body -34, neck 30, {SNARL}, arm_s@ 6 78 50, leg_s@ 0 2 6, tail 50"),
                            (0.6, "at 0 -10 40, body 8, neck 24, head -14, arm_s@ 4 0 54, leg_s@ 0 8 30, tail 50"),
                            (0.8, "at 0 -6 16, arm_s@ 0 10 20, leg_s@ 0 0 12"), (1, "")]),
    Move("10_dead0", 2.0, [(0, ""), (0.18, f"at 0 -12 -6, body -10, neck -24, head -34, {SNARL}"),
                           (0.36, f"at 0 -24 -20, body -18, neck -20, head -40, {SNARL}"),
                           (0.56, "at -3 -44 -50, body 2 0 20, neck 10, limp 0.7, arm_s@ 0 0 24"),
                           (0.74, f"{DOWN}, neck 0 22"), (0.88, DOWN), (1, DOWN)]),
]

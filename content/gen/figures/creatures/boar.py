"""The thorn boar: all shoulders and tusks, with a ridge of thorns. It trots, gores upwards, and keels over."""

import numpy as np
from numpy import cos, sin

from gen.figures.fabric import layers, leather, plain
from gen.figures.puppet import RUN_SPEED, WALK_SPEED, Move, cycle, gait
from gen.figures.sculpture import Z, Sculpture
from gen.figures.surfaces import eye, fading, pelt

JOINTS = """body - 0 66 -28, chest body 0 70 14, head chest 0 72 46, jaw head 0 55 62,
    tail body 0 76 -66, ear_r head 16 88 52,
    arm1_r chest 20 58 26, arm2_r arm1_r 21 32 16, arm3_r arm2_r 20 8 27,
    leg1_r body 17 60 -46, leg2_r leg1_r 19 32 -36, leg3_r leg2_r 18 8 -53"""


def build():
    m, coat = Sculpture(JOINTS, 0.45), pelt("#3A2A24", "#7C5438", "#A8845E")
    m.loft("0 66 -72 0 0, 0 66 -65 17 19, 0 65 -44 25 26, 0 66 -16 28 30, 0 71 14 33 39, 0 72 38 28 34, 0 70 56 16 20",
           "body chest", coat, 14, 14)
    m.loft("0 76 34 18 22, 0 73 50 25 28, 0 67 68 19 20, 0 58 86 12 11, 0 54 100 9.5 8.5", "head",
           pelt("#33241F", "#684632", "#B89C78", 3), 12, 9, detail=1.3)
    nostrils = lambda t: np.hypot(np.abs(t.x) - 0.042, (t.y - 0.53) * 0.7) < 0.022
    m.loft("0 54.5 98 9 8, 0 54 102 11 9.5, 0 53.5 105 10 8.5, 0 53.4 105.5 0 0", "head",
           layers(leather("#B07A6C"), (nostrils, plain("#201010"))), detail=2)
    m.loft("0 52 56 15 9, 0 47 76 12 6, 0 44 94 7 4, 0 44 98 0 0", "jaw", pelt("#8A4A44", "#684632", "#B89C78"), 8, 6)
    ivory = fading("#9A7E52", "#FFF4DA")
    m.loft("8 47 84 3.6, 17 51 91 3.8, 22 62 96 2.8, 19 76 93 0", "jaw", ivory, 6, 7, side=Z, both=True)
    m.spike((10, 50, 76), (21, 63, 78), 2.4, "jaw", ivory, (3, -2, 0), both=True)
    m.ball((14.2, 73, 73), 3, "head", eye("#F0502A"), axis=(0.8, 0.2, 0.6), both=True, detail=3)
    m.spike((10, 76, 79), (21, 82, 63), 3.4, "head", fading("#241A16", "#33241F"), both=True)
    m.loft("15 86 54 4 2, 23 95 52 8 2.5, 31 106 47 0 0", "ear_r", fading("#8A5A4A", "#2E201C"), 6, 5)
    thorn = fading("#3A3A22", "#C8C070")
    for z, y, long in ((50, 96, 16), (36, 102, 26), (20, 106, 32), (3, 102, 29), (-14, 94, 24), (-31, 89, 19),
                       (-47, 86, 13)):
        joint = "chest" if z > -5 else "body"
        thorn = m.spike((0, y - 3, z), (0, y + long, z - 0.65 * long), 6.5, joint, thorn, (0, 2, 3))
        m.spike((14, y - 10, z - 5), (17 + 0.5 * long, y - 6 + 0.55 * long, z - 5 - 0.6 * long), 5, joint, thorn,
                both=True)
    m.loft("19 82 26 0 0, 23 64 25 13 19, 22 44 19 10 12, 21 31 17 6.5 7.5, 20 16 23 5 5.5, 20 7 27 5.5 6",
           "chest arm1_r arm2_r arm3_r", coat, 8, 10)
    m.loft("14 82 -46 0 0, 18 64 -46 12 20, 19 44 -40 10 14, 19 30 -40 6 8, 18 17 -50 4.5 5.5, 18 7 -53 5.5 6",
           "body leg1_r leg2_r leg3_r", coat, 8, 10)
    for x, z, joint in ((20, 27, "arm3_r"), (18, -53, "leg3_r")):
        for cleft in (-3, 3):
            m.loft([(x + cleft, 10, z, 3, 5), (x + cleft, 0.3, z + 2, 3.6, 7.5), (x + cleft, 0, z + 2, 0, 0)], joint,
                   fading("#1C1614", "#4A4038"), 6)
    m.loft("0 76 -66 2.5, 0 74 -77 2, 0 60 -81 1.6, 0 52 -81 4, 0 40 -80 0", "tail", coat, 5, 7)
    return m


# The dead lie back from where they stood: half a metre ahead of that appears their chest.
SIDE = "at 16 -36 -66, body 0 6 -84, limp 1, head 10 8, jaw 14"
MOVES = [
    cycle("0_basic", 3.6, lambda a: f"at 0 {0.8 * sin(2 * a)}, chest {2 - 2 * cos(a)}, tail 0 {25 * sin(3 * a)}, "
          f"head {11 - 11 * cos(a) + (1 - cos(a)) * sin(8 * a)} {8 * sin(a)}, ear_s {8 * sin(4 * a)}"),
    gait("1_walk", 0.6, WALK_SPEED, 0.5, 11, {"arm_r": 0, "leg_l": 0.03, "arm_l": 0.5, "leg_r": 0.53},
         lambda a: f"at 0 {-5 - 1.6 * sin(2 * a)}, body 0 {3 * cos(a)} {2.5 * sin(a)}, chest 0 {-5 * cos(a)}, "
         f"head {5 + 3 * sin(2 * a - 1)}, tail 20 {22 * sin(a)}, ear_s {10 * sin(2 * a)}"),
    gait("2_run", 0.44, RUN_SPEED, 0.28, 18, {"arm_r": 0, "arm_l": 0.1, "leg_r": 0.5, "leg_l": 0.6},
         lambda a: f"at 0 {-4 - 3 * sin(2 * a)}, body {6 * sin(a)}, head {13 - 6 * sin(a)}, tail 80, ear_s -30"),
    Move("4_attack0", 1.0, [(0, ""), (0.3, "at 0 -6 -14, chest 8, head 24, tail 50"),
                            (0.42, "at 0 -6 20, chest 6, head 20, arm_r@ 0 9 26"),
                            (0.53, "at 0 0 28, body -10, chest -8, head -30 0 14, jaw 18, "
                                   "arm_s@ 0 20 34, leg_s@ 0 0 10"),
                            (0.74, "at 0 -6 14, head 4, arm_s@ 0 0 18, leg_s@ 0 0 6"), (1, "")]),
    Move("5_attack1", 1.0, [(0, ""), (0.3, "at -4 -5 -8, chest 4 -16, head 18 -24 14"),
                            (0.48, "at 5 -4 20, chest 0 18, head -10 32 -24, jaw 16, arm_r@ 10 3 22"),
                            (0.66, "at 4 -5 14, chest 0 20, head -4 26 -14, arm_r@ 10 0 22"), (1, "")]),
    Move("10_dead0", 1.7, [(0, ""), (0.16, "at 0 -2 -6, body -8, head -26, jaw 24, arm_s@ 0 8"),
                           (0.4, "at 0 -10 -20, body 16 0 -8, head 4, jaw 10"), (0.5, "at 4 -14 -36, body 14 0 -24, limp 0.7"),
                           (0.66, f"{SIDE}, body 0 0 -12"), (0.78, f"{SIDE}, at 0 3, arm_s@ 0 8 12"), (0.9, SIDE),
                           (1, SIDE)]),
]

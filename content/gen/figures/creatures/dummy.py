"""The straw dummy: a stuffed sack on a post, with a pot for a helmet. It creaks in the wind, spins, and tips over."""

import numpy as np
from numpy import sin

from gen.figures.fabric import between, cloth, layers, metal, plain
from gen.figures.puppet import Move, cycle
from gen.figures.sculpture import X, Z, Sculpture
from gen.figures.surfaces import fading, straw, wood, wound

JOINTS = "foot - 0 0 0, post foot 0 8 0, chest post 0 90 0, head chest 0 146 0"


def _target(t):
    away = np.hypot(t.x, t.y - 1.14)
    return ((away < 0.04) + between(away, 0.09, 0.135)) * (t.z > 0)


def _face(t):
    x, y = np.abs(t.x) - 0.058, t.y - 1.64
    eyes = (np.abs(np.abs(x) - np.abs(y)) < 0.008) * (np.hypot(x, y) < 0.032)
    lips = np.abs(t.y - 1.55 - 3 * t.x ** 2)
    return (eyes | (np.abs(t.x) < 0.07) & ((lips < 0.004) | (lips < 0.015) & (t.x % 0.024 < 0.006))) * (t.z > 0)


def build():
    m = Sculpture(JOINTS, 0.55)
    timber, sack, rope = wood("#7A5636"), cloth("#B89C6E", 3, 1.4, long=0.2), wound("#8A6E40")
    for axis in (X, Z):
        m.lathe("-38 0, -37.9 5, 37.9 5, 38 0", "foot", timber, 8, (0, 5, 0), axis, square=0.9)
    m.lathe("4 5.5, 50 5, 90 5", "post", timber, 7)
    m.lathe("-66 0, -65.9 3, 65.9 3, 66 0", "chest", timber, 6, (0, 132, 0), X)
    m.loft("0 78 0 13 11, 0 86 0 15 12, 0 100 0 22 17, 0 122 0 25 18, 0 138 0 22 14, 0 147 0 6 6", "chest",
           layers(sack, (_target, cloth("#A8301F"))), 14, 11)
    m.ball((0, 162, 0), 16, "head", layers(sack, (_face, plain("#2A1A12"))), axis=(0, 1, 0), columns=12, detail=1.5)
    m.lathe("0 19, 1.5 15.5, 12 13.5, 15 11, 15.5 0", "head", metal("#6E7078"), 12, (1, 169, -1), (0.2, 1, -0.15))
    m.lathe("18 9, 30 9.5, 40 7, 46 5", "chest", sack, 8, (0, 132, 0), X, both=True)
    for at, axis, radius in (((0, 85, 0), (0, 1, 0), 15.5), ((0, 147, 0), (0, 1, 0), 9), ((43, 132, 0), X, 6.5)):
        m.lathe([(-2.5, radius - 2), (-1.5, radius), (1.5, radius), (2.5, radius - 2)], "chest", rope, 10, at, axis,
                both=at[0] > 0)
    m.lathe("84 13, 72 18, 58 21", "chest", straw(), 14, rough=0.16)
    tuft = fading("#A8843C", "#F0D684")
    for angle in np.linspace(0, 2 * np.pi, 9)[1:]:
        out = np.array([np.cos(angle), 0, sin(angle)])
        tuft = m.spike(out * 12 + (0, 76, 0), out * 27 + (0, 46 + 5 * sin(3 * angle), 0), 5, "chest", tuft, columns=3)
        m.spike((44, 132, 0), (60, 131 + 11 * out[0], 11 * out[2]), 3, "chest", tuft, both=True, columns=3, side=Z)
    return m


TIPPED = "post -82 0 8, chest 0 14, head -10 0 24"
MOVES = [
    cycle("0_basic", 3.4,
          lambda a: f"post {sin(a)} 0 {1.2 * sin(a + 1)}, chest 0 {4 * sin(a)}, head 0 0 {4 + 3 * sin(a - 1)}"),
    Move("4_attack0", 1.1, [(0, ""), (0.25, "chest 0 -34"), (0.5, "chest 0 84, post 7, head 0 0 -14"),
                            (0.72, "chest 0 -22, post -4, head 0 0 10"), (0.87, "chest 0 8"), (1, "")]),
    Move("10_dead0", 1.3, [(0, ""), (0.2, "post 8, head 14"), (0.42, "post -30, head 18"), (0.6, TIPPED),
                           (0.72, f"{TIPPED}, post 9, head 20"), (0.85, TIPPED), (1, TIPPED)]),
]

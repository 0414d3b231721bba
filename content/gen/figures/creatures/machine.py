"""The chaotic generator: brass rings that whirl round a blue crystal, between three horns on a plinth."""

import numpy as np
from numpy import cos, sin

from gen.figures.fabric import between, layers, metal
from gen.figures.puppet import Move
from gen.figures.sculpture import X, Y, Sculpture
from gen.figures.surfaces import glow, masonry

JOINTS = "foot - 0 0 0, crystal foot 0 160 0, inner foot 0 160 0, outer foot 0 160 0, wheel foot 0 62 0"


def build():
    m, light, brass = Sculpture(JOINTS, 0.3), glow("#2A7CF0", "#D4F6FF"), metal("#C0923E")
    runes = lambda t: between(t.y, 0.36, 0.48) * (t.noise(3, 0.035, 0.05, 1) > 0.52) * (t.u * 12 % 1 > 0.25)
    m.lathe("0 86, 14 84, 14.1 72, 28 70, 28.1 0", "foot", masonry("#70747E", 10, 0.14), 12)
    m.lathe("28 58, 33 50, 52 48, 58 36, 76 20, 86 22, 98 40, 101 38, 94 0", "foot", layers(brass, (runes, light)), 14)
    m.lathe("59 30, 59.1 54, 65 54, 65.1 30", "wheel", metal("#8A5A34"), 16)
    tooth, horn = metal("#8A5A34"), brass
    for angle in np.radians(np.arange(12) * 30):
        tooth = m.lathe("50 5, 63 3.5, 63.1 0", "wheel", tooth, 4, (0, 62, 0), (sin(angle), 0, cos(angle)))
    for angle in np.radians((60, 180, 300)):
        rows = [(out * sin(angle), y, out * cos(angle), 0.6 * thick, thick)
                for out, y, thick in ((60, 24, 12), (76, 80, 8), (84, 150, 11), (66, 214, 8), (30, 250, 0))]
        horn = m.loft(rows, "foot", horn, 6, 10, side=np.array([cos(angle), 0, -sin(angle)]))
        light = m.ball((85 * sin(angle), 150, 85 * cos(angle)), 11.5, "foot", light)
    m.lathe("122 0, 150 19, 172 19, 200 0", "crystal", glow("#1E5CE0", "#E4FCFF"), 5)
    circle = np.linspace(0, 2 * np.pi, 21)
    m.loft([(0, 160 + 44 * sin(a), 44 * cos(a), 5, 2) for a in circle], "inner", brass, 4, side=X)
    m.loft([(57 * sin(a), 160, 57 * cos(a), 5, 2) for a in circle], "outer", brass, 4, side=Y)
    return m


def _whirl(share):
    turn = 360 * share
    return f"crystal 0 {-turn}, inner 0 {2 * turn} 20, outer {turn} 0 24, wheel 0 {turn / 2}"


MOVES = [Move("0_basic", 6.0, [(share, _whirl(share)) for share in np.linspace(0, 1, 25)], loops=True, closes=False)]

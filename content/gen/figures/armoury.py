"""What heroes hold. The grip lies at the origin and points along z; the edge looks down, where the knuckles are."""

import numpy as np

from gen.drawing.paint import ramp, smooth
from gen.figures.fabric import between, gold, layers, leather, metal, mix, plain, tone
from gen.figures.sculpture import X, Y, Z, Sculpture
from gen.figures.surfaces import fading, glow, wood, wound

ALL = "root"


def _steel(colour, groove):
    """A blade of four faces: bright towards the edges, with a groove down the middle."""
    def paint(t):
        middle = np.abs(np.abs(t.u % 0.5 - 0.25) * 4)  # 0 on the ridge, 1 at an edge
        light = 0.42 + 0.36 * smooth(0.55, 0.75, middle) + 0.1 * (t.u % 0.5 < 0.25)
        light = light + 0.2 * (t.noise(2, 0.04, 0.2) - 0.5)
        cut = smooth(0.24, 0.16, middle) * smooth(0.74, 0.66, t.v)
        return mix(tone(light, colour, 0.3, 0.6), groove(t), cut[..., None])
    return paint


def _hilt(m, strap, cap):
    m.lathe("-8 1.5, 0 1.8, 7 1.5", ALL, wound(strap), 6, axis=Z)
    m.lathe("-14.5 0, -13 2.4, -10.5 3, -8 1.6", ALL, cap, 6, axis=Z)


def sword():
    m, iron = Sculpture(detail=1, width=256), metal("#6E727C")
    _hilt(m, "#5A3824", iron)
    m.loft("0 -13 11 0 0, 0 -12 10.5 1.5 1.8, 0 -5 8.4 1.3 1.3, 0 0 8.4 2 2.4, 0 5 8.4 1.3 1.3, "
           "0 12 10.5 1.5 1.8, 0 13 11 0 0", ALL, iron, 6)
    m.loft("0 0 9 3.9 0.9, 0 0 45 3.6 0.8, 0 0 78 3.1 0.7, 0 0 92 0 0", ALL, _steel("#A4ACBA", plain("#5C6270")), 4,
           side=Y)
    return m


def dawnedge():
    m, fire = Sculpture(detail=1, width=256), glow("#FF7A1E", "#FFF0A8")
    _hilt(m, "#8E2A1C", gold)
    for side in (1, -1):
        m.loft([(0, 0, 8, 2, 2.6), (0, 8 * side, 8, 1.6, 2.6), (0, 15 * side, 13, 1.2, 2.4), (0, 17 * side, 24, 0, 0)],
               ALL, gold, 6, 6)
        m.spike((0, 6 * side, 8), (0, 14 * side, 1), 2, ALL, gold)
    m.lathe("-2.4 0, -2.3 5, 2.3 5, 2.4 0", ALL, gold, 10, (0, 0, 11), X)
    m.ball((0, 0, 11), 3.6, ALL, fire, axis=Y)
    m.loft("0 0 10 3.4 1, 0 0 22 6 1.1, 0 0 28 4 1, 0 0 62 4.6 0.9, 0 0 86 6 0.9, 0 0 108 0 0", ALL,
           _steel("#E2C98A", fire), 4, side=Y)
    return m


def dagger():
    m, bone = Sculpture(detail=1.2, width=128), fading("#A8906A", "#FFF6E0")
    _hilt(m, "#33241C", bone)
    m.loft("0 -7 11 0 0, 0 -4 8 1.2 1.5, 0 0 7.5 1.8 1.8, 0 4 8 1.2 1.5, 0 7 5 0 0", ALL, bone, 5)
    m.loft("0 0 8 2.4 0.9, 0 -1 18 3.4 0.9, 0 -0.6 29 3 0.7, 0 2 38 1.8 0.5, 0 6 45 0 0", ALL, bone, 4, side=Y)
    for z in (14, 19, 24):
        m.spike((0, 1, z), (0, 5, z - 3), 1.4, ALL, bone, columns=3)
    return m


def bow():
    """Its string is towards the elbow."""
    m = Sculpture(detail=0.9, width=128)
    limb = layers(wood("#B08A56"),
                  (lambda t: between(np.abs(t.z), 0.3, 0.34) + (np.abs(t.z) > 0.6), leather("#3A2820")))
    for end in (1, -1):
        rows = ((0, 0, 1.6, 1.9), (-1.5, 14, 2.4, 1.6), (3, 34, 2.5, 1.3), (13, 54, 1.7, 1.1), (15, 64, 1.3, 1),
                (10, 73, 0, 0))
        limb = m.loft([(0, y, z * end, wide, thick) for y, z, wide, thick in rows], ALL, limb, 6, 10)
    m.lathe("-7 1.8, -6 2.4, 6 2.4, 7 1.8", ALL, wound("#8A3428"), 6, axis=Z)
    m.lathe("-62 0.3, 62 0.3", ALL, plain("#F0E8D0"), 3, (0, 16, 0), Z, detail=2)
    return m


def staff():
    m, bark = Sculpture(detail=0.9, width=256), wood("#7A6A42")
    m.loft("0 0 -62 0, 0 0 -58 1.7, 0 1 -30 1.7, 0 0 0 1.9, 1 -1.5 36 1.9, 0 0 66 2.6, 0 0 76 3.4", ALL, bark, 6, 10)
    m.lathe("-10 2, -9 2.4, 9 2.4, 10 2", ALL, wound("#3E6A5A"), 6, axis=Z)
    m.lathe("66 2.6, 67 3.8, 71 4, 72 3", ALL, gold, 6, axis=Z)
    leaf = fading("#3E6A34", "#A8CC5A")
    for angle in np.radians((0, 120, 240)):
        at = lambda out, z, turn=0.0: (out * np.cos(angle + turn), out * np.sin(angle + turn), z)
        bark = m.loft([(*at(1, 73), 2.2), (*at(8, 83, 0.4), 1.8), (*at(8.5, 95, 0.9), 1.4), (*at(2, 108, 1.5), 0)], ALL,
                      bark, 5, 7)
        leaf = m.spike(at(5, 78), at(13, 60), 2.6, ALL, leaf, at(3, 3), flat=0.3, columns=4)
    m.lathe("79 0, 86 5.4, 94 5.4, 102 0", ALL, glow("#2A9CD8", "#E4FFF8"), 5, axis=Z)
    return m


def shield():
    """On the outside of the left forearm."""
    m, at = Sculpture(detail=0.7, width=512), (-8, -15, 0)

    def boards(t):
        across = t.y + 0.15
        grain = 0.14 * np.sin(across * 260 + 5 * np.sin(t.z * 9 + across * 40)) * np.sin(across * 71)
        gap = smooth(0.007, 0.002, np.abs(np.abs(across) - 0.095))
        band = between(np.abs(across) * 0.8 + t.z, -0.02, 0.1) * (t.x < -0.09)
        colour = ramp(band, (0, "#9A6C3E"), (1, "#2F5C98"))
        return colour * (0.85 + grain - 0.6 * gap)[..., None]

    rivets = lambda t: np.hypot((t.u * 14 % 1 - 0.5) * 0.13, t.down - 0.018) < 0.008
    m.lathe("7 0, 6 12, 3 27", ALL, boards, 18, at, -X)
    m.lathe("3.4 26, 4 28, 2.4 30, 0 29.5, 0 27", ALL, layers(metal("#6E727C"), (rivets, gold)), 18, at, -X)
    m.lathe("13 0, 11.5 4.5, 7.5 7, 6.4 9.5", ALL, metal("#8A8E98"), 10, at, -X)
    back = m.lathe("0.5 28, 0.6 0", ALL, wood("#5A3E26"), 18, at, -X, detail=0.4)
    back.normals[:] = X
    return m


def clan_badge(colour, grade):
    """On the outside of the right forearm: the better the grade, the more rays and the finer the metal."""
    m, at = Sculpture(detail=1.2, width=128), np.array([10.5, -9, 0])
    rim = gold if grade <= 2 else metal("#B4BCC8" if grade <= 4 else "#9A6A44")
    m.lathe("2 0, 1.6 3.6, 0.6 4", ALL, plain(colour, 0.12), 8, at, X)
    m.lathe("1.2 3.8, 1.6 4.6, -1 5.2, -6 3.8, -6 0", ALL, rim, 8, at, X)
    for angle in np.radians(34 * (np.arange(6 - grade) - (5 - grade) / 2)):
        out = np.array([0.1, np.cos(angle), np.sin(angle)])
        rim = m.spike(at + 4 * out, at + 12 * out, 1.6, ALL, rim, columns=4)
    return m

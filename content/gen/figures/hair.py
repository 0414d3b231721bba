"""Hair and beards: a cap that ends at the hairline, and locks that leave it. Centimetres are those of the standard head.

Round the head, 0 degrees is the face and 90 the right ear; up and down, 0 is the height of the eyes and 90 the crown.
"""

import numpy as np

from gen.figures.fabric import gold, tone
from gen.figures.patch import Axis, curve, tube, wrap
from gen.figures.skeleton import CHEST, HEAD, NECK

SHORT = ((0, 46), (30, 42), (55, 24), (78, -6), (92, -30), (106, -26), (140, -44), (180, -48))
SWEPT = ((0, 50), (30, 44), (52, 22), (74, 2), (86, -20), (104, -22), (140, -46), (180, -50))
SHAVED = ((0, 52), (24, 50), (36, 62), (90, 62), (140, 50), (180, 20))  # hair on top alone
BALD = ((0, 95), (60, 95), (84, 26), (92, -24), (106, -20), (140, -40), (180, -44))


def strands(colour, seed=40, shine=1.0, depth=0.9, lift=-0.02):
    """Runs from the roots to the tips. `depth`: how dark it gets close to the head."""
    def paint(t):
        clumps, fine = t.noise(seed, 0.016, 0.3, 2), t.noise(seed + 1, 0.0035, 0.12, 2)
        ring = np.exp(-((t.normal[..., 1] - 0.55) / 0.22) ** 2)
        light = t.light(depth) * 0.92 + lift + 0.46 * (clumps - 0.5) + 0.3 * (fine - 0.5) + 0.17 * shine * ring * (0.4 + fine)
        return tone(light, colour, 0.35, 0.25)
    return paint


class Cut:
    """One haircut on its way: knows where the scalp is."""

    def __init__(self, figure, skin, colour, seed=40):
        self.figure, self.skin, self.size = figure, skin, figure.head_size / 100
        self.centre = figure.at(HEAD) + np.array([0, 10.5, 0]) * self.size
        self.colour, self.lock_paint = strands(colour, seed), strands(colour, seed + 5, 0.6, 0.35, 0.05)

    def scalp(self, around, up, out=0.0):
        """A point above the scalp."""
        around, up = np.radians(around), np.radians(up)
        way = np.stack([np.sin(around) * np.cos(up), np.sin(up), np.cos(around) * np.cos(up)], -1)
        return self.centre + way * (self.figure.skull.cast(self.centre, way, 0.4) + np.asarray(out) * self.size)[..., None]

    def cap(self, thick=1.3, line=SHORT, rough=0.12, columns=20, top=0.0):
        """`top`: how much higher it is on the crown."""
        axis = Axis(self.centre, self.centre - (0, 0.1, 0))
        rises = np.array([90, 70, 54, 42, 31, 20, 9, -3, -16, -30, -50.0])
        begin = np.interp(np.abs(np.linspace(-180, 180, columns + 1)), *zip(*line))

        def out(place, share):
            inside = np.clip((rises[:, None] - begin[None]) / 12, -1, 1)
            bumps = 1 + rough * np.sin(share * 2 * np.pi * 7 + rises[:, None] / 9) * np.sin(share * 2 * np.pi * 4 + 1)
            high = thick + top * np.clip(rises[:, None] / 60, 0, 1)
            return (np.where(inside > 0, np.sqrt(np.maximum(inside, 0)) * bumps * high, inside * 1.4) - 0.1) * self.size
        self.skin.add(wrap(self.figure.skull, axis, [(0, 0, rise) for rise in rises], columns, start=0.5, out=out,
                           joints=(HEAD, NECK), paint=self.colour))
        return self

    def lock(self, points, widths, flat=0.4, side=(1, 0, 0), count=7, columns=5, joints=(HEAD,), paint=None):
        line = curve(points, count)
        widths = np.interp(np.linspace(0, 1, count), np.linspace(0, 1, len(widths)), widths) * self.size
        made = self.skin.add(tube(line, widths, columns, flat=flat, side=side, joints=joints, paint=paint or self.lock_paint))
        if paint is None:
            self.lock_paint = made  # they share a piece of the texture
        return self

    def over(self, around, up, to, hang=0.0, wide=2.0, out=1.0, away=0.0, turn=0.0, tip=0.15, joints=(HEAD,), count=7, flat=0.34,
             end=0.75):
        """A lock that lies on the scalp from `up` down to `to` (turning on its way) and then hangs free for some centimetres."""
        steps = np.linspace(0, 1, 5)
        points = [*self.scalp(around + turn * steps, up + (to - up) * steps, out * (0.4 + 0.6 * steps ** 0.6))]
        angle = np.radians(around + turn)
        ahead = np.array([np.sin(angle), 0, np.cos(angle)])
        for share in (0.5, 1.0) if hang else ():
            points.append(points[4] + (ahead * away * share ** 1.5 - np.array([0, hang * share, 0])) * self.size)
        return self.lock(points, [wide * 0.35, wide * 0.9, wide, wide * 0.95, wide * end, wide * tip], flat,
                         (np.cos(angle), 0, -np.sin(angle)), count, joints=joints)


# ---- Haircuts. Each returns cut(figure, skin)

def cropped(colour, line=SWEPT, thick=1.2, parting=1):
    """Short, combed over to one side."""
    def cut(figure, skin):
        hair = Cut(figure, skin, colour).cap(thick, line, top=0.7)
        for around, up, turn, wide in ((-40, 74, 46, 2.2), (-16, 74, 42, 2.3), (14, 74, 34, 2.3), (42, 72, 22, 2.0),
                                       (-62, 72, 26, 1.9)):
            hair.over(around * parting, up, 40 - abs(around + turn) * 0.3, wide=wide, turn=turn * parting, out=1.9)
    return cut


def shoulder_long(colour, length=14, line=SWEPT, thick=1.3, fringe=True, away=1.0):
    """Parted in the middle, down to the shoulders or further."""
    def cut(figure, skin):
        hair = Cut(figure, skin, colour).cap(thick, line, top=0.5)
        joints = (HEAD, NECK, CHEST) if length > 11 else (HEAD,)
        for side in (1, -1):
            for around, wide, more in ((66, 2.0, -2), (88, 2.6, -1), (113, 2.9, 0), (140, 3.1, 1), (166, 3.1, 1.5)):
                hair.over(side * around, 80, -14, length + more, wide, 1.7, away, joints=joints, tip=0.5, count=9, end=1.25)
            if fringe:
                hair.over(side * 10, 74, 24, 4, 2.2, 1.7, 0.4, side * 50, tip=0.2)
    return cut


def tied(colour, length=30, high=18, line=SWEPT, ring=gold, wide=2.8, braid=False):
    """Combed back into a tail or a plait."""
    def cut(figure, skin):
        hair = Cut(figure, skin, colour).cap(1.0, line, rough=0.05)
        start = hair.scalp(180, high, 0.2)
        cm = hair.size
        back = lambda out, down: start + np.array([0, -down, -out]) * cm
        points = [back(-0.5, 0), back(3.4, -0.8), back(5.4, 3.5), back(5.2, length * 0.5), back(3.4, length)]
        swell = 1 + 0.22 * np.cos(np.linspace(0, 2 * np.pi * 6, 13)) if braid else 1
        widths = np.interp(np.linspace(0, 1, 13), (0, 0.12, 0.4, 0.8, 1), (0.9, wide * 0.8, wide, wide * 0.8, 0.2)) * swell
        hair.lock(points, widths, 0.8, (1, 0, 0), 13, 7, (HEAD, NECK, CHEST))
        if ring:
            hair.lock([back(0.8, -0.4), back(2.6, -0.7)], [1.6, 1.6], 1, (1, 0, 0), 3, 8, paint=ring)
        for side in (1, -1):  # what escaped the comb
            hair.over(side * 30, 50, 4, 6, 0.9, 1.0, 0.2, side * 42, tip=0.1)
    return cut


def mane(colour, length=12, line=SHORT, thick=1.6, spikes=1.0):
    """Thick and wild."""
    def cut(figure, skin):
        hair = Cut(figure, skin, colour).cap(thick, line, 0.3, top=1.0)
        dice = np.random.default_rng(5)
        for around in (28, 58, 86, 112, 138, 164, -176, -150, -124, -98, -70, -42, -12):
            grow = 0.45 if abs(around) < 60 else 1.0
            up, sway = 80 + dice.uniform(-6, 6), dice.uniform(-14, 14)
            hair.over(around, up, 34 if abs(around) < 50 else 2,
                      length * grow * dice.uniform(0.7, 1.15) * (abs(around) > 50), 2.5, 2.2, 2.6 * spikes, sway,
                      joints=(HEAD, NECK, CHEST) if length > 11 else (HEAD,))
    return cut


def crest(colour, high=4.0, length=10, line=SHAVED):
    """Shaved at the sides, standing up or combed back on top."""
    def cut(figure, skin):
        hair = Cut(figure, skin, colour).cap(0.9, line, 0.05)
        for up, back in ((52, 0), (66, 0), (82, 0), (100, 0), (118, 0), (136, 0), (152, 0)):
            around, rise = (0, up) if up <= 90 else (180, 180 - up)
            root, tip = hair.scalp(around, rise, -0.4), hair.scalp(around, rise, high)
            tip = tip + np.array([0, 0.3 * high, -0.8 * high]) * hair.size
            hair.lock([root, (root + tip) / 2 + np.array([0, 0.5, 0.4]) * hair.size, tip], [1.9, 1.7, 0.2], 0.9, (1, 0, 0), 5)
        if length:
            hair.over(180, 30, -20, length, 2.2, 1.2, -1.5, joints=(HEAD, NECK, CHEST))
    return cut


def topknot(colour, length=16, line=SHAVED):
    """Shaved at the sides, the rest tied on the crown."""
    def cut(figure, skin):
        hair = Cut(figure, skin, colour).cap(1.0, line, 0.05)
        root, cm = hair.scalp(180, 66, 0.0), hair.size
        at = lambda up, back: root + np.array([0, up, -back]) * cm
        hair.lock([at(-0.5, -0.4), at(3.6, 1.2), at(5.0, 4.6), at(1.5, 7.6), at(5 - length, 8.2)],
                  [1.3, 1.5, 2.5, 2.2, 1.4, 0.2], 0.85, (1, 0, 0), 10, 7, (HEAD, NECK))
        hair.lock([at(0.4, 0.0), at(2.4, 0.7)], [1.75, 1.6], 1, (1, 0, 0), 3, 8, paint=gold)
    return cut


def wisps(colour, length=7, line=BALD, crown=False):
    """What is left to an old man."""
    def cut(figure, skin):
        hair = Cut(figure, skin, colour).cap(1.5, line, 0.3)
        for side in (1, -1):
            for around, up, wide in ((88, 18, 1.8), (108, 16, 2.2), (132, 14, 2.4), (160, 12, 2.4)):
                hair.over(side * around, up + 34, -16, length, wide, 1.9, 3.0, side * 6, tip=0.12)
        if crown:
            for around in (20, -30, 160, -150):
                hair.over(around, 84, 56, 0, 0.8, 2.4, turn=20)
    return cut


# ---- Beards, as part of the face: each returns beard(figure, skin)

def beard(colour, length=6, wide=1.0, braids=0, moustache=True):
    """Grows from the jaw; `wide`: how much of it, from the chin to the ears."""
    def grow(figure, skin):
        hair = Cut(figure, skin, colour, 60)
        below = lambda point, down, back=0.0: point + np.array([-point[0] * 0.35 * down / length, -down, -back]) * (1, hair.size,
                                                                                                                    hair.size)
        for around in (0, 15, -15, 30, -30, 46, -46, 62, -62):
            if abs(around) > 64 * wide:
                continue
            down = length * (1 - 0.011 * abs(around))
            root, chin = hair.scalp(np.array([around, around]), np.array([-33 - 0.05 * abs(around), -47 + 0.06 * abs(around)]),
                                    np.array([-0.2, 0.9]))
            hair.lock([root, chin, below(chin, down * 0.5), below(chin, down, 0.8)], [0.4, 1.6, 1.4, 0.15], 0.5,
                      (np.cos(np.radians(around)), 0, -np.sin(np.radians(around))), 6)
        for side in (1, -1)[:braids]:
            chin = hair.scalp(side * 10, -46, 0.9)
            twist = 0.95 * (1 + 0.25 * np.cos(np.linspace(0, 2 * np.pi * 5, 11))) * np.linspace(1, 0.7, 11)
            hair.lock([chin, below(chin, length * 0.7), below(chin, length * 1.5, 0.5)], twist, 0.9, (1, 0, 0), 11,
                      joints=(HEAD, NECK, CHEST))
            hair.lock([below(chin, length * 1.25, 0.3), below(chin, length * 1.4, 0.4)], [1.0, 1.0], 1, (1, 0, 0), 3, 6,
                      paint=gold)
        if moustache:
            for side in (1, -1):
                line = hair.scalp(side * np.array([1.5, 12, 22]), np.array([-21.5, -24.5, -33]), np.array([0.25, 0.55, 0.5]))
                hair.lock([*line, below(line[2], 1.2 + length * 0.2)], [0.6, 0.85, 0.7, 0.12], 0.6, (0, 1, 0), 6)
    return grow


def tusks(length=1.6):
    def grow(figure, skin):
        hair, ivory = Cut(figure, skin, "#E8DCC0"), lambda t: tone(t.light() + 0.1 - 0.25 * (1 - t.v), "#E8DCC0")
        at = lambda x, y, z: figure.at(HEAD) + np.array([x, y, z]) * hair.size
        for side in (1, -1):
            hair.lock([at(side * 1.9, 4.5, 8.2), at(side * 2.2, 5.2, 9.5), at(side * 2.15, 5.0 + length, 9.7)],
                      [0.45, 0.4, 0.05], 1, (1, 0, 0), 4, 5, paint=ivory)
    return grow

"""Painted faces. Places are in centimetres of the standard head, from the joint below the skull; x is half of the face."""

from dataclasses import dataclass

import numpy as np

from gen.drawing.paint import rgb, smooth
from gen.figures.fabric import mix, skin, tone
from gen.figures.skeleton import HEAD


@dataclass(frozen=True)
class Look:
    skin: str = "#D9A27C"
    hair: str = "#4A3020"
    eyes: str = "#4E7FA8"
    lips: str = "#B0604E"
    flush: float = 1.0
    stubble: float = 0.0
    brow: float = 1.0  # thickness
    brow_tilt: float = 0.0  # grim above 0
    lashes: float = 1.0
    age: float = 0.0
    scalp: float = 0.75  # how dark the hair's roots are
    eye_size: float = 1.0
    paint: object = None  # war paint: paint(x, y, z) -> (colour, cover)
    more: tuple = ()  # beards and tusks: grow(figure, skin)


# Soft spots that model the face: strength, x, y, half width, half height
FLUSHED = ((1, 4.1, 8.7, 1.7, 1.3), (0.8, 0, 8.6, 1.2, 0.9))
BRIGHT = ((1, 0, 10.6, 0.45, 2.0), (1, 0, 8.9, 0.5, 0.5), (0.5, 0, 1.9, 1.0, 0.5), (0.6, 0, 15.2, 3, 1.3),
          (0.6, 4.2, 9.8, 1.2, 0.6))
DARK = ((0.55, 1.25, 11.9, 0.7, 1.2), (0.35, 3.2, 12.6, 1.9, 0.55), (0.5, 0, 4.1, 1.3, 0.28), (0.35, 1.55, 8.6, 0.3, 0.8),
        (0.3, 0, 0.2, 3.5, 0.8))
NOSTRILS = ((0.85, 0.62, 7.68, 0.42, 0.2), (0.3, 0, 7.4, 1.1, 0.3))
OLD = ((0.4, 3.1, 10.2, 1.3, 0.2), (0.3, 3.0, 7.0, 0.4, 1.3))


def bump(x, y, across, down):
    """A soft spot: 1 in its middle."""
    return np.exp(-(x / across) ** 2 - (y / down) ** 2)


def painter(figure, look):
    def paint(t):
        face = _Face(t, figure, look)
        face.model()
        if look.age:
            face.wrinkles()
        if look.stubble:
            face.stubble()
        face.mouth()
        if look.paint:
            face.lay(*look.paint(face.x, face.y, face.z))
        across = face.x - 3.2 * figure.face.wide
        face.eye(across / 1.1 / look.eye_size, (face.y - 11.75) / look.eye_size)
        face.brow(across)
        face.scalp()
        return face.colour
    return paint


class _Face:
    """A face on its way. `front`: 1 where it looks ahead."""

    def __init__(self, t, figure, look):
        self.look, self.light = look, t.light()
        place = (t.point - figure.at(HEAD)) * (100 / figure.head_size)
        self.x, self.y, self.z = np.abs(place[..., 0]), place[..., 1], place[..., 2]
        self.front = smooth(0.5, 3.5, self.z) * smooth(-2.4, -1.2, self.y)
        self.hairs = t.noise(71, 0.0025, 0.012, 2)
        self.deep = tone(self.light * 0.5 + 0.05, look.skin, 0.25)
        self.colour = skin(look.skin)(t)

    def lay(self, colour, cover):
        colour = rgb(colour) if isinstance(colour, str) else colour
        self.colour = mix(self.colour, colour, np.clip(cover, 0, 1)[..., None])

    def spots(self, rows):
        return self.front * sum(strength * bump(self.x - x, self.y - y, wide, high) for strength, x, y, wide, high in rows)

    def model(self):
        self.lay("#B5482F", 0.2 * self.look.flush * self.spots(FLUSHED))
        self.lay(rgb(self.look.skin) * 1.16, 0.5 * self.spots(BRIGHT))
        self.lay(self.deep, self.spots(DARK))
        self.lay(self.deep * 0.7, self.spots(NOSTRILS))

    def wrinkles(self):
        brow = sum(bump(self.x, self.y - line - 0.05 * self.x ** 1.5, 3.2, 0.09) for line in (14.9, 15.7, 16.5))
        self.lay(self.deep, self.look.age * (self.spots(OLD) + 0.4 * self.front * brow))

    def stubble(self):
        jaw = smooth(7.6, 5.6, self.y - 0.5 * np.maximum(self.x - 3.5, 0)) * smooth(-2.0, 0.4, self.y)
        cover = np.maximum(jaw * (1 - bump(self.x, self.y - 5.5, 2.1, 0.75)), 0.8 * bump(self.x, self.y - 6.75, 2.6, 0.42))
        cover = cover * smooth(-3, 1, self.z) * (0.55 + 0.6 * self.hairs)
        self.lay(tone(self.light * 0.6, self.look.hair), self.look.stubble * cover)

    def mouth(self):
        x, lips = self.x, rgb(self.look.lips)
        up = self.y - (5.5 + 0.1 * np.cos(x * 2.4) + 0.05 * x)  # from where the lips meet
        bow = (0.55 - 0.16 * bump(x, 0, 0.35, 1)) * (1 - (x / 2.5) ** 2)
        end = self.front * smooth(2.35, 1.7, x)
        self.lay(lips * 0.82, 0.85 * end * smooth(-0.02, 0.06, up) * smooth(0, 0.12, bow - up))
        self.lay(lips * 1.05, 0.8 * end * smooth(0.02, -0.06, up) * smooth(0, 0.14, up + 0.62 * (1 - (x / 2.3) ** 2)))
        self.lay(np.minimum(lips * 1.5, 1), 0.4 * self.front * bump(x - 0.45, up + 0.3, 0.5, 0.11))
        self.lay(self.deep * 0.5, 0.9 * self.front * bump(0, up, 1, 0.085) * smooth(2.5, 2.1, x))

    def eye(self, x, y):
        """From the middle of the eye, outwards and up."""
        y = y - 0.09 * x  # the outer corner is higher
        shape = 1 - np.clip(np.abs((x - 0.05) / 1.62), 0, 1) ** 2.2
        upper, lower, open_here = 0.66 * shape, -0.46 * shape, self.front * (shape > 0)
        inside = open_here * smooth(-0.05, 0.05, upper - y) * smooth(-0.05, 0.05, y - lower)
        self.lay(self.deep, 0.5 * self.front * bump(x, y - 1.05, 1.7, 0.22))
        self.lay("#E9E1D6", inside)
        self.lay("#8E7468", inside * (0.75 * smooth(0.35, 0, upper - y) + 0.5 * smooth(1, 1.6, np.abs(x))))
        far, iris = np.hypot(x + 0.02, y - 0.08), rgb(self.look.eyes)
        self.lay(iris * 0.35, inside * smooth(0.66, 0.6, far))
        glowing = mix(iris * 0.75, np.minimum(iris * 1.5 + 0.1, 1), smooth(0.25, -0.5, y)[..., None])
        self.lay(glowing, inside * smooth(0.56, 0.5, far))
        self.lay("#0D0A0C", inside * smooth(0.3, 0.25, far))
        self.lay("#FFFFFF", inside * smooth(0.17, 0.11, np.hypot(x - 0.2, y - 0.32)))
        lash = smooth(0.17 * self.look.lashes + 0.05, 0.05, np.abs(y - upper - 0.02)) * smooth(1.9, 1.55, np.abs(x - 0.1))
        self.lay("#1A1014", 0.95 * open_here * lash)
        self.lay(self.deep * 0.6, 0.6 * open_here * smooth(0.11, 0.02, np.abs(y - lower + 0.02)) * smooth(1.7, 1.3, np.abs(x)))

    def brow(self, x):
        line = 13.75 + 0.16 * x - 0.13 * (x - 0.4) ** 2 + self.look.brow_tilt * 0.28 * (x + 0.6)
        thick = (0.44 - 0.09 * x) * self.look.brow
        cover = smooth(thick + 0.12, thick - 0.12, np.abs(self.y - line) * 1.5) * smooth(-2.05, -1.6, x) * smooth(2.35, 1.6, x)
        self.lay(rgb(self.look.hair) * 0.6, self.front * cover * (0.72 + 0.45 * self.hairs))

    def scalp(self):
        """The roots of the hair, where it grows."""
        forehead = smooth(-0.5, 0.7, self.y - 17.6 + 0.14 * self.x ** 1.6)
        behind = smooth(1, -1, self.z) * smooth(5, 8, self.y + 0.5 * self.z) * smooth(6.2, 7.4, self.x + np.maximum(-self.z, 0))
        self.lay(tone(self.light * 0.7, self.look.hair), self.look.scalp * np.maximum(forehead, behind))

"""Painted faces. Places are in centimetres of the standard head, from the joint below the skull; x is half of the face."""

from dataclasses import dataclass

import numpy as np

from gen.figures.fabric import mix, skin, tone
from gen.paint import rgb, smooth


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
    paint: object = None  # war paint: paint(side, x, y, z) -> (colour, cover)
    more: tuple = ()  # beards and tusks: grow(figure, skin)


def bump(x, y, across, down):
    """A soft spot: 1 in its middle."""
    return np.exp(-(x / across) ** 2 - (y / down) ** 2)


def painter(figure, look):
    scale, origin = 100 / figure.head_size, figure.at(14)
    wide = figure.face.wide

    def paint(t):
        p = (t.point - origin) * scale
        side, x, y, z = p[..., 0], np.abs(p[..., 0]), p[..., 1], p[..., 2]
        front = smooth(0.5, 3.5, z) * smooth(2.4, 1.2, -y)
        colour = skin(look.skin)(t)
        hairs = t.noise(71, 0.0025, 0.012, 2)

        def lay(what, cover):
            nonlocal colour
            what = rgb(what) if isinstance(what, str) else what
            colour = mix(colour, what, np.clip(cover, 0, 1)[..., None])

        deep = tone(t.light() * 0.5 + 0.05, look.skin, 0.25)
        flush, base = "#B5482F", rgb(look.skin)
        lay(flush, 0.2 * look.flush * front * (bump(x - 4.1, y - 8.7, 1.7, 1.3) + 0.8 * bump(x, y - 8.6, 1.2, 0.9)))
        lay(base * 1.16, 0.5 * front * (bump(x, y - 10.6, 0.45, 2.0) + bump(x, y - 8.9, 0.5, 0.5) + 0.5 * bump(x, y - 1.9, 1.0, 0.5)
                                        + 0.6 * bump(x, y - 15.2, 3, 1.3) + 0.6 * bump(x - 4.2, y - 9.8, 1.2, 0.6)))
        lay(deep, front * (0.55 * bump(x - 1.25, y - 11.9, 0.7, 1.2) + 0.35 * bump(x - 3.2, y - 12.6, 1.9, 0.55) + 0.5 * bump(x, y - 4.1, 1.3, 0.28)
                           + 0.35 * bump(x - 1.55, y - 8.6, 0.3, 0.8) + 0.3 * look.age * bump(x - 2.9 - 0.35 * (7.5 - y), y - 7, 0.22, 1.3)
                           + 0.4 * look.age * bump(x - 3.1, y - 10.2, 1.3, 0.2) + 0.3 * bump(x, y - 0.2, 3.5, 0.8)))
        lay(deep * 0.7, front * (0.85 * bump(x - 0.62, y - 7.68, 0.42, 0.2) + 0.3 * bump(x, y - 7.4, 1.1, 0.3)))
        if look.age:
            lines = sum(bump(x - 0.2, y - line - 0.05 * x ** 1.5, 3.2, 0.09) for line in (14.9, 15.7, 16.5))
            lay(deep, 0.4 * look.age * front * lines)
        if look.stubble:
            beard = smooth(7.6, 5.6, y + 0.25 * np.maximum(x - 3.5, 0) * -2) * smooth(-2.0, 0.4, y) * (1 - bump(x, y - 5.5, 2.1, 0.75))
            beard = np.maximum(beard, 0.8 * bump(x, y - 6.75, 2.6, 0.42)) * smooth(-3.0, 1.0, z)
            lay(tone(t.light() * 0.6, look.hair), look.stubble * beard * (0.55 + 0.6 * hairs))
        _mouth(lay, look, x, y, front, deep)
        if look.paint:
            lay(*look.paint(side, x, y, z))
        _eye(lay, look, (x - 3.2 * wide) / 1.1 / look.eye_size, (y - 11.75) / look.eye_size, front, deep)
        _brow(lay, look, x - 3.2 * wide, y, front, hairs)
        lay(tone(t.light() * 0.7, look.hair), look.scalp * _scalp(x, y, z))
        return colour
    return paint


def _mouth(lay, look, x, y, front, deep):
    line = 5.5 + 0.1 * np.cos(x * 2.4) + 0.05 * x
    end = smooth(2.35, 1.7, x)
    upper = smooth(line - 0.02, line + 0.06, y) * smooth(0, 0.12, line + (0.55 - 0.16 * bump(x, 0, 0.35, 1)) * (1 - (x / 2.5) ** 2) - y)
    lower = smooth(line + 0.02, line - 0.06, y) * smooth(0, 0.14, y - line + 0.62 * (1 - (x / 2.3) ** 2))
    lay(rgb(look.lips) * 0.82, 0.85 * front * end * upper)
    lay(rgb(look.lips) * 1.05, 0.8 * front * end * lower)
    lay(np.minimum(rgb(look.lips) * 1.5, 1), 0.4 * front * bump(x - 0.45, y - line + 0.3, 0.5, 0.11))
    lay(deep * 0.5, front * 0.9 * bump(0, y - line, 1, 0.085) * smooth(2.5, 2.1, x))


def _eye(lay, look, x, y, front, deep):
    """x from the middle of the eye, outwards."""
    shape = 1 - np.clip(np.abs((x - 0.05) / 1.62), 0, 1) ** 2.2
    y = y - 0.09 * x  # the outer corner is higher
    upper, lower = 0.66 * shape, -0.46 * shape
    inside = smooth(-0.05, 0.05, upper - y) * smooth(-0.05, 0.05, y - lower) * (shape > 0) * front
    lay(deep, 0.5 * front * bump(x, y - 1.05, 1.7, 0.22))
    lay("#E9E1D6", inside)
    lay("#8E7468", inside * (0.75 * smooth(0.35, 0.0, upper - y) + 0.5 * smooth(1.0, 1.6, np.abs(x))))
    far = np.hypot(x + 0.02, y - 0.08)
    iris = rgb(look.eyes)
    lay(iris * 0.35, inside * smooth(0.66, 0.6, far))
    lay(mix(iris * 0.75, np.minimum(iris * 1.5 + 0.1, 1), smooth(0.25, -0.5, y)[..., None]), inside * smooth(0.56, 0.5, far))
    lay("#0D0A0C", inside * smooth(0.3, 0.25, far))
    lay("#FFFFFF", inside * smooth(0.17, 0.11, np.hypot(x - 0.2, y - 0.32)))
    lash = np.abs(y - upper - 0.02)
    lay("#1A1014", front * (shape > -0.2) * smooth(0.17 * look.lashes + 0.05, 0.05, lash) * smooth(1.9, 1.55, np.abs(x - 0.1)) * 0.95)
    lay(deep * 0.6, front * 0.6 * smooth(0.11, 0.02, np.abs(y - lower + 0.02)) * smooth(1.7, 1.3, np.abs(x)) * (shape > 0))


def _brow(lay, look, x, y, front, hairs):
    line = 13.75 + 0.16 * x - 0.13 * (x - 0.4) ** 2 + look.brow_tilt * 0.28 * (x + 0.6)
    thick = (0.44 - 0.09 * x) * look.brow
    cover = smooth(thick + 0.12, thick - 0.12, np.abs(y - line) * 1.5) * smooth(-2.05, -1.6, x) * smooth(2.35, 1.6, x)
    lay(rgb(look.hair) * 0.6, front * cover * (0.72 + 0.45 * hairs))


def _scalp(x, y, z):
    """Where hair grows."""
    line = 17.6 - 0.14 * x ** 1.6  # the forehead
    behind = smooth(1.0, -1.0, z) * smooth(5, 8, y + 0.5 * z)
    return np.maximum(smooth(-0.5, 0.7, y - line), behind * smooth(6.2, 7.4, x + np.maximum(-z, 0)))

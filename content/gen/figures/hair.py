"""Hair: a cap that ends at the hairline, and locks."""

import numpy as np

from gen.figures.fabric import mix, tone
from gen.figures.patch import Axis, curve, tube, wrap
from gen.figures.skeleton import CHEST, HEAD, NECK
from gen.paint import rgb, smooth


def strands(colour, seed=40, shine=1.0):
    """Runs from the roots to the tips."""
    def paint(t):
        clumps = t.noise(seed, 0.018, 0.3, 2)
        fine = t.noise(seed + 1, 0.0035, 0.12, 2)
        ring = np.exp(-((t.normal[..., 1] - 0.55) / 0.22) ** 2)
        light = t.light(0.9) * 0.9 - 0.02 + 0.5 * (clumps - 0.5) + 0.34 * (fine - 0.5) + 0.2 * shine * ring * (0.4 + fine)
        return tone(light, colour, 0.35, 0.3)
    return paint


def cap(figure, skin, paint, thick=1.4, line=((0, 46), (35, 40), (62, 18), (84, -12), (96, -30), (112, -22), (150, -42), (180, -46)), columns=26,
        rough=0.0):
    """`line`: how high hair begins, in degrees as seen from the middle of the head, for each way round from the face."""
    size = figure.head_size
    axis = Axis(figure.at(HEAD) + np.array([0, 0.105, 0.0]) * size, figure.at(HEAD) + np.array([0, 0.0, 0.0]) * size)
    rises = np.array([90, 72, 58, 46, 36, 27, 18, 9, 0, -9, -18, -28, -38, -50.0])
    around = np.abs(np.linspace(-180, 180, columns + 1))
    begin = np.interp(around, *zip(*line))

    def out(place, share):
        inside = np.clip((rises[:, None] - begin[None]) / 13, -1, 1)
        bumps = 1 + rough * np.sin(share * 2 * np.pi * 7 + rises[:, None] / 9) * np.sin(share * 2 * np.pi * 4 + 1)
        return (np.where(inside > 0, np.sqrt(np.maximum(inside, 0)) * bumps, inside) * thick - 0.1) * size / 100
    return skin.add(wrap(figure.skull, axis, [(0, 0, rise) for rise in rises], columns, start=0.5, out=out, joints=(HEAD, NECK), paint=paint))


def lock(figure, skin, points, widths, paint, flat=0.45, side=(1, 0, 0), count=7, joints=(HEAD,), columns=6):
    """Through these points, in centimetres of the head."""
    size = figure.head_size / 100
    line = curve([figure.at(HEAD) + np.array(point) * size for point in points], count)
    return skin.add(tube(line, np.array(widths) * size, columns, flat=flat, side=side, joints=joints, paint=paint))

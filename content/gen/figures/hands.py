"""Hands: a palm with four fingers that lie loosely round what they may hold, and a thumb. Centimetres, at the wrist."""

import numpy as np

from gen.figures.patch import Axis, curve, tube, wrap
from gen.figures.skeleton import ELBOW_L, WRIST_L, on_side

# knuckle (ahead, down), lengths of the three parts, thickness
FINGERS = (((2.9, 8.5), (4.0, 2.6, 2.1), 1.02), ((0.95, 8.9), (4.4, 2.9, 2.2), 1.05), ((-0.95, 8.6), (4.1, 2.7, 2.1), 1.0),
           ((-2.7, 7.8), (3.2, 2.1, 1.9), 0.88))
CURL = (30, 72, 104)  # degrees from the palm's line


def add(figure, skin, paint, out=0.0):
    """`out`: the thickness of a glove."""
    grow, palm, finger, thumb = figure.skeleton.build.hands, paint, paint, paint
    for side in (1, -1):
        elbow, wrist = on_side(side, ELBOW_L, WRIST_L)
        at = lambda x, y, z: figure.at(wrist, side * x * grow, y * grow, z * grow)
        axis = Axis(figure.at(wrist, 0, 3, 0), at(0, -1, 0), at(-0.2, -9.6, 0), side=side)
        rings = [(0.0, out), (0.2, out), (0.4, out), (0.62, out), (0.86, out), (0.97, out - 0.004), (0.97, None)]
        palm = skin.add(wrap(figure.body.only(elbow, wrist), axis, rings, 9, joints=(elbow, wrist), paint=palm))
        for (ahead, down), lengths, thick in FINGERS:
            points = [(0.2, -down + 1.2, ahead)]
            for length, turn in zip((1.2, *lengths), (0, *np.radians(CURL))):
                last = points[-1]
                points.append((last[0] - np.sin(turn) * length, last[1] - np.cos(turn) * length, last[2] * 0.97))
            widths = np.array([0.9, 1, 0.95, 0.86, 0.62]) * thick * 0.01 * figure.size * grow + out
            finger = self_closing(skin, at, points, widths, (0, 0, 1), (wrist,), finger)
        points = [(-0.2, -2.0, 1.6), (-1.0, -4.2, 3.6), (-1.7, -6.6, 4.6), (-2.5, -8.9, 4.5)]
        thumb = self_closing(skin, at, points, np.array([1.5, 1.3, 1.08, 0.75]) * 0.01 * figure.size * grow + out, (0, 0, 1),
                             (wrist,), thumb)


def self_closing(skin, at, points, widths, side, joints, paint):
    """A tube with a round tip."""
    line = np.array([at(*point) for point in curve(points, 4)])
    line = np.vstack([line, line[-1] + (line[-1] - line[-2]) * 0.22])
    return skin.add(tube(line, [*np.interp(np.linspace(0, 1, 4), np.linspace(0, 1, len(widths)), widths), 0.0005], 5, side=side,
                         joints=joints, paint=paint))

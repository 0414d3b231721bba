"""Clothes. Lengths are centimetres of a man of 1.8 m; places run along the figure's axes (figure.py)."""

import numpy as np

from gen.drawing.paint import smooth
from gen.figures.fabric import gold, layers, leather, plain
from gen.figures.figure import AROUND_TRUNK
from gen.figures.patch import Axis, Patch, curve, tube, wrap
from gen.figures.sdf import Solid
from gen.figures.skeleton import (CHEST, COLLAR_L, HEAD, HIP_L, HIP_R, HIPS, KNEE_L, KNEE_R, SHOULDER_L, WAIST,
                                  on_side)


def shirt(figure, skin, paint, thick=1.1, neckline=46, bare=False, columns=24):
    """From the neck over the shoulders down to the waist. `neckline`: higher is closer to the neck."""
    cm = figure.size / 100
    over = [(0.115, thick * cm, rise) for rise in np.linspace(neckline, 4, 6)]
    down = [(place, thick * cm) for place in np.linspace(0.125, 0.7, 10)]
    edge = [(0.115, -0.8 * cm if bare else 0, neckline + 3)]
    figure.on_trunk(skin, [*edge, *over, *down], columns, paint, smooth=figure.body if bare else None)


def belt(figure, skin, paint, place=0.69, high=4.5, thick=2.2, buckle=gold, big=1.0, columns=22):
    cm, half = figure.size / 100, high / 2 / 64.5
    profile = ((-1, 0.5), (-1, thick * 0.8), (-0.8, thick), (0.8, thick), (1, thick * 0.8), (1, 0.5))
    made = figure.on_trunk(skin, [(place + half * up, out * cm) for up, out in profile], columns, paint, detail=0.8)
    if buckle:
        disc(figure, skin, made.points[2:4, columns // 2].mean(0) + (0, 0, 0.3 * cm), 0.72 * high * big, buckle, (HIPS, WAIST))


def disc(figure, skin, middle, half, paint, joints, columns=10):
    """A buckle or a boss: a shallow dome that looks ahead."""
    cm, angle = figure.size / 100, np.linspace(0, 2 * np.pi, columns + 1)[None]
    out, ahead = (np.array(rings)[:, None] * cm for rings in ((1, 0.93, 0.6, 0.001), (-0.4, 0.35, 0.6, 0.7)))
    points = np.stack(np.broadcast_arrays(out * half * np.cos(angle), out * half * np.sin(angle), ahead), -1) + middle
    skin.add(Patch(points, joints=joints, paint=paint, detail=1.6))


def skirt(figure, skin, paint, long=42, flare=1.0, wide=12.5, waves=9, deep=1.1, columns=30, open_front=0.0, points=0.0,
          lining=plain("#2A2028")):
    """Hangs from the belt over the thighs. `open_front`: the part of a turn that is missing in front; `points`: how deep
    its ragged hem is cut."""
    cm, build = figure.size / 100, figure.skeleton.build
    solid = Solid(figure.skeleton, 0.02 * figure.size)
    solid.limb(HIPS, (0, 3 * cm, 0), (0, -long * cm, -1.2 * cm), 0.8 * wide * cm * build.hips * build.trunk,
               (wide + 0.19 * long * flare) * cm * build.hips, (1.12, 1, 0.88))
    solid.core = figure.body.only(WAIST, HIPS, HIP_L, HIP_R)
    axis = Axis(figure.trunk()(0.7)[0], figure.at(HIPS, 0, -long, -0.5))
    ripple = lambda place, share: cm * np.clip(place * 1.5, 0, 1) * (deep * (1 + np.sin(share * 2 * np.pi * waves))
                                                                     + 0.6 * deep * np.sin(share * 2 * np.pi * (waves // 2) + 1))
    rings = [(place, (0.7 + 1.5 * min(place * 4, 1)) * cm) for place in np.linspace(0, 0.96, 8)]
    start = open_front / 2 if open_front else 0.5
    made = skin.add(wrap(solid, axis, rings, columns, start=start, turn=1 - open_front, out=ripple, paint=paint))
    lined(skin, ragged(made, points), lining if open_front else made)
    return made


def ragged(patch, deep=0.6):
    """Ends in points instead of a straight edge."""
    last = len(patch.points) - 1 - patch.inner
    for ring in range(last, len(patch.points)):
        patch.points[ring, 1::2] += (patch.points[last - 1, 1::2] - patch.points[last, 1::2]) * deep
    return patch


def lined(skin, patch, paint, thick=0.006):
    """Gives an open patch an inner side."""
    inside = patch.points - patch.normals * thick
    return skin.add(Patch(inside, -patch.normals, patch.closed, patch.joints, patch.soft, paint, 0.3))


def cloak(figure, skin, paint, lining, long=118, flare=1.0, turn=0.54, waves=7, high=2.4, columns=20):
    """From the shoulders down the back. As a part of a body it is worn only in the hall."""
    cm, w = figure.size / 100, figure.skeleton.build.shoulders
    solid = Solid(figure.skeleton, 0.02 * figure.size)
    solid.limb(CHEST, (0, 10 * cm, -3 * cm), (0, -long * cm, -14 * cm * flare), 15 * cm * w, 30 * cm * flare, (1.12, 1, 0.7))
    solid.core = figure.body.only(CHEST)
    axis = Axis(figure.at(CHEST, 0, 17, -1), figure.at(CHEST, 0, -long + 17, -8))
    ripple = lambda place, share: cm * np.clip(place * 2, 0, 1) * (1.6 * np.sin(share * 2 * np.pi * waves)
                                                                   + np.sin(share * 2 * np.pi * 3 + 2))
    rings = [(0.0, high * share * cm, rise) for rise, share in ((52, 0.6), (40, 0.9), (28, 1), (14, 1), (2, 1))]
    rings += [(place, high * cm) for place in np.linspace(0.06, 1, 10)]
    made = skin.add(wrap(solid, axis, rings, columns, start=0.5 - turn / 2, turn=turn, out=ripple, farthest=0.3 * figure.size * w,
                         joints=(CHEST, WAIST, HIPS, HIP_L, HIP_R, KNEE_L, KNEE_R), soft=0.09, paint=paint))
    inside = lined(skin, made, lining)
    made.festive = inside.festive = True


def pauldrons(figure, skin, paint, thick=3.0, down=0.16, plates=2, columns=11, sides=(1, -1)):
    """Shells over the shoulders, one above the other."""
    cm = figure.size / 100
    for side in sides:
        joints = on_side(side, COLLAR_L, SHOULDER_L)
        last = None
        for plate in range(plates):
            out, low = (thick - 0.9 * plate) * cm, down * (1 + 0.55 * plate)
            rings = [(0.02, out, rise) for rise in (90, 55, 20)] + [(low * 0.5, out), (low, out * 1.04), (low, out - 1.2 * cm)]
            last = skin.add(wrap(figure.body.only(joints[1]), figure.arm(side), rings, columns, start=-0.25,
                                 joints=joints, paint=last or paint, soft=0.03))
        paint = last


def bracers(figure, skin, paint, start=0.6, end=0.97, thick=1.0, columns=10):
    middle, rim, cm = (start + end) / 2, 1.3 * thick, figure.size / 100
    rings = ((start, 0.2), (start, rim), (start + 0.04, thick), (middle, thick), (end - 0.04, thick), (end, rim), (end, 0.2))
    figure.on_arms(skin, [(place, out * cm) for place, out in rings], columns, paint)


def boots(figure, skin, paint, top=0.14, cuff=1.8, thick=0.9, columns=10):
    """`top`: 0 at the knee, 0.7 at the ankle."""
    cm = figure.size / 100
    shaft = [(top, 0.3 * cm), (top, cuff * cm), (top + 0.02, cuff * 1.1 * cm), (top + 0.08, cuff * cm), (top + 0.09, thick * cm)]
    places = [place for place in (0.36, 0.54, 0.62, 0.69, 0.76, 0.86, 1) if place > top + 0.1]
    toes = [(1, thick * 0.9 * cm, -32), (1, thick * 0.8 * cm, -64), (1, thick * 0.7 * cm, -89)]
    sole = lambda t: smooth(0.019, 0.015, t.y / figure.size)
    figure.on_feet(skin, [*shaft, *((place, thick * cm) for place in places), *toes], columns,
                   layers(paint, (sole, leather("#2A1C16", 33))))


def trousers(figure, skin, paint, thick=0.6, end=0.64, columns=11):
    """They end within the boots."""
    cm = figure.size / 100
    rings = [(0, thick * cm, 60), (0, thick * cm, 30), *((place, thick * cm) for place in np.linspace(0, end - 0.06, 9))]
    figure.on_legs(skin, [*rings, (end, -0.6 * cm)], columns, paint)


def strap(figure, skin, paint, points, width=3.0, thick=0.5, count=22):
    """A band that lies on the body through these points of (joint, x, y, z): they need only be near its surface."""
    cm = figure.size / 100
    line = curve([figure.at(*point) for point in points], count)
    for _ in range(3):
        line = line - figure.body.outward(line) * (figure.body.distance(line) - (thick + 0.9) * cm)[:, None]
    normal = figure.body.outward(line)
    along = np.gradient(line, axis=0)
    across = np.cross(normal, along)
    across *= width * cm / 2 / np.linalg.norm(across, axis=-1, keepdims=True)
    low = normal * thick * cm
    points = np.stack([line - across - low * 2, line - across, line + across, line + across - low * 2], 1)
    skin.add(Patch(points, closed=False, joints=AROUND_TRUNK, paint=paint, detail=0.8))


def collar(figure, skin, paint, thick=3.5, rises=(62, 50, 36, 20, 6), columns=22, edge=0.9, drop=0.0):
    """Fur, a scarf or a short cape round the neck and the shoulders."""
    cm = figure.size / 100
    swell = np.maximum(np.sin(np.linspace(0.25, 1, len(rises)) * np.pi * 0.62), edge * 1.15 / thick)
    rings = [(0.115, -0.6 * cm, rises[0] + 4)] + [(0.115, thick * cm * s, rise) for rise, s in zip(rises, swell)]
    if drop:
        rings += [(0.115 + drop * share, thick * cm) for share in (0.4, 1)]
        rings.append((0.115 + drop, thick * 0.3 * cm))
    else:
        rings.append((0.115, edge * cm, rises[-1] - 6))
    return figure.on_trunk(skin, rings, columns, paint, inner=1)


def panel(figure, skin, paint, over, long=50, width=20, behind=False, lift=1.2, lining=plain("#2A1E1C")):
    """A strip of cloth that hangs from the belt in front or behind, over a skirt."""
    cm, side = figure.size / 100, -1 if behind else 1
    down, across = np.linspace(0, 1, 8)[:, None], np.linspace(-1, 1, 7)[None]
    start = figure.at(HIPS, 0, 5, 0)
    points = start + np.stack(np.broadcast_arrays(across * width / 2 * cm * (1 + 0.12 * down), -down * long * cm,
                                                  0 * across * down), -1)
    rows = over.points[:over.points.shape[0] - over.inner]
    middle = np.abs(rows[..., 0]) < width * 0.55 * cm
    far = np.maximum.accumulate(np.where(middle & (rows[..., 2] * side > 0), rows[..., 2] * side, 0).max(1))
    hull = np.interp(-points[:, 0, 1], -rows[..., 1].mean(1), far)[:, None] + lift * cm
    points[..., 2] = side * (hull - 0.05 * width * cm * across ** 2 + 0.7 * cm * np.sin(across * 5 + 1) * down)
    made = skin.add(Patch(points, closed=False, paint=paint))
    if (made.normals[..., 2].mean() > 0) == behind:
        made.normals = -made.normals
    lined(skin, made, lining)


def pouch(figure, skin, paint, over, place, high=7, width=6.5):
    """Hangs from the belt on a skirt; `place`: how far round it, 0.5 in front of one that is closed."""
    cm, column = figure.size / 100, round(place * (over.points.shape[1] - 1))
    start = over.points[0, column] + over.normals[1, column] * (1, 0, 1) * 3 * cm
    line = [start + np.array([0, 1 - down, 0]) * cm for down in np.linspace(0, high, 5)]
    side = np.cross((0, 1, 0), over.normals[1, column])
    skin.add(tube(line, np.array([0.1, 0.9, 1, 0.95, 0.1]) * width / 2 * cm, 8, flat=0.5, side=side, joints=(HIPS,),
                  paint=paint))


def hat(figure, into, profile, paint, columns=16):
    """Turned round the head: rows of height and radius in centimetres, from the crown down."""
    high, radius = (np.array(column)[:, None] * figure.head_size / 100 for column in zip(*profile))
    angle = np.linspace(0, 2 * np.pi, columns + 1)[None]
    depth = 1.12 * radius * np.cos(angle)
    points = np.stack(np.broadcast_arrays(radius * np.sin(angle), high + 0.12 * depth, depth - 0.006), -1)
    return into.add(Patch(points + figure.at(HEAD), joints=(HEAD,), paint=paint))

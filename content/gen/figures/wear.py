"""Clothes. Lengths are centimetres of a man of 1.8 m; places run along the figure's axes (figure.py)."""

import numpy as np

from gen.figures.fabric import gold, plain
from gen.figures.flesh import Solid
from gen.figures.patch import Axis, Patch, curve, tube, wrap
from gen.figures.skeleton import CHEST, COLLAR_L, HIP_L, HIPS, KNEE_L, NECK, SHOULDER_L, WAIST

ABOVE = (HIPS, WAIST, CHEST, NECK, COLLAR_L, COLLAR_L + 5, HIP_L, HIP_L + 4)


def shirt(figure, skin, paint, thick=1.1, neckline=46, end=0.7, bare=False, columns=24, solid=None, **more):
    """From the neck over the shoulders down to the waist. `neckline`: higher is closer to the neck."""
    cm = figure.size / 100
    over = [(0.115, thick * cm, rise) for rise in np.linspace(neckline, 4, 6)]
    down = [(place, thick * cm) for place in np.linspace(0.125, end, 10)]
    edge = [] if bare else [(0.115, 0, neckline + 2)]
    return figure.on_trunk(skin, [*edge, *over, *down], columns, paint, joints=ABOVE, smooth=figure.body if bare else None,
                           solid=solid, **more)


def belt(figure, skin, paint, place=0.69, high=4.5, thick=2.2, buckle=gold, big=1.0, columns=22):
    cm, half = figure.size / 100, high / 2 / 64.5
    profile = ((-1, 0.5), (-1, thick * 0.8), (-0.8, thick), (0.8, thick), (1, thick * 0.8), (1, 0.5))
    made = figure.on_trunk(skin, [(place + half * up, out * cm) for up, out in profile], columns, paint, detail=0.8)
    if buckle:
        middle = made.points[2:4, columns // 2].mean(0) + [0, 0, 0.3 * cm]
        disc(figure, skin, middle, (0, 0, 1), (high * 0.72 * big, high * 0.72 * big), buckle, (HIPS, WAIST))
    return made


def disc(figure, skin, middle, ahead, half, paint, joints, bulge=0.35, columns=10):
    """A buckle, boss or brooch: a shallow dome."""
    cm = figure.size / 100
    ahead = np.array(ahead, float) / np.linalg.norm(ahead)
    side = np.cross((0, 1, 0), ahead)
    side /= np.linalg.norm(side)
    up = np.cross(ahead, side)
    angle = np.linspace(0, 2 * np.pi, columns + 1)[None, :, None]
    radii, heights = (np.array(v)[:, None, None] * cm for v in ((1, 0.93, 0.6, 0.001), (-0.4, bulge, bulge + 0.25, bulge + 0.35)))
    points = middle + radii * (side * np.cos(angle) * half[0] + up * np.sin(angle) * half[1]) + ahead * heights
    return skin.add(Patch(points, joints=joints, paint=paint, detail=1.6))


def skirt(figure, skin, paint, long=42, flare=1.0, top=0.0, wide=12.5, waves=9, deep=1.1, columns=36, open_front=0.0):
    """Hangs from the belt over the thighs, lined at its hem. `open_front`: the part of a turn that is missing in front."""
    cm, build = figure.size / 100, figure.skeleton.build
    end = -long * cm
    solid = Solid(figure.skeleton, 0.02).limb(HIPS, (0, 0.03, 0), (0, end, -0.012), wide * cm * build.hips * build.trunk,
                                              (wide + 0.19 * long * flare) * cm * build.hips, (1.12, 1, 0.88))
    if long < 60:
        solid.core = figure.body.only(HIP_L, HIP_L + 4)
    axis = Axis(figure.at(HIPS, 0, 7 + top, 0), figure.at(HIPS, 0, -long, -0.5))
    ripple = lambda place, share: cm * np.clip(place * 1.5, 0, 1) * (deep * np.sin(share * 2 * np.pi * waves)
                                                                     + 0.6 * deep * np.sin(share * 2 * np.pi * (waves // 2) + 1))
    rings = [*((place, 0.012 if place else 0.006) for place in np.linspace(0, 0.95, 8)), (0.95, -0.002), (0.7, -0.03)]
    turn = 1 - open_front
    return skin.add(wrap(solid, axis, rings, columns, start=0.5 if not open_front else open_front / 2, turn=turn, out=ripple, paint=paint))


def lined(skin, patch, paint, thick=0.006):
    """Gives an open patch an inner side."""
    return skin.add(Patch(patch.points - patch.normals * thick, -patch.normals, patch.closed, patch.joints, patch.soft, paint, 0.3))


def cloak(figure, skin, paint, lining, long=118, flare=1.0, turn=0.56, waves=7, high=3.0, columns=22):
    """From the shoulders down the back; only for those who wait in the hall."""
    cm, w = figure.size / 100, figure.skeleton.build.shoulders
    solid = Solid(figure.skeleton, 0.02)
    solid.limb(CHEST, (-0.1 * w * figure.size, 0.17, -0.03), (0.1 * w * figure.size, 0.17, -0.03), 0.115 * figure.size, wide=(1, 1, 1.1))
    solid.limb(CHEST, (0, 0.12, -0.03), (0, -long * cm, -0.14 * flare), 0.17 * w * figure.size, 0.3 * flare * figure.size, (1.12, 1, 0.7))
    axis = Axis(figure.at(CHEST, 0, 17, -1), figure.at(CHEST, 0, -long + 17, -8))
    ripple = lambda place, share: cm * np.clip(place * 2, 0, 1) * (1.6 * np.sin(share * 2 * np.pi * waves) + 1.0 * np.sin(share * 2 * np.pi * 3 + 2))
    rings = [(0.0, high * cm, 50), (0.0, high * cm, 28), (0.02, high * cm, 8), *((place, high * cm) for place in np.linspace(0.07, 1, 10))]
    made = skin.add(wrap(solid, axis, rings, columns, start=0.5 - turn / 2, turn=turn, out=ripple,
                         joints=(CHEST, WAIST, HIPS, HIP_L, HIP_L + 4, KNEE_L, KNEE_L + 4), soft=0.09, paint=paint))
    inside = lined(skin, made, lining)
    made.festive = inside.festive = True
    return made


def pauldrons(figure, skin, paint, thick=3.0, down=0.16, plates=2, columns=14, sides=(1, -1), lift=0.0):
    """Shells over the shoulders, one above the other."""
    cm = figure.size / 100
    for side in sides:
        shoulder = SHOULDER_L + 5 * (side > 0)
        last = None
        for plate in range(plates):
            out, low = (thick + lift - 0.9 * plate) * cm, down * (1 + 0.55 * plate)
            rings = [(0.02, out, rise) for rise in (90, 60, 35, 15)] + [(low * 0.6, out), (low, out * 1.04), (low, out - 1.2 * cm)]
            last = skin.add(wrap(figure.body.only(shoulder), figure.arm(side), rings, columns, start=-0.25, joints=(shoulder - 1, shoulder),
                                 paint=last or paint, soft=0.03))
        paint = last


def bracers(figure, skin, paint, start=0.6, end=0.97, thick=1.0, columns=12):
    cm = figure.size / 100
    figure.on_arms(skin, [(start, 0.2 * cm), (start, thick * 1.3 * cm), (start + 0.03, thick * 1.3 * cm), (start + 0.05, thick * cm),
                          ((start + end) / 2, thick * cm), (end - 0.05, thick * cm), (end - 0.03, thick * 1.25 * cm), (end, thick * 1.25 * cm),
                          (end, 0.2 * cm)], columns, paint)


def boots(figure, skin, paint, top=0.14, cuff=1.8, thick=0.9, columns=14, sole=True):
    """`top`: 0 at the knee, 0.7 at the ankle."""
    cm = figure.size / 100
    shaft = [(top, 0.3 * cm), (top, cuff * cm), (top + 0.02, cuff * 1.1 * cm), (top + 0.08, cuff * cm), (top + 0.09, thick * cm)]
    places = [place for place in (0.3, 0.42, 0.5, 0.57, 0.63, 0.69, 0.75, 0.81, 0.87, 0.93, 1) if place > top + 0.1]
    toes = [(1, thick * 0.9 * cm, -30), (1, thick * 0.8 * cm, -60), (1, thick * 0.7 * cm, -89)]
    figure.on_feet(skin, [*shaft, *((place, thick * cm) for place in places), *toes], columns, paint)


def trousers(figure, skin, paint, thick=0.7, end=0.72, columns=14):
    cm = figure.size / 100
    figure.on_legs(skin, [(0, thick * cm, 60), (0, thick * cm, 30), *((place, thick * cm) for place in np.linspace(0, end, 10))], columns, paint)


def strap(figure, skin, paint, points, width=3.0, thick=0.5, joints=ABOVE, count=12):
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
    return skin.add(Patch(points, closed=False, joints=joints, paint=paint, detail=0.8))


def collar(figure, skin, paint, thick=3.5, rises=(62, 50, 36, 20, 6), columns=22, edge=0.5, drop=0.0):
    """Fur, a scarf or a short cape round the neck and the shoulders."""
    cm = figure.size / 100
    swell = np.sin(np.linspace(0.25, 1, len(rises)) * np.pi * 0.62)
    rings = [(0.115, edge * cm, rises[0] + 4)] + [(0.115, thick * cm * s, rise) for rise, s in zip(rises, swell)]
    if drop:
        rings += [(0.115 + drop * share, thick * cm) for share in (0.4, 1)]
        rings.append((0.115 + drop, thick * 0.3 * cm))
    else:
        rings.append((0.115, edge * cm, rises[-1] - 6))
    return figure.on_trunk(skin, rings, columns, paint, joints=ABOVE)


def panel(figure, skin, paint, long=50, width=20, behind=False, lift=2.5, lining=plain("#2A1E1C")):
    """A strip of cloth that hangs from the belt in front or behind."""
    cm, side = figure.size / 100, -1 if behind else 1
    down, across = np.linspace(0, 1, 8)[:, None], np.linspace(-1, 1, 7)[None]
    start = figure.at(HIPS, 0, 2, 0)
    probe = figure.body.only(HIPS, HIP_L, HIP_L + 4)
    origins = start + np.stack(np.broadcast_arrays(across * width / 2 * cm * (1 + 0.12 * down), -down * long * cm, 0 * across * down), -1)
    hull = np.array([probe.cast(row * (1, 1, 0), np.array([0, 0, side * 1.0]), 0.3).max() for row in origins])
    hull = np.maximum.accumulate(hull) + (lift + 1.5 * down[:, 0] ** 2) * cm
    points = origins.copy()
    points[..., 2] = side * (hull[:, None] - 0.05 * width * cm * across ** 2 + 0.7 * cm * np.sin(across * 5 + 1) * down)
    made = skin.add(Patch(points, closed=False, paint=paint))
    if (made.normals[..., 2].mean() > 0) == behind:
        made.normals = -made.normals
    lined(skin, made, lining)
    return made

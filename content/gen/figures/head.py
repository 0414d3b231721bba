"""Heads: a skull with a face. Measures are those of a man whose head is 23.5 cm high, from the joint below the skull."""

from dataclasses import dataclass

import numpy as np

from gen.figures.fabric import skin as plain_skin
from gen.figures.face import painter
from gen.figures.patch import Axis, curve, tube, wrap
from gen.figures.sdf import Solid
from gen.figures.skeleton import CHEST, HEAD, NECK
from gen.figures.texture import Skin


@dataclass(frozen=True)
class Face:
    """Proportions, as factors."""
    wide: float = 1.0
    jaw: float = 1.0
    chin: float = 1.0
    brow: float = 1.0
    nose: float = 1.0
    nose_wide: float = 1.0
    cheeks: float = 1.0
    lips: float = 1.0
    full: float = 0.3  # cheeks between bone and jaw


def skull(skeleton, face):
    size, w, j = skeleton.size * skeleton.build.head, face.wide, face.jaw
    solid, core, hollows = (Solid(skeleton, blend * size) for blend in (0.0055, 0.013, 0.004))
    solid.core, solid.hollows = core, hollows

    def adder(put):
        def add(start, end, radius, end_radius=None, wide=(1, 1, 1)):
            grown = lambda v: tuple(x * size for x in v)
            put(HEAD, grown(start), grown(end), radius * size, None if end_radius is None else end_radius * size, wide)
        return add

    bone, bones, feature, features = (adder(put) for put in (core.limb, core.both, solid.limb, solid.both))
    bone((0, 0.152, -0.02), (0, 0.152, 0.008), 0.071, 0.069, (0.98 * w, 1.1, 1))
    bone((0, 0.12, 0.018), (0, 0.06, 0.026), 0.056 * w, 0.042 * j, (1.03, 1, 0.98))
    bone((0, 0.08, -0.03), (0, -0.11, -0.022), 0.038, 0.052)
    bones((0.046 * j, 0.085, -0.004), (0.04 * j, 0.046, 0.012), 0.013, 0.015)
    bones((0.037 * j, 0.046, 0.014), (0.011 * j, 0.0225, 0.058), 0.014, 0.013)
    bone((-0.007 * j, 0.021, 0.0635), (0.007 * j, 0.021, 0.0635), 0.0135 * face.chin, wide=(1.2, 1, 1))
    bones((0.034 * w, 0.094, 0.057), (0.052 * w, 0.104, 0.024), 0.01 * face.cheeks, 0.009)
    bones((0.036 * w, 0.074, 0.044), (0.043 * w, 0.078, 0.022), 0.016 * face.full, 0.016 * face.full)
    bones((0.008, 0.1345, 0.078), (0.045 * w, 0.1365, 0.053), 0.006 * face.brow, 0.006 * face.brow)
    bone((0, 0.058, 0.062), (0, 0.046, 0.06), 0.021, wide=(1.3, 0.95, 1))
    features((0.0305 * w, 0.1165, 0.0655), (0.0335 * w, 0.1165, 0.0645), 0.0145)
    feature((0, 0.131, 0.08), (0, 0.09, 0.096 + 0.006 * face.nose), 0.0068, 0.0092)
    feature((0, 0.0845, 0.093 + 0.011 * face.nose), (0, 0.083, 0.088), 0.0102 * face.nose_wide ** 0.6)
    features((0.009 * face.nose_wide, 0.0815, 0.0945), (0.0105, 0.0815, 0.082), 0.0072 * face.nose_wide)
    features((0.002, 0.0605, 0.0905), (0.021, 0.0565, 0.08), 0.0046 * face.lips, 0.0028)
    features((0.0, 0.0508, 0.089), (0.017, 0.054, 0.081), 0.0058 * face.lips, 0.003)
    adder(hollows.both)((0.027 * w, 0.119, 0.1), (0.037 * w, 0.119, 0.093), 0.0165)
    return solid


def face_skin(figure, look, pointed=0.0):
    """The head's skin down into the collar, and the ears."""
    size, skin = figure.head_size, Skin(384)
    axis = Axis(figure.at(HEAD) + np.array([0, 0.105, 0.012]) * size, figure.at(HEAD) + np.array([0, -0.07, -0.012]) * size)
    rises = np.interp(np.linspace(0, 1, 18), (0, 0.2, 0.35, 0.8, 1), (90, 45, 28, -28, -52))
    rings = [*((0, 0, rise) for rise in rises), (0.5, 0, -25), (0.72, 0, -8), (1, 0, 0)]
    paint = painter(figure, look)
    skin.add(wrap(figure.skull, axis, rings, 24, start=0.5, spread=_dense_in_front, joints=(HEAD, NECK, CHEST), paint=paint,
                  detail=1.7))
    ear = plain_skin(look.skin)
    for side in (1, -1):
        at = lambda x, y, z: figure.at(HEAD) + np.array([side * x, y, z]) * size / 100
        top = np.array([8.7, 13.6, -1.6]) + np.array([1.6, 2.6, -3.4]) * pointed
        line = curve([(6.7, 7.7, 0.3), (7.3, 9.0, 0.0), (8.0, 11.0, -0.6), (8.5, 12.7, -1.2), top], 7)
        widths = np.array([0.6, 1.0, 1.35, 1.6, 1.65 - 0.15 * pointed, 1.2 - 0.4 * pointed, 0.1]) * size / 100
        ear = skin.add(tube([at(*p) for p in line], widths, 6, flat=0.3, side=(side * 0.55, 0.1, -1), joints=(HEAD,), paint=ear,
                            detail=0.8))
    for grow in look.more:
        grow(figure, skin)
    return skin


def _dense_in_front(share):
    """Half of the columns see the front third."""
    away = np.abs(2 * share - 1)
    return 0.5 + np.sign(2 * share - 1) * (away + away ** 2.2) / 4

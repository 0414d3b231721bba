"""Signed distance fields of solids that blend smoothly: bones get flesh, and clothes find the body below them."""

import numpy as np

from gen.drawing.paint import smooth
from gen.figures.rotations import unit
from gen.figures.skeleton import (ANKLE_L, CHEST, ELBOW_L, HEAD, HIP_L, HIP_R, HIPS, KNEE_L, NECK, SHOULDER_L, TOES_L,
                                  WAIST, WRIST_L, on_side)


class Solid:
    """Tapered limbs, each at a joint. `wide` = (x, y, z) stretches one across: (1, 1, 0.6) is flat from front to back."""

    def __init__(self, skeleton, blend=0.02):
        self.skeleton, self.blend = skeleton, blend
        self.joints, self.to_local, self.ends, self.radii = [], [], [], []
        self.core = self.hollows = None  # solids that are blended into this one, or cut out of it

    def limb(self, joint, start, end, radius, end_radius=None, wide=(1, 1, 1)):
        rotations, places = self.skeleton.bound
        start, end, wide = (np.array(v, float) for v in (start, end, wide))
        squeeze = rotations[joint].T / wide[:, None]
        offset = -squeeze @ places[joint] - start / wide
        self.joints.append(joint)
        self.to_local.append(np.hstack([squeeze, offset[:, None]]))
        self.ends.append((end - start) / wide)
        self.radii.append((radius, radius if end_radius is None else end_radius))
        return self

    def both(self, joint, start, end, radius, end_radius=None, wide=(1, 1, 1)):
        """The same on both sides: the joint is the left one, the points are given as on the right."""
        right, = on_side(1, joint)
        mirror = np.array([-1, 1, 1])
        self.limb(right, start, end, radius, end_radius, wide)
        return self.limb(joint, np.array(start) * mirror, np.array(end) * mirror, radius, end_radius, wide)

    def only(self, *joints):
        """The flesh of these joints alone."""
        part = Solid(self.skeleton, self.blend)
        for row, joint in enumerate(self.joints):
            if joint in joints:
                for name in ("joints", "to_local", "ends", "radii"):
                    getattr(part, name).append(getattr(self, name)[row])
        return part

    def parts(self, points):
        """Distance of each point to each limb: (limbs, points). Exact on the surface, close to it elsewhere."""
        flat = np.asarray(points, np.float32).reshape(-1, 3)
        to_local = np.array(self.to_local, np.float32)
        at = flat @ to_local[:, :, :3].transpose(0, 2, 1) + to_local[:, None, :, 3]
        ends, radii = np.array(self.ends, np.float32)[:, None], np.array(self.radii, np.float32)
        share = np.clip((at * ends).sum(-1) / np.maximum((ends * ends).sum(-1), 1e-9), 0, 1)
        at -= share[..., None] * ends
        length = np.sqrt((at * at).sum(-1)) + 1e-6
        slope = np.linalg.norm((at / length[..., None]) @ to_local[:, :, :3], axis=-1) + 1e-3
        return (length - radii[:, :1] - share * (radii[:, 1:] - radii[:, :1])) / slope

    def distance(self, points):
        near = self.parts(points)
        if self.core:
            near = np.vstack([near, self.core.distance(np.reshape(points, (1, -1, 3)))])
        joined = -self.blend * np.log(np.exp(np.clip(-near / self.blend, -60, 60)).sum(0))
        if self.hollows:
            cut = -self.hollows.distance(np.reshape(points, (-1, 3)))
            joined = self.blend * np.log(np.exp(joined / self.blend) + np.exp(np.clip(cut / self.blend, -60, 60)))
        return joined.reshape(np.shape(points)[:-1])

    def outward(self, points, step=0.004):
        """The direction in which the surface looks."""
        moved = np.asarray(points)[..., None, :] + np.vstack([np.eye(3), -np.eye(3)]) * step
        near = self.distance(moved)
        return unit(near[..., :3] - near[..., 3:])

    def cast(self, origins, directions, farthest=0.6):
        """How far it is from inside the solid to its surface."""
        origins, directions = np.broadcast_arrays(origins, directions)
        along = np.zeros(directions.shape[:-1])
        for _ in range(18):
            step = -self.distance(origins + directions * along[..., None])
            along = np.clip(along + step, 0, farthest)
            if np.abs(step).max() < 1e-3:
                break
        return along

    def ambient_occlusion(self, points, normals, reach=0.22):
        """1 where light comes from everywhere, 0 where none gets in."""
        closed, weight = 0.0, 0.0
        for step, share in ((0.1, 1.0), (0.3, 0.8), (1.0, 0.5)):
            high = reach * step
            closed = closed + share * np.clip(1 - self.distance(points + normals * high) / high, 0, 1)
            weight += share
        return 1 - closed / weight

    def weights(self, points, joints, soft=0.025):
        """The four joints that move each point most, and their weights, by whose flesh is nearest."""
        near, own = self.parts(points), np.array(self.joints)
        joints = (*joints, *(-1 for _ in range(4 - len(joints))))
        far = np.full(near.shape[1], 9.0)
        by_joint = np.stack([near[own == joint].min(0) if (own == joint).any() else far for joint in joints], -1)
        weights = np.exp(-(by_joint - by_joint.min(-1, keepdims=True)) / soft)
        first = np.argsort(-weights, -1)[:, :4]
        kept = np.take_along_axis(weights, first, -1)
        kept = np.where(kept < 0.03, 0, kept)
        return np.maximum(np.array(joints)[first], 0), kept / kept.sum(-1, keepdims=True)


def hanging(skeleton, points):
    """The same for cloth that hangs round the legs: each side goes with its leg, the lower the more."""
    size, (_, places) = skeleton.size, skeleton.bound
    right = smooth(-0.08 * size, 0.08 * size, points[:, 0])
    leg = smooth(places[HIPS][1] + 0.03 * size, places[HIP_L][1] - 0.16 * size, points[:, 1]) * 0.96
    knee = 0.55 * smooth(places[KNEE_L][1] + 0.02 * size, places[KNEE_L][1] - 0.3 * size, points[:, 1])
    thigh = leg * (1 - knee * 0.3)
    weights = np.stack([1 - leg + leg * knee * 0.3, thigh * right, thigh * (1 - right), 0 * leg], -1)
    return np.tile([HIPS, HIP_R, HIP_L, 0], (len(points), 1)), weights


def body(skeleton):
    """A naked figure."""
    b, s = skeleton.build, skeleton.size
    solid, m, t, l = Solid(skeleton, 0.016 * s), b.muscle, b.trunk, b.limbs
    w = b.shoulders

    def add(joint, start, end, radius, end_radius=None, wide=(1, 1, 1), put=None):
        scaled = lambda v: tuple(x * s for x in v)
        (put or solid.limb)(joint, scaled(start), scaled(end), radius * s, None if end_radius is None else end_radius * s, wide)

    pair = lambda *row, **more: add(*row, **more, put=solid.both)
    arm, fore, thigh, shin = (np.linalg.norm(skeleton.offsets[j]) / s for j in (ELBOW_L, WRIST_L, KNEE_L, ANKLE_L))
    # trunk: rib cage, chest, back, waist, hips
    add(CHEST, (0, 0.03, 0), (0, 0.09, -0.005), 0.118 * t, 0.105 * t, (1.32 * w, 1.15, 0.92))
    pair(CHEST, (0.07 * w, 0.075, 0.055 * t), (0.085 * w, 0.085, 0.05 * t), 0.048 + 0.016 * m, wide=(1.35, 1, 0.85))
    pair(CHEST, (0.1 * w, 0.07, -0.055), (0.07 * w, -0.08, -0.035), 0.058 + 0.012 * m, 0.04)
    pair(CHEST, (0.02, 0.222, -0.018), (0.15 * w, 0.18, -0.02), 0.034 + 0.014 * m, 0.046 + 0.012 * m)
    if b.bust:
        pair(CHEST, (0.066, 0.045, 0.075 * t), (0.072, 0.025, 0.088 * t), 0.054 * b.bust, 0.05 * b.bust)
    add(WAIST, (0, -0.01, 0.002), (0, 0.09, 0), 0.098 * t * b.waist, 0.1 * t * b.waist, (1.24, 1, 0.92))
    if b.belly:
        add(WAIST, (0, 0.0, 0.05), (0, 0.05, 0.045), 0.11 * b.belly, 0.1 * b.belly, (1.1, 1, 0.9))
    add(HIPS, (0, 0.0, 0), (0, -0.055, -0.004), 0.105 * t, 0.098 * t, (1.38 * b.hips, 1, 0.94))
    pair(HIPS, (0.062 * b.hips, -0.075, -0.042), (0.07 * b.hips, -0.06, -0.045), 0.076 * t * b.hips)
    # neck
    add(NECK, (0, -0.04, -0.004), (0, 0.1, 0.012), 0.053 * l * b.neck ** 0.3, 0.05 * l)
    add(HEAD, (0, 0.15 * b.head, -0.01), (0, 0.06 * b.head, 0.03), 0.074 * b.head, 0.045 * b.head)
    # arms
    pair(SHOULDER_L, (0.002, -0.01, 0), (0.004, -0.06, 0), 0.05 * l + 0.014 * m, 0.046 * l + 0.008 * m)
    pair(SHOULDER_L, (0, -0.05, 0), (0, -arm, 0), 0.042 * l, 0.036 * l)
    pair(SHOULDER_L, (0, -0.12, 0.014), (0, -0.2, 0.012), 0.034 * l + 0.012 * m, 0.03 * l + 0.01 * m)
    pair(ELBOW_L, (0, 0.005, 0), (0, -fore, 0), 0.037 * l, 0.026 * l, (0.95, 1, 1.06))
    pair(ELBOW_L, (0.004, -0.055, 0.004), (0.002, -0.11, 0.002), 0.038 * l + 0.007 * m, 0.034 * l)
    h = b.hands
    pair(WRIST_L, (0, -0.01, 0), (0, -0.03 * h, 0.002), 0.025 * l, 0.0175 * h, (0.9, 1, 1.25))
    pair(WRIST_L, (0, -0.035 * h, 0.004 * h), (0, -0.078 * h, 0), 0.0155 * h, 0.014 * h, (1, 1, 2.6))
    # legs
    pair(HIP_L, (0.004, 0.0, 0), (0, -thigh, 0), 0.087 * l, 0.053 * l, (0.96, 1, 1.02))
    pair(HIP_L, (0.012, -0.12, 0.018), (0.006, -0.26, 0.012), 0.07 * l + 0.008 * m, 0.058 * l)
    pair(KNEE_L, (0, 0.0, 0.004), (0, -shin, 0), 0.05 * l, 0.033 * l)
    pair(KNEE_L, (0.003, -0.09, -0.02), (0.002, -0.17, -0.016), 0.047 * l + 0.007 * m, 0.038 * l)
    # feet
    f = b.feet
    pair(ANKLE_L, (0, -0.035, -0.035), (0, -0.045, 0.09 * f), 0.036 * f, 0.038 * f, (1.0, 0.9, 1))
    pair(ANKLE_L, (0, 0.0, 0), (0.004, -0.035, 0.085 * f), 0.034 * f, 0.03 * f)
    pair(TOES_L, (0.004, 0.012, -0.02), (-0.002, 0.004, 0.035 * f), 0.034 * f, 0.024 * f, (1.25, 0.8, 1))
    return solid

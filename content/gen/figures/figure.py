"""A figure: a skeleton with flesh, and the five skins that dress it: head, hair, upper and lower body, hands, feet."""

import numpy as np

from gen.figures import head, sdf
from gen.figures.patch import Axis, wrap
from gen.figures.skeleton import (ANKLE_L, CHEST, COLLAR_L, COLLAR_R, ELBOW_L, HIP_L, HIP_R, HIPS, KNEE_L, NECK,
                                  SHOULDER_L, TOES_L, WAIST, WRIST_L, Skeleton, on_side)
from gen.figures.texture import Skin

TRUNK = (HIPS, WAIST, CHEST)
AROUND_TRUNK = (*TRUNK, NECK, COLLAR_L, COLLAR_R, HIP_L, HIP_R)  # what moves its skin
SIDES = (1, -1)  # right, left; what is painted for the right serves both


class Figure:
    def __init__(self, build, face=head.Face()):
        self.skeleton, self.size, self.face = Skeleton(build), build.height / 1.8, face
        self.body, self.skull = sdf.body(self.skeleton), head.skull(self.skeleton, face)
        self.head_size = self.size * build.head
        self.skins = {"upper": Skin(), "lower": Skin(), "hands": Skin(256), "feet": Skin(256), "face00": Skin(256)}

    def at(self, joint, *offset):
        """A point near a joint, in centimetres of a man of 1.8 m."""
        return self.skeleton.to_world(joint, np.array(offset or (0, 0, 0)) * self.size / 100)

    # ---- Axes

    def trunk(self):
        """From the pit of the neck (0) by the chest (0.4) and the waist (0.66) to below the hips (1)."""
        return Axis(self.at(NECK, 0, 2, 0), self.at(CHEST, 0, 4, 0), self.at(WAIST, 0, 2, 0), self.at(HIPS),
                    self.at(HIPS, 0, -12, 0))

    def arm(self, side):
        """From the shoulder (0) by the elbow (0.53) to the wrist (1)."""
        return Axis(*map(self.at, on_side(side, SHOULDER_L, ELBOW_L, WRIST_L)), side=side)

    def leg(self, side):
        """From the hip (0) by the knee (0.5) to the ankle (1)."""
        return Axis(*map(self.at, on_side(side, HIP_L, KNEE_L, ANKLE_L)), side=side)

    def foot(self, side):
        """From the knee (0) by the ankle (0.7) to the toes (1); the rings turn with the foot."""
        knee, ankle, toes = on_side(side, KNEE_L, ANKLE_L, TOES_L)
        pivot = self.at(ankle, 0, 7, 8.5 * self.skeleton.build.feet)
        angles = np.array([0, 20, 40, 58, 75, 90])
        reach = np.interp(angles, (0, 40, 58, 90), (0.085, 0.105, 0.117, 0.125)) * self.size
        fronts = np.stack([0 * angles, np.sin(np.radians(angles)), np.cos(np.radians(angles))], -1)
        points = [self.at(knee, 0, -1, 0), self.at(knee, 0, -20, -1), *(pivot - fronts * reach[:, None]),
                  self.at(toes, 0, 0.5, 1)]
        return Axis(*points, side=side, fronts=[fronts[0], fronts[0], *fronts, fronts[-1]])

    # ---- Skins

    def on_arms(self, skin, rings, columns, paint, solid=None, **more):
        """The same on both arms."""
        self._twice(skin, (COLLAR_L, SHOULDER_L, ELBOW_L, WRIST_L), self.arm, rings, columns, paint, solid=solid, **more)

    def on_legs(self, skin, rings, columns, paint, **more):
        self._twice(skin, (HIP_L, KNEE_L, ANKLE_L), self.leg, rings, columns, paint, **more)

    def on_feet(self, skin, rings, columns, paint, **more):
        self._twice(skin, (KNEE_L, ANKLE_L, TOES_L), self.foot, rings, columns, paint, start=0.5, **more)

    def _twice(self, skin, joints, axis, rings, columns, paint, solid=None, start=-0.25, **more):
        for side in SIDES:
            joints_here = on_side(side, *joints)
            paint = skin.add(wrap(solid or self.body.only(*joints_here), axis(side), rings, columns, start=start,
                                  joints=joints_here, paint=paint, **more))

    def on_trunk(self, skin, rings, columns, paint, solid=None, joints=AROUND_TRUNK, **more):
        return skin.add(wrap(solid or self.body.only(*TRUNK, NECK), self.trunk(), rings, columns, start=0.5, joints=joints,
                             paint=paint, **more))

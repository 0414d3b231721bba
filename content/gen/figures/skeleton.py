"""The 23 joints of everybody. All of them stand upright when the arms hang: x right, y up, z forward, thumbs too.

A weapon's grip lies at the hand's joint and points along z; a shield lies on the outside of the left elbow's joint.
"""

from dataclasses import dataclass

import numpy as np

from gen.figures.rotations import apply, euler

(HIPS, WAIST, CHEST, COLLAR_L, SHOULDER_L, ELBOW_L, WRIST_L, HAND_L, COLLAR_R, SHOULDER_R, ELBOW_R, WRIST_R, HAND_R,
 NECK, HEAD, HIP_L, KNEE_L, ANKLE_L, TOES_L, HIP_R, KNEE_R, ANKLE_R, TOES_R) = range(23)
PARENTS = [-1, 0, 1, 2, 3, 4, 5, 6, 2, 8, 9, 10, 11, 2, 13, 0, 15, 16, 17, 0, 19, 20, 21]
TWINS = {COLLAR_L: COLLAR_R, SHOULDER_L: SHOULDER_R, ELBOW_L: ELBOW_R, WRIST_L: WRIST_R, HAND_L: HAND_R,
         HIP_L: HIP_R, KNEE_L: KNEE_R, ANKLE_L: ANKLE_R, TOES_L: TOES_R}


def on_side(side, *joints):
    """Joints that are named as on the left, where they are on this side: 1 is the right one, -1 the left one."""
    return tuple(TWINS.get(joint, joint) if side > 0 else joint for joint in joints)

HANGING = {joint for side in (1, -1) for joint in on_side(side, ELBOW_L, WRIST_L, HAND_L, KNEE_L, ANKLE_L, TOES_L)}


@dataclass(frozen=True)
class Build:
    """Proportions, as factors of those of a grown man of 1.8 m."""
    height: float = 1.8
    legs: float = 1.0
    shoulders: float = 1.0  # width
    hips: float = 1.0
    arms: float = 1.0
    head: float = 1.0
    neck: float = 1.0
    limbs: float = 1.0  # thickness
    trunk: float = 1.0
    waist: float = 1.0
    muscle: float = 0.5
    bust: float = 0.0
    belly: float = 0.0
    hands: float = 1.0
    feet: float = 1.0


class Skeleton:
    def __init__(self, build):
        self.build, self.size = build, build.height / 1.8
        legs, arms, neck = 0.92 * build.legs, build.arms, 0.075 * build.neck
        hips = legs + 0.05
        trunk = 1.475 - 0.97 + 0.92 * (1 - build.legs)
        at = lambda share: hips + trunk * share
        side = lambda s: [(s * 0.03, at(0.89), -0.01), (s * 0.185 * build.shoulders, at(0.91), -0.02),
                          (0, -0.285 * arms, 0), (0, -0.25 * arms, 0),
                          (s * -0.022 * build.hands, -0.088 * build.hands, 0.004)]
        leg = lambda s: [(s * 0.092 * build.hips, legs, 0), (0, -0.425 * legs / 0.92, 0), (0, -0.41 * legs / 0.92, 0),
                         (0, -0.062, 0.125 * build.feet)]
        chains = [(0, hips, 0), (0, at(0.2), 0), (0, at(0.53), -0.005), *side(-1), *side(1), (0, at(1), -0.022),
                  (0, at(1) + neck, 0.004), *leg(-1), *leg(1)]
        whole = np.array(chains, float) * self.size
        self.offsets = whole.copy()  # from the parent's joint
        for joint, parent in enumerate(PARENTS):
            if parent >= 0 and joint not in HANGING:
                self.offsets[joint] = whole[joint] - whole[parent]
        self.bound = self.place({SHOULDER_L: euler(z=-38), SHOULDER_R: euler(z=38), ELBOW_L: euler(x=-14), ELBOW_R: euler(x=-14),
                                 HIP_L: euler(z=-5), HIP_R: euler(z=5), ANKLE_L: euler(z=5), ANKLE_R: euler(z=-5)})

    def place(self, turns, hips=None):
        """Where all joints are: rotations and points, for turns against the parent (or rows of them, one a moment)."""
        rotations, points = [], []
        for joint, parent in enumerate(PARENTS):
            own = turns.get(joint, np.eye(3))
            if parent < 0:
                rotations.append(own)
                points.append(self.offsets[0] if hips is None else hips)
            else:
                rotations.append(rotations[parent] @ own)
                points.append(points[parent] + apply(rotations[parent], self.offsets[joint]))
        return rotations, points

    def to_world(self, joint, points):
        """Points given at a joint, where they are in the pose that the body is modelled in."""
        rotations, places = self.bound
        return np.asarray(points, float) @ rotations[joint].T + places[joint]

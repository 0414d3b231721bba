"""Walking and running on two legs. A foot that is down moves back just as fast as the client moves the figure."""

from typing import NamedTuple

import numpy as np

from gen.figures.moves import full, pose

MOMENTS = 32


class Gait(NamedTuple):
    """Centimetres and degrees, for a man of 1.8 m."""
    speed: float  # a second; below 0 it goes backwards
    seconds: float  # for two steps
    stride: float  # how far a foot moves while it is down
    lift: float
    lean: float
    bounce: float  # below 0 the hips are highest over the standing foot, above 0 in flight
    arms: float
    elbows: float
    low: float


STROLL = Gait(speed=150, seconds=1.0, stride=84, lift=8, lean=3, bounce=-2, arms=20, elbows=20, low=5)
MARCH = Gait(speed=300, seconds=0.74, stride=90, lift=17, lean=9, bounce=1.8, arms=30, elbows=56, low=7)
JOG = Gait(speed=400, seconds=0.68, stride=90, lift=24, lean=14, bounce=3, arms=36, elbows=74, low=7)
SPRINT = Gait(speed=650, seconds=0.62, stride=96, lift=34, lean=22, bounce=4, arms=50, elbows=84, low=7)
BACKWARD = Gait(speed=-300, seconds=0.62, stride=80, lift=13, lean=-2, bounce=1.6, arms=20, elbows=56, low=7)


def _foot(gait, time, standing, stride):
    """Place and tilt of a foot that lands at time 0 and is down for the share `standing`."""
    swing = max(time - standing, 0) / (1 - standing)
    beyond = 0.2 * (1 - standing) / standing * swing * (1 - swing) * (1 - 2 * swing)  # it leaves and lands moving back
    ahead = 0.5 - time / standing if time < standing else swing * swing * (3 - 2 * swing) - 0.5 - 3 * beyond
    push = 26 + 0.8 * gait.lift
    tilt = np.interp(time, (0, 0.2 * standing, 0.6 * standing, standing, 0.75 * standing + 0.25, 0.9, 1),
                     (-12, 0, 0, 0.7 * push, 1.2 * push, -4, -12))
    heel = 13 * np.sin(np.radians(max(tilt, 0)))
    toes = max(tilt, 0) * max(1 - 4 * swing, 0)
    return (gait.lift * np.sin(np.pi * swing ** 0.6) + heel, stride * (ahead - 0.08)), (tilt, 4, toes)


def two_steps(gait, s, build):
    """The length of the loop in seconds, and its keys. Short legs take quicker steps. The right foot lands at 0."""
    size = build.height / 1.8
    seconds, stride = gait.seconds * (size * build.legs) ** 0.7, gait.stride * build.legs
    standing, way = stride * size / (abs(gait.speed) * seconds), np.sign(gait.speed)
    keys = []
    for moment in np.arange(MOMENTS) / MOMENTS:
        feet, angle = {}, 2 * np.pi * moment * way
        for letter, half in (("r", 0), ("l", 0.5)):
            place, feet["step_" + letter] = _foot(gait, (moment * way + half) % 1, standing, stride)
            feet["foot_" + letter] = (0.3 * s.apart - 1, *place)
        swing, side = np.cos(angle + np.pi * (0.5 - standing)), s.swing * np.sin(angle)
        sink, lean = np.cos(2 * angle - 2 * np.pi * standing), gait.lean
        keys.append((moment, full(feet, pose(
            f"hips {1.2 * side} {-gait.low - gait.bounce * sink}, turn {0.5 * lean} {-8 * swing} {-2.5 * side}, "
            f"waist {0.3 * lean} {6 * swing} {2 * side}, "
            f"chest {0.3 * lean + 0.6 * s.hunch + sink} {11 * swing} {side}, "
            f"neck {-0.3 * lean} {-4 * swing}, head {-0.5 * lean - 0.5 * s.hunch - sink} {-4 * swing}, wrists 0 -34, "
            f"arm_r {-gait.arms * swing} {0.9 * s.arms} 4, elbow_r {gait.elbows - 0.35 * gait.arms * swing} 6, "
            f"arm_l {gait.arms * swing} {0.9 * s.arms} 4, elbow_l {gait.elbows + 0.35 * gait.arms * swing} 6"))))
    return seconds, keys

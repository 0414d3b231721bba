"""What figures do: the movements of those who play, and the three of those who wait in the hall."""

import re
from dataclasses import dataclass
from typing import NamedTuple

from gen.figures import fighting, gaits
from gen.figures.moves import full, pose


@dataclass(frozen=True)
class Style:
    """How somebody carries himself: centimetres and degrees."""
    apart: float = 4  # how far the feet stand outside the hips
    arms: float = 13  # away from the body
    elbows: float = 20
    hunch: float = 0
    swing: float = 1.0  # of the hips
    weight: float = 2.4  # on the right leg


class Clip(NamedTuple):
    name: str  # begins with its number
    seconds: float
    loops: bool
    keys: list  # (share of the time, pose)
    strike: float = 0  # the share of the time at which a blow lands


# What is added to standing at ease ("base") or "ready" to fight; those without either stand for themselves.
POSES = {name: pose(text) for name, text in {
    "ready": "hips -1 -8 0, turn 4 22, waist 3 -6, chest 3 -6, head 0 -10, "
             "foot_r 9 0 -19, foot_l 4 0 20, step_r 0 28, step_l 0 4",
    "hurt": "hips 0 -3 -7, turn -8 14, chest 14 10 4, head 14 -8 6, arm_r 24 8, arm_l 34 6, elbow_r 40, elbow_l 50",
    "falling": "hips 0 -30 -14, turn -34 8, chest -10, head -16, arm_r 40 50, arm_l 50 44, feet 4 0 18, steps -9 10",
    "down": "hips 0 -82 -20, turn -86, neck -6 14, arm_r -6 48 -80, arm_l -4 36 -76, elbow_r 24, elbow_l 40, "
            "foot_r 14 4 62, foot_l 10 4 66, step_r -66 30, step_l -66 24",
    "thud": "hips 0 3",
    "kneel": "hips 0 -36 -2, turn 18, chest 12, arms 30",
    "sit": "hips 0 -72 -6, turn -14, waist 12, chest 8, head -6, arms 34 18, elbows 44, "
           "foot_r 16 0 22, foot_l 16 0 24, steps 0 38",
    "call": "chest -6, head -8, arm_r 96 14, elbow_r 38, arm_l 60 26, elbow_l 60, wrist_r 0 -20",
    "raised": "hips 0 1, chest -12, head -18, arm_r 142 22, elbow_r 12, arm_l 104 36, elbow_l 60, wrist_r 0 -46",
    "cast": "chest 8, arm_r 88 6, elbow_r 6, arm_l 80 10, elbow_l 22, wrists 0 -40",
    "winded": "hips 0 -7 -8, turn 12, chest 22, head 12, arms 26 4, elbows 56",
    "reeling": "hips 3 -3 -6, turn -6 -16 -5, chest -14 -14, head -18 -16, arm_r 10 34, arm_l 40 22, elbows 30",
    "kneeling": "hips 0 -39 6, turn 8, chest 16, head 24, feet 0 9 -38, steps 70",
    "prone": "hips 0 -78 26, turn 82, head -10 60, arm_r 4 70 -84, elbow_r 50, arm_l 0 16 -84, "
             "foot_r 8 7 -66, foot_l 4 7 -66, steps 140",
    "gather": "hips 0 -5 -3, turn 0 22, chest 6 20, head 4 -34, arm_r -14 8 30, elbow_r 84, "
              "arm_l 34 -14 40, elbow_l 76",
    "skyward": "hips 0 2, chest -14, head -24, arms 150 20, elbows -6, wrist_r 0 -44",
    "pressed": "hips 0 -16 4, turn 14, chest 16, head -16, arms 46 24, elbows -8, wrists -40",
    "praying": "chest 5, head 18, arms 26 -6 44, elbows 92",
    "blessing": "hips 0 1, chest -9, head -12, arms 44 44 -30, elbows 6",
    "bowing": "hips 0 -2 -7, turn 20, waist 10, chest 12, head 10, arm_r 44 -4 60, elbow_r 80, arm_l -10",
    "cheer": "hips 0 2, chest -9 -8, head -14, arm_r 164 8, elbow_r -8, wrist_r 0 -46, arm_l -10 8, elbow_l 50",
    "braced": "hips 0 -10, chest 12, head 10, arms 56 -8 50, elbows 92",
    "knee": "hips -5 2 6, turn 0 -14, foot_r -4 44 40, step_r 10 -10, chest 4",
    "kick": "hips -6 4 10, turn -18 -30, chest 8, head 6 24, foot_r -8 78 104, step_r -40 -20",
    "wave": "chest 0 4 2, head 0 6 4, arm_r 30 96, elbow_r 70",
    "sway": "elbow_r 0 26",
    "crouch": "hips 0 -9, chest 20, head 10",
    "roar": "hips 0 -6, chest -16, head -18, arms 10 52, elbows 62, foot_r 8 0 -4, foot_l 8 0 6",
    "proud": "hips -2.4 1.2 7, turn 0 5 2, chest -7 -4, head 2, "
             "arm_r 40 12 62, elbow_r 104, wrist_r 0 10, foot_r 0 0 9, foot_l 0 0 4",
    "bow": "waist 7, chest 10, head 12",
    "look": "chest -2 -4, head -4 -9",
    "presenting": "elbow_r 0 -34, wrist_r 0 -6, elbow_l 8 -26",  # so that weapons are seen from the side
    "glance": "hips -0.5, head 1 5 1",
}.items()}

ACTIONS = """
4_struck      0.5          0 base, 0.3 base+hurt, 1 base
8_dead        1.7          0 base, 0.3 base+falling, 0.62 down+thud, 0.72 down, 0.8 down, 1 down
11_sitdown    1.1          0 base, 0.45 base+kneel, 1 sit
13_standup    1.0          0 sit, 0.5 base+kneel, 1 base
16_spell      1.4          0 base, 0.45 base+call, 0.75 base+raised, 1 base+raised
17_release    0.8   0.35   0 base+raised, 0.35 ready+cast, 0.6 ready+cast, 1 base
18_gather     1.4          0 base, 0.3 base+gather, 0.65 base+gather+thud, 1 base+gather
19_hurl       0.8   0.3    0 base+gather, 0.3 ready+cast, 0.6 ready+cast, 1 base
20_summon     1.4          0 base, 0.25 base+crouch, 0.6 base+skyward, 1 base+skyward
21_bring      0.9   0.35   0 base+skyward, 0.12 base+skyward+thud, 0.35 base+pressed, 0.62 base+pressed, 1 base
22_pray       1.4          0 base, 0.35 base+praying, 0.7 base+praying+bow, 1 base+praying
23_bless      0.9   0.35   0 base+praying, 0.35 base+blessing, 0.65 base+blessing, 1 base
5_winded      0.55         0 base, 0.25 base+winded, 1 base
6_reeling     0.6          0 base, 0.25 base+reeling, 1 base
9_collapse    1.9          0 base, 0.14 base+reeling, 0.4 base+kneeling, 0.52 base+kneeling+bow, 0.74 prone,
                           0.8 prone+thud, 0.88 prone, 1 prone
105_bow       1.9          0 base, 0.35 base+bowing, 0.62 base+bowing, 1 base
106_cheer     1.6          0 base, 0.2 base+crouch, 0.4 base+cheer, 0.55 base+cheer+sway, 0.72 base+cheer, 1 base
108_brace     1.5          0 base, 0.3 base+braced, 0.48 base+braced, 0.6 base+roar, 0.78 base+roar, 1 base
104_greeting  1.9          0 base, 0.25 base+wave, 0.4 base+wave+sway, 0.55 base+wave, 0.7 base+wave+sway, 1 base
107_warcry    1.6          0 base, 0.25 base+crouch, 0.45 base+roar, 0.75 base+roar, 1 base
"""
SELECTED = "1_selected 2.0 0 base, 0.3 base+proud, 0.52 base+proud+bow, 0.78 base+proud, 1 base+proud"


def stance(s):
    """At ease: most of the weight on the right leg, the left foot ahead and turned out."""
    h, w = s.hunch, s.swing
    return full(pose(
        f"hips {s.weight * w} -1.3, turn 0 -5 {-2.6 * w}, waist {0.4 * h} 3 {3.2 * w}, chest {0.6 * h - 1} 4 {1.2 * w}, "
        f"neck {4 - 0.3 * h}, head {-5 - 0.6 * h} 1 {-1.4 * w}, arm_r {-4 - 0.5 * h} {s.arms} 8, wrists 4 -24, "
        f"arm_l {5 - 0.5 * h} {s.arms + 2} 10, elbow_r {s.elbows} 10, elbow_l {s.elbows + 5} 4, "
        f"foot_r {0.7 * s.apart} 0 -3, foot_l {s.apart + 1.5} 0 5, step_r 0 9, step_l 0 24"))


def breath(base, deep=1.0):
    """One slow breath, in and out."""
    full_in = full(base, pose(f"hips 0.25 0.35, waist {-0.6 * deep}, chest {-1.9 * deep} 0.6, neck {1.2 * deep}, head 0.8 0.8, "
                              f"collars {2.2 * deep}, arms 0.6 1.2, elbows -1.4"))
    return [(0, base), (0.42, full_in), (0.55, full(full_in, pose("head 0 0.6")))]


def _lines(text):
    """A line that ends in a comma goes on in the next."""
    return re.sub(r",\n +", ", ", text).strip().splitlines()


def _action(line, known):
    head, *rest = line.split(", ")
    name, seconds, *strike, start, first = head.split()
    keys = [(float(time), full(*(known[part] for part in sum_.split("+")))) for time, sum_ in
            ((start, first), *(key.split() for key in rest))]
    return Clip(name, float(seconds), False, keys, float(*strike))


def _known(s):
    return {**POSES, "base": stance(s)}


def _fighting(s):
    known = {**POSES, **fighting.POSES}
    ready = full(POSES["ready"], pose(f"chest {0.5 * s.hunch}, head {-0.5 * s.hunch}"))
    for name, hands in fighting.STANCES.items():
        yield Clip(name, 2.0, True, breath(full(ready, *(known[part] for part in hands.split("+"))), 1.2))
    for line in _lines(fighting.BLOWS):
        blow = _action(line, known)
        yield blow._replace(keys=[(time, full(ready, key)) for time, key in blow.keys])


def _going(name, gait, s, build):
    seconds, keys = gaits.two_steps(gait, s, build)
    return Clip(name, seconds, True, keys)


def playing(s, build):
    """Everything that a hero does."""
    known = _known(s)
    return [
        Clip("0_basic", 3.6, True, breath(known["base"])), _going("1_walk", gaits.MARCH, s, build),
        _going("2_run", gaits.SPRINT, s, build), _going("3_backward", gaits.BACKWARD, s, build),
        Clip("12_sitting", 3.6, True, breath(full(POSES["sit"]), 0.8)), *_fighting(s),
        *(_action(line, known) for line in _lines(ACTIONS))]


def serving(s, build):
    """What those do whom the server moves, under the names that the client asks them for."""
    known, own = _known(s), {clip.name: clip for clip in playing(s, build)}
    idle = [*breath(known["base"]), (0.8, full(known["base"], POSES["look"]))]
    hanging = full(known["base"], pose("grip_r 27 -57 6, grip_l 27 -57 8"))
    at_ease = lambda clip: [(0, hanging), *clip.keys[1:-1], (1, hanging)]
    # Their chest appears half a metre ahead of where they stood, so they are thrown back.
    thrown = [(time, full(key, pose(f"hips 0 0 {-78 * min(time / 0.62, 1)}, feet 0 0 {-78 * min(time / 0.62, 1)}")))
              for time, key in own["8_dead"].keys]
    blows = {"4_attack0": own["87_punch"], "5_attack1": own["88_kick"]}
    return [Clip("0_basic", 4.4, True, idle), _going("1_walk", gaits.STROLL, s, build),
            _going("2_run", gaits.JOG, s, build),
            *(Clip(name, 1.3 * clip.seconds, False, at_ease(clip)) for name, clip in blows.items()),
            Clip("10_dead0", own["8_dead"].seconds, False, thrown)]


def waiting(s):
    """The three of the hall: looking up, stepping out to play, and standing there."""
    known = _known(s)
    base = known["base"] = full(known["base"], POSES["presenting"])
    return [Clip("0_preselect", 3.2, True, breath(full(base, POSES["look"]))), _action(SELECTED, known),
            Clip("2_dummy", 4.2, True, [*breath(base), (0.8, full(base, POSES["glance"]))])]

"""What figures do: the 24 movements of those who play, and the three of those who wait in the hall."""

from dataclasses import dataclass

import numpy as np

from gen.figures.moves import full, through


@dataclass(frozen=True)
class Style:
    """How somebody carries himself: centimetres and degrees."""
    apart: float = 4  # how far the feet stand outside the hips
    arms: float = 13  # away from the body
    elbows: float = 20
    hunch: float = 0
    chin: float = 0
    swing: float = 1.0  # of the hips
    weight: float = 2.4  # on the right leg
    step: float = 1.0


def stance(s):
    """At ease: most of the weight on the right leg, the left foot ahead and turned out."""
    return full({
        "hips": (s.weight * s.swing, -1.3, 0), "turn": (0, -5, -2.6 * s.swing), "waist": (s.hunch * 0.4, 3, 3.2 * s.swing),
        "chest": (s.hunch * 0.6 - 1, 4, 1.2 * s.swing), "neck": (4 - s.hunch * 0.3, 0, 0), "head": (-5 - s.hunch * 0.6 - s.chin, 1, -1.4 * s.swing),
        "arm_r": (-4 - s.hunch * 0.5, s.arms, 14), "arm_l": (5 - s.hunch * 0.5, s.arms + 2, 10), "elbow_r": (s.elbows, -12), "elbow_l": (s.elbows + 5, -12),
        "wrist_r": (4, 0), "wrist_l": (4, 0), "foot_r": (s.apart * 0.7, 0, -3), "foot_l": (s.apart + 1.5, 0, 5),
        "step_r": (0, 9), "step_l": (0, 24)})


def breath(s, base, deep=1.0):
    """One slow breath, in and out."""
    full_in = full(base, {"hips": (0.25, 0.35, 0), "waist": (-0.6 * deep, 0, 0), "chest": (-1.9 * deep, 0.6, 0), "neck": (1.2 * deep, 0, 0), "head": (0.8, 0.8, 0),
                          "collar_r": (2.2 * deep, 0), "collar_l": (2.2 * deep, 0), "arm_r": (0.6, 1.2), "arm_l": (0.6, 1.2), "elbow_r": (-1.4,), "elbow_l": (-1.4,)})
    return [(0, base), (0.42, full_in), (0.55, full(full_in, {"head": (0, 0.6, 0)}))]


READY = {"hips": (-1.5, -7, 0), "turn": (4, 22, 0), "waist": (3, -6, 0), "chest": (3, -6, 0), "head": (0, -10, 0), "foot_r": (5, 0, -16), "foot_l": (3, 0, 17),
         "step_r": (0, 28), "step_l": (0, 4)}  # turned to the enemy, one foot ahead
GUARD = full(READY, {"arm_r": (24, 20, 10), "elbow_r": (78, -10), "arm_l": (38, 16, 20), "elbow_l": (82, 10), "wrist_r": (0, 20)})


def _feet(s, time, long, high, pitch):
    """One foot's way through a step: it stands for the first half, then swings ahead. `time` from 0 to 1."""
    time = time % 1
    if time < 0.5:
        ahead, up, tilt, toes = 0.5 - 2 * time, 0.0, np.interp(time, (0, 0.08, 0.36, 0.5), (-0.45, 0, 0.1, 1)), np.interp(time, (0.3, 0.5), (0, 30))
    else:
        swing = (time - 0.5) * 2
        ahead, up = -0.5 + swing * swing * (3 - 2 * swing), np.sin(np.pi * swing) ** 1.0
        tilt, toes = np.interp(swing, (0, 0.25, 0.7, 1), (1, 1.15, 0.1, -0.45)), np.interp(swing, (0, 0.3), (30, 0))
    lift = max(np.sin(np.radians(max(tilt, 0) * pitch)) * 13, 0) * (time < 0.5 or swing < 0.3)
    return (s.apart * 0.4, up * high + lift, ahead * long), (tilt * pitch, 5, toes)


def _gait(s, base, long, high, pitch, lean, bounce, arms, elbows, low, back=False):
    """Eight moments of two steps. The right foot lands at 0."""
    keys = []
    for moment in np.arange(0, 1, 1 / 8):
        angle = 2 * np.pi * moment
        right, left = (_feet(s, (-moment if back else moment) + half, long, high, pitch) for half in (0, 0.5))
        swing = np.cos(angle) * (-1 if back else 1)
        keys.append((moment, full(base, {
            "hips": (1.2 * s.swing * np.sin(angle), -low + bounce * -np.cos(2 * angle + 0.5), 0), "turn": (lean * 0.5, -7 * swing, -2.5 * s.swing * np.sin(angle)),
            "waist": (lean * 0.3, 4 * swing, 2 * s.swing * np.sin(angle)), "chest": (lean * 0.3 + s.hunch * 0.6, 9 * swing, s.swing * np.sin(angle)),
            "neck": (-lean * 0.3, -3 * swing, 0), "head": (-lean * 0.5 - s.hunch * 0.5, -3 * swing, 0), "foot_r": right[0], "step_r": right[1], "foot_l": left[0], "step_l": left[1],
            "arm_r": (-arms * swing + 4, s.arms * 0.8, 10), "arm_l": (arms * swing + 4, s.arms * 0.8, 10),
            "elbow_r": (elbows - arms * 0.4 * swing, -10), "elbow_l": (elbows + arms * 0.4 * swing, -10)})))
    return keys


def _swing(base, wind_up, strike, follow, hit=0.42):
    return [(0, base), (hit * 0.62, full(base, wind_up)), (hit, full(base, strike)), (hit + 0.16, full(base, follow)), (1, base)]


def playing(s):
    """(name, seconds, loops, keys, share of the time at which it strikes) of everything that a hero does."""
    base, guard = stance(s), full(GUARD, {"chest": (s.hunch * 0.5,), "head": (-s.hunch * 0.5,)})
    sit = full({"hips": (0, -72, -6), "turn": (-14, 0, 0), "waist": (12, 0, 0), "chest": (8, 0, 0), "head": (-6, 0, 0), "foot_r": (16, 0, 22), "foot_l": (16, 0, 24),
                "step_r": (0, 38), "step_l": (0, 38), "arm_r": (34, 18, 0), "arm_l": (34, 18, 0), "elbow_r": (44, 0), "elbow_l": (44, 0)})
    kneel = full(base, {"hips": (0, -36, -2), "turn": (18, 0, 0), "chest": (12, 0, 0), "arm_r": (30,), "arm_l": (30,)})
    down = full({"hips": (0, -82, -20), "turn": (-86, 0, 0), "neck": (-6, 14, 0), "arm_r": (-6, 62, 0), "arm_l": (-4, 44, 0), "elbow_r": (24, 0), "elbow_l": (40, 0),
                 "foot_r": (14, 4, 62), "foot_l": (10, 4, 66), "step_r": (-66, 30), "step_l": (-66, 24)})
    falling = full(base, {"hips": (0, -30, -14), "turn": (-34, 8, 0), "chest": (-10, 0, 0), "head": (-16, 0, 0), "arm_r": (40, 50, 0), "arm_l": (50, 44, 0),
                          "foot_r": (4, 0, 16), "foot_l": (4, 0, 20), "step_r": (-8, 10), "step_l": (-10, 10)})
    hurt = full(base, {"hips": (0, -3, -7), "turn": (-8, 14, 0), "chest": (14, 10, 4), "head": (14, -8, 6), "arm_r": (24, 8, 0), "arm_l": (34, 6, 0), "elbow_r": (40,), "elbow_l": (50,)})
    call = full(base, {"chest": (-6, 0, 0), "head": (-8, 0, 0), "arm_r": (96, 14, 0), "elbow_r": (38, 0), "arm_l": (60, 26, 0), "elbow_l": (60, 0), "wrist_r": (0, -20)})
    raised = full(call, {"arm_r": (46, 8, 0), "arm_l": (44, 10, 0), "chest": (-6, 0, 0), "head": (-10, 0, 0), "hips": (0, 1, 0)})
    cast = full(READY, {"arm_r": (88, 6, 0), "elbow_r": (6, 0), "arm_l": (80, 10, 0), "elbow_l": (22, 0), "chest": (8, 0, 0), "wrist_r": (0, -40), "wrist_l": (0, -40)})
    aim = full(READY, {"turn": (0, 46, 0), "chest": (0, 8, 0), "head": (0, -46, 0), "neck": (0, -14, 0), "arm_l": (84, 40, 0), "elbow_l": (4, 0),
                       "arm_r": (78, 62, 0), "elbow_r": (128, 0)})
    loose = full(aim, {"arm_r": (-4, 12, 0), "elbow_r": (-34, 0), "hips": (0, 0, -1)})
    over = {"turn": (-4, 16, 0), "chest": (-8, 22, 0), "arm_r": (116, 8, -10), "elbow_r": (18, 0), "arm_l": (10, 8, 0), "hips": (0, 2, -3)}
    cut = {"turn": (6, -26, 0), "chest": (14, -28, 0), "arm_r": (36, -18, 0), "elbow_r": (-56, 0), "arm_l": (-34, 16, 0), "hips": (0, -4, 9), "head": (-6, 20, 0)}
    low = {"turn": (6, -34, 0), "chest": (18, -34, 0), "arm_r": (4, -30, 0), "elbow_r": (-44, 0), "arm_l": (-40, 18, 0), "hips": (0, -7, 10), "head": (-10, 24, 0)}
    aside = {"turn": (0, 26, 0), "chest": (0, 30, 0), "arm_r": (40, 56, 0), "elbow_r": (-20, 0), "head": (0, -30, 0)}
    swept = {"turn": (4, -34, 0), "chest": (6, -38, 0), "arm_r": (52, -30, 0), "elbow_r": (-60, 0), "arm_l": (-30, 30, 0), "hips": (0, -3, 8), "head": (0, 34, 0)}
    drawn = {"turn": (0, 16, 0), "chest": (0, 18, 0), "arm_r": (-40, 6, 0), "elbow_r": (24, 0), "hips": (0, 0, -4)}
    stab = {"turn": (6, -24, 0), "chest": (10, -22, 0), "arm_r": (54, -8, 0), "elbow_r": (-68, 0), "arm_l": (-30, 14, 0), "hips": (0, -5, 12), "head": (-4, 16, 0)}
    both = {"arm_l": (104, -14, 20), "elbow_l": (30, 0)}
    both_cut = {"arm_l": (20, -24, 20), "elbow_l": (-40, 0)}
    kick = {"hips": (-4, 2, 2), "turn": (-14, -16, 0), "foot_r": (0, 62, 84), "step_r": (-40, -20), "chest": (10, 0, 0), "arm_r": (-10, 20, 0)}
    knee_up = {"hips": (-4, 1, 0), "foot_r": (0, 44, 34), "step_r": (10, -10), "chest": (4, 0, 0)}
    wave_up = full(base, {"arm_r": (30, 96, 0), "elbow_r": (70, 0), "head": (0, 6, 4), "chest": (0, 4, 2)})
    roar = full(base, {"hips": (0, -6, 0), "chest": (-16, 0, 0), "head": (-18, 0, 0), "arm_r": (10, 52, 0), "arm_l": (10, 52, 0), "elbow_r": (62, 0), "elbow_l": (62, 0),
                       "foot_r": (8, 0, -4), "foot_l": (8, 0, 6)})
    walk = dict(long=104 * s.step, high=9, pitch=30, lean=5, bounce=1.5, arms=26, elbows=24, low=5.5)
    run = dict(long=150 * s.step, high=24, pitch=46, lean=20, bounce=4.5, arms=46, elbows=82, low=9)
    still = lambda pose, deep=0.6: breath(s, pose, deep)
    return [
        ("0_basic", 3.6, True, breath(s, base), 0),
        ("1_walk", 0.8, True, _gait(s, full(), **walk), 0),
        ("2_run", 0.62, True, _gait(s, full(), **run), 0),
        ("3_backward", 0.9, True, _gait(s, full(), **{**walk, "long": 76 * s.step, "lean": -3}, back=True), 0),
        ("4_struck", 0.5, False, [(0, base), (0.3, hurt), (1, base)], 0),
        ("7_guard", 2.4, True, still(full(guard, {"arm_l": (16, -12, 0), "elbow_l": (16,)})), 0),
        ("8_dead", 1.7, False, [(0, base), (0.3, falling), (0.62, full(down, {"hips": (0, 3, 0)})), (0.72, full(down, {"chest": (6,), "hips": (0, 2, 0)})), (1, down)], 0),
        ("11_sitdown", 1.1, False, [(0, base), (0.45, kneel), (1, sit)], 0),
        ("12_sitting", 3.6, True, still(sit, 0.8), 0),
        ("13_standup", 1.0, False, [(0, sit), (0.5, kneel), (1, base)], 0),
        ("16_spell", 1.4, False, [(0, base), (0.45, call), (0.75, raised), (1, raised)], 0),
        ("17_release", 0.8, False, [(0, raised), (0.35, cast), (0.6, cast), (1, base)], 0.35),
        ("26_draw", 0.9, False, [(0, guard), (0.4, full(aim, {"arm_r": (0, -40, 0), "elbow_r": (-60,)})), (1, aim)], 0),
        ("27_loose", 0.6, False, [(0, aim), (0.2, loose), (0.5, loose), (1, guard)], 0.12),
        ("32_ready", 2.4, True, still(guard), 0),
        ("33_sword", 0.95, False, _swing(guard, over, cut, low), 0.42),
        ("34_sweep", 0.95, False, _swing(guard, aside, swept, swept), 0.42),
        ("39_stab", 0.75, False, _swing(guard, drawn, stab, stab, 0.4), 0.4),
        ("51_heavy", 1.25, False, _swing(guard, {**over, **both}, {**cut, **both_cut}, {**low, **both_cut}, 0.5), 0.5),
        ("75_thrust", 0.95, False, _swing(guard, {**drawn, "arm_l": (14, 0, 0)}, {**stab, "arm_l": (30, -10, 0), "elbow_l": (-40,)}, {**stab, "arm_l": (24, -10, 0)}), 0.42),
        ("87_punch", 0.6, False, _swing(guard, drawn, stab, drawn, 0.4), 0.4),
        ("88_kick", 0.85, False, [(0, guard), (0.26, full(guard, knee_up)), (0.42, full(guard, kick)), (0.62, full(guard, knee_up)), (1, guard)], 0.42),
        ("104_greeting", 1.9, False, [(0, base), (0.25, wave_up), (0.4, full(wave_up, {"elbow_r": (0, 26)})), (0.55, wave_up), (0.7, full(wave_up, {"elbow_r": (0, 26)})), (1, base)], 0),
        ("107_warcry", 1.6, False, [(0, base), (0.25, full(base, {"hips": (0, -9, 0), "chest": (20,), "head": (10,)})), (0.45, roar), (0.75, full(roar, {"chest": (-3,)})), (1, base)], 0),
    ]


def waiting(s):
    """The three of the hall: looking up, stepping out to play, and standing there."""
    base = stance(s)
    look = full(base, {"head": (-4, -9, 0), "chest": (-2, -4, 0)})
    proud = full(base, {"hips": (-s.weight * s.swing, 1.2, 7), "turn": (0, 5, 2), "chest": (-7, -4, 0), "head": (2, 0, 0), "arm_r": (40, 12, 62), "elbow_r": (104, 0), "wrist_r": (0, 10),
                        "foot_r": (0, 0, 9), "foot_l": (0, 0, 4)})
    bow = full(proud, {"waist": (7,), "chest": (10,), "head": (12,)})
    return [
        ("0_preselect", 3.2, True, breath(s, look), 0),
        ("1_selected", 2.0, False, [(0, base), (0.3, proud), (0.52, bow), (0.78, proud), (1, proud)], 0),
        ("2_dummy", 4.2, True, breath(s, base) + [(0.8, full(base, {"head": (1, 5, 1), "hips": (-0.5, 0, 0)}))], 0),
    ]

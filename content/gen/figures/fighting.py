"""Stances and blows. Hands are placed rather than bent, so that a weapon goes where it should on every build.

A blow gathers itself, is fastest just before it lands, swings on past its mark and settles back into the stance."""

from gen.figures.moves import pose

POSES = {name: pose(text) for name, text in {
    # The body, added to "ready"
    "coil": "hips 3 1 -7, turn -4 18, chest -7 24, head 4 -34",
    "lunge": "hips -2 -5 12, turn 7 -28, chest 11 -24, head -10 42, step_r 22 -14 22, foot_r 0 5",
    "through": "hips -3 -9 15, turn 10 -36, chest 17 -36, head -14 52, step_r 30 -18 30, foot_r 0 7",
    "across": "hips -3 -2 -3, turn 2 -26, chest 2 -34, head 0 46",
    "opened": "hips 2 -6 11, turn 6 6, chest 6 18, head -6 -20",
    "arched": "hips 0 4 -6, turn -6 -10, chest -14 -4, head 10 10",
    "bent": "hips 0 -13 13, turn 14 -18, chest 20 -6, head -20 18, step_r 24 -10 24, foot_r 0 5",
    "squat": "hips 0 -14 -3, turn 12, chest 10, head -14",
    "leap": "hips 0 34 6, turn -8 -10, chest -14, foot_r 0 44 -4, foot_l 0 56 4, steps 40",
    "jab": "hips 0 -2 8, turn 4 10, chest 5 16, head -4 -24",
    "side_on": "turn -2 36, chest -3 22, neck 0 -26, head 0 -38",
    # The right hand
    "point": "grip_r 27 -33 31, blade_r 48 -10",
    "high": "grip_r 30 24 -8, blade_r 152 -14",
    "top": "grip_r 22 26 24, blade_r 96",
    "hit": "grip_r 4 -14 60, blade_r 22 -14",
    "spent": "grip_r -18 -44 34, blade_r -24 -58",
    "wide": "grip_r 52 -6 -12, blade_r 24 128",
    "flank": "grip_r 48 -12 34, blade_r 12 64",
    "level": "grip_r 8 -14 60, blade_r 8 -18",
    "wrapped": "grip_r -26 -10 22, blade_r 18 -128",
    "back": "grip_r 30 -30 -14, blade_r 8 -6",
    "thrust": "grip_r 6 -18 64, blade_r 14 -4",
    "knife": "grip_r 26 -30 22, blade_r 22 -14",
    "chin": "grip_r 15 -4 22, blade_r 100 -50",
    "punch": "grip_r 3 0 70, blade_r 86",
    # The left hand
    "fend": "grip_l 2 -20 34, blade_l 70 -40, pole_l 0 -0.3 0.5",
    "tucked": "grip_l 30 -32 2, blade_l 40 10",
    "bash": "grip_l -14 -2 46, blade_l 84 -30, pole_l -0.3 -0.6 0.8",
    "second": "grip_l 24 -28 34, blade_l 40 -6",
    "second_high": "grip_l 32 20 0, blade_l 146 -10",
    "second_hit": "grip_l 2 -18 60, blade_l 14 -20",
    "cover": "grip_l 12 -2 32, blade_l 96 -50",
    "straight": "grip_l 2 2 74, blade_l 86",
    # Both hands on one weapon
    "hilt": "second_hand -10",
    "upright": "grip_r 6 -28 35, blade_r 58",
    "overhead": "grip_r 6 34 6, blade_r 158",
    "cleave": "grip_r 0 -24 52, blade_r 16",
    "buried": "grip_r 0 -42 42, blade_r -22",
    "shouldered": "grip_r 30 -10 10, blade_r 36 120",
    "mown": "grip_r 0 -20 50, blade_r 8 -14",
    "swung": "grip_r -26 -20 20, blade_r 14 -112",
    "shaft": "second_hand 32",
    "couched": "grip_r 18 -38 4, blade_r 20 -16",
    "withdrawn": "grip_r 22 -32 -16, blade_r 12 -14",
    "driven": "grip_r 6 -22 30, blade_r 6 -6",
    "lifted": "grip_r 16 -6 14, blade_r 84 -20",
    "felled": "grip_r 8 -34 24, blade_r -6 -12",
    # The bow, in the left hand
    "bow_low": "grip_l 10 -36 36, blade_l 48 -50, grip_r 14 -34 22, blade_r 50 -30",
    "bow_up": "grip_l -10 5 80, blade_l 90",
    "nock": "grip_r 11 3 44, blade_r 84, pole_r 0 0.8",
    "anchor": "grip_r 13 10 8, blade_r 88, pole_r -0.6 1 -1",
    "loosed": "grip_r 18 12 -16, blade_r 110, pole_r -0.6 1 -1",
}.items()}

STANCES = {"32_sword": "point+fend", "38_dagger": "knife+fend", "44_dual": "point+second", "50_heavy": "upright+hilt",
           "74_spear": "couched+shaft", "86_fists": "chin+cover", "92_bow": "bow_low", "7_guard": "back+bash"}

# Name, seconds, the share of them at which it lands, and the keys. All poses are added to "ready".
BLOWS = """
33_cut       0.95 0.42  0 point+fend, 0.26 coil+high+fend, 0.35 top+fend, 0.42 lunge+hit+tucked,
                        0.56 through+spent+tucked, 0.68 through+spent+tucked, 1 point+fend
34_backhand  0.95 0.42  0 point+fend, 0.28 across+wrapped+tucked, 0.42 jab+level+tucked, 0.52 opened+flank+tucked,
                        0.66 opened+wide+fend, 1 point+fend
36_sweep     1.0  0.44  0 point+fend, 0.28 coil+wide+fend, 0.37 flank+fend, 0.44 lunge+level+tucked,
                        0.6 through+wrapped+tucked, 0.7 through+wrapped+tucked, 1 point+fend
39_stab      0.75 0.4   0 knife+fend, 0.26 coil+back+fend, 0.4 lunge+thrust+tucked, 0.56 lunge+thrust+tucked,
                        1 knife+fend
40_slash     0.75 0.4   0 knife+fend, 0.26 across+wrapped+tucked, 0.4 jab+level+tucked, 0.58 opened+flank+fend,
                        1 knife+fend
45_scissors  1.0  0.32  0 point+second, 0.2 coil+high+second, 0.32 lunge+hit+tucked, 0.46 through+spent+second_high,
                        0.6 opened+back+second_hit, 0.72 opened+back+second_hit, 1 point+second
46_twin      1.0  0.45  0 point+second, 0.3 arched+high+second_high, 0.45 bent+hit+second_hit, 0.64 bent+hit+second_hit,
                        1 point+second
51_cleave    1.25 0.5   0 upright+hilt, 0.3 arched+overhead+hilt, 0.38 arched+overhead+hilt, 0.5 bent+cleave+hilt,
                        0.58 bent+buried+hilt, 0.72 bent+buried+hilt, 1 upright+hilt
52_mow       1.25 0.5   0 upright+hilt, 0.34 coil+shouldered+hilt, 0.5 lunge+mown+hilt, 0.64 through+swung+hilt,
                        0.74 through+swung+hilt, 1 upright+hilt
75_thrust    0.95 0.42  0 couched+shaft, 0.28 coil+withdrawn+shaft, 0.42 jab+driven+shaft, 0.58 jab+driven+shaft,
                        1 couched+shaft
76_chop      1.1  0.48  0 couched+shaft, 0.32 arched+lifted+shaft, 0.48 opened+felled+shaft, 0.66 opened+felled+shaft,
                        1 couched+shaft
87_punch     0.7  0.46  0 chin+cover, 0.16 jab+chin+straight, 0.32 coil+chin+cover, 0.46 lunge+punch+cover,
                        0.6 lunge+punch+cover, 1 chin+cover
88_kick      0.85 0.42  0 chin+cover, 0.26 knee+chin+cover, 0.42 kick+back+cover, 0.5 kick+back+cover,
                        0.68 knee+chin+cover, 1 chin+cover
99_bash      0.85 0.42  0 point+fend, 0.28 across+point+tucked, 0.42 jab+back+bash, 0.58 jab+back+bash, 1 point+fend
131_leap     1.3  0.56  0 point+fend, 0.2 squat+back+fend, 0.4 leap+high+fend, 0.49 leap+top+tucked,
                        0.56 bent+hit+tucked, 0.66 bent+squat+spent+tucked, 0.78 bent+spent+tucked, 1 point+fend
26_draw      0.9  0     0 bow_low, 0.36 side_on+bow_up+nock, 0.8 side_on+bow_up+anchor, 1 side_on+bow_up+anchor
27_loose     0.6  0.12  0 side_on+bow_up+anchor, 0.1 side_on+bow_up+anchor, 0.24 side_on+bow_up+loosed,
                        0.55 side_on+bow_up+loosed, 1 bow_low
"""

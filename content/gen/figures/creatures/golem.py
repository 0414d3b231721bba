"""The cinder golem: boulders round a fire, three metres high. It stamps, hammers the ground, and falls on its back."""

from numpy import cos, sin

from gen.figures.puppet import RUN_SPEED, WALK_SPEED, Move, cycle, gait
from gen.figures.sculpture import Sculpture
from gen.figures.surfaces import cinder, fading, glow

JOINTS = """body - 0 125 0, chest body 0 160 0, head chest 0 246 34,
    arm_r chest 84 232 4, elbow_r arm_r 112 166 -6, fist_r elbow_r 118 92 22,
    leg1_r body 36 116 0, leg2_r leg1_r 46 70 20, leg3_r leg2_r 48 20 -2"""
BOULDERS = (
    ("body", "0 92 0 0 0, 0 100 0 30 26, 0 126 0 50 36, 0 146 0 40 30, 0 150 0 0 0"),
    ("chest", "0 152 2 0 0, 0 158 2 40 32, 0 190 6 66 50, 0 228 4 80 58, 0 258 -6 58 44, 0 274 -10 0 0"),
    ("head", "0 228 56 0 0, 0 232 56 20 20, 0 252 52 27 28, 0 274 48 23 24, 0 283 46 0 0"),
    ("arm_r", "98 202 4 0 0, 96 208 4 32 34, 90 238 2 43 43, 84 264 0 30 32, 82 274 0 0 0"),
    ("arm_r", "96 220 2 18 18, 104 196 -2 27 28, 110 174 -5 22 22, 112 168 -6 0 0"),
    ("elbow_r", "112 166 -6 0 0, 113 158 -4 24 24, 116 126 8 37 38, 118 98 19 31 32, 118 92 21 0 0"),
    ("fist_r", "118 94 22 0 0, 118 88 24 26 28, 117 64 30 34 36, 114 42 32 25 28, 113 36 32 0 0"),
    ("leg1_r", "34 128 0 0 0, 37 116 2 26 28, 43 92 11 30 31, 46 74 18 21 22, 46 70 20 0 0"),
    ("leg2_r", "46 72 20 0 0, 46 64 17 23 24, 47 40 7 29 30, 48 20 0 25 25"),
    ("leg3_r", "48 30 4 0 0, 48 24 5 27 32, 48 1 8 34 43, 48 0 8 0 0"))


def build():
    m, fire = Sculpture(JOINTS, 0.25), glow("#FF5A10", "#FFE27A")
    for seed, (joint, rows) in enumerate(BOULDERS):
        m.loft(rows, joint, cinder(seed, 0.42 if joint == "chest" else 0.3, heat=0.15 if joint == "head" else 1), 9,
               rough=0.11, square=0.3)
    for at, radius, joint in (((0, 152, 0), 32, "body"), ((112, 166, -6), 19, "elbow_r"), ((118, 93, 21), 22, "fist_r"),
                              ((46, 70, 19), 19, "leg2_r"), ((0, 200, 45), 19, "chest")):
        fire = m.ball(at, radius, joint, fire)
    m.loft("4 256 79 0 0, 11 258 79 5 4, 21 262 72 0 0", "head", glow("#FFC040", "#FFFBD0"), 6, side=(0, 1, 0),
           both=True)
    m.loft("-15 239 75 0 0, 0 241 79 3 4, 15 239 75 0 0", "head", fire, 6, side=(0, 1, 0))
    shard, dark = fading("#2A2226", "#FF7A24"), fading("#3A3234", "#5E5456")
    m.spike((0, 265, 76), (30, 276, 62), 8, "head", dark, both=True)
    for start, end, radius, joint in (((92, 258, 0), (116, 316, -12), 16, "arm_r"),
                                      ((116, 246, 4), (156, 278, 0), 13, "arm_r"),
                                      ((30, 254, -24), (46, 326, -52), 19, "chest"),
                                      ((34, 214, -42), (54, 252, -96), 17, "chest"),
                                      ((122, 146, -18), (140, 184, -50), 12, "elbow_r")):
        shard = m.spike(start, end, radius, joint, shard, both=True, rough=0.2)
    knuckle = cinder(20, 0.2, 0.4)
    for z in (10, 32, 54):
        knuckle = m.ball((100, 44, z), 14, "fist_r", knuckle, columns=6, rough=0.15)
    return m


def _stamp(name, seconds, speed, standing, lean):
    return gait(name, seconds, speed, standing, 22, {"leg_r": 0, "leg_l": 0.5},
                lambda a: f"at {9 * sin(a)} {-13 - 5 * sin(2 * a + 0.6)}, body {lean} {-8 * cos(a)} {-4 * sin(a)}, "
                f"chest 4 {18 * cos(a)}, head -6 {-9 * cos(a)}, arm_r {22 * cos(a - 0.4)}, arm_l {-22 * cos(a - 0.4)}, "
                f"elbow_s {-10 - lean}", sounds=(0.02,))


SLAM = "at 0 -34 20, body 24, chest 26, head -24, arm_s -74 -22, elbow_s -4"
# The dead lie back from where they stood: half a metre ahead of that appears their chest.
FALLEN = "at 0 -78 -90, body -80, chest -8, head 10 30, arm_r -160 0 -10, arm_l -4 0 20, elbow_s -8, limp 1"
MOVES = [
    cycle("0_basic", 4.0, lambda a: f"at 0 {2 * sin(a) - 3}, chest {4 - 2.5 * sin(a)}, head 0 {12 * cos(a)}, "
          f"arm_s -3 0 {2 + 2 * sin(a - 0.7)}, elbow_s {-6 + 3 * sin(a - 1)}"),
    _stamp("1_walk", 1.3, WALK_SPEED, 0.54, 5),
    _stamp("2_run", 0.76, RUN_SPEED, 0.36, 15),
    Move("4_attack0", 1.7, [(0, ""), (0.3, "at 0 0 -10, chest -16, arm_s -150 0 8, elbow_s -40"),
                            (0.42, "at 0 2 -12, body -5, chest -20, arm_s -164, elbow_s -56"), (0.53, SLAM),
                            (0.58, f"{SLAM}, at 0 5"), (0.72, SLAM), (1, "")]),
    Move("5_attack1", 1.5, [(0, ""),
                            (0.36, "at 10 -10 -10, body 0 16, chest -4 36, head 0 -36, arm_r 24 0 56, elbow_r -60"),
                            (0.5, "at -8 -20 22, body 10 -16, chest 10 -24, head 0 26, "
                                  "arm_r -76 0 10, arm_l 24, leg_r@ 0 0 30"),
                            (0.68, "at -12 -20 20, body 10 -22, chest 12 -40, "
                                   "arm_r -70 -30, elbow_r -40, leg_r@ 0 0 30"),
                            (1, "")]),
    Move("10_dead0", 2.6, [(0, ""), (0.16, "at 0 -4 -14, chest -22, head -24, arm_s -30 0 50, elbow_s -50"),
                           (0.38, "at 0 -16 8, body 14, chest 10, head 20, arm_s -24 0 14, elbow_s -50"),
                           (0.54, "at 0 -24 -40, body -26, chest -8, arm_s -60 0 30, elbow_s -30, limp 0.5"),
                           (0.72, FALLEN), (0.79, f"{FALLEN}, at 0 8, body 4"), (0.88, FALLEN), (1, FALLEN)]),
]

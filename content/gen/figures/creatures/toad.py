"""The marsh toad: squat and warty. It hops, lashes out with its tongue, and dies on its back."""

from numpy import cos, sin

from gen.figures.puppet import RUN_SPEED, WALK_SPEED, Move, cycle, gait
from gen.figures.sculpture import Sculpture
from gen.figures.surfaces import eye, fading, warts

JOINTS = """body - 0 30 -10, head body 0 42 14, jaw body 0 36 12, throat jaw 0 34 22, tongue jaw 0 38 44,
    arm1_r body 22 30 14, arm2_r arm1_r 35 17 8, arm3_r arm2_r 29 3 24,
    leg1_r body 20 22 -32, leg2_r leg1_r 44 27 -4, leg3_r leg2_r 38 4 -32"""


def build():
    m, hide = Sculpture(JOINTS, 0.55), warts("#6F8C3A", "#35502E", "#E0D09A")
    m.loft("0 16 -50 0 0, 0 19 -44 17 12, 0 27 -26 31 22, 0 34 -4 35 26, 0 41 14 31 20, 0 47 30 28 12, 0 46 45 21 8, "
           "0 44 54 10 4, 0 43 56 0 0", "body head", hide, 16, 17)
    m.loft("0 28 0 20 12, 0 32 18 29 13, 0 35 34 28 7, 0 37 47 21 4.5, 0 38 55 9 3, 0 38 56 0 0", "jaw",
           warts("#B4584E", "#8A3A3A", "#D8C98E", 0.2), 12, 9)
    m.ball((0, 28, 28), 14, "throat", fading("#D8C98E", "#E8A850"), columns=10)
    m.loft("0 39 46 3.5 1.5, 0 39 24 3 1.5, 0 39 8 5 2.5, 0 39 2 0 0", "tongue", fading("#A83E48", "#E88088"), 6)
    m.ball((16, 57, 31), 9.5, "head", hide, both=True, columns=9)
    m.ball((18, 58.5, 34), 7.6, "head", eye("#F2B432", 0.88), axis=(0.7, 0.3, 0.8), both=True, columns=10, detail=2)
    thorn = fading("#4A5E2E", "#E08A34")
    for x, y, z, high in ((16, 64, 27, 9), (19, 56, 10, 9), (17, 54, -6, 10), (14, 47, -21, 8), (10, 37, -35, 7)):
        thorn = m.spike((x, y - 2, z), (x + 4, y + high, z - 7), 4.5, "head" if z > 20 else "body", thorn, both=True)
    m.loft("18 33 14 7, 28 25 11 9, 35 17 9 6.5, 32 9 17 5.5, 29 3 24 4.5, 29 0 26 0", "arm1_r arm2_r arm3_r", hide, 8,
           8)
    m.loft("14 20 -40 0, 22 22 -32 14, 35 26 -16 14, 44 27 -4 8, 46 27 1 0", "leg1_r", hide, 9, 8)
    m.loft("44 28 -1 0, 44 25 -6 7.5, 43 15 -18 8, 38 5 -32 5, 37 3 -36 0", "leg2_r", hide, 8, 7)
    toe = fading("#6F8C3A", "#D89A44")
    for spread in (-1, 0, 1):
        toe = m.spike((29, 3, 22), (27 + 11 * spread, 0, 41 - 3 * abs(spread)), 3.8, "arm3_r", toe, (0, 1.5, 2))
        m.spike((38, 4, -33), (48 + 11 * spread, 0, -2 - 4 * spread), 4.8, "leg3_r", toe, (0, 1, 4))
    return m


def _hop(name, seconds, speed, high):
    """It lands on its hands at 0, gathers itself, and is in the air for most of the time."""
    def body(a):
        air = max(-sin(a + 0.45), 0)
        return f"at 0 {high * air - 3 * max(sin(a + 0.45), 0) + 2}, body {13 * cos(a + 0.6)}, head {-7 * cos(a + 0.6)}"
    standing = 38 / (speed * seconds)
    return gait(name, seconds, speed, standing, high * 1.1, {"arm_r": 0, "arm_l": 0.02, "leg_r": 0.14, "leg_l": 0.14},
                body)


GAPE = "jaw 24, head -16"
# The dead lie back from where they stood: half a metre ahead of that appears their chest.
BACK = "at 12 -2 -38, body -22 10 178, limp 1, jaw 14, tongue 150 30"
MOVES = [
    cycle("0_basic", 2.6,
          lambda a: f"at 0 {sin(a)}, head {1.5 * sin(a)} {3 * cos(a)}, throat {14 * max(sin(2 * a), 0)}"),
    _hop("1_walk", 0.66, WALK_SPEED, 15),
    _hop("2_run", 0.5, RUN_SPEED, 26),
    Move("4_attack0", 0.9, [(0, ""), (0.28, "at 0 -4 -9, body -9, throat 20, jaw 8"),
                            (0.42, f"at 0 5 20, body 3, {GAPE}, tongue 160"), (0.54, f"at 0 3 22, {GAPE}, tongue 172"),
                            (0.7, "at 0 0 8, jaw 12, tongue 20"), (1, "")]),
    Move("5_attack1", 1.1, [(0, ""), (0.25, "at 0 -8 -8, body 5"),
                            (0.45, f"at 0 40 22, body -30, {GAPE}, arm_s@ 8 62 34, leg_s@ 0 14 10"),
                            (0.6, "at 0 -6 42, body 12, arm_s@ 6 0 44, leg_s@ 0 10 34"),
                            (0.8, "at 0 12 18, arm_s@ 0 12 18, leg_s@ 0 10 16"), (1, "")]),
    Move("10_dead0", 1.6, [(0, ""), (0.12, f"at 0 -5, {GAPE}"),
                           (0.32, "at 6 44 -22, body -14 0 95, limp 1, leg_s@ 6 -14 -10"), (0.5, f"{BACK}, at 0 -4"),
                           (0.6, f"{BACK}, at 0 5, leg_s@ 4 -18 -12, arm_s@ 0 -4"), (0.72, BACK),
                           (0.84, f"{BACK}, leg_r@ 4 -14 -14"), (1, f"{BACK}, arm_s@ -6 4")]),
]

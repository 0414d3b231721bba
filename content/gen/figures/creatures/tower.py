"""The guard tower: stone below, a lantern in a timber gallery above. It swings the lantern, and its top comes down."""

import numpy as np
from numpy import cos, sin

from gen.figures.fabric import between, cloth, gold, hem, layers, metal, plain
from gen.figures.puppet import Move, cycle
from gen.figures.sculpture import Sculpture
from gen.figures.surfaces import glow, masonry, wood

JOINTS = "foot - 0 0 0, top foot 0 330 0, lantern top 0 470 0, flag top 0 590 0"


def _door(grow):
    return lambda t: (t.z > 0) * (np.hypot(t.x, np.maximum(t.y - 1.25, 0)) < 0.36 + grow)


def build():
    m, timber = Sculpture(JOINTS, 0.2), wood("#6A4A30")
    slits = lambda t: between(t.y, 2.2, 2.7) * (np.minimum(np.abs(t.x), np.abs(t.z)) < 0.05)
    bands = lambda t: _door(0)(t) * (t.y % 0.5 > 0.43)
    m.lathe("0 112, 36 110, 44 98, 170 88, 300 80, 332 108, 372 108, 372.1 94, 345 94, 345.1 0", "foot",
            layers(masonry("#9A968C"), (_door(0.1), plain("#B8B2A4")), (_door(0), timber), (bands, plain("#30303A")),
                   (slits, plain("#141018"))), 16)
    merlon = masonry("#A6A296", 4, 0.17)
    for angle in np.radians(np.arange(8) * 45 + 22.5):
        x, z = 99 * sin(angle), 99 * cos(angle)
        merlon = m.loft([(x, 368, z, 21, 10), (x, 400, z, 21, 10), (x, 400.1, z, 0, 0)], "foot", merlon, 8, square=1,
                        side=np.array([cos(angle), 0, -sin(angle)]))
    for z in (52, -52):
        m.lathe("345 7, 480 6", "top", timber, 6, (52, 0, z), both=True)
    m.lathe("480 0, 470 112, 476 114, 505 66, 545 28, 585 3", "top", masonry("#3E5E8C", 18, 0.16), 12)
    m.lathe("578 3, 586 8, 594 2.5, 650 2, 660 0", "top", gold, 6)
    m.loft("0 630 0 16 1, 0 629 -30 12 1, 5 626 -60 7 1, 0 624 -92 0 0", "flag", cloth("#B5382E"), 4,
           side=np.array([0, 1, 0]))
    m.lathe("470 2, 452 2, 450 10, 438 25, 436 20", "lantern", metal("#4A4038"), 6)
    m.lathe("437 20, 414 24, 392 17", "lantern", glow("#FF9A2A", "#FFF6C0"), 6)
    m.lathe("393 20, 387 15, 378 0", "lantern", metal("#4A4038"), 6)
    m.loft("0 318 101 30 1, 0 250 92 30 1, 0 206 93 30 1, 0 180 94 0 0", "foot",
           layers(cloth("#2F5C98"), (hem(0.07, 0.3), gold),
                  (lambda t: np.abs(t.x) + 0.6 * np.abs(t.y - 2.7) < 0.16, gold)), 4, detail=2)
    return m


RUIN = "at 0 -60, foot 5 0 7, top 26 10 22, lantern -30 0 -28"
MOVES = [
    cycle("0_basic", 3.0,
          lambda a: f"lantern {4 * sin(a)} 0 {3 * cos(a)}, flag 0 {50 + 14 * sin(2 * a) + 5 * sin(5 * a)}"),
    Move("4_attack0", 1.2, [(0, "flag 0 50"), (0.3, "lantern 34, flag 0 70"), (0.48, "lantern -62, top 2, flag 0 20"),
                            (0.76, "lantern 18, flag 0 60"), (1, "flag 0 50")]),
    Move("10_dead0", 2.2, [(0, ""), (0.15, "foot 0 0 2, lantern 20"), (0.3, "at 0 -8, foot 0 0 -2, lantern -20"),
                           (0.66, f"{RUIN}, top 6"), (0.8, f"{RUIN}, lantern 20"), (1, RUIN)]),
]

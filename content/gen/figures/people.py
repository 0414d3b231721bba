"""Who can be played: seven races, their proportions, faces, hair and clothes."""

from dataclasses import dataclass, field, replace

import numpy as np

from gen.figures import hair, hands, wear
from gen.figures.clips import Style
from gen.figures.fabric import (between, cloth, collar, fur, gold, hem, layers, leather, mail, metal, plain, skin, strip)
from gen.figures.face import Look
from gen.figures.head import Face
from gen.figures.skeleton import CHEST, HIPS, WAIST, Build


@dataclass(frozen=True)
class Person:
    build: Build
    face: Face
    looks: tuple  # three faces to choose from
    cuts: tuple  # three ways to wear the hair: cut(figure, skin) adds it
    dress: object  # dress(figure) clothes the figure
    style: Style = Style()
    ears: float = 0.0


def edged(base, width=0.012, gap=0.006):
    """Gold along both ends."""
    return layers(base, (hem(width, gap), gold), (collar(width, gap), gold))


# ---- People of tide and tower

def dress_knight(f):
    upper, blue, white, cm = f.skins["upper"], "#2F5C98", "#D8CEB8", f.size / 100
    stripe = lambda wide: ((strip(0, wide), cloth(white, 12)), (strip(wide / 2, 0.008), gold), (strip(-wide / 2, 0.008), gold))
    wear.shirt(f, upper, layers(cloth(blue, 11), *stripe(0.1), (collar(0.016), gold)), 1.2, columns=20)
    wear.belt(f, upper, leather("#5A3824"))
    border = (lambda t: between(t.v, 0.7, 0.76, 0.004), gold), (lambda t: between(t.v, 0.82, 1, 0.004), plain("#20202A"))
    wear.skirt(f, upper, layers(cloth(blue, 13, wide=0.09), *stripe(0.13), *border), columns=28)
    f.on_arms(upper, [(0.2, 0.4 * cm), (0.35, 0.9 * cm), (0.5, 0.9 * cm), (0.56, 0.9 * cm), (0.7, 0.8 * cm)], 10, mail())
    wear.pauldrons(f, upper, layers(metal("#7C8798"), (hem(0.012, 0.008), gold)), plates=3)
    wear.cloak(f, upper, layers(cloth("#23406E", 15, 1.2, wide=0.1, long=0.9), (hem(0.03, 0.01), gold)), cloth("#5A2A2A", 16))
    wear.bracers(f, f.skins["hands"], edged(leather("#4E3324")))
    hands.add(f, f.skins["hands"], leather("#6B4A30", 8), 0.0015)
    wear.trousers(f, f.skins["lower"], cloth("#4A4038", 21))
    wear.boots(f, f.skins["feet"], leather("#4E3324", 31))


def dress_lady(f):
    upper, blue, white, cm = f.skins["upper"], "#3A6EA5", "#E4DAC6", f.size / 100
    wear.shirt(f, upper, layers(cloth(white, 11), (lambda t: between(t.v, 0.5, 2), edged(leather("#3E4A66", 5), 0.01, 0)), (strip(0, 0.012), gold)),
               0.7, neckline=42, columns=22)
    wear.belt(f, upper, leather("#5A3824"), thick=1.7, high=3.5)
    coat = layers(cloth(blue, 13, 1.2, wide=0.08), (hem(0.02, 0.008), gold), (lambda t: between(np.minimum(t.u, 1 - t.u) * 1.2, 0.008, 0.03, 0.002), gold))
    wear.skirt(f, upper, coat, long=72, flare=0.9, wide=11.5, open_front=0.24, columns=26, waves=8)
    f.on_arms(upper, [(0, 0.7 * cm, 80), (0, 1.4 * cm, 45), (0, 1.7 * cm, 20), (0.08, 1.9 * cm), (0.2, 1.5 * cm), (0.3, 0.9 * cm), (0.5, 0.8 * cm),
                      (0.56, 0.8 * cm), (0.7, 0.9 * cm), (0.8, 1.2 * cm)], 10, cloth(white, 14))
    wear.collar(f, upper, layers(cloth(blue, 17), (hem(0.01, 0.004), gold)), thick=1.7, drop=0.05)
    wear.bracers(f, f.skins["hands"], edged(leather("#4E3A2A")), start=0.66, thick=0.8)
    hands.add(f, f.skins["hands"], skin("#E3B391"))
    wear.trousers(f, f.skins["lower"], cloth("#DCD2BE", 21))
    wear.boots(f, f.skins["feet"], edged(leather("#5B3B28", 31)), top=0.03, thick=0.7, cuff=1.3)


def dress_barbarian(f):
    upper, hide, cm, tan = f.skins["upper"], "#6E4A30", f.size / 100, "#CE9873"
    bare = skin(tan)
    wear.shirt(f, upper, bare, 0, bare=True, columns=24)
    f.on_arms(upper, [(0, 0, 80), (0, 0, 50), (0, 0, 25), *((place, 0) for place in np.linspace(0.04, 0.98, 11))], 12, bare, smooth=f.body)
    brown = leather("#4A2E1E", 7)
    wear.strap(f, upper, brown, [(CHEST, 13, 17, 4), (CHEST, 3, 6, 12), (WAIST, -12, 6, 8), (WAIST, -14, 0, -2)], 4.5)
    wear.strap(f, upper, brown, [(CHEST, -13, 17, 4), (CHEST, -3, 6, 12), (WAIST, 12, 6, 8), (WAIST, 14, 0, -2)], 4.5)
    wear.collar(f, upper, fur("#6A5C52", 9, tips="#CFC2B0"), thick=6, drop=0.1, rises=(52, 42, 30, 18, 6))
    wear.belt(f, upper, leather(hide), high=7, thick=2.6, big=1.2)
    wear.skirt(f, upper, layers(leather("#5B3B27", 10), (hem(0.1), fur("#6A5C52", 9))), long=34, flare=1.1, columns=26)
    wear.bracers(f, f.skins["hands"], layers(leather("#4A2E1E"), (hem(0.04), fur("#6A5C52", 9))), thick=1.4)
    hands.add(f, f.skins["hands"], bare)
    wear.trousers(f, f.skins["lower"], leather("#4F4238", 21, 0.3), 0.9)
    wear.boots(f, f.skins["feet"], layers(leather("#4A2E1E", 31), (collar(0.1), fur("#6A5C52", 9))), cuff=3.2)


# ---- People of ember and stone

def dress_arch(f):
    upper, cm, hide = f.skins["upper"], f.size / 100, "#8A6450"
    bare = skin(hide, flush="#7A2E1E")
    wear.shirt(f, upper, bare, 0, bare=True, columns=24)
    f.on_arms(upper, [(0, 0, 80), (0, 0, 50), (0, 0, 25), *((place, 0) for place in np.linspace(0.04, 0.98, 11))], 12, bare, smooth=f.body)
    wear.strap(f, upper, leather("#33221C", 7), [(CHEST, 14, 17, 4), (CHEST, 3, 6, 12), (WAIST, -12, 6, 8), (WAIST, -14, 0, -2)], 6)
    iron = layers(metal("#5E5A5C"), (hem(0.016, 0.01), gold))
    wear.pauldrons(f, upper, iron, thick=4.2, plates=3, down=0.2)
    wear.belt(f, upper, leather("#33221C"), high=9, thick=3, big=1.15, buckle=metal("#8A7350"))
    red = layers(cloth("#8E2F20", 13, 1.1), (hem(0.03, 0.012), gold), (strip(0, 0.05), cloth("#33201E", 14)))
    wear.panel(f, upper, red, long=62, width=24)
    wear.panel(f, upper, red, long=58, width=28, behind=True)
    wear.skirt(f, upper, layers(leather("#3F2C24", 10), (hem(0.012, 0.01), metal())), long=30, flare=1.1, columns=24)
    wear.bracers(f, f.skins["hands"], iron, thick=1.6)
    hands.add(f, f.skins["hands"], bare)
    wear.trousers(f, f.skins["lower"], cloth("#3B302E", 21), 1.2)
    wear.boots(f, f.skins["feet"], layers(leather("#33221C", 31), (collar(0.06, 0.004), metal("#5E5A5C"))), cuff=2.4)


def dress_rogue(f):
    upper, cm = f.skins["upper"], f.size / 100
    wear.shirt(f, upper, layers(leather("#5A2F22", 11), (strip(0, 0.01), plain("#2A1714")), (strip(0.07, 0.006), gold), (strip(-0.07, 0.006), gold)), 1.0)
    wear.collar(f, upper, cloth("#B0472A", 16, 1.6, wide=0.05), thick=4.2)
    wear.belt(f, upper, leather("#33241C"), high=4)
    wear.strap(f, upper, leather("#33241C", 7), [(CHEST, 12, 17, 3), (CHEST, 2, 6, 12), (WAIST, -11, 6, 8), (HIPS, -15, 6, 0)], 3.2, thick=1.0)
    wear.skirt(f, upper, layers(leather("#4F2A20", 13), (hem(0.012, 0.006), gold)), long=32, flare=0.9, open_front=0.16, columns=24)
    f.on_arms(upper, [(0, 0.9 * cm, 80), (0, 0.9 * cm, 45), (0, 0.9 * cm, 20), *((place, 0.9 * cm) for place in (0.06, 0.2, 0.35, 0.5, 0.56, 0.7))],
              10, cloth("#40383A", 14))
    wear.pauldrons(f, upper, layers(leather("#3A2820", 8), (hem(0.01, 0.006), gold)), plates=2, sides=(-1,))
    wear.bracers(f, f.skins["hands"], edged(leather("#3A2820")), start=0.58)
    hands.add(f, f.skins["hands"], leather("#3A2820", 8), 0.0012)
    wear.trousers(f, f.skins["lower"], cloth("#37302E", 21))
    wear.boots(f, f.skins["feet"], leather("#3A2820", 31), top=0.2, cuff=1.4)


def dress_elder(f):
    upper, cm, wine = f.skins["upper"], f.size / 100, "#6A2438"
    robe = lambda seed: cloth(wine, seed, 1.2, wide=0.06)
    wear.shirt(f, upper, layers(robe(11), (strip(0, 0.07), cloth("#C9A560", 12)), (strip(0.037, 0.006), plain("#3A1420")), (strip(-0.037, 0.006), plain("#3A1420"))), 1.4)
    wear.collar(f, upper, layers(cloth("#40222E", 16), (hem(0.014, 0.004), gold)), thick=2.4, drop=0.1)
    wear.belt(f, upper, cloth("#C9A560", 17, 1.5, 0.03), high=4, thick=2.4)
    wear.skirt(f, upper, layers(robe(13), (strip(0, 0.1), cloth("#C9A560", 12)), (hem(0.03, 0.05), gold)), long=80, flare=0.75, columns=30, waves=8, deep=1.4)
    f.on_arms(upper, [(0, 1.2 * cm, 80), (0, 1.4 * cm, 45), (0, 1.5 * cm, 20), (0.1, 1.5 * cm), (0.3, 1.6 * cm), (0.5, 2 * cm), (0.6, 2.6 * cm), (0.75, 4 * cm),
                      (0.9, 5.6 * cm), (0.9, 4.8 * cm), (0.7, 1.5 * cm)], 12, layers(robe(14), (lambda t: between(t.v, 0.66, 0.74, 0.004), gold)))
    hands.add(f, f.skins["hands"], skin("#A98468"))
    wear.boots(f, f.skins["feet"], leather("#4A2A22", 31), top=0.45, cuff=1.2)


def dress_puri(f):
    upper, cm, white = f.skins["upper"], f.size / 100, "#E2D3C0"
    wear.shirt(f, upper, layers(cloth(white, 11), (lambda t: between(t.v, 0.47, 2), cloth("#9A3B2A", 12)), (lambda t: between(t.v, 0.455, 0.475), gold),
                                (strip(0, 0.03), gold)), 0.7, neckline=40)
    wear.collar(f, upper, layers(cloth("#9A3B2A", 16), (hem(0.012, 0.004), gold)), thick=1.6, drop=0.06, rises=(46, 38, 28, 18, 6))
    wear.belt(f, upper, gold, high=3, thick=1.6)
    wear.skirt(f, upper, layers(cloth(white, 13, 1.2, wide=0.06), (hem(0.025, 0.03), gold)), long=84, flare=0.72, wide=11.5, columns=30, waves=9)
    wear.panel(f, upper, layers(cloth("#9A3B2A", 18), (hem(0.03, 0.012), gold), (strip(0.085, 0.008), gold), (strip(-0.085, 0.008), gold)), long=74, width=19, lift=7)
    f.on_arms(upper, [(0, 0.7 * cm, 80), (0, 1.2 * cm, 45), (0, 1.4 * cm, 20), (0.1, 1.2 * cm), (0.3, 0.9 * cm), (0.5, 1.2 * cm), (0.6, 1.8 * cm), (0.75, 3.2 * cm),
                      (0.88, 4.8 * cm), (0.88, 4 * cm), (0.7, 1 * cm)], 12, layers(cloth(white, 14, 1.2), (lambda t: between(t.v, 0.64, 0.73, 0.004), gold)))
    hands.add(f, f.skins["hands"], skin("#C79A84"))
    wear.trousers(f, f.skins["lower"], cloth("#B8A894", 21), end=0.9)
    wear.boots(f, f.skins["feet"], leather("#7A3326", 31), top=0.5, cuff=1.0, thick=0.6)


# ---- The seven

def plain_cut(colour, **more):
    return lambda figure, skin: hair.cap(figure, skin, hair.strands(colour), **more)


def _person(build, face, look, dress, cut, **more):
    return Person(build, face, (look,) * 3, (cut,) * 3, dress, **more)


WOMAN = dict(shoulders=0.9, limbs=0.86, trunk=0.9, waist=0.86, hips=1.04, muscle=0.15, bust=0.95, neck=1.08, head=1.08, hands=0.95, feet=0.9)
HER_FACE = Face(jaw=0.88, chin=0.84, brow=0.5, nose=0.55, nose_wide=0.82, lips=1.35, wide=0.97)
PEOPLE = {
    "el_rm": _person(Build(1.82, shoulders=1.1, limbs=1.06, muscle=0.8, head=1.1, hands=1.1), Face(), Look(stubble=0.25), dress_knight,
                     plain_cut("#4A3020", rough=0.12)),
    "el_rf": _person(Build(1.72, **WOMAN), HER_FACE, Look("#E3B391", "#B98A4A", "#4E8A6E", "#B4554E", lashes=1.7, brow=0.6), dress_lady,
                     plain_cut("#C49A58", rough=0.1), style=Style(apart=1, arms=14, swing=1.5, elbows=24)),
    "el_ba": _person(Build(1.98, shoulders=1.3, limbs=1.22, trunk=1.16, muscle=1.3, head=1.06, neck=0.85, hands=1.25, feet=1.12), Face(jaw=1.15, chin=1.2, brow=1.4),
                     Look("#CE9873", "#A85A2A", "#5E90B0", stubble=0.8, brow=1.3, brow_tilt=0.6), dress_barbarian, plain_cut("#A85A2A", rough=0.2),
                     style=Style(apart=8, arms=22, elbows=28, hunch=4)),
    "ka_at": _person(Build(2.12, shoulders=1.42, limbs=1.34, trunk=1.26, muscle=1.5, head=1.0, neck=0.75, hands=1.35, feet=1.2, legs=0.95),
                     Face(jaw=1.25, chin=1.35, brow=1.9, nose_wide=1.4, lips=0.9, wide=1.03),
                     Look("#8A6450", "#1E1614", "#E8902A", "#6A3E34", brow=1.5, brow_tilt=0.9, age=0.4), dress_arch, plain_cut("#1E1614"),
                     style=Style(apart=10, arms=25, elbows=30, hunch=8), ears=0.7),
    "ka_tu": _person(Build(1.74, limbs=0.96, trunk=0.94, muscle=0.55, head=1.08, shoulders=1.0), Face(jaw=0.95, nose=1.2, brow=1.2),
                     Look("#A2765A", "#7A2E1A", "#E8A23A", "#83493C", brow=1.0, brow_tilt=0.4), dress_rogue, plain_cut("#7A2E1A"),
                     style=Style(apart=5, hunch=4, elbows=30), ears=1.0),
    "ka_wt": _person(Build(1.36, legs=0.82, shoulders=0.98, limbs=1.0, trunk=1.05, head=1.5, hands=1.45, feet=1.3, neck=0.7, muscle=0.1, belly=0.7, arms=1.05),
                     Face(nose=2.6, nose_wide=1.4, brow=1.3, jaw=0.95, wide=1.02), Look("#A98468", "#E6DED2", "#D8922E", "#8E5A4A", brow=2.0, age=1.0, scalp=0.2),
                     dress_elder, plain_cut("#E6DED2"), style=Style(apart=3, hunch=14, elbows=45, arms=16), ears=1.6),
    "ka_pu": _person(Build(1.70, **WOMAN), HER_FACE, Look("#C79A84", "#5A1E1E", "#E0963C", "#9E4440", lashes=1.7, brow=0.6), dress_puri,
                     plain_cut("#5A1E1E"), style=Style(apart=1, arms=15, swing=1.4, elbows=32), ears=1.0),
}

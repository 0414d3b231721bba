"""Who can be played: seven races, their proportions, faces, hair and clothes."""

from dataclasses import dataclass, replace

import numpy as np

from gen.figures import hands, wear
from gen.figures.clips import Style
from gen.figures.fabric import (between, cloth, collar, fringe, fur, gold, hem, layers, leather, mail, metal, muscles, plain, seam, skin, strip,
                                strips)
from gen.figures.face import Look
from gen.figures.hair import BALD, SHAVED, beard, crest, cropped, mane, shoulder_long, tied, topknot, tusks, wisps
from gen.figures.head import Face
from gen.figures.skeleton import CHEST, HIPS, WAIST, Build
from gen.paint import smooth


@dataclass(frozen=True)
class Person:
    build: Build
    face: Face
    looks: tuple  # three faces to choose from
    cuts: tuple  # three ways to wear the hair
    dress: object  # dress(figure) clothes the figure
    style: Style = Style()
    ears: float = 0.0


def edged(base, width=0.012, gap=0.006):
    """Gold along both ends."""
    return layers(base, (hem(width, gap), gold), (collar(width, gap), gold))


def sleeves(figure, paint, *rings, columns=10, **more):
    """`rings`: (place, thickness in centimetres); the shoulder is rounded off."""
    first, cm = rings[0][1], figure.size / 100
    over = [(0, first * cm * share, rise) for share, rise in ((0.9, 90), (1, 50), (1, 20))]
    figure.on_arms(figure.skins["upper"], [*over, *((place, thick * cm) for place, thick in rings)], columns, paint, **more)


def cape(figure, outside, inside, collar_paint, **more):
    """A long cloak with a thick collar, for the hall."""
    wear.cloak(figure, figure.skins["upper"], layers(outside, (hem(0.03, 0.01), gold)), inside, **more)
    wear.collar(figure, figure.skins["upper"], collar_paint, thick=3.4, rises=(50, 42, 33, 24, 15), edge=1.6).festive = True


def bare(figure, colour, flush="#B4523E"):
    """A naked chest and arms."""
    wear.shirt(figure, figure.skins["upper"], muscles(figure, colour, flush), 0, neckline=60, bare=True, columns=24)
    rings = [(0, 0, 80), (0, 0, 50), (0, 0, 25), *((place, 0) for place in np.linspace(0.05, 0.98, 10))]
    figure.on_arms(figure.skins["upper"], rings, 12, skin(colour, flush=flush), smooth=figure.body)


# ---- People of tide and tower

def dress_knight(f):
    upper, blue, white = f.skins["upper"], "#2F5C98", "#D8CEB8"
    stripe = lambda wide: ((strip(0, wide), cloth(white, 12)), (strip(wide / 2, 0.008), gold), (strip(-wide / 2, 0.008), gold))
    wear.shirt(f, upper, layers(cloth(blue, 11), *stripe(0.1), (collar(0.016), gold)), 1.2, columns=20)
    wear.belt(f, upper, leather("#5A3824"))
    wear.skirt(f, upper, layers(cloth(blue, 13, wide=0.09), *stripe(0.13), (hem(0.024, 0.008), gold)), columns=26)
    sleeves(f, mail(), (0.2, 0.4), (0.35, 0.8), (0.5, 0.8), (0.56, 0.8), (0.66, 0.5))
    wear.pauldrons(f, upper, layers(metal(), (hem(0.011, 0.006), gold)), plates=3)
    cape(f, cloth("#23406E", 15, 1.2, wide=0.1, long=0.9), cloth("#5A2A2A", 16), cloth("#23406E", 18, 1.5, wide=0.05))
    wear.bracers(f, f.skins["hands"], edged(leather("#4E3324")))
    hands.add(f, f.skins["hands"], leather("#6B4A30", 8), 0.0015)
    wear.trousers(f, f.skins["lower"], cloth("#4A4038", 21, 0.5))
    wear.boots(f, f.skins["feet"], leather("#4E3324", 31))


def dress_lady(f):
    upper, blue, white = f.skins["upper"], "#34659E", "#E4DAC6"
    heart = lambda t: smooth(-0.004, 0.004, t.down - 0.185 - 0.03 * np.cos(t.across * 22))
    wear.shirt(f, upper, layers(cloth(white, 11, 0.8), (heart, leather("#2C4468", 5)), (lambda t: heart(t) * smooth(0.012, 0.009, t.down - 0.185 - 0.03 * np.cos(t.across * 22)), gold),
                                (strip(0, 0.03), cloth(white, 12)), (seam(0.017, 0.012), gold), (seam(-0.017, 0.012), gold)), 0.7, neckline=44, columns=22)
    wear.belt(f, upper, leather("#5A3824"), thick=1.9, high=3.5)
    side = lambda t: np.minimum(t.u, 1 - t.u)
    coat = layers(cloth(blue, 13, 1.2, wide=0.08), (hem(0.018, 0.012), gold), (lambda t: between(side(t), 0.01, 0.028, 0.002), gold))
    wear.skirt(f, upper, coat, long=64, flare=0.85, wide=11.5, open_front=0.2, columns=24, waves=7, lining=cloth("#D8CDB8", 19))
    sleeves(f, cloth(white, 14), (0.04, 1.9), (0.14, 2.0), (0.26, 1.3), (0.34, 0.8), (0.5, 0.8), (0.56, 0.8), (0.66, 0.4))
    wear.pauldrons(f, upper, edged(leather("#2C4468", 8), 0.008, 0.005), plates=1, thick=2.9, down=0.17)
    cape(f, cloth("#D5DCE2", 15, wide=0.1, long=0.9), cloth("#34659E", 16), fur("#B9B4B0", 18, tips="#F4F0EA"), long=100, flare=0.85)
    wear.bracers(f, f.skins["hands"], edged(leather("#4E3A2A")), start=0.6, thick=0.9)
    hands.add(f, f.skins["hands"], skin("#E6B797"))
    wear.trousers(f, f.skins["lower"], cloth("#CFC4B0", 21, 0.5))
    wear.boots(f, f.skins["feet"], layers(leather("#5B3B28", 31), (collar(0.012, 0.01), gold)), top=0.03, thick=0.7, cuff=1.3)


def dress_barbarian(f):
    upper, hide, pelt = f.skins["upper"], leather("#5B3B27", 10), fur("#64574E", 9, tips="#D6CAB8")
    bare(f, "#CE9873")
    straps = leather("#4A2E1E", 7)
    for side in (1, -1):
        wear.strap(f, upper, straps, [(CHEST, side * 9, 21, -1), (CHEST, side * 12, 17, 4), (CHEST, side * 3, 6, 12), (WAIST, side * -12, 6, 8), (WAIST, side * -14, 0, -2)], 4.5)
    wear.disc(f, upper, f.at(CHEST, 0, 3, 13.5 * f.skeleton.build.trunk), (0, 0, 1), (3.4, 3.4), metal("#9A7A45"), (CHEST,))
    wear.collar(f, upper, fringe(pelt, 0.075), thick=5.5, drop=0.1, rises=(52, 42, 30, 18, 6))
    wear.belt(f, upper, leather("#6E4A30"), high=7, thick=2.8, big=1.1)
    wear.skirt(f, upper, fringe(layers(hide, (hem(0.13), pelt)), 0.06), long=36, flare=1.1, columns=24, waves=7)
    wear.bracers(f, f.skins["hands"], layers(leather("#4A2E1E"), (collar(0.05), pelt)), thick=1.4)
    hands.add(f, f.skins["hands"], skin("#CE9873"))
    wear.trousers(f, f.skins["lower"], leather("#4F4238", 21, 0.3))
    wear.boots(f, f.skins["feet"], layers(leather("#4A2E1E", 31), (collar(0.1), pelt), (lambda t: between(t.down % 0.07, 0, 0.012) * (t.v < 0.62), straps)), cuff=3)


# ---- People of ember and stone

def dress_arch(f):
    upper, dark, ash = f.skins["upper"], leather("#33221C", 7), "#8E6954"
    bare(f, ash, "#7A2E1E")
    wear.strap(f, upper, dark, [(CHEST, 9, 20, -7), (CHEST, 11, 21, -1), (CHEST, 12, 17, 5), (CHEST, 3, 6, 12), (WAIST, -12, 6, 8), (WAIST, -14, 0, -2)], 6)
    iron = layers(metal("#5E5A5C"), (hem(0.014, 0.01), gold))
    wear.pauldrons(f, upper, iron, thick=3.5, plates=3, down=0.2)
    wear.belt(f, upper, dark, high=9, thick=3.2, big=1.0, buckle=metal("#9A7A45"))
    kilt = wear.skirt(f, upper, strips(layers(leather("#4A3228", 10), (hem(0.014, 0.012), metal("#9A7A45"))), 17, 0.24), long=34, flare=1.1, columns=24, waves=6, deep=0.5)
    red = layers(cloth("#8E2F20", 13, 1.1), (hem(0.03, 0.012), gold), (strip(0.1, 0.008), gold), (strip(-0.1, 0.008), gold))
    wear.panel(f, upper, red, kilt, long=62, width=22)
    wear.panel(f, upper, red, kilt, long=58, width=24, behind=True)
    wear.bracers(f, f.skins["hands"], iron, thick=1.6)
    hands.add(f, f.skins["hands"], skin(ash, flush="#7A2E1E"))
    wear.trousers(f, f.skins["lower"], cloth("#3B302E", 21, 0.5))
    wear.boots(f, f.skins["feet"], layers(dark, (collar(0.07, 0.004), metal("#5E5A5C")), (collar(0.012, 0.07), gold)), cuff=2.4)


def dress_rogue(f):
    upper, brown, dark = f.skins["upper"], leather("#5E3325", 11), leather("#33241C", 7)
    wear.shirt(f, upper, layers(brown, (strip(0, 0.012), plain("#2A1714")), *((seam(side * place, 0.02), gold) for side in (1, -1) for place in (0.016, 0.075))), 1.0)
    wear.collar(f, upper, cloth("#A8452A", 16, 1.6, wide=0.05), thick=4.4, edge=1.6)
    wear.belt(f, upper, dark, high=4)
    wear.strap(f, upper, dark, [(CHEST, 8, 20, -7), (CHEST, 9, 21, -1), (CHEST, 10, 17, 5), (CHEST, 2, 6, 12), (WAIST, -11, 6, 8), (HIPS, -15, 6, 0)], 3.2, thick=1.0)
    wear.skirt(f, upper, layers(leather("#4F2A20", 13), (hem(0.012, 0.008), gold)), long=34, flare=0.9, open_front=0.14, columns=22, waves=5, deep=0.6)
    for place in (10, -12.5):
        wear.pouch(f, upper, leather("#6E4830", 15), place)
    sleeves(f, cloth("#40383A", 14), (0.06, 0.9), (0.2, 0.9), (0.35, 0.9), (0.5, 0.8), (0.56, 0.8), (0.64, 0.4))
    wear.pauldrons(f, upper, layers(leather("#3A2820", 8), (hem(0.009, 0.005), gold)), plates=3, sides=(-1,))
    wear.bracers(f, f.skins["hands"], edged(leather("#3A2820")), start=0.58)
    hands.add(f, f.skins["hands"], leather("#3A2820", 8), 0.0012)
    wear.trousers(f, f.skins["lower"], cloth("#37302E", 21, 0.5))
    wear.boots(f, f.skins["feet"], layers(leather("#3A2820", 31), (lambda t: between(t.down % 0.075, 0, 0.013) * (t.v < 0.6), dark)), top=0.1, cuff=1.5)


def dress_elder(f):
    upper, wine, straw = f.skins["upper"], "#6E2839", cloth("#C19C58", 12)
    robe = lambda seed: cloth(wine, seed, 1.2, wide=0.06)
    wear.shirt(f, upper, layers(robe(11), (strip(0, 0.07), straw), (strip(0.037, 0.006), plain("#3A1420")), (strip(-0.037, 0.006), plain("#3A1420"))), 1.4)
    wear.collar(f, upper, layers(cloth("#3C2230", 16), (hem(0.016, 0.006), gold)), thick=2.8, drop=0.12)
    wear.belt(f, upper, cloth("#C19C58", 17, 1.5, 0.03), high=4, thick=2.4, buckle=None)
    wear.skirt(f, upper, layers(robe(13), (strip(0, 0.1), straw), (hem(0.03, 0.02), gold)), long=76, flare=0.7, columns=28, waves=7, deep=1.4)
    wide_sleeves(f, layers(robe(14), (hem(0.018, 0.012), gold)), 1.0)
    hands.add(f, f.skins["hands"], skin("#AD8A6E"))
    wear.boots(f, f.skins["feet"], leather("#4A2A22", 31), top=0.45, cuff=1.2)


def wide_sleeves(f, paint, wide):
    sleeves(f, paint, (0.1, 1.4), (0.3, 1.4), (0.5, 1.6 + 0.6 * wide), (0.62, 1.8 + 1.2 * wide), (0.76, 2 + 2.4 * wide), (0.9, 2 + 3.8 * wide),
            (0.9, 1 + 3.6 * wide), (0.7, 0.8), columns=12, inner=2)


def dress_puri(f):
    upper, ivory, ember = f.skins["upper"], "#DDCBB4", "#98402C"
    point = lambda t: smooth(-0.004, 0.004, t.down - 0.17 - 0.5 * np.abs(t.across) * (t.z > 0))
    wear.shirt(f, upper, layers(cloth(ember, 12), (point, cloth(ivory, 11)), (lambda t: point(t) * smooth(0.012, 0.009, t.down - 0.17 - 0.5 * np.abs(t.across) * (t.z > 0)), gold)),
               0.7, neckline=44)
    wear.collar(f, upper, edged(cloth("#5A2420", 16), 0.01, 0.004), thick=1.7, rises=(50, 42, 35, 28, 21))
    wear.belt(f, upper, gold, high=3, thick=1.8)
    gown = wear.skirt(f, upper, layers(cloth(ivory, 13, 1.2, wide=0.06), (hem(0.02, 0.02), gold)), long=82, flare=0.62, wide=11.5, columns=28, waves=8)
    wear.panel(f, upper, layers(cloth(ember, 18), (hem(0.03, 0.012), gold), (strip(0.075, 0.007), gold), (strip(-0.075, 0.007), gold)), gown, long=76, width=17)
    wide_sleeves(f, layers(cloth(ivory, 14, 1.2), (hem(0.018, 0.012), gold), (lambda t: t.v < 0.16, cloth(ember, 15))), 0.7)
    cape(f, cloth("#5A2420", 15, 1.2, wide=0.1, long=0.9), cloth(ember, 16), cloth("#5A2420", 18, 1.5, wide=0.05), long=104, flare=0.85)
    hands.add(f, f.skins["hands"], skin("#CBA08A"))
    wear.trousers(f, f.skins["lower"], cloth("#B8A894", 21), end=0.9)
    wear.boots(f, f.skins["feet"], leather("#7A3326", 31), top=0.5, cuff=1.0, thick=0.6)


# ---- War paint: paint(side, x, y, z) -> colour, cover. Centimetres of the face

def stripes(colour):
    """Two fingers drawn down over each eye."""
    return lambda side, x, y, z: (colour, 0.75 * smooth(0.5, 0.35, np.abs(np.abs(x - 3.3) - 0.55)) * between(y, 7.6, 15.4, 0.4) * smooth(1, 3, z))


def mask(colour):
    """A band across the eyes."""
    return lambda side, x, y, z: (colour, 0.7 * between(y + 0.06 * x, 10.6, 13.2, 0.25) * smooth(0, 2, z))


def marks(colour):
    """Three small drops below each eye."""
    return lambda side, x, y, z: (colour, sum(0.85 * smooth(0.26, 0.16, np.hypot(x - 2.4 - 0.85 * i, (y - 9.6 - 0.12 * i) * 0.6)) for i in range(3)) * smooth(1, 3, z))


# ---- The seven

WOMAN = dict(shoulders=0.9, limbs=0.86, trunk=0.9, waist=0.86, hips=1.04, muscle=0.15, bust=0.95, neck=1.0, head=1.1, hands=0.95, feet=0.9)
HER_FACE = Face(jaw=0.86, chin=0.82, brow=0.35, nose=0.35, nose_wide=0.78, lips=1.35, wide=0.98, full=1.0, cheeks=0.9)
HERS = dict(lashes=1.7, brow=0.62, brow_tilt=-0.7, eye_size=1.16, flush=1.2)


def _three(look, *others):
    return (look, *(replace(look, **other) for other in others))


PEOPLE = {
    "el_rm": Person(
        Build(1.82, shoulders=1.1, limbs=1.06, muscle=0.8, head=1.1, hands=1.1), Face(),
        _three(Look("#D9A27C", "#4A3020", "#4E7FA8", stubble=0.2), dict(skin="#C08A62", hair="#2A1C16", eyes="#6A4A2A", stubble=0.85),
               dict(skin="#E0B08E", hair="#8A5A30", eyes="#5A8A5A", stubble=0.1, age=0.5)),
        (cropped("#4A3020"), shoulder_long("#3A261C", 5, fringe=False), tied("#8A5A30", 14, 20, wide=2.0)), dress_knight),
    "el_rf": Person(
        Build(1.72, **WOMAN), HER_FACE,
        _three(Look("#E6B797", "#A87A40", "#4E8A6E", "#B8564E", **HERS), dict(skin="#C4906C", hair="#2E1C18", eyes="#6A4426", lips="#A04A40"),
               dict(skin="#EDC4A8", hair="#8A3A20", eyes="#4E7FA8", lips="#C2605A")),
        (shoulder_long("#C79C5A", 17), tied("#3A2420", 38, 22), tied("#9A4526", 34, 2, braid=True)), dress_lady,
        Style(apart=1, arms=14, swing=1.5, elbows=24)),
    "el_ba": Person(
        Build(1.98, shoulders=1.28, limbs=1.2, trunk=1.14, waist=1.08, muscle=1.2, head=1.08, neck=0.85, hands=1.22, feet=1.12), Face(jaw=1.12, chin=1.15, brow=1.4),
        _three(Look("#CE9873", "#9A5228", "#5E90B0", stubble=0.8, brow=1.3, brow_tilt=0.6, paint=stripes("#3A6A92"), more=(beard("#9A5228", 6, braids=2),)),
               dict(hair="#C09A58", paint=mask("#3A6A92"), more=(beard("#C09A58", 3.5),)), dict(hair="#6A6460", age=0.8, paint=None, more=(beard("#8A847C", 10, 0.9),))),
        (mane("#9A5228", 13), tied("#C09A58", 30, 30, wide=3.2, braid=True), crest("#6A6460", 3, 14)), dress_barbarian,
        Style(apart=8, arms=22, elbows=28, hunch=4)),
    "ka_at": Person(
        Build(2.12, shoulders=1.38, limbs=1.3, trunk=1.22, waist=1.12, muscle=1.35, head=1.04, neck=0.75, hands=1.35, feet=1.2, legs=0.95),
        Face(jaw=1.22, chin=1.35, brow=1.9, nose_wide=1.4, lips=0.9, wide=1.03),
        _three(Look("#8E6954", "#1E1614", "#E8902A", "#6A3E34", brow=1.5, brow_tilt=0.9, age=0.4, more=(tusks(1.9), beard("#1E1614", 5, 0.6, moustache=False))),
               dict(skin="#7A6258", paint=stripes("#B8442A"), more=(tusks(2.4),)), dict(skin="#9A7058", age=1.0, hair="#5A5450", more=(tusks(1.5), beard("#5A5450", 9, 0.7)))),
        (topknot("#1E1614", 17), crest("#1E1614", 4.5, 12), mane("#4A4440", 11, BALD)), dress_arch, Style(apart=10, arms=25, elbows=30, hunch=7), 0.7),
    "ka_tu": Person(
        Build(1.74, limbs=0.96, trunk=0.94, muscle=0.55, head=1.1, shoulders=1.0), Face(jaw=0.95, nose=1.1, brow=1.2),
        _three(Look("#A87C60", "#6E2C1A", "#E8A23A", "#83493C", brow=1.0, brow_tilt=0.5),
               dict(skin="#8E6A56", paint=mask("#3A1E1A")), dict(skin="#B48A6C", more=(beard("#6E2C1A", 3, 0.4, moustache=False),))),
        (cropped("#7A2E1A", parting=-1), crest("#7A2E1A", 4, 8), tied("#3A2018", 22, 26, SHAVED)), dress_rogue, Style(apart=5, hunch=4, elbows=30), 1.0),
    "ka_wt": Person(
        Build(1.38, legs=0.84, shoulders=0.98, limbs=1.0, trunk=1.05, head=1.46, hands=1.4, feet=1.3, neck=0.3, muscle=0.1, belly=0.7, arms=1.02),
        Face(nose=2.4, nose_wide=1.5, brow=1.3, jaw=0.95, wide=1.02, full=0.7),
        _three(Look("#AD8A6E", "#D8D0C4", "#D8922E", "#8E5A4A", brow=2.0, age=1.0, scalp=0.15, eye_size=1.1, more=(beard("#D8D0C4", 12, 0.9),)),
               dict(more=(beard("#D8D0C4", 5, 0.7),)), dict(hair="#8A8078", skin="#9C7C66", more=(beard("#8A8078", 9, 0.8, 2),))),
        (wisps("#D8D0C4"), mane("#D8D0C4", 8), topknot("#8A8078", 12, BALD)), dress_elder, Style(apart=3, hunch=14, elbows=45, arms=16, step=0.8), 1.2),
    "ka_pu": Person(
        Build(1.70, **WOMAN), HER_FACE,
        _three(Look("#CBA08A", "#5A1E1E", "#E0963C", "#9E4440", paint=marks("#B8442A"), **HERS), dict(skin="#B08876", hair="#1E1618", paint=None),
               dict(skin="#D8B29C", hair="#C8B8A0", paint=marks("#C19A48"))),
        (shoulder_long("#6A2420", 26), tied("#2A1C20", 46, 30), shoulder_long("#CFC0AA", 15)), dress_puri, Style(apart=1, arms=15, swing=1.4, elbows=32), 1.0),
}

"""What the seven races wear, from the skin outwards."""

import numpy as np

from gen.drawing.paint import smooth
from gen.figures import hands, wear
from gen.figures.fabric import (
    between, cloth, collar, fur, gold, hem, layers, leather, mail, metal, muscles, plain, seam, skin, strip, strips)
from gen.figures.skeleton import CHEST, WAIST

TANNED, ASHEN, AGED, ROSY = "#CE9873", "#8E6954", "#AD8A6E", "#CBA08A"  # skins that the clothes don't hide


def edged(base, width=0.012, gap=0.006):
    """Gold along both ends."""
    return layers(base, (hem(width, gap), gold), (collar(width, gap), gold))


def below(line, paint):
    """Another material from a line down: `line(texels)` says how many metres below the collar; gold runs along it."""
    past = lambda t: t.down - line(t)
    return (lambda t: smooth(-0.004, 0.004, past(t)), paint), (lambda t: between(past(t), 0, 0.01, 0.003), gold)


def wound(t):
    """Straps round a boot's shaft."""
    return between(t.down % 0.072, 0, 0.012) * (t.v < 0.6)


def sleeves(figure, paint, *rings, columns=10, **more):
    """`rings`: (place, thickness in centimetres); the shoulder is rounded off."""
    first, cm = rings[0][1], figure.size / 100
    over = [(0, first * cm * share, rise) for share, rise in ((0.9, 90), (1, 50), (1, 20))]
    figure.on_arms(figure.skins["upper"], [*over, *((place, thick * cm) for place, thick in rings)], columns, paint, **more)


def wide_sleeves(f, paint, wide):
    sleeves(f, paint, (0.1, 1.4), (0.3, 1.4), (0.5, 1.6 + 0.6 * wide), (0.62, 1.8 + 1.2 * wide), (0.76, 2 + 2.4 * wide),
            (0.9, 2 + 3.8 * wide), (0.9, 1 + 3.6 * wide), (0.7, 0.8), columns=12, inner=2)


def baldric(figure, paint, side, width, thick=0.5):
    """A strap over one shoulder and under the other arm."""
    front = [(CHEST, side * 9, 21, -1), (CHEST, side * 12, 17, 5), (CHEST, side * 3, 6, 12), (WAIST, side * -12, 6, 8)]
    behind = [(WAIST, side * -15, 2, -1), (WAIST, side * -11, 9, -9), (CHEST, side * 1, 6, -12), (CHEST, side * 9, 17, -9),
              (CHEST, side * 9, 21, -2)]
    wear.strap(figure, figure.skins["upper"], paint, front + behind, width, thick)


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
    bodice = below(lambda t: 0.185 + 0.03 * np.cos(t.across * 22), leather("#2C4468", 5))
    lacing = (strip(0, 0.03), cloth(white, 12)), (seam(0.017, 0.012), gold), (seam(-0.017, 0.012), gold)
    wear.shirt(f, upper, layers(cloth(white, 11, 0.8), *bodice, *lacing), 0.7, neckline=44, columns=22)
    wear.belt(f, upper, leather("#5A3824"), thick=1.9, high=3.5)
    border = lambda t: between(np.minimum(t.u, 1 - t.u), 0.01, 0.028, 0.002)
    wear.skirt(f, upper, layers(cloth(blue, 13, 1.2, wide=0.08), (hem(0.018, 0.012), gold), (border, gold)),
               long=64, flare=0.85, wide=11.5, open_front=0.2, columns=24, waves=7, lining=cloth("#D8CDB8", 19))
    sleeves(f, cloth(white, 14), (0.04, 1.9), (0.14, 2.0), (0.26, 1.3), (0.34, 0.8), (0.5, 0.8), (0.56, 0.8), (0.66, 0.4))
    wear.pauldrons(f, upper, edged(leather("#2C4468", 8), 0.008, 0.005), plates=1, thick=2.9, down=0.17)
    cape(f, cloth("#D5DCE2", 15, wide=0.1, long=0.9), cloth(blue, 16), fur("#B9B4B0", 18, tips="#F4F0EA"), long=100, flare=0.85)
    wear.bracers(f, f.skins["hands"], edged(leather("#4E3A2A")), start=0.6, thick=0.9)
    hands.add(f, f.skins["hands"], leather("#6E4A34", 8), 0.001)
    wear.trousers(f, f.skins["lower"], cloth("#CFC4B0", 21, 0.5), end=0.56)
    wear.boots(f, f.skins["feet"], layers(leather("#5B3B28", 31), (collar(0.012, 0.01), gold)), top=0.03, thick=0.7, cuff=1.3)


def dress_barbarian(f):
    upper, hide, pelt = f.skins["upper"], leather("#5B3B27", 10), fur("#64574E", 9, tips="#D6CAB8")
    bare(f, TANNED)
    straps = leather("#4A2E1E", 7)
    for side in (1, -1):
        baldric(f, straps, side, 4.5)
    wear.disc(f, upper, f.at(CHEST, 0, 3, 13.5 * f.skeleton.build.trunk), 3.4, metal("#9A7A45"), (CHEST,))
    wear.ragged(wear.collar(f, upper, pelt, thick=5.5, drop=0.13, rises=(52, 42, 30, 18, 6), columns=26))
    wear.belt(f, upper, leather("#3E281C"), high=7, thick=2.8, big=1.1)
    wear.skirt(f, upper, layers(hide, (hem(0.12), pelt)), long=38, flare=1.1, columns=30, waves=7, points=0.6)
    wear.bracers(f, f.skins["hands"], layers(leather("#4A2E1E"), (collar(0.05), pelt)), thick=1.4)
    hands.add(f, f.skins["hands"], skin(TANNED))
    wear.trousers(f, f.skins["lower"], leather("#4F4238", 21, 0.3))
    wear.boots(f, f.skins["feet"], layers(leather("#4A2E1E", 31), (collar(0.1), pelt), (wound, straps)), cuff=3)


# ---- People of ember and stone

def dress_arch(f):
    upper, dark = f.skins["upper"], leather("#33221C", 7)
    bare(f, ASHEN, "#7A2E1E")
    baldric(f, dark, 1, 6)
    iron = layers(metal("#5E5A5C"), (hem(0.014, 0.01), gold))
    wear.pauldrons(f, upper, iron, thick=3.5, plates=3, down=0.2)
    wear.belt(f, upper, dark, high=9, thick=3.2, big=1.0, buckle=metal("#9A7A45"))
    studded = layers(leather("#4A3228", 10), (hem(0.014, 0.012), metal("#9A7A45")))
    kilt = wear.skirt(f, upper, strips(studded, 17, 0.22), long=34, flare=1.1, columns=24, waves=6, deep=0.5)
    red = layers(cloth("#8E2F20", 13, 1.1), (hem(0.03, 0.012), gold), (strip(0.1, 0.008), gold), (strip(-0.1, 0.008), gold))
    wear.panel(f, upper, red, kilt, long=62, width=22)
    wear.panel(f, upper, red, kilt, long=58, width=24, behind=True)
    wear.bracers(f, f.skins["hands"], iron, thick=1.6)
    hands.add(f, f.skins["hands"], skin(ASHEN, flush="#7A2E1E"))
    wear.trousers(f, f.skins["lower"], cloth("#3B302E", 21, 0.5))
    wear.boots(f, f.skins["feet"], layers(dark, (collar(0.07, 0.004), metal("#5E5A5C")), (collar(0.012, 0.07), gold)), cuff=2.4)


def dress_rogue(f):
    upper, brown, dark = f.skins["upper"], leather("#5E3325", 11), leather("#33241C", 7)
    seams = ((seam(place, 0.02), gold) for place in (-0.075, -0.016, 0.016, 0.075))
    wear.shirt(f, upper, layers(brown, (strip(0, 0.012), plain("#2A1714")), *seams), 1.0)
    wear.collar(f, upper, cloth("#A8452A", 16, 1.6, wide=0.05), thick=4.4, edge=1.6)
    wear.belt(f, upper, dark, high=4)
    baldric(f, dark, 1, 3.2, 1.0)
    coat = wear.skirt(f, upper, layers(leather("#4F2A20", 13), (hem(0.012, 0.008), gold)),
                      long=34, flare=0.9, open_front=0.14, columns=22, waves=5, deep=0.6)
    for place in (0.12, 0.84):
        wear.pouch(f, upper, leather("#6E4830", 15), coat, place)
    sleeves(f, cloth("#40383A", 14), (0.06, 0.9), (0.2, 0.9), (0.35, 0.9), (0.5, 0.8), (0.56, 0.8), (0.64, 0.4))
    wear.pauldrons(f, upper, layers(leather("#3A2820", 8), (hem(0.009, 0.005), gold)), plates=3, sides=(-1,))
    wear.bracers(f, f.skins["hands"], edged(leather("#3A2820")), start=0.58)
    hands.add(f, f.skins["hands"], leather("#3A2820", 8), 0.0012)
    wear.trousers(f, f.skins["lower"], cloth("#37302E", 21, 0.5))
    wear.boots(f, f.skins["feet"], layers(leather("#3A2820", 31), (wound, dark)), top=0.1, cuff=1.5)


def dress_elder(f):
    upper, wine, straw = f.skins["upper"], "#6E2839", cloth("#C19C58", 12)
    robe = lambda seed: cloth(wine, seed, 1.2, wide=0.06)
    edges = ((strip(place, 0.006), plain("#3A1420")) for place in (-0.037, 0.037))
    wear.shirt(f, upper, layers(robe(11), (strip(0, 0.07), straw), *edges), 1.4)
    wear.collar(f, upper, layers(cloth("#3C2230", 16), (hem(0.016, 0.006), gold)), thick=2.8, drop=0.12)
    wear.belt(f, upper, cloth("#C19C58", 17, 1.5, 0.03), high=4, thick=2.4, buckle=None)
    wear.skirt(f, upper, layers(robe(13), (strip(0, 0.1), straw), (hem(0.03, 0.02), gold)),
               long=76, flare=0.7, columns=28, waves=7, deep=1.4)
    wide_sleeves(f, layers(robe(14), (hem(0.018, 0.012), gold)), 1.0)
    hands.add(f, f.skins["hands"], skin(AGED))
    wear.trousers(f, f.skins["lower"], cloth("#3C2230", 21), end=0.9)
    wear.boots(f, f.skins["feet"], leather("#4A2A22", 31), top=0.45, cuff=1.2)


def dress_puri(f):
    upper, ivory, ember = f.skins["upper"], "#DDCBB4", "#98402C"
    bodice = below(lambda t: 0.17 + 0.5 * np.abs(t.across) * (t.z > 0), cloth(ivory, 11))
    wear.shirt(f, upper, layers(cloth(ember, 12), *bodice), 0.7, neckline=44)
    wear.collar(f, upper, edged(cloth("#5A2420", 16), 0.01, 0.004), thick=1.7, rises=(50, 42, 35, 28, 21))
    wear.belt(f, upper, gold, high=3, thick=1.8)
    gown = wear.skirt(f, upper, layers(cloth(ivory, 13, 1.2, wide=0.06), (hem(0.02, 0.02), gold)),
                      long=82, flare=0.62, wide=11.5, columns=28, waves=8)
    borders = ((strip(place, 0.007), gold) for place in (-0.075, 0.075))
    wear.panel(f, upper, layers(cloth(ember, 18), (hem(0.03, 0.012), gold), *borders), gown, long=76, width=17)
    wide_sleeves(f, layers(cloth(ivory, 14, 1.2), (hem(0.018, 0.012), gold), (lambda t: t.v < 0.16, cloth(ember, 15))), 0.7)
    cape(f, cloth("#5A2420", 15, 1.2, wide=0.1, long=0.9), cloth(ember, 16), cloth("#5A2420", 18, 1.5, wide=0.05),
         long=104, flare=0.85)
    hands.add(f, f.skins["hands"], skin(ROSY))
    wear.trousers(f, f.skins["lower"], cloth("#B8A894", 21), end=0.9)
    wear.boots(f, f.skins["feet"], leather("#7A3326", 31), top=0.5, cuff=1.0, thick=0.6)

"""People who can't be played: four of the town, and the bandit of the reeds."""

import numpy as np

from gen.figures import hands, outfits, wear
from gen.figures.clips import Style
from gen.figures.fabric import (
    between, cloth, collar, gold, hem, layers, leather, mail, metal, seam, skin, strip, strips)
from gen.figures.face import Look
from gen.figures.hair import beard, cropped, shoulder_long, tied
from gen.figures.head import Face
from gen.figures.people import HER_FACE, HERS, WOMAN, Person, mask
from gen.figures.skeleton import Build
from gen.figures.surfaces import straw

RUDDY, FAIR, SALLOW = "#D09A76", "#E2B294", "#B08E68"


def dress_trader(f):
    upper, linen, green = f.skins["upper"], "#DCCFB2", "#4E6A44"
    buttons = lambda t: np.hypot(t.across - 0.055, t.down % 0.06 - 0.03) < 0.009
    wear.shirt(f, upper, layers(cloth(green, 11), (strip(0, 0.07), cloth(linen, 12)), (buttons, gold)), 1.3, columns=20)
    wear.belt(f, upper, leather("#4A2E1E"), high=6, thick=2.6)
    coat = wear.skirt(f, upper, layers(cloth(green, 13), (hem(0.02, 0.01), cloth("#C19C58"))), long=30, columns=22)
    wear.panel(f, upper, layers(leather("#8A5E3A", 14), (seam(0.13), gold), (seam(-0.13), gold)), coat, long=56,
               width=30)
    wear.pouch(f, upper, leather("#6E4830", 15), coat, 0.72, 10, 9)
    outfits.sleeves(f, cloth(linen, 14, 1.3), (0.06, 1.6), (0.25, 1.9), (0.45, 1.6), (0.54, 2.4), (0.6, 2.2), (0.61, 0))
    f.on_arms(upper, [(place, 0) for place in np.linspace(0.56, 0.98, 5)], 10, skin(RUDDY))
    hands.add(f, upper, skin(RUDDY))
    wear.trousers(f, upper, cloth("#5A4A3E", 21, 0.6), thick=1.2)
    wear.boots(f, upper, leather("#4A2E1E", 31), cuff=2.4)
    wear.hat(f, upper, ((26.5, 0), (26, 7), (23.5, 12), (20.5, 11.5), (19.5, 9.4), (16.5, 9.4), (16.5, 7)),
             layers(cloth("#8A3428", 17), (hem(0.03, 0.02), leather("#3A2820"))))


def dress_hostess(f):
    upper, linen, plum = f.skins["upper"], "#E8DEC8", "#7A3E52"
    bodice = outfits.below(lambda t: 0.19 + 0.02 * np.cos(t.across * 22), leather("#4A3028", 5))
    wear.shirt(f, upper, layers(cloth(linen, 11), *bodice, (seam(0.012, 0.014), gold), (seam(-0.012, 0.014), gold)),
               0.7, 44)
    wear.ragged(wear.collar(f, upper, layers(cloth("#C9963E", 16, 1.4), (hem(0.015, 0.01), cloth(plum))), thick=2,
                            edge=1.2))
    wear.belt(f, upper, cloth(linen, 17), high=3.5, thick=1.8, buckle=None)
    gown = wear.skirt(f, upper, layers(cloth(plum, 13, 1.3, wide=0.06), (hem(0.03, 0.04), cloth("#C9963E"))),
                      long=84, flare=0.85, wide=12, columns=26, waves=8)
    wear.panel(f, upper, layers(cloth(linen, 18, 1.2), (hem(0.012, 0.03), cloth(plum))), gown, long=62, width=27)
    outfits.sleeves(f, cloth(linen, 14), (0.04, 2.0), (0.18, 2.6), (0.34, 1.4), (0.52, 1.2), (0.62, 1.6), (0.63, 0))
    f.on_arms(upper, [(place, 0) for place in np.linspace(0.58, 0.98, 5)], 10, skin(FAIR))
    hands.add(f, upper, skin(FAIR))
    wear.boots(f, upper, leather("#5B3B28", 31), top=0.3, cuff=1.0, thick=0.6)


def dress_captain(f):
    upper, blue, white, brown = f.skins["upper"], "#2F5684", "#E4DAC6", leather("#4A2E1E", 31)
    steel = outfits.edged(metal("#A9B4BE"), 0.01, 0.005)
    wear.shirt(f, upper, layers(metal("#A9B4BE"), *outfits.below(lambda t: 0.27, cloth(blue, 11))), 1.1, columns=22)
    wear.collar(f, upper, cloth(blue, 16, 1.4), thick=2.2, edge=1.2)
    wear.belt(f, upper, brown, high=4, thick=2)
    coat = wear.skirt(f, upper, layers(cloth(blue, 13, wide=0.08), (hem(0.02, 0.01), gold)), long=48, flare=0.9,
                      wide=11.5, columns=24, waves=7)
    wear.panel(f, upper, layers(cloth(white, 18), (hem(0.02, 0.01), gold)), coat, long=54, width=15)
    outfits.sleeves(f, mail(), (0.2, 0.4), (0.35, 0.8), (0.5, 0.8), (0.56, 0.8), (0.66, 0.5))
    wear.pauldrons(f, upper, steel, plates=3)
    wear.bracers(f, upper, steel)
    hands.add(f, upper, brown, 0.001)
    wear.trousers(f, upper, cloth("#3A3A44", 21, 0.5), end=0.56)
    wear.boots(f, upper, brown, top=0.03, thick=0.7, cuff=1.3)


def dress_scholar(f):
    upper, teal, linen = f.skins["upper"], "#2E6660", "#E8DEC8"
    facing = (strip(0, 0.06), cloth(linen, 12)), (strip(0.03, 0.008), gold), (strip(-0.03, 0.008), gold)
    wear.shirt(f, upper, layers(cloth(teal, 11), *facing), 0.9, columns=22)
    wear.collar(f, upper, layers(cloth(linen, 16, 1.4), (hem(0.012, 0.008), gold)), thick=2.2, edge=1.2)
    wear.belt(f, upper, leather("#4A2E1E"), high=3.5, thick=1.9)
    robe = wear.skirt(f, upper, layers(cloth(teal, 13, 1.3, wide=0.06), *facing, (hem(0.03, 0.02), gold)),
                      long=86, flare=0.8, wide=12, columns=26, waves=8)
    wear.pouch(f, upper, leather("#6E4830", 15), robe, 0.7, 10, 8)
    outfits.wide_sleeves(f, cloth(teal, 14), 0.6)
    f.on_arms(upper, [(place, 0) for place in np.linspace(0.7, 0.98, 4)], 10, skin(FAIR))
    hands.add(f, upper, skin(FAIR))
    wear.boots(f, upper, leather("#5B3B28", 31), top=0.3, cuff=1.0, thick=0.6)


def dress_bandit(f):
    upper, rags, dark = f.skins["upper"], "#4E5238", leather("#33241C", 7)
    wraps = layers(cloth("#9A8E70", 8), (lambda t: between((t.down + 0.03 * t.u) % 0.03, 0, 0.006), dark))
    wear.shirt(f, upper, layers(cloth(rags, 11, 1.4), (seam(0.03), wraps)), 1.0, columns=20)
    wear.ragged(wear.collar(f, upper, straw("#9A8A4A"), thick=5.4, drop=0.17, rises=(54, 42, 30, 18, 6), columns=26),
                0.9)
    wear.belt(f, upper, cloth("#9A2E22", 17, 1.5, 0.03), high=7, thick=2.4, buckle=None)
    kilt = wear.skirt(f, upper, strips(straw("#85793F", 16), 15, 0.2), long=40, columns=26, points=0.9)
    wear.panel(f, upper, cloth("#9A2E22", 18), kilt, long=44, width=9)
    outfits.sleeves(f, cloth(rags, 14), (0.06, 0.9), (0.3, 1.0), (0.5, 1.2), (0.64, 0.4))
    wear.bracers(f, upper, wraps, start=0.58, thick=0.7)
    hands.add(f, upper, dark, 0.001)
    wear.trousers(f, upper, cloth("#37342E", 21, 0.8), thick=1.4)
    wear.boots(f, upper, layers(dark, (collar(0.24), wraps)), cuff=1.2)
    wear.hat(f, upper, ((32, 0), (28, 5), (22.5, 14), (16.5, 27), (15.8, 26.5), (19, 8)),
             layers(straw(), (hem(0.012, 0.2), dark), (collar(0.02, 0.09), cloth("#9A2E22"))), 18)


FOLK = {
    4001: Person(Build(1.8, shoulders=1.14, limbs=1.14, trunk=1.16, waist=1.2, belly=1.1, head=1.14, neck=0.7,
                       hands=1.2),
                 Face(jaw=1.1, nose=1.5, nose_wide=1.2, full=1.0),
                 (Look(RUDDY, "#6E5A48", "#5A7A5A", brow=1.4, age=0.6, flush=1.5, more=(beard("#7A6450", 5),)),),
                 (cropped("#6E5A48", thick=0.8),), dress_trader, Style(apart=7, arms=19, elbows=30)),
    4002: Person(Build(1.68, **WOMAN), HER_FACE, (Look(FAIR, "#6A3820", "#6A8A4E", "#B8564E", **HERS),),
                 (tied("#7A4226", 34, 6, braid=True),), dress_hostess, Style(apart=1, arms=16, swing=1.4, elbows=44)),
    4004: Person(Build(1.78, **WOMAN), HER_FACE, (Look(FAIR, "#8A3A22", "#4E7A9A", "#B8564E", **HERS),),
                 (shoulder_long("#A2482A"),), dress_captain, Style(apart=6, arms=17, elbows=30)),
    4005: Person(Build(1.66, **WOMAN), HER_FACE, (Look(FAIR, "#8A847C", "#6A5A3E", "#A8605A", **HERS),),
                 (tied("#C9C4BA", 16, 14),), dress_scholar, Style(apart=1, arms=16, swing=1.2, elbows=50)),
    4106: Person(Build(1.78, limbs=0.98, trunk=0.95, muscle=0.6, head=1.1, hands=1.15),
                 Face(nose=1.4, brow=1.5, jaw=0.96),
                 (Look(SALLOW, "#1E1614", "#C9B04A", stubble=1.0, brow_tilt=1.0, paint=mask("#1E2018")),),
                 (tied("#1E1614", 18, 2),), dress_bandit, Style(apart=8, arms=17, elbows=42, hunch=13)),
}

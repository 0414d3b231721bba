"""Clothes that are items and fit every race. Any part may be worn with any other, so sleeves reach the wrists and
trousers the ankles."""

import numpy as np

from gen.figures import hands, outfits, wear
from gen.figures.fabric import between, cloth, collar, fur, gold, hem, layers, leather, mail, metal, seam, strip, strips
from gen.figures.hair import SHORT, Cut, strands
from gen.figures.patch import curve, tube
from gen.figures.skeleton import CHEST, HEAD
from gen.figures.texture import Skin

SLATE, STEEL, AMBER, RED, IVORY = "#2E4A56", "#8C96A4", "#E0A038", "#A82A28", "#EADFC6"


def _plate(seed=4):
    return layers(metal(STEEL, seed), (hem(0.012, 0.004), gold))


def _lantern(middle):
    """The sign of the watch, `middle` metres down a cloth."""
    return lambda t: between(np.abs(t.across) * 1.5 + np.abs(t.down - middle), 0.045,
                             0.07) + (np.hypot(t.across, t.down - middle) < 0.018)


def _watch_mail(f, upper):
    cm = f.size / 100
    wear.shirt(f, upper, mail(), 0.8, columns=16)
    below = ((0.18, 2.4), (0.28, 2.8), (0.4, 2.8), (0.52, 2.4), (0.6, 2.2), (0.6, 0.6))
    rings = [(0.115, 0.6 * cm, 40), *((0.115, 2.2 * cm, rise) for rise in (38, 24, 8)),
             *((place, out * cm) for place, out in below)]
    ridge = lambda t: between(t.across, 0, 0.007)
    f.on_trunk(upper, rings, 20, layers(_plate(), (ridge, metal("#C8D0DA")), (collar(0.03), gold)), inner=1)
    front = upper.patches[-1].points[5, 10]
    wear.disc(f, upper, front + (0, 0, 0.2 * cm), 4.6, layers(gold, (lambda t: t.v > 0.5, cloth(AMBER, fold=0))),
              (CHEST,))
    wear.collar(f, upper, cloth(SLATE, 16, 1.4, wide=0.05), thick=4, rises=(58, 50, 42, 34), edge=2.2, columns=16)
    wear.belt(f, upper, leather("#3E281C"), high=5.5, thick=2.8, columns=18)
    tassets = strips(layers(leather(SLATE, 13), (hem(0.03, 0.008), metal(STEEL))), 13, 0.2)
    kilt = wear.skirt(f, upper, tassets, long=32, columns=20, waves=5, deep=0.4)
    tabard = layers(cloth(SLATE, 13), (hem(0.02, 0.012), gold), (_lantern(0.23 * f.size), cloth(AMBER, fold=0.3)))
    wear.panel(f, upper, tabard, kilt, long=38, width=17)
    outfits.sleeves(f, mail(), (0.2, 0.7), (0.35, 0.8), (0.5, 0.8), (0.58, 0.6), (0.8, 0.3), (0.99, 0.3))
    wear.pauldrons(f, upper, _plate(6), thick=4.2, plates=3, down=0.17)


def _kettle_hat(f, into):
    coif = Cut(f, into, STEEL)
    coif.colour = mail()
    coif.cap(0.9, SHORT, rough=0, columns=16)
    wear.hat(f, into, ((27, 0), (26, 4.6), (22.5, 8.2), (17.5, 9.4), (15.5, 9.5), (13.6, 14), (13, 13.8), (15, 7)),
             layers(metal(STEEL), (collar(0.02, 0.135 * f.head_size), gold)))
    line = curve([(0, 25.5, 4), (0, 30.5, 0), (0, 31, -8), (0, 26, -16), (0, 18, -19)],
                 8) * f.head_size / 100 + f.at(HEAD)
    into.add(tube(line, np.array([0.6, 1.6, 2, 1.6, 0.1]) * f.head_size / 100, 6, flat=1.9, joints=(HEAD,),
                  paint=strands(AMBER)))


def harbour_watch(f):
    """Part's number in a model's name -> its skin."""
    upper, lower, cap, gloves, boots = f.skins["upper"], Skin(256), Skin(256), Skin(256), Skin(256)
    cm = f.size / 100
    _watch_mail(f, upper)
    wear.trousers(f, lower, cloth("#30363E", 21, 0.5), end=0.9)
    greaves = ((0.2, 0.6), (0.2, 1.3), (0.32, 1.4), (0.44, 1.5), (0.49, 2.4), (0.54, 1.5), (0.54, 0.5))
    f.on_legs(lower, [(place, out * cm) for place, out in greaves], 10,
              layers(_plate(7), (collar(0.012, 0.01), gold)))
    _kettle_hat(f, cap)
    wear.bracers(f, gloves, outfits.edged(metal(STEEL, 8)), start=0.62, thick=1.5)
    hands.add(f, gloves, leather("#3A3E48", 8), 0.002)
    shin = lambda t: between(t.u, 0.3, 0.7, 0.01) * (np.abs(t.down % 0.09 - 0.045) < 0.042)
    wear.boots(f, boots, layers(leather("#33261E", 31), (shin, metal(STEEL, 9)), (collar(0.014, 0.02), gold)),
               thick=1.2, cuff=2)
    return {10: upper, 20: lower, 30: cap, 40: gloves, 50: boots}


def festival_coat(f):
    """With trousers, gloves and boots: the client tries a costume on every part of the body."""
    upper, lower, gloves, boots = f.skins["upper"], Skin(256), Skin(256), Skin(256)
    ermine = fur("#D8D2C8", 18, tips="#FFFFFF")
    frogs = lambda t: between(t.down % 0.055, 0, 0.009) * (np.abs(t.across) < 0.075) * (t.down > 0.14)
    stars = lambda t: np.abs(t.u * 16 % 1 - 0.5) * 0.09 + np.abs(t.long - t.down - 0.12) * 0.7 < 0.022
    wear.shirt(f, upper, layers(cloth(RED, 11), (strip(0, 0.07), cloth(IVORY, 12)), (frogs, gold)), 1.3, columns=20)
    wear.collar(f, upper, ermine, thick=4.4, edge=1.6, columns=18)
    wear.belt(f, upper, cloth(AMBER, 17, 1.4, 0.03), high=6, thick=2.5, columns=18)
    wear.skirt(f, upper, layers(cloth(RED, 13, wide=0.08), (stars, gold), (hem(0.05), ermine)),
               long=56 * f.skeleton.build.legs, open_front=0.14, columns=22, waves=6, lining=cloth(IVORY, 19))
    outfits.sleeves(f, layers(cloth(RED, 14), (hem(0.07), ermine), (hem(0.01, 0.08), gold)),
                    (0.06, 2), (0.2, 2.2), (0.4, 1.4), (0.56, 1.5), (0.8, 1.8), (0.86, 2.8), (0.98, 2.8), (0.98, 0))
    wear.trousers(f, lower, layers(cloth("#2A2438", 21, 0.5), (seam(0.0), gold)), end=0.9)
    hands.add(f, gloves, leather(IVORY, 8, 0), 0.001)
    wear.boots(f, boots, layers(leather("#4A1E1C", 31), (collar(0.02, 0.02), gold)), cuff=2)
    return {10: upper, 20: lower, 40: gloves, 50: boots}

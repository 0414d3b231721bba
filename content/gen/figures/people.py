"""Who can be played: seven races, their proportions, faces, hair and clothes."""

from dataclasses import dataclass, replace

import numpy as np

from gen.drawing.paint import smooth
from gen.figures import outfits
from gen.figures.clips import Style
from gen.figures.fabric import between
from gen.figures.face import Look
from gen.figures.hair import BALD, SHAVED, beard, crest, cropped, mane, shoulder_long, tied, topknot, tusks, wisps
from gen.figures.head import Face
from gen.figures.skeleton import Build


@dataclass(frozen=True)
class Person:
    build: Build
    face: Face
    looks: tuple  # three faces to choose from
    cuts: tuple  # three ways to wear the hair
    dress: object  # dress(figure) clothes the figure
    style: Style = Style()
    ears: float = 0.0


# ---- War paint: paint(x, y, z) -> colour, cover. Centimetres of half the face

def stripes(colour):
    """Two fingers drawn down over each eye."""
    finger = lambda x: smooth(0.5, 0.35, np.abs(np.abs(x - 3.3) - 0.55))
    return lambda x, y, z: (colour, 0.75 * finger(x) * between(y, 7.6, 15.4, 0.4) * smooth(1, 3, z))


def mask(colour):
    """A band across the eyes."""
    return lambda x, y, z: (colour, 0.7 * between(y + 0.06 * x, 10.6, 13.2, 0.25) * smooth(0, 2, z))


def marks(colour):
    """Three small drops below each eye."""
    drop = lambda x, y: smooth(0.26, 0.16, np.hypot(x, y * 0.6))
    return lambda x, y, z: (colour, 0.85 * smooth(1, 3, z) * sum(drop(x - 2.4 - 0.85 * i, y - 9.6 - 0.12 * i) for i in range(3)))


def three(look, second, third):
    """A face, and two others that differ from it."""
    return look, replace(look, **second), replace(look, **third)


WOMAN = dict(shoulders=0.9, limbs=0.86, trunk=0.9, waist=0.86, hips=1.04, muscle=0.15, bust=0.95, head=1.1, hands=0.95, feet=0.9)
HER_FACE = Face(jaw=0.86, chin=0.82, brow=0.35, nose=0.35, nose_wide=0.78, lips=1.35, wide=0.98, full=1.0, cheeks=0.9)
HERS = dict(lashes=1.7, brow=0.62, brow_tilt=-0.7, eye_size=1.16, flush=1.2)

RACES = {"ka_at": 1, "ka_tu": 2, "ka_wt": 3, "ka_pu": 4, "el_ba": 11, "el_rm": 12, "el_rf": 13}
PEOPLE = {
    "el_rm": Person(
        Build(1.82, shoulders=1.1, limbs=1.06, muscle=0.8, head=1.1, hands=1.1),
        Face(),
        three(Look("#D9A27C", "#4A3020", "#4E7FA8", stubble=0.2),
              dict(skin="#C08A62", hair="#2A1C16", eyes="#6A4A2A", stubble=0.85),
              dict(skin="#E0B08E", hair="#8A5A30", eyes="#5A8A5A", stubble=0.1, age=0.5)),
        (cropped("#4A3020"), shoulder_long("#3A261C", 5, fringe=False), tied("#8A5A30", 14, 20, wide=2.0)),
        outfits.dress_knight),
    "el_rf": Person(
        Build(1.72, **WOMAN),
        HER_FACE,
        three(Look("#E6B797", "#A87A40", "#4E8A6E", "#B8564E", **HERS),
              dict(skin="#C4906C", hair="#2E1C18", eyes="#6A4426", lips="#A04A40"),
              dict(skin="#EDC4A8", hair="#8A3A20", eyes="#4E7FA8", lips="#C2605A")),
        (shoulder_long("#C79C5A", 17), tied("#3A2420", 38, 22), tied("#9A4526", 34, 2, braid=True)),
        outfits.dress_lady,
        Style(apart=1, arms=14, swing=1.5, elbows=24)),
    "el_ba": Person(
        Build(1.98, shoulders=1.28, limbs=1.2, trunk=1.14, waist=1.08, muscle=1.2, head=1.08, neck=0.85, hands=1.22, feet=1.12),
        Face(jaw=1.12, chin=1.15, brow=1.4),
        three(Look(outfits.TANNED, "#9A5228", "#5E90B0", stubble=0.8, brow=1.3, brow_tilt=0.6, paint=stripes("#3A6A92"),
                   more=(beard("#9A5228", 6, braids=2),)),
              dict(hair="#C09A58", paint=mask("#3A6A92"), more=(beard("#C09A58", 3.5),)),
              dict(hair="#6A6460", age=0.8, paint=None, more=(beard("#8A847C", 10, 0.9),))),
        (mane("#9A5228", 13), tied("#C09A58", 30, 30, wide=3.2, braid=True), crest("#6A6460", 3, 14)),
        outfits.dress_barbarian,
        Style(apart=8, arms=22, elbows=28, hunch=4)),
    "ka_at": Person(
        Build(2.12, legs=0.95, shoulders=1.38, limbs=1.3, trunk=1.22, waist=1.12, muscle=1.35, head=1.04, neck=0.75, hands=1.35,
              feet=1.2),
        Face(jaw=1.22, chin=1.35, brow=1.9, nose_wide=1.4, lips=0.9, wide=1.03),
        three(Look(outfits.ASHEN, "#1E1614", "#E8902A", "#6A3E34", brow=1.5, brow_tilt=0.9, age=0.4,
                   more=(tusks(1.9), beard("#1E1614", 5, 0.6, moustache=False))),
              dict(paint=stripes("#B8442A"), more=(tusks(2.4),)),
              dict(age=1.0, hair="#5A5450", more=(tusks(1.5), beard("#5A5450", 9, 0.7)))),
        (topknot("#1E1614", 17), crest("#1E1614", 4.5, 12), mane("#4A4440", 11, BALD)),
        outfits.dress_arch,
        Style(apart=10, arms=25, elbows=30, hunch=7),
        0.7),
    "ka_tu": Person(
        Build(1.74, limbs=0.96, trunk=0.94, muscle=0.55, head=1.1),
        Face(jaw=0.95, nose=1.1, brow=1.2),
        three(Look("#A87C60", "#6E2C1A", "#E8A23A", "#83493C", brow_tilt=0.5),
              dict(skin="#8E6A56", paint=mask("#3A1E1A")),
              dict(skin="#B48A6C", more=(beard("#6E2C1A", 3, 0.4, moustache=False),))),
        (cropped("#7A2E1A", parting=-1), crest("#7A2E1A", 4, 8), tied("#3A2018", 22, 26, SHAVED)),
        outfits.dress_rogue,
        Style(apart=5, hunch=4, elbows=30),
        1.0),
    "ka_wt": Person(
        Build(1.38, legs=0.84, shoulders=0.98, trunk=1.05, head=1.46, neck=0.3, hands=1.4, feet=1.3, muscle=0.1, belly=0.7),
        Face(nose=2.4, nose_wide=1.5, brow=1.3, jaw=0.95, wide=1.02, full=0.7),
        three(Look(outfits.AGED, "#D8D0C4", "#D8922E", "#8E5A4A", brow=2.0, age=1.0, scalp=0.15, eye_size=1.1,
                   more=(beard("#D8D0C4", 12, 0.9),)),
              dict(more=(beard("#D8D0C4", 5, 0.7),)),
              dict(hair="#8A8078", more=(beard("#8A8078", 9, 0.8, 2),))),
        (wisps("#D8D0C4"), mane("#D8D0C4", 8), topknot("#8A8078", 12, BALD)),
        outfits.dress_elder,
        Style(apart=3, hunch=14, elbows=45, arms=16),
        1.2),
    "ka_pu": Person(
        Build(1.70, **WOMAN),
        HER_FACE,
        three(Look(outfits.ROSY, "#5A1E1E", "#E0963C", "#9E4440", paint=marks("#B8442A"), **HERS),
              dict(hair="#1E1618", eyes="#C8642A", paint=None),
              dict(hair="#C8B8A0", paint=marks("#C19A48"))),
        (shoulder_long("#6A2420", 26), tied("#2A1C20", 46, 30), shoulder_long("#CFC0AA", 15)),
        outfits.dress_puri,
        Style(apart=1, arms=15, swing=1.4, elbows=32),
        1.0),
}

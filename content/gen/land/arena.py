"""The Old Ring: a floor of sand within the arcades of a ruined theatre, round the great ring of its champions."""

import numpy as np

from gen.drawing.paint import smooth
from gen.land import fields, landmarks, masonry, plants, props, textures
from gen.land.ground import EARTH, PAVING, SAND, circle, outside, trail
from gen.land.model import Model
from gen.land.site import Site

MIDDLE = (128, 128)
FLOOR, RIM = 21, 52  # radii
BAY, BACK = 7.15, -5.2  # the width of a piece of the stands, and how far behind its first step the arcades stand
GROUND = {"grass": ("#5A6234", "#A29C50", "#DCD088"), "paving": textures.flagstones, "furrows": 0.045,
          "sand": ("#A88858", "#D8BC84", "#F2E2B4")}
VISTA = trail(34, (128, 128), (128, 256))  # the view from the ring to the far peaks


def _seats():
    made = Model()
    for row in range(4):
        made.box("stone", (0, -0.5, -row * 1.2), (5.9 + row * 0.32, 1.5 + row * 0.6, 1.2), masonry.STONE, solid=True)
    return made


def _stand(storeys, colour):
    """A piece of the stands, with what is left of the arcades behind it."""
    made = _seats()
    if storeys:
        made.add(masonry.arcade(BAY, 7, 4.2, 4.3, 1.5, "#DCC8A6"), (0, -0.5, BACK))
        made.add(masonry.banner(colour, 1.3, 3), (0, 5.9, BACK + 1))
    if storeys > 1:
        made.add(masonry.arcade(BAY, 4.4, 3.2, 2.2, 1.2, "#E8D6B4", solid=False), (0, 6.9, BACK))
    if storeys < 2:
        top = (-0.5, 6.9)[storeys]
        for x, high in ((2.9, 1.8), (-2.7, 0.8)):
            made.box("stone", (x, top, BACK), (1.3, high + (0 if storeys else 3), 1.3), masonry.PALE_STONE)
        made.add(plants.BUSHES[0], (-1.5, 2, -2.4)).add(plants.STONES[0], (1, 0, 1.3), scale=1.8)
    return made


def build():
    site = Site("arena", 48, 256)
    ground = site.ground
    ground.mountains(outside(circle(*MIDDLE, RIM - 8)), 22, 3)
    ground.level(VISTA, bank=22)
    ground.weather()
    floor = ground.cover(circle(*MIDDLE, FLOOR + 1))
    ground.paint(SAND, floor)
    ground.paint(EARTH, 0.6 * floor * smooth(0, 0.5, ground.spots(4, 6)))
    ground.paint(PAVING, ground.cover(circle(*MIDDLE, 8), 1.5, 1.5))
    ground.stain("#E0D0BC", floor)
    ground.stain((1, 0.95, 0.8), np.ones_like(floor))  # the light of a late afternoon
    site.put_named("Compass", masonry.compass(), *MIDDLE)
    ground.paint(PAVING, ground.cover(lambda x, z: np.abs(circle(*MIDDLE, FLOOR - 2)(x, z)) - 1.6, 1.5, 3))
    for start, left in ((22.5, (1, 2, 2, 2, 1, 2, 2, 1, 0, 0)), (202.5, (0, 0, 1, 1, 2, 2, 2, 2, 1, 1))):
        pieces = [_stand(storeys, (masonry.RED, masonry.BLUE)[number % 2]) for number, storeys in enumerate(left)]
        fields.ring(site, pieces, MIDDLE, FLOOR + 1, 10, 1, start, start + 150)
    site.put(landmarks.great_ring(), 128, 128 + FLOOR + 6, 180, room=8)
    fields.ring(site, [props.brazier()], MIDDLE, 18, 8, 1.2, 22.5, 382.5)
    stones = [plants.boulder(seed, (1.1, 4 + seed * 0.5, 0.8)) for seed in range(3)]
    fields.ring(site, stones, MIDDLE, 33, 18, 1, 10, 370)
    site.keep_open(circle(*MIDDLE, FLOOR + 9))
    site.keep_open(VISTA, 2)
    fields.wilderness(site, circle(*MIDDLE, RIM), [plants.AMBER_OAKS, plants.PINES], 12)
    site.barrier(*[np.add(MIDDLE, (RIM * np.cos(a), RIM * np.sin(a))) for a in np.linspace(0, 2 * np.pi, 25)], high=8)
    masonry.put_portals(site)
    return site

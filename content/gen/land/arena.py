"""The Old Ring: a floor of sand within ruined arcades and standing stones."""

import numpy as np

from gen.drawing.paint import smooth
from gen.land import fields, masonry, plants, props
from gen.land.ground import EARTH, PAVING, SAND, circle, outside, trail
from gen.land.model import Model
from gen.land.site import Site

MIDDLE = (128, 128)
FLOOR, RIM = 21, 52  # radii
VISTA = trail(34, (128, 128), (128, 256))  # the view from the ring to the far peaks


def _seats():
    """A piece of the stands, whose back is an arcade."""
    made = Model()
    for row in range(4):
        made.box("stone", (0, -0.5, -row * 1.2), (5.9 + row * 0.32, 1.5 + row * 0.6, 1.2), masonry.STONE, solid=True)
    return made


def _arcade(colour):
    made = _seats().add(masonry.arch(4.6, 2.6, 1, 1.1), (0, 2.8, -3.7))
    return made.add(masonry.banner(colour), (0, 7.6, -3.2))


def _stump():
    made = _seats()
    made.box("stone", (2.8, 2.8, -3.7), (1, 1.7, 1.1), masonry.PALE_STONE)
    return made.add(plants.BUSHES[0], (-1.5, 2, -2.4)).add(plants.STONES[0], (1, 0, 1.3), scale=1.8)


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
    pieces = [_arcade(masonry.RED), _arcade(masonry.BLUE), _stump(), _arcade(masonry.RED), _stump()]
    for start in (22.5, 202.5):
        fields.ring(site, pieces, MIDDLE, FLOOR + 1, 10, 1, start, start + 150)
    fields.ring(site, [props.brazier()], MIDDLE, 18, 8, 1.2, 22.5, 382.5)
    stones = [plants.boulder(seed, (1.1, 4 + seed * 0.5, 0.8)) for seed in range(3)]
    fields.ring(site, stones, MIDDLE, 33, 18, 1, 10, 370)
    site.keep_open(circle(*MIDDLE, FLOOR + 9))
    site.keep_open(VISTA, 2)
    fields.wilderness(site, circle(*MIDDLE, RIM), [plants.AMBER_OAKS, plants.PINES], 12)
    site.barrier(*[np.add(MIDDLE, (RIM * np.cos(a), RIM * np.sin(a))) for a in np.linspace(0, 2 * np.pi, 25)], high=8)
    masonry.put_portals(site)
    return site

"""Amber Haven: the harbour town in the north, and the valley south of it."""

import numpy as np

from gen.land import course, fields, masonry, plants, props, town
from gen.land.ground import LEVEL, SAND, circle, outside, rectangle, spots, trail
from gen.land.site import Site
from gen.land.town import SHORE

VALLEY = rectangle(140, 150, 462, 600)
BROOK = trail(3, (120, 350), (200, 335), (250, 345), (290, 326), (325, 320), (380, 320), (420, 316), (480, 322))
POND = circle(335, 334, 4)
BRIDGE = (352, 320)
ROADS = (
    trail(4, (352, 370), (352, 345), (352, 305), (340, 285), (312, 276), (280, 262), (262, 238), (215, 222),
          (186, 204)),
    trail(3, (340, 285), (332, 250), (312, 215), (300, 180)),
    trail(2.4, (352, 308), (372, 300), (398, 300)),
    trail(2.4, (352, 357), (380, 354), (398, 340), (408, 336)),
)


def _shape(site):
    ground = site.ground
    ground.heights += 0.6 + 2.4 * np.maximum(spots(5, ground.x, ground.z, 46) + 0.2, -0.2)
    ground.mountains(outside(VALLEY), 26, 8)
    for flat in (town.AREA, rectangle(336, 300, 368, 366)):
        ground.level(flat, bank=14)
    for npc in fields.CAMPS[1:]:
        ground.level(circle(*site.camp(npc), 10), bank=16)
    for gate in site.gates:
        ground.level(circle(gate["x"], gate["z"], 7), bank=14)
    course.shape(ground)
    ground.level(BROOK, bank=24)
    ground.level(BROOK, 0, bank=7)  # no steeper than a hero can climb
    ground.level(POND, 0, bank=10)
    ground.level(lambda x, z: SHORE + 14 + 7 * spots(9, x, z, 30) - z, -2,
                 bank=24 * (town.AREA(ground.x, ground.z) > 4) + 0.1)
    ground.level(rectangle(300, SHORE, 404, 512), -2, bank=0.1)


def _beach(site):
    ground = site.ground
    ground.paint(SAND, ground.cover(rectangle(0, SHORE - 9, 512, 512), 4, 4) * ground.cover(outside(town.AREA), 1, 0))
    for x in (*range(150, town.WEST - 6, 16), *range(town.EAST + 8, 460, 16)):
        site.scatter(plants.BOULDERS + plants.STONES, x, SHORE - 3, 6, 5, room=1, on=SAND)
    for x, yaw, colour in ((286, 20, masonry.RED), (292, -25, masonry.BLUE), (412, 10, masonry.BLUE)):
        site.put(props.boat(4.5, colour), x, SHORE - 6, yaw, room=2)


def build():
    site = Site("rezaded", 21, 512)
    _shape(site)
    site.ground.weather()
    for road in ROADS:
        fields.road(site, road)
    for clearing in (town.AREA, course.AREA, rectangle(404, 322, 448, 336), rectangle(312, 326, 392, 366)):
        site.keep_open(clearing, 3)
    site.keep_way(town.MIDDLE, site.camp(town.CAPTAIN), *map(site.camp, fields.CAMPS))
    site.waters += [rectangle(100, 400, 512, 512), rectangle(100, 300, 400, 364), rectangle(402, 300, 512, 330)]
    site.barrier((town.WEST, SHORE), (140, SHORE), (140, 150), (462, 150), (462, SHORE), (town.EAST, SHORE), high=8)
    site.reserve(*BRIDGE, 6)
    site.put_named("Bridge", masonry.bridge(), *BRIDGE, y=LEVEL)
    masonry.put_portals(site)
    course.build(site)
    town.build(site)
    fields.build(site)
    _beach(site)
    for x in range(230, 460, 9):
        site.scatter(plants.REEDS, x, 321, 7, 7, on=SAND)
        site.scatter(plants.STONES + plants.BOULDERS[2:], x, 321, 7, 2, room=1, on=SAND)
    fields.wilderness(site, VALLEY, [plants.OAKS, plants.AMBER_OAKS])
    return site

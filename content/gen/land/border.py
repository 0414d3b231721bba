"""The Border Pass: two forts that face each other across a dry valley."""

import numpy as np

from gen.drawing.paint import smooth
from gen.land import fields, landmarks, masonry, plants, props, textures
from gen.land.ground import EARTH, LEVEL, PAVING, WATER, circle, outside, rectangle, spots, trail
from gen.land.model import Model, turned
from gen.land.site import Site

SIZE = 150  # of the valley
VALLEY = rectangle(0, 0, SIZE, SIZE)
FORT = 40
DOORWAY = 22
KEEP = 12, 34.5  # against the wall, so that nobody gets lost behind it
BORDER = np.array((78, 90))  # where the viaduct's broken middle begins
GROUND = {"grass": ("#5E4A2C", "#A88A4C", "#DCC27C"), "earth": ("#5C3826", "#A8714C", "#D8A67C"), "cracks": 0.5,
          "paving": textures.flagstones}


def _sand_gate():
    """Shuts a fort until the client opens it."""
    made = Model()
    made.box("timber", (0, 0, 0), (6, 3.6, 0.4), masonry.WOOD, solid=True)
    return made


def _open_sea(site):
    """Heroes arrive in the map's very corner, and look out over its edges."""
    sea = Model()
    for west, south, east, north in ((-120, -120, 0, SIZE), (0, -120, SIZE, 0)):
        corners = np.array([(west, 0, south), (west, 0, north), (east, 0, north), (east, 0, south)])
        sea.quads("sea", corners, uvs=corners[:, ::2] / 16)
    site.put_named("Sea", sea, 0, 0, y=WATER)
    site.waters.append(outside(rectangle(16, 16, 256, 256)))
    for number in range(20):
        along, out = 4 * (number // 2) + site.dice.normal(), site.dice.uniform(-2.5, -1)
        x, z = (out, along) if number % 2 else (along, out)
        site.put(plants.BOULDERS[number % 3], x, z, number * 70, y=0, scale=1.3, tint=0.8)


def _fort(site, corner, yaw, colour, landmark, stain):
    """Fills the corner of the valley; unturned, its doorway looks east."""
    def at(x, z):
        return (turned((x, 0, z), yaw)[::2] + corner).round(3)

    # The client clears small colliders out of a doorway, so the walls beside it are long ones.
    for x, z, long, turn in ((FORT, 9, 18, 90), (FORT, 33, 14, 90), (20, FORT, 40, 0), (20, 0.8, 40, 180),
                             (0.8, 20, 40, 270)):
        site.put(masonry.wall(long, colour="#B8A080"), *at(x, z), yaw + turn)
    for x, z in ((FORT, DOORWAY - 5.6), (FORT, DOORWAY + 5.6), (FORT, FORT), (2, FORT), (FORT, 2)):
        site.put(masonry.tower(roof=colour, colours=colour), *at(x, z), yaw + 90)
    site.put_named("obj_war_sandgate", _sand_gate(), *at(FORT, DOORWAY), yaw + 90)
    site.ground.paint(PAVING, site.ground.cover(circle(*at(*KEEP), 9), 1, 1.5))
    site.ground.paint(PAVING, site.ground.cover(trail(5, at(*KEEP), at(17, 22), at(FORT - 1, DOORWAY)), 1, 1.5))
    site.ground.stain(stain, site.ground.cover(rectangle(*np.minimum(at(0, 0), at(FORT, FORT)),
                                                         *np.maximum(at(0, 0), at(FORT, FORT)))))
    site.put(landmark, *at(*KEEP), yaw + 90, room=6)
    for x, z, turn in ((24, 34, 180), (32, 33, 200), (24, 6, 0), (32, 8, -20)):
        site.put(props.tent(colour), *at(x, z), yaw + turn)
    for model, x, z in ((props.campfire(), 17, 22), (props.cargo(), 17, 4), (props.cart(), 5, 18),
                        (props.barrels(), 26, 30), (props.standard(colour), 13, 18), (props.standard(colour), 27, 15),
                        (props.brazier(), 35, 18), (props.brazier(), 35, 26), (props.palisade(7), 52, 34),
                        (props.palisade(7), 56, 12)):
        site.put(model, *at(x, z), yaw + 170, room=2)
    site.ground.paint(EARTH, 0.85 * site.ground.cover(circle(*at(19, 19), 13), 5, 6))
    site.scatter(plants.GRASSES + plants.STONES, *at(20, 20), 24, 90)
    site.reserve(*at(20, 20), 23)


def _viaduct(site):
    """It led from mountain to mountain, until its middle fell."""
    for number in range(-4, 5):
        x, z = BORDER + number * landmarks.SPAN * np.array((1, -1)) * 0.5 ** 0.5
        site.put(landmarks.viaduct_pier(), x, z, 45, y=LEVEL, room=4)
        if number not in (0, 4):
            half = landmarks.SPAN / 2 * 0.5 ** 0.5
            site.put(landmarks.viaduct_span(), x + half, z - half, 45, y=LEVEL)
    for number in range(7):
        site.put(plants.BOULDERS[number % 3], *(BORDER + site.dice.normal(4, 3, 2)), number * 50, tint=(0.9, 0.78, 0.7))


def build():
    site = Site("war_a", 30, 256)
    site.leaves = 1.3, 0.86, 0.62
    ground = site.ground
    ground.heights += 3 * (spots(2, ground.x, ground.z, 30) + 0.2).clip(0)
    for ridge in (outside(rectangle(-50, -50, SIZE, SIZE)), circle(10, 140, 62), circle(140, 10, 62)):
        ground.mountains(ridge, 22, 3)
    ground.level(outside(rectangle(0, 0, 256, 256)), -2, bank=14)
    for corner in (0, SIZE - FORT):
        ground.level(rectangle(corner, corner, corner + FORT, corner + FORT), bank=12)
    ground.weather()
    ground.stain((1.3, 0.86, 0.8), smooth(-0.8, 0.2, ground.spots(6, 30)))
    fields.road(site, trail(5, (20, 22), (56, 22), (66, 60), (84, 90), (94, 128), (130, 128)))
    site.keep_open(circle(75, 75, 24))
    _open_sea(site)
    _fort(site, (0, 0), 0, masonry.RED, landmarks.keep(), "#F2D0BC")
    _fort(site, (SIZE, SIZE), 180, masonry.BLUE, landmarks.spire(), "#C4D2E6")
    _viaduct(site)
    ruins = [masonry.arch(3.5, 3), plants.BOULDERS[1], props.standard(masonry.RED), masonry.wall(5, 1.5),
             props.standard(masonry.BLUE)]
    fields.ring(site, ruins, (75, 75), 14, 10, 1, 45, 405)
    fields.wilderness(site, VALLEY, [plants.SNAGS, plants.PINES], 19, plants.FLOWERS[1:])
    masonry.put_portals(site)
    site.barrier((1, 1), (SIZE, 1), (SIZE, SIZE), (1, SIZE), (1, 1), high=8)
    return site

"""The valley south of the town: a camp for each creature, the mill and its wheat, woods and meadows."""

import numpy as np

from gen.land import houses, plants, props
from gen.land.ground import EARTH, GRASS, ROCK, SAND, circle, rectangle

CAMPS = TOAD, BOAR, BANDIT, HILL_WOLF, GREYTUSK, WOLF, GOLEM = 1101, 1102, 1106, 1107, 1108, 1103, 1104
MILL = (290, 190)
WHEAT_FIELDS = ((316, 344, 338, 358), (366, 334, 388, 348), (296, 200, 306, 220), (310, 178, 332, 196))


def ring(site, models, middle, radius, count, scale=1, start=0, end=360):
    """Round a place, facing it; angles as yaws."""
    for number, yaw in enumerate(np.linspace(start, end, count, endpoint=False)):
        x, z = np.add(middle, radius * np.array((np.sin(np.radians(yaw)), np.cos(np.radians(yaw)))))
        site.put(models[number % len(models)], x, z, yaw + 180, scale=scale, room=1.5)


def _trample(site, middle, radius, layer=EARTH):
    site.ground.paint(layer, 0.8 * site.ground.cover(circle(*middle, radius), 4, 4))


def road(site, area):
    """Worn earth with flowers and stones along its edges."""
    ground = site.ground
    ground.paint(EARTH, ground.cover(area, 1.2))
    site.keep_open(area, 6)
    x, z = site.dice.uniform(0, ground.size, (2, ground.size ** 2 // 9))
    beside = np.abs(area(x, z) - 1.5) < 0.8
    for place in zip(x[beside], z[beside]):
        site.scatter(plants.GRASSES * 4 + plants.FLOWERS + plants.STONES[1:], *place, 1.5, 3)


def _camps(site):
    toads, boars, wolves, golem, bandit = (site.camp(npc) for npc in (TOAD, BOAR, WOLF, GOLEM, BANDIT))
    site.ground.stain("#B4C8B0", site.ground.cover(circle(*toads, 12), 6, 4))
    for on in (GRASS, SAND):
        site.scatter(plants.REEDS, toads[0] - 14, toads[1] - 6, 11, 90, on=on)

    _trample(site, boars, 7)
    site.keep_open(circle(*boars, 17))
    site.scatter(plants.AMBER_OAKS, *boars, 34, 70, room=3)
    site.scatter(plants.BUSHES, *boars, 24, 30, room=1)
    ring(site, [plants.BOULDERS[0], plants.SNAGS[0], plants.BUSHES[0]], boars, 10, 7, 1, 90, 330)

    _trample(site, wolves, 7)
    site.keep_open(circle(*wolves, 18))
    ring(site, plants.BOULDERS, wolves, 13, 8, 1.8, 100, 340)
    site.ground.stain("#C4D0D8", site.ground.cover(circle(*wolves, 22), 10, 4))
    site.scatter(plants.PINES, *wolves, 38, 90, room=2)

    _trample(site, golem, 15, ROCK)
    site.ground.stain("#A08880", site.ground.cover(circle(*golem, 16), 8, 5))
    site.reserve(*golem, 14)
    site.keep_open(circle(*golem, 28))
    ring(site, [plants.boulder(seed, (1.3, 3 + seed, 1.1), "#5C5254", "#8A4A30") for seed in range(3)], golem, 14, 9,
         1, 85, 345)
    ring(site, [props.campfire()], golem, 10, 3, 1.4, 110, 360)
    ring(site, plants.SNAGS, golem, 19, 7, 1, 90, 340)

    _trample(site, bandit, 8)
    site.reserve(*bandit, 9)
    site.keep_open(circle(*bandit, 20))
    site.put(props.campfire(), bandit[0] + 3, bandit[1] + 1)
    ring(site, [props.tent("#6A7048"), props.cargo(), props.tent("#8A5A3A")], bandit, 8, 5, 1, -10, 220)
    ring(site, [props.palisade(5)], bandit, 12, 6, 1, 10, 156)  # open to whoever comes from the other camps

    lair = site.camp(GREYTUSK)
    _trample(site, lair, 6)
    site.keep_open(circle(*lair, 15))
    ring(site, [plants.SNAGS[0], plants.BOULDERS[1]], lair, 10, 5, 1.2, 80, 320)

    hill = site.camp(HILL_WOLF)
    _trample(site, hill, 8)
    site.keep_open(circle(*hill, 17))
    ring(site, plants.BOULDERS, hill, 13, 6, 1.4, 60, 290)
    site.scatter(plants.PINES, *hill, 36, 50, room=2)


def _farms(site):
    site.keep_open(circle(*MILL, 24))
    site.put(houses.mill(), *MILL, 140, room=7)
    site.put(houses.build(houses.House(9, 6, 0, roof="#9A6A48")), 280, 180, 100, room=7)
    _trample(site, (294, 183), 6)
    site.put(props.cart(), 296, 192, 40)
    for west, south, east, north in WHEAT_FIELDS:
        cover = site.ground.cover(rectangle(west, south, east, north), 1, 0.5)
        site.ground.paint(EARTH, cover)
        site.ground.stain((1, 0.95, 0.7), cover)
        for x in np.arange(west + 1, east, 1.15):
            for z in np.arange(south + 1, north, 1.5):
                site.put(plants.WHEAT, x, z, site.dice.uniform(0, 90), scale=site.dice.uniform(0.85, 1.1))
        for x in range(west + 2, east, 4):
            site.put(props.fence(4), x, south - 0.8)
        site.put(props.haystack(), east + 2.5, south + 2, room=2)
    for x, z in ((356.5, 359), (356, 305), (343, 281)):
        site.put(props.signpost(), x, z)
    for z in (331, 309):
        site.put(props.street_light(), 348, z)


def wilderness(site, area, trees, metres=19, flowers=plants.FLOWERS):
    """A wood, a group of rocks or a meadow about every so many metres."""
    dice = site.dice
    for place in np.ndindex(site.ground.size // metres, site.ground.size // metres):
        x, z = (np.array(place) + dice.random(2)) * metres
        if area(x, z) > 14:
            continue
        kind = dice.random()
        if area(x, z) > -8:
            site.scatter(plants.PINES, x, z, 13, 7, room=2, sizes=(0.9, 1.5))
            continue
        if kind < 0.4:
            site.scatter(trees[dice.integers(len(trees))], x, z, 9, 5, room=2.5)
            site.scatter(plants.BUSHES, x, z, 11, 5, room=1)
        elif kind < 0.62:
            site.scatter(plants.BOULDERS, x, z, 4, 3, room=1)
            site.scatter(plants.STONES + plants.BUSHES, x, z, 6, 6)
        else:
            site.scatter([flowers[dice.integers(len(flowers))]], x, z, 5, 20)
        site.scatter(plants.GRASSES, x, z, 16, 16)
        for spot in dice.normal((x, z), 8, (3, 2)):
            site.scatter(plants.GRASSES, *spot, 1.8, 7, sizes=(0.9, 1.5))


def build(site):
    _farms(site)
    _camps(site)

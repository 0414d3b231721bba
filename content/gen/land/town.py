"""The town of Amber Haven: the square with its traders, the streets round it, the walls and the harbour.

To the south it lies open: heroes walk in a straight line from the square to each camp, and back.
"""

import numpy as np

from gen.drawing.paint import smooth
from gen.land import houses, masonry, plants, props
from gen.land.ground import EARTH, LEVEL, PAVING, WATER, circle, rectangle, trail
from gen.land.houses import House
from gen.land.masonry import BLUE, GOLD, PALE_STONE, RED, STONE
from gen.land.model import Model

WEST, SOUTH, EAST, SHORE = 304, 366, 400, 426
AREA = rectangle(WEST, SOUTH, EAST, SHORE)
MIDDLE = (352, 400)
PIERS = (340, 364)
GATEWAY = (347, 357)  # its two flags
ANVIL, CAPTAIN = 5001, 310
SLATE, MOSS, BROWN = "#66799A", "#6E8C78", "#9A6A48"
HOUSES = (  # x, z, where the door looks
    (329, 390.5, 90, House(8, 7, 1, "#F2DCA8", MOSS, "#8A4A7A", True, "#8A4A7A")),
    (328.5, 400, 90, House(8.5, 8, 0, roof=SLATE, shutters=RED, sign=RED)),
    (328.5, 411.5, 90, House(11, 8, 2, sign="#3E7A4A")),
    (376, 390.5, 270, House(8, 7, 1, "#E8C0A4", BROWN, BLUE)),
    (377, 400.5, 270, House(9, 9, 2, roof=SLATE, shutters=BLUE, gable_in_front=True, sign=BLUE)),
    (376, 410.5, 270, House(8, 7, 1, "#D6E0D0", "#B8503A")),
    (387, 416, 0, House(10, 7, 1, "#F2DCA8", BROWN, RED, sign=GOLD)),
    (314, 416, 0, House(9, 7, 1, "#D8DEE6", SLATE, "#B8863A", True)),
    (312, 399, 90, House(8, 6, 0, roof=BROWN)),
    (313, 387, 180, House(8, 6, 1, "#E8C0A4", "#B8503A", gable_in_front=True)),
    (391, 389, 180, House(8, 7, 1, roof=MOSS, gable_in_front=True)),
    (389, 372.5, 0, House(9, 6, 0, roof="#B8503A", shutters=BLUE)),
)


def _pave(ground):
    streets = (rectangle(335, 383, 370, 420), rectangle(WEST + 2, 420, EAST - 2, SHORE), rectangle(349, 362, 355, 384),
               trail(4, (310, 380), (340, 380), (346, 386)), trail(4, (402, 380), (378, 383), (366, 385)),
               trail(3, (320.5, 380), (320.5, 422)), circle(363, 377, 4.5))
    for street in streets:
        ground.paint(EARTH, 0.85 * ground.cover(street, 2, 1.5) ** 0.4)
    ground.paint(EARTH, ground.cover(circle(372, 379, 3)))
    for street in streets:
        ground.paint(PAVING, ground.cover(street, 0.9, 1.2))
    inside = ground.cover(AREA)
    ground.paint(EARTH, 0.5 * inside * smooth(0.4, 0.7, ground.spots(11, 5)))
    ground.stain("#DEDAD4", inside * smooth(-0.2, 0.5, ground.spots(13, 6)))
    for radius in (8, 13):
        band = ground.cover(lambda x, z: np.abs(circle(*MIDDLE, radius)(x, z)) - 0.55, 0.3, 0)
        ground.stain("#E2CCBC", band)


def _square(site):
    site.put_named("Compass", masonry.compass(), *MIDDLE)
    site.put(masonry.fountain(), 345, 413.5)
    site.put_named("Event8_5001_obj_co_itemup", props.anvil(), *site.camp(ANVIL))
    site.put(props.brazier(), 343.5, 385)
    site.put(props.stall("#8A4A7A", (RED, BLUE, "#6FC060")), 337.2, 392, 90)
    site.put(props.stall(RED, ("#9AA4B4", "#70788A", GOLD)), 337.2, 403.6, 90)
    site.put(props.stall("#3E7A4A", ("#E08A30", "#C83828", "#A0C040")), 356, 418, 180)
    site.put(props.stall(BLUE, ("#B8C8D4", "#E0A080", "#B8C8D4")), 361.5, 417.6, 190)
    for number, (x, z) in enumerate(((329, 422.6), (384, 422.6), (337.5, 384.5), (368.5, 386.5))):
        site.put(props.planter(), x, z)
        site.put(plants.AMBER_OAKS[number % 3], x, z, 70 * number, scale=0.9)
        for yaw in (0.5, 2.6, 4.7):
            site.put(plants.ROSES[number % 3], x + 0.8 * np.sin(yaw), z + 0.8 * np.cos(yaw), y=LEVEL + 0.3, scale=0.55)
    for x, z in ((343.5, 405.5), (361.5, 409), (342.5, 395.5), (362.5, 394.5), (348, 379), (356, 379)):
        site.put(props.street_light(), x, z)
    for x in (340.5, 364.5):
        site.put(props.standard(BLUE), x, 420.5, 180)
    site.put(props.bunting(24), 352.5, 420.5, y=LEVEL + 4.9)
    for number, (x, z) in enumerate(((344.2, 405), (360.8, 408.5), (343.2, 395), (361.8, 394), (353.4, 418.6),
                                     (369, 403))):
        site.put(props.barrel(), x, z, scale=(1.3, 0.5, 1.3))
        site.put(plants.ROSES[number % 3], x, z, y=LEVEL + 0.4, scale=0.65)
    for x, z, yaw in ((370, 396, 270), (370, 405, 270), (334.5, 408, 90), (340.5, 416.5, 140)):
        site.put(props.bench(), x, z, yaw)
    for model, x, z in ((props.barrels(), 334, 396), (props.barrels(), 334.5, 414.5), (props.cart(), 326, 382.8),
                        (props.haystack(), 383, 387), (props.fence(8), 373, 373), (props.cargo(), 383, 377)):
        site.put(model, x, z, room=2)


def _houses(site):
    for x, z, yaw, house in HOUSES:
        site.put(houses.build(house), x, z, yaw, room=max(house.wide, house.deep) / 2)
        site.scatter(plants.ROSES + plants.BUSHES, x, z, 10, 22, room=0.6, sizes=(0.7, 1.1))
    for x, z in ((388, 402), (311, 408), (397, 394), (395, 408)):
        site.put((plants.OAKS + plants.AMBER_OAKS)[x % 6], x, z, x, scale=0.85, room=1)
        site.scatter(plants.FLOWERS + plants.GRASSES, x, z, 7, 60)


def _walls(site):
    """With a gateway to the east. The south has hedges and flags, which stop nobody."""
    for x, south, north in ((WEST, SOUTH, SHORE), (EAST, SOUTH, 375), (EAST, 385, SHORE)):
        site.put(masonry.wall(north - south), x, (south + north) / 2, 90 if x == EAST else 270)
    for x, z in ((EAST, 374.5), (EAST, 385.5), (WEST, SOUTH), (EAST, SOUTH - 1), (WEST, SHORE - 1), (EAST, SHORE - 1)):
        site.put(masonry.tower(), x, z, y=LEVEL, room=3)
    for x in (313, 326, 339, 347, 357, 365, 378, 391):
        site.put(props.standard(RED if x in GATEWAY else BLUE), x, SOUTH, 180)
    site.put(props.bunting(10), sum(GATEWAY) / 2, SOUTH, y=LEVEL + 5)
    for x in range(WEST + 5, EAST - 4):
        if not GATEWAY[0] - 1 < x < GATEWAY[1] + 1:
            for z in (SOUTH - 0.5, SOUTH + 0.6):
                site.put((plants.BUSHES + plants.ROSES)[site.dice.integers(5)], x + site.dice.normal(0, 0.2), z,
                         x * 50, scale=site.dice.uniform(0.8, 1.1))
        site.reserve(x, SOUTH, 1)


def _harbour(site):
    quay, bollard = Model(), Model()
    quay.box("stone", (0, -4, 0), (12, 4.03, 2.6), STONE, shade=(0.2, 0.95), solid=True)
    quay.box("stone", (0, -0.25, 1.1), (12, 0.32, 0.7), PALE_STONE)
    bollard.lathe("plaster", (0, 0, 0), [(0.2, 0), (0.15, 0.45), (0.26, 0.55), (0, 0.68)], "#4A4A50", 7)
    for x in range(WEST + 6, EAST, 12):
        site.put_named("Quay", quay, x, SHORE - 1, y=LEVEL)
        site.put(bollard, x + 1, SHORE - 0.2, y=LEVEL)
        site.put(props.street_light(), x - 1.5, SHORE - 1.5, y=LEVEL)
    edge = [(EAST, SHORE + 0.3)]
    for x in PIERS[::-1]:
        site.put_named("Pier", props.pier(15), x, SHORE, y=LEVEL)
        site.put(props.barrels(), x + 0.6, SHORE + 13, y=LEVEL)
        edge += [(x + 1.8, SHORE + 0.3), (x + 1.8, SHORE + 15), (x - 1.8, SHORE + 15), (x - 1.8, SHORE + 0.3)]
    site.barrier(*edge, (WEST, SHORE + 0.3), high=1.3, y=LEVEL)
    for x, yaw in ((326, 170), (348.5, 190), (380, 175), (393, 20)):
        site.put(props.cargo(), x, SHORE - 2.6, yaw, y=LEVEL)
    for boat, x, z, yaw in ((props.boat(13, BLUE, RED), 352, 432.5, 98), (props.boat(9, RED, "#E0B060"), 334, 436, 185),
                            (props.boat(4.5, "#3E7A6A"), 368, 432, 10), (props.boat(4.5, RED), 343.8, 438, 172),
                            (props.boat(11, "#3E7A6A", BLUE), 382, 433, 255), (props.boat(4.5, BLUE), 320, 429, 80)):
        site.put(boat, x, z, yaw, y=WATER)
    site.put(masonry.lighthouse(), 372, 456, y=WATER + 0.6)
    for number in range(16):
        site.put(plants.BOULDERS[number % 3], 368 + 2 * number + site.dice.normal(),
                 454 - number ** 2 / 11 + site.dice.normal(), number * 70, y=0, scale=1.6, tint=0.8)


def build(site):
    _pave(site.ground)
    _square(site)
    _walls(site)
    _houses(site)
    _harbour(site)

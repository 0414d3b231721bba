"""The Old Ring: a floor of sand within ruined arcades and standing stones."""

from gen.land import masonry
from gen.land.ground import SAND, circle, outside
from gen.land.site import Site

MIDDLE = (128, 128)


def build():
    site = Site("arena", 48, 256)
    site.ground.mountains(outside(circle(*MIDDLE, 48)), 22, 3)
    site.ground.weather()
    site.ground.paint(SAND, site.ground.cover(circle(*MIDDLE, 22)))
    masonry.put_portals(site)
    return site

"""The Border Pass: two forts that face each other across a dry valley."""

from gen.land.ground import outside, rectangle
from gen.land.site import Site


def build():
    site = Site("war_a", 30, 256)
    site.ground.mountains(outside(rectangle(-20, -20, 150, 150)), 22, 3)
    site.ground.weather()
    site.barrier((1, 1), (150, 1), (150, 150), (1, 150), (1, 1))
    return site

"""What is shown while the world loads: places that the player will see."""

import math

from gen.drawing import country, harbour, paint, scenery
from gen.drawing.scenery import Scene
from gen.paintings import painted, stands, together


def old_ring():
    """The standing stones by the lake, at night."""
    scene = Scene(1080, "moon", sun=(0.42, 0.2), spare=0.62)
    hill = lambda x: 0.84 + 0.04 * math.sin(x * 1.9 + 0.6) + 0.01 * math.sin(x * 11)

    def ground(context):
        country.wood(context, 3, -0.4, 0.3, lambda x: hill(x) - 0.01, 0.42, "#0A1322")
        country.wood(context, 8, 1.52, 2.2, lambda x: hill(x) - 0.01, 0.5, "#0A1322")
        country.standing_stones(context, 0.98, 0.79, 0.4)
        country.land(context, hill, "#070D19")

    return painted(
        lambda: scenery.sky(scene),
        lambda: scenery.clouds(scene),
        lambda: scenery.mountains(scene, 71, 0.26, 1.8, "#2C4C74", "#86AFC6"),
        lambda: scenery.mountains(scene, 82, 0.12, 3, "#1D3558", "#547F9E"),
        lambda: scenery.sea(scene),
        lambda: stands(scene, ground, grain=0.3),
        lambda: stands(scene, lambda context: harbour.traveller(context, 0.56, 0.87, 0.2), rim=0.002),
    )


def border_pass():
    """A camp above the valley that the fortress guards, in the evening."""
    scene = Scene(1080, "ember", sun=(0.74, 0.5), spare=0.62)
    ridge = lambda x: 0.9 - 0.1 * max(0, 0.75 - x) - 0.07 * max(0, x - 1.15) + 0.008 * math.sin(x * 17)
    towers = ((0.02, 0.1, 0.4), (0.2, 0.13, 0.62), (0.45, 0.16, 0.95), (0.72, 0.13, 0.7), (0.97, 0.1, 0.45))

    def stronghold(context):
        harbour.crag(context, "#3A1A1C", (0.98, 0.72), (1.1, 0.6), (1.17, 0.49), (1.5, 0.48), (1.58, 0.58), (1.86, 0.72), seed=6)
        harbour.citadel(context, 1.335, 0.5, 0.32, towers, "#351A1E", "#5A241E", 1.1)
        harbour.flag(context, 1.32, 0.155, 0.06, "#E0512A")

    def camp(context):
        country.wood(context, 5, -0.4, 0.32, lambda x: ridge(x) - 0.02, 0.5, "#12090E")
        country.wood(context, 9, 1.62, 2.2, lambda x: ridge(x) - 0.02, 0.36, "#12090E")
        country.land(context, ridge, "#0D070B")

    return painted(
        lambda: scenery.sky(scene),
        lambda: scenery.clouds(scene),
        lambda: scenery.mountains(scene, 91, 0.3, 2, "#5A2426", "#C25A32"),
        lambda: scenery.mountains(scene, 95, 0.16, 3, "#43191E", "#97402A"),
        lambda: scenery.sea(scene),
        lambda: stands(scene, stronghold, 0.72, 0.35, air=0.12),
        lambda: stands(scene, camp, grain=0.3),
        lambda: scene.drawn(lambda context: country.campfire(context, 0.72, 0.905, 0.045)),
        lambda: stands(scene, lambda context: harbour.traveller(context, 0.52, 0.9, 0.19), rim=0.002),
    )


def make(out):
    for place in (old_ring, border_pass):
        out.app(f"UI/LoadingBg/{place.__name__}.jpg", paint.jpeg(together(place())))

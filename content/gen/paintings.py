"""The large pictures: the harbour behind the login, what is shown while the world loads, and the name of the game."""

from gen import harbour, paint, scenery, title
from gen.scenery import Scene


def morning(scene):
    """The harbour's layers from far to near: how much each drifts, and its picture."""
    def stands(draw, waterline=None, grain=0.0, rim=0.0016, air=0.0):
        layer = scene.drawn(draw)
        if grain:
            layer = scenery.grain(scene, layer, 8, grain)
        layer = scenery.haze(scene, scenery.rim_light(scene, layer, rim), air)
        if waterline:
            reflected = scenery.mirror(scene, layer, waterline)
            paint.place(reflected, layer, 0, 0)
            return reflected
        return layer

    def beacon(context):
        harbour.light(context, 0.79, 0.42, 0.12, 0.5)
        harbour.light(context, 0.79, 0.415, 0.03, 0.9)

    yield 0.0, scenery.sky(scene)
    yield 0.1, scenery.clouds(scene)
    yield 0.12, scenery.mountains(scene, 11, 0.2, 2.2, "#7D7F93", "#E7A988")
    yield 0.2, scenery.mountains(scene, 23, 0.12, 3, "#5F6A82", "#D9977C")
    yield 0.2, scenery.sea(scene)
    yield 0.3, stands(harbour.fortress, 0.61, 0.35, air=0.3)
    yield 0.4, stands(harbour.town, 0.655, 0.25, air=0.1)
    yield 0.5, stands(lambda context: harbour.lighthouse(context, 0.79, 0.645, 0.26), 0.655, 0.3)
    yield 0.5, scene.drawn(beacon)
    yield 0.7, stands(lambda context: harbour.ship(context, 1.1, 0.705, 0.23), 0.712)
    yield 1.0, stands(harbour.quay, grain=0.3)
    yield 1.0, scene.drawn(harbour.lantern)
    yield 1.0, stands(lambda context: harbour.traveller(context, 1.47, 0.945, 0.27), rim=0.0022)


def still(height):
    scene = Scene(height)
    picture = scene.blank()
    for _, layer in morning(scene):
        paint.place(picture, layer, 0, 0)
    return picture


def nation_card(nation):
    """Portrait pictures of the two homelands."""
    scene = Scene(840, ("ember", "moon")[nation - 1], 0.8, ((0.56, 0.4), (0.27, 0.3))[nation - 1])
    picture = scene.blank()
    put = lambda layer: paint.place(picture, layer, 0, 0)
    put(scenery.sky(scene))
    put(scenery.clouds(scene))
    if nation == 1:
        put(scenery.mountains(scene, 41, 0.34, 2.4, "#4A1E20", "#A6452A"))
        put(scenery.mountains(scene, 52, 0.2, 3, "#2F1418", "#7A3022"))
        put(scenery.sea(scene))
        towers = ((0.02, 0.1, 0.45), (0.22, 0.13, 0.75), (0.5, 0.19, 1.15), (0.76, 0.14, 0.85), (0.98, 0.1, 0.5))

        def keep(context):
            harbour.crag(context, "#1E0E12", (0.04, 0.72), (0.17, 0.62), (0.22, 0.555), (0.61, 0.555), (0.66, 0.64), (0.78, 0.72))
            harbour.citadel(context, 0.41, 0.58, 0.36, towers, "#2A1418", "#4A1D1A", 0.9)
            harbour.flag(context, 0.41, 0.13, 0.07, "#E0512A")
    else:
        put(scenery.mountains(scene, 63, 0.16, 2.2, "#34587E", "#8DB8CC"))
        put(scenery.sea(scene))
        towers = ((0.06, 0.1, 0.5), (0.28, 0.1, 0.95), (0.52, 0.12, 1.35), (0.74, 0.09, 0.8), (0.95, 0.08, 0.45))

        def keep(context):
            harbour.crag(context, "#16294A", (0.2, 0.72), (0.3, 0.66), (0.34, 0.565), (0.69, 0.565), (0.74, 0.66), (0.9, 0.72), seed=7)
            harbour.citadel(context, 0.51, 0.59, 0.32, towers, "#3D6288", "#1D3A62", 2.2)
            harbour.flag(context, 0.515, 0.085, 0.055, "#7FC4E8")
            harbour.ship(context, 0.2, 0.78, 0.2, "#3F6288", "#DCEFF6")
    layer = scenery.rim_light(scene, scenery.grain(scene, scene.drawn(keep), 5, 0.3), 0.0022, 0.9)
    put(scenery.mirror(scene, layer, 0.72))
    put(layer)
    paint.over(picture, "#050302", paint.smooth(0.72, 1.0, scene.y) * 0.75)
    return picture


def make(out):
    for nation in (1, 2):
        out.app(f"UI/NationSelect/textures/nation{nation}_card.jpg", paint.jpeg(nation_card(nation), 4))
    out.app("UI/Login/textures/backdrop.jpg", paint.jpeg(still(1080)))
    out.app("UI/Login/textures/logo.png", paint.png(title.logo(620, 160)))

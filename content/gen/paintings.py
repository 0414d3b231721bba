"""The large images: the harbour behind the login, the two nations' homelands, and the name of the game."""

from concurrent.futures import ThreadPoolExecutor

from gen.drawing import harbour, paint, scenery, title
from gen.drawing.scenery import Scene


def painted(*layers):
    """Paints layers side by side, each given as a function."""
    with ThreadPoolExecutor() as pool:
        return list(pool.map(lambda layer: layer(), layers))


def together(layers):
    """One image of layers from far to near."""
    image = paint.blank(layers[0].shape[1], layers[0].shape[0])
    for layer in layers:
        area = paint.bounds(layer[..., 3], 0)
        paint.place(image[area], layer[area], 0, 0)
    return image


def stands(scene, draw, waterline=None, grain=0.0, rim=0.0016, air=0.0):
    """Vector shapes with the scene's light on their edges, and their image in the water."""
    layer = scene.drawn(draw)
    area = paint.bounds(layer[..., 3], 4)
    near, shapes = scene.part(area), layer[area]
    if grain:
        scenery.grain(near, shapes, 8, grain)
    scenery.haze(near, shapes, air)
    image = [scenery.mirror(scene, layer, waterline)] if waterline else []
    scenery.rim_light(near, shapes, rim, 0.8 * (1 - air))
    return together([*image, layer])


def beacon(context):
    harbour.light(context, 0.79, 0.42, 0.12, 0.5)
    harbour.light(context, 0.79, 0.415, 0.03, 0.9)


def morning(scene):
    """The harbour's layers from far to near: name, how much each drifts, and its image."""
    layers = (
        ("sky", 0.0, lambda: scenery.sky(scene)),
        ("clouds", 0.1, lambda: scenery.clouds(scene)),
        ("hills", 0.12, lambda: scenery.mountains(scene, 11, 0.2, 2.2, "#7D7F93", "#E7A988")),
        ("hills", 0.18, lambda: scenery.mountains(scene, 23, 0.12, 3, "#5F6A82", "#D9977C")),
        ("sea", 0.2, lambda: scenery.sea(scene)),
        ("fortress", 0.25, lambda: stands(scene, harbour.fortress, 0.61, 0.35, air=0.3)),
        ("town", 0.35, lambda: stands(scene, harbour.town, 0.655, 0.25, air=0.1)),
        ("lighthouse", 0.42, lambda: stands(scene, lambda context: harbour.lighthouse(context, 0.79, 0.645, 0.26), 0.655, 0.3)),
        ("lights", 0.42, lambda: scene.drawn(beacon)),
        ("ship", 0.6, lambda: stands(scene, lambda context: harbour.ship(context, 1.1, 0.705, 0.23), 0.712)),
        ("quay", 1.0, lambda: stands(scene, harbour.quay, grain=0.3)),
        ("lights", 1.0, lambda: scene.drawn(harbour.lantern)),
        ("traveller", 1.0, lambda: stands(scene, lambda context: harbour.traveller(context, 1.47, 0.945, 0.27), rim=0.0022)),
    )
    images = painted(*(layer for *_, layer in layers))
    return [(name, drift, image) for (name, drift, _), image in zip(layers, images)]


def rizad():
    """A citadel of stone over burning water."""
    scene = Scene(840, "ember", 0.8, (0.56, 0.4))
    towers = ((0.02, 0.1, 0.45), (0.22, 0.13, 0.75), (0.5, 0.19, 1.15), (0.76, 0.14, 0.85), (0.98, 0.1, 0.5))

    def keep(context):
        harbour.crag(context, "#1E0E12", (0.04, 0.72), (0.17, 0.62), (0.22, 0.555), (0.61, 0.555), (0.66, 0.64), (0.78, 0.72))
        harbour.citadel(context, 0.41, 0.58, 0.36, towers, "#2A1418", "#4A1D1A", 0.9)
        harbour.flag(context, 0.41, 0.13, 0.07, "#E0512A")

    return scene, painted(
        lambda: scenery.sky(scene),
        lambda: scenery.clouds(scene),
        lambda: scenery.mountains(scene, 41, 0.34, 2.4, "#4A1E20", "#A6452A"),
        lambda: scenery.mountains(scene, 52, 0.2, 3, "#2F1418", "#7A3022"),
        lambda: scenery.sea(scene),
        lambda: stands(scene, keep, 0.72, 0.3, 0.0022),
    )


def varevad():
    """Slender towers in the moonlight."""
    scene = Scene(840, "moon", 0.8, (0.27, 0.3))
    towers = ((0.06, 0.1, 0.5), (0.28, 0.1, 0.95), (0.52, 0.12, 1.35), (0.74, 0.09, 0.8), (0.95, 0.08, 0.45))

    def keep(context):
        harbour.crag(context, "#16294A", (0.2, 0.72), (0.3, 0.66), (0.34, 0.565), (0.69, 0.565), (0.74, 0.66), (0.9, 0.72), seed=7)
        harbour.citadel(context, 0.51, 0.59, 0.32, towers, "#3D6288", "#1D3A62", 2.2)
        harbour.flag(context, 0.515, 0.085, 0.055, "#7FC4E8")

    return scene, painted(
        lambda: scenery.sky(scene),
        lambda: scenery.clouds(scene),
        lambda: scenery.mountains(scene, 63, 0.16, 2.2, "#34587E", "#8DB8CC"),
        lambda: scenery.sea(scene),
        lambda: stands(scene, keep, 0.72, 0.3, 0.0022),
        lambda: stands(scene, lambda context: harbour.ship(context, 0.2, 0.78, 0.2, "#3F6288", "#DCEFF6"), 0.786),
    )


def make(out):
    out.app("UI/Login/textures/backdrop.jpg", paint.jpeg(together([layer for *_, layer in morning(Scene(1080, spare=0.62))])))
    out.app("UI/Login/textures/logo.png", paint.png(title.logo(620, 160)))
    for number, (scene, layers) in enumerate((rizad(), varevad()), 1):
        card = together(layers)
        paint.over(card, "#050302", paint.smooth(0.72, 1.0, scene.y) * 0.75)  # the name will stand there
        out.app(f"UI/NationSelect/textures/nation{number}_card.jpg", paint.jpeg(card, 4))

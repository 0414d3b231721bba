"""The two halls in which heroes wait for their players: one of warm stone and wood, one of cool marble.

The client stands three heroes into each, at the seats given here, and films them from +z, turning 41 degrees to either side.
"""

import numpy as np

from gen.drawing import glyphs, harbour, paint, scenery
from gen.drawing.scenery import Scene
from gen.figures import walls
from gen.figures.arcade import Hall, build
from gen.kit.glb import Glb
from gen.paintings import stands, together

INPUTS = ["things/signs.txt"]
# The client has a texture for each number; what shares one in a hall stands together.
KA_PARTS = ("wall", "banner", "floor", "column", "beam", "view", "chair", "lamp", "rug", "seat", "step", "arch", "sill",
            "plinth")
EL_PARTS = ("column seat step plinth", "view", "banner", "wall arch sill", "floor", "beam chair lamp rug")
KA = Hall(
    seats=((0, -1.16, 2.72, 0), (1.86, -1.16, 2.1, 42), (-1.9, -1.16, 2.1, -42)),
    parts={name: f"part_{number}" for number, name in enumerate(KA_PARTS)},
    pointed=0,
    daylight=((0.5, 0.42, 0.42), (2.2, 1.15, 0.5), (0.12, 0.27, -1)),
    lamp=(1, 0.5, 0.25),
    glass=(1, 0.86, 0.5),
    lights=(((32, 205, 0), (1, 0.86, 0.68), 1.0), ((12, 140, 0), (1, 0.6, 0.4), 0.3)),
    rug=(0, 0, 0.7),
)
EL = Hall(
    seats=((0, -1.2, 2.74, 0), (1.86, -1.2, 2.0, 42), (-1.9, -1.2, 2.0, -46)),
    parts={name: f"part_{number}" for number, names in enumerate(EL_PARTS) for name in names.split()},
    pointed=0.55,
    daylight=((0.46, 0.52, 0.62), (0.7, 1.1, 1.6), (-0.1, 0.4, -1)),
    lamp=(0.8, 0.62, 0.4),
    glass=(1, 0.94, 0.74),
    lights=(((32, 205, 0), (0.86, 0.94, 1), 0.95), ((12, 140, 0), (0.5, 0.66, 1), 0.35)),
)
# By mood: how high the light stands, the colours, and what tints the harbour, which is painted for the morning.
VIEWS = {
    "ember": {"height": 0.5, "hills": ("#4A2E38", "#C4663E"), "keep": ("#2A1216", "#331A1C", "#52221C"),
              "ships": ("#755458", "#F2AD78"), "tint": (1.25, 0.78, 0.6)},
    "moon": {"height": 0.3, "hills": ("#34587E", "#8DB8CC"), "keep": ("#16294A", "#3D6288", "#1D3A62"),
             "ships": ("#3F6288", "#DCEFF6"), "tint": (0.8, 0.95, 1.15)},
}


def panorama(mood):
    """Half a turn of the harbour, the sun or the moon in the middle."""
    view = VIEWS[mood]
    scene = Scene(384, mood, 5.2, (2.55, view["height"]))
    tint = np.array((*view["tint"], 1), np.float32)
    crag, wall, roof = view["keep"]

    def town(context):
        """The hill's other side is its mirror image."""
        context.translate(0.75, 0)
        harbour.town(context)
        context.translate(-1, 0)
        context.scale(-1, 1)
        harbour.town(context)

    def keep(context):
        towers = ((0.02, 0.1, 0.4), (0.22, 0.13, 0.6), (0.5, 0.17, 0.85), (0.76, 0.12, 0.7), (0.98, 0.1, 0.42))
        harbour.citadel(context, 4.28, 0.56, 0.5, towers, wall, roof, 1.4)
        harbour.crag(context, crag, (3.7, 0.72), (3.85, 0.62), (3.95, 0.555), (4.6, 0.555), (4.75, 0.64), (5.0, 0.72))

    return together([
        scenery.sky(scene),
        scenery.clouds(scene),
        scenery.mountains(scene, 41, 0.2, 2.4, *view["hills"]),
        scenery.sea(scene),
        stands(scene, town, 0.655, 0.25, air=0.12) * tint,
        stands(scene, keep, 0.72, 0.3, air=0.08),
        stands(scene, lambda context: harbour.lighthouse(context, 1.95, 0.645, 0.26), 0.655, 0.3) * tint,
        stands(scene, lambda context: harbour.ship(context, 3.1, 0.7, 0.2, *view["ships"]), 0.706),
        stands(scene, lambda context: harbour.ship(context, 2.3, 0.64, 0.09, *view["ships"]), 0.642),
    ])


def arms(sign):
    """One of the icons' signs in the middle of a banner."""
    def draw(context):
        context.translate(0.5, 0.42)
        context.scale(0.56 / 96, 0.4 / 96)
        context.translate(-48, -48)
        for shape in glyphs.GLYPHS[sign][1]:
            if shape.material == "tint":
                glyphs.draw(context, shape.path)
    return draw


IMAGES = {
    "rock22l": lambda: walls.blocks("#A58E72", 8, 4, 11, 0.006, 0.5),
    "rock21l": lambda: walls.blocks("#6A6462", 6, 6, 12, 0.004, 0.35, spread=0.26),
    "rock16l": lambda: walls.blocks("#B8A184", 4, 2, 13, 0.003, 0.3, spread=0.08),
    "flag": lambda: walls.banner("#8E2A1C", "#D9A94E", arms("flame")),
    "bbline": lambda: walls.trims("#6E4526", "#C08E3E", "#8E2F20"),
    "bb": lambda: panorama("ember"),
    "fur": lambda: walls.pelt("#6A5142", "#D9C4A0"),
    "c": lambda: walls.blocks("#B4BCC4", 4, 2, 21, 0.005, 0.4, spread=0.1),
    "wall25m": lambda: walls.blocks("#8C98A6", 8, 4, 22, 0.005, 0.45),
    "b": lambda: walls.blocks("#66747F", 6, 6, 23, 0.004, 0.3, shift=False, spread=0.3),
    "wee": lambda: walls.banner("#234E86", "#C9D8E4", arms("tower")),
    "sil": lambda: walls.trims("#4E5866", "#BCC6CE", "#2C4A78"),
    "back05m": lambda: panorama("moon"),
}


def make(out):
    for name, image in IMAGES.items():
        out.asset(f"Assets/Nodes/ChrSelect/Chairs/{name}.png", paint.png(image(), 6))
    for name, hall in (("ka", KA), ("el", EL)):
        glb = Glb()
        for part, mesh in build(hall).meshes(hall.parts):
            glb.node(part, mesh=glb.mesh(part, mesh))
        out.asset(f"ChrSelect/Chairs/{name}_room.glb", glb.bytes())
        lights = [{"name": "Light", "rot": turn, "components": [{"type": "Light", "color": colour, "intensity": power}]}
                  for turn, colour, power in hall.lights]
        children = [{"template": f"ChrSelect/Chairs/{name}_room"}, *lights]
        out.asset(f"ChrSelect/Chairs/{name}_chairs.prefab", {"name": f"{name}_chairs", "children": children})

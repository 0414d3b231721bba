"""The counters that stand before players who keep a market stall. The keeper is 1.05 m behind their middle."""

import numpy as np

from gen.drawing import paint
from gen.kit.glb import Glb, joined
from gen.land import props, textures
from gen.land.masonry import BLUE, CREAM, DARK_WOOD, GOLD, IRON, RED, WOOD
from gen.land.model import Model

FOLDER = "Misc/Stall"
TOP = 0.8  # of the counter
STEEL, GREEN, DUSK, AMBER = "#C4CCD8", "#3E8A52", "#5A4A8C", "#E08A30"


def counter(cloth=None):
    made = Model()
    made.box("timber", (0, 0, 0), (1.7, TOP - 0.06, 0.56), WOOD)
    made.box("timber", (0, TOP - 0.06, 0), (1.9, 0.06, 0.72), "#C49A62", shade=(0.9, 1))
    if cloth:
        made.box("cloth", (0, TOP - 0.45, 0), (1.0, 0.455, 0.735), cloth)
        made.box("cloth", (0, TOP - 0.5, 0), (1.0, 0.05, 0.74), GOLD, shade=(1, 1))
    return made


def awning(colour):
    """Short enough to leave the keeper in sight from above."""
    made = Model()
    for x in (-0.9, 0.9):
        made.beam("timber", (x, 0, -0.3), (x, 2.32, -0.3), 0.07, DARK_WOOD)
        made.beam("timber", (x, 0, 0.3), (x, 2.1, 0.3), 0.07, DARK_WOOD)
    section = ((0.56, 1.92), (0.55, 2.04), (0.1, 2.2), (-0.42, 2.4))
    for number, x in enumerate(np.arange(9) * 0.23 - 1.035):
        stripe = (colour, CREAM)[number % 2]
        made.surface("cloth", [[(x, y, z), (x + 0.23, y, z)] for z, y in section], stripe)
        made.quads("cloth", [(x, 1.92, 0.56), (x + 0.06, 1.84, 0.56), (x + 0.17, 1.84, 0.56), (x + 0.23, 1.92, 0.56)], stripe)
    return made


def disc(made, at, radius, colour):
    """Upright, facing +z."""
    angles = np.linspace(0, 2 * np.pi, 13)
    rim = np.stack([np.cos(angles), np.sin(angles), 0 * angles], -1) * radius + at
    made.quads("cloth", [(at, start, end, end) for start, end in zip(rim, rim[1:])], colour)


def sign(colour, asleep):
    """A coin, or a moon for a keeper who is away. It hangs beside a front post."""
    made, face = Model(), Model()
    made.beam("cloth", (0, 0.26, 0), (0.56, 0.26, 0), 0.03, IRON)
    for x in (0.18, 0.46):
        made.beam("cloth", (x, 0.26, 0), (x, 0.18, 0), 0.015, IRON)
    made.box("timber", (0.32, -0.2, 0), (0.42, 0.4, 0.03), DARK_WOOD, shade=(1, 1))
    disc(face, (0, 0, 0.018), 0.17, colour)
    disc(face, (0, 0, 0.021), 0.12, GOLD)
    disc(face, (0.05, 0.03, 0.024) if asleep else (0, 0, 0.024), 0.1 if asleep else 0.04, colour)
    return made.add(face, (0.32, 0, 0)).add(face, (0.32, 0, 0), 180)


def goods():
    made = Model()
    for x, z, colour in ((-0.8, 0.15, RED), (-0.64, 0.2, BLUE), (-0.7, -0.05, GREEN), (-0.5, 0, RED)):
        made.lathe("cloth", (x, TOP, z), [(0.04, 0), (0.08, 0.07), (0.025, 0.16), (0.03, 0.22), (0, 0.22)], colour, 7)
    made.beam("cloth", (-0.15, TOP + 0.02, 0.2), (0.42, TOP + 0.02, 0.12), 0.04, STEEL)
    made.beam("cloth", (-0.16, TOP + 0.03, 0.1), (-0.14, TOP + 0.03, 0.3), 0.035, GOLD)
    made.beam("timber", (-0.32, TOP + 0.02, 0.225), (-0.15, TOP + 0.02, 0.2), 0.035, DARK_WOOD)
    made.lathe("cloth", (0.1, TOP, -0.12), [(0.17, 0), (0.13, 0.03), (0.12, 0.13), (0.06, 0.21), (0, 0.24)], STEEL, 8)
    made.lathe("timber", (0.67, TOP, 0.05), [(0.13, 0), (0.2, 0.12), (0.17, 0.12), (0, 0.08)], DARK_WOOD, 8)
    for x, z in ((0.6, 0), (0.73, -0.01), (0.67, 0.12)):
        made.lathe("cloth", (x, TOP + 0.08, z), [(0.04, 0), (0.07, 0.06), (0, 0.13)], AMBER, 6)
    return made.add(props.barrel(), (-1.25, 0, 0), scale=0.62)


def money():
    """A buyer has scales, coins and empty crates."""
    made = Model()
    made.beam("cloth", (0, TOP, 0), (0, TOP + 0.46, 0), 0.03, GOLD)
    made.beam("cloth", (-0.24, TOP + 0.44, 0), (0.24, TOP + 0.4, 0), 0.022, GOLD)
    for x, high in ((-0.24, 0.44), (0.24, 0.4)):
        made.beam("cloth", (x, TOP + high, 0), (x, TOP + high - 0.28, 0), 0.01, IRON)
        made.lathe("cloth", (x, TOP + high - 0.3, 0), [(0.03, 0), (0.11, 0.04), (0, 0.02)], GOLD, 8)
    for x, z, high in ((0.55, 0.2, 0.1), (0.67, 0.1, 0.17), (0.77, 0.22, 0.06)):
        made.lathe("cloth", (x, TOP, z), [(0.05, 0), (0.05, high), (0, high)], GOLD, 8)
    made.add(props.sack(), (-0.66, TOP, 0.05), scale=0.4)
    return made.add(props.crate(0.5), (-1.28, 0, 0), 15).add(props.sack(), (-1.28, 0.5, 0), scale=0.45)


def stall(colour, things, asleep=False):
    return counter(colour).add(awning(colour)).add(things).add(sign(colour, asleep), (0.9, 1.55, 0.3))


def model_file(name, model):
    """One mesh and one draw call: the grain of the wood is the texture, and the vertices have the colours."""
    meshes = [mesh if material == "timber" else mesh | {"uvs": np.full_like(mesh["uvs"], 0.06)}
              for material, mesh in model.meshes().items()]
    glb = Glb()
    glb.node(name, mesh=glb.paint(glb.mesh(name, joined(meshes)), paint.png(textures.timber()[::2, ::2], 6), True))
    return glb.bytes()


def make(out):
    models = {
        "obj_counter_g": stall(RED, goods()),
        "obj_counter_g_slave": stall(DUSK, goods(), asleep=True),
        "buyer": stall(GREEN, money()),
        "buyer_slave": stall(BLUE, money(), asleep=True),
        "obj_counter": counter(),
    }
    for name, model in models.items():
        out.asset(f"{FOLDER}/{name}.glb", model_file(name, model))
    plain = counter().meshes()["timber"]
    out.asset(f"{FOLDER}/mesh.json", {"verts": plain["points"].round(3).ravel().tolist(),
                                      "uvs": plain["uvs"].round(3).ravel().tolist(),
                                      "tris": plain["triangles"].ravel().tolist()})
    wood = textures.timber()[::2, ::2].copy()
    wood[..., :3] *= paint.rgb(WOOD)
    out.asset(f"{FOLDER}/counter.png", paint.png(wood, 6))

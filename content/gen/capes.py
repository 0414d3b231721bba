"""Capes: a sheet of cloth for each race, and the cloths and signs that the client lays on it."""

import numpy as np

from gen.drawing import paint, scenery
from gen.drawing.paint import rgb, smooth
from gen.figures import wear
from gen.figures.fabric import between, mix, tone
from gen.figures.figure import Figure
from gen.figures.people import PEOPLE, RACES
from gen.figures.skeleton import CHEST, HEAD
from gen.figures.texture import Skin
from gen.kit.glb import Glb

SIZE = 256
U, V = np.meshgrid(*[(np.arange(SIZE, dtype=np.float32) + 0.5) / SIZE] * 2)
X, Y = (U - 0.5) * 0.55, V - 0.44  # about metres from the middle
FOLDER = "Assets/Nodes/Item/Cloak"
HALF_TURN = np.array([-1, 1, -1])

# Number -> colour, colour of the border. They are light, because the client multiplies them by the wearer's dye.
CLOTHS = {1: ("#D8D2C6", "#8A8478"), 2: ("#C8503C", "#E8C060"), 3: ("#F0ECE4", "#E8B840"), 4: ("#5C9C64", "#E6DCC2"),
          5: ("#E6DCC2", "#3C78B8"), 6: ("#9468B8", "#F0D890"), 12: ("#46588E", "#C8D4E8")}


def _cloth(colour, border):
    folds = scenery.noise(5, U * 11, V * 1.3, 2, 0.4) - 0.5
    light = 0.56 + 0.5 * folds * smooth(0, 0.5, V) + 0.05 * (scenery.noise(6, U * 90, V * 90, 1, 0.5) - 0.5) - 0.08 * V
    edge = np.minimum(np.minimum(U, 1 - U) * 0.55, 1 - V)
    trim = np.clip(between(edge, 0.012, 0.04) + between(edge, 0.055, 0.062) + between(V, -1, 0.05), 0, 1)
    return np.dstack([mix(tone(light, colour), tone(light, border), trim[..., None]), np.ones_like(U)])


def _anchor():
    stock = between(np.abs(X), -1, 0.07) * between(Y, -0.105, -0.085)
    shank = between(np.abs(X), -1, 0.012) * between(Y, -0.13, 0.14)
    arms = between(np.hypot(X, Y - 0.02), 0.105 + 0.012 * smooth(0.1, 0.04, Y), 0.132) * (Y > 0.04)
    flukes = smooth(0.036, 0.032, np.abs(np.abs(X) - 0.118) + np.abs(Y - 0.045))
    return stock + shank + arms + flukes + between(np.hypot(X, Y + 0.155), 0.016, 0.032)


def _moon():
    crescent = smooth(0.122, 0.118, np.hypot(X, Y + 0.05)) * smooth(0.098, 0.102, np.hypot(X - 0.045, Y + 0.075))
    return crescent + sum(between(Y + 0.012 * np.sin(X * 60), high, high + 0.016)
                          for high in (0.13, 0.18)) * (np.abs(X) < 0.16)


def _star():
    return between(np.hypot(X, Y), 0.035, 0.06 + 0.11 * np.abs(np.cos(4 * np.arctan2(X, Y))) ** 6)


def _sun():
    rays = between(np.hypot(X, Y), 0.085, 0.095 + 0.06 * np.abs(np.cos(6 * np.arctan2(X, Y))) ** 3)
    return rays + between(np.hypot(X, Y), -1, 0.07)


def _chevrons():
    return sum(between(Y + 0.7 * np.abs(X), high, high + 0.05) for high in (-0.03, 0.07, 0.17)) * (np.abs(X) < 0.17)


def _sign(cover, colour):
    image = paint.blank(SIZE, SIZE)
    paint.over(image, colour, np.clip(cover, 0, 1))
    return paint.png(image)


def _model(figure, ragged):
    """It hangs from the chest. The client's wind blows along the cloth's own z, so its node looks backwards; and the
    client takes the first node for the head, which the cloth must stay clear of."""
    skin = Skin()
    wear.cloak(figure, skin, None, None, long=116 * figure.skeleton.build.legs, turn=0.42, waves=3, high=4.2,
               columns=10)
    sheet = wear.ragged(skin.patches[0], 0.9) if ragged else skin.patches[0]
    uvs = np.stack(np.meshgrid(np.linspace(0, 1, sheet.points.shape[1]), sheet.down), -1)
    mesh = {"points": (sheet.points.reshape(-1, 3) - figure.at(CHEST)) * HALF_TURN, "uvs": uvs.reshape(-1, 2),
            "normals": sheet.normals.reshape(-1, 3) * HALF_TURN, "triangles": sheet.triangles()}
    glb, white = Glb(), paint.png(np.ones((4, 4, 4), np.float32))
    glb.node(f"CHRPLUG_{CHEST}", place=figure.at(HEAD) - figure.at(CHEST))
    glb.node("cloth", turn=np.array([0, 1, 0, 0]), mesh=glb.paint(glb.mesh("cloth", mesh), white, both_sides=True))
    return glb.bytes()


def make(out):
    for name, race in RACES.items():
        figure = Figure(PEOPLE[name].build)
        out.asset(f"Assets/Nodes/Chr/cape/cloak_0{race:02}.glb", _model(figure, ragged=False))
        out.asset(f"Assets/Nodes/Chr/cape/cloak_1{race:02}.glb", _model(figure, ragged=True))
    for number, colours in CLOTHS.items():
        out.asset(f"{FOLDER}/Texture/cloak_c_{number:02}.png", paint.png(_cloth(*colours)))
    signs = ((_anchor(), "#24508C"), (_moon(), "#E4ECF8"), (_sun(), "#E8B030"), (_star(), "#3A1420"),
             (_chevrons(), "#20242C"))
    for number, (cover, colour) in enumerate(signs, 1):
        out.asset(f"{FOLDER}/OverlayTexture/cloak_m_{number:02}.png", _sign(cover, colour))
    shimmer = smooth(0.06, 0, np.abs(scenery.noise(9, U * 5, V * 7, 2, 0.5) - 0.5)) * smooth(0.68, 1, V)
    out.asset(f"{FOLDER}/Texture/emissive/1.png",
              paint.png(np.dstack([rgb("#2A78A0") * shimmer[..., None], np.ones_like(U)])))

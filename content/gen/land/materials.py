"""The materials and particle emitters that all maps share.

The client hides or converts objects by words in their names ("water", "fire", "lamp", "tree"): these have none.
"""

import numpy as np

from gen.drawing import paint
from gen.land import textures

FOLDER = "Maps/shared"
_LIT = {"shader": "Qel/MobileDiffuse", "values": {"_Color": [1.22, 1.17, 1.08, 1]}}  # walls get little of the high sun
_CUT_OUT = {"shader": "Qel/MobileDiffuse", "keywords": ["_ALPHATEST_ON"], "queue": 2450}
_ADDED = {"shader": "Qel/FxAdditive", "values": {"_SrcBlend": 5, "_DstBlend": 1}}
_MATERIALS = {
    "stone": (textures.stone, _LIT),
    "plaster": (textures.plaster, _LIT | {"values": {"_Color": [1.45, 1.38, 1.26, 1]}}),
    "timber": (textures.timber, _LIT),
    "tiles": (textures.tiles, _LIT),
    "rock": (textures.rock, _LIT),
    "cloth": (textures.cloth, _LIT | {"values": {"_Cull": 0}}),
    "crowns": (textures.crowns, _CUT_OUT | {"values": {"_Cutoff": 0.45, "_Cull": 0, "_Color": [1.25, 1.25, 1.2, 1]}}),
    "tufts": (textures.tufts, _CUT_OUT | {"values": {"_Cutoff": 0.4, "_Cull": 2}}),
    "glow": (textures.glow, _ADDED | {"queue": 2000, "values": {"_SrcBlend": 1, "_DstBlend": 0, "_ZWrite": 1}}),
    "shimmer": (textures.shimmer, _ADDED | {"values": _ADDED["values"] | {"_MoveUV": [0.03, -0.25]}}),
    "sea": (textures.swell, {"shader": "Custom/Lake_Shader_Custom",
                             "values": {"_Color": [0.13, 0.42, 0.46, 0.92], "_MoveUV": [0.012, 0.006]}}),
    "spark": (textures.puff, _ADDED),
    "haze": (textures.puff, {"shader": "Unlit/Transparent", "values": {}}),
}
_EMITTERS = {
    "chimney": {"material": "haze", "rate": 1.6, "lifetime": [4, 5], "speed": [0.6, 0.9], "size": [0.7, 1],
                "growth": 3.5, "color": [0.86, 0.85, 0.84, 0.4], "velocity": [0.35, 0, 0.1]},
    "flames": {"material": "spark", "rate": 20, "lifetime": [0.5, 0.8], "speed": [0.8, 1.4], "size": [0.6, 0.9],
               "growth": 0.25, "color": [1, 0.42, 0.1, 0.9], "radius": 0.2},
    "motes": {"material": "spark", "rate": 9, "lifetime": [2, 3], "speed": [0.6, 1.3], "size": [0.12, 0.26],
              "growth": 0.5, "color": [0.5, 0.85, 1, 1], "radius": 1.3},
    "spray": {"material": "haze", "rate": 40, "lifetime": [0.9, 1.1], "speed": [2.6, 3.1], "size": [0.12, 0.22],
              "growth": 1.6, "color": [0.86, 0.95, 1, 0.8], "gravity": 0.8, "angle": 24},
}


def path(name):
    return f"{FOLDER}/{name}"


def write(out):
    for name, (draw, material) in _MATERIALS.items():
        out.asset(f"{FOLDER}/textures/{name}.png", paint.png(draw(), 6))
        values = material["values"] | {"_MainTex": f"{FOLDER}/textures/{name}"}
        out.asset(f"{path(name)}.mat", material | {"values": values})


def write_terrain(out, folder, layers):
    """The ground's material, which mixes the layers. The map's folder also has their weights and the tint."""
    out.asset(f"{folder}/layers.jpg", paint.jpeg(np.vstack(layers)))
    values = {"_sTerrain": f"{folder}/layers", "_sWeight1": f"{folder}/weights", "_MainTex": f"{folder}/tint",
              "_TileWorldSize": 5}
    out.asset(f"{folder}/Ground.mat", {"shader": "Custom/Terrain_Shader_Custom", "values": values})


def emitter(kind, place):
    system = {"type": "ParticleSystem", "shape": "cone", "angle": 8, "space": "world",
              "maxParticles": 48} | _EMITTERS[kind]
    system["materials"] = [path(system.pop("material"))]
    system["sizeOverLife"] = [{"t": 0, "value": 1}, {"t": 1, "value": system.pop("growth")}]
    system["colorOverLife"] = [{"t": t, "color": [1, 1, 1, alpha]} for t, alpha in ((0, 0), (0.15, 1), (1, 0))]
    return {"name": kind, "pos": place.round(3).tolist(), "rot": [-90, 0, 0], "components": [system]}

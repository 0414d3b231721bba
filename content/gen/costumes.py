"""Costumes that hang from the body or float beside it, with the list of their clips. Their joints bear the names by
which the client finds the places of their effects."""

from gen.figures import companions, puppet
from gen.kit.glb import Glb

MODELS = {"wing/wing_gull": (companions.gull_wings, companions.WING_MOVES),
          "fairy/fairy_lantern": (companions.lantern_sprite, companions.SPRITE_MOVES),
          "talisman/talisman_tide": (companions.tide_talisman, companions.TALISMAN_MOVES)}


def make(out):
    entries = []
    for name, (build, moves) in MODELS.items():
        path = f"Assets/Nodes/Chr/{name}.glb"
        out.asset(path, puppet.file(build(), moves, prefix=name.split("/")[0].upper()))
        entries.append({"path": path, "clips": [f"{path}#{move.name}" for move in moves]})
    out.app("QelPlugClips.asset", {"type": "QelPlugClips", "entries": entries})
    out.asset("Assets/Nodes/Chr/emblem/emblem_star.glb", _emblem())


def _emblem():
    """Only a board that the client hides: an emblem is the effect that shines over its owner's name."""
    glb = Glb()
    board = {"points": [(-0.1, 0, 0), (0.1, 0, 0), (0.1, 0.2, 0), (-0.1, 0.2, 0)], "triangles": [(0, 1, 2), (0, 2, 3)]}
    glb.node("EMBLEM_0", mesh=glb.mesh("board", board))
    return glb.bytes()

"""Wings and the sprite, with the list of their clips."""

from gen.figures import companions, puppet

MODELS = {"wing/wing_gull": (companions.gull_wings, companions.WING_MOVES),
          "fairy/fairy_lantern": (companions.lantern_sprite, companions.SPRITE_MOVES)}


def make(out):
    entries = []
    for name, (build, moves) in MODELS.items():
        path = f"Assets/Nodes/Chr/{name}.glb"
        out.asset(path, puppet.file(build(), moves,
                                    prefix="Joint"))  # the client takes "NPC_2" for a joint of the wearer
        entries.append({"path": path, "clips": [f"{path}#{move.name}" for move in moves]})
    out.app("QelPlugClips.asset", {"type": "QelPlugClips", "entries": entries})

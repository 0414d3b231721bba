"""Weapons, the shield and the clans' badges. The client knows four ways to keep such a model, and each is used."""

from gen.figures import armoury
from gen.kit.glb import Glb

PLUG_SCALE = 1.25  # by which the client enlarges plain meshes and the catalog's templates
SWORD, SHIELD, BOW, STAFF, DAGGER, DAWNEDGE = (f"1_{group}_00_0" for group in (1001, 1002, 1003, 1004, 1005, 1091))
BLADES = {SWORD: 0.95, DAWNEDGE: 1.1}  # where they end, in metres from the grip
NATIONS = {1: "#C2502E", 11: "#3C78B8"}


def _model(name, mesh, texture=None):
    glb = Glb()
    number = glb.mesh(name, mesh)
    glb.node(name, mesh=glb.paint(number, texture) if texture else number)
    return glb


def _weapon(stem, sculpture):
    """A blade that can glow carries a plane that is never drawn: the glow is fitted to its corners."""
    glb = _model(stem, *sculpture.finish(skinned=False))
    if stem in BLADES:
        corners = [(0, -0.06, 0.05), (0, 0.06, 0.05), (0, 0, BLADES[stem])]
        glb.node("Untitled_fx", 0, mesh=glb.mesh("Untitled_fx", {"points": corners, "triangles": [(0, 0, 0)]}))
    return glb


def _shrunk(sculpture):
    mesh, texture = sculpture.finish(skinned=False)
    return {**mesh, "points": mesh["points"] / PLUG_SCALE}, texture


def make(out):
    for stem, weapon in ((SWORD, armoury.sword), (BOW, armoury.bow), (DAGGER, armoury.dagger)):
        out.asset(f"Assets/Nodes/Item/{stem}.glb", _weapon(stem, weapon()).bytes())
    out.asset(f"Items/Unique/{DAWNEDGE}.glb", _weapon(DAWNEDGE, armoury.dawnedge()).bytes())
    _plain_plug(out, SHIELD, *_shrunk(armoury.shield()))
    _catalog(out, STAFF, *_shrunk(armoury.staff()))
    for nation, colour in NATIONS.items():
        for grade in range(1, 6):
            glb = _model("badge", *armoury.clan_badge(colour, grade).finish(skinned=False))
            glb.node("Untitled_fx", place=(0.125, -0.09, 0))  # where the member's rank glows
            out.asset(f"Assets/Nodes/Misc/clanaddon_{nation:03}_{grade}.glb", glb.bytes())


def _plain_plug(out, stem, mesh, texture):
    out.asset(f"Chr/Plugs/{stem}/mesh.glb", _model(stem, mesh).bytes())
    out.asset(f"Chr/Plugs/{stem}/textures.png", texture)
    out.asset(f"Chr/Plugs/{stem}/{stem}.mat", {"shader": "Qel/Character"})


def _catalog(out, stem, mesh, texture):
    """The catalog is built in, so what it refers to is too."""
    model = f"Items/Plugs/{stem}/model"
    out.app(f"{model}.glb", _model(stem, mesh, texture).bytes())
    renderer = {"type": "MeshRenderer", "mesh": model, "materials": [model]}
    out.app(f"Items/Plugs/{stem}/plug.prefab", {"name": stem, "components": [renderer]})
    entry = {"stem": stem, "prefab": f"Items/Plugs/{stem}/plug", "fxMesh": model}
    out.app("Data/Items/QelPlugCatalog.asset", {"type": "QelPlugCatalog", "entries": [entry]})

"""The seven races: for the hall, for the world, and the faces and haircuts to choose from."""

from gen.figures import clips, model, states
from gen.figures.figure import Figure
from gen.figures.head import face_skin
from gen.figures.people import PEOPLE
from gen.figures.skeleton import PARENTS
from gen.figures.texture import Skin

# Race -> (bodies, prefix of its textures, parts whose mesh doesn't bear that prefix). The client finds textures by these names.
NAMES = {
    "ka_at": [("upc_ka_at", "upc_ka_at", "upper lower hands feet face00 hair00")],
    "ka_tu": [("upc_ka_tu", "upc_ka_tu", "face00 hair00")],
    "ka_wt": [("upc_ka_wt", "upc_ka_wt", "face00 hair00")],
    "ka_pu": [("upc_ka_rf", "upc_ka_pu", "face00 hair00"), ("upc_ka_rf_wiz", "upc_ka_pu_wiz",
                                                            "upper lower hands feet face00 hair00")],
    "el_ba": [("upc_el_ba", "upc_el_ba", "face00")],
    "el_rm": [("upc_el_rm", "upc_el_rm", "lower face00")],
    "el_rf": [("upc_el_rf", "upc_el_rf", "face00")],
}


def make(out):
    for race in ("ka_at", "ka_tu", "ka_wt", "el_ba", "el_rm", "el_rf"):  # the women share one
        name = f"upc_{race}"
        out.asset(f"Chr/Anims/{name}/manifest.json",
                  states.manifest(name, clips.playing(PEOPLE[race].style, PEOPLE[race].build)))
        out.asset(f"Chr/Anims/{name}/skeleton.json", {"bones": [
            {"name": f"UPC_{joint}", "index": joint, "parent": parent} for joint, parent in enumerate(PARENTS)]})
    for race, person in PEOPLE.items():
        figure = Figure(person.build, person.face)
        person.dress(figure)
        skins = {part: skin.finish(figure.body) for part, skin in figure.skins.items() if skin.patches}
        for number, (face, cut) in enumerate(zip(person.looks, person.cuts)):
            hair = Skin(256)
            cut(figure, hair)
            skins[f"face{number:02}"] = face_skin(figure, face, person.ears).finish(figure.body)
            skins[f"hair{number:02}"] = hair.finish(figure.body)
        playing = model.moves(figure, clips.playing(person.style, person.build))
        waiting = model.moves(figure, clips.waiting(person.style))
        for name, prefix, bare in NAMES[race]:
            everyday, festive, textures = _write(out, prefix, bare.split(), skins)
            out.asset(f"Assets/Nodes/Chr/{name}.glb", model.body(figure, everyday, playing))
            if name == "upc_el_rf":  # the body that the client turns to for bind poses when another has none
                out.asset("ChrSelect/Avatars/el_rf_wa/Avatar.glb", model.body(figure, everyday, playing[:1], textures))
            if name != "upc_ka_rf_wiz":  # waits in the hall as the others of her race do
                out.asset(f"Assets/Nodes/ChrSelect/Zuroru/{name}.glb", model.body(figure, festive, waiting))


def _write(out, prefix, bare, skins):
    """Textures and looks; returns the meshes that the body wears in the world and in the hall, and their textures."""
    for part, (mesh, _, texture) in skins.items():
        out.asset(f"Assets/Nodes/Item/{prefix}_{part}.png", texture)
        if part[:4] in ("face", "hair"):
            out.asset(f"Assets/Nodes/Item/{prefix}_{part}.glb", model.look(f"{prefix}_{part}", mesh))
    worn = {part if part in bare else f"{prefix}_{part}": meshes
            for part, meshes in skins.items() if part[-1] not in "12"}
    return [{part: meshes[which] for part, meshes in worn.items()} for which in range(3)]

"""The sample world as others might have made it: the same to look at, and different in all that the client mustn't rely
on. Each function of CHANGES changes the files of the packs, {(pack, name): bytes}.
"""

import array
import codecs
import contextlib
import hashlib
import json
import struct
import zipfile

import make
from gen.kit.packs import APP, PACKS, SERVER, pack_for

UNSEEN = "#00000000"
WHOLE_PARENT = {"min": [0, 0], "max": [1, 1], "pivot": [0.5, 0.5], "pos": [0, 0], "size": [0, 0]}
SILENT_MP3 = (b"\xff\xfb\x10\xc0" + bytes(100)) * 40


def resource(path):
    return pack_for(path), "Assets/Resources/" + path


@contextlib.contextmanager
def edited(files, file):
    """The content of a JSON file, which keeps what is changed in it."""
    content = json.loads(files[file])
    yield content
    files[file] = json.dumps(content).encode()


def layout(files, name):
    return edited(files, resource("UI/" + name))


def parts(tree):
    yield tree
    for child in tree.get("children", []):
        yield from parts(child)


def part(tree, name):
    return next(each for each in parts(tree) if name in (each.get("name"), each.get("id")))


def rename(files, pack, new_name):
    for file in [file for file in files if file[0] == pack]:
        data = files.pop(file)
        files[pack, new_name(file[1])] = data


# ---- Files and packs


def mp3_sounds(files):
    rename(files, "gamedata_sound", lambda name: name.replace(".ogg", ".mp3"))
    files.update({file: SILENT_MP3 for file in files if file[0] == "gamedata_sound"})


def folder_for_each_zone(files):
    """All scenes have one name."""
    rename(files, "gamedata_zones", lambda name: name.replace(".scene", "/Main.scene"))


def fonts_in_a_pack(files):
    """The application has none."""
    for file in [file for file in files if file[1].endswith(".ttf")]:
        files["gamedata_misc", "Assets/Art/" + file[1]] = files.pop(file)


def tables_without_ending(files):
    rename(files, APP, lambda name: name.removesuffix(".json") if "Data/Zarn" in name else name)


def templates_in_capitals(files):
    for pack in PACKS:
        rename(files, pack, lambda name: name.replace(".prefab", ".PREFAB"))


def names_in_two_cases(files):
    files |= {resource(f"UI/Notes/{name}.txt"): b"" for name in ("readme", "README")}


def byte_order_marks(files):
    """Some editors begin each text with one."""
    for file in files:
        if file[0] != SERVER and file[1].endswith((".json", ".prefab", ".mat", ".asset", ".scene")):
            files[file] = codecs.BOM_UTF8 + files[file]


# ---- Materials and models


def own_shaders(files):
    """The client knows none of them."""
    for file in files:
        if file[0] == "gamedata_maps" and file[1].endswith(".mat"):
            files[file] = files[file].replace(b'"Qel/Mobile', b'"Other/').replace(b'"Custom/Terrain', b'"Other/Terrain')


@contextlib.contextmanager
def edited_model(files, file):
    """The description of a GLB file, and its data as numbers."""
    model = files[file]
    data = 20 + struct.unpack_from("<I", model, 12)[0]
    description, numbers = json.loads(model[20:data]), array.array("f", model[data + 8:])
    yield description, numbers
    text = json.dumps(description).encode()
    text += b" " * (-len(text) % 4)
    rest = model[data:data + 8] + numbers.tobytes()
    files[file] = struct.pack("<4s3I4s", b"glTF", 2, 20 + len(text) + len(rest), len(text), b"JSON") + text + rest


def creature_of_its_own(files):
    """An index says where the toad lies. Its animations are called as most programs call them, and nothing else says
    that they repeat.
    """
    toad = ("gamedata_nodes", "Assets/Nodes/Chr/4101.glb")
    with edited_model(files, toad) as (model, _):
        next(bone for bone in model["nodes"] if bone["name"] == "NPC_3")["name"] = "Thigh"
        for clip, name in zip(model["animations"], ("idle", "walk", "run")):
            clip["name"] = name
            del clip["extras"]
    files[resource("Chr/Beasts/toad.glb")] = files.pop(toad)
    index = {"type": "QelNpcLookIndex", "entries": [{"id": 4101, "prefab": "Chr/Beasts/toad"}]}
    files[resource("Chr/NpcLookIndex.asset")] = json.dumps(index).encode()


def skins_in_centimetres(files):
    """The bones make up for it."""
    for file in files:
        if file[1].endswith("r5cpart.json"):
            with edited(files, file) as boots:
                boots["verts"] = [100 * number for number in boots["verts"]]
        if file[0] != "gamedata_nodes" or not file[1].endswith(".glb"):
            continue
        with edited_model(files, file) as (model, numbers):
            shapes = [shape["attributes"] for mesh in model["meshes"] for shape in mesh["primitives"]]
            places = {shape["POSITION"] for shape in shapes if "JOINTS_0" in shape}
            binds = {skin["inverseBindMatrices"] for skin in model.get("skins", [])}
            for accessor in places:
                scale(model, numbers, accessor, 3, 3, 100)
            for accessor in binds:
                scale(model, numbers, accessor, 16, 12, 0.01)


def scale(model, numbers, accessor, width, scaled, factor):
    """The first numbers of each of an accessor's elements."""
    values = model["accessors"][accessor]
    view = model["bufferViews"][values["bufferView"]]
    first = (view.get("byteOffset", 0) + values.get("byteOffset", 0)) // 4
    step = view.get("byteStride", 4 * width) // 4
    for limit in values.keys() & {"min", "max"}:
        values[limit] = [number * factor for number in values[limit]]
    for start in range(first, first + step * values["count"], step):
        for index in range(start, start + scaled):
            numbers[index] *= factor


def anvil_by_its_marker(files):
    with edited(files, ("gamedata_zones", "Assets/Zones/rezaded.scene")) as scene:
        anvil = part({"children": scene["roots"]}, "Event8_5001_obj_co_itemup")
        anvil["name"] = "Smithy"
        anvil.setdefault("components", []).append({"type": "QelMapObjectMarker", "shapeName": "obj_co_itemup"})


# ---- Layouts


def corner_rect(x, y, size):
    """Its middle, from the lower left corner of what it lies in."""
    return {"min": [0, 0], "max": [0, 0], "pivot": [0.5, 0.5], "pos": [x, y], "size": [size, size]}


def unseen(name, rect=WHOLE_PARENT):
    return {"name": name, "rect": rect, "components": [{"type": "Image", "color": UNSEEN}]}


def frame_around_the_stick(files):
    with layout(files, "QelmExport/MoveController/MoveController.prefab") as tree:
        part(tree, "SafeArea")["children"].insert(0, unseen("Frame", corner_rect(276, 590, 300)))


def controls(files):
    """The bars have a canvas, and both groups a handle to move them by."""
    with layout(files, "QelmExport/Controls/Controls.prefab") as tree:
        part(tree, "SkillBars")["components"] = [{"type": "Canvas"}]
        for group in ("SkillBars", "Controls"):
            part(tree, group)["children"].append(unseen("MOVEANDSCALE", corner_rect(0, 0, 60)) | {"active": False})


def groups_as_large_as_a_screen(files):
    for nation in ("Ka", "El"):
        with layout(files, f"{nation}Cmd/{nation.lower()}_cmd.json") as tree:
            for element in parts(tree["root"]):
                element["region"]["left"] += 218
                element["region"]["top"] += 718
            tree["root"]["region"] = {"left": 0, "top": 0, "width": 1024, "height": 768}
    with layout(files, "HudCanvas.prefab") as tree:
        for group in tree["children"]:
            if group.get("group") in ("Group_Ka_Cmd", "Group_El_Cmd"):
                group["rect"]["size"] = [1024, 768]


def party_without_sizes(files):
    for nation in ("Ka", "El"):
        with layout(files, f"{nation}Party/re_{nation.lower()}_party.json") as tree:
            for element in parts(tree["root"]):
                if element.get("id", "").startswith("Base_Party"):
                    element["region"] |= {"width": 0, "height": 0}


def party_of_the_other_nation(files):
    """It is on the canvas itself, as large as a screen, and an object in it has no place there."""
    own, moved = resource("UI/ElParty/re_el_party.json"), resource("UI/Canvas/party.json")
    files[moved] = files.pop(own)
    with edited(files, moved) as party:
        party["root"]["region"] = {"left": 0, "top": 0, "width": 1024, "height": 768}
    with layout(files, "HudCanvas.prefab") as tree:
        tree["children"].append({"layout": "UI/Canvas/party", "group": "Group_El_Party", "active": False,
                                 "children": [{"name": "Marker"}]})


def shortcuts_in_groups(files):
    for nation in ("Ka", "El"):
        with layout(files, f"{nation}StateBar/{nation.lower()}_statebar.json") as tree:
            children = tree["root"]["children"]
            for name in ("btn_quest", "btn_power"):
                button = part(tree["root"], name)
                children[children.index(button)] = {"type": "base", "region": button["region"], "children": [button]}


def anvil_from_the_middle(files):
    """Its window hangs in the same place, which is given from the middle of the screen."""
    with layout(files, "QelmExport/MagicAnvilNpc/MagicAnvilNpc.prefab") as tree:
        tree["rect"] |= {"min": [0.5, 0.5], "max": [0.5, 0.5], "pos": [581.207, 322.554]}


def search_by_its_corner(files):
    with layout(files, "QelmExport/MerchantScroll/MerchantScroll.prefab") as tree:
        tree["rect"]["pivot"] = [0, 0]


def shop_with_plain_objects(files):
    with layout(files, "QelmExport/NpcTrading/NpcTrading.prefab") as tree:
        for cells in ("SellerContent", "MyInventory"):
            part(tree, cells)["children"].insert(0, {"name": "Marker"})


def creation_for_another_screen(files):
    """The creation of a character was designed for 1024 x 768. The frame around the races ends with "races_end"."""
    with layout(files, "ElCharacterCreate/el_charactercreate.json") as tree:
        next(each for each in tree["root"]["children"] if each["region"]["left"] == 288)["id"] = "races_end"
        for element in tree["root"]["children"]:
            place = element["region"]
            middle = place["left"] + place["width"] / 2
            left, down = (256, 0) if middle > 910 else (128, 104 * (place["top"] > 500)) if middle > 370 else (0, 0)
            for each in parts(element):
                each["region"]["left"] -= left
                each["region"]["top"] += down
        tree["root"]["region"] = {"left": 0, "top": 0, "width": 1024, "height": 768}


def chat_lines_in_a_box(files):
    with layout(files, "QelmExport/ChatNew/SlotChat.prefab") as tree:
        text = {"name": "Text", "rect": WHOLE_PARENT, "components": tree["components"]}
        tree |= {"components": [{"type": "Image", "color": UNSEEN, "hit": False}], "children": [text]}


def texts_with_markup(files):
    with edited(files, (APP, "Data/Zarn/1/TEXTS.json")) as rows:
        for row in rows:
            row["TextString"] = f"<b></b>{row['TextString']}"


CHANGES = [own_shaders, creature_of_its_own, skins_in_centimetres, anvil_by_its_marker, frame_around_the_stick,
           controls, groups_as_large_as_a_screen, party_without_sizes, party_of_the_other_nation, shortcuts_in_groups,
           anvil_from_the_middle, search_by_its_corner, shop_with_plain_objects, creation_for_another_screen,
           chat_lines_in_a_box, texts_with_markup, mp3_sounds, folder_for_each_zone, fonts_in_a_pack,
           tables_without_ending, names_in_two_cases, byte_order_marks, templates_in_capitals]


# ---- The world


def write_world(sample, folder):
    world = make.World()
    for file in (sample / SERVER).iterdir():
        world.files[SERVER, file.name] = file.read_bytes()
    for path in [sample / "app" / APP, *(sample / "packs" / pack for pack in PACKS)]:
        with zipfile.ZipFile(path) as pack:
            world.files |= {(path.name, name): pack.read(name) for name in pack.namelist()}
    for change in CHANGES:
        change(world.files)
    make.write_world(folder, world)
    list_plain_file(folder / "patch")


def list_plain_file(patch):
    """The patch server's list names a file that is no pack."""
    news = b"The arena opens on Friday."
    (patch / "news").write_bytes(news)
    manifest = patch / "patch/android/manifest.json"
    packs = json.loads(manifest.read_bytes())
    packs["packs"].append({"id": "launcher_news", "file": "news", "sha256": hashlib.sha256(news).hexdigest()})
    manifest.write_text(json.dumps(packs))

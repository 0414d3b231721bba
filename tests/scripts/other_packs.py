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


def names_in_two_cases(files):
    files |= {resource(f"UI/Notes/{name}.txt"): b"" for name in ("readme", "README")}


def byte_order_marks(files):
    """Some editors begin each text with one."""
    for file in files:
        if file[0] != SERVER and file[1].endswith((".json", ".prefab", ".mat", ".asset", ".scene")):
            files[file] = codecs.BOM_UTF8 + files[file]


CHANGES = [mp3_sounds, folder_for_each_zone, fonts_in_a_pack, tables_without_ending, names_in_two_cases,
           byte_order_marks]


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

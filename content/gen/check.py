"""The cross-check at the end: whatever a row or the client asks for by name has been made."""

import json
import struct
from fnmatch import fnmatch

from gen.figures.people import RACES
from gen.kit import names
from gen.kit.packs import APP
from gen.kit.source import ROOT, ContentError, json_rows, things
from gen.tables import build

INPUTS = ["wanted.txt"]


def verify(world):
    made = {}  # path without prefix and ending -> data
    for (pack, name), data in world.files.items():
        made["app/" * (pack == APP) + name.removeprefix("Assets/Resources/").rsplit(".", 1)[0].lower()] = data
    models = {part for path in made for part in path.split("/")}  # the client finds them by name, in any folder
    later = _fixed("later")
    needless = {pattern: where for where, pattern in later}
    for where, path in [*_fixed("app"), *_fixed("pack"), *_of_rows()]:
        if path.lower() in made or path.startswith("models/") and path[7:] in models:
            continue
        patterns = [pattern for _, pattern in later if fnmatch(path.removeprefix("app/"), pattern)]
        if not patterns:
            raise ContentError(where, f"nobody has made '{path}'")
        for pattern in patterns:
            needless.pop(pattern, None)
    for pattern, where in needless.items():
        print(f"content/{where}: all of '{pattern}' is made, this line can go")
    _check_icons(made)
    _check_models(build())
    _check_nodes(world)


def _fixed(kind):
    lines = enumerate((ROOT / "wanted.txt").read_text("utf-8").splitlines(), 1)
    words = [(f"wanted.txt:{number}", line.split()) for number, line in lines]
    return [(where, "app/" * (kind == "app") + word[1]) for where, word in words if word[:1] == [kind]]


def _of_rows():
    """(source line, asset path) for everything that the rows of things/ name."""
    for icon in names.icons():
        yield icon.where, f"Icons/{icon.name}"
    for row in things("sounds"):
        yield row.where, f"Sound/{row['file']}"
    for row in things("effects"):
        yield row.where, f"Fx/Bundles/root/{row['bundle']}"
    for row in things("looks"):
        yield row.where, f"Assets/Nodes/Chr/{row['joint'] or row['id']}"
        if row["joint"] and row["joint"] != "upc_ka_rf_wiz":  # shares its select body with the others of her race
            yield row.where, f"Assets/Nodes/ChrSelect/Zuroru/{row['joint']}"
    own_files = {row["ItemID"]: row["NewFileName"] for _, row in json_rows("tables/ITEM_CHRPARTS.json")}
    for row in things("items"):
        yield from ((row.where, f"models/{stem}") for stem in _models_of(row, own_files))
    for row in things("variants"):
        if row["model"]:
            yield row.where, f"models/{names.stem(row.int('model'))}"
    for where, row in json_rows("tables/TOVRIKS_CAPE.json"):
        yield where, f"Assets/Nodes/Item/Cloak/Texture/cloak_c_{row['CapeID'] % 100:02}"
        yield where, f"Assets/Nodes/Item/Cloak/OverlayTexture/cloak_m_{row['CapeID'] // 100:02}"


def _models_of(item, own_files):
    """Clothes have a model for each race. Glowing gloves have none: they are an effect."""
    slot = item.int("slot")
    if item.int("id") in own_files:
        return [own_files[item.int("id")].removesuffix(".glb")]
    if item["model"] == "0" or 10 <= slot <= 100:
        return []
    races = RACES.values() if 5 <= slot <= 9 or 105 <= slot <= 109 else [0]
    return [names.stem(names.model(item) + 1000 * race) for race in races]


def _check_icons(made):
    for icon in names.icons():
        data = made.get(f"icons/{icon.name}")
        if data and struct.unpack(">II", data[16:24]) == (128, 128):  # of those the client shows only a corner
            raise ContentError(icon.where, f"'{icon.name}' is 128 pixels wide; draw it at 96")


def _check_models(tables):
    """The client looks for models in the neighbourhood of their numbers: too close, and it takes another item's."""
    group = lambda number: number // 1000 % 10_000
    items = tables.rows["ITEM_ORG"].values()
    armour = sorted({group(item["ItemResource"]) for item in items if 5 <= item["Slot"] <= 9})
    weapons = {group(item["ItemResource"]): item["ItemID"] for item in items if item["Slot"] < 5}
    for row in things("items"):
        near = [other for other in armour if 0 < abs(other - group(names.model(row))) < 20]
        if 5 <= row.int("slot") <= 9 and near:
            row.fail(f"its model is less than 20 sets from that of set {near[0]}: a race could wear the wrong one")
    for row in things("variants"):
        other = weapons.get(group(row.int("model")))
        if row["model"] and other:
            row.fail(f"its model's second group is that of item {other}, which would show it")


def _check_nodes(world):
    """Parts of a hero are switched off by words in the names of their nodes: a "superior" belt would be a "peri"."""
    words = [word for word in things("words") if word["kind"] == "node"]
    for (_, path), data in world.files.items():
        if not path.endswith(".glb") or "/chr/" not in path.lower() and "/item/" not in path.lower():
            continue
        nodes = json.loads(data[20 : 20 + struct.unpack("<I", data[12:16])[0]]).get("nodes", [])
        for word in words:
            found = [node["name"] for node in nodes if word["word"] in node.get("name", "").lower()]
            if found and word["word"] not in path.lower():
                raise ContentError(path, f"'{word['word']}' makes its node '{found[0]}' {word['meaning']}")

"""The game tables below Data/Zarn: most rows come from things/, the rest stands in tables/TABLE.json."""

from gen.kit.columns import Tables
from gen.kit.names import FAMILIES, model, skill_ids
from gen.kit.source import ROOT, ContentError, json_rows, ranges, things

INPUTS = ["things/*.tsv", "tables/*.json", "tables/*/*.json"]


def make(out):
    tables = build()
    for name, rows in tables.rows.items():
        out.app(f"Data/Zarn/{name}.json", list(rows.values()))
    for path in sorted(ROOT.glob("tables/*/*.json")):  # what a server's own folder has instead
        folder, name = path.parent.name, path.stem
        changed = Tables()
        for where, row in json_rows(f"tables/{folder}/{name}.json"):
            changed.add(name, where, **row)
        for key in changed.rows[name]:
            if key not in tables.rows[name]:
                raise ContentError(changed.where[name, key], f"{name} {key} replaces no row")
        rows = {**tables.rows[name], **changed.rows[name]}
        out.app(f"Data/Zarn/{folder}/{name}.json", list(rows.values()))


def build():
    """All rows, checked: columns, kinds, doubled ids, references, words in names."""
    tables = Tables()
    for add in (_items, _variants, _skills, _effects, _sounds, _looks, _people, _places, _texts, _others):
        add(tables)
    tables.check_references()
    _check_words("item", things("items"))
    _check_words("npc", things("npcs"))
    return tables


def _items(tables):
    for row in things("items"):
        number = row.int("id")
        if not row["text"]:
            row.fail(f"'{row['name']}' has no text")
        values = {"ItemIcon": number, "Ext": 255, **row.pairs("values")}
        tables.add("ITEM_ORG", row.where, ItemID=number, strName=row["name"], strDesc=row["text"], Kind=row["kind"],
                   Slot=row["slot"], ItemResource=model(row), **values)
        if row["skill"]:
            tables.add("ITEM_OP", row.where, ItemID=number, SkillID=row["skill"], TriggerRate=100)


def _variants(tables):
    for row in things("variants"):
        for key in ranges(row, "keys"):
            values = {name: str(int(value[:-1]) * key) if value.endswith("n") else value
                      for name, value in row.pairs("values").items()}
            tables.add("ITEM_EXTENSION", row.where, ItemIndex=row.int("ext") * 1_000_000 + key, strName=row["name"],
                       ItemType=row["type"], ItemOrg=row.int("item"), ItemResource=row.int("model"),
                       ItemIcon=row.int("icon"), **values)


def _skills(tables):
    for row in things("skills"):
        numbers = skill_ids(row)
        types = [row[column].split(None, 1) for column in ("type1", "type2") if row[column]]
        for number in numbers:
            second_nation = row["family"] in FAMILIES and number >= 200_000
            need = number // 1000 * 10 + row.int("tab") if row["tab"] else 0
            tables.add("SKILL_MAGIC_MAIN", row.where, SkillID=number, strName=row["name"], strDescription=row["text"],
                       Target=row["target"], ExhaustMSP=row["mana"], CastTime=row["cast"], ReCastTime=row["again"],
                       ValidDist=row["reach"], NeedSkill=need, IconID=numbers[0] + 100_000 * second_nation,
                       **{f"Type{n}": kind for n, (kind, _) in enumerate(types, 1)}, **row.pairs("values"))
            for kind, values in types:
                tables.add(f"SKILL_MAGIC_{kind}", row.where, SkillID=number, **row.pairs_of(values))


def _effects(tables):
    shown = dict(VisibleParticle=1, VisibleBoard=1, VisibleMesh=1, VisibleBottomBoard=1)
    for row in things("effects"):
        for number in ranges(row, "ids"):
            tables.add("EFFECT", row.where, EffectID=number, FileName_0=f"fx\\{row['bundle']}.fxb",
                       SoundID=row.int("sound"), **shown, **row.pairs("values"))


def _sounds(tables):
    for row in things("sounds"):
        for number in ranges(row, "ids"):
            tables.add("SOUND", row.where, SoundID=number, FileName=f"{row['file']}.ogg", SoundType=row["type"])


def _looks(tables):
    for row in things("looks"):
        move, attack, struck, dead = row["sounds"].split(",")
        body = dict(JointFileName=f"{row['joint']}.r5joint", JointRightHand=12, JointLeftHand=7, JointLeftHand2=5)
        tables.add("NPC_LOOKS", row.where, PictureID=row["id"], MoveSoundID=move, AttackSoundID1=attack,
                   AttackSoundID2=attack, StruckSoundID1=struck, StruckSoundID2=struck, DeadSoundID1=dead,
                   DeadSoundID2=dead, **(body if row["joint"] else {}))


def _people(tables):
    for row in things("npcs"):
        tables.add("NPC", row.where, sSid=row["id"], strName=row["name"], PictureID=row.int("look"),
                   Weapon1=row.int("weapon"), Boss=int(row["side"] == "boss"))


def _places(tables):
    for row in things("maps"):
        tables.add("ZONE_LOOKS", row.where, LookID=row["id"], MapSize=row["size"], TerrainFileName=f"{row['map']}.gtd",
                   SndRizadTown=row["town"], SndVarevadTown=row["town"], SndRizadBattle=row["battle"],
                   SndVarevadBattle=row["battle"])
    for row in things("zones"):
        tables.add("ZONES", row.where, ZoneID=row["id"], ZoneName=row["name"], LookID=row["look"],
                   **row.pairs("values"))
    for row in things("warps"):
        tables.add("WARP_LIST", row.where, SourceZoneID=row["zone"], SourceObjectID=row["gate"],
                   SourceIndex=row["index"], WarpName=row["name"], MinLevel=row["min"], MaxLevel=row["max"],
                   ReqCoins=row["coins"], WarpDescription=row["text"])
        if not tables.has("ZONES", row.int("to")):
            row.fail(f"to {row['to']}: there is no such zone")


def _texts(tables):
    for row in things("texts"):
        tables.add("TEXTS", row.where, TextID=row["id"], TextString=row["text"])


def _others(tables):
    for path in sorted(ROOT.glob("tables/*.json")):
        if path.stem not in tables.rows:
            raise ContentError(f"tables/{path.name}", "there is no such table")
        for where, row in json_rows(f"tables/{path.name}"):
            tables.add(path.stem, where, **row)


def _check_words(kind, rows):
    """The client reads a meaning into some words: see things/words.tsv."""
    words = [word for word in things("words") if word["kind"] == kind]
    for row in rows:
        name = row["name"].lower()
        text = row["text"].lower() if row.get("skill") else ""
        for meant in filter(None, row["words"].split(",")):
            if meant not in name:
                row.fail(f"the name holds no '{meant}', but words lists it")
            name, text = name.replace(meant, "|"), text.replace(meant, "|")
        for word in words:
            if word["word"] in name or word["text"] and word["word"] in text:
                row.fail(f"'{word['word']}' makes '{row['name']}' {word['meaning']}: reword it, or list it in words")

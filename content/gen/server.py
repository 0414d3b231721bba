"""What only the stand-in servers know: accounts, who stands where, the strength of creatures, where gates lead.

Tests want these files without the rest of the world: python3 -m gen.server FOLDER, in content/.
"""

import sys
from pathlib import Path

from gen.kit.packs import Out, to_bytes, zip_bytes
from gen.kit.source import ContentError, json_rows, things
from gen.tables import build

INPUTS = ["world/*.json"]
CHEST = 8  # places in it; the coins take one


def make(out):
    tables = build()
    zones, names = _zones(tables), set()
    out.server("tables.pack", zip_bytes({f"Data/Zarn/{name}.json": to_bytes(list(rows.values()))
                                         for name, rows in tables.rows.items()}))
    out.server("accounts.json", _accounts(tables, zones, names))
    out.server("bots.json", [_hero(tables, zones, names, where, bot["nation"], bot)
                             for where, bot in json_rows("world/bots.json")])
    out.server("prices.json", [_numbers(row, "id", "price") for row in things("items")])
    out.server("creatures.json", _creatures(tables))
    out.server("zones.json", list(zones.values()))


def _numbers(row, *columns):
    return {name: row.int(name) for name in columns}


def _need(tables, where, table, key):
    if not tables.has(table, key):
        raise ContentError(where, f"there is no {table} {key}")


def _check_place(tables, where, zone, place):
    _need(tables, where, "ZONES", zone)
    size = tables.rows["ZONE_LOOKS"][tables.rows["ZONES"][zone]["LookID"]]["MapSize"]
    if not (0 < place["x"] < size and 0 < place["z"] < size):
        raise ContentError(where, f"({place['x']}, {place['z']}) is outside the map of zone {zone}")


def _zones(tables):
    """By id, each with those who stand in it and with what its gates offer. x and z: where one wakes up."""
    zones = {}
    for where, zone in json_rows("world/zones.json"):
        _check_place(tables, where, zone["id"], zone)
        if zone["id"] in zones:
            raise ContentError(where, f"zone {zone['id']} stands here twice")
        war = bool(tables.rows["ZONES"][zone["id"]].get("WarZone"))
        zones[zone["id"]] = zone | {"war": war, "posts": [], "warps": []}
    for row in things("zones"):
        if row.int("id") not in zones:
            row.fail("world/zones.json has no row for it")
    for where, post in json_rows("world/posts.json"):
        _need(tables, where, "NPC", post["npc"])
        _check_place(tables, where, post["zone"], post)
        zones[post["zone"]]["posts"].append(post)
    for row in things("warps"):
        warp = _numbers(row, "zone", "gate", "index", "min", "max", "coins", "to", "x", "z")
        _need(tables, row.where, "ZONES", warp["zone"])
        _check_place(tables, row.where, warp["to"], warp)
        zones[warp["zone"]]["warps"].append(warp | {"id": warp["zone"] * 1000 + warp["gate"] * 100 + warp["index"]})
    return zones


def _creatures(tables):
    creatures = {row.int("id"): _numbers(row, "id", "type", "look", "level", "hp", "attack", "armour", "coins", "exp",
                                                "notices", "size")
                 | {"monster": row["side"] != "friend"} for row in things("npcs")}
    for where, more in json_rows("world/creatures.json"):
        _need(tables, where, "NPC", more["id"])
        for drop in more.get("drops", []):
            _need(tables, where, "ITEM", drop["item"])
        if len(more.get("drops", [])) >= CHEST:
            raise ContentError(where, "more drops than a chest holds")
        creatures[more["id"]] |= more
    return list(creatures.values())


def _accounts(tables, zones, names):
    return [account | {"characters": [_hero(tables, zones, names, where, account["nation"], hero)
                                      for hero in account.get("characters", [])]}
            for where, account in json_rows("world/accounts.json")]


def _hero(tables, zones, names, where, nation, hero):
    """With its place. One that can't be is found here and not in the character hall."""
    mistake = _mistake(tables, names, nation, hero)
    if mistake:
        raise ContentError(where, f"{hero['name']}: {mistake}")
    names.add(hero["name"])
    hero = {"x": zones[hero["zone"]]["x"], "z": zones[hero["zone"]]["z"], "nation": nation} | hero
    hero["bag"] = [{"item": int(item), "count": count} for item, count in hero.get("bag", {}).items()]
    _check_place(tables, where, hero["zone"], hero)
    return hero


def _mistake(tables, names, nation, hero):
    if hero["name"] in names:
        return "the name is taken"
    for item in [*hero.get("worn", {}).values(), *hero.get("costume", {}).values(), *map(int, hero.get("bag", {}))]:
        if not tables.has("ITEM", item):
            return f"there is no item {item}"
    if not tables.has("ZONES", hero["zone"]) or not tables.has("RACE_INFORMATION", hero["race"]):
        return "there is no such zone or race"
    if hero["class"] // 100 != nation or (hero["race"] > 10) != (nation == 2):
        return "class, race and nation don't fit"
    return None


if __name__ == "__main__":
    made = Out("server")
    make(made)
    for (_, name), data in made.files.items():
        Path(sys.argv[1], name).write_bytes(data)

"""What only the stand-in servers know: accounts, prices, the strength of creatures, where gates lead."""

from gen.source import ContentError, json_rows, things
from gen.tables import build

INPUTS = ["world/*.json"]


def make(out):
    out.server("accounts.json", _accounts(build()))
    out.server("prices.json", _numbers("items", "id", "price"))
    people = _numbers("npcs", "id", "type", "look", "level", "hp", "attack", "armour", "coins", "weapon")
    for person, row in zip(people, things("npcs")):
        person.update(name=row["name"], side=row["side"])
    out.server("people.json", people)
    out.server("warps.json", _numbers("warps", "zone", "gate", "index", "min", "max", "coins", "to", "x", "z"))


def _numbers(source, *columns):
    return [{name: row.int(name) for name in columns} for row in things(source)]


def _accounts(tables):
    """All accounts; a hero that can't be is found here and not in the character hall."""
    accounts, names = [], set()
    for where, account in json_rows("world/accounts.json"):
        for hero in account.get("characters", []):
            mistake = _mistake(tables, account["nation"], hero) or hero["name"] in names and "the name is taken"
            if mistake:
                raise ContentError(where, f"{hero['name']}: {mistake}")
            names.add(hero["name"])
        accounts.append(account)
    return accounts


def _mistake(tables, nation, hero):
    for item in [*hero.get("worn", {}).values(), *hero.get("costume", {}).values()]:
        if not tables.has("ITEM", item):
            return f"there is no item {item}"
    if not tables.has("ZONES", hero["zone"]) or not tables.has("RACE_INFORMATION", hero["race"]):
        return "there is no such zone or race"
    if hero["class"] // 100 != nation or (hero["race"] > 10) != (nation == 2):
        return "class, race and nation don't fit"
    return None

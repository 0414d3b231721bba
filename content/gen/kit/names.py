"""Names that the client builds from ids, and the icons that the sources ask for."""

from typing import NamedTuple

from gen.kit.source import things

INPUTS = ["things/items.tsv", "things/variants.tsv", "things/skills.tsv", "things/icons.tsv"]

# The class codes of the four job families: beginner, novice, master. The second nation's are 100 higher.
FAMILIES = {"warrior": (101, 105, 106), "rogue": (102, 107, 108), "mage": (103, 109, 110), "priest": (104, 111, 112)}
RARITY = {"4": "unique", "5": "upgraded", "11": "reverse"}  # by the type of a variant


class Icon(NamedTuple):
    name: str  # "itemicon_11_0010_00_0", drawn to "Icons/itemicon_11_0010_00_0.png"
    glyph: str
    tint: str
    where: str  # the source line, for errors
    rarity: str = ""


def stem(number):
    """The four groups by which models and icons are named: 110010000 is 11_0010_00_0."""
    return f"{number // 10_000_000}_{number // 1000 % 10_000:04}_{number // 10 % 100:02}_{number % 10}"


def model(row):
    """The model number of a row of items.tsv."""
    return row.int("model", row.int("id") // 1000 * 100)


def item_icon(number):
    return f"itemicon_{stem(number)}"


def skill_icon(skill):
    return f"skillicon_{skill % 100:02}_{skill // 100}"


def skill_ids(row):
    """All skills that a row of skills.tsv stands for; the first one gives the icon."""
    if row["family"] not in FAMILIES:
        return [int(number) for number in row["family"].split(",")]
    n = row.int("n")
    codes = FAMILIES[row["family"]][2:] if n == 8 else FAMILIES[row["family"]]
    return [(code + nation) * 1000 + n for nation in (0, 100) for code in codes]


def icons():
    """Every icon to be drawn, once."""
    found = {}
    for row in things("items"):
        number = int(row.pairs("values").get("ItemIcon", row["id"]))
        found[item_icon(number)] = (row["glyph"], row["tint"], row.where)
    for row in things("variants"):
        if row["icon"]:
            found[item_icon(row.int("icon"))] = (row["glyph"], row["tint"], row.where, RARITY.get(row["type"], ""))
    for row in things("skills"):
        found[skill_icon(skill_ids(row)[0])] = (row["glyph"], row["tint"], row.where)
    for row in things("icons"):
        found[row["name"]] = (row["glyph"], row["tint"], row.where)
    return [Icon(name, *rest) for name, rest in found.items()]

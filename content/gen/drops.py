"""What monsters drop, for the client's list. The stand-in reads the same files, and leaves all of it every time."""

from gen.kit.source import json_rows, things

INPUTS = ["things/npcs.tsv", "world/creatures.json"]
ALWAYS = 10000  # hundredths of a percent


def make(out):
    drops = {row["id"]: row.get("drops", []) for _, row in json_rows("world/creatures.json")}
    out.asset("Drops/monsters.json", [
        {"id": row.int("id"), "money": row.int("coins"),
         "slots": [{"item": drop["item"], "pct": ALWAYS} for drop in drops.get(row.int("id"), [])]}
        for row in things("npcs") if row["side"] != "friend"])

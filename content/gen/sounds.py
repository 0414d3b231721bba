"""Short sounds from the recipes in things/sounds.tsv."""

from concurrent.futures import ThreadPoolExecutor

from gen.kit.source import things
from gen.kit.synth import ogg, render

INPUTS = ["things/sounds.tsv"]


def make(out):
    rows = [row for row in things("sounds") if row["recipe"]]
    with ThreadPoolExecutor() as pool:
        for row, data in zip(rows, pool.map(_play, rows)):
            out.asset(f"Sound/{row['file']}.ogg", data)


def _play(row):
    try:
        return ogg(render(row["recipe"], row.int("loud")))
    except ValueError as error:
        row.fail(f"recipe: {error}")

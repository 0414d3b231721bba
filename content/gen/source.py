"""Reading the content sources: every mistake is told with the file and line it stands in."""

import json
import re
from pathlib import Path

ROOT = Path(__file__).resolve().parent.parent


class ContentError(Exception):
    """A mistake in the sources: ContentError("things/items.tsv:12", "there is no icon ...")."""

    def __str__(self):
        return "{}: {}".format(*self.args)


class Row(dict):
    """One line of a .tsv file by column name; knows its place, for errors and numbers."""

    def __init__(self, where, columns, values):
        super().__init__(zip(columns, values))
        self.where = where

    def fail(self, message):
        raise ContentError(self.where, message)

    def int(self, column, default=0):
        text = self[column]
        try:
            return int(text, 0) if text else default
        except ValueError:
            self.fail(f"{column} is '{text}', not a whole number")

    def float(self, column, default=0.0):
        text = self[column]
        try:
            return float(text) if text else default
        except ValueError:
            self.fail(f"{column} is '{text}', not a number")


def things(name):
    """The rows of things/NAME.tsv. Columns are split by tabs, lines beginning with # are remarks, - means empty."""
    path = ROOT / "things" / f"{name}.tsv"
    rows, columns = [], None
    for number, line in enumerate(path.read_text("utf-8").splitlines(), 1):
        if not line.strip() or line.startswith("#"):
            continue
        cells = [cell.strip() for cell in re.split(r"\t+", line.rstrip())]
        where = f"things/{name}.tsv:{number}"
        if columns is None:
            columns = cells
        elif len(cells) > len(columns):
            raise ContentError(where, f"{len(cells)} cells, but only {len(columns)} columns")
        else:
            cells += [""] * (len(columns) - len(cells))
            rows.append(Row(where, columns, ["" if cell == "-" else cell for cell in cells]))
    return rows


def document(path):
    """A JSON file below content/, such as "tables/QUEST_MENU.json"."""
    try:
        return json.loads((ROOT / path).read_text("utf-8"))
    except json.JSONDecodeError as error:
        raise ContentError(f"{path}:{error.lineno}", error.msg) from None

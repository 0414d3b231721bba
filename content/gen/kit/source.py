"""Reading the content sources: every mistake is told with the file and line it stands in."""

import json
import re
from pathlib import Path

ROOT = Path(__file__).resolve().parents[2]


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

    def pairs(self, column):
        """The cell "Ext=21 Damage=42" as a dictionary of texts."""
        return self.pairs_of(self[column])

    def pairs_of(self, text):
        pairs = {}
        for part in text.split():
            name, equals, value = part.partition("=")
            if not equals or name in pairs:
                self.fail(f"'{part}' is no NAME=VALUE with a new name")
            pairs[name] = value
        return pairs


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


def ranges(row, column):
    """The cell "91,94-96" as numbers."""
    numbers = []
    for part in row[column].split(","):
        first, _, last = part.partition("-")
        if not (first + last).isdigit():
            row.fail(f"{column} is '{row[column]}', not like 91,94-96")
        numbers += range(int(first), int(last or first) + 1)
    return numbers


def json_rows(path):
    """The objects of a JSON array below content/, each with its place."""
    text = (ROOT / path).read_text("utf-8")
    if not text.startswith("["):
        raise ContentError(f"{path}:1", "a table is a list: [{...}, {...}]")
    decoder, at, rows = json.JSONDecoder(), 1, []
    while text[at:].lstrip(" \n,")[:1] not in ("]", ""):
        at = len(text) - len(text[at:].lstrip(" \n,"))
        where = f"{path}:{text.count(chr(10), 0, at) + 1}"
        try:
            row, at = decoder.raw_decode(text, at)
        except json.JSONDecodeError as error:
            raise ContentError(f"{path}:{error.lineno}", error.msg) from None
        rows.append((where, row))
    return rows

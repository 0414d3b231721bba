"""The columns of the game tables, and a set of tables that accepts only rows that fit them."""

import re
from typing import NamedTuple

from gen.kit.source import ROOT, ContentError

INPUTS = ["tables/columns.txt"]
HUNT = 900005000  # stands for "hunt" where an exchange names the items it takes

_NUMBER, _TEXT, _DECIMAL, _FLAG = "whole number", "text", "number", "true or false"
_KINDS = {"": _NUMBER, "$": _TEXT, "~": _DECIMAL, "?": _FLAG}


class Column(NamedTuple):
    kind: str
    key: bool
    refers: str  # a table, ITEM, or empty

    def read(self, value):
        """The value as the client reads it; None when it doesn't fit."""
        if self.kind == _TEXT:
            return value if isinstance(value, str) else None
        if self.kind == _FLAG:
            return value if isinstance(value, bool) else None
        try:
            number = float(value) if self.kind == _DECIMAL else int(str(value), 0)
        except ValueError:
            return None
        return None if isinstance(value, bool) else number


def _spread(name):
    """PartFileName{1-3} is three names, sNum{1-2}{a-d} eight."""
    match = re.search(r"\{(.)-(\w+)\}", name)
    if not match:
        return [name]
    first, last = match.groups()
    numbers = range(int(first), int(last) + 1) if first.isdigit() else map(chr, range(ord(first), ord(last) + 1))
    return [full for n in numbers for full in _spread(name.replace(match.group(), str(n), 1))]


def read_columns():
    tables, table = {}, None
    for line in (ROOT / "tables/columns.txt").read_text("utf-8").splitlines():
        if line.startswith("#") or not line.strip():
            continue
        if not line.startswith(" "):
            table = tables[line.strip()] = {}
            continue
        for word in line.split():
            name, kind, key, refers = re.fullmatch(r"([\w{}-]+)([$~?]?)([!*]?)(?:>(\w+))?", word).groups()
            for full in _spread(name):
                table[full] = Column(_KINDS[kind], bool(key), refers or "")
    return tables


class Tables:
    def __init__(self):
        self.columns = read_columns()
        self.rows = {name: {} for name in self.columns}  # table -> key -> row
        self.where = {}  # (table, key) -> the source line

    def add(self, table, where, **values):
        columns, row = self.columns[table], {}
        for name, value in values.items():
            column = columns.get(name)
            if not column:
                raise ContentError(where, f"{table} has no column {name}")
            row[name] = column.read(value)
            if row[name] is None:
                raise ContentError(where, f"{name} is {value!r}, not a {column.kind}")
        keys = [row.get(name) for name, column in columns.items() if column.key]
        key = (keys[0] if len(keys) == 1 else tuple(keys)) if keys else len(self.rows[table])
        if key in self.rows[table]:
            raise ContentError(where, f"{table} {key} is already made in {self.where[table, key]}")
        self.rows[table][key] = row
        self.where[table, key] = where

    def has(self, table, key):
        if table != "ITEM":
            return key in self.rows[table]
        base = self.rows["ITEM_ORG"].get(key // 1000 * 1000)
        step = key % 1000 + key // 1_000_000_000 * 1000
        variants = self.rows["ITEM_EXTENSION"]
        return key == HUNT or bool(base) and (step == 0 or base.get("Ext", 0) * 1_000_000 + step in variants)

    def check_references(self):
        for table, rows in self.rows.items():
            links = [(name, column.refers) for name, column in self.columns[table].items() if column.refers]
            for key, row in rows.items():
                for name, target in links:
                    if row.get(name, 0) and not self.has(target, row[name]):
                        raise ContentError(self.where[table, key], f"{name} {row[name]}: there is no such {target}")

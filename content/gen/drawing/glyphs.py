"""The signs on icons, from things/signs.txt, which tells how they are written."""

import math
import re
from typing import NamedTuple

import cairo

from gen.kit.source import ROOT

INPUTS = ["things/signs.txt"]


class Shape(NamedTuple):
    material: str
    roundness: float
    path: str


def _read():
    """Name: (turn in degrees, shapes)."""
    signs = {}
    for line in (ROOT / INPUTS[0]).read_text("utf-8").splitlines():
        indent, words = len(line) - len(line.lstrip()), line.split()
        if not words or line.startswith("#"):
            continue
        if indent == 0:
            shapes = []
            signs[words[0]] = int(words[1]), shapes
        elif indent == 2:
            shapes.append(Shape(words[0], float(words[1]), " ".join(words[2:])))
        else:  # the path goes on
            shapes[-1] = shapes[-1]._replace(path=shapes[-1].path + " " + line.strip())
    return signs


GLYPHS = _read()


def draw(context, path):
    """Draws one shape on its field."""
    mirror = path.startswith("=")
    for flip in (False, True)[:1 + mirror]:
        context.save()
        if flip:
            context.translate(96, 0)
            context.scale(-1, 1)
        trace(context, path.lstrip("="))
        context.restore()


def trace(context, path):
    stroke, command, numbers = 0, "", []
    need = {"M": 2, "L": 2, "C": 6, "O": 3, "S": 1}
    for token in re.findall(r"[MLCZOS]|-?[\d.]+", path):
        if token == "Z":
            context.close_path()
        elif token.isalpha():
            command = token
        else:
            numbers.append(float(token))
            if len(numbers) < need[command]:
                continue
            if command == "S":
                stroke = numbers[0]
            elif command == "O":
                context.new_sub_path()
                context.arc(*numbers, 0, 2 * math.pi)
            else:
                {"M": context.move_to, "L": context.line_to, "C": context.curve_to}[command](*numbers)
                command = "L" if command == "M" else command
            numbers = []
    if stroke:
        context.set_line_width(stroke)
        context.set_line_cap(cairo.LINE_CAP_ROUND)
        context.set_line_join(cairo.LINE_JOIN_ROUND)
        context.stroke()
    else:
        context.fill()

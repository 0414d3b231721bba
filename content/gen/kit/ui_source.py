"""Reading ui/, whose folders are named like those of the client's windows: one line an element, nested by indent.

    layout UI/CoMessageBox/co_messagebox
    group msgbox 420x240
      frame window 420x240
      text Text_Message 30,60 360x110 size=16 center
      button Btn_{1..3} 40,190 110x36 grid=3 pitch=120,0 "Answer {n}"

A line is: kind, then a name, a place "x,y" in the parent, a size "WxH", options, flags and a quoted text, as far as
needed. The name is the id that the client looks for; for images it is the image. "{1..3}" repeats the element with
all below it, {n} is its number. "{Ka,El}" anywhere makes one file for each nation. Lines beginning with + add a
component to a template's element. A layout that is baked into the HUD canvas says so behind its path, with the
group's id and, unless it begins hidden in the middle, its place: "hud=Group_{Ka,El}_StateBar 8,8 pin=topleft".
"""

import re

from gen.drawing import style
from gen.kit.source import ROOT, ContentError

_TOKEN = re.compile(r'(\w+)=("(?:[^"\\]|\\.)*"|\S+)|"((?:[^"\\]|\\.)*)"|(\S+)')


class Element:
    def __init__(self, where, kind):
        self.where, self.kind, self.name, self.text = where, kind, "", None
        self.x = self.y = self.width = self.height = 0
        self.options, self.flags, self.children, self.components = {}, set(), [], []

    def fail(self, message):
        raise ContentError(self.where, message)

    def colour(self):
        """Of its text: one of the style's by its name, or its own as "#RRGGBB"."""
        named = self.options.get("color", "text")
        return named if named.startswith("#") else getattr(style, named.upper())

    def pair(self, option, default=(0, 0)):
        return tuple(float(part) for part in self.options[option].split(",")) if option in self.options else default


def _unquoted(text):
    return text.strip('"').replace("\\n", "\n").replace('\\"', '"')


def _element(line, where):
    """The word after the kind is the name, unless it is a place, a size or an option."""
    tokens = list(_TOKEN.finditer(line))
    element = Element(where, tokens[0][0])
    for order, match in enumerate(tokens[1:]):
        option, value, quoted, word = match.groups()
        if option:
            element.options[option] = _unquoted(value)
        elif word and re.fullmatch(r"-?[\d.]+,-?[\d.]+", word):
            element.x, element.y = (float(part) for part in word.split(","))
        elif word and re.fullmatch(r"[\d.]+x[\d.]+", word):
            element.width, element.height = (float(part) for part in word.split("x"))
        elif order == 0:
            element.name = word or _unquoted(quoted)
        elif word:
            element.flags.add(word)
        else:
            element.text = _unquoted(quoted)
    return element


def _numbered(block, number):
    """The lines of a repeated element, for one of its numbers."""
    fill = lambda match: format(number, match[1] or "")
    own = re.search(r"\{\d+\.\.\d+\}", block[0][2])[0]  # another range below it repeats in its turn
    return [(place, indent, re.sub(r"\{n(?::(\w+))?\}", fill, line.replace(own, "{n}", 1))) for place, indent, line in block]


def _tree(lines):
    """Elements of the outermost indent, with all that lies below them."""
    elements, start = [], 0
    while start < len(lines):
        where, indent, line = lines[start]
        end = start + 1
        while end < len(lines) and lines[end][1] > indent:
            end += 1
        block, start = lines[start:end], end
        repeat = re.search(r"\{(\d+)\.\.(\d+)\}", line)
        if not repeat:
            element = _element(line, where)
            below = _tree(block[1:])
            element.children = [child for child in below if child.kind != "+"]
            element.components = [child for child in below if child.kind == "+"]
            elements.append(element)
            continue
        first, last = int(repeat[1]), int(repeat[2])
        for number in range(first, last + 1):
            element = _tree(_numbered(block, number))[0]
            columns, (across, down) = int(element.options.get("grid", 1)), element.pair("pitch")
            element.x += (number - first) % columns * across
            element.y += (number - first) // columns * down
            elements.append(element)
    return elements


def _sources():
    """(head, elements) of every file that the sources describe; the head is its first line, read as an element."""
    for source in sorted(ROOT.glob("ui/**/*.ui"), key=lambda path: path.name):
        text = source.read_text("utf-8")
        for nation in range(2 if re.search(r"\{\w+,\w+\}", text) else 1):
            lines = []
            for number, line in enumerate(re.sub(r"\{(\w+),(\w+)\}", lambda m: m[nation + 1], text).splitlines(), 1):
                if line.strip() and not line.lstrip().startswith("#"):
                    where = f"{source.relative_to(ROOT)}:{number}"
                    lines.append((where, len(line) - len(line.lstrip()), line.strip()))
            (where, _, head), *lines = lines
            element = _element(head, where)
            if element.kind not in ("layout", "template", "scene"):
                raise ContentError(where, f"a file begins with layout, template or scene and its path, not '{head}'")
            yield element, _tree(lines)


def files():
    """(form, path, elements) of every file."""
    return [(head.kind, head.name, elements) for head, elements in _sources()]


def baked():
    """The first lines of the layouts in the HUD canvas, each with the size of its root."""
    for head, elements in _sources():
        if "hud" in head.options:
            head.width, head.height = elements[0].width, elements[0].height
            yield head

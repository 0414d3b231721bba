"""Layout files of the windows, from ui/: what is a frame there becomes nine images here, so that corners stay crisp."""

import cairo

from gen.kit import ui_source
from gen.kit.source import ROOT
from gen.kit.sprites import Sprites

INPUTS = ["ui/**/*.ui", "ui/login/login_news.json"]
STATES = ("normal", "down", "on", "off")  # as the client numbers a button's images
ALIGN = {"right": 0x400000, "center": 0x800000, "top": 0x1000000, "bottom": 0x2000000}
HEIGHTS = {14: 9, 15: 10, 16: 12, 19: 15, 20: 16, 21: 17, 22: 18}  # text size in the client: font height in the file


def _region(x, y, width, height):
    return {"left": round(x), "top": round(y), "width": round(width), "height": round(height)}


def text_width(text, size, bold):
    context = cairo.Context(cairo.ImageSurface(cairo.FORMAT_A8, 1, 1))
    weight = cairo.FONT_WEIGHT_BOLD if bold else cairo.FONT_WEIGHT_NORMAL
    context.select_font_face("DejaVu Sans", cairo.FONT_SLANT_NORMAL, weight)
    context.set_font_size(100)
    return max(context.text_extents(line).x_advance for line in text.split("\n")) * size / 100


class Layout:
    def __init__(self, sprites):
        self.sprites = sprites

    def image(self, sprite, x, y, width, height, **more):
        return {"type": "image", **more, "region": _region(x, y, width, height), "texture": sprite.texture,
                "uv": [round(part, 6) for part in sprite.uv()]}

    def frame(self, sprite, x, y, width, height):
        """Nine images; the ones between the corners stretch."""
        x, y, width, height = x - sprite.outset, y - sprite.outset, width + 2 * sprite.outset, height + 2 * sprite.outset
        left, bottom, right, top = sprite.border
        across = [(0, left, 0, left), (left, width - right, left, sprite.width - right),
                  (width - right, width, sprite.width - right, sprite.width)]
        down = [(0, top, 0, top), (top, height - bottom, top, sprite.height - bottom),
                (height - bottom, height, sprite.height - bottom, sprite.height)]
        return [self.image(sprite.part(u, v, u2 - u, v2 - v), x + x1, y + y1, x2 - x1, y2 - y1)
                for y1, y2, v, v2 in down for x1, x2, u, u2 in across if x2 > x1 and y2 > y1]

    def nodes(self, element, x, y):
        """What an element becomes; x and y are its place on the design screen."""
        make = getattr(self, "_" + element.kind, None)
        if not make:
            element.fail(f"a layout has no element of the kind '{element.kind}'")
        return make(element, x, y)

    def below(self, element, x, y):
        return [node for child in element.children for node in self.nodes(child, x + child.x, y + child.y)]

    def sprite(self, element, name):
        return self.sprites.find(name) or element.fail(f"there is no image '{name}'")

    def _group(self, element, x, y):
        node = {"type": element.options.get("as", "base"), "region": _region(x, y, element.width, element.height)}
        if element.name:
            node["id"] = element.name
        return [{**node, "children": self.below(element, x, y)}]

    def _area(self, element, x, y):
        return [{**self._group(element, x, y)[0], "type": "area"}]

    def _image(self, element, x, y):
        sprite = self.sprite(element, element.name)
        named = {"id": element.options["id"]} if "id" in element.options else {}
        held = {"children": self.below(element, x, y)} if element.children else {}
        return [self.image(sprite, x, y, element.width or sprite.width, element.height or sprite.height, **named, **held)]

    def _frame(self, element, x, y):
        return self.frame(self.sprite(element, element.name), x, y, element.width, element.height)

    def _text(self, element, x, y):
        label = self.label(element, x, y, element.width, element.height, element.flags, 14)
        return [{"id": element.name, **label} if element.name else label]

    def label(self, element, x, y, width, height, flags, size):
        size, bold, text = int(element.options.get("size", size)), "bold" in flags, element.text or ""
        if size not in HEIGHTS:
            element.fail(f"layouts have texts of size {', '.join(map(str, HEIGHTS))}")
        if text_width(text, size, bold) > width:
            element.fail(f"'{text}' is wider than {width:.0f}")
        return {"type": "string", "region": _region(x, y, width, height), "text": text, "fontHeight": HEIGHTS[size],
                "fontFlags": int(bold), "color": 0xFF000000 | int(element.colour()[1:], 16),
                "style": sum(ALIGN.get(flag, 0) for flag in flags)}

    def _edit(self, element, x, y):
        width, height = element.width, element.height
        ground = self.image(self.sprite(element, f"field{width:.0f}x{height:.0f}"), x, y, width, height)
        return [{"type": "edit", "id": element.name, "region": _region(x, y, width, height), "children": [ground]}]

    def _button(self, element, x, y):
        """`art` names its images: button, main and row come in fixed sizes, all others have one."""
        art = element.options.get("art", "button")
        if self.sprites.find(f"{art}{element.width:.0f}x{element.height:.0f}_normal"):
            art = f"{art}{element.width:.0f}x{element.height:.0f}"
        normal = self.sprite(element, art + "_normal")
        width, height = element.width or normal.width, element.height or normal.height
        if (width, height) != (normal.width, normal.height) and "stretch" not in element.flags:
            element.fail(f"'{art}' is {normal.width:.0f}x{normal.height:.0f}, not {width:.0f}x{height:.0f}")
        children = [self.image(self.sprite(element, f"{art}_{state}"), x, y, width, height, reserved=number)
                    for number, state in enumerate(STATES)]
        if element.text is not None:
            children.append(self.label(element, x, y, width, height, {"center", "bold"}, 15))
        return [{"type": "button", "id": element.name, "region": _region(x, y, width, height),
                 "children": children + self.below(element, x, y)}]

    def _bar(self, element, x, y):
        """A bar in its trough; `art` is the filling."""
        width, height = element.width, element.height
        trough = self.frame(self.sprite(element, "trough"), x - 3, y - 3, width + 6, height + 6)
        ground = self.image(self.sprite(element, "clear"), x, y, width, height)
        filling = self.image(self.sprite(element, element.options["art"]), x, y, width, height, reserved=1)
        return trough + [{"type": "progress", "id": element.name, "region": _region(x, y, width, height),
                          "children": [ground, filling]}]


def make(out):
    out.asset("UI/Login/login_news.json", (ROOT / "ui/login/login_news.json").read_text("utf-8"))


def finish(out, world):
    layout = Layout(Sprites(world))
    for form, path, elements in ui_source.files():
        if form == "layout":
            root, = elements
            out.asset(path + ".json", {"source": "sample", "formatVersion": 1, "root": layout.nodes(root, 0, 0)[0]})

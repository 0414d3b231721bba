"""Object templates and scenes, from ui/: the client copies them as they stand."""

import json

from gen.kit import ui_source
from gen.kit.sprites import Sprites

INPUTS = ["ui/**/*.ui"]
PLACES = {  # where an element holds on to its parent: x and y are the distance from there, inwards
    "topleft": (0, 1), "top": (0.5, 1), "topright": (1, 1), "left": (0, 0.5), "center": (0.5, 0.5), "right": (1, 0.5),
    "bottomleft": (0, 0), "bottom": (0.5, 0), "bottomright": (1, 0),
}
ALIGNS = {
    ("left", "top"): "upperLeft", ("center", "top"): "upper", ("right", "top"): "upperRight",
    ("left", ""): "left", ("center", ""): "center", ("right", ""): "right",
    ("left", "bottom"): "lowerLeft", ("center", "bottom"): "lower", ("right", "bottom"): "lowerRight",
}


def value(text):
    """A field's value as written behind its name: number, switch, or text."""
    try:
        return json.loads(text)
    except ValueError:
        return text


class Tree:
    def __init__(self, sprites):
        self.sprites = sprites

    def node(self, element):
        components, children = getattr(self, "_" + element.kind, self._unknown)(element)
        name = element.options.get("id", element.name) if element.kind in ("image", "frame") else element.name
        node = {"name": name or element.kind.capitalize()}
        if "hidden" in element.flags:
            node["active"] = False
        if element.kind not in ("object", "canvas"):
            node["rect"] = self.rect(element)
            if "scale" in element.options:
                node["rect"]["scale"] = [float(element.options["scale"])] * 2
        for part in element.components:
            components.append({"type": part.name, **{field: value(text) for field, text in part.options.items()}})
        children += [self.node(child) for child in element.children]
        if components:
            node["components"] = components
        if children:
            node["children"] = children
        return node

    def spanned(self, element):
        """`inset` is its distance from the left, top, right and bottom of the parent, or of the part that `span` names
        in shares, in the same order."""
        left, top, right, bottom = element.pair("inset")
        x1, y1, x2, y2 = element.pair("span", (0, 0, 1, 1))
        x, y = element.pair("pivot", (0.5, 0.5))
        return {"min": [x1, 1 - y2], "max": [x2, 1 - y1], "pivot": [x, y], "size": [-left - right, -top - bottom],
                "pos": [left * (1 - x) - right * x, bottom * (1 - y) - top * y]}

    def rect(self, element):
        if "inset" in element.options:
            return self.spanned(element)
        pin = element.options.get("pin", "topleft")
        if pin == "stretch":
            pivot = element.pair("pivot", (0.5, 0.5))
            pos = [element.x * (1 - 2 * pivot[0]), element.y * (1 - 2 * pivot[1])]
            return {"min": [0, 0], "max": [1, 1], "pivot": list(pivot), "pos": pos, "size": [-2 * element.x, -2 * element.y]}
        x, y = PLACES.get(pin) or element.fail(f"no place is called '{pin}'")
        pos = [-element.x if x == 1 else element.x, element.y if y == 0 else -element.y]
        pivot = element.pair("pivot", (x, y))  # another one leaves the element where it is
        pos = [pos[0] + (pivot[0] - x) * element.width, pos[1] + (pivot[1] - y) * element.height]
        return {"min": [x, y], "max": [x, y], "pivot": list(pivot), "pos": pos, "size": [element.width, element.height]}

    def path(self, element, name):
        return self.sprites.paths.get(name) or element.fail(f"there is no image '{name}'")

    def sliced(self, element, name, **more):
        return {"type": "Image", "sprite": self.path(element, name), "kind": "sliced", **more}

    def _unknown(self, element):
        element.fail(f"a template has no element of the kind '{element.kind}'")

    def _object(self, element):
        return [], []

    _group = _object

    def _canvas(self, element):
        return [{"type": "Canvas", "order": int(element.options.get("order", 0)), "fitScreen": True}], []

    def _image(self, element):
        sprite = self.sprites.find(element.name) or element.fail(f"there is no image '{element.name}'")
        element.width, element.height = element.width or sprite.width, element.height or sprite.height
        return [{"type": "Image", "sprite": self.path(element, element.name), "hit": False}], []

    def _frame(self, element):
        return [self.sliced(element, element.name, hit="blocks" in element.flags)], []

    def _text(self, element):
        return [*self.text(element, element.flags, 14)], []

    def text(self, element, flags, size):
        across = next((flag for flag in ("center", "right") if flag in flags), "left")
        down = next((flag for flag in ("top", "bottom") if flag in flags), "")
        yield {"type": "Text", "text": element.text or "", "size": int(element.options.get("size", size)),
               "align": ALIGNS[across, down],
               "color": element.colour(), "style": "bold" if "bold" in flags else "plain", "hit": False,
               "wrap": "wrap" in flags, "cut": False}
        yield {"type": "Outline", "color": "#000000D9"}

    def _button(self, element):
        art = element.options.get("art", "big_button")
        look = {"highlighted": "#FFFFFF", "pressed": "#969088", "disabled": "#5C5854"}
        label = {"name": "Label", "rect": {"min": [0, 0], "max": [1, 1], "pos": [0, 0], "size": [0, 0]},
                 "components": [*self.text(element, {"center", "bold"}, 24)]}
        return [self.sliced(element, art + "_normal"), {"type": "Button", "look": look}], [label]

    def _bar(self, element):
        """A trough and its filling, a child named "Fill" unless `fill` names it."""
        image = {"type": "Image", "sprite": self.path(element, element.options["art"]), "kind": "filled", "fill": 0,
                 "hit": False}
        fill = {"name": element.options.get("fill", "Fill"),
                "rect": {"min": [0, 0], "max": [1, 1], "pos": [0, 0], "size": [-10, -10]}, "components": [image]}
        return [self.sliced(element, "big_trough", hit=False)], [fill]


def hud_canvas(tree):
    """The canvas of the game's interface, with the layouts that nothing adds to it later."""
    groups = []
    for head in ui_source.baked():
        group = {"layout": head.name, "group": head.options["hud"], "active": False}
        groups.append({**group, "rect": tree.rect(head)} if "pin" in head.options else group)
    canvas = {"type": "Canvas", "order": 100, "fitScreen": True, "reference": [1024, 768], "match": 0.5}
    return {"name": "HudCanvas", "layer": 5, "components": [canvas], "children": groups}


def finish(out, world):
    tree = Tree(Sprites(world))
    out.asset("UI/HudCanvas.prefab", hud_canvas(tree))
    for form, path, elements in ui_source.files():
        if form == "template":
            root, = elements
            out.asset(path + ".prefab", tree.node(root))
        elif form == "scene":
            out.app(path + ".scene", {"roots": [tree.node(element) for element in elements]})

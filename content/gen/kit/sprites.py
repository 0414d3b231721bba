"""Finding the named parts of the interface's images, as the layouts use them."""

import json
import struct

OUTSETS = {"window": 10, "title": 4}  # the shadows of these reach beyond the element, in units


class Sprite:
    """A part of a texture. Sizes are in units, from the upper left."""

    def __init__(self, texture, size, scale, rect, border=(0, 0, 0, 0), outset=0):
        self.texture, self.size, self.scale, self.rect = texture, size, scale, rect
        self.width, self.height = rect[2] / scale, rect[3] / scale
        self.border, self.outset = [side / scale for side in border], outset

    def part(self, x, y, width, height):
        left, top = self.rect[:2]
        inner = (left + x * self.scale, top + y * self.scale, width * self.scale, height * self.scale)
        return Sprite(self.texture, self.size, self.scale, inner)

    def uv(self):
        x, y, width, height = self.rect
        return x / self.size[0], y / self.size[1], (x + width) / self.size[0], (y + height) / self.size[1]


def image_size(data):
    """Width and height of a PNG or JPEG file."""
    if data.startswith(b"\x89PNG"):
        return struct.unpack(">II", data[16:24])
    at = 2
    while data[at + 1] not in (0xC0, 0xC1, 0xC2):
        at += 2 + struct.unpack(">H", data[at + 2:at + 4])[0]
    return struct.unpack(">HH", data[at + 5:at + 9])[::-1]


class Sprites:
    """All images that a layout may show: whole ones by file name, and the parts that side files name."""

    def __init__(self, world):
        self.paths, self._sprites = {}, {}  # name -> asset path; name -> Sprite
        for (pack, path), data in world.files.items():
            if "/textures/" in path and path.endswith((".png", ".jpg")):
                self._add(path, data, world.files.get((pack, path[:-4] + ".sprites.json")))

    def _add(self, path, data, side):
        size = width, height = image_size(data)
        file = path.rsplit("/", 1)[1]
        path = path[:-4].removeprefix("Assets/Resources/")
        self._keep(file[:-4], path, Sprite(f"textures/{file}", size, 2, (0, 0, width, height)))
        for entry in json.loads(side)["sprites"] if side else ():
            x, y, part_width, part_height = entry["rect"]
            rect = (x, height - y - part_height, part_width, part_height)
            sprite = Sprite(f"textures/{file}", size, 2, rect, entry.get("border", (0,) * 4), OUTSETS.get(entry["name"], 0))
            self._keep(entry["name"], f"{path}#{entry['name']}", sprite)

    def _keep(self, name, path, sprite):
        self.paths[name], self._sprites[name] = path, sprite

    def find(self, name):
        return self._sprites.get(name)

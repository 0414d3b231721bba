"""Binary glTF files. Everything is given in the client's space (x right, y up, z forward) and mirrored as it expects.

A mesh is a dict of arrays: points, normals, uvs (from the top left), colours, joints, weights, triangles. Only points
and triangles must be there.
"""

import json
import struct

import numpy as np

MIRROR = np.array([-1, 1, 1], np.float32)
KINDS = {"f4": 5126, "u1": 5121, "i2": 5122, "u2": 5123, "u4": 5125}
SHAPES = {1: "SCALAR", 2: "VEC2", 3: "VEC3", 4: "VEC4", 16: "MAT4"}


def joined(meshes):
    """One mesh out of several that have the same arrays."""
    firsts = np.cumsum([0] + [len(mesh["points"]) for mesh in meshes])
    whole = {name: np.concatenate([mesh[name] for mesh in meshes]) for name in meshes[0] if name != "triangles"}
    return whole | {"triangles": np.concatenate([mesh["triangles"] + first for mesh, first in zip(meshes, firsts)])}


def grid_triangles(rows, columns):
    """Those of a sheet through rows of points."""
    first = (np.arange(rows - 1)[:, None] * columns + np.arange(columns - 1)).reshape(-1, 1)
    return np.concatenate([first + (0, 1, columns + 1), first + (0, columns + 1, columns)])


class Glb:
    def __init__(self):
        self.data = bytearray()
        self.json = {"asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": []}], "nodes": [], "meshes": [],
                     "accessors": [], "bufferViews": [{"buffer": 0}]}

    def node(self, name, parent=None, place=None, turn=None, **more):
        """Returns its number. `turn` is a quaternion (x, y, z, w)."""
        made = {"name": name, **more}
        if place is not None and np.abs(place).max() > 1e-6:
            made["translation"] = _rounded(MIRROR * place)
        if turn is not None:
            made["rotation"] = _rounded(turn * (1, -1, -1, 1))
        self.json["nodes"].append(made)
        number = len(self.json["nodes"]) - 1
        above = self.json["scenes"][0]["nodes"] if parent is None else self.json["nodes"][parent].setdefault("children", [])
        above.append(number)
        return number

    def skin(self, joints, binds):
        """`binds`: the way from the body's space into each joint's, as matrices."""
        flip = np.diag([-1, 1, 1, 1])
        columns = np.array([(flip @ bind @ flip).T.ravel() for bind in binds], "f")
        self.json.setdefault("skins", []).append({"joints": joints, "inverseBindMatrices": self._put(columns)})
        return len(self.json["skins"]) - 1

    def mesh(self, name, mesh):
        points = np.array(mesh["points"], "f") * MIRROR
        attributes = {"POSITION": self._put(points, bounds=True)}
        if "normals" in mesh:
            attributes["NORMAL"] = self._put(_whole(mesh["normals"] * MIRROR, 32767, "i2"), whole=True)
        if "uvs" in mesh:
            attributes["TEXCOORD_0"] = self._put(np.array(mesh["uvs"], "f"))
        if "colours" in mesh:
            attributes["COLOR_0"] = self._put(_whole(mesh["colours"], 255, "u1"), whole=True)
        if "joints" in mesh:
            attributes["JOINTS_0"] = self._put(np.array(mesh["joints"], "u1"))
            attributes["WEIGHTS_0"] = self._put(_whole(mesh["weights"], 65535, "u2"), whole=True)
        triangles = np.array(mesh["triangles"])[:, [0, 2, 1]].ravel()
        indices = self._put(triangles.astype("u2" if len(points) < 65536 else "u4"))
        self.json["meshes"].append({"name": name, "primitives": [{"attributes": attributes, "indices": indices}]})
        return len(self.json["meshes"]) - 1

    def paint(self, mesh, png, both_sides=False):
        """Gives the mesh of this number a material of its own, with this image inside the file."""
        self.data += b"\0" * (-len(self.data) % 4)
        view = self._add("bufferViews", {"buffer": 0, "byteOffset": len(self.data), "byteLength": len(png)})
        self.data += png
        name = self.json["meshes"][mesh]["name"]
        image = self._add("images", {"name": name, "bufferView": view, "mimeType": "image/png"})
        surface = {"baseColorTexture": {"index": self._add("textures", {"source": image})}}
        material = self._add("materials", {"name": name, "pbrMetallicRoughness": surface, "doubleSided": both_sides})
        self.json["meshes"][mesh]["primitives"][0]["material"] = material
        return mesh

    def shadow(self, right, ahead):
        """A soft one on the ground, for those that cast none. How far it reaches in metres."""
        rings, angle = np.array([0.01, 0.4, 0.75, 1]), np.linspace(0, 2 * np.pi, 13)
        points = np.stack([np.outer(rings, right * np.sin(angle)), np.full((4, 13), 0.05),
                           np.outer(rings, ahead * np.cos(angle))], -1).reshape(-1, 3)
        colours = np.zeros((4, 13, 4))
        colours[..., 3] = 0.75 * (1 - rings ** 2)[:, None]
        number = self.mesh("shadow", {"points": points, "normals": np.tile((0., 1, 0), (len(points), 1)),
                                      "colours": colours.reshape(-1, 4), "triangles": grid_triangles(4, 13)})
        material = self._add("materials", {"name": "shadow", "alphaMode": "BLEND", "doubleSided": True})
        self.json["meshes"][number]["primitives"][0]["material"] = material
        self.node("shadow", mesh=number)

    def _add(self, kind, entry):
        self.json.setdefault(kind, []).append(entry)
        return len(self.json[kind]) - 1

    def clip(self, name, times, turns, places, loop, sounds=()):
        """`turns` and `places`: node -> rows of quaternions or points, one for each time, or a single row for all.
        `sounds`: the times at which the client plays the sound that belongs to the movement."""
        samplers, channels = [], []
        when, once = self._put(np.array(times, "f"), bounds=True), self._put(np.zeros(1, "f"), bounds=True)
        for path, moves in (("rotation", turns), ("translation", places)):
            for node, rows in moves.items():
                rows = rows * ((1, -1, -1, 1) if path == "rotation" else MIRROR)
                if np.ptp(rows, axis=0).max() < 1e-4:
                    rows = rows[:1]
                values = _whole(rows, 32767, "i2") if path == "rotation" else rows.astype("f")
                samplers.append({"input": when if len(rows) > 1 else once,
                                 "output": self._put(values, whole=path == "rotation")})
                channels.append({"sampler": len(samplers) - 1, "target": {"node": node, "path": path}})
        made = {"name": name, "samplers": samplers, "channels": channels, "extras": {"loop": loop}}
        if sounds:
            made["extras"]["events"] = [{"t": round(time, 3), "name": "OnSound_0"} for time in sounds]
        self.json.setdefault("animations", []).append(made)

    def _put(self, values, whole=False, bounds=False):
        count, width = len(values), 1 if values.ndim == 1 else values.shape[1]
        self.data += b"\0" * (-len(self.data) % 4)
        accessor = {"bufferView": 0, "byteOffset": len(self.data), "componentType": KINDS[values.dtype.str[1:]],
                    "count": count, "type": SHAPES[width]}
        odd = width * values.itemsize % 4
        if odd and width > 1:  # rows begin at whole words
            rows = np.zeros((count, width * values.itemsize + 4 - odd), "u1")
            rows[:, :odd - 4] = np.ascontiguousarray(values).view("u1").reshape(count, -1)
            self.json["bufferViews"].append({"buffer": 0, "byteOffset": len(self.data), "byteLength": rows.size,
                                             "byteStride": rows.shape[1]})
            accessor.update(bufferView=len(self.json["bufferViews"]) - 1, byteOffset=0)
            values = rows
        self.data += values.tobytes()
        if whole:
            accessor["normalized"] = True
        if bounds:
            flat = values.reshape(count, width)
            accessor.update(min=flat.min(0).tolist(), max=flat.max(0).tolist())
        self.json["accessors"].append(accessor)
        return len(self.json["accessors"]) - 1

    def bytes(self):
        self.json["buffers"] = [{"byteLength": len(self.data)}]
        self.json["bufferViews"][0]["byteLength"] = len(self.data)
        text = json.dumps(self.json, separators=(",", ":")).encode()
        text += b" " * (-len(text) % 4)
        data = bytes(self.data) + b"\0" * (-len(self.data) % 4)
        head = struct.pack("<4sII", b"glTF", 2, 28 + len(text) + len(data))
        return head + struct.pack("<I4s", len(text), b"JSON") + text + struct.pack("<I4s", len(data), b"BIN\0") + data


def _rounded(values):
    return [round(float(v), 5) for v in values]


def _whole(values, most, kind):
    """Numbers from -1 (or 0) to 1 as whole ones."""
    return np.round(np.clip(values, -1 if kind[0] == "i" else 0, 1) * most).astype(kind)

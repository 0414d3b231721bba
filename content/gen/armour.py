"""The Harbour Watch set. Its boots are loose skinned parts, and its caps' weights are also in the built-in table."""

import struct

import numpy as np

from gen.figures import model, parts, suits

CAP, BOOTS = 30, 50


def make(out):
    weighed = {}
    for stem, part, mesh, texture in parts.tailor(suits.harbour_watch, 2, 1000):
        if part == BOOTS:
            _loose_part(out, stem, mesh, texture)
            continue
        path = f"Assets/Nodes/Item/{stem}.glb"
        out.asset(path, parts.item_model(stem, mesh, texture))
        if part == CAP:
            weighed[path] = mesh
    out.app("QelItemWeights.bytes", _weight_table(weighed))


def _loose_part(out, stem, mesh, texture):
    """In the client's own space, where v runs upwards. The client knows of such a part by its plain mesh."""
    flat = lambda values: np.round(np.asarray(values, float), 4).ravel().tolist()
    out.asset(f"Chr/Parts/{stem}/r5cpart.json", {
        "verts": flat(mesh["points"]), "norms": flat(mesh["normals"]), "uvs": flat(mesh["uvs"] * (1, -1) + (0, 1)),
        "tris": mesh["triangles"].ravel().tolist(), "boneIndices": mesh["joints"].ravel().tolist(),
        "boneWeights": flat(mesh["weights"])})
    out.asset(f"Chr/Parts/{stem}/mesh.glb", model.look(stem, mesh))
    out.asset(f"Chr/Parts/{stem}/textures.png", texture)
    out.asset(f"Chr/Parts/{stem}/{stem}.mat", {"shader": "Qel/Character"})


def _weight_table(meshes):
    data = struct.pack("<4sii", b"QWTB", 1, len(meshes))
    for path, mesh in meshes.items():
        weights = np.round(mesh["weights"] * 255)
        weights[:, 0] += 255 - weights.sum(1)  # the client doesn't make them add up
        rows = np.hstack([mesh["joints"].astype("<u2").view("u1"), weights.astype("u1")])
        data += struct.pack("<H", len(path)) + path.encode() + struct.pack("<i", len(rows)) + rows.tobytes()
    return data

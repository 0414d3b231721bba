"""Movements of sculptures, and their files. A pose names joints with their pitch, yaw and roll, and besides:

  at (right, up, ahead): where the first joint has gone, in centimetres;
  LEG@ (out, up, ahead): the same for the foot of a leg, which is three joints LEG1, LEG2, LEG3 and finds its own bend;
  limp: from 0, the feet keep their place on the ground, to 1, they go with the body.

A name that ends in _s means both sides.
"""

from typing import NamedTuple

import numpy as np

from gen.figures.moves import through
from gen.figures.rotations import apply, euler, quaternions, unit
from gen.figures.sculpture import MIRROR
from gen.kit.glb import Glb

WALK_SPEED, RUN_SPEED = 150, 400  # centimetres a second, at which the client plays these clips at their own pace


class Move(NamedTuple):
    name: str
    seconds: float
    keys: list  # (share of the time, pose)
    loops: bool = False
    sounds: tuple = ()  # shares of the time
    closes: bool = True  # a loop finds its own way back to the first key; not so one that ends whole turns further


def cycle(name, seconds, pose_at, sounds=()):
    """A loop from a function of the angle that runs round once."""
    return Move(name, seconds, [(share, pose_at(2 * np.pi * share)) for share in np.arange(24) / 24], True, sounds)


def gait(name, seconds, speed, standing, lift, phases, pose_at, sounds=()):
    """Feet that move back at just `speed` while they are down. `standing`: for which share of the time they are;
    `phases`: leg -> the share of the time at which it lands; `pose_at(angle)`: what the rest of the body does."""
    stride = speed * seconds * standing

    def foot(time):
        if time < standing:
            return f"0 0 {stride * (0.5 - time / standing)}"
        swing = (time - standing) / (1 - standing)
        return f"0 {lift * np.sin(np.pi * swing) ** 0.8} {-0.5 * stride * np.cos(np.pi * swing)}"

    def whole(angle):
        feet = (f"{leg}@ {foot((angle / (2 * np.pi) - phase) % 1)}" for leg, phase in phases.items())
        return ", ".join([pose_at(angle), *feet])

    return cycle(name, seconds, whole, sounds)


def _read(text):
    made = {}
    for name, *values in (part.split() for part in text.split(",") if part.strip()):
        values = np.array((*values, 0, 0)[:3], float)
        stem = name.rstrip("@")
        for side in (name.replace("_s", "_r"), name.replace("_s", "_l")) if stem.endswith("_s") else (name,):
            mirror = MIRROR if side.endswith("_l@") else (1, -1, -1) if side.endswith("_l") else 1
            made[side] = made.get(side, 0) + values * mirror
    return made


def _frame(bone, side):
    bone = unit(bone)
    return np.stack([side, bone, np.cross(side, bone)], -1)


def _bend(rest, hip, target, body):
    """The turns of thigh and shin that take the foot to `target`; the knee looks the way it does at `rest`."""
    thigh, shin = rest[1] - rest[0], rest[2] - rest[1]
    upper, lower, rest_side = np.linalg.norm(thigh), np.linalg.norm(shin), unit(np.cross(thigh, shin))
    down = unit(target - hip)
    far = np.clip(np.linalg.norm(target - hip, axis=-1, keepdims=True), abs(upper - lower) + 1e-3,
                  0.999 * (upper + lower))
    side = apply(body, rest_side)
    side = unit(side - (side * down).sum(-1, keepdims=True) * down)
    cosine = (upper ** 2 + far ** 2 - lower ** 2) / (2 * upper * far)
    first = down * cosine + np.cross(down, side) * np.sqrt(1 - cosine ** 2)
    return (_frame(first, side) @ _frame(thigh, rest_side).T,
            _frame(down * far - first * upper, side) @ _frame(shin, rest_side).T)


def solve(model, move):
    """For each joint and each moment: its turn and its place in the model's space."""
    poses = [(time, _read(text)) for time, text in move.keys]
    channels = sorted({"at", "limp"}.union(*(pose for _, pose in poses)))
    keys = [(time, {name: pose.get(name, np.zeros(3)) for name in channels}) for time, pose in poses]
    moves = through(keys, move.seconds, move.loops and move.closes)
    still, limp = 0 * moves["at"], np.clip(moves["limp"][:, :1], 0, 1)
    turns, places, bent = [], [], {}
    for joint, (name, parent) in enumerate(zip(model.names, model.parents)):
        own, rest = euler(*moves.get(name, still).T), model.places[joint]
        if parent < 0:
            turns.append(own)
            places.append(rest + moves["at"] / 100)
            continue
        places.append(places[parent] + apply(turns[parent], rest - model.places[parent]))
        stem, _, side = name.partition("1_")
        if side and f"{stem}3_{side}" in model.names:
            leg = [model.names.index(f"{stem}{part}_{side}") for part in (1, 2, 3)]
            foot = model.places[leg[2]] + moves.get(f"{stem}_{side}@", still) / 100
            foot = foot + limp * (places[joint] + apply(turns[parent], foot - rest) - foot)
            thigh, shin = _bend([model.places[part] for part in leg], places[joint], foot, turns[parent])
            sole = euler(*(limp * moves.get(model.names[0], still) + moves.get(model.names[leg[2]], still)).T)
            bent.update(zip(leg, (thigh, shin, sole)))
        turns.append(bent[joint] if joint in bent else turns[parent] @ own)
    return turns, places


def file(model, moves, prefix="NPC", shadow=False, stiff=False):
    """The sculpture with its movements as a .glb. `stiff`: each joint carries its part without a skin, as those of
    buildings do, which give way to who stands behind them."""
    glb, nodes = Glb(), []
    root = glb.node("Bones")
    for joint, parent in enumerate(model.parents):
        offset = model.places[joint] - (model.places[parent] if parent >= 0 else 0)
        nodes.append(glb.node(f"{prefix}_{joint}", nodes[parent] if parent >= 0 else root, offset))
    binds = np.tile(np.eye(4), (len(nodes), 1, 1))
    binds[:, :3, 3] = -np.array(model.places)
    mesh, texture = model.finish()
    if stiff:
        _hang(glb, nodes, model, mesh, texture)
    else:
        glb.node("body", mesh=glb.paint(glb.mesh("body", mesh), texture), skin=glb.skin(nodes, binds))
    if shadow:
        reach = np.abs(mesh["points"][:, [0, 2]]).max(0)
        glb.shadow(*np.maximum(reach, 0.75 * reach.max()))  # the body would hide a narrow one
    for move in moves:
        turns, places = solve(model, move)
        own = {node: quaternions(np.swapaxes(turns[parent], -1, -2) @ turn if parent >= 0 else turn)
               for node, parent, turn in zip(nodes, model.parents, turns)}
        glb.clip(move.name, np.linspace(0, move.seconds, len(places[0])), own, {nodes[0]: places[0]}, move.loops,
                 [share * move.seconds for share in move.sounds])
    return glb.bytes()


def _hang(glb, nodes, model, mesh, texture):
    """Each joint gets what follows it alone."""
    carrier, material = mesh["joints"][mesh["triangles"][:, 0], 0], None
    for joint in np.unique(carrier):
        used, triangles = np.unique(mesh["triangles"][carrier == joint], return_inverse=True)
        part = {name: mesh[name][used] for name in ("points", "normals", "uvs")} | {"triangles": triangles.reshape(-1, 3)}
        part["points"] = part["points"] - model.places[joint]
        number = glb.mesh(model.names[joint], part)
        if material is None:
            material = glb.json["meshes"][glb.paint(number, texture)]["primitives"][0]["material"]
        glb.json["meshes"][number]["primitives"][0]["material"] = material
        glb.node(model.names[joint], nodes[joint], mesh=number)

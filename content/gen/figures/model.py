"""A dressed figure as a file: nodes, skins and movements."""

import numpy as np

from gen.figures.moves import joints, through
from gen.figures.rotations import quaternions
from gen.figures.skeleton import HIPS, PARENTS
from gen.kit.glb import Glb


def moves(figure, clips):
    """The clips as turns of this figure's joints."""
    made = []
    for clip in clips:
        turns, hips = joints(figure.skeleton, through(clip.keys, clip.seconds, clip.loops))
        made.append((clip.name, clip.seconds, clip.loops, {joint: quaternions(rows) for joint, rows in turns.items()},
                     hips))
    return made


def body(figure, meshes, clips, textures=None, shadow=False):
    """`textures`: name -> image, for those whose textures the client doesn't look up by name.
    `meshes`: name -> mesh; `clips`: what moves() made. The joints rest in the first moment of standing at ease, so that
    nobody is ever seen stiff."""
    glb, skeleton = Glb(), figure.skeleton
    rest, hips = next((turns, hips) for name, _, _, turns, hips in clips if name in ("0_basic", "2_dummy"))
    root, nodes = glb.node("Bones"), []
    for joint, parent in enumerate(PARENTS):
        turn = rest[joint][0] if joint in rest else None
        nodes.append(glb.node(f"UPC_{joint}", root if parent < 0 else nodes[parent],
                              hips[0] if joint == HIPS else skeleton.offsets[joint], turn))
    skin = glb.skin(nodes, binds(skeleton))
    for name, mesh in meshes.items():
        number = glb.mesh(name, mesh)
        glb.node(name, mesh=glb.paint(number, textures[name]) if textures else number, skin=skin)
    if shadow:
        glb.shadow(0.57, 0.57)
    for name, seconds, loops, turns, hips in clips:
        rows = {nodes[joint]: turn for joint, turn in turns.items()}
        glb.clip(name, np.linspace(0, seconds, len(hips)), rows, {nodes[HIPS]: hips}, loops)
    return glb.bytes()


def binds(skeleton):
    """The ways from the modelled pose into each joint's space."""
    made = np.tile(np.eye(4), (len(PARENTS), 1, 1))
    for bind, turn, place in zip(made, *skeleton.bound):
        bind[:3, :3], bind[:3, 3] = turn.T, -turn.T @ place
    return made


def look(name, mesh):
    """A face or a haircut alone, to be put on any body of its race."""
    glb = Glb()
    glb.node(name, mesh=glb.mesh(name, mesh))
    return glb.bytes()

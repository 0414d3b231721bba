"""A dressed figure as a file: nodes, skins and movements."""

import numpy as np

from gen.figures.moves import joints, through
from gen.figures.skeleton import HIPS, PARENTS
from gen.figures.turns import quaternions
from gen.glb import Glb


def body(figure, meshes, clips):
    """`meshes`: name -> mesh. The nodes rest in the first moment of the last clip, so that nobody is ever seen stiff."""
    glb, skeleton = Glb(), figure.skeleton
    moves = [(name, seconds, loops, *joints(skeleton, through(keys, seconds, loops))) for name, seconds, loops, keys, _ in clips]
    rest, hips = next((turns, hips) for name, _, _, turns, hips in moves if name in ("0_basic", "2_dummy"))
    root, nodes = glb.node("Bones"), []
    for joint, parent in enumerate(PARENTS):
        turn = quaternions(rest[joint][:1])[0] if joint in rest else None
        nodes.append(glb.node(f"UPC_{joint}", root if parent < 0 else nodes[parent], hips[0] if joint == HIPS else skeleton.offsets[joint], turn))
    skin = glb.skin(nodes, binds(skeleton))
    for name, mesh in meshes.items():
        glb.node(name, mesh=glb.mesh(name, mesh), skin=skin)
    for name, seconds, loops, turns, hips in moves:
        rows = {nodes[joint]: quaternions(turn) for joint, turn in turns.items()}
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

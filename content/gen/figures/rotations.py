"""Rotation matrices, one or a whole row of them at once. Angles in degrees, +X right, +Y up, +Z forward."""

import numpy as np


def about(axis, degrees):
    """A turn about the axis 0, 1 or 2: positive leans forward, looks right, tilts the head to the left shoulder."""
    angle = np.radians(np.asarray(degrees, float))
    turn = np.zeros(angle.shape + (3, 3))
    i, j = (axis + 1) % 3, (axis + 2) % 3
    turn[..., axis, axis] = 1
    turn[..., i, i] = turn[..., j, j] = np.cos(angle)
    turn[..., j, i] = np.sin(angle)
    turn[..., i, j] = -turn[..., j, i]
    return turn


def euler(x=0, y=0, z=0):
    return about(1, y) @ about(0, x) @ about(2, z)


def unit(vector):
    return vector / np.maximum(np.linalg.norm(vector, axis=-1, keepdims=True), 1e-9)


def apply(turn, vector):
    return np.einsum("...ij,...j->...i", turn, vector)


def quaternions(turns):
    """(x, y, z, w) of a row of rotations; neighbours never jump to the other side of the sphere."""
    m = np.asarray(turns)
    trace = np.stack([m[:, 0, 0] - m[:, 1, 1] - m[:, 2, 2], m[:, 1, 1] - m[:, 0, 0] - m[:, 2, 2],
                      m[:, 2, 2] - m[:, 0, 0] - m[:, 1, 1], m[:, 0, 0] + m[:, 1, 1] + m[:, 2, 2]], -1)
    symmetric = lambda i, j: m[:, i, j] + m[:, j, i]
    twist = [m[:, 2, 1] - m[:, 1, 2], m[:, 0, 2] - m[:, 2, 0], m[:, 1, 0] - m[:, 0, 1]]
    one = 1 + trace
    choices = np.stack([np.stack([one[:, 0], symmetric(0, 1), symmetric(0, 2), twist[0]], -1),
                        np.stack([symmetric(0, 1), one[:, 1], symmetric(1, 2), twist[1]], -1),
                        np.stack([symmetric(0, 2), symmetric(1, 2), one[:, 2], twist[2]], -1),
                        np.stack([*twist, one[:, 3]], -1)], 1)
    made = unit(choices[np.arange(len(m)), np.argmax(trace, 1)])
    flips = np.cumprod(np.where((made[1:] * made[:-1]).sum(-1) < 0, -1, 1))
    made[1:] *= flips[:, None]
    return made

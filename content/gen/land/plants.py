"""What grows, and rocks. Each function makes one specimen from a seed."""

import numpy as np

from gen.figures.rotations import unit
from gen.land import textures
from gen.land.model import SOLID, Model, as_colour, turned

BARK = "#7A5C40"
GREEN, AMBER, DARK_GREEN = "#80A246", "#EDA23E", "#486E44"


def _foliage(model, dice, middle, radii, count, size, colour, quarter=textures.CLUMP):
    """Cards round an ellipsoid. They are lit as the ellipsoid would be, and are darker below."""
    number = np.arange(count) + 0.5
    up, angle = 1 - 1.65 * number / count, number * 2.4 + dice.random() * 6
    outward = np.stack([np.sqrt(1 - up ** 2) * np.sin(angle), up, np.sqrt(1 - up ** 2) * np.cos(angle)], -1)
    facing = unit(outward + dice.normal(0, 0.3, (count, 3)) + (0, 0.3, 0))
    across = unit(np.cross(dice.normal(size=(count, 3)), facing))
    along = np.cross(facing, across)
    offsets = np.stack([-across - along, across - along, across + along, along - across], 1) * size / 2
    corners = (outward * radii * dice.uniform(0.75, 1.05, (count, 1)))[:, None] + offsets
    normals = unit(unit(corners / radii) + (0, 0.6, 0))
    shade = (0.62 + 0.38 * normals[..., 1]) * dice.uniform(0.84, 1.12, (count, 1))
    deeper = as_colour(colour) ** (2 - shade.clip(0, 1))[..., None]  # shadows are richer in colour, not only darker
    model.quads("crowns", corners + middle, deeper, shade, textures.quarter(quarter), normals)


def _trunk(model, radius, high):
    model.lathe("rock", (0, 0, 0), [(radius * 1.8, -0.4), (radius, 0.6), (radius * 0.55, high)], BARK, 6, (1, 0.6))
    model.lathe(SOLID, (0, 0, 0), [(radius * 1.3, -0.5), (radius * 1.3, 2)], sides=4)


def oak(seed, colour=GREEN):
    made, dice = Model(), np.random.default_rng(seed)
    _trunk(made, 0.32, 4.4)
    _foliage(made, dice, (0, 5.3, 0), (1.5, 1.3, 1.5), 20, 2.5, colour)
    for yaw in (0, 120, 240):
        lobe = turned((0, dice.uniform(3.6, 4.5), 1.6), yaw + dice.uniform(-25, 25))
        made.beam("rock", (0, 2, 0), lobe, 0.2, BARK)
        _foliage(made, dice, lobe, (1.2, 0.9, 1.2), 12, 2.2, as_colour(colour) * dice.uniform(0.85, 1))
    return made


def pine(seed, colour=DARK_GREEN):
    made, dice = Model(), np.random.default_rng(seed)
    _trunk(made, 0.24, 7.5)
    for tier in range(6):
        y, reach = 3 + tier * 1.15, 2.7 - tier * 0.38
        half = reach * 0.62
        bough = [(-half, y - 1.6, reach), (half, y - 1.6, reach), (half, y + 0.2, -0.1), (-half, y + 0.2, -0.1)]
        for yaw in np.linspace(0, 360, 7 - tier // 2, endpoint=False) + dice.uniform(0, 60):
            shade = np.array((1.1, 1.1, 0.6, 0.6)) * dice.uniform(0.85, 1.1) * (0.85 + 0.05 * tier)
            made.quads("crowns", turned(bough, yaw), colour, shade, np.roll(textures.quarter(textures.NEEDLES), 2, 0))
    return made


def snag(seed, colour="#6E5E50"):
    """A dead tree."""
    made, dice = Model(), np.random.default_rng(seed)
    made.lathe("rock", (0, 0, 0), [(0.5, -0.3), (0.26, 0.6), (0.16, 3), (0.02, 4.8)], colour, 5)
    for y in (1.7, 2.3, 2.9, 3.5):
        elbow = turned((0, y + 0.5, 1.9 - y * 0.3), y * 230 + dice.uniform(0, 50))
        made.beam("rock", (0, y, 0), elbow, 0.14, colour)
        made.beam("rock", elbow, elbow * (1.3, 1, 1.3) + (0, 0.9, 0), 0.08, colour)
    return made


def bush(seed, colour="#6E9A44", blossom=None):
    made, dice = Model(), np.random.default_rng(seed)
    _foliage(made, dice, (0, 0.45, 0), (0.6, 0.45, 0.6), 10, 1.2, colour)
    if blossom:
        _foliage(made, dice, (0, 0.55, 0), (0.7, 0.55, 0.7), 14, 0.42, blossom, textures.BLOSSOM)
    return made


def tuft(quarter, wide=1.1, high=0.65):
    """Three cards that lean back, so that one always faces the camera. They are lit like the ground."""
    made = Model()
    card = [(-wide / 2, 0, 0.1), (wide / 2, 0, 0.1), (wide / 2, high, -0.25), (-wide / 2, high, -0.25)]
    made.quads("tufts", [turned(card, yaw) for yaw in (0, 120, 240)], shade=(0.8, 0.8, 1, 1),
               uvs=textures.quarter(quarter), normals=(0, 1, 0))
    return made


def boulder(seed, size=(1.2, 1, 1), colour="#ABA69A", moss="#8E9C62"):
    made, dice = Model(), np.random.default_rng(seed)
    large = size[1] > 0.6
    sides = 7 if large else 4
    angle = np.linspace(0, 2 * np.pi, sides, endpoint=False)
    rings = np.array([[(radius * np.sin(a), y, radius * np.cos(a)) for a in angle]
                      for radius, y in ((0.9, -0.4), (1, 0.3), (0.72, 0.88), (0, 1.05))])
    rings[:3] += dice.normal(0, 0.11, (3, sides, 3))
    rings *= size
    below, above = rings[:-1], rings[1:]
    next_below, next_above = np.roll(below, -1, 1), np.roll(above, -1, 1)
    faces = np.concatenate([np.stack([below, next_below, above, above], 2).reshape(-1, 4, 3),
                            np.stack([next_below, next_above, above, above], 2)[:2].reshape(-1, 4, 3)])
    height = faces[..., 1] / size[1]
    mossy = np.clip(height * 3 - 2.3, 0, 0.7)[..., None]
    colours = as_colour(colour) * (1 - mossy) + as_colour(moss) * mossy
    unrolled = faces[..., ::2] * (1.8 - 0.8 * height[..., None]) / 4
    made.quads("rock", faces, colours, np.clip(0.66 + 0.3 * height, 0, 1), unrolled)
    if large:
        made.lathe(SOLID, (0, 0, 0), [(min(size[::2]), -0.5), (min(size[::2]) * 0.8, size[1]), (0, size[1])], sides=5)
    return made


OAKS = [oak(1), oak(2, "#74A044"), oak(3, "#9CB84C")]
AMBER_OAKS = [oak(4, AMBER), oak(5, "#E07E34"), oak(6, "#E6C04A")]
PINES = [pine(1), pine(2, "#587C48")]
SNAGS = [snag(1), snag(2)]
BUSHES = [bush(1), bush(2, "#86A64A")]
ROSES = [bush(3, blossom="#F08AA0"), bush(4, blossom="#FFF0C8"), bush(5, blossom="#B49AF0")]
GRASSES = [tuft(textures.GRASS)]
FLOWERS = [tuft(textures.DAISIES, 0.9, 0.6), tuft(textures.POPPIES, 0.9, 0.6)]
REEDS = [tuft(textures.GRASS, 1.2, 1.6)]
WHEAT = tuft(textures.WHEAT, 2.2, 1.15)
BOULDERS = [boulder(1), boulder(2, (1.8, 1.5, 1.4)), boulder(3, (0.9, 0.7, 1.2))]
STONES = [boulder(4, (0.4, 0.3, 0.3)), boulder(5, (0.3, 0.2, 0.45))]

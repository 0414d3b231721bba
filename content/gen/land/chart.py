"""Draws a map from above for the map window: ground, paths and water, and on them roofs, walls and trees."""

import cairo
import numpy as np

from gen.drawing import paint
from gen.land.ground import PIXELS, WATER
from gen.land.light import FINE
from gen.land.model import SOLID

UNSEEN = {"tufts", "shimmer", "sea", SOLID}
TWO_SIDED = {"cloth", "crowns"}
SMALLEST = 0.03  # square metres, as seen from above
SUN = np.array([0.35, 0.75, -0.56])
INK = "#2A2018"


def draw(ground, layers, tint, meshes):
    """FINE pixels a metre, south first."""
    image = _ground(ground, layers, tint)
    things = _things(ground.size * FINE, meshes)
    cover = things[..., 3]
    rim = paint.smooth(0.1, 0.6, paint.blur(cover, 1))
    image += (paint.rgb(INK) - image) * (0.6 * rim)[..., None]
    return image + (things[..., :3] - image) * cover[..., None]


def _finer(grid):
    """Without steps."""
    for axis in (0, 1):
        grid = grid.repeat(FINE // PIXELS, axis)
        grid = (np.roll(grid, 1, axis) + 2 * grid + np.roll(grid, -1, axis)) / 4
    return grid


def _ground(ground, layers, tint):
    means = np.array([layer[..., :3].mean((0, 1)) for layer in layers], "f")
    heights = ground.height(ground.pixel_x, ground.pixel_z).astype("f")
    north, east = np.gradient(heights)
    shares = ground.weights.astype("f") ** 3  # paths get clear edges
    land = np.tensordot(shares / shares.sum(0), means, (0, 0)) * np.clip(1.2 + north - 0.6 * east, 0.7, 1.4)[..., None]
    image = _finer(land) * tint
    depth = WATER - _finer(heights)
    wet = depth > 0
    water = paint.ramp(depth[wet], (0, "#D6E8DC"), (0.25, "#5FA6A8"), (1.2, "#3E8492"), (4, "#2C6278"))
    image[wet] += (water - image[wet]) * paint.smooth(0, 0.06, depth[wet])[:, None]
    return image


def _faces(meshes):
    """Of each triangle that shows from above: its top, corners, lit colour, and its radius if it is foliage."""
    for material, mesh in meshes.items():
        if material in UNSEEN:
            continue
        corners = mesh["points"][mesh["triangles"]]
        normals = np.cross(corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0])
        seen = np.abs(normals[:, 1]) / 2 > SMALLEST
        if material not in TWO_SIDED:
            seen &= mesh["normals"][mesh["triangles"], 1].sum(1) > 0
        corners, normals, colours = corners[seen], normals[seen], mesh["colours"][mesh["triangles"][seen]].mean(1)
        doubled_area = np.linalg.norm(normals, axis=1)
        if material == "crowns":
            radii, light = np.sqrt(doubled_area) * 0.3, np.full(len(corners), 0.8)
        else:
            radii, light = np.zeros(len(corners)), 0.5 + 0.45 * (normals @ SUN) * np.sign(normals[:, 1]) / doubled_area
        yield from zip(corners[..., 1].max(1).tolist(), corners[..., ::2].tolist(),
                       (colours * light[:, None]).tolist(), radii.tolist())


def _things(pixels, meshes):
    surface = cairo.ImageSurface(cairo.FORMAT_ARGB32, pixels, pixels)
    context = cairo.Context(surface)
    context.scale(FINE, FINE)
    context.set_line_width(0.6 / FINE)  # closes the seams between triangles
    context.set_line_join(cairo.LINE_JOIN_BEVEL)
    for _, corners, colour, radius in sorted(_faces(meshes), key=lambda face: face[0]):
        context.set_source_rgb(*colour)
        if radius:
            context.arc(*(sum(axis) / 3 for axis in zip(*corners)), radius, 0, 2 * np.pi)
        else:
            for corner in corners:
                context.line_to(*corner)
            context.close_path()
            context.stroke_preserve()
        context.fill()
    return paint.from_cairo(surface)

"""Painting by numbers: shapes become distances to their edge, and rims, bevels, glows and shadows follow from those.

Images are float arrays (height, width, 4), colour multiplied by alpha. Light comes from the top left, everywhere.
"""

import struct
import subprocess
import zlib

import cairo
import numpy as np

LIGHT = np.array([-0.45, -0.78, 0.43])


def rgb(colour):
    """"#B89447" as three numbers from 0 to 1."""
    value = int(colour.lstrip("#"), 16)
    return np.array([(value >> shift & 255) / 255 for shift in (16, 8, 0)], np.float32)


def ramp(amount, *stops):
    """Colours along a scale: ramp(x, (0, "#000000"), (1, "#FFFFFF"))."""
    places = [place for place, _ in stops]
    colours = np.array([rgb(colour) for _, colour in stops])
    return np.stack([np.interp(amount, places, colours[:, channel]) for channel in range(3)], -1).astype(np.float32)


def smooth(low, high, value):
    amount = np.clip((value - low) / (high - low), 0, 1)
    return amount * amount * (3 - 2 * amount)


def blank(width, height):
    return np.zeros((round(height), round(width), 4), np.float32)


def over(image, colour, alpha):
    """Lays a colour (one, or one a pixel) over the image, as strongly as alpha says."""
    alpha = np.broadcast_to(np.asarray(alpha, np.float32), image.shape[:2])[..., None]
    colour = rgb(colour) if isinstance(colour, str) else colour
    image *= 1 - alpha
    image[..., :3] += colour * alpha
    image[..., 3:] += alpha


def place(image, part, x, y, alpha=1.0):
    """Lays another image over this one, its upper left corner at (x, y); what lies outside is cut off."""
    x, y = round(x), round(y)
    left, top = max(x, 0), max(y, 0)
    right, bottom = min(x + part.shape[1], image.shape[1]), min(y + part.shape[0], image.shape[0])
    if left >= right or top >= bottom:
        return
    part = part[top - y:bottom - y, left - x:right - x] * alpha
    area = image[top:bottom, left:right]
    area *= 1 - part[..., 3:]
    area += part


def add_light(image, colour, amount):
    """Brightens what is there, without covering more of the ground."""
    colour = rgb(colour) if isinstance(colour, str) else colour
    lit = image[..., :3] + colour * np.asarray(amount)[..., None] * image[..., 3:]
    image[..., :3] = np.minimum(lit, image[..., 3:])


def blur(values, radius):
    """Three box blurs: close to a bell curve of this radius."""
    size = max(int(radius), 0)
    if not size:
        return values
    for axis in (0, 1) * 3:
        pad = [(0, 0)] * values.ndim
        pad[axis] = (size + 1, size)
        total = np.moveaxis(np.cumsum(np.pad(values, pad, mode="edge"), axis, float), axis, 0)
        values = np.moveaxis((total[2 * size + 1:] - total[:-2 * size - 1]) / (2 * size + 1), 0, axis).astype(np.float32)
    return values


def mask(width, height, scale, draw):
    """What `draw(context)` covers, from 0 to 1. Paths are in units, `scale` pixels each."""
    surface = cairo.ImageSurface(cairo.FORMAT_A8, round(width * scale), round(height * scale))
    context = cairo.Context(surface)
    context.scale(scale, scale)
    draw(context)
    surface.flush()
    data = np.frombuffer(surface.get_data(), np.uint8).reshape(surface.get_height(), surface.get_stride())
    return data[:, :surface.get_width()] / np.float32(255)


def bounds(cover, margin):
    """The part of the image where there is something, to leave the rest alone."""
    slices = []
    for axis in (1, 0):
        used = np.flatnonzero(cover.any(axis))
        slices.append(slice(max(used[0] - margin, 0), used[-1] + 1 + margin) if used.size else slice(0, 1))
    return tuple(slices)


def _depth(inside, reach, beyond):
    """Distance of every pixel to the nearest one that is not inside, at most `reach`."""
    far = np.where(inside, np.float32(reach), np.float32(0))
    for step in range(1, reach):
        wide = np.pad(inside, ((0, 0), (step, step)), constant_values=beyond)
        far = np.where(wide[:, 2 * step:] & wide[:, :-2 * step], far, np.minimum(far, np.float32(step)))
    squares = np.pad(far * far, ((reach, reach), (0, 0)), constant_values=reach * reach if beyond else 0)
    rows, nearest = inside.shape[0], np.full(inside.shape, np.float32(reach * reach))
    for k in range(2 * reach + 1):
        np.minimum(nearest, squares[k:k + rows] + (k - reach) ** 2, out=nearest)
    return np.sqrt(nearest)


def distance(cover, reach):
    """Distance to the edge of a mask in pixels: positive inside, negative outside, up to `reach`."""
    inside = cover >= 0.5
    return _depth(inside, reach, False) - _depth(~inside, reach, True) + np.where(inside, np.float32(-0.5), np.float32(0.5))


def shade(height):
    """How much light a surface of this height catches: 0 turned away, about 0.43 flat, 1 facing the light."""
    down, right = np.gradient(height)
    slope = np.sqrt(down * down + right * right + 1)
    return np.clip((-right * LIGHT[0] - down * LIGHT[1] + LIGHT[2]) / slope, 0, 1)


def shrink(image, times):
    height, width = image.shape[0] // times, image.shape[1] // times
    cut = image[:height * times, :width * times]
    return cut.reshape(height, times, width, times, *image.shape[2:]).mean((1, 3))


def from_cairo(surface):
    surface.flush()
    data = np.frombuffer(surface.get_data(), np.uint8).reshape(surface.get_height(), -1, 4)[:, :surface.get_width()]
    return data[..., [2, 1, 0, 3]] / 255


def to_cairo(image):
    pixels = np.ascontiguousarray((np.clip(image, 0, 1) * 255 + 0.5).astype(np.uint8)[..., [2, 1, 0, 3]])
    return cairo.ImageSurface.create_for_data(pixels, cairo.FORMAT_ARGB32, image.shape[1], image.shape[0])


def _bleed(colour, alpha):
    """Gives invisible pixels the colour of their neighbours, or a filtered image has dark fringes."""
    known = (alpha > 0).astype(float)
    spread, weight = blur(colour * known[..., None], 2), blur(known, 2)[..., None]
    return np.where(known[..., None] > 0, colour, spread / np.maximum(weight, 1e-6))


def png_file(rows, filters, channels, effort):
    """A PNG file from rows of bytes, each of which has gone through its filter."""
    data = np.hstack([filters[:, None].astype(np.uint8), rows]).tobytes()
    header = struct.pack(">IIBBBBB", rows.shape[1] // channels, len(rows), 8, {3: 2, 4: 6}[channels], 0, 0, 0)
    file = b"\x89PNG\r\n\x1a\n"
    for kind, body in ((b"IHDR", header), (b"IDAT", zlib.compress(data, effort)), (b"IEND", b"")):
        file += struct.pack(">I", len(body)) + kind + body + struct.pack(">I", zlib.crc32(kind + body))
    return file


def png(image, effort=9):
    """The image as a PNG file; without an alpha channel when nothing shows through."""
    alpha = np.clip(image[..., 3], 0, 1)
    colour = image[..., :3] / np.maximum(alpha, 1e-6)[..., None]
    solid = alpha.min() > 0.998
    full = colour if solid else np.dstack([_bleed(colour, alpha), alpha])
    pixels = (np.clip(full, 0, 1) * 255 + 0.5).astype(np.uint8)
    above = np.vstack([np.zeros_like(pixels[:1]), pixels[:-1]])
    left = np.hstack([np.zeros_like(pixels[:, :1]), pixels[:, :-1]])
    choices = [pixels, pixels - left, pixels - above, pixels - ((left.astype(int) + above) // 2).astype(np.uint8)]
    cost = [np.abs(choice.view(np.int8).astype(int)).sum((1, 2)) for choice in choices]
    best = np.argmin(cost, 0)
    height = len(pixels)
    rows = np.stack([choice.reshape(height, -1) for choice in choices])[best, np.arange(height)]
    return png_file(rows, best, pixels.shape[2], effort)


def jpeg(image, quality=3):
    """For paintings: a tenth of the size of a PNG. Quality: 2 very fine, 5 fine."""
    height, width = image.shape[:2]
    pixels = (np.clip(image[..., :3], 0, 1) * 255 + 0.5).astype(np.uint8).tobytes()
    command = (f"ffmpeg -v error -f rawvideo -pix_fmt rgb24 -s {width}x{height} -i - "
               f"-pix_fmt yuvj444p -q:v {quality} -f mjpeg -flags +bitexact -")
    return subprocess.run(command.split(), input=pixels, stdout=subprocess.PIPE, check=True).stdout

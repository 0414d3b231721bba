"""What stands over and behind a map: a painted dome with clouds, and the far hills, islands and sea at its foot.

Places on it are degrees: azimuths run from north (+z) over east, elevations up from the horizon. The camera looks down
a little, so the player mostly sees the first ten degrees. The texture has its finest pixels there. It goes round twice.
"""

import numpy as np

from gen.drawing import paint, scenery
from gen.drawing.paint import ramp, smooth
from gen.kit.glb import Glb, grid_triangles, joined
from gen.land import textures

SUN = 150  # the azimuth of the client's sun
SUNK = 2.8  # degrees: the ground ends in the fog before it reaches the true horizon
WIDTH, HEIGHT, ROUND = 2048, 512, 180  # of the texture: pixels, pixels, degrees
PLAIN = 16  # white rows at the texture's foot, for what only has the colours of its vertices
HORIZON = 0.99 - PLAIN / HEIGHT  # its place in the texture, from 0 at the top to 1
SPAN = 0.94  # of the texture, from there up to the zenith
RINGS = (-90, -8, -4, -2, -1, 0, 0.7, 1.5, 2.5, 4, 6, 8, 11, 15, 20, 27, 36, 48, 64, 90)
LIGHT = np.array((-0.45, 0.75, 0.48))  # on the clouds
NOWHERE = -1e9

# The sky's colours by elevation, the clouds' by how much light they get, how many clouds there are, and the colours
# into which the land fades away from the sun and towards it.
HARBOUR = {
    "seed": 7,
    "sky": ((0, "#FBE6CC"), (1.5, "#F2E4D8"), (4, "#C4DEEA"), (9, "#8CC3EA"), (20, "#5DA2DE"), (45, "#3C7CC4"),
            (90, "#2E62AA")),
    "clouds": ((0, "#8FA3C8"), (0.35, "#C3C9DE"), (0.6, "#F6E6DC"), (1, "#FFFCF2")),
    "cover": 1,
    "haze": ("#A6C4D4", "#B9CAD2"),
}
RING = {
    "seed": 5,
    "sky": ((0, "#FFE0A4"), (3, "#FBD3A0"), (8, "#E6BFA8"), (18, "#AEB2C8"), (40, "#6F8EBE"), (90, "#48689C")),
    "clouds": ((0, "#9A8098"), (0.4, "#D9A798"), (0.7, "#FFD7A0"), (1, "#FFF6DC")),
    "cover": 0.8,
    "haze": ("#C6B49E", "#E6C28C"),
}
DUSK = {
    "seed": 9,
    "sky": ((0, "#F4BCB0"), (3, "#D89CB0"), (8, "#A084B8"), (18, "#6C66A6"), (40, "#424C88"), (90, "#2A3260")),
    "clouds": ((0, "#4C4678"), (0.4, "#806CA0"), (0.7, "#CC94AE"), (1, "#F8CABC")),
    "cover": 1,
    "haze": ("#8C84AC", "#BC9CAC"),
}
ECHO = {
    "seed": 3,
    "sky": ((0, "#DCF2DC"), (3, "#B8E0D4"), (8, "#88C0C4"), (18, "#5A94A8"), (40, "#3C6A8C"), (90, "#284A6C")),
    "clouds": ((0, "#5C8490"), (0.4, "#8CB4B4"), (0.7, "#C8E4D8"), (1, "#F8FFF0")),
    "cover": 1.2,
    "haze": ("#8CB0AC", "#B4CCB8"),
}
PASS = {
    "seed": 5,
    "sky": ((0, "#F8B880"), (3, "#E89C78"), (8, "#BC8080"), (18, "#80708C"), (40, "#565878"), (90, "#3A4060")),
    "clouds": ((0, "#4E4660"), (0.4, "#8A6474"), (0.7, "#E08C70"), (1, "#FFD0A0")),
    "cover": 1.5,
    "haze": ("#8C8090", "#C09084"),
}


def _row(elevation):
    """Where the texture has this elevation."""
    return HORIZON - SPAN * np.sqrt(np.clip(elevation, 0, 90) / 90)


def _elevation(row):
    return 90 * (np.clip(HORIZON - row, 0, 1) / SPAN) ** 2


class _Painting:
    """The dome's texture. A cloud is a heap of round puffs on a flat foot, given by its azimuth, elevation, width and
    height."""

    def __init__(self, mood):
        self.mood, self.seed, self.dice = mood, mood["seed"], np.random.default_rng(mood["seed"])
        self.up = _elevation((np.arange(HEIGHT) + 0.5) / HEIGHT)
        self.east = (np.arange(WIDTH) + 0.5) * ROUND / WIDTH
        self.image = np.repeat(ramp(self.up, *mood["sky"])[:, None], WIDTH, 1)
        self.rough_east, self.rough_up = self._billows(1), self._billows(3)

    def _spots(self, number, *across):
        return np.tile(textures.noise(self.seed * 9 + number, *across), (1, WIDTH // textures.SIZE))

    def _billows(self, number):
        """From -1 to 1, of the same size everywhere in the sky; its grid of 256 cells goes once round the texture."""
        across, down = self.east[None] * 256 / ROUND, self.up[:, None] * 1.6
        return 2 * scenery.noise(self.seed * 9 + number, across, down, 4, 0.6) - 1

    def veil(self):
        """Thin streaks high up."""
        streaks = self._spots(5, 2, 14) + 0.5 * self._spots(6, 3)
        cover = 0.4 * smooth(0, 3, paint.blur(streaks, 3)) * smooth(7, 22, self.up)[:, None]
        self.image += (paint.rgb(self.mood["clouds"][-1][1]) - self.image) * cover[..., None]

    def clouds(self):
        """The far ones lie low and close together."""
        dice, cover, clouds = self.dice, self.mood["cover"], []
        for low, high, wide, count in ((0.6, 1.8, (14, 30), 11), (4.5, 8, (14, 30), 7), (13, 24, (24, 46), 5),
                                       (34, 50, (40, 60), 3)):
            for number in range(round(count * cover)):
                across = dice.uniform(*wide)
                azimuth = (number + dice.uniform(-0.3, 0.3)) * ROUND / round(count * cover)
                clouds.append((azimuth, dice.uniform(low, high), across, across * dice.uniform(0.16, 0.3)))
        for cloud in sorted(clouds, key=lambda cloud: -cloud[1]):
            self._cloud(*cloud)

    def _cloud(self, azimuth, foot, wide, high):
        rows = np.flatnonzero((self.up > foot - 0.12 * high) & (self.up < foot + 1.7 * high))
        x = (self.east - azimuth + ROUND / 2) % ROUND - ROUND / 2
        columns = np.flatnonzero(np.abs(x) < wide * 0.75)
        area, above = np.ix_(rows, columns), self.up[rows, None] - foot
        rough = self.rough_up[area]
        y = above + 0.7 * high ** 0.5 * rough
        there, light = self._puffs(x[None, columns] + 0.9 * high ** 0.5 * self.rough_east[area], y, wide, high)
        soft = paint.blur(there, 1) * smooth(-0.05 * high, 0.25 * high, above + 0.25 * high * rough)
        light = 0.1 + 0.5 * paint.blur(light, 2) + 0.42 * np.clip(y / high, 0, 1)
        self.image[area] += (ramp(light, *self.mood["clouds"]) - self.image[area]) * (soft * 0.96)[..., None]

    def _puffs(self, x, y, wide, high):
        """For each place in a cloud whether a puff is there, and how the nearest one faces the light."""
        dice, depth, light = self.dice, np.full(x.shape, NOWHERE), np.zeros(x.shape)
        for _ in range(46):
            along = dice.normal(0, 0.2)
            radius = high * dice.uniform(0.16, 0.42) * (1 - 1.4 * abs(along))
            if radius < 0.05 * high:
                continue
            crown = high * np.exp(-(along / 0.2) ** 2) * dice.uniform(0, 1)
            dx, dy = (x - along * wide) / radius, (y - crown) / radius
            inside = 1 - dx ** 2 - dy ** 2
            bulge = np.sqrt(np.maximum(inside, 0))
            front = np.where(inside > 0, radius * bulge + 0.3 * high * dice.random(), NOWHERE)
            nearer = front > depth
            depth = np.where(nearer, front, depth)
            light = np.where(nearer, dx * LIGHT[0] + dy * LIGHT[1] + bulge * LIGHT[2], light)
        return (depth > NOWHERE).astype(np.float32), light

    def finish(self):
        self.image[-PLAIN:] = 1
        return np.dstack([self.image, np.ones((HEIGHT, WIDTH))])


def paint_dome(mood):
    painting = _Painting(mood)
    painting.veil()
    painting.clouds()
    return painting.finish()


class _Dome:
    def __init__(self):
        self.sheets = []

    def sheet(self, azimuths, elevations, colours, clear, painted=False):
        """Rows of points from the lowest up; `clear` is how little of each is haze."""
        azimuths, elevations = np.broadcast_arrays(np.asarray(azimuths, float), np.asarray(elevations, float))
        shape = azimuths.shape
        east, up = np.radians(azimuths - SUN), np.radians(elevations - SUNK * (1 - np.abs(elevations) / 90))
        points = np.stack([np.cos(up) * np.sin(east), np.sin(up), np.cos(up) * np.cos(east)], -1) * 10
        plain = np.full(shape, 1 - PLAIN / HEIGHT / 2)
        uvs = np.stack([azimuths / ROUND, _row(elevations) if painted else plain], -1)
        colours = np.dstack([np.broadcast_to(colours, (*shape, 3)), np.broadcast_to(clear, shape)])
        self.sheets.append({"points": points.reshape(-1, 3), "uvs": uvs.reshape(-1, 2),
                            "colours": colours.reshape(-1, 4), "triangles": grid_triangles(*shape)})

    def ridge(self, seed, start, end, high, colour, lit, clear, rough=9, foot=0.1):
        """Hills whose flanks turn towards the sun or away from it. They sink into the haze at their foot and ends."""
        east = np.arange(start, end + 0.1, 0.8)
        tall = np.zeros(len(east))
        dice = np.random.default_rng(seed)
        for octave in range(4):
            knots = dice.random(int((end - start) * 2 ** octave / rough) + 3)
            tall += np.interp((east - start) * 2 ** octave / rough, np.arange(len(knots)), knots) * 0.5 ** octave
        tall = high * np.clip((tall - 0.5) / 0.9, 0.1, 1.3)
        if end - start < 360:
            tall *= smooth(start, start + 12, east) * smooth(end, end - 12, east)
        slope = np.gradient(np.convolve(np.pad(tall, 2, mode="edge"), np.ones(5) / 5, "valid"), east) / high
        facing = smooth(-0.12, 0.12, slope)[:, None] * np.array((0.4, 0.6, 0.8, 1))[:, None, None]
        tones = paint.rgb(colour) * (1 - facing) + paint.rgb(lit) * facing
        flank = np.array((0, 0.35, 0.7, 1))[:, None]
        self.sheet(east - 2.5 * (1 - flank) * tall / high, flank * tall, tones,
                   (foot + (1 - foot) * flank ** 0.7) * clear)

    def ship(self, east, high):
        self.sheet([[east - 0.4 * high, east + 0.4 * high], [east - 0.6 * high, east + 0.55 * high]],
                   np.array([[0], [0.14]]) * high, paint.rgb("#6C7C8C"), 0.9)
        self.sheet([[east - 0.4 * high, east + 0.34 * high], [east - 0.06 * high, east]], np.array([[0.2], [1]]) * high,
                   paint.rgb("#FFF6E8"), 0.95)

    def castle(self, east, foot, size):
        for along, wide, high in ((0, 3, 0.7), (-1.5, 0.5, 1.3), (-0.5, 0.7, 2.1), (0.4, 0.5, 1.5), (1.5, 0.55, 1.2)):
            sides = east + size * (along + np.array((-0.5, 0.5)) * wide)
            self.sheet(sides, np.array([[foot], [foot + high * size]]), paint.rgb("#9CB0C4"), 0.75)
            if wide < 1:
                eaves = sides + (-0.1 * size, 0.1 * size)
                self.sheet([eaves, [sides.mean()] * 2], [[foot + high * size] * 2, [foot + (high + 0.9) * size] * 2],
                           paint.rgb("#B8A0AC"), 0.75)


def _coast(dome):
    """Open sea with islands in the north, mountains all round the valley."""
    east = np.linspace(-110, 110, 56)
    ends = smooth(110, 80, np.abs(east))
    dome.sheet(east, np.array([[-3], [-1.5], [-0.5], [0]]), paint.rgb("#86B4C8"),
               np.array([[0], [0.35], [0.7], [0.8]]) * ends)
    dome.ridge(3, -62, -18, 3, "#A4BCD2", "#CCD4DC", 0.8, foot=0.8)
    dome.ridge(4, 10, 64, 3.8, "#A4BCD2", "#CCD4DC", 0.8, foot=0.8)
    dome.castle(23, 0.5, 0.55)
    dome.ridge(5, 12, 46, 1.3, "#86AABA", "#AEC2BC", 0.8, 6, 0.8)
    for east, high in ((-19, 0.9), (-13, 1.3), (4.5, 0.8), (38, 1)):
        dome.ship(east, high)
    dome.ridge(1, 60, 300, 9, "#A6BCD8", "#D6D8DE", 0.85, 12)
    dome.ridge(2, 70, 290, 4.8, "#88AAC0", "#B4C6C4", 0.85)


def _highlands(dome):
    dome.ridge(11, 0, 360, 11, "#B49CB4", "#F4CCA8", 0.8, 14)
    dome.ridge(12, 0, 360, 7, "#9090A4", "#DDB494", 0.8)


def _badlands(dome):
    dome.ridge(21, 0, 360, 8.5, "#A0808C", "#E8A488", 0.85, 8)
    dome.ridge(22, 0, 360, 4, "#745A74", "#C07C70", 0.9, 6)


SKIES = {"rezaded": (HARBOUR, _coast), "arena": (RING, _highlands), "duskvault": (DUSK, _highlands),
         "echoroom": (ECHO, _highlands), "war_a": (PASS, _badlands)}


def write(out, folder, name):
    """The node of this map's sky."""
    mood, land = SKIES[name]
    dome = _Dome()
    rings = np.array(RINGS, float)[:, None]
    dome.sheet(np.linspace(0, 360, 49), rings, 1, np.interp(rings, (0, 0.7, 2.5, 6), (0, 0.5, 0.9, 1)), True)
    land(dome)
    glb = Glb()
    glb.node("sky", mesh=glb.mesh("sky", joined(dome.sheets)))
    out.asset(f"{folder}/sky.glb", glb.bytes())
    out.asset(f"{folder}/sky_painting.jpg", paint.jpeg(paint_dome(mood), 2))
    out.asset(f"{folder}/sky_paint.mat", {"shader": "Qel/Sky", "queue": 2900,  # after all that is solid
                                          "values": {"_MainTex": f"{folder}/sky_painting"}})
    haze, sunward = (paint.rgb(colour).round(3).tolist() for colour in mood["haze"])
    component = {"type": "Sky", "mesh": f"{folder}/sky", "materials": [f"{folder}/sky_paint"], "lightMapped": True,
                 "haze": haze, "sunwardHaze": sunward}
    return {"name": "Sky", "rot": [0, SUN, 0], "components": [component]}

"""Two closed places of the size of the Old Ring: the Dusk Vault, where it never gets light, and the Echo Rooms."""

import numpy as np

from gen.land import fields, landmarks, masonry, plants, props, textures
from gen.land.ground import EARTH, PAVING, ROCK, circle, outside
from gen.land.model import Model
from gen.land.site import Site

MIDDLE = (128, 128)
FLOOR, RIM = 21, 40  # radii
VAULT_GROUND = {"grass": ("#3A3A48", "#6C6A7C", "#A09CAC"), "earth": ("#3C3444", "#6E6070", "#A090A0"),
                "paving": textures.flagstones}
ECHO_GROUND = {"grass": ("#28503C", "#5A9068", "#A0CC90"), "earth": ("#44483C", "#7C8068", "#B0B494")}


def _chamber(name, zone, high, seed, leaves):
    site = Site(name, zone, 256)
    site.leaves = leaves
    site.reserve(site.gates[0]["x"], site.gates[0]["z"], 4)
    site.ground.mountains(outside(circle(*MIDDLE, RIM - 6)), high, seed)
    site.ground.level(circle(*MIDDLE, FLOOR + 10), bank=8)
    site.ground.weather()
    site.keep_open(circle(*MIDDLE, FLOOR + 9))
    return site


def _finish(site, trees):
    fields.wilderness(site, circle(*MIDDLE, RIM), trees, 12, plants.GRASSES)
    site.barrier(*[np.add(MIDDLE, (RIM * np.cos(a), RIM * np.sin(a))) for a in np.linspace(0, 2 * np.pi, 25)], high=8)
    masonry.put_portals(site)
    return site


def _obelisk(colour):
    made = Model()
    made.box("stone", (0, -0.5, 0), (2.2, 1.3, 2.2), "#5E5A72", shade=(0.5, 1), solid=True)
    made.lathe("stone", (0, 0.8, 0), [(0.95, 0), (0.6, 5.4), (0, 6.4)], "#7C7896", 4)
    return made.add(landmarks.crystal(1.5, colour, 2), (0, 0, 1.9))


def vault():
    site = _chamber("duskvault", 85, 24, 13, (0.8, 0.62, 1.15))
    ground = site.ground
    ground.paint(PAVING, ground.cover(circle(*MIDDLE, FLOOR + 4), 1, 1))
    for radius in (14, 20):
        ground.stain("#8C80B8", ground.cover(lambda x, z: np.abs(circle(*MIDDLE, radius)(x, z)) - 0.6, 0.3, 0))
    ground.stain("#A8A0D0", np.ones_like(ground.tint[..., 0]))
    site.put_named("Star", landmarks.inlay("#B89CF0", "#4C3C80", "#8C84A8"), *MIDDLE)
    site.put(landmarks.mausoleum(), 128, 128 + FLOOR + 9, 180, scale=0.75, room=9)
    fields.ring(site, [_obelisk("#B88CFF")], MIDDLE, FLOOR + 4, 12, 1, 30, 360)
    fields.ring(site, [masonry.arch(3.5, 3, colour="#7C7896"), plants.SNAGS[0], plants.boulder(2, (1, 3, 0.8), "#5C5870")],
                MIDDLE, FLOOR + 7, 15, 1, 35, 325)
    fields.ring(site, [props.brazier()], MIDDLE, 17, 6, 1.2, 30, 390)
    return _finish(site, [plants.SNAGS])


def echo():
    site = _chamber("echoroom", 81, 20, 17, (0.72, 1, 1))
    ground = site.ground
    ground.paint(EARTH, 0.8 * ground.cover(circle(*MIDDLE, FLOOR - 3), 5, 6))
    ground.paint(ROCK, ground.cover(circle(128, 128 + FLOOR + 7, 8), 2, 4))
    site.put_named("Star", landmarks.inlay("#B4F0E0", "#3C7C74", "#90A8A0"), *MIDDLE)
    site.put(landmarks.monolith(), 128, 128 + FLOOR + 7, 180, room=7)
    stones = [plants.boulder(seed, (1.3, 4.4 + seed * 0.7, 0.9), "#8C989A") for seed in range(3)]
    fields.ring(site, stones, MIDDLE, FLOOR + 1, 16, 1, 24, 336)
    fields.ring(site, [landmarks.crystal(2.2, "#5CE8D8", seed) for seed in range(3)], MIDDLE, FLOOR + 4, 9, 1, 40, 360)
    return _finish(site, [plants.PINES, plants.OAKS])

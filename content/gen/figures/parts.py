"""Suits as the client's files: one model for each race and each part of the body."""

from gen.figures.figure import Figure
from gen.figures.people import PEOPLE, RACES
from gen.kit.glb import Glb

COARSER = 0.7  # than the clothes that heroes wear in the hall
ALSO_WORN_BY = {"ka_at": (6,), "el_rm": (14,)}  # races that nobody can choose and that the client gives these bodies


def tailor(suit, family, number):
    """(stem, number of the part, mesh, texture) for all races. The client adds the race to the suit's number."""
    for name, race in RACES.items():
        figure = Figure(PEOPLE[name].build, PEOPLE[name].face)
        for part, skin in suit(figure).items():
            for patch in skin.patches:
                patch.detail *= COARSER
            mesh, _, texture = skin.finish(figure.body)
            for wearer in (race, *ALSO_WORN_BY.get(name, ())):
                yield f"{family}_{number + wearer:04}_{part}_0", part, mesh, texture


def item_model(stem, mesh, texture):
    """It has weights but no joints: the client gives it those of the body."""
    glb = Glb()
    glb.node(stem, mesh=glb.paint(glb.mesh(stem, mesh), texture))
    return glb.bytes()

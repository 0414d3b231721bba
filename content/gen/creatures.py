"""The looks of beasts and of things that stand in the world as if they were somebody."""

from gen.figures import puppet
from gen.figures.creatures import boar, dummy, golem, machine, toad, tower, wolf

LOOKS = {4003: tower, 4007: machine, 4101: toad, 4102: boar, 4103: wolf, 4104: golem, 4105: dummy}


def make(out):
    for look, creature in LOOKS.items():
        model = puppet.file(creature.build(), creature.MOVES, shadow=True, stiff=creature is tower)
        out.asset(f"Assets/Nodes/Chr/{look}.glb", model)

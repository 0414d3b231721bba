"""The Festival Coat, for every race."""

from gen.figures import parts, suits


def make(out):
    for stem, _, mesh, texture in parts.tailor(suits.festival_coat, 1, 3004):
        out.asset(f"Assets/Nodes/Item/{stem}.glb", parts.item_model(stem, mesh, texture))

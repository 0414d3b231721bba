"""The three maps. Who stands where, and the gates, come from the same files in world/ that the servers read."""

from gen.land import arena, border, export, materials, rezaded, textures

INPUTS = ["things/npcs.tsv"]


def make(out):
    layers = textures.ground_layers()
    materials.write(out, layers)
    export.write_scene(out, rezaded.build(), layers)
    export.write_scene(out, border.build(), layers)
    export.write_template(out, arena.build(), layers)

"""The maps. Who stands where, and the gates, come from the same files in world/ that the servers read."""

from gen.drawing import paint
from gen.land import arena, border, export, grounds, materials, rezaded, textures

INPUTS = ["things/npcs.tsv", "things/maps.tsv", "things/zones.tsv"]


def make(out):
    layers = textures.ground_layers()
    materials.write(out, layers)
    export.write_scene(out, rezaded.build(), layers)
    export.write_scene(out, border.build(), layers)
    ring = arena.build()
    root = export.write_template(out, ring, layers)
    images = export.draw(ring, layers)
    window = {"terrain_color_lit.jpg": paint.jpeg(grounds.north_up(images["terrain_color_lit"]))}
    dusk = images["tint"] * paint.rgb("#A89CD8")
    export.write_twin(out, "duskvault", ring, root, colorTexture="ground.jpg", detailTexture="grain.png", images=window | {
        "ground.jpg": paint.jpeg(grounds.colour_map(ring.ground, layers, dusk)), "grain.png": paint.png(textures.grain())})
    below, above = grounds.tile_maps(ring.ground)
    export.write_twin(out, "echoroom", ring, root, colorTexture="tint.jpg", images=window | {
        "tint.jpg": paint.jpeg(grounds.north_up(images["tint"])), "QelMix/atlas1.png": paint.png(grounds.tile_atlas(layers)),
        "QelMix/tilemap.png": paint.png(below), "QelMix/tilemap2.png": paint.png(above)})

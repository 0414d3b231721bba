"""The maps. Who stands where, and the gates, come from the same files in world/ that the servers read."""

from gen.drawing import paint
from gen.land import arena, border, chambers, export, grounds, materials, rezaded, textures

INPUTS = ["things/npcs.tsv", "things/maps.tsv", "things/zones.tsv"]


def make(out):
    materials.write(out)
    export.write_scene(out, rezaded.build(), textures.ground_layers())
    export.write_scene(out, border.build(), textures.ground_layers(**border.GROUND))
    export.write_template(out, arena.build(), textures.ground_layers(**arena.GROUND))
    _vault(out)
    _echo(out)


def _vault(out):
    """Its ground is one image with a grain."""
    site, layers = chambers.vault(), textures.ground_layers(**chambers.VAULT_GROUND)
    ground = grounds.colour_map(site.ground, layers, export.draw(site, layers)["tint"])
    export.write_painted_template(out, site, layers, colorTexture="ground.jpg", detailTexture="grain.png", images={
        "ground.jpg": paint.jpeg(ground), "grain.png": paint.png(textures.grain())})


def _echo(out):
    """Its ground is put together from tiles."""
    site, layers = chambers.echo(), textures.ground_layers(**chambers.ECHO_GROUND)
    below, above = grounds.tile_maps(site.ground)
    tint = grounds.north_up(export.draw(site, layers)["tint"])
    export.write_painted_template(out, site, layers, colorTexture="tint.jpg", images={
        "tint.jpg": paint.jpeg(tint), "QelMix/atlas1.png": paint.png(grounds.tile_atlas(layers)),
        "QelMix/tilemap.png": paint.png(below), "QelMix/tilemap2.png": paint.png(above)})

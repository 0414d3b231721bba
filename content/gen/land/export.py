"""Writes a map as the client reads it: its scene or template, its meshes, its terrain and its data files."""

import numpy as np

from gen.drawing import paint
from gen.kit.glb import Glb, joined
from gen.kit.source import things
from gen.land import chart, grounds, light, materials, sky
from gen.land.ground import STEP, WATER
from gen.land.model import SOLID, Model

MAP_LAYER = 8
LOWEST, HEIGHT_RANGE = -8, 64
WARP_GATE = 5
PORTAL = "obj_portal"


def write_scene(out, site, layers):
    out.asset(f"Assets/Zones/{site.name}.scene", {"roots": [_write(out, site, layers, colliders=True)]})


def write_template(out, site, layers):
    """Such a map takes its collision from the collision file."""
    out.asset(f"Maps/{site.name}/MapRoot.prefab", _write(out, site, layers, colliders=False))


def write_painted_template(out, site, layers, images, **terrain):
    """The client makes the ground's material from these images and the terrain's data."""
    site.painted = terrain | {"terrainMode": "tct_colormap"}
    write_template(out, site, layers)
    for file, image in images.items():
        out.asset(f"Maps/{site.name}/{file}", image)


def draw(site, layers):
    """The tint that light and dirt give the ground, and the whole map from above; once for each site."""
    if not site.images:
        meshes = site.meshes()
        tint = light.bake(site.ground, meshes)
        site.images = {"tint": tint, "terrain_color_lit": chart.draw(site.ground, layers, tint, meshes)}
    return site.images


def _write(out, site, layers, colliders):
    folder = f"Maps/{site.name}"

    def node(name, model, file, baked=True):
        children = [_mesh_node(out, f"{folder}/meshes/{file}_{material}", material, mesh, baked)
                    for material, mesh in model.meshes().items() if colliders or material != SOLID]
        return {"name": name, "children": children + [materials.emitter(*emitter) for emitter in model.emitters]}

    children = [_terrain(out, folder, site, layers), sky.write(out, folder, site.name)]
    children += [node(f"Square_{x}_{z}", model, f"{x}_{z}") for (x, z), model in sorted(site.squares.items())]
    children += [node(name, model, f"object{number}", baked=False) | {"pos": place.round(3).tolist(),
                                                                      "rot": [0, yaw, 0]}
                 for number, (name, model, place, yaw) in enumerate(site.objects)]
    children += [node("Sea", _water(site.ground, area), f"sea{number}") for number, area in enumerate(site.waters)]
    for name, data in _data_files(site).items():
        out.asset(f"{folder}/{name}.json", data)
    return {"name": site.name, "children": children}


def _mesh_node(out, path, material, mesh, baked):
    """What is baked neither casts nor takes shadows at run time."""
    if material == SOLID:
        mesh = {name: mesh[name] for name in ("points", "triangles")}
        component = {"type": "MeshCollider", "mesh": path}
    else:
        colours = np.ones((len(mesh["points"]), 4))
        if material == "sea":
            colours[:, 3] = mesh["colours"][:, 0]
        else:
            colours[:, :3] = mesh["colours"]
        mesh = mesh | {"colours": colours}
        component = {"type": "MeshRenderer", "mesh": path, "materials": [materials.path(material)],
                     "lightMapped": baked}
    glb = Glb()
    glb.node(material, mesh=glb.mesh(material, mesh))
    out.asset(f"{path}.glb", glb.bytes())
    return {"name": material, "layer": MAP_LAYER if material == SOLID else 0, "components": [component]}


def _water(ground, area):
    """Squares of water wherever the area's ground is low. Their shade stands for their opacity."""
    side = 2 * STEP
    x, z = np.meshgrid(*[np.arange(0, ground.size, side)] * 2)
    x, z = x.reshape(-1, 1) + (0, 0, side, side), z.reshape(-1, 1) + (0, side, side, 0)
    depth = WATER - ground.height(x, z)
    wet = (depth.max(1) > -0.5) & (area(x, z).min(1) < 0)
    corners = np.stack([x, np.full(x.shape, WATER), z], -1)[wet]
    water = Model()
    water.quads("sea", corners, shade=paint.smooth(-0.8, 0.8, depth[wet]), uvs=corners[..., ::2] / 16)
    return water


def _terrain(out, folder, site, layers):
    ground = site.ground
    heights = np.clip((ground.heights - LOWEST) / HEIGHT_RANGE, 0, 1)
    out.asset(f"{folder}/heights.bytes", np.round(heights * 65535).astype("<u2").tobytes())
    images = {name: paint.jpeg(grounds.north_up(colours)) for name, colours in draw(site, layers).items()}
    out.asset(f"{folder}/terrain_color_lit.jpg", images["terrain_color_lit"])
    terrain = {"type": "Terrain", "heights": f"{folder}/heights", "size": [ground.size, HEIGHT_RANGE, ground.size]}
    if not site.painted:
        out.asset(f"{folder}/weights.png", _channels_png(np.moveaxis(ground.weights[1:], 0, -1)[::-1]))
        out.asset(f"{folder}/tint.jpg", images["tint"])
        materials.write_terrain(out, folder, layers)
        terrain["material"] = f"{folder}/Ground"
    return {"name": "Terrain", "pos": [0, LOWEST, 0], "layer": MAP_LAYER,
            "components": [terrain, {"type": "TerrainCollider"}]}


def _channels_png(values):
    """Four channels that have nothing to do with each other: the last one is no opacity."""
    rows = (np.round(values.clip(0, 1) * 15) * 17).astype(np.uint8).reshape(len(values), -1)
    return paint.png_file(rows, np.zeros(len(rows)), 4, 6)


def _zones_on(map_name):
    """All zones on a map share its gates. Where these lead to differs."""
    looks = [row["id"] for row in things("maps") if row["map"] == map_name]
    return [row.int("id") for row in things("zones") if row["look"] in looks]


def _data_files(site):
    size = site.ground.size
    terrain = {"mapSize": size // 4 + 1, "unitDistance": 4, "terrainSizeMeters": size, "minHeight": LOWEST,
               "colorTexture": "terrain_color_lit.jpg", "terrainMode": "layers"} | site.painted
    events = [{"zoneId": zone, "belong": 0, "index": gate["gate"], "type": WARP_GATE, "controlNpcId": 0,
               "status": 1, **_where(site, gate), "name": gate["name"], "shape": PORTAL} for zone in _zones_on(site.name) for gate in site.gates]
    spawns = _spawns(site)
    return {"terrain": terrain, "summary": {"mapId": site.name, "terrainSizeMeters": size},
            "collision": _collision(site),
            "object_events": {"mapId": site.name, "eventCount": len(events), "events": events},
            "spawns": {"zoneId": site.zone, "mapId": site.name, "spawnCount": len(spawns), "spawns": spawns}}


def _where(site, row):
    return dict(zip("xyz", site.place(row["x"], row["z"]).round(2).tolist()))


def _spawns(site):
    npcs = {row.int("id"): row for row in things("npcs")}
    spawns = []
    for number, post in enumerate(site.posts):
        npc = npcs[post["npc"]]
        spawns.append({"npcId": post["npc"], "sPid": npc.int("look"), "name": npc["name"], "actType": 0,
                       "isMonster": npc["side"] != "friend", **_where(site, post), "yaw": post["facing"], "scale": 1,
                       "instance": number})
    return spawns


def _collision(site):
    models = [*site.squares.values(), *(Model().add(model, place, yaw) for _, model, place, yaw in site.objects)]
    solid = joined([model.meshes()[SOLID] for model in models if SOLID in model.meshes()])
    points, numbers = np.unique(solid["points"].round(2), axis=0, return_inverse=True)
    return {"mapWidth": site.ground.size, "mapLength": site.ground.size, "verts": points.ravel().tolist(),
            "tris": numbers.ravel()[solid["triangles"]].ravel().tolist()}

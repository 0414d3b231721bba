"""The client asks the built-in catalog whether a model exists, and then loads it from its pack."""


def finish(out, world):
    models = [name for name in world.names("gamedata_nodes") if name.endswith(".glb")]
    groups = [{"path": name, "assets": []} for name in models]
    out.app("QelContentCatalog.asset", {"type": "QelContentCatalog", "groups": groups})

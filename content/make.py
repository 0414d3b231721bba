#!/usr/bin/python3
"""Makes the sample world: content/make.py OUT [--only ui,items]

Every gen/AREA.py with `def make(out)` writes one area's files; `def finish(out, world)` runs after all of them and
sees what they made, and `def verify(world)` at the very end. An area runs again only when its source, a helper that it
imports from gen/, or a file named in its INPUTS (patterns below content/, such as "things/*.tsv") has changed.
"""

import argparse
import ast
import functools
import hashlib
import importlib
import json
import os
import sys
import time
import zipfile
from concurrent.futures import ProcessPoolExecutor
from pathlib import Path

os.environ.setdefault("OPENBLAS_NUM_THREADS", "1")  # the areas run side by side, so more threads only get in the way
sys.path.insert(0, str(Path(__file__).resolve().parent))
from gen.kit.packs import APP, PACKS, SERVER, Out, sha256, zip_bytes
from gen.kit.source import ROOT, ContentError


@functools.cache
def parse(file):
    return ast.parse(file.read_text("utf-8"), str(file))


class Area:
    """What can be known of gen/NAME.py without running it: its functions, its inputs and their common hash."""

    def __init__(self, name):
        self.name = name
        sources, self.inputs = {}, []
        self._read(ROOT / "gen" / f"{name}.py", sources)
        tree = next(iter(sources.values()))
        functions = {node.name for node in tree.body if isinstance(node, ast.FunctionDef)}
        self.makes, self.finishes, self.verifies = (name in functions for name in ("make", "finish", "verify"))
        files = set(sources) | {ROOT / "gen/kit/packs.py", *(f for p in self.inputs for f in ROOT.glob(p) if f.is_file())}
        digest = hashlib.sha256()
        for file in sorted(files):
            data = file.read_bytes()
            digest.update(f"{file.relative_to(ROOT)} {len(data)}\n".encode() + data)
        self.key = digest.hexdigest()

    def _read(self, file, sources):
        if file in sources or not file.is_file():
            return
        sources[file] = tree = parse(file)
        for node in ast.walk(tree):
            if isinstance(node, ast.Assign) and getattr(node.targets[0], "id", "") == "INPUTS":
                self.inputs += ast.literal_eval(node.value)
            names = []
            if isinstance(node, ast.Import):
                names = [alias.name for alias in node.names]
            elif isinstance(node, ast.ImportFrom) and node.module:
                names = [node.module] + [f"{node.module}.{alias.name}" for alias in node.names]
            for name in names:
                if name.startswith("gen."):
                    self._read(ROOT / (name.replace(".", "/") + ".py"), sources)


class World:
    """All that the areas have made, for what can only be told at the end: catalogs and the cross-check."""

    def __init__(self):
        self.files, self._owners = {}, {}  # (pack, name) -> bytes; folded -> area

    def add(self, area, files):
        for (pack, name), data in files.items():
            other = self._owners.setdefault((pack, name.lower()), area)
            if other != area:
                raise ContentError(f"gen/{area}.py", f"'{name}' is also made by gen/{other}.py")
            self.files[pack, name] = data

    def names(self, pack):
        return sorted(name for where, name in self.files if where == pack)


def write(path, data):
    """Replaces the file in one step: a running client keeps reading the old one."""
    path.parent.mkdir(parents=True, exist_ok=True)
    if path.is_file() and path.read_bytes() == data:
        return
    fresh = path.with_name(path.name + ".new")
    fresh.write_bytes(data)
    os.replace(fresh, path)


class Store:
    """The made files of each area, kept beside the key of what they were made from."""

    def __init__(self, folder):
        self.folder = folder

    def has(self, area):
        key = self.folder / f"{area.name}.key"
        return key.is_file() and key.read_text() == area.key

    def has_some(self, area):
        return (self.folder / f"{area.name}.zip").is_file()

    def make(self, area):
        out = Out(area.name)
        importlib.import_module(f"gen.{area.name}").make(out)
        files = {f"{pack}:{name}": data for (pack, name), data in out.files.items()}
        write(self.folder / f"{area.name}.zip", zip_bytes(files))
        write(self.folder / f"{area.name}.key", area.key.encode())

    def load(self, area):
        with zipfile.ZipFile(self.folder / f"{area.name}.zip") as archive:
            return {tuple(name.split(":", 1)): archive.read(name) for name in archive.namelist()}


def assemble(areas, store):
    """Everything that the areas have made, the last ones included; returns it with whether all of it is up to date."""
    world = World()
    for area in areas:
        if area.makes:
            world.add(area.name, store.load(area))
    for area in areas:
        if area.finishes:
            last = Out(area.name)
            importlib.import_module(f"gen.{area.name}").finish(last, world)
            world.add(area.name, last.files)
    current = all(store.has(area) for area in areas if area.makes)
    for area in areas:
        if area.verifies and current:  # after --only the rest may be old: its mistakes would be none
            importlib.import_module(f"gen.{area.name}").verify(world)
    return world, current


def write_world(out, world):
    """The servers' files, the application package, the packs, and the folder that the patch server serves."""
    packs = {pack: {} for pack in [SERVER, APP, *PACKS]}
    for (pack, name), data in world.files.items():
        packs[pack][name] = data
    for name, data in packs.pop(SERVER).items():
        write(out / SERVER / name, data)
    write(out / "app" / APP, zip_bytes(packs.pop(APP)))
    entries = []
    for pack, files in packs.items():
        data = zip_bytes(files)
        write(out / "packs" / pack, data)
        entries.append({"id": pack, "file": f"packs/{pack}", "bytes": len(data), "sha256": sha256(data)})
    patch = out / "patch"
    write(patch / "patch/android/manifest.json", json.dumps({"remoteBaseUrl": "", "packs": entries}, indent=1).encode())
    version = {"versionCode": 1, "minCode": 0, "versionName": "1.0", "url": "QelMobile.apk"}
    write(patch / "android-version.json", json.dumps(version, indent=1).encode())
    write(patch / "QelMobile.apk", zip_bytes({"README.txt": b"Stands in for the Android package.\n"}))
    if not (patch / "packs").is_symlink():
        (patch / "packs").symlink_to("../packs")


def make(out, only=()):
    """Returns the names of the areas that ran, or None when everything was up to date."""
    areas = [Area(file.stem) for file in sorted((ROOT / "gen").glob("*.py"))]
    makers = {area.name: area for area in areas if area.makes}
    if not makers.keys() >= set(only):
        raise ContentError("--only", f"the areas are {', '.join(makers)}")
    store, done = Store(out / "made"), out / "made/world.key"
    asked = [area for area in makers.values() if not only or area.name in only or not store.has_some(area)]
    stale = [area for area in asked if not store.has(area)]
    state = sha256(" ".join(f"{a.name}={a.key}" for a in areas).encode() + Path(__file__).read_bytes()).encode()
    if not stale and done.is_file() and done.read_bytes() == state:
        return None
    done.unlink(missing_ok=True)
    with ProcessPoolExecutor() as pool:
        list(pool.map(store.make, stale))
    world, current = assemble(areas, store)
    write_world(out, world)
    if current:
        write(done, state)
    return [area.name for area in stale]


def main():
    parser = argparse.ArgumentParser(description="Makes the sample world.")
    parser.add_argument("out", type=Path)
    parser.add_argument("--only", default="", help="areas to make again, separated by commas")
    options = parser.parse_args()
    start = time.monotonic()
    try:
        ran = make(options.out, [name for name in options.only.split(",") if name])
    except ContentError as error:
        sys.exit(f"content/{error}")
    done = "nothing changed" if ran is None else ", ".join(ran) or "put together again"
    print(f"sample world: {done} ({time.monotonic() - start:.1f} s)")


if __name__ == "__main__":
    main()

#!/usr/bin/python3
"""Tests of the generator, on a copy of the world's rows without its images and sounds: content/test_make.py"""

import hashlib
import json
import shutil
import subprocess
import sys
import tempfile
import unittest
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

HERE = Path(__file__).resolve().parent
AREA = "def make(out):\n    out.asset('{}', b'x')\n"


class World:
    """A copy of content/ that a test may spoil."""

    def __init__(self, folder):
        self.folder = Path(folder)
        for part in ("things", "tables", "world"):
            shutil.copytree(HERE / part, self.folder / part)
        (self.folder / "gen/kit").mkdir(parents=True)
        for file in ("make", "gen/kit/source", "gen/kit/packs", "gen/kit/columns", "gen/kit/names", "gen/tables",
                     "gen/catalog", "gen/server"):
            shutil.copy(HERE / f"{file}.py", self.folder / f"{file}.py")

    def replace(self, file, old, new):
        text = (self.folder / file).read_text("utf-8")
        assert old in text, f"{file} no longer holds {old!r}"
        (self.folder / file).write_text(text.replace(old, new, 1), "utf-8")

    def make(self, out="out"):
        run = subprocess.run([sys.executable, "make.py", out], cwd=self.folder, capture_output=True, text=True)
        return run.returncode, run.stdout + run.stderr

    def digests(self, out):
        files = [file for file in (self.folder / out).rglob("*") if file.is_file()]
        return {file.relative_to(self.folder / out): hashlib.sha256(file.read_bytes()).hexdigest() for file in files}


MISTAKES = [  # file, text, what takes its place, what the generator must say
    ("things/items.tsv", "110030000", "110020000", "ITEM_ORG 110020000 is already made in things/items.tsv:6"),
    ("things/items.tsv", "Ash Bow", "Simple Bow", "things/items.tsv:7: 'mp' makes 'Simple Bow' an MP potion"),
    ("things/items.tsv", "Bends far before it breaks.", "-", "things/items.tsv:7: 'Ash Bow' has no text"),
    ("things/npcs.tsv", "Old Bram", "Old Finn", "'inn' makes 'Old Finn' an inn"),
    ("things/skills.tsv", "TargetFX=701", "TargetFX=9", "TargetFX 9: there is no such EFFECT"),
    ("things/warps.tsv", "22\t", "23\t", "to 23: there is no such zone"),
    ("things/variants.tsv", "Damage=5n", "Damge=5n", "ITEM_EXTENSION has no column Damge"),
    ("tables/TOVRIKS_CAPE.json", '"CapeType": 1', '"CapeType": true', "TOVRIKS_CAPE.json:2: CapeType is True"),
    ("tables/TOVRIKS_CAPE.json", '"CapeID": 212,', '"CapeID": 212', "tables/TOVRIKS_CAPE.json:4: "),
    ("tables/2/ZONES.json", '"ZoneID": 22', '"ZoneID": 19', "ZONES 19 replaces no row"),
    ("world/posts.json", '"npc": 302', '"npc": 303', "world/posts.json:4: there is no NPC 303"),
    ("world/bots.json", '"x": 348', '"x": 600', "world/bots.json:2: (600, 404) is outside the map of zone 21"),
    ("world/bots.json", '"Tove"', '"Brann"', "world/bots.json:2: Brann: the name is taken"),
    ("world/creatures.json", "140010000", "140010005", "world/creatures.json:2: there is no ITEM 140010005"),
]


class TestGenerator(unittest.TestCase):
    def test_mistakes_are_told_with_their_line(self):
        def say(mistake):
            with tempfile.TemporaryDirectory() as folder:
                world = World(folder)
                world.replace(*mistake[:3])
                return world.make()

        with ThreadPoolExecutor(4) as pool:
            for mistake, (code, said) in zip(MISTAKES, pool.map(say, MISTAKES)):
                with self.subTest(mistake=mistake):
                    self.assertEqual(code, 1)
                    self.assertIn(mistake[3], said)

    def test_makes_the_same_bytes_and_only_what_changed(self):
        with tempfile.TemporaryDirectory() as folder:
            world = World(folder)
            (world.folder / "gen/hud.py").write_text(AREA.format("UI/Hud/bar.png"))
            self.assertEqual(world.make("one")[0], 0)
            self.assertEqual(world.make("two")[0], 0)
            self.assertEqual(world.digests("one"), world.digests("two"))
            self.assertIn("nothing changed", world.make("one")[1])
            world.replace("things/items.tsv", "Ash Bow", "Elm Bow")
            self.assertIn("sample world: server, tables (", world.make("one")[1])
            self.assertNotEqual(world.digests("one/app"), world.digests("two/app"))

    def test_manifest_tells_the_packs(self):
        with tempfile.TemporaryDirectory() as folder:
            world = World(folder)
            (world.folder / "gen/hud.py").write_text(AREA.format("UI/Hud/bar.png"))
            self.assertEqual(world.make()[0], 0)
            patch = world.folder / "out/patch"
            packs = json.loads((patch / "patch/android/manifest.json").read_text())["packs"]
            self.assertEqual(len(packs), 8)
            for pack in packs:
                data = (patch / pack["file"]).read_bytes()
                self.assertEqual((pack["bytes"], pack["sha256"]), (len(data), hashlib.sha256(data).hexdigest()))
                self.assertEqual(b"Assets/Resources/UI/Hud/bar.png" in data, pack["id"] == "gamedata_ui")

    def test_two_areas_make_one_name(self):
        with tempfile.TemporaryDirectory() as folder:
            world = World(folder)
            (world.folder / "gen/hud.py").write_text(AREA.format("UI/Hud/bar.png"))
            (world.folder / "gen/map.py").write_text(AREA.format("UI/hud/Bar.png"))
            code, said = world.make()
            self.assertEqual(code, 1)
            self.assertIn("gen/map.py: 'Assets/Resources/UI/hud/Bar.png' is also made by gen/hud.py", said)


if __name__ == "__main__":
    unittest.main()

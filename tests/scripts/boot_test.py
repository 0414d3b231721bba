#!/usr/bin/python3
"""From the start of the program to the login scene, against the real patch server: boot_test.py BUILD_FOLDER

With SAMPLE=folder it plays that sample world, not a plain one of its own.
"""

import os
import tempfile
from pathlib import Path

from scripted import Scripted, main

import make
from gen import fonts, tables
from gen.kit.packs import Out

READY = 'see "Güncellemeler tamam."\nis Start usable\n'
FAILED = 'text Status "{0}"\ntext Check "{0}"\ntext Start "Tekrar dene"\nis Start usable\n'


def line(name, y, text=""):
    return {"name": name, "rect": {"pos": [0, y], "size": [1800, 60]},
            "components": [{"type": "Text", "size": 30, "text": text}]}


def make_world(folder):
    """The sample world's tables and fonts, and a plain boot screen."""
    world, scenes = make.World(), Out("scenes")
    start = {"name": "Start", "rect": {"pos": [0, -300], "size": [400, 100]},
             "components": [{"type": "Image"}, {"type": "Button"}],
             "children": [line("Label", 0, "Başla")]}
    parts = {"statusText": "Status", "fileText": "File", "speedText": "Speed", "checkText": "Check",
             "startButton": "Start"}
    view = {"type": "QelBootView"} | {field: f"/Canvas/{name}" for field, name in parts.items()}
    lines = [line(name, 300 - 100 * i) for i, name in enumerate(("Status", "File", "Speed", "Check"))]
    canvas = {"name": "Canvas", "children": [*lines, start],
              "components": [{"type": "Canvas", "fitScreen": True}, {"type": "QelPatcherOverlay"}, view]}
    for name, roots in {"Splash": [], "Boot": [canvas], "Login": []}.items():
        scenes.app(f"{name}.scene", {"roots": roots})
    world.add("scenes", scenes.files)
    for area in (fonts, tables):
        out = Out(area.__name__)
        area.make(out)
        world.add(area.__name__, out.files)
    make.write_world(folder, world)


class Boot(Scripted):
    def setUp(self):
        super().setUp()
        self.misc = self.play.data / "packs/gamedata_misc"

    def check_packs(self):
        for pack in (self.world / "packs").iterdir():
            self.assertEqual((self.play.data / "packs" / pack.name).read_bytes(), pack.read_bytes(), pack.name)

    def test_new_packs_then_none_then_a_damaged_one(self):
        self.run_client(READY + "tap Start\nscene Login")
        self.check_packs()
        self.run_client(READY + 'nolog "→"')
        self.misc.write_bytes(self.misc.read_bytes()[:-9])
        self.run_client('log "[Pack] gamedata_misc →"\n' + READY + 'nolog "[Pack] gamedata_ui →"')
        self.check_packs()

    def test_bytes_that_are_not_the_published_ones(self):
        self.play.fault("bad-hash gamedata_misc")
        self.run_client(FAILED.format("Özet uyuşmadı: gamedata_misc"))
        self.assertFalse(self.misc.exists())

    def test_published_bytes_that_are_no_pack(self):
        self.play.fault("no-pack gamedata_misc")
        self.run_client('allow gamedata_misc\n' + FAILED.format("İndirme başarısız: gamedata_misc"))

    def test_marked_list_is_taken_and_written_only_once(self):
        self.play.fault("marked")
        self.run_client(READY)
        manifest = self.play.data / "packs/manifest.json"
        written = manifest.stat().st_mtime_ns
        self.run_client(READY)
        self.assertEqual(manifest.stat().st_mtime_ns, written)

    def test_server_gone_in_mid_download(self):
        self.play.fault("cut gamedata_misc")
        self.run_client(FAILED.format("İndirme başarısız: gamedata_misc"))
        self.assertEqual(list(self.misc.parent.glob("gamedata_misc*")), [])
        self.play.fault("cut gamedata_misc")
        again = "tap Start\n" + READY + 'text Start "Başla"\ntap Start\nscene Login'
        self.run_client(FAILED.format("İndirme başarısız: gamedata_misc") + again)
        self.check_packs()

    def test_old_version(self):
        self.play.fault("old-app")
        self.run_client('text Status "Yükle\'ye basın."\ntext Start "Kur"\nis Start usable\nno "Liste hazır."')
        self.assertTrue((self.play.data / "update/QelMobile.apk").exists())

    def test_same_version_published_again(self):
        self.run_client(READY)
        self.play.fault("no-head")  # only the length of a part is told
        self.run_client(READY)
        self.play.fault("new-stamp")
        self.run_client('text Status "Yükle\'ye basın."')
        self.run_client(READY)

    def test_nothing_reachable(self):
        self.play.fault("offline")
        self.run_client('log "[Apk] Version list skipped"\n' + FAILED.format("Liste alınamadı."))

    def test_half_a_list(self):
        self.play.fault("bad-manifest")
        self.run_client(FAILED.format("Liste alınamadı."))
        self.assertFalse((self.play.data / "packs/manifest.json").exists())

    def test_address_without_https(self):
        self.play.settings["patchUrl"] = self.play.settings["patchUrl"].replace("https", "http")
        self.run_client('log "[Apk] Version file URL empty. Gate skipped."\n' + FAILED.format("Liste alınamadı."))

    def test_package_without_https(self):
        self.play.fault("http-app")
        self.play.fault("old-app")
        self.run_client('log "address is not https"\n' + READY)

    def test_folder_that_cannot_be_written(self):
        self.play.data.mkdir()
        (self.play.data / "packs").write_text("in the way")
        self.run_client(FAILED.format("Liste alınamadı."))


if __name__ == "__main__":
    if "SAMPLE" in os.environ:
        main(Boot, os.environ["SAMPLE"])
    with tempfile.TemporaryDirectory() as folder:
        make_world(Path(folder))
        main(Boot, folder)

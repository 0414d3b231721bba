"""What areas write into: the application package and the eight packs. A pack file is a ZIP of stored entries."""

import hashlib
import io
import json
import zipfile

from gen.kit.source import ContentError

PACKS = ["gamedata_" + name for name in ("chr", "maps", "fx", "ui", "misc", "sound", "nodes", "zones")]
APP = "application.pack"
SERVER = "server"

# The first folder decides where the client looks; everything else is in gamedata_misc.
_FOLDERS = {
    "chr/": "chr", "maps/": "maps", "fx/": "fx", "effects/": "fx", "ui/": "ui", "icons/": "ui", "npcimg/": "ui",
    "sound/": "sound", "assets/nodes/": "nodes", "nodes/": "nodes", "assets/zones/": "zones",
}


def pack_for(path):
    folded = path.lower()
    return "gamedata_" + next((pack for folder, pack in _FOLDERS.items() if folded.startswith(folder)), "misc")


def to_bytes(data):
    if isinstance(data, (bytes, bytearray)):
        return bytes(data)
    if isinstance(data, str):
        return data.encode("utf-8")
    return json.dumps(data, ensure_ascii=False, separators=(",", ":"), allow_nan=False).encode("utf-8")


def zip_bytes(files):
    """The same files give the same bytes: sorted, uncompressed, without dates."""
    out = io.BytesIO()
    with zipfile.ZipFile(out, "w", zipfile.ZIP_STORED) as archive:
        for name in sorted(files):
            archive.writestr(zipfile.ZipInfo(name), files[name])
    return out.getvalue()


def sha256(data):
    return hashlib.sha256(data).hexdigest()


class Out:
    """Collects the files of one area. Data is bytes, text, or a value that becomes JSON."""

    def __init__(self, area):
        self.area = area
        self.files = {}  # (pack, name) -> bytes

    def app(self, path, data):
        """Into the application package, under the plain path: "Fonts/VERDANA.ttf", "Boot.scene"."""
        self._put(APP, path, data)

    def asset(self, path, data):
        """Into the pack where the client looks for it: "UI/Hud/orn_bar.png", "Assets/Nodes/Chr/4001.glb"."""
        self.pack(pack_for(path), path, data)

    def pack(self, pack, path, data):
        if pack not in PACKS:
            raise ContentError(f"gen/{self.area}.py", f"there is no pack '{pack}'")
        self._put(pack, path if path.startswith("Assets/") else "Assets/Resources/" + path, data)

    def server(self, path, data):
        """For the stand-in servers alone: a plain file in OUT/server."""
        self._put(SERVER, path, data)

    def _put(self, pack, name, data):
        if name.startswith("/") or "\\" in name or "." not in name.rsplit("/", 1)[-1]:
            raise ContentError(f"gen/{self.area}.py", f"'{name}' is no path with an ending")
        if (pack, name) in self.files:
            raise ContentError(f"gen/{self.area}.py", f"'{name}' is written twice")
        self.files[pack, name] = to_bytes(data)

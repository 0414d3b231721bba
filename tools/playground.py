"""The sample world with its servers and clients, on free ports and in a folder of its own. Nothing outlives the `with`.

    with Playground(world, build) as playground:
        playground.fault("cut gamedata_ui")
        run = playground.client("--headless", script='see "Başla"')
"""

import contextlib
import copy
import ctypes
import json
import secrets
import signal
import socket
import ssl
import subprocess
import sys
import tempfile
import urllib.request
import zipfile
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

from control_port import ControlPort
from lockstep import Lockstep

ROOT = Path(__file__).resolve().parent.parent


def end_with_us():
    """Run in a child before its program starts: the system ends it when we end, however that happens."""
    ctypes.CDLL(None).prctl(1, signal.SIGTERM)


class Playground(contextlib.ExitStack):
    def __init__(self, world, build, patch=True, data=None):
        """`data`: a folder in which the client keeps its packs and settings from run to run."""
        super().__init__()
        self.world, self.build = Path(world), Path(build)
        self.folder = Path(self.enter_context(tempfile.TemporaryDirectory(prefix="qel-")))
        self.data = data or self.folder / "data"
        self.settings = {
            "dataFolder": str(self.data),
            "applicationFolder": str(self.world / "app"),
            "installedCode": 1,
            "loginHost": "127.0.0.1",
            "patchHost": "127.0.0.1",
            "clientChecksum": secrets.randbits(32),
            "sendTable": list(secrets.token_bytes(9)),
            "receiveTable": list(secrets.token_bytes(9)),
            "passwordKey": list(secrets.token_bytes(32)),
        }
        if patch:
            self._start_patch_server()
        else:
            self.data.mkdir(parents=True, exist_ok=True)
            (self.data / "packs").unlink(missing_ok=True)
            (self.data / "packs").symlink_to((self.world / "packs").resolve())
        self.control_port = 0
        self._start_game_server()

    def start(self, *command, **options):
        words = [str(word) for word in command]
        process = self.enter_context(subprocess.Popen(words, preexec_fn=end_with_us, **options))
        self.callback(process.terminate)
        return process

    def second_device(self):
        """The same servers and packs, for a client that runs beside the first one."""
        other = copy.copy(self)
        other.folder = self.folder / "second"
        other.data = other.folder / "data"
        other.data.mkdir(parents=True)
        (other.data / "packs").symlink_to((self.world / "packs").resolve())
        other.settings = self.settings | {"dataFolder": str(other.data)}
        return other

    def write_settings(self):
        file = self.folder / "settings.json"
        file.write_text(json.dumps(self.settings, indent=1))
        return file

    def _start_patch_server(self):
        server = self.start(sys.executable, ROOT / "standin/patch_server.py", self.world / "patch",
                            stdout=subprocess.PIPE, stderr=subprocess.DEVNULL, text=True)
        self.patch = json.loads(server.stdout.readline())
        self.settings |= {"patchUrl": self.patch["address"], "patchToken": self.patch["token"],
                          "trustFile": self.patch["certificate"]}

    def _start_game_server(self):
        if not (self.world / "server").exists():
            return
        server = self.start(self.build / "qel_standin", self.world / "server", self.write_settings(),
                            stdout=subprocess.PIPE, text=True)
        ports = json.loads(server.stdout.readline())
        self.settings["loginPort"], self.control_port = ports["login"], ports["control"]

    def fault(self, line):
        """Spoils what the patch server does from now on; its own help lists the faults."""
        trust = ssl.create_default_context(cafile=self.patch["certificate"])
        request = urllib.request.Request(self.patch["address"], line.encode(), {"X-Vorneth": self.patch["token"]})
        urllib.request.urlopen(request, context=trust).close()

    def spoil(self, cut, missing):
        """Files of the packs lose their second half, or are gone. Each is named by the end of its path."""
        packs = self.data / "packs"
        packs.unlink()
        packs.mkdir()
        for pack in (self.world / "packs").resolve().iterdir():
            with zipfile.ZipFile(pack) as whole:
                if not any(name.endswith((*cut, *missing)) for name in whole.namelist()):
                    (packs / pack.name).symlink_to(pack)
                    continue
                with zipfile.ZipFile(packs / pack.name, "w") as spoilt:
                    for name in whole.namelist():
                        data = whole.read(name)
                        if not name.endswith(tuple(missing)):
                            spoilt.writestr(name, data[:len(data) // 2] if name.endswith(tuple(cut)) else data)

    def _without_route(self):
        """The requests that the game server didn't know."""
        if not self.control_port:
            return ""
        try:
            with ControlPort(self.control_port) as servers:
                return servers.ask("unknown")
        except ConnectionError:
            return "anything: it has broken down"

    def client(self, *options, script=None, timeout=None, server_port=None, **popen):
        """Runs a client to its end. `script`: its commands, or the path of a file with them."""
        command = [self.build / "qel", "--config", self.write_settings(), "--server-port",
                   server_port or self.control_port, *options]
        if isinstance(script, str):
            file = self.folder / "script.txt"
            file.write_text(script, "utf-8")
            script = file
        if script:
            command += ["--script", script]
        process = self.start(*command, **popen)
        output, _ = process.communicate(timeout=timeout)
        unknown = self._without_route() if script else ""
        if unknown:
            print(f"The server has no route for {unknown}", file=sys.stderr)
        return subprocess.CompletedProcess(command, process.returncode or int(bool(unknown)), output)

    def two_clients(self, players, **popen):
        """Runs both on one fixed step (see lockstep.py), and answers 0 when both have passed.
        Each player is (options, the commands of its script, the file for its output)."""
        lockstep = Lockstep(self.control_port, len(players))

        def play(device, player):
            options, script, output = player
            try:
                return device.client(*options, script=script, server_port=lockstep.port, stdout=output,
                                     **popen).returncode
            finally:
                lockstep.client_ended()

        with ThreadPoolExecutor(2) as pool:
            first, second = pool.map(play, [self, self.second_device()], players)
        return first or second

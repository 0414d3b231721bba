#!/usr/bin/python3
"""Serves the patch folder over HTTPS: standin/patch_server.py build/sample/patch [--token T] [--port N]

The first line on standard output is JSON: the address, the token, and the certificate that a client must trust.
Faults are switched on by POST, one per request, with the token like everything else:
  slow KB      that many KB a second        offline        no answer at all          404 PATH   not there
  cut PACK     breaks off, once             bad-hash PACK  one byte is wrong         bad-manifest
  old-app      this version is too old      new-stamp      another package           http-app   its address isn't https
  no-head      HEAD fails                   marked         the manifest begins with a byte order mark
  no-pack PACK is published, but no archive clear          all well again
"""

import argparse
import codecs
import hashlib
import json
import re
import secrets
import signal
import ssl
import subprocess
import sys
import tempfile
import time
from http.server import BaseHTTPRequestHandler, ThreadingHTTPServer
from pathlib import Path
from urllib.parse import unquote, urlsplit

FAULTS = "slow offline 404 cut bad-hash bad-manifest old-app new-stamp http-app no-head marked no-pack".split()
NO_PACK = b"no archive"


class Patch(BaseHTTPRequestHandler):
    protocol_version = "HTTP/1.1"
    folder, address, token = Path(), "", ""
    faults = {}

    def do_GET(self):
        path = unquote(urlsplit(self.path).path).strip("/")
        if "offline" in self.faults:
            self.close_connection = True
        elif not self._trusted():
            self._answer(403)
        elif self.command == "HEAD" and "no-head" in self.faults:
            self._answer(404)
        elif path == self.faults.get("404") or ".." in path.split("/") or not (self.folder / path).is_file():
            self._answer(404)
        else:
            self._send(path, self._content(path))

    do_HEAD = do_GET

    def do_POST(self):
        line = self.rfile.read(int(self.headers.get("Content-Length", 0))).decode()
        name, _, argument = line.strip().partition(" ")
        if not self._trusted():
            return self._answer(403)
        if name == "clear":
            self.faults.clear()
        elif name in FAULTS and (name != "slow" or argument.isdigit()):
            self.faults[name] = argument
        else:
            return self._answer(400)
        self._answer(200)

    def _trusted(self):
        return secrets.compare_digest(self.headers.get("X-Vorneth", "").encode(), self.token.encode())

    def _content(self, path):
        data = (self.folder / path).read_bytes()
        if path == "android-version.json":
            version = json.loads(data)
            version["url"] = f"{self.address}/{version['url']}"
            if "http-app" in self.faults:
                version["url"] = version["url"].replace("https", "http", 1)
            version["minCode"] = 2_000_000_000 if "old-app" in self.faults else version["minCode"]
            data = json.dumps(version).encode()
        if path.endswith("manifest.json") and "bad-manifest" in self.faults:
            data = data[: len(data) // 2]
        if path.endswith("manifest.json") and "no-pack" in self.faults:
            manifest = json.loads(data)
            for pack in manifest["packs"]:
                if pack["id"] == self.faults["no-pack"]:
                    pack["sha256"] = hashlib.sha256(NO_PACK).hexdigest()
            data = json.dumps(manifest).encode()
        if path.endswith("manifest.json") and "marked" in self.faults:
            data = codecs.BOM_UTF8 + data
        if path == f"packs/{self.faults.get('no-pack')}":
            data = NO_PACK
        if path == f"packs/{self.faults.get('bad-hash')}":
            data = data[:-1] + bytes([data[-1] ^ 1])
        return data

    def _send(self, path, data):
        stamp = "new" if path.endswith(".apk") and "new-stamp" in self.faults else ""
        headers = {"ETag": f'"{hashlib.sha256(data).hexdigest()[:16]}{stamp}"', "Accept-Ranges": "bytes"}
        headers["Last-Modified"] = self.date_time_string((self.folder / path).stat().st_mtime)
        status, size = 200, len(data)
        part = re.fullmatch(r"bytes=(\d+)-(\d*)", self.headers.get("Range", ""))
        if part:
            first, last = int(part[1]), min(int(part[2] or size), size - 1)
            if first > last:
                return self._answer(416, {"Content-Range": f"bytes */{size}"})
            status, data = 206, data[first : last + 1]
            headers["Content-Range"] = f"bytes {first}-{last}/{size}"
        cut = path == f"packs/{self.faults.get('cut')}"
        if cut:
            del self.faults["cut"]
        self._answer(status, headers, data, cut)

    def _answer(self, status, headers={}, data=b"", cut=False):
        self.send_response(status)
        for name, value in {**headers, "Content-Length": str(len(data))}.items():
            self.send_header(name, value)
        self.end_headers()
        if self.command == "HEAD":
            return
        end = len(data) // 2 if cut else len(data)
        for start in range(0, end, 16384):
            self.wfile.write(data[start : min(start + 16384, end)])
            if "slow" in self.faults:
                time.sleep(16 / max(1, int(self.faults["slow"])))
        self.close_connection |= cut


class Server(ThreadingHTTPServer):
    daemon_threads = True

    def handle_error(self, request, client_address):
        if not isinstance(sys.exc_info()[1], (ssl.SSLError, ConnectionError)):  # clients come and go
            super().handle_error(request, client_address)


def main():
    parser = argparse.ArgumentParser(description="Serves the patch folder over HTTPS.")
    parser.add_argument("folder", type=Path)
    parser.add_argument("--token", default=secrets.token_hex(16))
    parser.add_argument("--port", type=int, default=0)
    options = parser.parse_args()
    signal.signal(signal.SIGTERM, lambda *_: sys.exit())
    with tempfile.TemporaryDirectory() as private:
        certificate, key = f"{private}/certificate.pem", f"{private}/key.pem"
        command = "openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -days 30"
        command += " -subj /CN=127.0.0.1 -addext subjectAltName=IP:127.0.0.1"
        subprocess.run([*command.split(), "-keyout", key, "-out", certificate], check=True, stderr=subprocess.DEVNULL)
        server = Server(("127.0.0.1", options.port), Patch)
        context = ssl.SSLContext(ssl.PROTOCOL_TLS_SERVER)
        context.load_cert_chain(certificate, key)
        server.socket = context.wrap_socket(server.socket, server_side=True, do_handshake_on_connect=False)
        Patch.folder, Patch.token = options.folder, options.token
        Patch.address = f"https://127.0.0.1:{server.server_port}"
        print(json.dumps({"address": Patch.address, "token": options.token, "certificate": certificate}), flush=True)
        server.serve_forever()


if __name__ == "__main__":
    main()

#!/usr/bin/python3
"""Starts the client against the sample world: its patch server, its login and game server, all on this machine.

With a display the client opens a window. Without one it takes a tour by itself and writes screenshots.
"""

import argparse
import os
import re
import shutil
import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

from playground import Playground

ROOT = Path(__file__).resolve().parents[1]
SCRIPTS = ROOT / "tests/scripts"
ACCOUNTS = """Sign in as ada, eli, solo or trio, who have characters, or as new. The password is "sample".
In the game, a chat line that begins with "." is a command for the server: try .help"""


def run(*command):
    if subprocess.run([str(word) for word in command], cwd=ROOT).returncode:
        sys.exit(f"stopped: {' '.join(map(str, command))}")


def build(preset):
    if not (ROOT / "build" / preset / "build.ninja").exists():
        run("cmake", "--preset", preset)
    run("cmake", "--build", "--preset", preset, "--target", "qel", "qel_standin", "qel_sheets", "sample")
    return ROOT / "build" / preset


def play_features(programs, screenshots):
    """Plays the scripts of the features that take screenshots, which between them show every window. True when all have
    passed."""
    def play(script):
        folder = screenshots / script.relative_to(SCRIPTS).with_suffix("")
        for old in folder.rglob("*.png"):
            old.unlink()
        command = [ROOT / "tools/run_script", script, "--build", programs, "--screenshots", folder]
        played = subprocess.run(command, capture_output=True, text=True)
        print(played.stdout.splitlines()[-1] if played.stdout else played.stderr, flush=True)
        return played.returncode == 0

    scripts = [script for script in sorted(SCRIPTS.glob("*/*.txt"))
               if script.parent.name != "common" and re.search(r"^screenshot ", script.read_text(), re.M)]
    with ThreadPoolExecutor(os.cpu_count()) as pool:
        return all(list(pool.map(play, scripts)))


def main():
    parser = argparse.ArgumentParser(prog="play", description=__doc__, epilog=ACCOUNTS,
                                     formatter_class=argparse.RawDescriptionHelpFormatter)
    parser.add_argument("--script", type=Path,
                        help="a file of commands that plays the client; tests/scripts/README.md lists them")
    parser.add_argument("--no-patch", action="store_true", help="the packs are there already, no patch server is asked")
    parser.add_argument("--fresh", action="store_true",
                        help="forget the packs, the account and the settings that earlier runs in a window have kept")
    parser.add_argument("--real-time", action="store_true",
                        help="without a window too, the script runs by the wall clock and not on a fixed step")
    parser.add_argument("--contact-sheet", action="store_true",
                        help="the tour and every window of every feature, side by side on a sheet for each")
    parser.add_argument("--size", default="1920x1080", help="of the window or the screenshots (%(default)s)")
    parser.add_argument("--notch", type=int, default=0, metavar="PIXELS",
                        help="what a phone's case covers at the left and right of the screenshots")
    parser.add_argument("--screenshots", type=Path, default=ROOT / "build/screenshots",
                        help="where screenshots go (%(default)s)")
    parser.add_argument("--headless", action="store_true", help="no window, although there is a display")
    parser.add_argument("--preset", default="release", help="the build to use: release, debug or sanitize")
    options = parser.parse_args()
    options.screenshots = options.screenshots.absolute()  # the tools run in another folder

    folder = build(options.preset)
    display = os.environ.get("DISPLAY") or os.environ.get("WAYLAND_DISPLAY")
    window = display and not options.headless and not options.contact_sheet
    script = options.script or (None if window else SCRIPTS / "tour.txt")

    options.screenshots.mkdir(parents=True, exist_ok=True)
    if options.screenshots == parser.get_default("screenshots"):
        for old in options.screenshots.glob("*.png"):
            old.unlink()
    data = ROOT / "build/data" / ("unpatched" if options.no_patch else "patched")
    if options.fresh and data.parent.exists():
        shutil.rmtree(data.parent)
    if not script:
        print(ACCOUNTS, flush=True)
    with Playground(ROOT / "build/sample", folder, patch=not options.no_patch,
                    data=None if script else data) as playground:
        more = [] if window else ["--headless"] if options.real_time else ["--headless", "--fixed-step"]
        if script:
            files = (SCRIPTS / "common/before_each.txt", script.resolve())
            script = f"safe {options.notch} 0 {options.notch} 0\n" + "".join(f'include "{file}"\n' for file in files)
        status = playground.client("--size", options.size, "--screenshots", options.screenshots, *more,
                                   script=script).returncode
    if options.contact_sheet:
        art = options.screenshots / "art"
        art.mkdir(exist_ok=True)
        for old in art.glob("*.png"):
            old.unlink()
        run(folder / "qel_sheets", ROOT / "build/sample", art, *options.size.split("x"), options.notch)
        if not play_features(folder, options.screenshots):
            status = status or 1
        run("tools/contact_sheet.py", options.screenshots)
    if script:
        print(f"Screenshots: {options.screenshots}")
    return status


if __name__ == "__main__":
    try:
        sys.exit(main())
    except KeyboardInterrupt:
        sys.exit(130)

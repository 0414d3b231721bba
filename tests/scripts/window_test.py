#!/usr/bin/python3
"""An evening in a real window, whose mouse and keys come from outside the program: window_test.py BUILD_FOLDER

With SCREENSHOTS=folder they go there, and the log too.
"""

import os
import subprocess
import sys
from pathlib import Path

from scripted import ROOT

from playground import Playground

SIZE = "960x540"  # small, since a processor draws it
WALL_SECONDS = 1700


def open_display(playground):
    reading, writing = os.pipe()
    playground.start("Xvfb", "-displayfd", writing, "-screen", "0", f"{SIZE}x24", "-nolisten", "tcp",
                     pass_fds=[writing], stderr=subprocess.DEVNULL)
    os.close(writing)
    with open(reading) as numbers:
        return ":" + numbers.readline().strip()


def main():
    with Playground(ROOT / "build/sample", Path(sys.argv[1]).resolve(), patch=False) as playground:
        # The libraries of a window leave memory behind. All other tests look for leaks.
        sanitizer = os.environ.get("ASAN_OPTIONS", "") + ":detect_leaks=0"
        display = {**os.environ, "DISPLAY": open_display(playground), "ASAN_OPTIONS": sanitizer}
        commands = playground.folder / "xdotool"
        os.mkfifo(commands)
        playground.start("xdotool", commands, env=display)
        screenshots = Path(os.environ.get("SCREENSHOTS", playground.folder)).resolve()
        script = f'outside "{commands}"\ninclude "{ROOT}/tests/scripts/common/evening_in_a_window.txt"'
        run = playground.client("--size", SIZE, "--screenshots", screenshots, script=script, timeout=WALL_SECONDS,
                                env=display, stdout=subprocess.PIPE, stderr=subprocess.STDOUT, text=True)
        (screenshots / "log.txt").write_text(run.stdout)
        if run.returncode:
            print(run.stdout)
        return run.returncode


if __name__ == "__main__":
    sys.exit(main())

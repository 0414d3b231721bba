#!/usr/bin/python3
"""The tour in a world whose packs others have made looks as always: other_packs_test.py BUILD_FOLDER

With SCREENSHOTS=folder all screenshots go there.
"""

import os
import sys
import tempfile
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

import cairo
import numpy
from scripted import ROOT

import other_packs
from playground import Playground

SAMPLE, SCRIPTS = ROOT / "build/sample", ROOT / "tests/scripts"
BEFORE = f'''include "{SCRIPTS}/common/before_each.txt"
forbid "[Sound] missing"
forbid "[Npc] No Nodes"
allow "[GameUi] Missing UI/ElParty"
'''
MOST_DIFFERENT = 0.007  # of the pixels of a screenshot; two usual tours differ in a few, too


def play(world, script, screenshots):
    screenshots.mkdir(exist_ok=True)
    options = ("--headless", "--fixed-step", "--size", "1280x720", "--screenshots", screenshots)
    with Playground(world, Path(sys.argv[1]).resolve()) as playground, open(screenshots / "log.txt", "w") as log:
        script = f'{BEFORE}include "{SCRIPTS}/{script}"'
        status = playground.client(*options, script=script, stdout=log, stderr=log).returncode
    if status:
        print((screenshots / "log.txt").read_text(errors="replace"))
    return status


def pixels(file):
    image = cairo.ImageSurface.create_from_png(str(file))
    return numpy.ndarray((image.get_height(), image.get_width(), 4), numpy.uint8, image.get_data()).astype(int)


def main(folder):
    world, usual, other = folder / "world", folder / "usual", folder / "other"
    other_packs.write_world(SAMPLE, world)
    with ThreadPoolExecutor() as pool:
        scripts = ["tour.txt", "tour.txt", "common/other_packs.txt"]
        failed = any(pool.map(play, [SAMPLE, world, world], scripts, [usual, other, folder / "more"]))
    for file in [] if failed else sorted(usual.glob("*.png")):
        if file.name == "02_patcher.png":  # how far the download has come is chance
            continue
        different = numpy.abs(pixels(file) - pixels(other / file.name)).max(axis=2) > 40
        if different.mean() > MOST_DIFFERENT:
            print(f"{file.name}: {different.mean():.1%} of the pixels look different")
            failed = True
    return failed


if __name__ == "__main__":
    with tempfile.TemporaryDirectory() as folder:
        sys.exit(main(Path(os.environ.get("SCREENSHOTS", folder)).resolve()))

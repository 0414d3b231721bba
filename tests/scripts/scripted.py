"""What tests share that play the client by a script, each against servers of its own.

    class Login(Scripted):
        def test_wrong_password(self):
            self.run_client('type Input_Id "ada"\\n...')

    if __name__ == "__main__":
        main(Login, world)

With SCREENSHOTS=folder each run leaves its last screenshot there.
"""

import os
import subprocess
import sys
import unittest
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

ROOT = Path(__file__).resolve().parents[2]
sys.path[:0] = [str(ROOT / "tools"), str(ROOT / "content")]

from playground import Playground


class Scripted(unittest.TestCase):
    def setUp(self):
        self.play = self.enterContext(Playground(self.world, self.build))

    def run_client(self, script):
        screenshots = os.environ.get("SCREENSHOTS")
        if screenshots:
            script += f"\nsize 1280 720\nscreenshot {self._testMethodName}"
        options = ("--headless", "--fixed-step", "--size", "480x270", "--screenshots", screenshots or self.play.folder)
        run = self.play.client(*options, script="timeout 20\n" + script, stdout=subprocess.PIPE,
                               stderr=subprocess.STDOUT, text=True)
        self.assertEqual(run.returncode, 0, run.stdout)


def main(case, world):
    """Runs the tests side by side, since they mostly wait. The command line names the folder of the built programs."""
    case.world, case.build = Path(world), Path(sys.argv[1])
    tests = list(unittest.defaultTestLoader.loadTestsFromTestCase(case))
    with ThreadPoolExecutor(4) as pool:
        results = list(pool.map(lambda test: test.run(), tests))
    for test, reason in [pair for result in results for pair in result.failures + result.errors]:
        print(f"{test}\n{reason}")
    sys.exit(not all(result.wasSuccessful() for result in results))

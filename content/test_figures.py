#!/usr/bin/python3
"""Tests of the movements of heroes and creatures: content/test_figures.py"""

import unittest

import numpy as np

from gen.figures import clips, moves, puppet, states
from gen.figures.creatures import boar, golem, toad, wolf
from gen.figures.people import PEOPLE
from gen.figures.sculpture import Sculpture
from gen.figures.skeleton import ANKLE_R, Build, Skeleton


class TestMovements(unittest.TestCase):
    def test_nobody_sinks_into_the_ground_and_loops_close(self):
        for race, person in PEOPLE.items():
            skeleton = Skeleton(person.build)
            for clip in clips.playing(person.style, person.build) + clips.waiting(person.style):
                with self.subTest(race=race, clip=clip.name):
                    turns, hips = moves.joints(skeleton, moves.through(clip.keys, clip.seconds, clip.loops))
                    places = np.array(skeleton.place(turns, hips)[1])
                    self.assertGreater(places[..., 1].min(), 0)
                    if clip.loops:
                        self.assertLess(np.abs(places[:, 0] - places[:, -1]).max(), 0.001)

    def assert_stands(self, foot, seconds, speed):
        """While the foot is at its lowest, the ground passes below it at `speed`."""
        down = foot[:, 1] < foot[:, 1].min() + 0.02
        backwards = -np.diff(foot[:, 2]) * (len(foot) - 1) / seconds
        self.assertAlmostEqual(np.median(backwards[down[1:] & down[:-1]]) / speed, 1, delta=0.1)

    def test_the_feet_of_heroes_do_not_slide(self):
        for race, person in PEOPLE.items():
            skeleton, known = Skeleton(person.build), {clip.name: clip
                                                       for clip in clips.playing(person.style, person.build)}
            for name, speed in (("1_walk", 3), ("2_run", 6.5), ("3_backward", -3)):
                with self.subTest(race=race, clip=name):
                    turns, hips = moves.joints(skeleton, moves.through(known[name].keys, known[name].seconds, True))
                    self.assert_stands(skeleton.place(turns, hips)[1][ANKLE_R], known[name].seconds, speed)

    def test_the_feet_of_creatures_do_not_slide(self):
        for creature in (toad, boar, wolf, golem):
            model, known = Sculpture(creature.JOINTS), {move.name: move for move in creature.MOVES}
            for name, speed in (("1_walk", 1.5), ("2_run", 4)):
                with self.subTest(creature=creature.__name__, clip=name):
                    foot = puppet.solve(model, known[name])[1][model.names.index("leg3_r")]
                    self.assert_stands(foot, known[name].seconds, speed)

    def test_every_state_has_a_clip(self):
        rows = states.manifest("race", clips.playing(clips.Style(), Build()))["clips"]
        self.assertEqual(len({row["name"] for row in rows}), len(rows))
        self.assertTrue(all(0 <= row["strike0"] < row["end"] for row in rows))


if __name__ == "__main__":
    unittest.main()

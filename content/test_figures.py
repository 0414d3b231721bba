#!/usr/bin/python3
"""Tests of the heroes' movements: content/test_figures.py"""

import unittest

import numpy as np

from gen.figures import clips, moves, states
from gen.figures.people import PEOPLE
from gen.figures.skeleton import Skeleton


class TestMovements(unittest.TestCase):
    def test_nobody_sinks_into_the_ground_and_loops_close(self):
        for race, person in PEOPLE.items():
            skeleton = Skeleton(person.build)
            for clip in clips.playing(person.style) + clips.waiting(person.style):
                with self.subTest(race=race, clip=clip.name):
                    turns, hips = moves.joints(skeleton, moves.through(clip.keys, clip.seconds, clip.loops))
                    places = np.array(skeleton.place(turns, hips)[1])
                    self.assertGreater(places[..., 1].min(), 0)
                    if clip.loops:
                        self.assertLess(np.abs(places[:, 0] - places[:, -1]).max(), 0.001)

    def test_the_right_foot_stands_while_the_left_one_swings(self):
        skeleton, (walk,) = Skeleton(PEOPLE["el_rm"].build), [c for c in clips.playing(clips.Style()) if c.name == "1_walk"]
        turns, hips = moves.joints(skeleton, moves.through(walk.keys, walk.seconds, True))
        left, right = (np.array(skeleton.place(turns, hips)[1][ankle]) for ankle in (17, 21))
        quarter = len(hips) // 4
        self.assertGreater(left[quarter, 1], right[quarter, 1] + 0.03)
        self.assertGreater(right[0, 2], left[0, 2] + 0.5)  # it lands ahead, and what is ahead is at +z

    def test_every_state_has_a_clip(self):
        rows = states.manifest("race", clips.playing(clips.Style()))["clips"]
        self.assertEqual(len({row["name"] for row in rows}), len(rows))
        self.assertTrue(all(0 <= row["strike0"] < row["end"] for row in rows))


if __name__ == "__main__":
    unittest.main()

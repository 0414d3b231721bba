"""A map while it is built: its ground, and what stands on it, merged into squares that the camera can skip."""

import itertools

import numpy as np

from gen.kit.source import json_rows
from gen.land.ground import GRASS, WATER, Ground, circle, trail
from gen.land.model import SOLID, Model

INPUTS = ["world/posts.json", "world/gates.json"]
SQUARE = 43  # metres
TREE_ROOM = 2  # what needs this much room is a tree


class Site:
    def __init__(self, name, zone, size):
        self.name, self.zone = name, zone
        self.ground = Ground(size)
        self.dice = np.random.default_rng(zone)
        self.squares = {}
        self.objects = []  # (name, model, place, yaw)
        self.waters = []  # areas
        self.images = {}  # once they are drawn
        self.leaves = 1  # the tint of what grows
        self.painted = {}  # the terrain's data, when the client paints the ground from images
        self.posts = [post for _, post in json_rows("world/posts.json") if post["zone"] == zone]
        self.gates = [gate for _, gate in json_rows("world/gates.json") if gate["zone"] == zone]
        self._taken = np.zeros((size, size), bool)
        self._open = np.zeros((size, size), bool)
        self._ways = np.zeros((size, size), bool)
        for post in self.posts + self.gates:
            self.reserve(post["x"], post["z"], 2)
            self.keep_open(circle(post["x"], post["z"], 11))

    def place(self, x, z, y=None):
        return np.array([x, self.ground.height(x, z) if y is None else y, z], float)

    def put(self, model, x, z, yaw=0, y=None, scale=1, tint=1, room=0):
        """On the ground, unless y is given. Nothing is scattered within `room` metres afterwards."""
        square = self.squares.setdefault((int(x // SQUARE), int(z // SQUARE)), Model())
        square.add(model, self.place(x, z, y), yaw, scale, tint)
        if room:
            self.reserve(x, z, room)

    def put_named(self, name, model, x, z, yaw=0, y=None):
        """As an object of its own, which the client can find and on which the shadows of heroes fall."""
        self.objects.append((name, model, self.place(x, z, y), yaw))

    def meshes(self):
        """All that stands on the map, by material."""
        everything = Model()
        for square in self.squares.values():
            everything.add(square)
        for _, model, place, yaw in self.objects:
            everything.add(model, place, yaw)
        return everything.meshes()

    def reserve(self, x, z, room):
        self._taken[max(int(z - room), 0):int(z + room) + 1, max(int(x - room), 0):int(x + room) + 1] = True

    def keep_open(self, area, margin=0):
        """No woods grow here: they would stand between the camera and the hero."""
        metres = np.arange(self.ground.size, dtype=np.float32)
        self._open |= area(metres[None], metres[:, None]) < margin

    def keep_way(self, *stops):
        """Nothing that could stop a hero is scattered where he walks straight from one of these places to another."""
        metres = np.arange(self.ground.size, dtype=np.float32)
        for start, end in itertools.combinations(stops, 2):
            self._ways |= trail(6, start, end)(metres[None], metres[:, None]) < 0

    def camp(self, npc):
        """The middle of the places where the server stands this creature."""
        return np.mean([(post["x"], post["z"]) for post in self.posts if post["npc"] == npc], 0)

    def scatter(self, models, x, z, spread, count, room=0, sizes=(0.8, 1.25), on=GRASS):
        """A loose group on free ground of one kind."""
        xs, zs = np.clip(self.dice.normal((x, z), spread / 2, (count, 2)), 1, self.ground.size - 2).T
        ys = self.ground.height(xs, zs)
        fits = (self.ground.share(on, xs, zs) > 0.6) & (ys > WATER - 0.2)
        if room:
            fits &= ~self._ways[zs.astype(int), xs.astype(int)]
        if room >= TREE_ROOM:
            fits &= ~self._open[zs.astype(int), xs.astype(int)]
        for px, py, pz in zip(xs[fits], ys[fits], zs[fits]):
            if not self._taken[int(pz), int(px)]:
                tint = self.dice.uniform(0.86, 1.05) * np.array([self.dice.uniform(0.9, 1.1), 1, 1]) * self.leaves
                self.put(models[self.dice.integers(len(models))], px, pz, self.dice.uniform(0, 360), py,
                         self.dice.uniform(*sizes), tint, room)

    def barrier(self, *points, high, y=None):
        """An unseen wall that holds back whoever comes from the left of the line."""
        for start, end in zip(points, points[1:]):
            stops = np.linspace(start, end, int(np.hypot(*np.subtract(end, start)) // 6) + 2)
            for near, far in zip(stops, stops[1:]):
                near, far = self.place(*near, y), self.place(*far, y)
                down, up = np.array((0, -3, 0)), np.array((0, high, 0))
                wall = Model()
                wall.quads(SOLID, np.array([near + down, far + down, far + up, near + up]) - near)
                self.put(wall, near[0], near[2], y=near[1])
